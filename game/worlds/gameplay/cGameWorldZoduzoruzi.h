#pragma once

#include "engine/gui/guimath.h"
#include "game/actors/explosives/eBulletTypes.h"
#include "game/actors/explosives/sExplosion.h"
#include "game/data/save/cUserData.h"
#include "game/worlds/cGameWorldHmap.h"
#include "game/worlds/cShaderClock.h"
#include "game/worlds/gameplay/cCombatEffects.h"
#include "game/worlds/gameplay/cRunView.h"
#include "game/worlds/gameplay/cSleepers.h"

#include <array>
#include <memory>
#include <string>
#include <vector>

namespace Zelk
{
class cButton;
class cDockLayout;
class cImage;
class cLabel;
class cLocalizedString;
class cRenderNodeModel;
class cSprite;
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
class cFuelAmmoComponent;
class cGameWorldZoduzoruziCallback;
class cHeightmap;
class cKillCombo;
class cLootParticleSystem;
class cNode_Actor;
class cNodeTemplate;
class cOxygenBar;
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

/// The world in which a run is played: the level, the player's car, the HUD, and the referee that actors turn to when
/// they shoot, explode, die or drop something. Each mode derives from it and changes a few of its rules.
///
/// The game's state makes it, calls `setup` behind the loading window and `onLoadingFinished` when that has gone, and
/// updates it every frame. Main thread only, but for `physicsUpdate` and the contacts.
///
/// First comes what actors ask for, then what modes may change, each in the order of the sources; the rest is private.
class cGameWorldZoduzoruzi : public cGameWorldHmap
{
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

    cRunView mView;
    cSleepers mSleepers;
    cCombatEffects mEffects;

    // --- the run ---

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

    // --- the level ---

    using cGameWorldHmap::getPlayerVehicle;
    virtual cActorVehicle* getPlayerVehicle(int index) const; // 0 is the player's own; null when there is no such
    const std::vector<cActorVehicle*>& getPlayerVehicles() const { return mPlayerVehicles; }
    Zelk::vec3 getPlayerPos() const;
    Zelk::vec3 getPlayerVelocity() const; // metres a second
    int getPlayerWeaponType() const;
    eGroundType::Enum getGroundType(float x, float z) const;
    Zelk::cActor* getActorByUID(int uid) const override; // sleepers too

    virtual void destroyableDestroyed(cActorDestroyable* actor);

    // Null when the template names no actor. The first stands movers on the ground and tunes them.
    Zelk::cActor* spawnActorByTemplate(const char* templateName, const Zelk::vec3& position);
    Zelk::cActor* createActorByTemplateID(unsigned id, const Zelk::vec3& position, const Zelk::quat& orientation);

    // On how far zombies see: all but exploders, and again those that only walk up and strike.
    float getZombieSightFactor() const { return mZombieSightFactor; }
    float getBasicZombieSightFactor() const { return mBasicZombieSightFactor; }

    // --- missions ---

    /// The active mission that asks for zombies of just this type, or -1.
    int getKillMissionId(eZombieType::Enum type) const // which may be any number that stands in a level
    {
        return size_t(type) < mKillMissionIdForType.size() ? mKillMissionIdForType[type] : -1;
    }
    void onScriptCompleted(int missionId);
    void onScriptCounterDecremented(int missionId);
    virtual void tuneActorForDifficulty(Zelk::cActor* actor);

    // --- combat ---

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

    void explosionOccured(const sExplosion& explosion); // `detonate` adds the bang
    /// The same damage to all within the radius but these two, and nothing to see or feel.
    void explosionDamage(cActorMovingVhc* source, const Zelk::vec3& center, float radius, int damage,
                         const Zelk::cActor* ignored);

    void bulletTimeStart(float seconds);
    void rescueCar(); // sets it some metres lower

    // --- deaths and loot ---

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

    // --- HUD ---

    Zelk::cDockLayout* getHudRoot() const { return mHudRoot.get(); }
    void addToHpComponentUpdateList(cActorDestroyable* actor); // its health bar moves with it

    /// A message of the level takes the bottom of the screen: the next one waits, and gauges make way.
    bool isMessageShown() const { return mMessageShown; }
    void setMessageShown(bool shown) { mMessageShown = shown; }

    /// Three buttons over the scene; the choice, or a touch beside them, ends slow motion. No mode offers it.
    void showPowerupUI();

protected:
    // --- the run ---

    virtual void updateIngame(float dt);
    virtual void checkGameOver();
    void endRun(ePhase outcome, const char* title);
    void halt(); // pauses the run and its sounds, without a menu

    cGameWorldZoduzoruziCallback* const mCallback;
    ePhase mPhase = ePhase::WaitingForStart;
    int mCurrentDay = 1;

    // --- the level ---

