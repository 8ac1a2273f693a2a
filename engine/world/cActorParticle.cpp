/*
 * Runs one particle effect from settings that are kept in the actor and handed over whenever the
 * effect is built. createRenderNode() does that on entering a world and again when a file name
 * changes. update() then advances the effect and watches for its end, which counts only once
 * particles have been seen. In edit mode the end rebuilds everything; otherwise the actor may
 * release itself from its world.
 */
#include "engine/world/cActorParticle.h"

#include "engine/core/cClassInfo.h"
#include "engine/render/loadResource.h"
#include "engine/world/cGameWorld.h"

namespace Zelk
{

constexpr float PRE_WARM_STEP = 1.0f / 60.0f; // seconds
constexpr vec3 NO_SCALE = {1.0f, 1.0f, 1.0f};

void cActorParticle::registerClass()
{
    using Self = cActorParticle;
    cClassInfo& info = addClass();
    info.property("EffectFilename", &Self::getEffectFilename, &Self::setEffectFilename);
    info.property("MaterialFilename", &Self::getMaterialFilename, &Self::setMaterialFilename);
    info.property("EmitterDirection", &Self::getEmitterDirection, &Self::setEmitterDirection);
    info.property("AirVector", &Self::getAirVector, &Self::setAirVector);
    info.property("EmitterScale", &Self::getEmitterScale, &Self::setEmitterScale);
    info.property("LocalBoundingBoxSize", &Self::getLocalBoundingBoxSize, &Self::setLocalBoundingBoxSize);
    info.property("Emitting", &Self::getEmitting, &Self::setEmitting);
    info.property("RemoveOnFinish", &Self::getRemoveOnFinish, &Self::setRemoveOnFinish);
    info.property("PreWarmTime", &Self::getPreWarmTime, &Self::setPreWarmTime);
    info.property("SimulationSpeedMul", &Self::getSimulationSpeedMul, &Self::setSimulationSpeedMul);
}

void cActorParticle::create(cGameWorld* world)
{
    cActor::create(world);
    createRenderNode();
}

void cActorParticle::createRenderNode()
{
    cRenderWorld* scene = mWorld->mRenderWorld.get();
    const auto material = loadResource<cRenderResMaterial>(mMaterialFilename);
    const auto effect = loadResource<cRenderResPyro>(mEffectFilename);

    mEffect = std::make_unique<cRenderNodePyro>(scene, effect, "", material);
    mEffect->setEmitterScale(mEmitterScale);
    mEffect->setEmitterDirection(mEmitterDirection);
    mEffect->setEmitting(mEmitting);
    // The default of mAirVector must not replace the effect's own wind, so only a value that was
    // really set is passed on.
    if (mAirVectorSet)
        mEffect->setAirVector(mAirVector);
    mEffect->setBoundingBoxSize(mBoundingBoxSize);
    if (mWorld->mEditMode)
        mEditorCube = std::make_unique<cRenderNodeModel>(scene, "editor/models/particle_cube.h3d", 0);
    // Called for the new nodes, which have no place yet; it moves the effect and the cube
    // together.
    setPosition(mPosition);
    mHadParticles = false;

    // Small steps instead of one long one, rounded up: 0.04 seconds take three steps. Neither
    // mSimulationSpeedMul nor mSimulating counts here.
    for (float left = mPreWarmTime; left > 0.0f; left -= PRE_WARM_STEP)
        mEffect->update(PRE_WARM_STEP);
}

void cActorParticle::destroy()
{
    mEffect.reset();
    mEditorCube.reset();
}

void cActorParticle::update(float dt)
{
    if (!mEffect)
        return;
    if (mSimulating)
        mEffect->update(dt * mSimulationSpeedMul);

    if (mEffect->hasParticles())
    {
        mHadParticles = true;
        return;
    }
    // No particles can also mean that none has come out yet, or that an endless effect is between
    // two bursts.
    if (!mHadParticles || mEffect->hasInfiniteLife())
        return;

    if (mWorld->mEditMode)
    {
        // This bypasses the world's lists, so the actor keeps its slot and its InWorld state while
        // its nodes are replaced.
        destroy();
        create(mWorld);
    }
    else if (mRemoveOnFinish)
    {
        // This only queues the actor. purgeActors() destroys it at the start of a later frame, so
        // the world's running loop still finds it in place.
        mWorld->releaseActor(this);
    }
}

void cActorParticle::setPosition(const vec3& position)
{
    cActor::setPosition(position);
    if (mEffect)
        mEffect->setTransform(position, ypr(), NO_SCALE);
    if (mEditorCube)
        mEditorCube->setTransform(position, ypr(), NO_SCALE);
}

void cActorParticle::setEffectFilename(const std::string& file)
{
    mEffectFilename = file;
    restart();
}

void cActorParticle::setMaterialFilename(const std::string& file)
{
    mMaterialFilename = file;
    restart();
}

void cActorParticle::restart()
{
    // Without an effect the new name just waits for create().
    if (mEffect)
        createRenderNode();
}

void cActorParticle::setEmitterDirection(const vec3& direction)
{
    if (mEffect)
        mEffect->setEmitterDirection(direction);
    else
        mEmitterDirection = direction;
}

void cActorParticle::setAirVector(const vec3& wind)
{
    if (mEffect)
        return mEffect->setAirVector(wind);
    mAirVector = wind;
    mAirVectorSet = true;
}

void cActorParticle::setEmitterScale(float scale)
{
    // Stored for the next effect, unlike the value of setParticleScale(): after a scale of 2 here
    // and 3 there the effect shows 3, and 2 again once it restarts.
    mEmitterScale = scale;
    setParticleScale(scale);
}

void cActorParticle::setParticleScale(float scale)
{
    if (mEffect)
        mEffect->setEmitterScale(scale);
}

void cActorParticle::setLocalBoundingBoxSize(const vec3& size)
{
    mBoundingBoxSize = size;
    if (mEffect)
        mEffect->setBoundingBoxSize(size);
}

void cActorParticle::setEmitting(bool emitting)
{
    mEmitting = emitting;
    if (mEffect)
        mEffect->setEmitting(emitting);
}

} // namespace Zelk
