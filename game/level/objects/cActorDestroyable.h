#pragma once

#include "engine/world/cActorEvent.h"
#include "game/level/objects/cActorCubicMesh.h"
#include "game/level/objects/cAnimationQueue.h"
#include "game/level/objects/cComponentVirtualization.h"

#include <optional>
#include <span>

namespace Zelk
{
class cSlider;
}
class cActorProjectile;
class cMeshParticleSystem;
class cVoxelCarver;
struct sRemovedVoxel;

/// What a destroyable is, for those who must know without asking its class.
namespace eActorKind
{
enum Enum : int
{
    Other = 0,
    AiVehicle = 1,
    Mine = 5,
    EnemySoldier = 7,
    PlayerVehicle = 9, // the convoy's trucks, too
    Container = 10,
    ExplodingObject = 11,
    Building = 12,
    Zombie = 13,
    NoiseMaker = 15,
    Collider = 16,
    Tree = 17,
};
}

/// Levels may name further sides; all but the player's are hostile to it.
namespace eSide
{
enum Enum : int
{
    Hostile = 0,
    Player = 1,
};
}

/// The blast that killed an actor: it throws what is left.
struct sDeathBlast
{
    Zelk::vec3 center;
    float force = 0.0f;
    bool spin = false;
};

/// Base of everything that can be hurt: cars, zombies, crates, buildings, trees. It has health, a side, clips to play,
/// dents and their debris, perhaps a health bar, and falls asleep out of sight.
///
/// Damage only lowers the health. The next `update` finds it at 0 and calls `imDestroyed`, once.
class cActorDestroyable : public cActorCubicMesh
{
    CLASS_DECL2(cActorDestroyable, "cActorCubicMesh")

public:
    static constexpr int INDESTRUCTIBLE = 100000000; // the health of what nobody gave any
    static constexpr int DESTROYED = -1000;          // the health from `imDestroyed` on

    cActorDestroyable();
    ~cActorDestroyable() override;

    void create(Zelk::cGameWorld* world) override;
    void destroy() override;
    void update(float dt) override;
    /// Also on the physics' thread: it only takes note, for the next `update`.
    void handleHit(cCollisionInfo& info, Zelk::cActor* other) override;
    using cActorCubicMesh::getComponent_;
    Zelk::cObject* getComponent_(const Zelk::cClassInfo* type) override;

    // --- harm ---

    /// Answers what was dealt. A bonus above 0 adds a fifth; the attacker may be null.
    virtual int addDamage(int damage, const Zelk::vec3& position, cActorDestroyable* attacker, int bonus);
    /// A blast reaches it, or a bullet. With `spin`, what it kills is sent turning.
    virtual void inExplosionArea(const Zelk::vec3& center, float radius, float distance, float force, int damage,
                                 bool spin)
    {}
    void remove(); // the script's action: no health left
    virtual void imDestroyed();
    virtual void imDestroyedVirtual() {} // instead, for one that was dead before it was created
    virtual bool needsTuneForDifficulty() const { return true; }

    int getHealth() const { return mHealth; }
    int getMaxHealth() const { return mMaxHealth; }
    void setHealth(int health) { mHealth = mMaxHealth = health; }
    float getHealthNormalized() const { return float(mHealth) / float(mMaxHealth); }
    bool isAlive() const { return mHealth > 0; }
    const std::optional<sDeathBlast>& getDeathBlast() const { return mDeathBlast; }

    // --- dents ---

    /// Carves a hole around a point of the world, if a sphere of `hitRadius` there touches a voxel. Its rim is
    /// blackened, and what has lost its support falls, too. The debris flies with `direction`, or outwards if that is
    /// zero. With `protectBottom` a ragged stump remains.
    virtual bool handleDeform(const Zelk::vec3& point, const Zelk::vec3& direction, float hitRadius,
                              float removalRadius, float darkeningRadius, bool protectBottom);
    /// The middle of the empty cell before the first voxel on a ray.
    bool voxelRayCast(const Zelk::vec3& origin, const Zelk::vec3& direction, float length, Zelk::vec3& hit) const;

    // --- body ---

    virtual void recreatePhysics(); // a body where it has none
    void removePhysics();
    virtual void setCollisionFiltering();
    /// Answers the speed, in metres a second. Here it is always at rest; what moves by itself knows better.
    virtual float getVelocityVector(Zelk::vec3& direction) const;

    // A thrower picks things up and hurls them. They hurt the first car they meet, until they have come to rest.
    void setCarried(bool carried) { mCarried = carried; }
    bool isCarried() const { return mCarried; }
    void setThrown(int damage);
    void clearThrown();
    bool isThrown() const { return mThrown; }
    int getThrownDamage() const { return mThrownDamage; }

    // --- health bar ---

