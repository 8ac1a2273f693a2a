/*
 * Times how long the player takes to kill a set number of zombies and turns that time into stars.
 * setup() makes the labels once, and beginRace(), shared with restart(), resets the clock, the
 * count and the stars hint. Each death lowers the count, checkGameOver() ends the race at zero,
 * and createBaseResults() records the time before it draws anything. The selected map in the save
 * data is looked up afresh wherever it is needed, and may be missing.
 */
#include "game/worlds/modes/cGameWorldKillemall.h"

#include "game/actors/pickups/cActorWeaponCrate.h"
#include "game/actors/player/cActorVehicle.h"
#include "game/actors/zombies/cActorZombie.h"
#include "game/actors/zombies/cActorZombieSpawnerArea.h"
#include "game/app/hud/banners.h"
#include "game/app/hud/cKillCombo.h"
#include "game/app/hud/cStarsHint.h"
#include "game/app/hud/resultRows.h"
#include "game/app/services/cAdvertising.h"
#include "game/app/widgets/actions.h"
#include "game/app/widgets/formatting.h"
#include "game/data/records/cGameData.h"
#include "game/data/save/cAchievementData.h"
#include "game/data/save/cUserData.h"
#include "game/worlds/gameplay/cGameWorldZoduzoruziCallback.h"

using namespace Zelk;

static constexpr int LAST_FEW = 10;              // zombies, to which the arrow leads
static constexpr float FINAL_SLOW_MOTION = 3.0f; // seconds

static const sKillemallMapData* getSelectedMap()
{
    return gameData().getKillemallMapByID(userData().getKillemallMap());
}

static const sKillemallMapData* getNextMap()
{
    const auto& maps = gameData().getKillemallMaps();
    // Goes by the order of the list, not by ids: each map is offered if the one before it is
    // selected. The last map, or no selection, gives null.
    for (size_t i = 1; i < maps.size(); i++)
        if (maps[i - 1].get() == getSelectedMap())
            return maps[i].get();
    return nullptr;
}

static int countStars(float time)
{
    const sKillemallMapData* map = getSelectedMap();
    int stars = map ? int(map->times.size()) : 0;
    // The limits must fall from the first star to the last, as the loop stops at the first one
    // that was met. With 120, 90 and 60 a time of 75 misses 60 but beats 90, which leaves 2 stars.
    // Hitting a limit exactly misses it.
    while (stars > 0 && time >= map->times[stars - 1])
        stars--;
    return stars;
}

/// Awake or asleep.
template <class Visit>
static void forEachActor(const cGameWorldZoduzoruzi& world, Visit visit)
{
    for (const shared_ptr<cActor>& actor : world.mActors)
        visit(*actor, true);
    // Sleepers are not among mActors, so without this pass distant zombies would be missing from
    // the count and from the search. Entries without an actor are passed over.
    for (const cSleepers::sVirtualActor& sleeper : world.mSleepers.getVirtualActors())
        if (sleeper.actor)
            visit(*sleeper.actor, false);
}

// --- the start ------------------------------------------------------------------------------------------------------

void cGameWorldKillemall::setup()
{
    cGameWorldArena::setup();
    mCoinLabel->setVisible(false);
    mTimeLabel = addClock(mHudRoot.get(), FONT_NUMBERS);
    mZombiesLeftLabel = addZombieCounter(mHudRoot.get(), "ZOMBIES LEFT", ANCHOR_CENTER);
    initZombieIndicator();
    // Must stay last, because it writes to the labels and the indicator made above.
    beginRace();
}

void cGameWorldKillemall::restart()
{
    cGameWorldArena::restart();
    beginRace();
}

int cGameWorldKillemall::getVehicleID() const
{
    return userData().getKillemallVehicle();
}

void cGameWorldKillemall::loadMap()
{
    if (const sKillemallMapData* map = getSelectedMap())
        loadLevel(map->level);
}

void cGameWorldKillemall::beginRace()
{
    mElapsedTime = 0.0f;
    mPlayerVehicle->makeInvulnerable();
    // Counted before the labels are written, and only once the map is loaded, as it goes through
    // the actors.
    calculateZombieNum();
    updateLabels();
    // The results of the race before have hidden it.
    mTimeLabel->setVisible(true);
    mZombieIndicator->setVisible(false);
    createStarsHint();
}

void cGameWorldKillemall::calculateZombieNum()
{
    int zombies = 0;
    forEachActor(*this, [&](const cActor& actor, bool) {
        if (dynamic_cast<const cActorZombie*>(&actor))
            zombies++;
        else if (const auto* spawner = dynamic_cast<const cActorZombieSpawnerArea*>(&actor))
            zombies += spawner->getChildLimit();
    });
    // A spawner counts with its full limit: 41 zombies and a spawner for 10 make 51, halved to 25.
    mZombiesLeft = zombies / 2; // nobody has to search every corner
}

