#pragma once

#include "engine/world/cActor.h"
#include "game/actors/player/sGun.h"
#include "game/data/records/cWeaponData.h"

#include <LinearMath/btTransform.h>

class cActorVehicle;

/// The machine gun and its gunner that ride on the convoy's leader. It turns to where the player points and, while
/// engaged, hits the nearest zombie, crate or barrel along that line, or else the ground. It never runs empty.
///
/// Levels know it as a mesh actor, which it is not: those properties leave it alone.
class cActorConvoyTurret : public Zelk::cActor
{
    CLASS_DECL2(cActorConvoyTurret, "cActorMesh")

public:
    cActorConvoyTurret();
    ~cActorConvoyTurret() override;

    void create(Zelk::cGameWorld* world) override;
    void destroy() override { mGun.unload(); }
    void update(float dt) override;

    const std::string& getTurretRenderModelFilename() const { return mTurretRenderModelFilename; }
    void setTurretRenderModelFilename(const std::string& file) { mTurretRenderModelFilename = file; } // before `create`

    /// Only the machine gun has bullets. With any other it goes through the motions, with a shotgun's casings.
    void setWeaponType(eWeaponType::Enum type) { mWeaponType = type; }

    // What it rides on, and where on its chassis.
    void setVehicle(cActorVehicle* vehicle);
    void setTurretLocalPos(const Zelk::vec3& position);
    void setTurretLocalOri(const Zelk::quat& orientation);

    // These count only without a vehicle.
    void setPosition(const Zelk::vec3& position) override;
    void setOrientation(const Zelk::quat& orientation) override;

    void setTurretTargetPos(const Zelk::vec3& target) { mTargetPosition = target; }
    void setEngage(bool engage) { mEngage = engage; }

private:
    void updateTurret(float dt);
    void updateGunner(float dt);
    void findTargets(const cGameWorldZoduzoruzi& world);
    void fireVolley(cGameWorldZoduzoruzi& world);
    void shoot(cActorDestroyable* target, cGameWorldZoduzoruzi* world); // null: at the ground

    std::string mTurretRenderModelFilename;
    eWeaponType::Enum mWeaponType = eWeaponType::MachineGun;
    sGun mGun;
    int mGunnerMesh = 0;
    float mRecoil = 0.0f; // metres along the barrel; below 0 after a shot

    Zelk::weak_ptr<cActorVehicle> mVehicle;
    btTransform mLocalMount = btTransform::getIdentity(); // on the chassis
    btTransform mMount = btTransform::getIdentity();      // in the world

    Zelk::vec3 mTargetPosition;
    std::vector<sTargetedZombie> mTargets; // of the volley being fired; kept for its room
    bool mEngage = false;
    float mFireCountdown = 0.0f; // seconds
};
