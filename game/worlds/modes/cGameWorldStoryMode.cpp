/*
 * Runs a day of the story on top of the base world, adding fuel that burns away and two messages
 * that appear once. After setup has read the map's burn rate, updateIngame burns fuel, counts play
 * time and decides when a message is due. That the hint was shown is kept in the config, that the
 * finished list was announced only in this object.
 */
#include "game/worlds/modes/cGameWorldStoryMode.h"

#include "engine/physics/BulletRigidBody.h"
#include "game/actors/player/cActorVehicle.h"
#include "game/app/widgets/actions.h"
#include "game/app/widgets/layout.h"
#include "game/data/records/cGameData.h"
#include "game/data/save/cUserData.h"
#include "game/data/save/settings.h"
#include "game/level/logic/cActorNpcMessage.h"

using namespace Zelk;

static constexpr float IDLE_CONSUMPTION = 0.2f; // of the full rate

static constexpr char HINT_SETTING[] = "stopTutorial";
static constexpr int HINT_DAY = 2;
static constexpr float HINT_TIME = 5.0f, HINT_READING_TIME = 2.5f; // seconds

void cGameWorldStoryMode::setup()
{
    cGameWorldZoduzoruzi::setup();
    createGauge(eGauge::FuelAndAmmo);
    if (const cMapData* map = userData().getCurrentMapData())
        mFuelConsumptionRate = map->mFuelLossMul;
    mStopTutorialShown = config().getInt(HINT_SETTING, 0) == 1;
}

void cGameWorldStoryMode::update(float dt)
{
    cGameWorldZoduzoruzi::update(dt);
    updateGauge(dt);
}

void cGameWorldStoryMode::updateIngame(float dt)
{
    cGameWorldZoduzoruzi::updateIngame(dt);
    updateFuel(dt);

    mPlayTime += dt;
    if (isPlaying() && !mStopTutorialShown && mCurrentDay >= HINT_DAY && mPlayTime > HINT_TIME)
    {
        // Flag and setting go first, so that no later frame opens the popup again and a later game
        // finds the hint already shown.
        mStopTutorialShown = true;
        config().setInt(HINT_SETTING, 1);
        createStopTutorial();
    }
    if (isPlaying() && !mListDoneSaid && !isMessageShown() && isListDone())
        sayListDone();
}

void cGameWorldStoryMode::updateFuel(float dt)
{
    const int gear = mPlayerVehicle->getCurrentGear();
    // The full rate needs the pedal that matches the gear: throttle in a forward gear, brake in
    // reverse. Anything else burns a fifth, so at a rate of 1 ten idle seconds cost 2 units
    // instead of 10.
    const bool pulling = (gear > 0 && mTouches.throttle != NO_TOUCH) || (gear < 0 && mTouches.brake != NO_TOUCH);
    mPlayerVehicle->burnFuel((pulling ? 1.0f : IDLE_CONSUMPTION) * mFuelConsumptionRate * dt);
}

void cGameWorldStoryMode::createStopTutorial()
{
    constexpr sGuiVec2 SIZE = {652.0f, 475.0f}, OFF_SCREEN = {0.0f, 5000.0f};
    constexpr float LOW_SCREEN_DIVISOR = 785.0f;

    halt();
    mPlayerVehicle->getBone()->setLinearVelocity({0.0f, 0.0f, 0.0f});

    cWidget* hint = openPopup();
    // A safe area no higher than the panel shrinks the whole popup: a height of 471 gives a scale
    // of 0.6.
    if (const float height = getSafeSize().y; height <= SIZE.y)
        hint->setScale(height / LOW_SCREEN_DIVISOR);
    addPanel(hint, SIZE, {.at = {0, 5}});
    addSprite(hint, "images/tutorial_stop.png", {.at = {0, 35}});
    addPopupHeader("NAVIGATION HINT", 188.0f);
    addLabel(hint, "SLOW DOWN TO SEE MISSION DIRECTIONS", FONT_SMALL, {.at = {0, -101}, .color = {0.0f, 1.0f, 0.0f}});
    // The button waits far off the screen and comes into place after 2.5 seconds, so it can't be
    // pressed before there was time to read.
    addRunButton(hint, "images/Button_162.png", "GOT IT", OFF_SCREEN, ResumeButton)
        ->runAction(after(HINT_READING_TIME, new cGuiSet(cWidget::getPropertyPosition(), {0.0f, -172.0f})));
}

/// False when the whole chapter is done, since that ends the run.
bool cGameWorldStoryMode::isListDone()
{
    // An empty slot counts as done, and a single mission with something left to count is enough to
    // say no.
    for (int slot = 0; slot < cUserData::MISSION_SLOTS; slot++)
        if (const sMission* mission = getActiveMission(slot); mission && userData().getMissionCounter(mission->id) > 0)
            return false;
    return !userData().hasFinishedAllMission();
}

void cGameWorldStoryMode::sayListDone()
{
    mListDoneSaid = true;
    auto* message = new cActorNpcMessage;
    message->setNpcName("vince");
    message->setMessage("THAT'S THE LIST DONE. WHATEVER YOU HIT NOW EARNS COINS.");
    addActor(message);
    message->show();
}
