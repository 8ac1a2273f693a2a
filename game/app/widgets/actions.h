#pragma once

#include "engine/core/scalar.h"
#include "engine/gui/guiactions.h"
#include "engine/gui/guitweens.h"

#include <string>

/// The steps that the game's animations are put together from. Durations are seconds.
///
///     label->runAction(new cGuiSequence({new cGuiDelay(2.0f), fadeTo(1.0f, 0.0f), new cGuiRemove}));

// At an even pace, from whatever the widget has when the step begins.
Zelk::cGuiFiniteTimeAction* fadeTo(float duration, float opacity);
Zelk::cGuiFiniteTimeAction* scaleTo(float duration, float scale);
Zelk::cGuiFiniteTimeAction* moveTo(float duration, const Zelk::sGuiVec2& position);

/// The step, after a wait.
Zelk::cGuiSequence* after(float delay, Zelk::cGuiFiniteTimeAction* action);

/// Down to that opacity and back, each way in `halfPeriod`, for ever.
Zelk::cGuiAction* blink(float halfPeriod, float opacity);

/// Darker and brighter than the colour once a second, for ever.
Zelk::cGuiAction* pulseAround(const Zelk::sGuiColor3f& color);

/// Swings to that scale and back, ever less, and comes to rest at 1 after 1.2 s. The caller runs it.
Zelk::cGuiSequence* AnimateBounceScale(float peak);

/// Plays a sound in the player's ear when its turn comes.
class cGuiPlaySoundAction : public Zelk::cGuiFiniteTimeAction
{
public:
    cGuiPlaySoundAction(std::string file, float volume, float pitch)
        : mFile(std::move(file)), mVolume(volume), mPitch(pitch)
    {}

    void update(float t) override;

private:
    std::string mFile; // empty: silence
    float mVolume;
    float mPitch;
};

/// Swings a property once to both sides of its value, along a sine.
template <class T>
class cGuiSinAdd : public Zelk::cGuiTween<T>
{
public:
    cGuiSinAdd(float duration, Zelk::cProperty_typed<T>* property, const std::type_identity_t<T>& amplitude)
        : Zelk::cGuiTween<T>(duration, property, Zelk::eGuiEaseFunction::Linear, 1.0f), mAmplitude(amplitude)
    {}

    void start() override
    {
        Zelk::cGuiTween<T>::start();
        mBase = this->getValue();
    }
    void update(float t) override { this->setValue(mBase + mAmplitude * std::sin(t * Zelk::TWO_PI)); }

private:
    T mAmplitude;
    T mBase = {};
};

/// Shakes a property of two numbers around its value, ever less, and leaves it as it was.
class cGuiRandomBy : public Zelk::cGuiTween<Zelk::sGuiVec2>
{
public:
    cGuiRandomBy(float duration, Zelk::cProperty_sGuiVec2* property, float amplitude)
        : cGuiTween(duration, property, Zelk::eGuiEaseFunction::Linear, 1.0f), mAmplitude(amplitude)
    {}

    void start() override;
    void update(float t) override;

private:
    float mAmplitude;
    Zelk::sGuiVec2 mBase;
};
