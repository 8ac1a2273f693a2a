#pragma once

#include "game/actors/fighters/cActorMovingVhc.h"
#include "game/actors/player/sGun.h"

enum class eAiState
{
    Idle = 0,
    DriveToPoint = 1,
    Patrol = 2,
    WaitAtPatrolPoint = 5,
    HoldAndShoot = 6,
    ProtectArea = 7, // only looks about, until somebody attacks it
    Chase = 8,
};

/// A machine with a turret, such as a toll tank. It watches for those of the other side, turns its turret to the first
/// that comes near enough, and fires projectiles at it.
///
/// It finds no paths: only `goToTarget` makes it drive, in a straight line. On patrol and in a chase it keeps track of
/// where it would like to be, and fights from where it stands.
class cActorAiVehicle : public cActorMovingVhc
{
    CLASS_DECL2(cActorAiVehicle, "cActorMovingVhc")

public:
    cActorAiVehicle();

    void create(Zelk::cGameWorld* world) override;
    void destroy() override;
    void update(float dt) override;
    bool hasRenderNode(const Zelk::cRenderNode* node) const override;
    int addDamage(int damage, const Zelk::vec3& position, cActorDestroyable* attacker, int bonus) override;
    void imDestroyed() override;

    // --- orders ---

    eAiState getAiState() const { return mAiState; }
    void setAiState(eAiState state);
    void aggroTarget(cActorDestroyable* target, bool force); // without force it stays with the one it chases
    void goToTarget(const Zelk::vec3& point);

    void addPatrolPoint(const Zelk::vec3& point, float wait) { mPatrolPoints.push_back({point, wait}); }
    void startPatrol();
    void resumePatrol();
    void nextPatrolPoint();
    void setAreaToProtect(const Zelk::vec3& a, const Zelk::vec3& b) { mProtectedArea = {a, b}; }

    // Habits that only code can give it.
    void setLoopPatrol(bool loop) { mLoopPatrol = loop; }
    void setTurnBeforeDriving(bool turnFirst) { mTurnBeforeDriving = turnFirst; }
    void setTrackAimPoint(bool track) { mTrackAimPoint = track; }

    // The script's links.
    void addWaypoint(const Zelk::cActorRef& waypoint);
    void addProtectArea(const Zelk::cActorRef& area) { mProtectAreaRef = Zelk::cActorRef(area.getUID()); }

    // There is never a path, and it leaves no wreck.
    bool pathToPoint(const Zelk::vec3& from, const Zelk::vec3& to) { return false; }
    bool fillNavigationData(const Zelk::vec3& from, const Zelk::vec3& to) { return false; }
    void rethinkNavigationData() { mNavigationPath.clear(); }
    void createWreck() {}

    // --- properties ---

    int getTurnToTarget() const { return mTurnToTarget; }
    void setTurnToTarget(int turns) { mTurnToTarget = turns > 0; }
    int getDamage() const { return mDamage; }
    void setDamage(int damage) { mDamage = damage; }
    int getBulletType() const { return mBulletType; }
    void setBulletType(int type) { mBulletType = type; }
    float getAttackInterval() const { return mAttackInterval; }
    void setAttackInterval(float seconds) { mShotCountdown = mAttackInterval = seconds; }
    float getBulletVelocity() const { return mBulletVelocity; }
    void setBulletVelocity(float speed) { mBulletVelocity = speed; }
    const std::string& getTurretFileName() const { return mTurretFileName; }
    void setTurretFileName(const std::string& file) { mTurretFileName = file; }
    const std::string& getTurretTilePaletteName() const { return mTurretTilePaletteName; }
    void setTurretTilePaletteName(const std::string& name) { mTurretTilePaletteName = name; }
    float getTurretOffset() const { return mTurretOffset; }
    void setTurretOffset(float offset) { mTurretOffset = offset; }
    float getTurretZOffset() const { return mTurretZOffset; }
    void setTurretZOffset(float offset) { mTurretZOffset = offset; }
    const Zelk::vec3& getShellSpawnOffset() const { return mShellSpawnOffset; }
    void setShellSpawnOffset(const Zelk::vec3& offset) { mShellSpawnOffset = offset; }
    float getNavigationIdleTime() const { return mNavigationIdleTime; }
    void setNavigationIdleTime(float seconds) { mNavigationTimer = mNavigationIdleTime = seconds; }
    const std::string& getWreckageRenderfile() const { return mWreckageRenderfile; }
    void setWreckageRenderfile(const std::string& file) { mWreckageRenderfile = file; }
    const std::string& getWreckagePhysicsfile() const { return mWreckagePhysicsfile; }
    void setWreckagePhysicsfile(const std::string& file) { mWreckagePhysicsfile = file; }
    const std::string& getTurretWreckRenderfile() const { return mTurretWreckRenderfile; }
    void setTurretWreckRenderfile(const std::string& file) { mTurretWreckRenderfile = file; }
    const std::string& getTurretWreckPhysicsfile() const { return mTurretWreckPhysicsfile; }
    void setTurretWreckPhysicsfile(const std::string& file) { mTurretWreckPhysicsfile = file; }

protected:
    void checkActorRefs() override;
    virtual void shoot();

