#pragma once

#include "game/level/objects/cActorDestroyable.h"

/// A house, a roadblock, a bridge. Destroyed, it bursts into its parts and stays in the world as a ruin; in the story
/// it is one for good. A deformable one is dented by blasts and by what rams it, and one that is also vehicle-breakable
/// stops nobody: it caves in wherever they go.
///
/// The parts are a JSON file:
///
///     { "explosionForce": 8,
///       "part": { "render": "roof.h3d", "physics": "roof.xml", "offset": [0, 4, 1] },
///       "part": { "render": "wall.h3d", "physics": "wall.xml", "offset": [3, 1, 0] } }
///
/// The walk map is a physics description of one box, whose top is ground to walk on while the building stands.
class cActorDestroyableBuilding : public cActorDestroyable
{
    CLASS_DECL2(cActorDestroyableBuilding, "cActorDestroyable")

public:
    cActorDestroyableBuilding();
    ~cActorDestroyableBuilding() override;

    void create(Zelk::cGameWorld* world) override;
    void destroy() override;
    void update(float dt) override;
    void handleHit(cCollisionInfo& info, Zelk::cActor* other) override;

    int addDamage(int damage, const Zelk::vec3& position, cActorDestroyable* attacker, int bonus) override;
    void inExplosionArea(const Zelk::vec3& center, float radius, float distance, float force, int damage,
                         bool spin) override;
    void imDestroyed() override;

    void recreatePhysics() override;
    void createHpSlider() override;

    bool getVehicleBreakable() const { return mVehicleBreakable; }
    void setVehicleBreakable(bool breakable) { mVehicleBreakable = breakable; }
    bool getNeedsHpSlider() const { return mNeedsHpSlider; }
    void setNeedsHpSlider(bool needs) { mNeedsHpSlider = needs; }
    bool getDestroyed() const { return mDestroyed; }
    void setDestroyed(bool destroyed) { mDestroyed = destroyed; }
    const std::string& getDestroyedRenderModelFilename() const { return mRuinModelFilename; }
    void setDestroyedRenderModelFilename(const std::string& file) { mRuinModelFilename = file; }
    const std::string& getDestroyedPhysicsFilename() const { return mRuinPhysicsFilename; }
    void setDestroyedPhysicsFilename(const std::string& file) { mRuinPhysicsFilename = file; }
    const std::string& getWalkMapFilename() const { return mWalkMapFilename; }
    void setWalkMapFilename(const std::string& file) { mWalkMapFilename = file; }
    const std::string& getPartDescriptor() const { return mPartDescriptor; }
    void setPartDescriptor(const std::string& file) { mPartDescriptor = file; }
    float getPartSpawnDelay() const { return mPartSpawnDelay; }
    void setPartSpawnDelay(float seconds) { mPartSpawnDelay = seconds; }

protected:
    virtual void healthChanged();

private:
    /// Something has run into the wall.
    struct sImpact
    {
        Zelk::vec3 position, velocity;
    };

    bool isRemembered() const; // by the save game, once it is destroyed

    void letVehiclesThrough();
    void caveIn(float dt);
    void takeImpact(float dt);

    void loadParts();
    void awaitCollapse(float dt);
    void collapse();
    void takeRuinFiles();
    void throwParts();

    void addWalkmap();
    void removeWalkmap();

    bool mVehicleBreakable = false;
    bool mNeedsHpSlider = false;
    bool mDestroyed = false; // a note for the editor; the game goes by the health

    // Noted on the physics' thread, for the next update.
    std::vector<Zelk::weak_ptr<cActorDestroyable>> mActorsInside;
    std::optional<sImpact> mImpact;
    float mInsideTimer = 0.0f;    // seconds until it caves in around them
    float mImpactCooldown = 0.0f; // seconds until the next impact counts

    std::string mRuinModelFilename;   // none: nothing is left to see
    std::string mRuinPhysicsFilename; // none: nothing is left to bump into
    float mPartSpawnDelay = 0.0f;     // seconds from its end to its collapse
    std::optional<float> mRuinTimer;  // until then; none while it isn't dying
    bool mDestroyedAtLoad = false;    // and the script has yet to hear of it

    std::string mPartDescriptor;
    std::unique_ptr<cMeshParticleSystem> mParts; // a kind for each offset; null without any
    std::vector<Zelk::vec3> mPartOffsets;        // along the world's axes; also the way they fly
    float mExplosionForce = 0.0f;                // their speed, in metres a second

    std::string mWalkMapFilename;
    int mWalkMapRect = 0; // 0: none
};
