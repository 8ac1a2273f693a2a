/*
 * Turns the driver's controls into inputs for a physics vehicle and makes models, particles and
 * engine sound follow what the vehicle then does. The vehicle holds the true pose: update hands it
 * steering, throttle and brake and reads its matrices back, while the simulation step runs
 * separately in physicsUpdate. Shown and physical wheels share one index, which create sets up.
 * Speed, revs and forward direction read the vehicle directly, so they need create to have run and
 * destroy not yet.
 */
#include "tests/scene/cActorBuggy.h"

#include "engine/physics/btmath.h"
#include "tests/scene/cTown.h"

using namespace Zelk;

static constexpr float STEER_SPEED = 3.0f; // full locks per second
static constexpr float STEER_LOCK = 0.6f;  // radians, at a standstill
static constexpr float CALM_SPEED = 12.0f; // metres per second at which half of the lock is left
static constexpr float DUSTY_SPEED = 4.0f; // metres per second from which the wheels throw up sand
static constexpr float SMOKY_SLIP = 3.0f;  // metres per second that the tread slides over tar before it smokes
static const btVector3 GUN_MOUNT(0.0f, 1.09f, -0.5f);

static void place(cRenderNode& node, const btTransform& transform)
{
    float matrix[16];
    transform.getOpenGLMatrix(matrix);
    node.setTransformMatrix(matrix);
}

/// The mesh of that name; 0 if the model has none.
static int findMesh(const cRenderNodeModel& model, const std::string& name)
{
    for (const int mesh : cRenderNodeModel::getSubMeshIDs(model.getHandle(), false))
        if (name == cRenderNodeModel::getMeshName(mesh))
            return mesh;
    return 0;
}

void cActorBuggy::create(cGameWorld* world)
{
    cActor::create(world);
    mVehicle = std::make_unique<BulletVehicle>(world->mPhysicsWorld.get());
    // The actor's pose has to be set before this: it is just the vehicle's starting place, and
    // from here on the vehicle moves by itself.
    mVehicle->create(
        "vehicles/Buggy/buggy.xml",
        btTransform({mOrientation.x, mOrientation.y, mOrientation.z, mOrientation.w}, toBullet(mPosition)));

    cRenderWorld* scene = world->mRenderWorld.get();
    mModel = std::make_unique<cRenderNodeModel>(scene, "vehicles/Buggy/buggy.h3d", 0);
    mBrakeLight = findMesh(*mModel, "brake_light");
    mGun = std::make_unique<cRenderNodeModel>(scene, "vehicles/Weapons/machine_gun_mk3.h3d", 0);
    for (const char* hidden : {"muzzle_flash", "bulletpos"})
        cRenderNodeModel::setMeshFlags(findMesh(*mGun, hidden), cRenderNode::HIDDEN, false);

    const auto addEffect = [scene](const char* file) {
        cRenderResPyro effect(file);
        effect.loadFromFile();
        cRenderResMaterial material("particle.material");
        material.loadFromFile();
        return std::make_unique<cRenderNodePyro>(scene, effect, "", material);
    };
    for (const BulletWheel& wheel : mVehicle->mWheels)
    {
        sWheel& shown = mWheels.emplace_back();
        shown.model = std::make_unique<cRenderNodeModel>(scene, "vehicles/Buggy/wheel.h3d", 0);
        // The entry is already in the list, hence the minus one: the first wheel looks for arm_0.
        shown.arm = findMesh(*mModel, "arm_" + std::to_string(mWheels.size() - 1));
        // Wheels without drive keep null effects, which update and showWheel test for.
        if (!wheel.isDriven())
            continue;
        shown.smoke = addEffect("particles/asphalt_smoke.pyro");
        shown.dust = addEffect("particles/sand_smoke.pyro");
    }
    mSound.create("sounds/engine/car.xml");
}

void cActorBuggy::destroy()
{
    mSound.destroy();
    mWheels.clear();
    mGun.reset();
    mModel.reset();
    mVehicle.reset();
}

void cActorBuggy::update(float dt)
{
    steer(dt);
    mVehicle->setThrottle(mControls.throttle);
    mVehicle->setBrake(mControls.brake);

    const btTransform chassis = mVehicle->getMatrix();
    place(*mModel, chassis);
    place(*mGun, chassis * btTransform(btQuaternion::getIdentity(), GUN_MOUNT));
    cRenderNodeModel::setMeshFlags(mBrakeLight, mControls.brake > 0.0f ? 0 : cRenderNode::HIDDEN, false);
    for (size_t i = 0; i < mWheels.size(); i++)
        showWheel(i);
    // Comes after showWheel, so that the effects advance with this frame's place and emission.
    for (const sWheel& wheel : mWheels)
        for (cRenderNodePyro* effect : {wheel.smoke.get(), wheel.dust.get()})
            if (effect)
                effect->update(dt);
    mSound.update(dt, getRpm(), mControls.throttle, getPosition());
}

/// Turns the wheels smoothly, and the less the faster the car is.
void cActorBuggy::steer(float dt)
{
    // At 60 frames a second this moves by at most 0.05 a frame, so from the middle to full lock
    // takes 20 frames.
    mSteering += std::clamp(mControls.steering - mSteering, -STEER_SPEED * dt, STEER_SPEED * dt);
    // Full lock gives 0.6 radians at a standstill, 0.3 at 12 m/s and 0.2 at 24 m/s.
    mVehicle->setSteerAngle(mSteering * STEER_LOCK * CALM_SPEED / (CALM_SPEED + getSpeed()));
}

void cActorBuggy::showWheel(size_t index)
{
    BulletWheel& wheel = mVehicle->mWheels[index];
    const sWheel& shown = mWheels[index];
    wheel.calcPositions();
    btTransform hub = wheel.getMatrix();
    if (wheel.mConnectionPoint.x() > 0.0f) // the axle points to the right, and the model has its outer face there
        hub *= btTransform(btQuaternion({0.0f, 0.0f, 1.0f}, SIMD_PI));
    place(*shown.model, hub);

    float arm[16];
    wheel.getBoneTransform(wheel.mConnectionPoint).getOpenGLMatrix(arm);
    cRenderNodeModel::setMeshTransformMatrix(shown.arm, arm);

    // Smoke and dust are created together, so one test covers both.
    if (!shown.dust)
        return;
    const vec3 contact = toEngine(wheel.mContactPoint);
    const bool onRoad = static_cast<cTown*>(mWorld)->isOnRoad(contact);
    // The surplus or missing spin as a speed of the tread: 10 radians per second too many on a
    // wheel of 0.4 m radius make 4 m/s, enough to smoke.
    const float slip = std::abs(wheel.mSpin - wheel.mFreeRollingSpin) * wheel.mRadius;
    shown.smoke->setTransform(contact, ypr(), {1.0f, 1.0f, 1.0f});
    shown.smoke->setEmitting(wheel.mContact && onRoad && slip > SMOKY_SLIP);
    shown.dust->setTransform(contact, ypr(), {1.0f, 1.0f, 1.0f});
    // Dust depends on the car's speed and not on slip. onRoad keeps the two effects apart, and a
    // wheel in the air gives neither.
    shown.dust->setEmitting(wheel.mContact && !onRoad && getSpeed() > DUSTY_SPEED);
}

vec3 cActorBuggy::getPosition() const
{
    // Before create and after destroy there is no vehicle, and the actor's own position stands in.
    return mVehicle ? toEngine(mVehicle->getMatrix().getOrigin()) : mPosition;
}

vec3 cActorBuggy::getForward() const
{
    return toEngine(mVehicle->getMatrix().getBasis().getColumn(2));
}
