#pragma once

#include "game/actors/fighters/cActorMovingVhc.h"

namespace Zelk
{
struct cPhysicsMeshEntry;
}
class cNodeTemplate_Actor;
struct sNonWalkableArea;
namespace eZombieType
{
enum Enum : int;
}

/// The common zombie. It idles and wanders until it sees something of the player's side, then walks up to it and
/// strikes. Only near a car does it have a body, by which it is run over.
///
/// The special kinds, the bosses and the living people all derive from it and replace some of its habits. What their
/// constructors say of speed, damage or coins holds only where the kind's template says nothing.
class cActorZombie : public cActorMovingVhc
{
    CLASS_DECL2(cActorZombie, "cActorMovingVhc")

public:
    enum class eAiState
    {
        Idle = 0,
        Wander = 1,
        Attack = 2,
        AttackSpecial = 3, // of the special kinds
        Hiking = 4,        // to where its spawner sends it
    };

    static constexpr float FLASH_FADE = 4.0f; // of the white of a hit, a second

    cActorZombie();
    ~cActorZombie() override;

    void create(Zelk::cGameWorld* world) override;
    void destroy() override;
    void update(float dt) override;

    // --- what others tell it ---

    void setTargetBrain(cActorDestroyable* target); // lures it; null lets it go
    void setPassive(bool passive);                  // it sees nobody
    void startHiking(const Zelk::vec3& destination);
    void riseFromGroundAtCreate() { mRiseFromGround = true; }
    void restartVerticalAnim(); // sinks, and rises again

    // --- harm ---

    /// Also on the physics' thread: it only takes note, for the next `update`.
    void handleHit(cCollisionInfo& info, Zelk::cActor* other) override;
    int addDamage(int damage, const Zelk::vec3& position, cActorDestroyable* attacker, int bonus) override;
    void inExplosionArea(const Zelk::vec3& center, float radius, float distance, float force, int damage,
                         bool spin) override;
    void squished() override;
    void imDestroyed() override;
    void imDestroyedVirtual() override;
    bool needsTuneForDifficulty() const override { return isAlive(); }
    void scaleDifficulty(float health, float damage, float coins); // factors
    void recreatePhysics() override;

    /// Electricity eats `damage` over `seconds` and jumps on to a neighbour, the more often the higher the weapon's
    /// level. `link` counts the jumps so far.
    void startCharge(int damage, float seconds, int weaponLevel, int link = 0);
    bool isCharged() const { return mCharge.timeLeft > 0.0f; }

    // --- what it is ---

    eAiState getAiState() const { return mAiState; }
    cActorDestroyable* getTarget() const { return mTarget.get(); }
    const Zelk::vec3& getHomePosition() const { return mHomePosition; } // where it was first created
    const cNodeTemplate_Actor* getNodeTemplate() const { return mNodeTemplate; }
    void setNodeTemplate(const cNodeTemplate_Actor* nodeTemplate) { mNodeTemplate = nodeTemplate; }

    // How it looks, for its ragdoll.
    float getTextureVarianceOffset() const { return mTextureVarianceOffset; }
    float getHitFlash() const { return mHitFlash; }

    eZombieType::Enum getZombieType() const { return eZombieType::Enum(mZombieType); }
    void setZombieType(int type) { mZombieType = type; }
    int getHitDamage() const { return mHitDamage; }
    void setHitDamage(int damage) { mHitDamage = damage; }
    float getHitResistanceForce() const { return mHitResistanceForce; }
    void setHitResistanceForce(float force) { mHitResistanceForce = force; }
    int getAttackDamage() const { return mAttackDamage; }
    void setAttackDamage(int damage) { mAttackDamage = damage; }
    float getAttackInterval() const { return mAttackInterval; }
    void setAttackInterval(float seconds) { mAttackInterval = seconds; }
    int getTextureVariance() const { return mTextureVariance; }
    void setTextureVariance(int skins);
    int getCoinsWorth() const { return mCoinsWorth; }
    void setCoinsWorth(int coins) { mCoinsWorth = coins; }
    int getDropsCoin() const { return mDropsCoin; }
    void setDropsCoin(int coins) { mDropsCoin = coins; }
    bool getPermaDeath() const { return mPermaDeath; }
    void setPermaDeath(bool forGood) { mPermaDeath = forGood; }
    bool getImBoss() const { return mImBoss; }
    void setImBoss(bool boss) { mImBoss = boss; }
    const std::string& getRagdollPhysicsFilename() const { return mRagdollPhysicsFilename; }
    void setRagdollPhysicsFilename(const std::string& file) { mRagdollPhysicsFilename = file; }

    Zelk::cActorEvent mDeathEvent;

protected:
    /// All that one other actor has done to its body since the last update.
    struct sContact
    {
        Zelk::weak_ptr<cActorDestroyable> other;
        float impulse; // newton seconds, of the hardest point
        bool thrown;   // the other came flying from a thrower
    };

