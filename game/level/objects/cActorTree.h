#pragma once

#include "game/level/objects/cActorDestroyable.h"

/// A tree takes no damage from cars and blasts: it sways away and springs back. A car that strikes it hard enough fells
/// it; then it is in nobody's way any more, bounces on the ground and stays there.
class cActorTree : public cActorDestroyable
{
    CLASS_DECL2(cActorTree, "cActorDestroyable")

public:
    cActorTree();

    void create(Zelk::cGameWorld* world) override;
    void update(float dt) override;
    void physicsUpdate(float dt) override;
    void handleHit(cCollisionInfo& info, Zelk::cActor* other) override;
    void inExplosionArea(const Zelk::vec3& center, float radius, float distance, float force, int damage,
                         bool spin) override;

    Zelk::cActorEvent mFallingEvent;

private:
    enum class eState
    {
        Upright,
        Swaying, // from the first push on, however faintly
        Falling,
        Lying,
    };

    bool isFelled() const { return mState == eState::Falling || mState == eState::Lying; }
    void pushAwayFrom(const Zelk::vec3& point, float rate);
    void topple(float dt);
    void showTilt();

    eState mState = eState::Upright;
    bool mFallAnnounced = false;

    // As the level planted it.
    Zelk::vec3 mRestPosition;
    Zelk::quat mRestOrientation;

    Zelk::vec2 mTilt;     // radians towards the world's +x, and towards its +z
    Zelk::vec2 mTiltRate; // radians a second
};
