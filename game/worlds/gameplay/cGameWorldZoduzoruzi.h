#pragma once

#include "engine/gui/guimath.h"
#include "game/actors/effects/eExplosionParticleType.h"
#include "game/actors/explosives/eBulletTypes.h"
#include "game/actors/player/cCarCamera2.h"
#include "game/data/save/cUserData.h"
#include "game/worlds/cGameWorldHmap.h"
#include "game/worlds/cShaderClock.h"

#include <array>
#include <memory>
#include <string>
#include <vector>

namespace Zelk
{
class cActorMesh;
class cAnimSprite;
class cButton;
class cDockLayout;
class cImage;
class cLabel;
class cLocalizedString;
class cRenderNodeCamera;
class cRenderNodeModel;
class cSlider;
class cSprite;
class cViewport3D;
class cWidget;
struct sGuiEvent;
} // namespace Zelk

class cActorAmmoCrate;
class cActorDestroyable;
class cActorDestroyableContainer;
class cActorHpCrate;
class cActorMission;
class cActorMovingVhc;
class cActorProjectile;
class cActorRagdoll;
class cActorVehicle;
class cActorWeaponCrate;
class cActorZombie;
class cBulletTrail;
class cFuelAmmoComponent;
class cGameWorldZoduzoruziCallback;
class cHeightmap;
class cKillCombo;
class cLootParticleSystem;
class cMeshParticleEntry;
class cMeshParticleSystem;
class cMessageBox;
class cNode_Actor;
class cNodeTemplate;
class cNodeTemplate_Actor;
class cTeslaRenderer;
struct sDeathBlast;

namespace eCollactableItem
{
enum Enum : int;
}
namespace eGroundType
{
enum Enum : int;
}
namespace eZombieType
{
enum Enum : int;
}

/// The pieces that the world throws about.
namespace eGameWorldMeshParticles
{
enum Enum : int
{
    Voxel = 0, // blood, dust, spit
    Shell = 1,
    ShotgunShell = 2,
    SmallBoxPart = 3, // the first of four
    LargeBoxPart = 7, // the first of four
};
}

/// How far a run has come. Every end leads through `WaitingForResults` and back to itself.
enum class ePhase
{
    WaitingForStart = 0, // until the first touch of a pedal
    Playing = 1,
    Success = 2,
    Wrecked = 3,
    Failed = 4,
    WaitingForResults = 5,
};

/// The world in which a run is played: the level, the player's car, camera and HUD, and the referee that actors turn to
/// when they shoot, explode, die or drop something. Each mode derives from it and changes a few of its rules.
///
/// The game's state makes it, calls `setup` behind the loading window and `onLoadingFinished` when that has gone, and
/// updates it every frame. Main thread only, but for `physicsUpdate` and the contacts.
///
/// Each section of this header has a source of its own.
class cGameWorldZoduzoruzi : public cGameWorldHmap
{
    // === the run: its life, frame and phases =========================================================================
public:
    explicit cGameWorldZoduzoruzi(cGameWorldZoduzoruziCallback* callback);
    ~cGameWorldZoduzoruzi() override;

    virtual void setup();
    virtual void onLoadingFinished();
    virtual void restart(); // between frames only

    void update(float dt) override; // nothing while paused
    void physicsUpdate(float dt) override;
    void handlePhysicsContacts(float dt); // tells both actors of every contact
    void onTriggerHit(Zelk::cActor* trigger, Zelk::cActor* other) override;

    ePhase getPhase() const { return mPhase; }
    bool isPlaying() const { return mPhase == ePhase::Playing; }
    // A script ends the run; nothing unless it is being played.
    void missionSuccess();
    void missionFailed();

    void pauseGame(); // and opens the menu; nothing once the run has ended
    void resumeGame();
    bool isPaused() const { return mPaused; }

    /// Whether ruins, hurt bosses and messages that were shown go into the story's save. Ids are only unique within a
    /// level, so the maps of other modes must keep out of it.
    virtual bool remembersActors() const { return true; }

protected:
    virtual void updateIngame(float dt);
    virtual void checkGameOver();
    void endRun(ePhase outcome, const char* title); // `gameEnded` with these
    void gameEnded();
    virtual void updateWaitResults(float dt);
    void createResults(); // and reports the achievements
    void halt();          // pauses the run and its sounds, without a menu

