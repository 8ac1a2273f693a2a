#pragma once

#include "engine/core/cEvent1.h"

#include <string>
#include <vector>

/// Asks for rows of a leaderboard. Android shows them only on the service's own screen, so here every query ends after
/// two seconds without any. The game makes none. Main thread only.
class cSGLeaderboardQuery : public Zelk::cSmartPtrBase
{
public:
    enum eStatus
    {
        Idle = 0,
        Running = 1,
        Finished = 2,
    };

    struct sEntry
    {
        std::string playerID;
        std::string playerName;
        std::string formattedScore;
        int64_t score = 0;
    };

    explicit cSGLeaderboardQuery(const char* leaderboardId) : mLeaderboardId(leaderboardId) {}

    void setPlayerScope(bool friendsOnly) { mPlayerScope = friendsOnly; }
    void setRange(int start, int count, bool flag);

    /// False while it runs already. A running query keeps itself alive.
    bool start();
    void finishQuery() {}

    eStatus getStatus() const { return mStatus; }
    const std::vector<sEntry>& getEntries() const { return mEntries; }

    cEvent1<cSGLeaderboardQuery*> mFinishedEvent;

private:
    void pollQuery(float elapsed, Zelk::cSmartPtrBase* self);

    std::string mLeaderboardId;
    bool mPlayerScope = false;
    int mRangeStart = 1; // rank
    int mRangeCount = 25;
    bool mRangeFlag = false;
    eStatus mStatus = Idle;
    std::vector<sEntry> mEntries;
};
