#pragma once

#include "engine/core/cSingleton.h"

#include <cstdint>

/// Decides when the player is asked to rate the game: after the levels 1, 3 and 5, and in rampage every few days, until
/// he has rated the version that is running. Main thread only.
class cRatePrompt
{
public:
    cRatePrompt(); // once the settings are loaded
    ~cRatePrompt() { cSingleton<cRatePrompt>::mSingleton = nullptr; }

    enum eRateMode : int
    {
        AfterLevel = 0,
        InRampage = 1,
    };
    void showRate(eRateMode mode, int level);
    void showRateAfterLevelComplete(int level) { showRate(AfterLevel, level); }
    void showRateInRampageMode() { showRate(InRampage, 0); }

private:
    void loadRateTimer();
    void updateRateTimer(int64_t unixTime); // starts a new waiting period and saves
    void updateRateTimePeriod(int days);
    bool takeTimedPrompt(); // true when the waiting period is over; the next one begins

    int64_t mRateTimer = 0; // Unix seconds at which the waiting period began
};

inline cRatePrompt& ratePrompt()
{
    return *cSingleton<cRatePrompt>::mSingleton;
}
