#include "game/actors/player/cActorVehicle.h"

#include "engine/core/random.h"
#include "engine/physics/btmath.h"
#include "engine/physics/vehicle/BulletVehicle.h"
#include "engine/world/cGameWorld.h"
#include "game/actors/effects/cMeshParticleSystem.h"
#include "game/actors/player/cPart.h"
#include "game/actors/player/cWheelBone.h"
#include "game/actors/player/vehicleModels.h"
#include "game/data/records/cVehicleData.h"

using namespace Zelk;

static constexpr int LOST_WHEEL = 3; // its kind among the mesh particles

static bool contains(std::string_view name, std::string_view part)
{
    return name.find(part) != name.npos;
}

/// Anywhere in the box between the two.
static vec3 randomBetween(const vec3& low, const vec3& high)
{
    return {randomFloat(low.x, high.x), randomFloat(low.y, high.y), randomFloat(low.z, high.z)};
}

// --- what comes off -------------------------------------------------------------------------------------------------

void cActorVehicle::createParts()
{
    createWheelBones();
    mLostWheels = std::make_unique<cMeshParticleSystem>(mWorld);
    if (!mWheels.empty())
        mLostWheels->addType(LOST_WHEEL, mRecord->getWheelMesh(), mRecord->getWheelPhysics(), mWheels.front().scale);

    for (const int mesh : cRenderNodeModel::getSubMeshIDs(mRenderNode->getHandle(), false))
    {
        const std::string name = cRenderNodeModel::getMeshName(mesh);
        const bbox2 box = cRenderNodeModel::getMeshLocalAABB(mesh);
        auto part = std::make_unique<cPart>(mesh, contains(name, "fallpart"), !contains(name, "nodeform"), name);
        part->setAABB(box.min, box.max);
        part->setLocalMatrix(getMeshMatrix(mesh).m);
        mParts.push_back(std::move(part));
    }
}

void cActorVehicle::createWheelBones()
{
    for (const std::unique_ptr<cWheelBoneDef>& def : mRecord->getWheelBoneDefs())
    {
        if (def->mWheelIndex < 0 || def->mWheelIndex >= getWheelCount())
            continue;
        for (int i = 0; cRenderNode* child = mRenderNode->getChild(i); i++)
            if (contains(child->getName(), def->mBoneName))
                mWheels[def->mWheelIndex].bone =
                    std::make_unique<cWheelBone>(child, toBullet(getMeshTranslation(child->getHandle())));
    }
}

void cActorVehicle::delParts()
{
    mParts.clear();
}

/// A part that has come off is still a mesh of the chassis, and must be placed against it.
void cActorVehicle::updateParts(const float* chassis)
{
    for (const std::unique_ptr<cPart>& part : mParts)
        if (part->getState() == cPart::Detached)
            cRenderNodeModel::setMeshTransformMatrix(
                part->getID(), (matrix4(chassis).inverted() * toModelMatrix(part->getBoneMatrix(), mScale)).m);
}

void cActorVehicle::repairParts()
{
    for (const std::unique_ptr<cPart>& part : mParts)
    {
        if (part->getState() != cPart::Detached)
            continue;
        part->repair();
        cRenderNodeModel::setMeshTransformMatrix(part->getID(), toModelMatrix(part->getLocalMatrix()).m);
    }
}

void cActorVehicle::blowUp()
{
    // The slowest and the fastest that each flies and turns.
    constexpr vec3 PART_FLIGHT[] = {{0.0f, 2.0f, -2.0f}, {0.0f, 4.0f, 2.0f}};
    constexpr vec3 PART_SPIN[] = {{5.0f, 5.0f, 5.0f}, {10.0f, 10.0f, 10.0f}};
    constexpr float CHASSIS_LEAP[] = {5.0f, 10.0f};
    constexpr vec3 CHASSIS_SPIN[] = {{-5.0f, 0.0f, 0.0f}, {5.0f, 5.0f, 5.0f}};

    for (const std::unique_ptr<cPart>& part : mParts)
    {
        if (!part->detachable() || part->getState() == cPart::Detached)
            continue;
        part->detach(mWorld->mPhysicsWorld.get(), mVehicle->getMatrix());
        const vec3 flight = randomBetween(PART_FLIGHT[0], PART_FLIGHT[1]);
        part->setVel(flight, randomBetween(PART_SPIN[0], PART_SPIN[1]));
    }

    BulletRigidBody& chassis = *getBone();
    btVector3 velocity = chassis.getLinearVelocity();
    velocity.setY(randomFloat(CHASSIS_LEAP[0], CHASSIS_LEAP[1]));
    chassis.setLinearVelocity(velocity);
    chassis.setAngularVelocity(chassis.getAngularVelocity() +
                               toBullet(randomBetween(CHASSIS_SPIN[0], CHASSIS_SPIN[1])));

    for (int wheel = 0; wheel < getWheelCount(); wheel++)
        detachWheelWithEffect(wheel);
}

void cActorVehicle::detachWheelWithEffect(int index)
{
    constexpr vec3 FLIGHT[] = {{-5.0f, 15.0f, -5.0f}, {5.0f, 20.0f, 5.0f}};
    constexpr float LIFE = 10.0f; // seconds

    BulletWheel& wheel = mVehicle->mWheels[index];
    if (!wheel.mActive)
        return;
    wheel.mActive = wheel.mContact = wheel.mOnBareGround = false;
    wheel.mSuspensionVelocity = 0.0f;

    if (mWheels[index].model)
        mWheels[index].model->show(false);
    mLostWheels->emitParticle(toEngine(wheel.getMatrix().getOrigin()), randomBetween(FLIGHT[0], FLIGHT[1]), LOST_WHEEL,
                              LIFE);
}