    cGameWorldZoduzoruziCallback* const mCallback;
    ePhase mPhase = ePhase::WaitingForStart;
    ePhase mSavedPhase = ePhase::WaitingForStart; // the outcome, while the results are waited for
    float mResultsDelay = 0.0f;                   // seconds
    std::string mEndTitle;
    int mCurrentDay = 1;

    bool mPaused = false;
    float mSavedSoundVolume = 1.0f; // from before the pause

private:
    void updatePhase(float dt);
    void updatePreStart(float dt) {} // the world lives, but nothing is at stake yet
    void updateCarHeightLimit(float dt);
    void wreck();
    void onExternalPause(); // the application goes to the background

    // No car needs the world for these.
    void updateTank(float dt) {}
    void updateTankHp() {}
    void createRoof(float height) {}

    cShaderClock mShaderClock;

    // === the level ===================================================================================================
public:
    using cGameWorldHmap::getPlayerVehicle;
    virtual cActorVehicle* getPlayerVehicle(int index) const; // 0 is the player's own; null when there is no such
    const std::vector<cActorVehicle*>& getPlayerVehicles() const { return mPlayerVehicles; }
    Zelk::vec3 getPlayerPos() const;
    int getPlayerWeaponType() const;
    eGroundType::Enum getGroundType(float x, float z) const;

    virtual void destroyableDestroyed(cActorDestroyable* actor);

    // Null when the template names no actor. The first stands movers on the ground and tunes them.
    Zelk::cActor* spawnActorByTemplate(const char* templateName, const Zelk::vec3& position);
    Zelk::cActor* createActorByTemplateID(unsigned id, const Zelk::vec3& position, const Zelk::quat& orientation);

    // On how far zombies see: all but exploders, and again those that only walk up and strike.
    float getZombieSightFactor() const { return mZombieSightFactor; }
    float getBasicZombieSightFactor() const { return mBasicZombieSightFactor; }

protected:
    void createLevel() override;
    virtual void loadMap();
    void loadLevel(const std::string& file);
    virtual void createPlayerVehicle();
    /// Puts an untuned car of this record on the start, as the player's, and the camera behind it.
    void placePlayerVehicle(const cVehicleData* record);

    cActorVehicle* mPlayerVehicle = nullptr;     // the actors' list owns them
    std::vector<cActorVehicle*> mPlayerVehicles; // the player's first
    Zelk::vec3 mStartPosition = {0.0f, 0.5f, 0.0f};
    Zelk::quat mStartOrientation;

    float mZombieSightFactor = 1.0f;
    float mBasicZombieSightFactor = 1.0f;

private:
    void createLevelNodes();
    void createLevelActor(cNode_Actor& node);
    void cleanupLevel(); // as it was loaded

    std::unique_ptr<cHeightmap> mTerrainBackup;

    // === resources: nothing loads in mid-run =========================================================================
protected:
    void cacheTemplate(const cNodeTemplate& kind); // its model and its body
    Zelk::cRenderNodeModel& warmUp(const char* modelFile);

private:
    void cacheResources();
    void cacheLevelResources();
    void updateWarmup();

    std::vector<Zelk::shared_ptr<Zelk::cImage>> mHeldImages;
    std::vector<Zelk::cRenderResource> mHeldResources;
    std::vector<std::unique_ptr<Zelk::cRenderNodeModel>> mWarmupNodes; // drawn once, to reach the graphics device
    int mWarmupCountdown = 0;                                          // frames

    // === sleepers ====================================================================================================
public:
    /// An actor that is out of the world until its sphere comes into view. Without one the entry is free.
    struct sVirtualActor
    {
        Zelk::vec3 position;
        float radius = 0.0f;
        Zelk::shared_ptr<Zelk::cActor> actor;
    };

    Zelk::cActor* getActorByUID(int uid) const override; // sleepers too

