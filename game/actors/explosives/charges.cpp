/*
 * Reports a blast to the world with its sound, and switches a model's warning lamp by mesh number,
 * where 0 means there is no lamp.
 */
#include "game/actors/explosives/charges.h"

#include "game/audio/sounds.h"
#include "game/level/objects/meshes.h"
#include "game/worlds/gameplay/cGameWorldZoduzoruzi.h"

using namespace Zelk;

void detonate(cGameWorldZoduzoruzi& world, const sExplosion& explosion)
{
    world.explosionOccured(explosion);
    playSound(eSoundTypes::Explosion, explosion.center);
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