    float mAttackInterval = 2.0f; // seconds
    bool mTurnToTarget = false;   // with its whole body

private:
    struct sPatrolPoint
    {
        Zelk::vec3 position;
        float wait; // seconds
    };

    // A frame in each state.
    void idle(float dt);
    void driveAi(float dt);
    void patrol(float dt);
    void waitPatrol(float dt);
    void playerClose(float dt);
    void protectArea(float dt) {}
    void chase(float dt);
    void changeState(eAiState state) { mPreviousState = std::exchange(mAiState, state); }
    void endChase();

    void checkForEnemy(float dt);
    void engage(cActorDestroyable& enemy, float distance, float dt);
    void updateAttack(float dt);
    void updateTurret(float dt);

    void navigate(float dt);
    void setOff() { mNavigating = mTurningToDestination = true; }
    bool approachDestination(); // true as it arrives
    void turn(float dt, const Zelk::vec3& point);
    void releaseInputs() { mAccelerate = mBrake = mTurnLeft = mTurnRight = false; }

    eAiState mAiState = eAiState::Idle;
    eAiState mPreviousState = eAiState::Idle;

    Zelk::vec3 mDestination;  // that it drives to
    Zelk::vec3 mCurrentPoint; // where it would like to be
    bool mNavigating = false;
    bool mTurningToDestination = false;
    bool mTurnBeforeDriving = false;         // on the spot
    std::vector<Zelk::vec3> mNavigationPath; // the destinations after this one
    float mNavigationIdleTime = 2.0f;        // seconds
    float mNavigationTimer = 0.0f;           // seconds until a sighting moves the current point again

    std::vector<sPatrolPoint> mPatrolPoints;
    size_t mPatrolIndex = 0;
    bool mLoopPatrol = false;  // otherwise it idles after the last point
    float mWaitTimer = 0.0f;   // seconds left
    float mRepathTimer = 4.0f; // seconds left
    Zelk::cActorRef mFirstWaypointRef;
    Zelk::cActorRef mProtectAreaRef;
    std::pair<Zelk::vec3, Zelk::vec3> mProtectedArea = {{}, {1.0f, 0.0f, 1.0f}}; // two corners

    // As `checkForEnemy` last found it.
    bool mEnemyInSight = false;
    bool mHasTarget = false;
    bool mHoldPosition = false;
    Zelk::weak_ptr<cActorDestroyable> mTarget;
    Zelk::vec3 mTargetPosition; // where the turret aims, too

    Zelk::weak_ptr<cActorDestroyable> mChaseTarget;
    float mLostSightTimer = 0.0f; // seconds

    int mDamage = 10;
    int mBulletType = 1;           // an `eBulletTypes`: the slow ball
    float mBulletVelocity = 10.0f; // metres a second
    float mShotCountdown = 2.0f;   // seconds

    sGun mGun;
    bool mTrackAimPoint = true;                         // otherwise the turret only stops sweeping for an enemy
    std::string mTurretFileName;                        // empty: no turret
    float mTurretOffset = 0.0f;                         // metres above the origin
    float mTurretZOffset = 0.0f;                        // metres before it
    float mTurretIdleTimer = 3.0f;                      // seconds until it looks elsewhere
    Zelk::vec3 mShellSpawnOffset = {0.0f, 2.0f, -3.5f}; // the muzzle: y above the origin, -z before the turret's pivot

    // Only kept for the levels that name them.
    std::string mTurretTilePaletteName;
    std::string mWreckageRenderfile, mWreckagePhysicsfile;
    std::string mTurretWreckRenderfile, mTurretWreckPhysicsfile;
};