    bool isVirtualizationEnabled() const { return mVirtualizationEnabled; }
    void virtualizeActor(Zelk::cActor* actor);
    void addActorAsVirtual(Zelk::cActor* actor, float radius); // a new one, which is tuned here
    const std::vector<sVirtualActor>& getVirtualActors() const { return mVirtualActors; }

    /// A circle in which nobody sleeps, for as long as its owner lives.
    void addNonVirtualArea(Zelk::cActor* owner, float x, float z, float radius);
    void removeNonVirtualArea(Zelk::cActor* owner);
    bool isInNonVirtualArea(const Zelk::vec3& position, float radius) const;

protected:
    bool mVirtualizationEnabled = true;

private:
    struct sNonVirtualArea
    {
        bool touches(const Zelk::vec3& position, float otherRadius) const;

        float x, z, radius;
        Zelk::weak_ptr<Zelk::cActor> owner;
    };

    void createVirtualActors(); // none, but room for many
    void updateVirtualActors(float dt);
    void updateNonVirtualAreas();
    void wake(size_t entry);

    std::vector<sVirtualActor> mVirtualActors;
    std::vector<sNonVirtualArea> mNonVirtualAreas;

    // === missions ====================================================================================================
public:
    /// The active mission that asks for zombies of just this type, or -1.
    int getKillMissionId(eZombieType::Enum type) const { return mKillMissionIdForType[type]; }
    void onScriptCompleted(int missionId);
    void onScriptCounterDecremented(int missionId);
    virtual void tuneActorForDifficulty(Zelk::cActor* actor);

protected:
    virtual void onKilledMission(eZombieType::Enum type);

    static const sMission* getActiveMission(int slot);                                     // or null
    static void scaleZombie(Zelk::cActor* actor, float health, float damage, float coins); // factors; others stay

    /// An arrow over the scene, hidden and faded out.
    Zelk::cSprite* addPointer(const Zelk::sGuiVec2& anchor, const Zelk::sGuiColor3f& color) const;
    /// Puts it ahead of the car, on the way to a place. False when that is near enough to speak for itself.
    bool pointTheWay(Zelk::cSprite& arrow, const Zelk::vec3& place) const;

    std::array<bool, cUserData::MISSION_SLOTS> mMissionProgressed = {}; // since its row was last drawn
    float mMissionTime = 0.0f;                                          // seconds played

private:
    static constexpr int ZOMBIE_TYPES = 8;

    /// A place that a mission leads to.
    struct sMissionArea
    {
        Zelk::shared_ptr<cActorMission> actor;
        Zelk::vec3 position;                    // on the ground
        Zelk::shared_ptr<Zelk::cSprite> arrow;  // ahead of the car
        Zelk::shared_ptr<Zelk::cSprite> marker; // on the edge of the screen
    };

    void updateKillMissionIdForZombieType();
    void initMissionAreas();
    void updateMissionAreas(float dt);
    bool placeMissionArrow(const sMissionArea& area); // false when it isn't wanted
    void updateMissionMarker(const sMissionArea& area, float fade);

    std::array<int, ZOMBIE_TYPES> mKillMissionIdForType;
    std::vector<sMissionArea> mMissionAreas;

    // === oxygen ======================================================================================================
private:
    static constexpr float FULL_OXYGEN = 7.0f; // seconds

    void createOxygenBar();
    void updateVehicleOxygen(float dt);

    float mOxygen = FULL_OXYGEN;
    bool mOxygenShown = false;
    Zelk::shared_ptr<Zelk::cSlider> mOxygenBar;
    Zelk::shared_ptr<Zelk::cSprite> mOxygenGlow;

    // === controls ====================================================================================================
protected:
    enum eControl
    {
        NoControl = -1,
        LeftOrStick = 0,
        Right = 1,
        Gas = 2,
        Brake = 3,
        ControlCount = 4,
    };
    static constexpr int NO_TOUCH = -1;
    static constexpr float STICK_REACH = 300.0f; // in the HUD's units

    /// The finger that holds each control.
    struct sTouches
    {
        int left = NO_TOUCH, right = NO_TOUCH, throttle = NO_TOUCH, brake = NO_TOUCH, stick = NO_TOUCH;
    };

