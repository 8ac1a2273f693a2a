#include "game/actors/pickups/cActorResource.h"

#include "game/actors/effects/scatter.h"
#include "game/worlds/cGameWorldHmap.h"

using namespace Zelk;

// By `eCollactableItem`.
static constexpr const char* MODELS[] = {"models/Resources/coin.h3d", "models/Resources/water.h3d",
                                         "models/Resources/food.h3d", "models/Resources/medicine.h3d"};

void cActorResource::create(cGameWorld* world)
{
    if (size_t(mResourceKind) < std::size(MODELS))
        mRenderModelFilename = MODELS[mResourceKind];
    cActorMesh::create(world);
    mLand = dynamic_cast<const cGameWorldHmap*>(world);
}

void cActorResource::update(float dt)
{
    cActorMesh::update(dt);
    if (mWorld->mEditMode)
        return;

    stepLootFlight(mPosition, mVelocity, dt);
    if (mLand)
        landOnFloor(mPosition, mVelocity, mLand->getGroundHeight(mPosition.x, mPosition.z) + 0.5f * mScale);
    setRenderNodeTransform();
    mLife -= dt;
}