    virtual void loadMap();
    void loadLevel(const std::string& file);
    void cacheTemplate(const cNodeTemplate& kind); // its model and its body: nothing loads in mid-run
    Zelk::cRenderNodeModel& warmUp(const char* modelFile);

    virtual void createPlayerVehicle();
    /// Puts an untuned car of this record on the start, as the player's, and the camera behind it.
    void placePlayerVehicle(const cVehicleData* record);

    cActorVehicle* mPlayerVehicle = nullptr;     // the actors' list owns them
    std::vector<cActorVehicle*> mPlayerVehicles; // the player's first
    Zelk::vec3 mStartPosition = {0.0f, 0.5f, 0.0f};
    float mZombieSightFactor = 1.0f;
    float mBasicZombieSightFactor = 1.0f;

    // --- missions ---

    virtual void onKilledMission(eZombieType::Enum type);
    static const sMission* getActiveMission(int slot);                                     // or null
    static void scaleZombie(Zelk::cActor* actor, float health, float damage, float coins); // factors; others stay

    /// An arrow over the scene, hidden and faded out.
    Zelk::cSprite* addPointer(const Zelk::sGuiVec2& anchor, const Zelk::sGuiColor3f& color) const;
    /// Puts it ahead of the car, on the way to a place. False when that is near enough to speak for itself.
    bool pointTheWay(Zelk::cSprite& arrow, const Zelk::vec3& place) const;

    // --- controls ---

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

    // In the window's pixels. What a finger holds is up to `updateControls`.
    virtual void touchBegan(int id, float x, float y);
    virtual void touchMoved(int id, float x, float y) {}
    void touchEnded(int id, float x, float y) {}

    /// A finger went down, moved or was lifted, in the HUD's units.
    virtual void updateControls(bool pressed, Zelk::sGuiVec2 position, int id);
    /// Once a frame: drives the car by what is held.
    virtual void updateControls(float dt);

    Zelk::shared_ptr<Zelk::cWidget> mControlsRoot;
    std::array<Zelk::sGuiVec2, ControlCount> mControlPositions; // one left of the screen is not there
    sTouches mTouches;

    // --- deaths and loot ---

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

    // --- HUD and menus ---

    enum eButtonTag
    {
        PauseButton = 200,
        ToCampButton = 201, // pays what is left of the bonus
        MenuButton = 202,
        RestartButton = 203,
        ResumeButton = 204,
        NextButton = 205, // of kill-all
        HelpButton = 206,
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

    Zelk::shared_ptr<Zelk::cDockLayout> mHudRoot;

    // --- results ---

    /// Panel, header and title in place of the controls, small enough for the screen.
    Zelk::cWidget* openResults(const Zelk::sGuiVec2& panelSize, float panelY);
    virtual void createResultsTitle();
    /// Kills, coins and missions of a day. Half the coins come on top as a bonus, and a video may earn more.
    virtual void createBaseResults();
    virtual void refreshResults(float dt);
    /// The best of a run counts however the player leaves it. True when it beats an earlier one.
    virtual bool keepRecord() { return false; }

    Zelk::shared_ptr<Zelk::cWidget> mResultsRoot; // null until the results are shown

private:
    // --- the run: cGameWorldZoduzoruzi.cpp ---

    void updatePhase(float dt);
    void updatePreStart(float dt) {} // the world lives, but nothing is at stake yet
    void updateWaitResults(float dt);
    void updateCarHeightLimit();
    void wreck();
    void gameEnded();
    void createResults();   // and reports the achievements
    void onExternalPause(); // the application goes to the background

    ePhase mSavedPhase = ePhase::WaitingForStart; // the outcome, while the results are waited for
    float mResultsDelay = 0.0f;                   // seconds
    std::string mEndTitle;
    bool mPaused = false;
    cShaderClock mShaderClock;
    Zelk::shared_ptr<cOxygenBar> mOxygenBar;

    // --- the level: _level.cpp, _resources.cpp ---

    void createLevel() override;
    void createLevelNodes();
    void createLevelActor(cNode_Actor& node);
    void cleanupLevel(); // as it was loaded

    void cacheResources();
    void cacheLevelResources();
    void updateWarmup();

    std::unique_ptr<cHeightmap> mTerrainBackup;
    Zelk::quat mStartOrientation;
    std::vector<Zelk::shared_ptr<Zelk::cImage>> mHeldImages;
    std::vector<Zelk::cRenderResource> mHeldResources;
    std::vector<std::unique_ptr<Zelk::cRenderNodeModel>> mWarmupNodes; // drawn once, to reach the graphics device
    int mWarmupCountdown = 0;                                          // frames

    // --- missions: _missions.cpp ---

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
    std::array<bool, cUserData::MISSION_SLOTS> mMissionProgressed = {}; // since its row was last drawn
    float mMissionTime = 0.0f;                                          // seconds played