void cGameWorldKillemall::dayAnnouncement()
{
    constexpr float DELAY = 1.5f; // seconds
    announce(mHudRoot.get(), formatText("KILL#FF6C47 %d #FFFFFFZOMBIES", mZombiesLeft), DELAY);
}

// --- the race -------------------------------------------------------------------------------------------------------

void cGameWorldKillemall::updateIngame(float dt)
{
    cGameWorldArena::updateIngame(dt);
    mElapsedTime += dt;
    updateLabels();
    updateGauge(dt);
    updateZombieIndicator();
    mStarsHint->updateStarsHint(mElapsedTime);
}

void cGameWorldKillemall::checkGameOver()
{
    if (!isPlaying() || mZombiesLeft > 0)
        return;
    bulletTimeStart(FINAL_SLOW_MOTION);
    endRun(ePhase::Success, "");
}

void cGameWorldKillemall::zombieDied(cActorZombie* zombie, bool squishedByVehicle, bool squished)
{
    cGameWorldArena::zombieDied(zombie, squishedByVehicle, squished);
    // More zombies exist than are asked for, so some may still die after the last one needed; the
    // count then stays at 0.
    mZombiesLeft = std::max(mZombiesLeft - 1, 0);
    updateLabels();
}

void cGameWorldKillemall::weaponCrateDestroyed(cActorWeaponCrate* crate)
{
    takeWeapon(*crate);
}

void cGameWorldKillemall::updateLabels()
{
    mTimeLabel->setTextIfChanged(clockText(mElapsedTime));
    mZombiesLeftLabel->setTextIfChanged(formatText("%d", mZombiesLeft));
}

void cGameWorldKillemall::initZombieIndicator()
{
    mZombieIndicator = addPointer(ANCHOR_CENTER, {});
    mZombieIndicator->setOpacity(1.0f);
}

void cGameWorldKillemall::updateZombieIndicator()
{
    const cActor* prey = isPlaying() && mZombiesLeft <= LAST_FEW ? findNearestUnseenPrey() : nullptr;
    // pointTheWay() has a say as well: the arrow shows only if there is prey and that call returns
    // true.
    mZombieIndicator->setVisible(prey && pointTheWay(*mZombieIndicator, prey->getPosition()));
}

const cActor* cGameWorldKillemall::findNearestUnseenPrey() const
{
    constexpr float ZOMBIE_RADIUS = 2.0f, MARGIN = 1.0f; // metres

    const vec3 car = getPlayerPos();
    const cActor* nearest = nullptr;
    bool inView = false;
    forEachActor(*this, [&](const cActor& actor, bool awake) {
        const bool zombie = dynamic_cast<const cActorZombie*>(&actor);
        const auto* spawner = dynamic_cast<const cActorZombieSpawnerArea*>(&actor);
        // A spawner is worth pointing to only while it can still bring forth zombies.
        if (!zombie && !(spawner && spawner->isSpawningEnabled()))
            return;
        // One waking zombie in view is enough to switch the arrow off, even if another is nearer
        // to the car. Spawners and sleepers never do so, as they give the player nothing to see.
        inView |= zombie && awake && mView.isInCameraFrustum(actor.getPosition(), ZOMBIE_RADIUS, MARGIN);
        if (!nearest || lengthSquared(actor.getPosition() - car) < lengthSquared(nearest->getPosition() - car))
            nearest = &actor;
    });
    return inView ? nullptr : nearest;
}

void cGameWorldKillemall::createStarsHint()
{
    // A restart would otherwise leave the old hint on the screen beneath the new one.
    if (mStarsHint)
        mStarsHint->removeFromParent();
    const sKillemallMapData* map = getSelectedMap();
    mStarsHint = addWidget(mHudRoot.get(), new cStarsHint(map ? map->times : cStarsHint::tTimes{}),
                           {.at = mHudRoot->mSafeMax - sGuiVec2{0.0f, 66.0f}, .z = HUD_Z});
}

// --- results --------------------------------------------------------------------------------------------------------

bool cGameWorldKillemall::recordRace(int stars)
{
    // Also decides whether the NEXT button works, so this must run before the buttons are made.
    // Without a star, or on the last map, there is nowhere to go.
    mNextKillMap = stars > 0 && getNextMap() ? getNextMap()->id : NO_MAP;
    if (mNextKillMap != NO_MAP)
        userData().unlockKillemallMap(mNextKillMap);
    if (stars == cStarsHint::STARS)
        achievements().achievementEventNonIncrement(eAchievementTypes::KillemallThreeStars, 1);

    // Last, because it writes the save game.
    return userData().setKillemallResults(userData().getKillemallMap(), stars, mElapsedTime, /*fromCloud*/ false);
}

