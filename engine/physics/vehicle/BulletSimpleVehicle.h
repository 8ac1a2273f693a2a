#pragma once

#include "engine/physics/vehicle/cRaycastVehicle.h"

#include <pugixml.hpp>

#include <string>

namespace Zelk
{

/// A vehicle file that is read once and built from many times.
class cSimpleVehicleTemplate
{
public:
    void load(const char* path);
    const pugi::xml_document& getDoc() const { return mDocument; }
    const std::string& getName() const { return mName; }

private:
    std::string mName; // the file's path
    pugi::xml_document mDocument;
};

/// A raycast vehicle without an engine: whoever drives it adds torque to its wheels. It reads the same files as
/// `BulletVehicle`, but ignores hulls and turned shapes, and its suspension travels ten times as far.
/// The game has none so far.
class BulletSimpleVehicle : public cRaycastVehicle
{
public:
    explicit BulletSimpleVehicle(PhysicsWorld* world) : cRaycastVehicle(world) {}

    void create(const cSimpleVehicleTemplate* source, const btTransform& transform);
    void create(const char* path, const btTransform& transform);

    void update(float dt);
    /// Places the wheels by the chassis' current pose, without looking for the ground.
    void simpleUpdateWheels();
    /// Back to rest where it stands, with its own friction.
    void reset();

    void setSteerAngle(float angle); // radians
    /// Changes the side friction for some seconds.
    void slipEffect(float duration, float sideFriction);
    /// A ghost touches nothing.
    void setGhostMode(bool on);

private:
    void endSlipEffect();

    float mSlipTimeLeft = 0.0f; // seconds; 0 while no slip effect is active
    float mNormalSideFriction = 0.0f;
};

} // namespace Zelk
