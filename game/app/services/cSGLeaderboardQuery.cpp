/*
 * Runs a query as a mere wait: start empties the rows and schedules pollQuery, which marks the
 * query finished and posts its event to the main thread.
 */
#include "game/app/services/cSGLeaderboardQuery.h"

#include "engine/frame/cGameEngine.h"

using namespace Zelk;

static constexpr float QUERY_TIME = 2.0f; // seconds

void cSGLeaderboardQuery::setRange(int start, int count, bool flag)
{
    mRangeStart = start;
    mRangeCount = count;
    mRangeFlag = flag;
}

bool cSGLeaderboardQuery::start()
{
    if (mStatus == Running)
        return false;
    mEntries.clear();
    mStatus = Running;
    cEventQueue& queue = cSingleton<cGameEngine>::mSingleton->mMainQueue;
    queue.schedule({this, &cSGLeaderboardQuery::pollQuery}, this, QUERY_TIME, true, this); // holds its argument
    return true;
}

void cSGLeaderboardQuery::pollQuery(float elapsed, cSmartPtrBase* self)
{
    mStatus = Finished;
    // The captured pointer keeps the query alive until its handlers have run.
    runOnMainThread([query = shared_ptr(this)] { query->mFinishedEvent.callAll(query.get()); });
}
