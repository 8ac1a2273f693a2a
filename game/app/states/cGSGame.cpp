/*
 * Runs one game world at a time and decides where the player goes afterwards. onEnter picks a
 * world from the parameter, the settings and the save, update passes the time on to it, and
 * exitToBase reads its concrete type to find the way back. nextLevel stays in this state and
 * replaces the world behind a loading window. mWorld is null from the unloading until the next
 * onEnter, so the calls in between test it.
 */
#include "game/app/states/cGSGame.h"

#include "game/app/cApplication.h"
#include "game/app/states/cGSCartoon.h"
#include "game/data/save/cUserData.h"
#include "game/data/save/settings.h"
#include "game/worlds/modes/cGameWorldBaseDefense.h"
#include "game/worlds/modes/cGameWorldConvoy.h"
#include "game/worlds/modes/cGameWorldFreeRoam.h"
#include "game/worlds/modes/cGameWorldKillemall.h"
#include "game/worlds/modes/cGameWorldStoryMode.h"
#include "game/worlds/modes/cGameWorldSurvival.h"

using namespace Zelk;

static int countActiveMissions()
{
    int count = 0;
    for (int slot = 0; slot < cUserData::MISSION_SLOTS; slot++)
        count += userData().getActiveMissionID(slot) != sMission::NONE;
    return count;
}

cGSGame::cGSGame() = default;
cGSGame::~cGSGame() = default;

void cGSGame::onEnter(const char* previousState, const char* parameter)
{
    if (cGameWorldConvoy::isDueToday() && countActiveMissions() != 1)
        cLogger::logInternal(eLogSeverity::AssetError, "Convoy mission must be single active mission");
    mWorld = createWorld(parameter);
    mWorld->setup();
}

// The order of the tests is the priority: a mode named by the parameter beats a convoy that is
// due, and that beats a base defence. The story and free roam are what remains.
cGameWorldZoduzoruzi* cGSGame::createWorld(std::string_view parameter)
{
    // Comes first, so that a run from the editor leaves SETTING_HAS_PLAYED as it was.
    if (config().getInt(SETTING_PLAY_FROM_EDITOR, 0) != 0)
        return new cGameWorldZoduzoruzi(this);
    config().setInt(SETTING_HAS_PLAYED, 1);

    if (parameter.find("survival") != parameter.npos)
        return new cGameWorldSurvival(this);
    if (parameter.find("killemall") != parameter.npos)
        return new cGameWorldKillemall(this);
    if (cGameWorldConvoy::isDueToday())
        return new cGameWorldConvoy(this);
    if (cGameWorldBaseDefense::isDueToday())
        return new cGameWorldBaseDefense(this);
    if (!userData().isStoryComplete())
        return new cGameWorldStoryMode(this);
    return new cGameWorldFreeRoam(this);
}

void cGSGame::onLoadingFinished()
{
    if (mWorld)
        mWorld->onLoadingFinished();
}

void cGSGame::update(float dt)
{
    if (mWorld)
        mWorld->update(dt);
}

void cGSGame::exitToBase()
{
    application().saveConfig(); // the day is over: no crash in the camp may cost its coins
    // The world's type tells how the run began, so it is read here, before onLoadingDeinit frees
    // the world.
    if (dynamic_cast<cGameWorldSurvival*>(mWorld.get()))
        changeBehindLoadingWindow("survivalbase", "", eLoadingWindowMode::Survival);
    else if (dynamic_cast<cGameWorldKillemall*>(mWorld.get()))
        changeBehindLoadingWindow("killemallbase", "", eLoadingWindowMode::Default);
    else
        changeBehindLoadingWindow(cGSCartoon::getStateTowardsCamp(), "", eLoadingWindowMode::Career);
}

void cGSGame::nextLevel()
{
    auto* window = new cLoadingWindow;
    window->mDeinitEvent.addHandler({this, &cGSGame::onLoadingDeinit}, this);
    window->mDeinitEvent.addHandler({this, &cGSGame::onLoadingInitRampage}, this);
    window->mFinishedEvent.addHandler({this, &cGSGame::onLoadingFinished}, this);
    window->show(eLoadingWindowMode::Default);
}

void cGSGame::onLoadingInitRampage()
{
    // onEnter does not use the first argument; the second makes createWorld choose the time trial.
    onEnter("menu", "killemall");
}

void cGSGame::onLoadingDeinit()
{
    mWorld.reset();
}

void cGSGame::onExit(const char* nextState)
{
    mWorld.reset();
}
