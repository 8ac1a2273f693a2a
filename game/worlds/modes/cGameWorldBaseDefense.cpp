/*
 * Turns guard duty into a defence against the clock on two maps. updateIngame() runs the countdown
 * down to zero, and checkGameOver() then calls survive() if the run is still being played. The
 * overrides that extend a step of guard duty let the base class go first and build on what it has
 * set up. The gate's health is given as a share of what it had when it was found.
 */
#include "game/worlds/modes/cGameWorldBaseDefense.h"

#include "game/actors/player/cActorVehicle.h"
#include "game/app/hud/banners.h"
#include "game/app/widgets/actions.h"
#include "game/data/save/cUserData.h"
#include "game/level/objects/cActorBaseGate.h"
#include "game/worlds/gameplay/cGameWorldZoduzoruziCallback.h"

using namespace Zelk;

static constexpr int SIEGE_MAP = 4, FINALE_MAP = 7;
static constexpr float SIEGE_TIME = 120.0f, FINALE_TIME = 240.0f; // seconds
static constexpr float FINALE_GRACE = 5.0f;                       // the last seconds, in which the car can't be wrecked
static constexpr float SIGHT_FACTOR = 0.2f;                       // zombies keep to their way to the gate
static constexpr float CAR_BAR_OPACITY = 0.4f;

bool cGameWorldBaseDefense::isPlayedOn(int map)
{
    return map == SIEGE_MAP || map == FINALE_MAP;
}

bool cGameWorldBaseDefense::isDueToday()
{
    return isPlayedOn(userData().getCurrentMap());
}

// mCountdownStart reads mFinale, and mCountdown reads mCountdownStart, so the class must declare
// them in this order.
cGameWorldBaseDefense::cGameWorldBaseDefense(cGameWorldZoduzoruziCallback* callback)
    : cGameWorldGuardDuty(callback), mFinale(userData().getCurrentMap() == FINALE_MAP),
      mCountdownStart(mFinale ? FINALE_TIME : SIEGE_TIME), mCountdown(mCountdownStart)
{
    mBasicZombieSightFactor = SIGHT_FACTOR;
}

void cGameWorldBaseDefense::setup()
{
    cGameWorldGuardDuty::setup();
    findGateAndTurrets();
    createGauge(eGauge::AmmoOnly);
    mPlayerVehicle->setHpSliderRestingOpacity(CAR_BAR_OPACITY);
}

void cGameWorldBaseDefense::restart()
{
    cGameWorldGuardDuty::restart();
    mCountdown = mCountdownStart;
    // After the base class has restarted, so that mGate and its full health belong to the actors
    // that now stand in the world.
    findGateAndTurrets();
}

void cGameWorldBaseDefense::setupUI()
{
    cGameWorldGuardDuty::setupUI();
    mTimeLabel = addClock(mHudRoot.get(), FONT_NUMBERS);
    // Writes to mTimeLabel, so the clock has to exist by now.
    updateLabels();
    createGateHpSlider();
}

void cGameWorldBaseDefense::createGateHpSlider()
{
    createHealthPanel("GATE HP");
}

void cGameWorldBaseDefense::dayAnnouncement()
{
    cGameWorldGuardDuty::dayAnnouncement();
    announceOrder(mHudRoot.get(), "DEFEND THE GATE");
}

void cGameWorldBaseDefense::findGateAndTurrets()
{
    for (const shared_ptr<cActor>& actor : mActors)
        if (auto* gate = dynamic_cast<cActorBaseGate*>(actor.get()))
        {
            mGate = gate;
            // The health of this moment counts as full, so the search must run before the gate
            // takes damage. Of several gates the last is kept.
            mGateHpMax = gate->getHealth();
        }
}

float cGameWorldBaseDefense::getGuardedHealth() const
{
    // A gate found with 200 and now at 150 gives 0.75. One that is missing or destroyed gives 0.
    return mGate && mGate->isAlive() ? float(mGate->getHealth()) / float(mGateHpMax) : 0.0f;
}

void cGameWorldBaseDefense::updateIngame(float dt)
{
    cGameWorldGuardDuty::updateIngame(dt);
    mCountdown = std::max(mCountdown - dt, 0.0f);
    // Repeated in each frame of the finale once less than 5 seconds are left.
    if (mFinale && mCountdown < FINALE_GRACE)
        mPlayerVehicle->makeInvulnerable();
    updateLabels();
    updateGauge(dt);
}

void cGameWorldBaseDefense::checkGameOver()
{
    // The base class decides first. If it has ended the run in this frame, isPlaying() keeps
    // survive() from turning that into a win.
    cGameWorldGuardDuty::checkGameOver();
    if (!mPlayerVehicle->isAlive())
        fadeOutClock();
    if (isPlaying() && mCountdown <= 0.0f)
        survive();
}

void cGameWorldBaseDefense::survive()
{
    constexpr float BLACKOUT_DELAY = 2.0f, BLACKOUT_TIME = 1.0f; // seconds: until the results would come

    // Before the labels are refreshed, so that they show the new count, and before endsStory()
    // asks about the missions.
    if (const sMission* mission = getActiveMission(0))
        userData().decMissionCounter(mission->id);
    refreshMissionLabels();
    win();
    fadeOutClock();
    // Starts out transparent and is fully black 3 seconds after the win: 2 of waiting and 1 of
    // fading.
    if (endsStory())
        addDimmer(mHudRoot.get(), 0.0f)->runAction(after(BLACKOUT_DELAY, fadeTo(BLACKOUT_TIME, 1.0f)));
}

bool cGameWorldBaseDefense::endsStory() const
{
    // Once the story is complete, playing the finale again ends like any other run.
    return mFinale && !userData().isStoryComplete() && userData().hasFinishedAllMission();
}

void cGameWorldBaseDefense::updateLabels()
{
    mTimeLabel->setTextIfChanged(clockText(mCountdown));
}

void cGameWorldBaseDefense::fadeOutClock()
{
    constexpr float DELAY = 1.0f, FADE_TIME = 1.0f; // seconds
    mTimeLabel->runAction(after(DELAY, fadeTo(FADE_TIME, 0.0f)));
}

void cGameWorldBaseDefense::createBaseResults()
{
    // endsStory() knows only the missions and not how this run went, so a loss is ruled out
    // separately. The story's end skips the results and goes straight to the base.
    if (endsStory() && !isLost())
        mCallback->exitToBase();
    else
        cGameWorldGuardDuty::createBaseResults();
}