    void setAiState(eAiState state);
    virtual void onAttackSpecialEnded() {} // for whatever reason but death

    // One for each state.
    virtual void updateIdle(float dt);
    virtual void updateWander(float dt);
    virtual void updateAttack(float dt);
    virtual void updateAttackSpecial(float dt) {}
    virtual void updateHiking(float dt);

    // The habits that they are made of.
    virtual void checkForEnemy(float dt);
    virtual void taunt();        // on seeing one
    virtual void walkToPlayer(); // the clip of the chase
    virtual void idleWalk();     // the clip of wandering
    virtual void move(float dt); // up to the target, and `attack` when it is reached
    virtual void attack();
    void turn(float dt); // towards `mTargetHeading`

    void turnTo(const Zelk::vec3& point, float dt);
    void lookAround(float dt);
    void standStill();
    void loopClip(std::string_view clip);
    void keepClip(std::string_view clip); // loops it, unless it plays already
    void stopWalking();                   // but goes on with any other clip
    void playThenWalk(std::string_view clip);
    void walkOutOfStep(); // with its neighbours
    /// Knocks it forwards; false when it has no body. A level push is at the height of its centre, and doesn't tip it.
    bool shoveTarget(bool level);
    float getDistanceSquared(const Zelk::cActor& other) const;
    bool isRising() const { return mVerticalOffset < 0.0f; }

    virtual void onContact(const sContact& contact); // the other exists, and the zombie lives
    virtual void onHitWhileAttackSpecial() {}
    virtual void collidingToVehicle(bool colliding) {}
    virtual void healthChanged(); // the save game remembers bosses, and those who stay dead

    void checkActorRefs() override;
    void handleCollision(float dt) override;
    void updatePhysicsLOD(float dt) override;

    float mStateTimer = 0.0f;   // seconds left of idling or wandering
    float mHeadingTimer = 1.5f; // seconds until it looks elsewhere
    float mTargetHeading = 0.0f;
    float mBodyRadius; // against other zombies and obstacles; each has its own

    Zelk::weak_ptr<cActorDestroyable> mTarget;
    float mSightRange = 20.0f;
    bool mPassive = false;
    bool mTouchingTarget = false; // in this frame
    float mAttackTimer = 0.1f;    // seconds to the next strike
    float mAttackInterval = 1.0f;
    int mAttackDamage = 15;

    Zelk::vec3 mHikeTarget;
    bool mHiking = false;      // it goes on there after a fight
    bool mHikeStarted = false; // the clip is yet to begin

    int mZombieType = 0;             // `eZombieType`
    int mHitDamage = 0;              // to the car that runs it over
    int mCollisionKillDamage = 1000; // to itself, of a crash
    int mCoinsWorth = 2;
    int mDropsCoin = 0; // beyond its worth, whatever the map
    float mHitResistanceForce = 0.0f;
    bool mPermaDeath = false; // dead for the rest of the chapter
    bool mImBoss = false;
    bool mSquishedByVehicle = false;
    bool mSquished = false; // flat: no ragdoll is left
    std::string mRagdollPhysicsFilename = "models/enemies/Zombies/zombie_basic.xml";
    Zelk::cRenderResModel mModel; // held for its doll

    int mTextureVariance = 0;            // skins side by side in its texture
    float mTextureVarianceOffset = 0.0f; // where its own begins
    float mHitFlash = 0.0f;              // white; fades
    int mDecal = -1;                     // the ring of a boss or of a mission's prey, in the lightmapper
    bool mRiseFromGround = false;

private:
    struct sCharge
    {
        float timeLeft = 0.0f; // seconds
        float duration = 0.0f;
        int damage = 1;           // of the whole duration
        float damageCarry = 0.0f; // the fraction that is not dealt yet
        int link = 0;
        int level = 0;
    };

    // In cActorZombie.cpp.
    void holdDollFiles();
    void widenSight();
    void followPhase();
    void updateState(float dt);
    int findMissionId();
    void createDecal();
    void updateDecal();
    void destroyDecal();

    // In cActorZombie_harm.cpp.
    void takeContacts();
    void keepClearOf(const sNonWalkableArea& obstacle, Zelk::vec3& position);
    bool isNearCar() const;
    bool isRemembered() const;
    void recallWounds();
    void updateCharge(float dt);
    void passChargeOn();

    eAiState mAiState = eAiState::Idle;
    std::vector<sContact> mContacts;
    const Zelk::cPhysicsMeshEntry* mPhysicsMesh = nullptr; // kept, since its body comes and goes as the car passes
    sCharge mCharge;
    const cNodeTemplate_Actor* mNodeTemplate = nullptr; // that it was made from, and may be again
    Zelk::vec3 mHomePosition;
};