    virtual void createControls();
    void addStick(const Zelk::sGuiVec2& position);
    void holdStick(const Zelk::sGuiVec2& position, int id);
    Zelk::vec3 getStickDirection() const; // on the ground
    void releaseControl(int id);
    void releaseControls();

    // In the window's pixels.
    bool inControlArea(float x, float y) const;
    virtual void touchBegan(int id, float x, float y);
    virtual void touchMoved(int id, float x, float y) {}
    virtual void touchEnded(int id, float x, float y);
    void mouseClick(int x, int y) {} // a mouse is a finger here

    /// A finger went down, moved or was lifted, in the HUD's units.
    virtual void updateControls(bool pressed, Zelk::sGuiVec2 position, int id);
    /// Drives the car by what is held.
    virtual void updateControls(float dt);
    void virtualStickUpdate(float dt);

    Zelk::shared_ptr<Zelk::cWidget> mControlsRoot;
    std::array<Zelk::sGuiVec2, ControlCount> mControlPositions; // one left of the screen is not there
    sTouches mTouches;
    Zelk::sGuiVec2 mStickOffset;
    float mSteerValue = 0.0f; // of the buttons; 1 is fully to the left
    bool mTouching = false;   // a finger is down while the run is played

private:
    bool eventHandler(Zelk::cWidget* widget, Zelk::sGuiEvent& event);
    void onKey(int key, bool down);
    eControl findControl(const Zelk::sGuiVec2& position, float buttonReach) const;
    void pressControl(eControl control, const Zelk::sGuiVec2& position, int id);
    void moveKnob(const Zelk::sGuiVec2& offset);
    void startRun();
    void applyPedals();
    void steerByButtons(float dt);

    // === camera, and what it sees ====================================================================================
public:
    Zelk::cRenderNodeCamera* getCamera() const { return mCamera.get(); }
    Zelk::cWidget* getViewPort() const; // its units are the window's pixels
    /// In view is also what throws its shadow into it.
    bool isInCameraFrustum(const Zelk::vec3& position, float radius, float margin) const;
    /// Replaces the running shake, if the point is in view. The decay is amplitude a second.
    void cameraShake(float amplitude, float decay, const Zelk::vec3& point);

    void addToHpComponentUpdateList(cActorDestroyable* actor);

protected:
    enum eCameraMode
    {
        StrategicCamera = 0, // from high up, never turning
        ActionCamera = 1,    // behind the car
    };

    /// Where the strategic camera stands, seen from its anchor above the car.
    struct sStrategicView
    {
        float distance = 10.0f; // metres, as the next
        float side = -3.0f;
        float yaw = 27.0f; // degrees, as the next
        float pitch = 52.9f;
    };

    struct sRay
    {
        Zelk::vec3 origin, direction; // the latter of length 1
    };

    void updateCamera(float dt);
    void updateFrustumPlanes();
    sRay getRayThrough(const Zelk::sGuiVec2& point) const; // of the window
    void pickingTest(float x, float y);                    // sets off the marked target under a point of the window

    std::unique_ptr<Zelk::cRenderNodeCamera> mCamera;
    Zelk::shared_ptr<Zelk::cViewport3D> mViewport;
    cCarCamera2 mChaseCamera;
    sStrategicView mStrategicView;
    Zelk::vec3 mCameraPoint; // the eye, or the strategic camera's anchor; the player hears from here
    int mCameraMode = ActionCamera;
    int mCameraTargetIndex = 0; // among the player's vehicles
    bool mCameraFollows = true;

    float mShakeAmplitude = 0.0f; // metres
    float mShakeDecay = 0.0f;

private:
    /// A side of the view. Its normal points outwards.
    struct sPlane
    {
        Zelk::vec3 normal;
        float distance = 0.0f;
    };

    void createCamera(); // and the widget that shows its view
    Zelk::vec3 advanceShake(float dt);
    void updateCameraAction(float dt, const Zelk::vec3& shake);
    void updateCameraStrategic(float dt, const Zelk::vec3& shake);
    void updateListener() const;
    void updateTargetables();
    void updateHpComponents();

    std::array<sPlane, 4> mFrustumPlanes;
    std::vector<Zelk::weak_ptr<cActorDestroyable>> mHpComponents;

