/*
 * Switches a body's gravity between falling and rising as its position crosses the water level,
 * brakes it under water, and sets off one splash in the lifetime of the object.
 */
#include "game/level/objects/cBuoyancy.h"

#include "engine/physics/BulletRigidBody.h"
#include "game/audio/sounds.h"
#include "game/worlds/gameplay/cGameWorldZoduzoruzi.h"

using namespace Zelk;

static constexpr float GRAVITY_IN_AIR = -11.0f;             // metres a second squared
static constexpr float LIFT_IN_WATER = 12.0f;               // metres a second squared
static constexpr float WATER_DRAG = 1.0f, SPIN_DRAG = 4.0f; // shares of the speed, a second
static constexpr int SPLASH_DROPS = 6;
static constexpr vec3 WATER_COLOR = {107 / 255.0f, 166 / 255.0f, 1.0f};

void cBuoyancy::update(BulletRigidBody& body, const vec3& position, cGameWorld* world, float dt)
{
    auto* land = body.getMass() > 0.0f ? dynamic_cast<cGameWorldHmap*>(world) : nullptr;
    if (!land)
        return;

    const bool inWater = position.y < land->mWaterLevel;
    // This replaces the body's gravity, so under water it accelerates upwards at 12 and above the
    // surface falls at 11, which makes it bob.
    body.setGravity({0.0f, inWater ? LIFT_IN_WATER : GRAVITY_IN_AIR, 0.0f});
    if (!inWater)
        return;

    body.setLinearVelocity(body.getLinearVelocity() * (1.0f - WATER_DRAG * dt));
    body.setAngularVelocity(body.getAngularVelocity() * (1.0f - SPIN_DRAG * dt));

    // A position at or below the ground is under the terrain, not in open water, and leaves the
    // splash for later.
    if (mSplashed || land->getGroundHeight(position.x, position.z) >= position.y)
        return;
    mSplashed = true;
    playSound(eSoundTypes::WaterSplash, position);
    if (auto* run = dynamic_cast<cGameWorldZoduzoruzi*>(land))
        run->mEffects.meshParticleBulletDust(SPLASH_DROPS, {position.x, land->mWaterLevel, position.z}, WATER_COLOR);
}
