// The copy in the cloud. It is read once in a run, and never written before that: records and unlocks of both sides are
// added up, and of the two stories one is kept whole.

#include "game/data/save/cUserData.h"

#include "engine/frame/cGameEngine.h"
#include "game/app/services/cCloudSave.h"
#include "game/data/save/saveBlob.h"
#include "game/data/save/signedInPlayer.h"

#include <bit>

using namespace Zelk;
using namespace saveBlob;

static bool isRunUnderWay()
{
    const cGameEngine* engine = cSingleton<cGameEngine>::mSingleton;
    const char* state = engine ? engine->mStateManager.getState() : nullptr;
    return state && std::string_view(state) == "game";
}

/// The higher one wins: the story that was begun later, and of two copies of one story that which has come further.
/// The current map says nothing about that, since after the story it is the choice of free roam.
static auto rank(const cUserData::sStoryData& story)
{
    return std::tuple(story.startTime, story.lastUnlockedMap, std::popcount(story.finishedMissions.bits),
                      story.currentDay);
}

void cUserData::loadFromCloud()
{
    if (!mCloudSaveEnabled)
        return;
    mCloudState = eCloudState::Loading;
    mCloudPlayerID = getSignedInPlayer();
    mCloudCopy.clear();
    cSingleton<cCloudSave>::mSingleton->loadData(NAME, {this, &cUserData::onCloudLoadFinished}, nullptr);
}

void cUserData::onCloudLoadFinished(bool success, cCloudSaveData* data, cSmartPtrBase* context)
{
    if (mCloudState != eCloudState::Loading)
        return;
    if (!success || getSignedInPlayer() != mCloudPlayerID) // then nobody knows whose copy this is
    {
        mCloudState = eCloudState::Failed;
        return;
    }
    if (!data) // there is a copy, but it is damaged: neither merge it nor write over it
        return;
    if (data->mData.empty()) // the next save is this player's first copy
    {
        mCloudState = eCloudState::Merged;
        return;
    }
    mCloudCopy.assign(data->mData.begin(), data->mData.end());
    mergeCloudCopyOutsideRun(0.0f);
}

void cUserData::sendToCloud(const void* blob, uint32_t size)
{
    if (mCloudSaveEnabled && mCloudState == eCloudState::Merged && getSignedInPlayer() == mCloudPlayerID)
        cSingleton<cCloudSave>::mSingleton->saveData(NAME, blob, size, {this, &cUserData::onCloudSaveFinished},
                                                     nullptr);
}

/// A running world counts down the mission slots; another story must not be put under it.
void cUserData::mergeCloudCopyOutsideRun(float dt)
{
    if (mCloudState != eCloudState::Loading || mCloudCopy.empty())
        return;
    if (isRunUnderWay())
        cSingleton<cGameEngine>::mSingleton->mMainQueue.schedule({this, &cUserData::mergeCloudCopyOutsideRun}, this,
                                                                 0.0f, /*once*/ true);
    else
        mergeCloudCopy(std::exchange(mCloudCopy, {}));
}

void cUserData::mergeCloudCopy(const std::vector<char>& blob)
{
    mCloudState = eCloudState::Merged;
    const auto size = uint32_t(blob.size());
    forEachChunk(blob.data(), size, [this](uint32_t tag, cChunkReader& chunk) { mergeChunk(tag, chunk); });

    sStoryData cloudStory;
    cloudStory.init(blob.data(), size);
    if (rank(cloudStory) > rank(mStory))
    {
        mStory = std::move(cloudStory);
        saveNow();
    }
}

void cUserData::mergeChunk(uint32_t tag, cChunkReader& chunk)
{
    switch (tag)
    {
    case AD_CONSENT: mAdConsent |= read<bool>(chunk); break;
    case KILLEMALL: mergeKillemall(chunk); break;
    case SURVIVAL: mergeSurvival(chunk); break;
    case FREEROAM_MAP: mFreeroamMap = std::max(mFreeroamMap, read<int>(chunk)); break;
    case GLOBAL_STATISTICS: mergeStatistics(read<tStatistics>(chunk)); break;
    case FREEROAM_RECORDS:
        for (const sUserMapFreeroamInfo& record : read<std::vector<sUserMapFreeroamInfo>>(chunk))
            setFreeroamResults(record.id, record.bestKills);
        break;
    }
}

void cUserData::mergeKillemall(cChunkReader& chunk)
{
    sKillemallData cloud;
    cloud.read(chunk);
    mKillemall.vehicles.bits |= cloud.vehicles.bits;
    mKillemall.weapons.bits |= cloud.weapons.bits;
    for (const sUserMapKillemallInfo& record : cloud.records)
    {
        unlockKillemallMap(record.id);
        setKillemallResults(record.id, record.stars, record.bestTime, /*fromCloud*/ true);
    }
}

void cUserData::mergeSurvival(cChunkReader& chunk)
{
    sSurvivalData cloud;
    cloud.read(chunk);
    mSurvival.vehicles.bits |= cloud.vehicles.bits;
    for (const sUserMapSurvivalInfo& record : cloud.records)
        setSurvivalResults(record.id, record.bestWave, record.bestScore, /*fromCloud*/ true);
}

void cUserData::mergeStatistics(const tStatistics& cloud)
{
    for (int counter = 0; counter < eStatistic::FinishedOnDay; counter++)
        mGlobalStatistics[counter] = std::max(mGlobalStatistics[counter], cloud[counter]);
    keepEarliestFinish(cloud[eStatistic::FinishedOnDay]);
}
