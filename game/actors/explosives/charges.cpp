#include "game/actors/explosives/charges.h"

#include "game/actors/player/cActorVehicle.h"
#include "game/audio/sounds.h"
#include "game/level/objects/meshes.h"
#include "game/worlds/gameplay/cGameWorldZoduzoruzi.h"

using namespace Zelk;

void detonate(cGameWorldZoduzoruzi& world, const sCharge& charge)
{
    for (cActorVehicle* vehicle : world.getPlayerVehicles())
    {
        const bool ownCar = vehicle == world.getPlayerVehicle(0);
        if (charge.spares == eSpared::AllVehicles || (charge.spares == eSpared::OwnCar && ownCar))
            world.addToExplosionExceptions(vehicle);
    }
    world.explosionOccured(charge.center, charge.radius, charge.force, charge.damage, charge.look, charge.scorches);
    playSound(eSoundTypes::Explosion, charge.center);
}

int findLamp(const cRenderNodeModel* model, const char* name)
{
    return model ? hideMeshes(*model, name) : 0;
}

void switchLamp(int mesh, bool on)
{
    if (mesh)
        cRenderNodeModel::showMesh(mesh, on);
}