    // === combat ======================================================================================================
public:
    /// Only while the run is played. `other` is whom rockets and orbs home in on, and who spat or threw the rest.
    /// `direction` points back, against the flight.
    void createBullet(eBulletTypes::Enum type, cActorDestroyable* other, const Zelk::vec3& position,
                      const Zelk::vec3& direction, float speed, int damage, int secondary, float range);

    /// Target and attacker may be null. A zombie's blow also rocks the car.
    void addDamage(cActorDestroyable* target, cActorDestroyable* attacker, int damage, const Zelk::vec3& position);
    /// For when a bullet's trail arrives. An explosive hit throws what it kills.
    void addDelayedDamage(cActorDestroyable* target, cActorDestroyable* attacker, int damage,
                          const Zelk::vec3& position, float delay, bool explosive, bool strongForce);
    virtual void vehicleDamaged(int damage) {} // any of the player's, before its armour

    void explosionOccured(const Zelk::vec3& center, float radius, float force, int damage,
                          eExplosionParticleType::Enum look, bool scorchesGround);
    /// The next explosion pushes it without hurting it.
    void addToExplosionExceptions(cActorDestroyable* actor);
    void explosion(int size); // only shakes the camera; 1 to 4
    /// The same damage to all within the radius but these two, and nothing to see or feel.
    void explosionDamage(cActorMovingVhc* source, const Zelk::vec3& center, float radius, int damage,
                         const Zelk::cActor* ignored);

    void bulletTimeStart(float seconds);
    void rescueCar(); // sets it some metres lower

protected:
    static void applyForceFieldToBody(Zelk::BulletRigidBody* body, const Zelk::vec3& center, float strength);

private:
    struct sDelayedDamage
    {
        Zelk::weak_ptr<cActorDestroyable> target, attacker;
        int damage;
        Zelk::vec3 position; // that it comes from
        float delay;         // seconds
        bool explosive, strongForce;
    };
    struct sExplosionInfo
    {
        Zelk::vec3 position;
        eExplosionParticleType::Enum particleType;
    };

    void updateProjectiles();
    void bulletImpact(cActorProjectile* projectile, Zelk::cActor* hit); // null: the ground, or nothing
    void explodeRocket(const cActorProjectile& rocket, cActorDestroyable* victim);
    void breedFromSpit(const Zelk::vec3& point); // now and then a boss's spit becomes a spitter

    void handleDelayedDamages(float dt);
    void deliver(const sDelayedDamage& hit);

    void handleExplosions();
    void doExplosion(const Zelk::vec3& position, eExplosionParticleType::Enum look); // only the sight of one
    void scorchGround(const Zelk::vec3& center);
    void cleanDecals();

    void bulletTimeStartSchedule(float elapsed);
    void updateBulletTime(float dt);
    void bulletTimeEnd();

    void resetCombat(); // nothing flies, waits or is scorched any more

    std::vector<Zelk::weak_ptr<cActorProjectile>> mProjectiles;
    std::vector<sDelayedDamage> mDelayedDamages;
    std::vector<sExplosionInfo> mExplosionInfos; // yet to be shown
    std::vector<Zelk::weak_ptr<cActorDestroyable>> mExplosionExceptions;
    std::vector<int> mExplosionDecals; // among the lightmapper's shadow casters
    float mBulletTimeLeft = 0.0f;      // seconds on the player's clock
    bool mBulletTimeActive = false;

    // === effects =====================================================================================================
public:
    /// Answers the seconds until it arrives.
    float addBulletTrail(const Zelk::vec3& start, const Zelk::vec3& end, const Zelk::vec3& color);
    /// Lightning between two actors; between the same two it only lasts longer.
    void createElectricCharge(Zelk::cActorMesh* from, Zelk::cActorMesh* to, float seconds);

