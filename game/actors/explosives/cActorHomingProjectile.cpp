#include "game/actors/explosives/cActorHomingProjectile.h"

#include "engine/core/scalar.h"

using namespace Zelk;

static constexpr float HIT_DISTANCE = 1.0f; // metres

void cActorHomingProjectile::create(cGameWorld* world)
{
    cActorProjectile::create(world);
    face(trackTarget()); // it is drawn, and its target may be gone, before the first update
    if (!mTarget)
        finishAt(nullptr);
}

vec3 cActorHomingProjectile::trackTarget()
{
    if (mTarget)
        mTargetPosition = mTarget->getPosition();
    return mTargetPosition - mPosition;
}

void cActorHomingProjectile::fly(const vec3& way, float step)
{
    face(way);
    if (const float distance = length(way); distance > HIT_DISTANCE)
        setPosition(mPosition + way * (step / distance));
    else
        finishAt(mTarget.get());
}

void cActorHomingProjectile::face(const vec3& way)
{
    if (length(way) > 0.0f)
        setOrientation(quat(Y_AXIS, PI - std::atan2(way.z, way.x))); // the nose is -X
}
