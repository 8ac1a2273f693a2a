/*
 * Runs a fight in waves that are read from the map's JSON file. setup gathers the spawn areas,
 * reads the waves and warms up what they drop. From then on updateIngame drives the game: the
 * countdown reaches zero, the coming wave waits for room, and nextWave spawns it and sets the
 * countdown again. mWaveCounter ties the parts together, since it picks the wave and scales both
 * the zombies and the combo rewards. Pickups feed mScore, which the results screen hands over as a
 * possible record.
 */
#include "game/worlds/modes/cGameWorldSurvival.h"

#include "engine/io/cJsonFile.h"
#include "engine/physics/BulletRigidBody.h"
#include "engine/render/cRenderNodeModel.h"
#include "game/actors/effects/cLootParticleSystem.h"
#include "game/actors/pickups/cActorSurvivalWeapon.h"
#include "game/actors/pickups/cActorWeaponCrate.h"
#include "game/actors/zombies/cActorSurvivalSpawnArea.h"
#include "game/actors/zombies/cActorZombie.h"
#include "game/actors/zombies/cSeededDice.h"
#include "game/app/hud/banners.h"
#include "game/app/hud/cKillCombo.h"
#include "game/app/hud/resultRows.h"
#include "game/app/services/cAdvertising.h"
#include "game/app/widgets/animations.h"
#include "game/audio/sounds.h"
#include "game/data/records/cGameData.h"
#include "game/data/save/cAchievementData.h"
#include "game/data/save/cUserData.h"
#include "game/level/nodes/cNodeTemplate.h"
#include "game/level/objects/cActorDestroyableContainer.h"

using namespace Zelk;

static constexpr float SIGHT_FACTOR = 200.0f;
static constexpr int MAX_NUM_ZOMBIES = 100;                  // a wave waits until it has room
static constexpr float WAVE_TIMES[] = {20.0f, 25.0f, 30.0f}; // seconds; the last holds for all that follow
static constexpr float SPAWN_CLEARANCE = 12.0f;              // metres around the car

// How the waves grow.
static constexpr float WORTH_PER_WAVE = 0.3f, MAX_WORTH = 7.0f;
static constexpr float DAMAGE_PER_WAVE = 0.05f;
static constexpr int LAST_GENTLE_WAVE = 14, LAST_WAVE_WITH_REPAIRS = 30;

static constexpr float NEWS_HEIGHT = 200.0f, SUPPLY_NEWS_HEIGHT = 250.0f; // in the HUD; they may come together

static constexpr std::pair<int, eAchievementTypes::Enum> WAVE_ACHIEVEMENTS[] = {
    {6, eAchievementTypes::SurvivalWave6},
    {11, eAchievementTypes::SurvivalWave11},
    {21, eAchievementTypes::SurvivalWave21}};

static const sSurvivalMapData* getSelectedMap()
{
    return gameData().getSurvivalMapByID(userData().getSurvivalMap());
}

/// Up to `reach` away along both axes. Supplies have dice of their own, which fall alike after every start of the game.
static vec3 pickPlaceNear(const vec3& center, float reach)
{
    // One stream of dice serves wave loot and combo boxes alike, and restart doesn't reset it, so
    // a new run goes on where the last one stopped.
    static cSeededDice sDice;
    // Braces are evaluated from left to right, so x takes the first roll and z the second, which
    // keeps the places repeatable.
    return center + vec3{mix(-reach, reach, sDice.roll()), 0.0f, mix(-reach, reach, sDice.roll())};
}

// --- the start ------------------------------------------------------------------------------------------------------

cGameWorldSurvival::cGameWorldSurvival(cGameWorldZoduzoruziCallback* callback) : cGameWorldArena(callback)
{
    mZombieSightFactor = SIGHT_FACTOR;
}

void cGameWorldSurvival::setup()
{
    cGameWorldArena::setup();
    collectSpawnAreas();
    // The waves must be read before the caching, which looks up the loot of each. initWaves
    // appends to mWaves, so calling it again in restart would double the list.
    initWaves();
    cacheSurvivalResources();
}

void cGameWorldSurvival::onLoadingFinished()
{
    cGameWorldArena::onLoadingFinished();
    mPhase = ePhase::Playing;
    announceBestScore();
}

