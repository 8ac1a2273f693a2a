#pragma once

#include "game/level/objects/meshes.h"

class cVehicleData;

/// How the models of a vehicle fit together, on the road as in the garage.

// What the meshes of a weapon have in their names.
inline constexpr const char* MUZZLE_FLASH_MESH = "muzzle_flash";
inline constexpr const char* MUZZLE_MESH = "bulletpos"; // only marks a place
inline constexpr const char* BARREL_MESH = "tower_turret";

inline constexpr const char* BRAKE_LIGHT_MESH = "brake_light"; // the whole name
inline constexpr float WHEEL_FLIP = 3.14f;                     // radians: one model serves both sides

/// Hides the flash and the mark of the muzzle, for a weapon that is only looked at.
void showGunAtRest(const Zelk::cRenderNodeModel& gun);
/// At which a wheel's model has this radius.
float getWheelScale(const Zelk::cRenderNodeModel& wheel, float radius);
/// The mesh of the chassis that carries the weapon.
int findTurretParent(const Zelk::cRenderNodeModel& chassis, const cVehicleData& record);
/// The file of the armour that a chassis of this level wears, or null.
const std::string* findChassisMod(const cVehicleData& record, int level);
