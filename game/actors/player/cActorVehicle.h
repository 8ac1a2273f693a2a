#pragma once

#include "game/actors/player/cAmmoSign.h"
#include "game/actors/player/cMovingMeshes.h"
#include "game/actors/player/sGun.h"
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
class cWeaponData;
class cWheelBone;
class cWheelParticleSystems;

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
    void setRenderNodeTransform() override {} // the models follow the physics
    float calculateWheelScaleFactor();        // fits the wheels' models to the physics; answers the last one's

    // --- driving; all of it needs a vehicle that was created from a usable file ---

    void setThrottle(float throttle); // 0 to 1
    void setBrake(float brake);       // 0 to 1; at rest it reverses
    void setSteerAngle(float angle);  // radians, to the left
    float getSteerAngle() const;
    float getSteerHelp() const { return mSteerHelp; } // how much the world turns it beyond what its tyres do
    /// Turns it to the left, until told otherwise. Newton metres a kilogram.
    void setTurnHelp(float torque) { mTurnHelp = torque; }
    static constexpr float STEERING_RATE = 1.5f; // radians a second, under a held button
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
    float getWaterLevel() const { return mWaterLevel; }

    // --- tuning, fuel and harm ---

    void applyBlockyTuning(const cVehicleData* record); // as the player has bought it, with the chosen weapon
    void applyFullTuning(const cVehicleData* record);   // the best of everything, but no armour and no weapon

    float getFuel() const { return mFuel; } // seconds at full throttle
    float getFuelNormalized() const { return mMaxFuel > 0.0f ? mFuel / mMaxFuel : 0.0f; }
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

    void createTurret();                 // the model of the mounted weapon, as the player has upgraded it
    void createTurretById(int weaponId); // at its best, fully loaded
    void removeTurret();
    int getWeaponID() const { return mWeaponId; }                                        // -1: none
    const Zelk::cRenderNodeModel* getTurretModel() const { return mTurret.model.get(); } // null while it has none
    void shoot(cActorDestroyable* target, cGameWorldZoduzoruzi* world);                  // takes no ammunition

    void addAmmo(int volleys);
    void addAmmo(float fraction); // of a full load
    void dropAmmo() { mAmmo = 0; }
    int getAmmo() const { return mAmmo; }
    bool hasRoomForAmmo() const { return mAmmo < mMaxAmmo; }
    float getAmmoNormalized() const;

    // --- parts ---

    virtual void blowUp(); // wheels and whatever else is loose fly off
    void detachWheelWithEffect(int wheel);
    void repairParts();

    // --- sounds and dust ---

    void createSmokeParticles(); // under each wheel
    void pauseSounds();
    void resumeSounds();
    void resetSounds();
    void setSilentSuspensionMode(bool silent) { mSilentSuspension = silent; }

    // Hooks that this vehicle has no use for.
    void createDirtParticles() {}
    void createMeshParticles(int count) {}
    void handleImpulses() {}
    void updateNitroParticle() {}
    void updateWheelTouching() {}
    void detachAllParts() {}

