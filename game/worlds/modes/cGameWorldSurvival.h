#pragma once

#include "game/data/records/eCollactableItem.h"
#include "game/worlds/modes/cGameWorldArena.h"

class cActorSurvivalSpawnArea;
class cActorSurvivalWeapon;

/// Wave after wave, until the car is wrecked. Zombies know from anywhere where the player is, and drop score instead of
/// coins. Supplies fall from the sky with some waves, and after long combos.
///
/// Each map has a file of waves. After the last one they repeat from the marked one, or else the last one does:
///
///     { "w1": { "zombies": [["zombie_basic", 8], ["zombie_heavy", 1]], "loot": "hpbox" },
///       "w2": { "zombies": [["zombie_basic", 12]], "repeat_from_here": true }, ... }
class cGameWorldSurvival : public cGameWorldArena
{
public:
    explicit cGameWorldSurvival(cGameWorldZoduzoruziCallback* callback);

    void setup() override;
    void onLoadingFinished() override;
    void restart() override;

    void weaponCrateDestroyed(cActorWeaponCrate* crate) override;
    void survivalWeaponDestroyed(cActorSurvivalWeapon* weapon); // it was taken
    void survivalWeaponRespawn(cActorSurvivalWeapon* weapon) {}
    void dropMoney(const Zelk::vec3& position, int amount, float spread) override;

private:
    static constexpr float FIRST_WAVE_DELAY = 3.0f; // seconds
    static constexpr tLootPieces SCORE_PIECES = {{{"models/Resources/score_red.h3d", eCollactableItem::Score10, 10},
                                                  {"models/Resources/score_blue.h3d", eCollactableItem::Score5, 5},
                                                  {"models/Resources/score_green.h3d", eCollactableItem::Score1, 1}}};

    struct sWaveElem
    {
        std::string zombie; // a template
        int count;
    };
    struct sSurvivalWave
    {
        std::vector<sWaveElem> elems;
        std::string loot; // a template, or empty
        int total = 0;    // zombies
    };

    int getVehicleID() const override;
    void loadMap() override;
    void initWaves();
    void cacheSurvivalResources();
    void cacheSupply(const std::string& templateName);
    void collectSpawnAreas();
    cActorSurvivalSpawnArea* getSpawnArea() const; // only a map's first is used; may be null
    void dayAnnouncement() override {}
    void announceBestScore();

    void updateIngame(float dt) override;
    const sSurvivalWave* getComingWave() const; // null without any
    bool hasRoomForComingWave() const;
    int calculateZombieNum() const;
    void nextWaveAnnouncement();
    void nextWave();
    void spawnWave(const sSurvivalWave& wave);
    void updateNextWaveTimerLabel();

    void dropWaveLoot(const std::string& loot);
    void handleComboReward();
    void dropComboLoot(int amount);
    Zelk::cActor* dropFromSky(const char* templateName, const Zelk::vec3& place);

    void resourcePickup(int item) override;
    void updateCoins() override; // shows the score

    bool keepRecord() override;
    void createResultsTitle() override;
    void createBaseResults() override;

    std::vector<sSurvivalWave> mWaves;
    int mRepeatFromWave = 0; // an index
    std::vector<Zelk::weak_ptr<cActorSurvivalSpawnArea>> mSpawnAreas;

    int mWaveCounter = 0;                    // those that have begun
    float mNextWaveTimer = FIRST_WAVE_DELAY; // seconds
    int mScore = 0;

    Zelk::cWidget* mScoreBoard = nullptr; // the score and the timer
    Zelk::cLabel* mWaveTimerLabel = nullptr;
};
