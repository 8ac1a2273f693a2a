#pragma once

#include "engine/core/scalar.h"

#include <memory>
#include <string>
#include <vector>

namespace Zelk
{
class cGameWorld;
class cRenderNodeModel;
} // namespace Zelk
class btTransform;
class cActorDestroyable;
class cGameWorldZoduzoruzi;

namespace eGameWorldMeshParticles
{
enum Enum : int;
}

/// One that a gun might shoot at.
struct sTargetedZombie
{
    cActorDestroyable* target;
    float key; // the smallest comes first
};

/// What a gun sees that picks its own targets: a triangle on the ground that opens in front of its mount. It sees
/// nothing beside or behind that, wherever its barrel points.
struct sSight
{
    /// In place of what was found before, unsorted, each with the square of its distance. An electric gun passes over
    /// those that are still charged.
    void findZombies(const cGameWorldZoduzoruzi& world, const btTransform& mount, bool electric,
                     std::vector<sTargetedZombie>& found) const;

    float depth;     // metres
    float halfWidth; // metres, of its far edge
};

/// What all guns have in common, on a car, a truck, a sentry or a toll machine: a model that turns about the vertical
/// of its mount, a muzzle that flashes, and bullets that are only trails. When it fires, and at whom, is up to its
/// owner.
struct sGun
{
    static constexpr float AHEAD = 3.1415f;                        // a yaw is that of the gun's back
    static constexpr float SHORT_FLASH = 0.05f, LONG_FLASH = 0.1f; // seconds
    static constexpr size_t SHOTGUN_TARGETS = 3;                   // of one volley
    static constexpr float ROCKET_SPEED = 20.0f;                   // metres a second
    static constexpr float BLAST_SHARE = 0.8f;                     // of a rocket's damage

    /// What a bullet does where it arrives.
    struct sBullet
    {
        cActorDestroyable* attacker; // may be null
        Zelk::vec3 origin;           // what it kills is thrown away from here
        int damage;
        bool strongForce;
    };

    sGun();
    ~sGun();

    /// In place of the old one. A model that doesn't mark its muzzle leaves it where it was.
    void load(Zelk::cGameWorld& world, const std::string& file);
    void unload();

    void aim(const btTransform& mount, const Zelk::vec3& target);
    void turn(float step); // radians, the shorter way
    bool isAligned(float tolerance) const { return std::abs(Zelk::wrapAngle(targetYaw - yaw)) < tolerance; }
    void place(const Zelk::matrix4& mount, const Zelk::vec3& pivot = {}, float scale = 1.0f);
    Zelk::vec3 getBarrelBase() const { return position + Zelk::Y_AXIS * muzzleHeight; }
    Zelk::vec3 getMuzzle() const { return getBarrelBase() + forward * muzzleDistance; }

    /// Where a machine gun's bullet really goes.
    static Zelk::vec3 stray(const btTransform& mount, const Zelk::vec3& target);
    /// A zombie is hurt when the trail arrives, all else at once.
    void fire(cGameWorldZoduzoruzi& world, cActorDestroyable& target, const Zelk::vec3& end,
              const sBullet& bullet) const;
    float drawTrail(cGameWorldZoduzoruzi& world, const Zelk::vec3& end) const; // answers the seconds until it arrives
    void spillCasing(cGameWorldZoduzoruzi& world, eGameWorldMeshParticles::Enum type) const; // somewhere to the side

    void flash(float seconds);
    void updateFlash(float dt);

    std::unique_ptr<Zelk::cRenderNodeModel> model; // may be null
    float yaw = AHEAD;                             // on its mount
    float targetYaw = AHEAD;
    Zelk::vec3 position;               // in the world
    Zelk::vec3 forward = Zelk::Z_AXIS; // in the world

    float muzzleDistance = 1.8f; // metres
    float muzzleHeight = 1.0f;   // metres
    int flashMesh = 0;           // 0 where the model has none
    float flashTime = 0.0f;      // seconds left
};