    void meshParticleSpark(int count, const Zelk::vec3& color, const Zelk::vec3& position, const Zelk::vec3& direction,
                           bool spreadsOnGround);
    void meshParticleBulletDust(int count, const Zelk::vec3& position, const Zelk::vec3& color);
    void meshParticleShellCasing(const Zelk::vec3& baseVelocity, const Zelk::vec3& position,
                                 const Zelk::vec3& direction, eGameWorldMeshParticles::Enum type);
    void meshParticleZombieSquish(const Zelk::vec3& size, const Zelk::vec3& center);
    cMeshParticleEntry* addUserMeshParticle(const std::string& model, const std::string& physics,
                                            const Zelk::vec3& position, const Zelk::quat& orientation,
                                            const Zelk::vec3& velocity, const Zelk::vec3& angularVelocity, float life);

private:
    struct cElectricCharge
    {
        Zelk::weak_ptr<Zelk::cActorMesh> from, to;
        float time; // seconds left
    };

    static constexpr Zelk::vec3 BLOOD_COLOR = {0.7f, 0.0f, 0.25f};

    void updateTrails(float dt);
    void removeTrails();
    void handleElectricCharges(float dt);

    void createMeshParticles();
    void meshParticleBlood(const Zelk::vec3& size, const Zelk::vec3& center, const Zelk::vec3& blowVelocity);
    void meshParticleSplash(const Zelk::vec3& position); // of spit
    /// A tinted cube without a body.
    void emitDrop(const Zelk::vec3& position, const Zelk::vec3& velocity, const Zelk::vec3& color, float life,
                  bool spreadsOnGround);
    Zelk::vec3 getPlayerVelocity() const;

    std::unique_ptr<cMeshParticleSystem> mMeshParticles;
    std::vector<std::unique_ptr<cBulletTrail>> mBulletTrails;
    std::vector<cElectricCharge> mElectricCharges;
    std::unique_ptr<cTeslaRenderer> mTeslaRenderer;

    // === deaths and loot =============================================================================================
public:
    virtual void zombieDied(cActorZombie* zombie, bool squishedByVehicle, bool squished);
    void onKilled(eZombieType::Enum type); // counts for achievements and missions
    void containerDestroyed(cActorDestroyableContainer* container);

    // Amounts are shares of a full load.
    virtual bool ammoPickup(float amount, cActorAmmoCrate* crate);
    void healthPickup(float amount, cActorHpCrate* crate);
    virtual void weaponCrateDestroyed(cActorWeaponCrate* crate) {}

    virtual void dropLoot(const Zelk::vec3& position, int item, int count);
    /// In pieces of 10, 5 and 1. `spread` is a factor on how fast the tens fly up.
    virtual void dropMoney(const Zelk::vec3& position, int amount, float spread);

    int getKillCount() const { return mKillCounter; }
    int getCollectedCoins() const { return mCollectedCoins; }

protected:
    struct sLootPiece
    {
        const char* model;
        int item;
        int worth;
    };
    using tLootPieces = std::array<sLootPiece, 3>; // the largest first; the last is worth 1

    /// Spills the amount as pieces of these three kinds.
    void dropPieces(const tLootPieces& pieces, const Zelk::vec3& position, int amount, float spread);
    virtual void resourcePickup(int item); // a piece has reached the car
    virtual void updateCoins();            // on the HUD

    int mKillCounter = 0;
    int mCollectedCoins = 0;
    Zelk::shared_ptr<Zelk::cLabel> mCoinLabel;
    Zelk::shared_ptr<cKillCombo> mKillCombo;
    std::vector<std::unique_ptr<cLootParticleSystem>> mLootSystems;

private:
    cActorRagdoll* createZombieDoll(cActorZombie* zombie, bool squishedByVehicle);
    void throwByBlast(Zelk::BulletRigidBody& body, const sDeathBlast& blast) const;
    void findAndReplaceChargedZombie(cActorZombie* zombie, cActorRagdoll* ragdoll); // lightning stays on the body
    void dropAnyLoot(const Zelk::vec3& position, int count);                        // likely what the missions ask for
    /// One piece each `interval` seconds, or each frame. `spread` is a factor on how fast they fly up.
    void emitLoot(const char* model, int item, int count, const Zelk::vec3& position, float interval, float spread);
    void handleLootParticleSystems(float dt);
    void onCollected(eCollactableItem::Enum item);

    // === HUD and menus ===============================================================================================
public:
    Zelk::cDockLayout* getHudRoot() const { return mHudRoot.get(); }

