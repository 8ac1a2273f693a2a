/*
 * Fits out the player for the arena modes: a fully tuned vehicle, an ammo gauge, and pickups that
 * arm a car but only reload a tank.
 */
#include "game/worlds/modes/cGameWorldArena.h"

#include "engine/gui/text/localization.h"
#include "game/actors/pickups/cActorWeaponPickup.h"
#include "game/actors/player/cActorVehicle.h"
#include "game/audio/sounds.h"
#include "game/data/records/cGameData.h"

void cGameWorldArena::setup()
{
    cGameWorldZoduzoruzi::setup();
    createGauge(eGauge::AmmoOnly);
}

void cGameWorldArena::mountWeapon(const cActorWeaponPickup& pickup)
{
    if (pickup.getWeaponID() != eWeaponID::None)
        mPlayerVehicle->createTurretById(pickup.getWeaponID());
    playSound(eSoundTypes::AmmoPickup);
}

void cGameWorldArena::takeWeapon(const cActorWeaponPickup& pickup)
{
    if (!mPlayerVehicle->getVehicleData()->mIsTank)
    {
        // mountWeapon() plays the pickup sound itself, hence the return before the second one.
        mountWeapon(pickup);
        return;
    }
    mPlayerVehicle->addAmmo(1.0f);
    playSound(eSoundTypes::AmmoPickup);
}

void cGameWorldArena::createPlayerVehicle()
{
    const cVehicleData* record = gameData().getVehicleByID(getVehicleID());
    placePlayerVehicle(record);
    mPlayerVehicle->applyFullTuning(record);
    // A tank gets its gun here because takeWeapon() never mounts one on it. This needs
    // mPlayerVehicle, so the vehicle is placed first.
    if (record->mIsTank)
        mPlayerVehicle->createTurretById(eWeaponID::TankTurret);
}

void cGameWorldArena::createIngameMenu()
{
    createPauseMenu("RESTART", RestartButton);
}
