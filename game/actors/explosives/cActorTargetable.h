#pragma once

#include "game/level/objects/cActorDestroyable.h"

namespace Zelk
{
class cSprite;
}

/// Base of the things that the player sets off with a tap. The world says each frame which are near enough; a finger
/// bounces beside those.
class cActorTargetable : public cActorDestroyable
{
    CLASS_DECL2(cActorTargetable, "cActorDestroyable")

public:
    cActorTargetable();
    ~cActorTargetable() override;

    void destroy() override;
    void update(float dt) override;
    void updateHpSlider() override; // the finger takes the bar's place

    bool isTargeted() const { return mTargeted; }
    virtual void setTargeted(bool targeted) { mTargeted = targeted; }
    virtual void picked() {} // it was tapped

protected:
    void stopBeingTarget(); // for good

private:
    void createTargetSprite();
    void removeTargetSprite();
    void bounce(float dt);

    bool mTargeted = false;
    Zelk::shared_ptr<Zelk::cSprite> mFinger;
    float mBounceOffset = 0.0f; // pixels
    bool mBounceRising = false;
};
