#pragma once

#include "engine/core/cSmartPtr.h"

namespace Zelk
{

class cWidget;

/// Something that happens to a widget over time. `cWidget::runAction` starts it and steps it once a frame until it says
/// that it is done. An action belongs to one widget or one container, and is used once.
class cGuiAction : public cSmartPtrBase
{
public:
    virtual void start() = 0;
    virtual bool step(float dt) = 0; // true: finished

    int mTag = 0;              // for finding it again
    weak_ptr<cWidget> mTarget; // set by whoever starts it
};

/// An action of a known length, in seconds. Its time runs as a fraction from 0 to 1, so containers can drive it, too;
/// the last update gets exactly 1.
class cGuiFiniteTimeAction : public cGuiAction
{
public:
    explicit cGuiFiniteTimeAction(float duration = 0.0f) : mDuration(duration) {}

    void start() override { mElapsed = 0.0f; }
    bool step(float dt) override;
    virtual void update(float t) = 0;
    float getDuration() const { return mDuration; }

protected:
    float mDuration;
    float mElapsed = 0.0f;
};

} // namespace Zelk
