/*
 * Bends the course of an action's time. For rates above 0 the curves keep 0 and 1 in place.
 */
#include "engine/gui/guitweens.h"

namespace Zelk
{

float easeFunction(eGuiEaseFunction::Enum mode, float t, float rate)
{
    switch (mode)
    {
    case eGuiEaseFunction::Linear: return t;
    case eGuiEaseFunction::EaseIn: return std::pow(t, rate);
    case eGuiEaseFunction::EaseOut: return std::pow(t, 1.0f / rate);
    case eGuiEaseFunction::EaseInOut:
        // Two mirrored halves that meet at 0.5: with rate 2, 0.25 gives 0.125 and 0.75 gives
        // 0.875.
        return t < 0.5f ? 0.5f * std::pow(2.0f * t, rate) : 1.0f - 0.5f * std::pow(2.0f - 2.0f * t, rate);
    }
    cLogger::logInternal(eLogSeverity::CodeError, "unsupported ease function");
    return t;
}

void cGuiEase::start()
{
    cGuiFiniteTimeAction::start();
    mAction->mTarget = mTarget;
    mAction->start();
}

} // namespace Zelk
