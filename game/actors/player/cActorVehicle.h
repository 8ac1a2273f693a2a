#pragma once

#include "game/audio/cEngineSoundSim.h"
#include "game/level/objects/cActorDestroyable.h"

namespace Zelk
{
class BulletVehicle;
}
class cActorMeshExplosionParticleSystem;
class cPart;
class cSkidmarkRenderer;
class cVehicleData;
class cWheelParticleSystems;
struct sSpringPartData;

/// The car that the player drives, and the trucks of a convoy: a raycast vehicle with its models, a gun that aims
/// itself, and the aids that make it easy to drive.
///
/// The world gives it a record, adds it, tunes it, and from then on passes the player's input. +Z is forwards and +X
/// its left. The sources are cut along its jobs, in the order of this header.
class cActorVehicle : public cActorDestroyable
{
    CLASS_DECL2(cActorVehicle, "cActorDestroyable")

public:
    cActorVehicle();
    ~cActorVehicle() override;

    // --- life ---

    void setVehicleData(const cVehicleData* record); // before `create`; null is ignored
    const cVehicleData* getVehicleData() const { return mRecord; }
    void setWheelMeshFilename(const std::string& file) { mWheelMeshFilename = file; }

    void create(Zelk::cGameWorld* world) override;
    void destroy() override;
    void reset() override; // whole again, and at rest
    void update(float dt) override;
    void physicsUpdate(float dt) override;
    /// Also on the physics' thread: it only takes note, for the next `update`.
    void handleHit(cCollisionInfo& info, Zelk::cActor* other) override;

    // --- driving; all of it needs a vehicle that was created from a usable file ---

    void setThrottle(float throttle); // 0 to 1
    void setBrake(float brake);       // 0 to 1; at rest it reverses
    void setSteerAngle(float angle);  // radians, to the left
    float getSteerAngle() const;
    float getSteerHelp() const { return mSteerHelp; } // how much the world turns it beyond what its tyres do
    static constexpr float STEERING_RATE = 1.5f;      // radians a second, under a held button
    void setNitroTime(float seconds) { mNitroTime = seconds; }

    void setMatrix(const Zelk::vec3& position, const Zelk::quat& orientation);
    void wakeUp();
    void setStopped(bool stopped);
    void setWheelHeightSmoothing(bool on);
    void setExtraAirResistance(float factor);
    void setExtraSlip(int wheel, float factor);
    void resetExtraSlip();

    Zelk::BulletVehicle* getPhysicsVehicle() const { return mVehicle.get(); }
    Zelk::BulletRigidBody* getBone() const override; // the chassis
    virtual Zelk::vec3 GetPosition() const;          // of the chassis now; `getPosition` is that of the last update
    float getVelocityVector(Zelk::vec3& direction) const override; // at rest the direction is zero
    float getSpeed() const;                                        // over the ground
    int getCurrentGear() const;                                    // below 0: reverse
    float getCurrentRpm() const;
    float getWheelAngvel(int& count) const;
    int getWheelCount() const;
    float getCarRadius() const;
    float getPosOffsetOnGround() const;
    bool isUnderWater() const { return mUnderWater; }
    void setRenderNodeTransform() override {} // the models follow the physics

    // --- tuning, fuel and harm ---

    void applyBlockyTuning(const cVehicleData* record); // as the player has bought it, with the chosen weapon
    void applyFullTuning(const cVehicleData* record);   // the best of everything, but no armour and no weapon

    float getFuel() const { return mFuel; } // seconds at full throttle
    float getFuelNormalized() const { return mFuel / mMaxFuel; }
    void burnFuel(float amount) { mFuel = std::max(mFuel - amount, 0.0f); }

    int addDamage(int damage, const Zelk::vec3& position, cActorDestroyable* attacker, int bonus) override;
    void inExplosionArea(const Zelk::vec3& center, float radius, float distance, float force, int damage,
                         bool spin) override;
    void addHp(float fraction);
    void makeInvulnerable();

    /// The impulse of a contact above which a zombie dies of it.
    float getSquishThreshold() const { return mSquishThreshold; }
    void setSquishThreshold(float impulse) { mSquishThreshold = impulse; }

    void createHpSlider() override;
    void showHpSlider(float seconds) override;
    void setHpSliderRestingOpacity(float opacity) { mHpSliderRestingOpacity = opacity; }

    // --- the weapon ---

    void createTurretById(int weaponId); // at its best, fully loaded
    void removeTurret();
    int getWeaponID() const { return mWeaponId; } // -1: none

    void addAmmo(int volleys);
    void addAmmo(float fraction); // of a full load
    void dropAmmo() { mAmmo = 0; }
    int getAmmo() const { return mAmmo; }
    float getAmmoNormalized() const;

    // --- parts ---

    virtual void blowUp(); // wheels and whatever else is loose fly off

    // --- sounds and dust ---

    void createSmokeParticles(); // under each wheel
    void pauseSounds();
    void resumeSounds();
    void resetSounds();
    void setSilentSuspensionMode(bool silent) { mSilentSuspension = silent; }

private:
    // --- life ---

    const cVehicleData* mRecord = nullptr;
    std::unique_ptr<Zelk::BulletVehicle> mVehicle;
    std::string mWheelMeshFilename;

    // --- driving and its aids ---

    float mSteerHelp = 0.0f;
    float mTopSpeed = 1000.0f; // metres a second
    float mNitroTime = 0.0f;   // seconds left
    bool mUnderWater = false;

    // --- tuning, fuel and harm ---

    float mFuel = 100.0f;
    float mMaxFuel = 100.0f;
    int mVehicleArmour = 0; // a hit that is no harder does nothing at all
    float mSquishThreshold = 70.0f;
    float mHpSliderRestingOpacity = 0.0f;

    // --- the weapon ---

    int mWeaponId = -1;
    int mAmmo = 0; // volleys
    int mMaxAmmo = 0;

    // --- parts ---

    // --- sounds and dust ---

    cEngineSoundSim mEngineSound;
    bool mSilentSuspension = false;
};
