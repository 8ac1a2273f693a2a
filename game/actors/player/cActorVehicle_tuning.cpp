/*
 * Turns a vehicle record and the player's saved upgrades into the car's working numbers, then
 * handles what wears those numbers down. Both tuning methods set fuel, health and armour first,
 * fit the chassis mod and tune the engine; the upgrade-based one also loads the gun and builds its
 * turret. Later hits pass through the armour set here before they reach the health, and the health
 * bar can be flashed over the car.
 */
#include "game/actors/player/cActorVehicle.h"

#include "engine/gui/widgets/cSlider.h"
#include "engine/physics/vehicle/BulletVehicle.h"
#include "game/actors/player/vehicleModels.h"
#include "game/app/widgets/actions.h"
#include "game/audio/sounds.h"
#include "game/data/records/cGameData.h"
#include "game/data/save/cUserData.h"
#include "game/worlds/gameplay/cGameWorldZoduzoruzi.h"

using namespace Zelk;

// --- tuning ---------------------------------------------------------------------------------------------------------

void cActorVehicle::applyBlockyTuning(const cVehicleData* record)
{
    // Levels are stored for each vehicle and part; bought turns a level into the fraction at which
    // the record's ranges are read.
    const auto level = [&](eTuningType::Enum part) { return userData().getVehicleUpgradeLevel(record->mID, part); };
    const auto bought = [&](eTuningType::Enum part) { return record->getTuning(part)->getLevelFraction(level(part)); };

    mFuel = mMaxFuel = record->mFuelTuning.mFuelTank.at(bought(eTuningType::Fuel));
    setHealth(int(record->mChassisTuning.mDurability.at(bought(eTuningType::Chassis))));
    mVehicleArmour = int(record->mChassisTuning.mArmor.at(bought(eTuningType::Chassis)));
    fitChassisMod(findChassisMod(*record, level(eTuningType::Chassis)));
    tuneEngine(*record, bought(eTuningType::Engine));

    const int chosen = userData().getCurrentWeapon(record->mID);
    // A tank's own turret overrides whatever weapon was chosen. The id has to be settled first,
    // because the level, the damage and the mesh all follow from it.
    mWeaponId = record->mIsTank ? eWeaponID::TankTurret : chosen;
    mWeaponLevel = userData().getWeaponUpgradeLevel(mWeaponId);
    // These two values stand when no weapon has the id, so the car then drives unarmed.
    mWeaponDamage = 1;
    mAmmo = 0;
    if (const cWeaponData* weapon = getWeapon())
    {
        const cWeaponUpgradeData& upgrade = weapon->mUpgrade;
        loadWeapon(*weapon, int(upgrade.mAmmo.at(bought(eTuningType::AmmoBox))),
                   int(upgrade.mRpm.at(upgrade.getLevelFraction(mWeaponLevel))));
        createTurret();
    }

    // Has to come after fitChassisMod, which clears the spinners and may bring in a mod with some
    // of its own.
    mMovingMeshes.findSpinners({mRenderNode.get(), mChassisMod.get()});
}

// Takes the top of each range without asking for the saved levels, except for the weapon's, and
// leaves the car without armour. It loads no ammunition and builds no turret; a car that isn't a
// tank keeps the weapon id it had.
void cActorVehicle::applyFullTuning(const cVehicleData* record)
{
    mFuel = mMaxFuel = record->mFuelTuning.mFuelTank.second;
    setHealth(record->mChassisTuning.mDurability.second);
    mVehicleArmour = 0;
    fitChassisMod(record->mChassisMods.empty() ? nullptr : &record->mChassisMods.back().renderName);
    tuneEngine(*record, 1.0f);

    if (record->mIsTank)
        mWeaponId = eWeaponID::TankTurret;
    mWeaponLevel = userData().getWeaponUpgradeLevel(mWeaponId);
}