void cGameWorldSurvival::restart()
{
    mWaveCounter = 0;
    mNextWaveTimer = FIRST_WAVE_DELAY;
    mScore = 0;
    cGameWorldArena::restart();
    // The references are weak and may not outlive the arena's restart, so they are gathered again
    // from the actors that exist after it.
    collectSpawnAreas();
    // createBaseResults has hidden the board if the last run got as far as its results.
    mScoreBoard->setVisible(true);
    mPhase = ePhase::Playing;
    announceBestScore();
}

int cGameWorldSurvival::getVehicleID() const
{
    return userData().getSurvivalVehicle();
}

void cGameWorldSurvival::loadMap()
{
    mSleepers.setVirtualizationEnabled(false);
    const sSurvivalMapData* map = getSelectedMap();
    if (!map)
    {
        cLogger::logInternal(eLogSeverity::CodeError, "Invalid survival map ID:%d", userData().getSurvivalMap());
        // An unknown ID falls back to map 0, and if that is missing too, no level is loaded.
        map = gameData().getSurvivalMapByID(0);
    }
    if (map)
        loadLevel(map->level);
}

void cGameWorldSurvival::initWaves()
{
    const sSurvivalMapData* map = getSelectedMap();
    if (!map)
    {
        cLogger::logInternal(eLogSeverity::CodeError, "cannot find survival map data");
        return;
    }

    const cJsonFile file(map->waves.c_str());
    for (const json_node node : file.root())
    {
        const int index = int(mWaves.size());
        sSurvivalWave& wave = mWaves.emplace_back();
        for (const json_node pair : node.child("zombies"))
        {
            // A pair such as zombie_basic and 8 becomes a template name and a count. The sum is
            // kept so that the check for room needs no walk through the elements.
            wave.elems.push_back({pair.child(0).text(), std::atoi(pair.child(1).text())});
            wave.total += wave.elems.back().count;
        }
        if (const json_node loot = node.child("loot"); loot.type() != JSON_NULL)
            wave.loot = loot.text();
        if (node.child("repeat_from_here").toBool())
            mRepeatFromWave = index;
        // Such a wave would not fit even on an empty map, so hasRoomForComingWave would hold it
        // back, and all later ones with it.
        if (wave.total > MAX_NUM_ZOMBIES)
            cLogger::logInternal(eLogSeverity::AssetError,
                                 "More than MAX_NUM_ZOMBIES zombies in a wave!!! %s - wave %d", map->waves.c_str(),
                                 index);
    }
    // Without a mark the last wave repeats alone: of five waves that is index 4.
    if (mRepeatFromWave == 0)
        mRepeatFromWave = int(mWaves.size()) - 1;
}

void cGameWorldSurvival::cacheSurvivalResources()
{
    for (const sSurvivalWave& wave : mWaves)
        if (!wave.loot.empty())
            cacheSupply(wave.loot);
    for (const sLootPiece& piece : SCORE_PIECES)
        warmUp(piece.model).setDynamicBatching(true);
}

void cGameWorldSurvival::cacheSupply(const std::string& templateName)
{
    const auto* kind = dynamic_cast<const cNodeTemplate_Actor*>(cNodeTemplate::get(templateName.c_str()));
    if (!kind)
        return;
    cacheTemplate(*kind);
    if (const char* model = kind->getPropertyValue("RenderModelFilename", ""); *model)
        for (const bool batched : {false, true}) // each way has a shader of its own
            warmUp(model).setDynamicBatching(batched);
}

void cGameWorldSurvival::collectSpawnAreas()
{
    mSpawnAreas.clear();
    for (const shared_ptr<cActor>& actor : mActors) // nobody sleeps here
        if (auto* area = dynamic_cast<cActorSurvivalSpawnArea*>(actor.get()))
            mSpawnAreas.emplace_back(area);
}

cActorSurvivalSpawnArea* cGameWorldSurvival::getSpawnArea() const
{
    return mSpawnAreas.empty() ? nullptr : mSpawnAreas.front().get();
}

