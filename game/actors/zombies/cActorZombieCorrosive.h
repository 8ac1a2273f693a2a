#pragma once

#include "game/actors/zombies/cActorZombie.h"

/// The spitter. It walks until its target is in range, and stands there spitting for as long as that lasts.
class cActorZombieCorrosive : public cActorZombie
{
    CLASS_DECL2(cActorZombieCorrosive, "cActorZombie")

public:
    cActorZombieCorrosive();

protected:
    static constexpr float SPIT_SPEED = 12.0f; // metres a second
    static constexpr float AIM_HEIGHT = 1.0f;  // metres above the target
    static constexpr float SHOT_RANGE = 50.0f; // metres

    void move(float dt) override;
    void attack() override;

    Zelk::vec3 getMuzzle() const { return mPosition + Zelk::Y_AXIS * mMuzzleHeight; }
    Zelk::vec3 aimAt(const Zelk::vec3& point) const; // against the flight, as the world wants it
    void spit(const Zelk::vec3& point, float speed);

    float mSpitRange = 17.0f;   // metres
    float mMuzzleHeight = 0.2f; // metres above its middle
};