private:
    // --- life ---

    /// What is seen of one of the physics' wheels.
    struct sWheel
    {
        std::unique_ptr<Zelk::cRenderNodeModel> model;  // may be null
        std::unique_ptr<cWheelBone> bone;               // may be null
        std::unique_ptr<cWheelParticleSystems> effects; // may be null
        float scale = 1.0f;
    };
    struct sThrownHit
    {
        int damage;
        Zelk::vec3 position;
    };

    void createChassis();
    void createWheels();
    void placeChassis();
    void placeWheel(size_t index);
    void updateShadow(float dt);
    void handleBrakeLight();
    void updateTank(float dt);

    const cVehicleData* mRecord = nullptr;
    std::unique_ptr<Zelk::BulletVehicle> mVehicle;
    std::string mWheelMeshFilename;
    std::vector<sWheel> mWheels;
    std::unique_ptr<Zelk::cRenderNodeModel> mChassisMod; // the armour that tuning has put on, or null
    int mBrakeLight = 0;                                 // a mesh of the chassis; 0 is none

    float mStrongestImpact = 0.0f;  // newton seconds; this and the next two since the last update
    float mStrongestClatter = 0.0f; // of what gives way
    std::vector<sThrownHit> mThrownHits;

    float mTrackOffset = 0.0f; // of a tank's tracks, in their texture
    cAmmoSign mAmmoSign;       // over a tank, which can't show an empty gun by dropping it

    // --- driving and its aids ---

    void applyAids(float dt);
    void updateHelpers(); // against rolling over
    void updateBalance(); // against wheelies
    void limitWheelSpin();
    void handleNitro(float dt);
    void handleForceBrake();
    void pushWhenStuck();
    void updateUnderWater();
    void handleWaterDrag();
    void pushForwards(float force); // newtons
    void rescueFromBelowGround();

    float mSteerHelp = 0.0f;
    float mTurnHelp = 0.0f;    // newton metres a kilogram
    float mTopSpeed = 1000.0f; // metres a second
    bool mBraking = false;
    float mNitroTime = 0.0f; // seconds left
    float mWaterLevel = -10.0f;
    bool mUnderWater = false;

    // --- tuning, fuel and harm ---

    void fitChassisMod(const std::string* model); // null: none
    void tuneEngine(const cVehicleData& record, float fraction);
    void takeThrownHits();

    float mFuel = 100.0f;
    float mMaxFuel = 100.0f;
    int mVehicleArmour = 0; // a hit that is no harder does nothing at all
    float mSquishThreshold = 70.0f;
    float mHpSliderRestingOpacity = 0.0f;

    // --- the weapon ---

    /// The weapon's model and how it moves. Meshes are 0 where the model has none.
    struct sTurret : sGun
    {
        sTurret() { muzzleHeight = 0.0f; }

        int parentMesh = 0;                     // of the chassis; without one it rides on the chassis itself
        Zelk::vec3 offset = {0.0f, 1.0f, 0.0f}; // from there
        int barrelMesh = 0;
        Zelk::vec3 barrelRest;
        float recoil = 0.0f; // metres along the barrel; below 0 after a shot
    };

    const cWeaponData* getWeapon() const; // null without one
    void loadWeapon(const cWeaponData& weapon, int ammo, int fireRate);
    void buildTurret(int level);
    void updateTurret(float dt);
    void placeTurret();
    void throwWeaponOff();
    void handleWeapon(float dt);
    void findTargets(const cWeaponData& weapon, cGameWorldZoduzoruzi& world);

    int mWeaponId = -1;
    int mWeaponLevel = 1;
    int mWeaponDamage = 1; // of one hit
    int mAmmo = 0;         // volleys
    int mMaxAmmo = 0;
    float mFireInterval = 0.1f;  // seconds
    float mFireCountdown = 0.0f; // seconds
    sTurret mTurret;
    std::vector<sTargetedZombie> mTargets; // of the volley being fired; kept for its room

    // --- parts ---

    void createParts();
    void createWheelBones();
    void delParts();
    void updateParts(const float* chassis);

    std::vector<std::unique_ptr<cPart>> mParts;
    std::unique_ptr<cMeshParticleSystem> mLostWheels;
    cMovingMeshes mMovingMeshes; // of the chassis and its armour

    // --- sounds and dust ---

    void initSounds(const cVehicleData* record);
    void handleSounds(float dt);
    void playKnocks(float dt);
    void updateRollingSound();
    void updateSkidmarks();
    void updateWheelParticles(float dt);
    void createEngineSmoke();
    void updateEngineParticles();

    cEngineSoundSim mEngineSound;
    Zelk::shared_ptr<Zelk::cSoundSource> mTarmacSound, mWaterSound;
    float mHitSoundCooldown = 0.0f;        // seconds
    float mClatterCooldown = 0.0f;         // seconds
    float mSuspensionSoundCooldown = 0.0f; // seconds
    bool mSilentSuspension = false;

    std::unique_ptr<cSkidmarkRenderer> mSkidmarks;
    Zelk::weak_ptr<cActorMeshExplosionParticleSystem> mSmoke; // of a car that is nearly wrecked
};