void cGameWorldSurvival::announceBestScore()
{
    // A negative best is not announced, while a best of 0 is.
    if (const int best = userData().getSurvivalBestScore(userData().getSurvivalMap()); best >= 0)
        flashNews(mHudRoot.get(), formatText("BEST SCORE: %d", best), NEWS_HEIGHT);
}

// --- waves ----------------------------------------------------------------------------------------------------------

void cGameWorldSurvival::updateIngame(float dt)
{
    cGameWorldArena::updateIngame(dt);
    updateGauge(0.0f); // it stays where it is

    // The clamp lets the exact comparison with zero below work. The timer then rests at zero until
    // there is room, and the count over all actors runs only during that wait.
    mNextWaveTimer = std::max(mNextWaveTimer - dt, 0.0f);
    if (isPlaying() && mNextWaveTimer == 0.0f && hasRoomForComingWave())
    {
        nextWaveAnnouncement();
        nextWave();
    }
    updateNextWaveTimerLabel();
    handleComboReward();
}

const cGameWorldSurvival::sSurvivalWave* cGameWorldSurvival::getComingWave() const
{
    const int count = int(mWaves.size());
    if (count == 0)
        return nullptr;
    if (mWaveCounter < count)
        return &mWaves[mWaveCounter];
    // Past the end of the list the index circles through the repeated part. With five waves and a
    // repeat from index 3, counters 5, 6 and 7 give waves 3, 4 and 3.
    return &mWaves[mRepeatFromWave + (mWaveCounter - count) % (count - mRepeatFromWave)];
}

bool cGameWorldSurvival::hasRoomForComingWave() const
{
    const sSurvivalWave* wave = getComingWave();
    // With 70 zombies on the map a wave of 30 may start, while one of 31 has to wait.
    return wave && calculateZombieNum() + wave->total <= MAX_NUM_ZOMBIES;
}

int cGameWorldSurvival::calculateZombieNum() const
{
    return int(
        std::ranges::count_if(mActors, [](const auto& actor) { return dynamic_cast<cActorZombie*>(actor.get()); }));
}

void cGameWorldSurvival::nextWaveAnnouncement()
{
    announce(mHudRoot.get(), formatText("WAVE %d", mWaveCounter + 1), 0.0f);
}

void cGameWorldSurvival::nextWave()
{
    // Taken before the counter moves, because getComingWave depends on it. The caller must have
    // asked hasRoomForComingWave first, which is false when there is no wave at all.
    const sSurvivalWave& wave = *getComingWave();
    // This still uses the old counter: 20 seconds follow the first wave, 25 the second, and 30 the
    // third and later ones.
    mNextWaveTimer = WAVE_TIMES[std::min<size_t>(mWaveCounter, std::size(WAVE_TIMES) - 1)];
    mWaveCounter++;
    if (getSpawnArea())
        spawnWave(wave);

    // The test is for at least that number, so from wave 6 on each new wave reports the first
    // achievement again, with the same value of 1.
    for (const auto& [number, achievement] : WAVE_ACHIEVEMENTS)
        if (mWaveCounter >= number)
            achievements().achievementEventNonIncrement(achievement, 1);
}

void cGameWorldSurvival::spawnWave(const sSurvivalWave& wave)
{
    // The counter already includes this wave: wave 1 gives 1.3, and the limit of 7 is reached at
    // wave 20.
    const float worth = std::min(1.0f + WORTH_PER_WAVE * float(mWaveCounter), MAX_WORTH);
    // Damage stays at 1 up to wave 14, then grows by a twentieth each time: 1.05 in wave 15 and 2
    // in wave 34.
    const float damage = 1.0f + DAMAGE_PER_WAVE * float(std::max(mWaveCounter - LAST_GENTLE_WAVE, 0));
    for (const sWaveElem& elem : wave.elems)
        getSpawnArea()->spawn(elem.zombie, elem.count, getPlayerPos(), SPAWN_CLEARANCE, worth, damage);
    playSound(eSoundTypes::ZombieSpawn);
    if (!wave.loot.empty())
        dropWaveLoot(wave.loot);
}

void cGameWorldSurvival::updateNextWaveTimerLabel()
{
    mWaveTimerLabel->setTextIfChanged(mNextWaveTimer > 0.0f ? formatText("NEXT WAVE IN %.1f", mNextWaveTimer)
                                                            : "WAITING...");
}