void cGameWorldKillemall::createResultsTitle()
{
    addResultTitle(mResultsRoot.get(), "WELL DONE")->setFont(FONT_TEXT);
}

void cGameWorldKillemall::createBaseResults()
{
    constexpr sGuiVec2 STAR_PLACES[] = {{-104, 142}, {0, 150}, {104, 142}};
    constexpr sGuiColor3f COMBO_COLOR = {1.0f, 0.533f, 0.0f}, KILLS_COLOR = {1.0f, 0.776f, 0.0f};
    constexpr sGuiColor3f GREYED = {0.8f, 0.8f, 0.8f};
    constexpr char BUTTON[] = "images/button_176.png";

    const int stars = countStars(mElapsedTime);
    // Read before recordRace(), which may replace it with the time just driven; addTimes() needs
    // the old one to show the difference.
    const float previousBest = userData().getKillemallBestTime(userData().getKillemallMap());
    const bool newBest = recordRace(stars);

    mTimeLabel->setVisible(false); // it would peep out behind the panel
    cWidget* results = openResults({553.0f, 579.0f}, 0.0f);
    for (int i = 0; i < stars; i++)
        addSprite(results, "images/results_star.png", {.at = STAR_PLACES[i], .z = RESULTS_TEXT_Z});
    addTimes(previousBest, newBest);
    addResultRow(results, -103.0f, FONT_BILLBOARD, "MAX COMBO:", formatText("%d", mKillCombo->getMaxCombo()),
                 COMBO_COLOR);
    addResultRow(results, -156.0f, FONT_BILLBOARD, "ZOMBIES KILLED:", formatText("%d", mKillCounter), KILLS_COLOR);

    pressOnBack(addRunButton(results, BUTTON, "MENU", {-177, -225}, MenuButton));
    addRunButton(results, BUTTON, "RESTART", {0, -225}, RestartButton);
    cButton* next = addButton(results, BUTTON, "NEXT", {.at = {177, -225}, .tag = NextButton},
                              {this, &cGameWorldKillemall::onRampageButtonPressed});
    if (mNextKillMap == NO_MAP)
    {
        next->setColor(GREYED);
        next->setActive(false);
    }
    advertising().showFullScreenAd(true);
}

void cGameWorldKillemall::addTimes(float previousBest, bool newBest)
{
    constexpr sGuiColor3f TIME_COLOR = {1.0f, 0.867f, 0.0f}, BEST_COLOR = {0.98f, 0.616f, 0.106f};
    constexpr sGuiColor3f SLOWER = {0.863f, 0.0f, 0.1f}, FASTER = {0.478f, 0.749f, 0.0f};
    constexpr sGuiColor3f NEW_BEST_COLOR = {1.0f, 0.267f, 0.302f};

    cWidget* results = mResultsRoot.get();
    addTile(results, "images/mission_box.png", MISSION_BOX_SIZE, 1, {.at = {0, 50}, .z = RESULTS_GROUND_Z});
    addResultTexts(results, 52.0f, FONT_BILLBOARD, "TIME:", clockText(mElapsedTime), TIME_COLOR);

    // Read after the race was recorded, so a new best already appears here. A negative value means
    // that no time is stored, and is shown as zero.
    const float best = std::max(userData().getKillemallBestTime(userData().getKillemallMap()), 0.0f);
    addResultRow(results, -9.0f, FONT_BILLBOARD, "BEST:", clockText(best), BEST_COLOR).caption->setColor(BEST_COLOR);

    // Compares with the best time before this race: 75 after 80 gives a difference of 5 with a
    // minus, 85 gives the same with a plus.
    const bool slower = mElapsedTime > previousBest;
    const std::string difference = FormatTime(std::abs(mElapsedTime - previousBest));
    const sResultRow news =
        addResultTexts(results, -55.0f, FONT_BILLBOARD, "NEW BEST",
                       formatText(slower ? "+%s" : "-%s", difference.c_str()), slower ? SLOWER : FASTER);
    // Without an earlier time the difference means nothing and is hidden, though the caption
    // beside it can still announce a new best.
    news.value->setVisible(previousBest >= 0.0f);
    news.caption->setVisible(newBest);
    news.caption->setColor(NEW_BEST_COLOR);
    news.caption->runAction(blink(0.1f, 0.3f));
}

void cGameWorldKillemall::onRampageButtonPressed(cButton* button)
{
    if (button->getTag() == NextButton)
    {
        // The choice has to be stored before nextLevel() is called, since loadMap() takes the
        // level from it.
        userData().setKillemallMap(mNextKillMap);
        mCallback->nextLevel();
    }
    onButtonPressed(button);
}