    virtual void createHpSlider() {}
    virtual void updateHpSlider(); // the world calls it each frame for those that have asked for it
    virtual void showHpSlider(float seconds);
    virtual void hideHpSlider();

    // --- what it is ---

    eActorKind::Enum getKind() const { return mKind; }
    // Of the model at the actor's scale, from `create` on.
    const Zelk::vec3& getBoxSize() const { return mBoxSize; }
    const Zelk::vec3& getBoxCenter() const { return mBoxCenter; }
    float getBoundingRadius() const { return mBoundingRadius; } // about the origin

    int getSide() const { return mSide; }
    void setSide(int side) { mSide = side; }
    bool getTargetable() const { return mTargetable; }
    void setTargetable(bool targetable) { mTargetable = targetable; }
    bool getNonWalkableArea() const { return mNonWalkableArea; }
    void setNonWalkableArea(bool blocks) { mNonWalkableArea = blocks; }
    bool getCanBeCarried() const { return mCanBeCarried; }
    void setCanBeCarried(bool can) { mCanBeCarried = can; }
    bool getExplodeOnScriptRemove() const { return mExplodeOnScriptRemove; }
    void setExplodeOnScriptRemove(bool explode) { mExplodeOnScriptRemove = explode; }
    const std::string& getAnimFile() const { return mAnimFile; }
    void setAnimFile(const std::string& file) { mAnimFile = file; }
    int getSpawnChance() const { return mSpawnChance; }
    void setSpawnChance(int percent) { mSpawnChance = percent; }
    float getHpBarYOffset() const { return mHpBarYOffset; }
    void setHpBarYOffset(float offset) { mHpBarYOffset = offset; }
    bool getBulletStopper() const { return mBulletStopper; }
    void setBulletStopper(bool stops) { mBulletStopper = stops; }

    Zelk::cActorEvent mHitEvent; // something has run into it hard
    Zelk::cActorEvent mDestroyedEvent;

protected:
    virtual void checkVirtuality();  // ends every update
    virtual void checkActorRefs() {} // begins every update, until it sets `mReferencesDone`

    void createRenderNode() override;
    void createMeshParticles();
    void destroyMeshParticles();
    void measureBox(const Zelk::bbox2& box); // size, centre and radius, of a box that is scaled already
    void cleanCollisionCells() {}            // it has none: the physics finds who meets whom

    /// For `createHpSlider`: a hidden bar in place of the old one, which the world keeps above the actor. The image has
    /// the full bar of that size above the empty one. Nothing outside a run.
    void addHpSlider(const char* image, float width, float height);
    void removeHpSlider();

    // `handleDeform` in its halves, so that several dents cost one new model.
    bool carve(const Zelk::vec3& point, const Zelk::vec3& direction, float hitRadius, float removalRadius,
               float darkeningRadius, bool protectBottom);
    bool showDents(); // false when there are no new ones
    void spawnDebris(std::span<const sRemovedVoxel> voxels, const Zelk::vec3& direction);

    eActorKind::Enum mKind = eActorKind::Other;
    int mSide = eSide::Hostile;
    int mHealth = INDESTRUCTIBLE;
    int mMaxHealth = INDESTRUCTIBLE;
    int mArmour = 0; // taken off every damage, which still costs at least 1
    std::optional<sDeathBlast> mDeathBlast;

    bool mTargetable = false;      // zombies attack it, or the player may tap it
    bool mNonWalkableArea = false; // zombies walk around it
    bool mCanBeCarried = false;
    bool mExplodeOnScriptRemove = false;
    bool mBulletStopper = false; // guns don't aim through it
    int mSpawnChance = 100;      // percent

    bool mFirstCreation = true;   // until the end of the first `create`; later ones are wakings
    bool mReferencesDone = false; // the actors that the level has linked to it are looked up
    cComponentVirtualization mVirtualization;

    Zelk::vec3 mBoxSize = {1.0f, 1.0f, 1.0f};
    Zelk::vec3 mBoxCenter;
    float mBoundingRadius = 1.0f;

    std::string mAnimFile;
    cAnimationQueue mAnimation;
    bool mAnimateOnlyInView = false;

    std::unique_ptr<cMeshParticleSystem> mDebris; // from the first dent on: hundreds wake at once, and few get one

    Zelk::shared_ptr<Zelk::cSlider> mHpSlider; // null unless `createHpSlider` makes one
    float mHpBarYOffset = 0.0f;
    bool mDamaged = false; // since the bar was last updated

private:
    void takeProjectiles();

    std::unique_ptr<cVoxelCarver> mCarver;                            // null until the first dent
    bool mModelOutdated = false;                                      // voxels have gone that it still shows
    std::vector<Zelk::weak_ptr<cActorProjectile>> mStruckProjectiles; // since the last update
    bool mHitPending = false;

    bool mCarried = false; // and never asleep meanwhile
    bool mThrown = false;
    int mThrownDamage = 1;
};
