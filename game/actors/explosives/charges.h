#pragma once

#include "engine/core/vecmath.h"
#include "game/actors/effects/eExplosionParticleType.h"

namespace Zelk
{
class cRenderNodeModel;
}
class cGameWorldZoduzoruzi;

/// What a level's barrels, sirens, mines and scripted explosions have in common: the bang, and the lamp that warns of
/// it.

/// Whom of the player's side a blast pushes without hurting.
enum class eSpared
{
    Nobody,
    OwnCar,
    AllVehicles, // a convoy's trucks, too
};

struct sCharge
{
    Zelk::vec3 center;
    float radius; // metres
    float force;
    int damage;
    eExplosionParticleType::Enum look;
    bool scorches; // the ground
    eSpared spares;
};

void detonate(cGameWorldZoduzoruzi& world, const sCharge& charge);

/// The model's last own mesh with this in its name, switched off. 0 without a model or such a mesh.
int findLamp(const Zelk::cRenderNodeModel* model, const char* name);
void switchLamp(int mesh, bool on); // 0 is ignored