    /// A message of the level takes the bottom of the screen: the next one waits, and gauges make way.
    bool isMessageShown() const { return mMessageShown; }
    void setMessageShown(bool shown) { mMessageShown = shown; }

    /// Three buttons over the scene; the choice, or a touch beside them, ends slow motion. No mode offers it.
    void showPowerupUI();

protected:
    enum eButtonTag
    {
        PauseButton = 200,
        ToCampButton = 201, // pays what is left of the bonus
        MenuButton = 202,
        RestartButton = 203,
        ResumeButton = 204,
        NextButton = 205, // of kill-all
        HelpButton = 206,
        VideoButton = 207,
        CameraButton = 209,
    };

    enum class eGauge
    {
        FuelAndAmmo,
        AmmoOnly,
    };

    virtual void setupUI();
    virtual void dayAnnouncement();
    void onButtonPressed(Zelk::cButton* button); // of all buttons with one of those tags
    Zelk::cButton* addRunButton(Zelk::cWidget* parent, const char* image, const Zelk::cLocalizedString& text,
                                const Zelk::sGuiVec2& position, eButtonTag tag);

    // A mode that wants the car's gauge makes and updates it.
    void createGauge(eGauge kind);
    void updateGauge(float dt);
    void makeWayForMessages(Zelk::cWidget& widget, float usualHeight, float dt) const; // by sliding off the screen
    Zelk::sGuiVec2 getSafeSize() const;

    virtual void refreshMissionLabels(); // at the end of the frame

    /// An empty one in the middle of the screen, in place of the one that is open. It doesn't pause by itself.
    Zelk::cWidget* openPopup();
    void addPopupHeader(const Zelk::cLocalizedString& title, float y);
    virtual void createIngameMenu();
    void createPauseMenu(const Zelk::cLocalizedString& middleText, eButtonTag middleTag);
    void showHelpScreen();

    Zelk::shared_ptr<Zelk::cDockLayout> mHudRoot;
    Zelk::shared_ptr<Zelk::cWidget> mPauseMenu; // or whichever popup has paused the run

private:
    static bool showObjective(Zelk::cLabel* label, const sMission& mission);
    void updateMissionRows();
    void drawMissionRow(const sMission& mission, int slot, int row);
    void onPowerupButtonPressed(Zelk::cButton* button);
    bool onPowerupUIFinished(Zelk::cWidget* chooser, Zelk::sGuiEvent& event);

    // The HUD owns these.
    Zelk::cLabel* mReloadLabel = nullptr; // hidden
    cFuelAmmoComponent* mFuelAmmoGauge = nullptr;
    std::array<Zelk::cLabel*, cUserData::MISSION_SLOTS> mMissionLabels = {};

    float mGaugeHeight = 0.0f; // while no message is shown
    bool mMissionRowsOutdated = false;
    bool mMessageShown = false;

    // === results =====================================================================================================
protected:
    /// Panel, header and title in place of the controls, small enough for the screen.
    Zelk::cWidget* openResults(const Zelk::sGuiVec2& panelSize, float panelY);
    virtual void createResultsTitle();
    /// Kills, coins and missions of a day. Half the coins come on top as a bonus, and a video may earn more.
    virtual void createBaseResults();
    virtual void refreshResults(float dt);

    Zelk::shared_ptr<Zelk::cWidget> mResultsRoot; // null until the results are shown

private:
    void resetResults(); // takes them away, with all that they still owe
    void addCountedRows();
    void addMissionBoxes();
    void addHint();
    void transferSomeBonus();
    void resultsChangeToMaxCombo(float elapsed);

    void addVideoOffer();
    void setVideoAdCompSchedule(float elapsed); // the offer begins to feel touches
    bool videoAdEventHandler(Zelk::cWidget* offer, Zelk::sGuiEvent& event);
    void showVideoAd();
    void onRewardedVideoCompleted();
    void onRewardedVideoDialogFinished(cMessageBox* box);

    int mPendingCoins = 0;           // of the bonus, not yet paid
    int mVideoAdCoins = 0;           // on offer
    float mCoinTransferDelay = 3.5f; // seconds until more of the bonus is paid
};
