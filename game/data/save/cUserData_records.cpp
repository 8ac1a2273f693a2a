// The best results of the arcade modes, the statistics, and what the leaderboards hear of them.

#include "game/data/save/cUserData.h"

#include "game/app/cApplication.h"
#include "game/app/services/cSocialGaming.h"
#include "game/data/save/findByID.h"
#include "game/data/save/settings.h"

#include <cmath>

using namespace Zelk;

// The leaderboards at the games service, by map ID. Further maps have none.
static constexpr const char* KILLEMALL_BOARDS[] = {"wh_board_killall_0", "wh_board_killall_1", "wh_board_killall_2"};
static constexpr const char* SURVIVAL_BOARDS[] = {"wh_board_survive_0", "wh_board_survive_1", "wh_board_survive_2",
                                                  "wh_board_survive_3", "wh_board_survive_4"};
static constexpr char STORY_BOARD[] = "wh_board_story_day";

static constexpr char LEADERBOARD_VERSION_KEY[] = "LdBVersion";
static constexpr int LEADERBOARD_VERSION = 2; // raise it to make every installation submit again

static constexpr const char* STATISTIC_NAMES[eStatistic::Count] = {
    "ZOMBIES KILLED",      "BULLETS FIRED",  "COINS COLLECTED", "WRECKED",
    "AMMOBOXES COLLECTED", "CRATES SMASHED", "FINISHED ON DAY",
};

static void submit(const char* board, int score, eSGLeaderboardScoreFormat::Enum format)
{
    if (cSocialGaming* service = cSingleton<cSocialGaming>::mSingleton)
        service->setHighScore(board, score, format);
}

static void submitKillemallTime(int mapID, float seconds)
{
    if (mapID >= 0 && mapID < std::ssize(KILLEMALL_BOARDS) && seconds >= 0.0f)
        submit(KILLEMALL_BOARDS[mapID], int(std::lround(seconds * 1000.0f)), eSGLeaderboardScoreFormat::Milliseconds);
}

static void submitSurvivalScore(int mapID, int score)
{
    if (mapID >= 0 && mapID < std::ssize(SURVIVAL_BOARDS))
        submit(SURVIVAL_BOARDS[mapID], score, eSGLeaderboardScoreFormat::Number);
}

/// Fewer days are better, so "not yet" must never get there.
static void submitFinishDay(int day)
{
    if (day > 0)
        submit(STORY_BOARD, day, eSGLeaderboardScoreFormat::Number);
}

static bool isStatistic(int statistic)
{
    return statistic >= 0 && statistic < eStatistic::Count;
}

void cUserData::saveNow()
{
    if (cApplication* application = cSingleton<cApplication>::mSingleton)
        application->saveConfig();
}

// --- kill-all -------------------------------------------------------------------------------------------------------

void cUserData::setKillemallVehicle(int id)
{
    if (isKillemallVehicleUnlocked(id))
        mKillemall.vehicle = id;
}

void cUserData::setKillemallWeaponUnlocked(int id, bool unlocked)
{
    if (unlocked)
        mKillemall.weapons.add(id);
    else
        mKillemall.weapons.remove(id);
}

void cUserData::unlockKillemallMap(int mapID)
{
    findOrAddByID(mKillemall.records, mapID);
}

bool cUserData::isKillemallMapUnlocked(int mapID) const
{
    return findByID(mKillemall.records, mapID);
}

void cUserData::setKillemallMap(int mapID)
{
    if (isKillemallMapUnlocked(mapID))
        mKillemall.map = mapID;
}

int cUserData::getKillemallStars(int mapID) const
{
    const sUserMapKillemallInfo* record = findByID(mKillemall.records, mapID);
    return record ? record->stars : -1;
}

float cUserData::getKillemallBestTime(int mapID) const
{
    const sUserMapKillemallInfo* record = findByID(mKillemall.records, mapID);
    return record ? record->bestTime : sUserMapKillemallInfo::NO_TIME;
}

