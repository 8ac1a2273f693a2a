#pragma once

#include "game/actors/explosives/sExplosion.h"

namespace Zelk
{
class cRenderNodeModel;
}
class cGameWorldZoduzoruzi;

/// What a level's barrels, sirens, mines and scripted explosions have in common: the bang, and the lamp that warns of
/// it.

void detonate(cGameWorldZoduzoruzi& world, const sExplosion& explosion);

/// The model's last own mesh with this in its name, switched off. 0 without a model or such a mesh.
int findLamp(const Zelk::cRenderNodeModel* model, const char* name);
void switchLamp(int mesh, bool on); // 0 is ignored
