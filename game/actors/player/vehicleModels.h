#pragma once

#include "engine/core/vecmath.h"

#include <string>
#include <vector>

namespace Zelk
{
class cRenderNodeModel;
}
class cVehicleData;

/// How the models of a vehicle fit together, on the road as in the garage. A mesh is a node's handle; 0 is none.

// What the meshes of a weapon have in their names.
inline constexpr const char* MUZZLE_FLASH_MESH = "muzzle_flash";
inline constexpr const char* MUZZLE_MESH = "bulletpos"; // only marks a place
inline constexpr const char* BARREL_MESH = "tower_turret";

inline constexpr const char* BRAKE_LIGHT_MESH = "brake_light"; // the whole name
inline constexpr float WHEEL_FLIP = 3.14f;                     // radians: one model serves both sides

/// Those with just this name, in any case of letters.
std::vector<int> findMeshesNamed(const Zelk::cRenderNodeModel& model, const std::string& name);
/// Hides all that have this in their name, and answers the last.
int hideMeshes(const Zelk::cRenderNodeModel& model, const char* part);

Zelk::matrix4 getMeshMatrix(int mesh); // in its model
Zelk::vec3 getMeshTranslation(int mesh);
Zelk::matrix4 getWorldMatrix(int node); // of a mesh or a model

/// At which a wheel's model has this radius.
float getWheelScale(const Zelk::cRenderNodeModel& wheel, float radius);
/// The mesh of the chassis that carries the weapon.
int findTurretParent(const Zelk::cRenderNodeModel& chassis, const cVehicleData& record);
/// The file of the armour that a chassis of this level wears, or null.
const std::string* findChassisMod(const cVehicleData& record, int level);