bool cUserData::setKillemallResults(int mapID, int stars, float time, bool fromCloud)
{
    sUserMapKillemallInfo* record = findByID(mKillemall.records, mapID);
    if (!record || stars <= 0)
        return false;

    const bool moreStars = stars > record->stars;
    const bool faster = time < record->bestTime || record->bestTime < 0.0f;
    if (!moreStars && !faster)
        return false;
    if (moreStars)
        record->stars = stars;
    if (faster)
        record->bestTime = time;

    submitKillemallTime(mapID, time);
    if (!fromCloud)
        saveNow();
    return true;
}

// --- survival -------------------------------------------------------------------------------------------------------

void cUserData::setSurvivalVehicle(int id)
{
    if (isSurvivalVehicleUnlocked(id))
        mSurvival.vehicle = id;
}

int cUserData::getSurvivalBestWave(int mapID) const
{
    const sUserMapSurvivalInfo* record = findByID(mSurvival.records, mapID);
    return record ? record->bestWave : -1;
}

int cUserData::getSurvivalBestScore(int mapID) const
{
    const sUserMapSurvivalInfo* record = findByID(mSurvival.records, mapID);
    return record ? record->bestScore : -1;
}

bool cUserData::setSurvivalResults(int mapID, int wave, int score, bool fromCloud)
{
    sUserMapSurvivalInfo& record = findOrAddByID(mSurvival.records, mapID);
    const bool betterScore = score > record.bestScore;
    record.bestScore = std::max(record.bestScore, score);
    record.bestWave = std::max(record.bestWave, wave);

    if (betterScore)
        submitSurvivalScore(mapID, score);
    if (!fromCloud)
        saveNow();
    return betterScore;
}

// --- free roam ------------------------------------------------------------------------------------------------------

int cUserData::getFreeroamKillCount(int map) const
{
    const sUserMapFreeroamInfo* record = findByID(mFreeroamRecords, map);
    return record ? record->bestKills : 0;
}

bool cUserData::setFreeroamResults(int map, int kills)
{
    sUserMapFreeroamInfo* record = findByID(mFreeroamRecords, map);
    if (!record)
    {
        mFreeroamRecords.push_back({map, kills});
        return false;
    }
    if (kills <= record->bestKills)
        return false;
    record->bestKills = kills;
    return true;
}

// --- statistics -----------------------------------------------------------------------------------------------------

void cUserData::countStatistic(eStatistic::Enum statistic, int amount)
{
    mGlobalStatistics[statistic] += amount;
    if (!isStoryComplete())
        mStory.statistics[statistic] += amount;
}

void cUserData::recordStoryFinished()
{
    mStory.statistics[eStatistic::FinishedOnDay] = mStory.currentDay;
    keepEarliestFinish(mStory.currentDay);
    submitFinishDay(mStory.currentDay);
}

void cUserData::keepEarliestFinish(int day)
{
    int& earliest = mGlobalStatistics[eStatistic::FinishedOnDay];
    if (day > 0 && (earliest <= 0 || day < earliest))
        earliest = day;
}

int cUserData::getStatistic(eStatistic::Enum statistic, bool global) const
{
    return (global ? mGlobalStatistics : mStory.statistics)[statistic];
}

const char* cUserData::getStatisticName(int statistic)
{
    return isStatistic(statistic) ? STATISTIC_NAMES[statistic] : "";
}

std::string cUserData::getStatisticValue(int statistic, bool global) const
{
    if (!isStatistic(statistic))
        return "";
    const int value = getStatistic(eStatistic::Enum(statistic), global);
    return statistic == eStatistic::FinishedOnDay && value == 0 ? "-" : std::to_string(value);
}

void cUserData::forceUploadLdbs()
{
    if (config().getInt(LEADERBOARD_VERSION_KEY, 0) == LEADERBOARD_VERSION)
        return;
    config().setInt(LEADERBOARD_VERSION_KEY, LEADERBOARD_VERSION);

    for (const sUserMapKillemallInfo& record : mKillemall.records)
        submitKillemallTime(record.id, record.bestTime);
    submitFinishDay(mGlobalStatistics[eStatistic::FinishedOnDay]);
    saveNow();
}
