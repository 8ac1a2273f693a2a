/*
 * Counts down the air while the car is under water and shows it as a bar, with a glow that blinks
 * near the end. update does all the work each frame, and mShown makes the fades start only when
 * the car goes under or comes up. The air itself only runs down here; the owner asks isEmpty what
 * follows.
 */
#include "game/app/hud/cOxygenBar.h"

#include "game/app/widgets/animations.h"
#include "game/app/widgets/layout.h"

using namespace Zelk;

static constexpr float LOW = 2.0f;        // seconds of air left
static constexpr float FADE_TIME = 0.25f; // seconds
static constexpr float BLINK_TIME = 0.1f; // seconds

void cOxygenBar::create()
{
    const auto* hud = static_cast<const cDockLayout*>(getParent());
    const sGuiVec2 place = {DESIGN_CENTER.x, hud->mSafeMax.y - 50};
    mBar = addBar(this, "images/o2_bar.png", {134, 30}, {.at = place + sGuiVec2{15, 0}});
    addSprite(mBar, "images/o2.png", {.at = {-14, 15}});
    FadeOutHier(mBar, 0.0f, 0.0f, false, false);
    mGlow = addSprite(this, "images/o2_glow.png", {.at = place, .opacity = 0.0f});
}

void cOxygenBar::update(float dt, bool underWater)
{
    if (!underWater)
    {
        breathe();
        return;
    }
    if (!mShown)
    {
        mShown = true;
        FadeInHier(mBar, 0.0f, FADE_TIME, false, 1.0f);
    }

    // Comparing before and after the step starts the blinking just once, on the frame that crosses
    // the limit. From a full 7 seconds that is after about 5.
    const bool hadPlenty = mOxygen >= LOW;
    mOxygen = std::max(mOxygen - dt, 0.0f);
    if (hadPlenty && mOxygen < LOW)
        mGlow->runAction(new cGuiRepeatForever(new cGuiSequence({fadeTo(BLINK_TIME, 1.0f), fadeTo(BLINK_TIME, 0.0f)})));
    mBar->setValue(mOxygen / FULL);
}

void cOxygenBar::breathe()
{
    refill();
    if (!mShown)
        return;
    mShown = false;
    // The glow is not a child of the bar, so it has to be stopped and hidden separately.
    FadeOutHier(mBar, 0.0f, FADE_TIME, false, false);
    mGlow->stopAllActions();
    mGlow->setOpacity(0.0f);
}