// --- supplies -------------------------------------------------------------------------------------------------------

void cGameWorldSurvival::dropWaveLoot(const std::string& loot)
{
    constexpr float REACH = 4.0f; // metres

    // The counter keeps rising when waves repeat, so after wave 30 any loot with hpbox in its
    // template name is gone for the rest of the run, along with its sound and banner.
    if (mWaveCounter > LAST_WAVE_WITH_REPAIRS && loot.find("hpbox") != loot.npos)
        return;
    dropFromSky(loot.c_str(), pickPlaceNear(getPlayerPos(), REACH));
    playSound("sounds/jet.wav");
    flashNews(mHudRoot.get(), "SUPPLY DROP", SUPPLY_NEWS_HEIGHT);
}

void cGameWorldSurvival::handleComboReward()
{
    constexpr int FIRST_REWARDED_TIER = 2; // more than ten kills
    constexpr float TIER_WORTH = 10.0f;

    // Before the first wave the factor below would drop to 0.7, so no combo is taken or rewarded
    // yet.
    if (mWaveCounter == 0)
        return;
    const int tier = mKillCombo->takeLastTier();
    const float waveFactor = 1.0f + WORTH_PER_WAVE * float(mWaveCounter - 1);
    // The reward grows with the square of the tier. Tier 2 in wave 1 gives 1 * 4 * 10 = 40, and
    // tier 3 in wave 11 gives 4 * 9 * 10 = 360.
    if (tier >= FIRST_REWARDED_TIER)
        dropComboLoot(int(waveFactor * float(tier * tier) * TIER_WORTH));
}

void cGameWorldSurvival::dropComboLoot(int amount)
{
    constexpr float REACH = 12.0f; // metres
    constexpr int OWN_DROP = 8;    // what any box spills

    vec3 place = pickPlaceNear(getPlayerPos(), REACH);
    if (const cActorSurvivalSpawnArea* area = getSpawnArea())
    {
        vec3 min, max;
        area->getArea(min, max);
        // Keeps the box inside the bounds of the spawn area: if max.x is 50, a place at 57 moves
        // to 50. The y value doesn't matter, as dropFromSky finds the height itself.
        place = {std::clamp(place.x, min.x, max.x), place.y, std::clamp(place.z, min.z, max.z)};
    }
    if (auto* box = dynamic_cast<cActorDestroyableContainer*>(dropFromSky("comboBox", place)))
    {
        box->setResourceType(eCollactableItem::Money);
        // A reward of 40 is stored as 32, since the box adds 8 of its own. The smallest reward is
        // 40, so the count can't go negative.
        box->setResourceCount(amount - OWN_DROP);
    }
    flashNews(mHudRoot.get(), "COMBO REWARD", NEWS_HEIGHT);
}

cActor* cGameWorldSurvival::dropFromSky(const char* templateName, const vec3& place)
{
    constexpr float HEIGHT = 20.0f; // metres

    // The height is measured from the ground below the chosen spot and not from the car, so a drop
    // starts 20 metres up on slopes too.
    cActor* actor = spawnActorByTemplate(templateName, {place.x, getGroundHeight(place.x, place.z) + HEIGHT, place.z});
    // A sleeping body isn't moved by gravity, so the supply could hang in the air without this.
    if (const auto* mesh = dynamic_cast<cActorMesh*>(actor); mesh && mesh->getBone())
        mesh->getBone()->wake();
    return actor;
}

void cGameWorldSurvival::weaponCrateDestroyed(cActorWeaponCrate* crate)
{
    mountWeapon(*crate);
}

void cGameWorldSurvival::survivalWeaponDestroyed(cActorSurvivalWeapon* weapon)
{
    takeWeapon(*weapon);
}

// --- score ----------------------------------------------------------------------------------------------------------

void cGameWorldSurvival::dropMoney(const vec3& position, int amount, float spread)
{
    if (isPlaying())
        dropPieces(SCORE_PIECES, position, amount, spread);
}

