/*
 * Each blow sets a shake amplitude, and the following updates let it run out while they displace
 * the drawn model. The body stays where the physics has it. When the gate is destroyed, the
 * gameplay world, if there is one, is told that the mission has failed.
 */
#include "game/level/objects/cActorBaseGate.h"

#include "engine/core/cClassInfo.h"
#include "engine/core/random.h"
#include "engine/core/scalar.h"
#include "engine/physics/btmath.h"
#include "game/worlds/gameplay/cGameWorldZoduzoruzi.h"

using namespace Zelk;

static constexpr float SHAKE_AMPLITUDE = 0.25f; // metres
static constexpr float SHAKE_DECAY = 5.0f;      // metres a second

void cActorBaseGate::registerClass()
{
    addClass();
}

void cActorBaseGate::update(float dt)
{
    // This sets the model back on its body, so the offsets below don't add up from frame to frame.
    cActorMovingMesh::update(dt);
    if (mShakeAmplitude <= 0.0f)
        return;

    const vec3 direction = normalizedOr({randomSpread(1.0f), randomSpread(1.0f), randomSpread(1.0f)}, Y_AXIS);
    if (mBody && mRenderNode)
    {
        btTransform place = mBody->getMatrix();
        place.getOrigin() += toBullet(direction * mShakeAmplitude);
        moveModel(*mRenderNode, toModelMatrix(place, getModelScale()));
    }
    // One blow lasts 0.25 / 5 = 0.05 seconds, and a further one starts that time anew.
    mShakeAmplitude -= SHAKE_DECAY * dt;
}

int cActorBaseGate::addDamage(int damage, const vec3& position, cActorDestroyable* attacker, int bonus)
{
    mShakeAmplitude = SHAKE_AMPLITUDE;
    return cActorMovingMesh::addDamage(damage, position, attacker, bonus);
}

void cActorBaseGate::imDestroyed()
{
    cActorMovingMesh::imDestroyed();
    if (cGameWorldZoduzoruzi* world = getGameplayWorld())
        world->missionFailed();
}
