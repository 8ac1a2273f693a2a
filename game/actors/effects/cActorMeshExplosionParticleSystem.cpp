/*
 * Shows a mesh explosion as an actor of the world. `create` begins the particle system, and
 * `update` hands it the actor's position and emitting flag before each step, so moving the actor
 * moves what is still to come. Once the system reports that nothing is left, edit mode begins a
 * new one, while the game may remove the actor.
 */
#include "game/actors/effects/cActorMeshExplosionParticleSystem.h"

#include "engine/core/cClassInfo.h"
#include "engine/world/cGameWorld.h"
#include "game/actors/effects/cMeshExplosionParticleSystem.h"

using namespace Zelk;

static constexpr float REACH = 10.0f; // metres that its cubes fly

void cActorMeshExplosionParticleSystem::registerClass()
{
    using T = cActorMeshExplosionParticleSystem;
    using namespace eExplosionParticleType;
    cClassInfo& info = addClass();
    info.property("ExplosionType", &T::mExplosionType)
        .setGroup("GameLogic")
        .editorEnum({{"Small", Small}, {"Normal", Normal}, {"Smoke", Smoke}});
    info.property("Emitting", &T::mEmitting);
    info.property("RemoveOnFinish", &T::mRemoveOnFinish);
}

cActorMeshExplosionParticleSystem::cActorMeshExplosionParticleSystem() = default;
cActorMeshExplosionParticleSystem::~cActorMeshExplosionParticleSystem() = default;

void cActorMeshExplosionParticleSystem::create(cGameWorld* world)
{
    cActor::create(world);
    mVirtualization.mRadius = REACH;
    // `destroy` drops only the editor's cube and keeps the system, so an actor that is created
    // again goes on with its explosion where it stopped.
    if (!mSystem)
        begin();

    if (world->mShowLogic)
    {
        mEditorCube =
            std::make_unique<cRenderNodeModel>(world->mRenderWorld.get(), "editor/models/particle_cube.h3d", 0);
        mEditorCube->place(mPosition);
    }
}

void cActorMeshExplosionParticleSystem::destroy()
{
    mEditorCube.reset();
}

void cActorMeshExplosionParticleSystem::update(float dt)
{
    checkVirtuality();
    if (mEditorCube)
        mEditorCube->place(mPosition);

    mSystem->mPosition = mPosition;
    mSystem->mEmitting = mEmitting;
    if (mSystem->update(dt))
        return;
    // With `mRemoveOnFinish` off the actor stays with its finished system, and continuous smoke
    // resumes if `mEmitting` is switched on later.
    if (mWorld->mEditMode)
        begin();
    else if (mRemoveOnFinish)
        removeFromWorld();
}

bool cActorMeshExplosionParticleSystem::hasRenderNode(const cRenderNode* node) const
{
    return node && node == mEditorCube.get();
}

cObject* cActorMeshExplosionParticleSystem::getComponent_(const cClassInfo* type)
{
    return type == cComponentVirtualization::mClassInfo ? &mVirtualization : nullptr;
}

void cActorMeshExplosionParticleSystem::checkVirtuality()
{
    mVirtualization.checkVirtuality(this, mWorld, nullptr, mPosition);
}

void cActorMeshExplosionParticleSystem::begin()
{
    // Position and type are read here, so a type changed in the editor shows from the next repeat.
    mSystem = std::make_unique<cMeshExplosionParticleSystem>(mPosition, mExplosionType);
}