void cGameWorldSurvival::resourcePickup(int item)
{
    // The table that dropMoney spills from also tells what a piece is worth. Items that are not in
    // it change nothing.
    const auto piece = std::ranges::find(SCORE_PIECES, item, &sLootPiece::item);
    if (piece == std::end(SCORE_PIECES))
        return;
    mScore += piece->worth;
    updateCoins();
    playSound(eSoundTypes::SurvivalPickup, getPlayerPos());
}

void cGameWorldSurvival::updateCoins()
{
    // The board is built on the first call, which must come before restart or the results change
    // its visibility and before the timer label is written.
    if (!mScoreBoard)
    {
        const sGuiVec2 corner = {mHudRoot->mSafeMin.x + 10.0f, mHudRoot->mSafeMax.y};
        mScoreBoard = mHudRoot->addChild(new cWidget, HUD_Z);
        addLabel(mScoreBoard, "SCORE", FONT_TEXT, {.at = corner - sGuiVec2{0, 35}, .anchor = ANCHOR_LEFT});
        mCoinLabel = addLabel(mScoreBoard, NO_TEXT, FONT_TEXT, {.at = corner - sGuiVec2{0, 65}, .anchor = ANCHOR_LEFT});
        mWaveTimerLabel = addLabel(mScoreBoard, NO_TEXT, FONT_TEXT, {.at = belowTop(*mHudRoot, 35.0f)});
    }
    mCoinLabel->setText(formatText("%d", mScore));
}

// --- results --------------------------------------------------------------------------------------------------------

void cGameWorldSurvival::createResultsTitle()
{
    addResultTitle(mResultsRoot.get(), "WRECKED");
}

static void celebrateNewBest(cWidget* results)
{
    constexpr float DELAY = 3.5f, LANDING = 3.8f, FOR_GOOD = 1000.0f; // seconds

    cLabel* label = addLabel(results, "NEW BEST", FONT_BIG, {.at = {0, 22}, .z = RESULTS_TEXT_Z, .opacity = 0.0f});
    // The sound comes 0.3 seconds after the spin starts, at 3.8 against 3.5 seconds. The label
    // begins fully transparent.
    label->runAction(after(LANDING, new cGuiPlaySoundAction("sounds/exploder.wav", 0.6f, 1.0f)));
    animateSpriteSpinEffect(label, DELAY, FOR_GOOD, true);
}

bool cGameWorldSurvival::keepRecord()
{
    if (isPlaying() && mScore == 0) // he leaves, and has only looked in
        return false;
    return userData().setSurvivalResults(userData().getSurvivalMap(), mWaveCounter, mScore, /*fromCloud*/ false);
}

void cGameWorldSurvival::createBaseResults()
{
    constexpr char BUTTON[] = "images/button_228.png";

    mLootSystems.clear();
    mScoreBoard->setVisible(false);

    cWidget* results = openResults({555.0f, 493.0f}, 37.0f);
    // The lambda keeps its own turn between calls, hence mutable: the rows get 0 to 3 in the order
    // of the calls, and the best score gets 4 if it is shown.
    auto tell = [results, turn = 0](float y, const char* caption, int value, const sGuiColor3f& color) mutable {
        tellResultRow(results, turn++, y, caption, formatText("%d", value), color);
    };
    tell(RESULTS_ROW_Y[0], "ZOMBIES KILLED:", mKillCounter, COLOR_GREEN);
    tell(RESULTS_ROW_Y[1], "WAVES COMPLETED:", mWaveCounter, COLOR_GOLD);
    tell(RESULTS_ROW_Y[2], "MAX COMBO:", mKillCombo->getMaxCombo(), COLOR_ORANGE);
    tell(-38.0f, "SCORE", mScore, {});

    // keepRecord stores the result as well as judging it, so it runs once, and before the best
    // score is read.
    if (keepRecord())
        celebrateNewBest(results);
    else
        tell(-80.0f, "BEST SCORE", userData().getSurvivalBestScore(userData().getSurvivalMap()), {});

    pressOnBack(addRunButton(results, BUTTON, "BACK TO CAMP", {-130, -160}, ToCampButton));
    addRunButton(results, BUTTON, "RESTART", {130, -160}, RestartButton);
    advertising().showFullScreenAd(true);
}
