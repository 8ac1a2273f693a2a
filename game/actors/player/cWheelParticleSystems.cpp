#include "game/actors/player/cWheelParticleSystems.h"

#include "engine/physics/btmath.h"
#include "engine/physics/vehicle/BulletVehicle.h"
#include "engine/render/loadResource.h"
#include "engine/world/cGameWorld.h"
#include "game/actors/player/cActorVehicle.h"

using namespace Zelk;

static constexpr float DUSTY_SPIN = 8.0f; // radians a second

static constexpr const char* groundparticles[] = {
    nullptr,                        // None
    "particles/snow_smoke.pyro",    // Snow
    "particles/sand_smoke.pyro",    // Sand
    "particles/grass_smoke.pyro",   // Grass
    "particles/asphalt_smoke.pyro", // Rock
    "particles/asphalt_smoke.pyro", // Asphalt
    "particles/splash.pyro",        // Water
};

void cWheelParticleSystems::create(const cActorVehicle* vehicle, int wheel)
{
    mVehicle = vehicle;
    mWheel = wheel;

    const auto material = loadResource<cRenderResMaterial>("particle.material");
    for (size_t ground = 0; ground < mEffects.size(); ground++)
    {
        if (!groundparticles[ground])
            continue;
        const auto effect = loadResource<cRenderResPyro>(groundparticles[ground]);
        mEffects[ground] =
            std::make_unique<cRenderNodePyro>(vehicle->getWorld()->mRenderWorld.get(), effect, "", material);
        mEffects[ground]->setEmitting(false);
    }
}

void cWheelParticleSystems::update(float dt, eGroundType::Enum ground)
{
    const BulletWheel& wheel = mVehicle->getPhysicsVehicle()->mWheels[mWheel];
    const bool whirling = wheel.mActive && wheel.mContact && std::abs(wheel.mSpin) > DUSTY_SPIN;

    btVector3 source = wheel.mContactPoint;
    if (source.y() < mVehicle->getWaterLevel())
    {
        source.setY(mVehicle->getWaterLevel());
        ground = eGroundType::Water;
    }

    for (size_t kind = 0; kind < mEffects.size(); kind++)
    {
        cRenderNodePyro* effect = mEffects[kind].get();
        if (!effect)
            continue;
        effect->update(dt);
        const bool emitting = whirling && kind == size_t(ground);
        effect->setEmitting(emitting);
        if (emitting)
            effect->setTransformMatrix(toModelMatrix(btTransform(wheel.getMatrix().getBasis(), source)).m);
    }
}
