#include "game/actors/player/cActorGarageVehicle.h"

#include "engine/core/cClassInfo.h"
#include "engine/core/scalar.h"
#include "engine/physics/btmath.h"
#include "engine/physics/descriptionXml.h"
#include "game/actors/player/vehicleModels.h"
#include "game/audio/sounds.h"
#include "game/data/records/cGameData.h"
#include "game/data/save/cUserData.h"
#include "game/worlds/cGameWorldBase.h"

using namespace Zelk;

static constexpr int BEST_CHASSIS_LEVEL = 100, BEST_WEAPON_LEVEL = 99;
static constexpr float HUB_DROP = 0.7f, BOTTOM_DROP = 0.8f; // shares of the springs' length
static constexpr float CHASSIS_DELAY = 0.5f;                // seconds

// The swap of weapons, by its time. Both linger just above their place, where the player can see them.
static constexpr float SWAP_BEGINS = 1.0f, OLD_LINGERS_UNTIL = 0.96f, EXCHANGE = 0.5f;
static constexpr float NEW_LINGERS_FROM = 0.05f, NEW_LINGERS_UNTIL = 0.01f;
static constexpr float LINGERING_PACE = 0.05f;
static constexpr float SWAP_HEIGHT = 10.0f; // metres

void cActorGarageVehicle::registerClass()
{
    addClass().property("VehicleID", &cActorGarageVehicle::getVehicleID, &cActorGarageVehicle::setVehicleID);
}

void cActorGarageVehicle::setVehicleData(const cVehicleData* record)
{
    mRecord = record;
    mRenderModelFilename = record->mMenuChassisMesh.empty() ? record->getChassisMesh() : record->mMenuChassisMesh;
    mShadowCasterTemplate = record->mSoftShadow;
    parseVehicleXml(record->getPhysics());
}

void cActorGarageVehicle::setVehicleID(int id)
{
    mVehicleID = id;
    mFullTuning = false;
    if (const cVehicleData* record = gameData().getVehicleByID(id))
        setVehicleData(record);
}

void cActorGarageVehicle::parseVehicleXml(const std::string& file)
{
    pugi::xml_document document;
    loadDescription(file.c_str(), document);
    const pugi::xml_node wheels = document.child("VEHICLE").child("WHEELS");
    if (!wheels)
        return;

    mConnectionPoints.clear();
    for (const pugi::xml_node& wheel : wheels.children("WHEEL"))
    {
        mConnectionPoints.push_back(toEngine(readVector(wheel.child("CONNECTIONPOINT"))));
        mSuspensionRestLength = wheel.child("SUSPENSION_RESTLENGTH").attribute("value").as_float(mSuspensionRestLength);
        mWheelRadius = wheel.child("RADIUS").attribute("value").as_float(mWheelRadius);
    }
}

void cActorGarageVehicle::create(cGameWorld* world)
{
    cActorCubicMesh::create(world);
    if (!mRecord || !mRenderNode)
        return;

    while (mWheels.size() < mConnectionPoints.size())
        mWheels.push_back(std::make_unique<cRenderNodeModel>(world->mRenderWorld.get(), mRecord->getWheelMesh(), 0));
    for (const int light : findMeshesNamed(*mRenderNode, BRAKE_LIGHT_MESH))
        cRenderNodeModel::showMesh(light, false);
    applyTuning(false);
    createTurret();
    setRenderNodeTransform();
}

void cActorGarageVehicle::destroy()
{
    cActorCubicMesh::destroy();
    mWheels.clear();
    mChassisMod.reset();
    mShownChassisLevel = -1;
    mTurret.reset();
}

void cActorGarageVehicle::update(float dt)
{
    cActorCubicMesh::update(dt);

    if (mChassisDelay > 0.0f && (mChassisDelay -= dt) <= 0.0f)
        applyTuning(false);
    if (mSwapTime > EXCHANGE)
        raiseOldWeapon(dt);
    else if (mSwapTime > 0.0f)
        lowerNewWeapon(dt);

    refreshChassisMod();
    mMaterial.setUniform("localTime", 0.0f, 1.0f, 0.0f, 0.0f, true); // a tank's tracks stand still
}

void cActorGarageVehicle::setRenderNodeTransform()
{
    cActorCubicMesh::setRenderNodeTransform();
    refreshWheels();
    refreshChassisMod();
    refreshTurret();
}