    // --- controls: _controls.cpp ---

    bool eventHandler(Zelk::cWidget* widget, Zelk::sGuiEvent& event);
    void onKey(int key, bool down);
    void mouseClick(int x, int y) {} // a mouse is a finger here
    bool inControlArea(float x, float y) const;
    void pickingTest(float x, float y); // sets off the marked target under a point of the window
    eControl findControl(const Zelk::sGuiVec2& position, float buttonReach) const;
    void pressControl(eControl control, const Zelk::sGuiVec2& position, int id);
    void releaseControls();
    void moveKnob(const Zelk::sGuiVec2& offset);
    void startRun();
    void applyPedals();
    void steerByButtons(float dt);
    void virtualStickUpdate();

    Zelk::sGuiVec2 mStickOffset;
    float mSteerValue = 0.0f; // of the buttons; 1 is fully to the left

    // --- combat: _combat.cpp ---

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
    void explodeRocket(const cActorProjectile& rocket, const cActorDestroyable* victim);
    void breedFromSpit(const Zelk::vec3& point); // now and then a boss's spit becomes a spitter

    void handleDelayedDamages(float dt);
    void deliver(const sDelayedDamage& hit);

    bool isSpared(const cActorDestroyable* actor, const sExplosion& explosion) const;
    void handleExplosions();
    void doExplosion(const Zelk::vec3& position, eExplosionParticleType::Enum look); // only the sight of one
    void scorchGround(const Zelk::vec3& center);
    void cleanDecals();
    static void applyForceFieldToBody(Zelk::BulletRigidBody* body, const Zelk::vec3& center, float strength);

    void bulletTimeStartSchedule(float elapsed);
    void updateBulletTime(float dt);
    void bulletTimeEnd();

    void updateTargetables();
    void resetCombat(); // nothing flies, waits or is scorched any more

    std::vector<Zelk::weak_ptr<cActorProjectile>> mProjectiles;
    std::vector<sDelayedDamage> mDelayedDamages;
    std::vector<sExplosionInfo> mExplosionInfos; // yet to be shown
    std::vector<int> mExplosionDecals;           // among the lightmapper's shadow casters
    float mBulletTimeLeft = 0.0f;                // seconds on the player's clock
    bool mBulletTimeActive = false;

    // --- deaths and loot: _loot.cpp ---

    cActorRagdoll* createZombieDoll(cActorZombie* zombie, bool squishedByVehicle);
    void throwByBlast(Zelk::BulletRigidBody& body, const sDeathBlast& blast) const;
    void dropAnyLoot(const Zelk::vec3& position, int count); // likely what the missions ask for
    /// One piece each `interval` seconds, or each frame. `spread` is a factor on how fast they fly up.
    void emitLoot(const char* model, int item, int count, const Zelk::vec3& position, float interval, float spread);
    void handleLootParticleSystems(float dt);
    void onCollected(eCollactableItem::Enum item);

    // --- HUD and menus: _hud.cpp ---

    static bool showObjective(Zelk::cLabel* label, const sMission& mission);
    void updateMissionRows();
    void drawMissionRow(const sMission& mission, int slot, int row);
    void updateHpComponents();
    void showHelpScreen();
    void onPowerupButtonPressed(Zelk::cButton* button);
    bool onPowerupUIFinished(Zelk::cWidget* chooser, Zelk::sGuiEvent& event);

    Zelk::shared_ptr<Zelk::cWidget> mPauseMenu; // or whichever popup has paused the run
    std::vector<Zelk::weak_ptr<cActorDestroyable>> mHpComponents;

    // The HUD owns these.
    Zelk::cLabel* mReloadLabel = nullptr; // hidden
    cFuelAmmoComponent* mFuelAmmoGauge = nullptr;
    std::array<Zelk::cLabel*, cUserData::MISSION_SLOTS> mMissionLabels = {};

    float mGaugeHeight = 0.0f; // while no message is shown
    bool mMissionRowsOutdated = false;
    bool mMessageShown = false;

    // --- results: _results.cpp ---

    void resetResults(); // takes them away, with all that they still owe
    void addCountedRows();
    void addMissionBoxes();
    void addVideoOffer();
    void onVideoPaid(int coins);
    void addHint();
    void transferSomeBonus();
    void payBonus(int amount);
    void bankEarnings(); // all that the player would lose with the world
    void resultsChangeToMaxCombo(float elapsed);

    int mPendingCoins = 0;           // of the bonus, not yet paid
    float mCoinTransferDelay = 3.5f; // seconds until more of the bonus is paid

    // No car needs the world for these.
    void updateTank(float dt) {}
    void updateTankHp() {}
    void createRoof(float height) {}
};
