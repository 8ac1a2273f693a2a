#pragma once

#include <LinearMath/btTransform.h>
#include <pugixml.hpp>

#include <memory>

/// What the physics descriptions in XML have in common.

namespace Zelk
{

class BulletShape;
struct WheelConstructionInfo;

/// False when there is no such file, or nothing in it.
bool loadDescription(const char* path, pugi::xml_document& document);

/// The attributes "x", "y" and "z".
btVector3 readVector(const pugi::xml_node& node);

/// The attributes "y", "p" and "r": radians about Z, Y and X. The turn about X comes first.
btMatrix3x3 readRotation(const pugi::xml_node& node);

/// The "SHAPE" children of a vehicle's "CHASSIS" as one shape; null if there is none. Only a `detailed` chassis has
/// turned shapes and hulls.
std::unique_ptr<BulletShape> readChassis(const pugi::xml_node& chassis, bool detailed);

/// A vehicle's "WHEEL". The travel is in the unit of the file.
WheelConstructionInfo readWheel(const pugi::xml_node& wheel, float travelUnit);

} // namespace Zelk
