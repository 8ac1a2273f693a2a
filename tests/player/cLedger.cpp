#include "tests/player/cLedger.h"

#include "game/app/states/cGSGame.h"
#include "game/app/windows/cGarageWindow.h"
#include "game/app/windows/cLoadingWindow.h"
#include "game/data/records/cGameData.h"
#include "game/data/save/cUserData.h"
#include "game/worlds/gameplay/cGameWorldZoduzoruzi.h"
#include "tests/player/cDiary.h"
#include "tests/support/cRunningGame.h"

static std::string describeMoment()
{
    const auto* game = dynamic_cast<cGSGame*>(cRunningGame::engine().mStateManager.getCurrentStateClass());
    if (const cGameWorldZoduzoruzi* world = game ? game->getWorld() : nullptr)
        return world->isPlaying() || world->getPhase() == ePhase::WaitingForStart ? "run" : "results";
    if (cRunningGame::findWidget<cLoadingWindow>())
        return "loading";
    if (cRunningGame::getState() == "base")
        return cRunningGame::findWidget<cGarageWindow>() ? "garage" : "camp";
    return cRunningGame::getState();
}

cLedger::cLedger()
{
    application().mBeforeSaveEvent.addHandler({this, &cLedger::onSave}, this);
}

bool cLedger::update()
{
    return write(describeMoment());
}

void cLedger::onSave()
{
    write("saving");
}

bool cLedger::write(const std::string& moment)
{
    const int chapter = userData().getLastUnlockedMap();
    size_t done = 0;
    int rewards = 0;
    for (int map = 0; map <= chapter && map < gameData().getNumMaps(); map++)
    {
        done += cDiary::getDoneMissions(map).size();
        for (const sMission& mission : gameData().getMap(map)->mMissions)
            if (mission.reward.type == eRewardType::Coins &&
                (map < chapter || userData().hasFinishedMission(mission.id)))
                rewards += mission.reward.value;
    }

    std::ostringstream line;
    line << "ledger " << moment << ' ' << userData().getCurrentDay() << ' ' << chapter + 1 << ' ' << done << ' '
         << userData().getCurrency() << ' ' << rewards;
    if (line.str() == mLastLine)
        return false;
    mLastLine = line.str();
    std::puts(mLastLine.c_str());
    std::fflush(stdout);
    return true;
}
