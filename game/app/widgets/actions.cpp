/*
 * Makes the small animation steps that widgets run through runAction(). The functions allocate an
 * action, or a chain of them, and hand it to the caller; nothing moves until it is run. The two
 * classes at the end do their work in update().
 */
#include "game/app/widgets/actions.h"

#include "engine/core/random.h"
#include "game/audio/sounds.h"

using namespace Zelk;

static constexpr float SWING_EASE = 2.0f;
static constexpr float PULSE_HALF_PERIOD = 0.5f; // seconds
static constexpr float PULSE_DARK = 0.75f, PULSE_BRIGHT = 1.2f;
static constexpr float BOUNCE_SWING_TIME = 0.2f; // seconds

cGuiFiniteTimeAction* fadeTo(float duration, float opacity)
{
    return new cGuiLinearTo(duration, cWidget::getPropertyOpacity(), opacity);
}

cGuiFiniteTimeAction* scaleTo(float duration, float scale)
{
    return new cGuiLinearTo(duration, cWidget::getPropertyScale(), scale);
}

cGuiFiniteTimeAction* moveTo(float duration, const sGuiVec2& position)
{
    return new cGuiLinearTo(duration, cWidget::getPropertyPosition(), position);
}

cGuiSequence* after(float delay, cGuiFiniteTimeAction* action)
{
    return new cGuiSequence({new cGuiDelay(delay), action});
}

cGuiAction* blink(float halfPeriod, float opacity)
{
    // The way back leads to full opacity, not to what the widget had before.
    return new cGuiRepeatForever(new cGuiSequence({fadeTo(halfPeriod, opacity), fadeTo(halfPeriod, 1.0f)}));
}

cGuiAction* pulseAround(const sGuiColor3f& color)
{
    const auto swingTo = [&color](float brightness) {
        return new cGuiEaseInOut(new cGuiLinearTo(PULSE_HALF_PERIOD, cWidget::getPropertyColor(), color * brightness),
                                 SWING_EASE);
    };
    return new cGuiRepeatForever(new cGuiSequence({swingTo(PULSE_DARK), swingTo(PULSE_BRIGHT)}));
}

cGuiSequence* AnimateBounceScale(float peak)
{
    // A peak of 1.5 gives 1.5, 0.75, 1.23, 0.89, 1.05 and 1: the swings below 1 are reciprocals,
    // so they look as strong as those above.
    const auto damped = [peak](float share) { return mix(1.0f, peak, share); };
    auto* bounce = new cGuiSequence;
    for (const float scale : {peak, 1.0f / damped(0.65f), damped(0.45f), 1.0f / damped(0.25f), damped(0.1f), 1.0f})
        bounce->addAction(new cGuiEaseInOut(scaleTo(BOUNCE_SWING_TIME, scale), SWING_EASE));
    return bounce;
}

void cGuiPlaySoundAction::update(float t)
{
    if (mFile.empty())
        return;
    const shared_ptr<cSoundSource> source = playSound(mFile);
    source->setVolume(mVolume);
    source->setPitch(mPitch);
}

void cGuiRandomBy::start()
{
    cGuiTween::start();
    mBase = getValue();
}

void cGuiRandomBy::update(float t)
{
    // Comes down to 0 at t = 1, so the last step sets the starting value again.
    const float reach = (1.0f - t) * mAmplitude;
    sGuiVec2 offset = {randomSpread(reach), randomSpread(reach)};
    // The two numbers fill a square, whose corners are cut back to a circle. With a reach of 6,
    // (6, 6) is 8.49 long and becomes (4.24, 4.24).
    if (const float length = offset.length(); length > reach)
        offset = offset * (reach / length);
    setValue(mBase + offset);
}