// Null takes the mod off. The moving meshes are searched again in either case, as the body itself
// can have springs too.
void cActorVehicle::fitChassisMod(const std::string* model)
{
    mMovingMeshes.clear(); // some may be the old armour's meshes
    mChassisMod = model ? std::make_unique<cRenderNodeModel>(mWorld->mRenderWorld.get(), *model, 0) : nullptr;
    mMovingMeshes.findSprings(mRecord->mSpringParts, {mRenderNode.get(), mChassisMod.get()});
}

// The torque can only be set while there is a physics vehicle, but the top speed is kept either
// way.
void cActorVehicle::tuneEngine(const cVehicleData& record, float fraction)
{
    if (mVehicle)
        mVehicle->tuneSetTorqueMul(record.mEngineTuning.mTorqueMul.at(fraction));
    mTopSpeed = record.mEngineTuning.mTopSpeed.at(fraction);
}

// --- harm -----------------------------------------------------------------------------------------------------------

int cActorVehicle::addDamage(int damage, const vec3& position, cActorDestroyable* attacker, int bonus)
{
    // The world hears of the full damage, before armour takes its part.
    if (cGameWorldZoduzoruzi* world = getGameplayWorld())
        world->vehicleDamaged(damage);
    if (attacker && (attacker->getKind() == eActorKind::Zombie || attacker->isThrown()))
        playSound(eSoundTypes::PlayerDamage, mPosition);

    // Armour is subtracted from every hit: with 3 of it, a hit of 10 costs 7 and a hit of 3 costs
    // nothing.
    if (damage <= mVehicleArmour)
        return 0;
    return cActorDestroyable::addDamage(damage - mVehicleArmour, position, attacker, bonus);
}

/// What was thrown may have left the world since it struck.
void cActorVehicle::takeThrownHits()
{
    // The list is emptied before the loop, so a hit that is added meanwhile waits for the next
    // call and can't disturb this one. With no attacker to pass on, addDamage won't play the
    // sound, so it is played here.
    for (const sThrownHit& hit : std::exchange(mThrownHits, {}))
    {
        playSound(eSoundTypes::PlayerDamage, mPosition);
        addDamage(hit.damage, hit.position, nullptr, 0);
    }
}

void cActorVehicle::inExplosionArea(const vec3& center, float radius, float distance, float force, int damage,
                                    bool spin)
{
    constexpr float AS_GOOD_AS_A_HIT = 0.8f, LEAST_SHARE = 0.1f;

    // Distance counts from the car's bounding sphere. With a blast radius of 10 and a bounding
    // radius of 2, a distance of 3 gives 0.9 and so full damage, 7 gives half, and anything from
    // 11 on gets the least share.
    const float nearness = 1.0f - std::max(distance - mBoundingRadius, 0.0f) / radius;
    const float share = nearness > AS_GOOD_AS_A_HIT ? 1.0f : std::max(LEAST_SHARE, nearness);
    if (cGameWorldZoduzoruzi* world = getGameplayWorld())
        world->addDamage(this, nullptr, int(share * float(damage)), mPosition);
}

void cActorVehicle::addHp(float fraction)
{
    mDamaged = true;
    // Never goes above the maximum: at 200 of 250, a fraction of 0.5 would give 325 and is cut to
    // 250.
    mHealth = std::min(mHealth + int(float(mMaxHealth) * fraction), mMaxHealth);
}

// Lasts until one of the tuning methods sets the armour again.
void cActorVehicle::makeInvulnerable()
{
    constexpr int THICKER_THAN_ANY_DAMAGE = 100000;
    mVehicleArmour = THICKER_THAN_ANY_DAMAGE;
}

// --- health bar -----------------------------------------------------------------------------------------------------

void cActorVehicle::createHpSlider()
{
    addHpSlider("images/health_bar.png", 128.0f, 16.0f);
}

void cActorVehicle::showHpSlider(float seconds)
{
    constexpr float FADE_TIME = 0.5f;

    if (!mHpSlider)
        return;
    // A fade still waiting from an earlier call would otherwise dim the bar too soon.
    mHpSlider->stopAllActions();
    mHpSlider->setOpacity(1.0f);
    mHpSlider->runAction(after(seconds, fadeTo(FADE_TIME, mHpSliderRestingOpacity)));
}