void cActorGarageVehicle::applyTuning(bool animate)
{
    if (!mRecord || !mRenderNode)
        return;

    const int chassisLevel =
        mFullTuning ? BEST_CHASSIS_LEVEL : userData().getVehicleUpgradeLevel(mRecord->mID, eTuningType::Chassis);
    if (chassisLevel != mShownChassisLevel)
    {
        if (animate)
        {
            mChassisDelay = CHASSIS_DELAY;
            return;
        }
        mShownChassisLevel = chassisLevel;
        const std::string* model = findChassisMod(*mRecord, chassisLevel);
        mChassisMod = model ? std::make_unique<cRenderNodeModel>(mWorld->mRenderWorld.get(), *model, 0) : nullptr;
        refreshChassisMod();
    }

    const int weapon = userData().getCurrentWeapon(mRecord->mID);
    const int weaponLevel = userData().getWeaponUpgradeLevel(weapon);
    if (weapon == mShownWeaponID && weaponLevel == mShownWeaponLevel)
        return;
    if (animate)
    {
        mSwapTime = SWAP_BEGINS;
        return;
    }
    mShownWeaponID = weapon;
    mShownWeaponLevel = weaponLevel;
    createTurret();
    refreshTurret();
}

float cActorGarageVehicle::getCarBottom() const
{
    const float top = mConnectionPoints.empty() ? 0.0f : mConnectionPoints.front().y;
    return top - BOTTOM_DROP * mSuspensionRestLength - mWheelRadius;
}

void cActorGarageVehicle::refreshWheels()
{
    for (size_t i = 0; i < mWheels.size(); i++)
    {
        const vec3 hub = mConnectionPoints[i] - Y_AXIS * (HUB_DROP * mSuspensionRestLength);
        const quat outwards(Y_AXIS, hub.x < 0.0f ? WHEEL_FLIP : 0.0f);
        const float scale = getWheelScale(*mWheels[i], mWheelRadius);
        mWheels[i]->setTransformMatrix(
            (getWorldMatrix(mRenderNode->getHandle()) * matrix4(outwards, hub, {scale, scale, scale})).m);
    }
}

void cActorGarageVehicle::refreshChassisMod()
{
    if (mChassisMod)
        mChassisMod->setTransformMatrix(getWorldMatrix(mRenderNode->getHandle()).m);
}

void cActorGarageVehicle::createTurret()
{
    if (mFullTuning && !mRecord->mIsTank)
        return;

    mTurret.reset();
    const int id = mRecord->mIsTank ? eWeaponID::TankTurret : userData().getCurrentWeapon(mRecord->mID);
    const cWeaponData* weapon = gameData().getWeaponByID(id);
    if (!weapon)
        return;
    const int level = mFullTuning ? BEST_WEAPON_LEVEL : std::max(userData().getWeaponUpgradeLevel(id), 0);
    mTurret = std::make_unique<cRenderNodeModel>(mWorld->mRenderWorld.get(), weapon->getMeshName(level), 0);
    showGunAtRest(*mTurret);
}

void cActorGarageVehicle::refreshTurret()
{
    if (!mTurret)
        return;
    const int mount = findTurretParent(*mRenderNode, *mRecord);
    const matrix4 place({}, mRecord->mTurretPos + Y_AXIS * mTurretLift, {1.0f, 1.0f, 1.0f});
    mTurret->setTransformMatrix((getWorldMatrix(mount ? mount : mRenderNode->getHandle()) * place).m);
}

void cActorGarageVehicle::raiseOldWeapon(float dt)
{
    const bool lingering = mSwapTime < SWAP_BEGINS && mSwapTime > OLD_LINGERS_UNTIL;
    mSwapTime = std::max(mSwapTime - (lingering ? LINGERING_PACE * dt : dt), EXCHANGE); // no hitch skips the landing
    mTurretLift = SWAP_HEIGHT * (SWAP_BEGINS - mSwapTime) / (SWAP_BEGINS - EXCHANGE);
    if (mSwapTime <= EXCHANGE)
        applyTuning(false);
    refreshTurret();
}

void cActorGarageVehicle::lowerNewWeapon(float dt)
{
    const bool lingering = mSwapTime < NEW_LINGERS_FROM && mSwapTime > NEW_LINGERS_UNTIL;
    mSwapTime -= lingering ? LINGERING_PACE * dt : dt;
    mTurretLift = SWAP_HEIGHT * std::max(mSwapTime, 0.0f) / EXCHANGE;
    refreshTurret();
    if (mSwapTime > 0.0f)
        return;

    playSound("sounds/activity.wav");
    if (auto* garage = dynamic_cast<cGameWorldBase*>(mWorld))
        garage->spawnEffect();
}
