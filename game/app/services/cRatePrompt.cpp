/*
 * Keeps two conditions for the rating window in the config: a bit mask of the levels already asked
 * about, and a start time with a period in days. showRate looks at the condition that belongs to
 * its mode, and at neither once this version is rated. A take function uses up its chance as it
 * returns true, so call one only when the window will follow.
 */
#include "game/app/services/cRatePrompt.h"

#include "game/app/cApplication.h"
#include "game/app/services/clock.h"
#include "game/app/windows/cRateWindow.h"
#include "game/data/save/settings.h"

using namespace Zelk;

static constexpr char RATE_TIMER[] = "WrkhvRateTimer";
static constexpr char RATE_PERIOD[] = "RateTimeLimit"; // days
static constexpr char LEVELS_ASKED[] = "RateBYLVL";    // a bit for each

static constexpr int DAYS_TO_FIRST_PROMPT = 1;
static constexpr int DAYS_BETWEEN_PROMPTS = 3;
static constexpr int LEVELS_WITH_PROMPT[] = {1, 3, 5};

/// True once for each of the levels that have a prompt.
static bool takeLevelPrompt(int level)
{
    const int asked = config().getInt(LEVELS_ASKED, 0);
    // The list is searched first, so the shift only sees 1, 3 or 5. After levels 1 and 3 the mask
    // is 2 + 8 = 10; level 5 finds its bit 32 free and makes it 42.
    if (std::ranges::count(LEVELS_WITH_PROMPT, level) == 0 || (asked & 1 << level))
        return false;
    config().setInt(LEVELS_ASKED, asked | 1 << level);
    config().save();
    return true;
}

cRatePrompt::cRatePrompt()
{
    cSingleton<cRatePrompt>::mSingleton = this;
    loadRateTimer();
    if (config().getInt(SETTING_HAS_PLAYED, 0) == 0)
        updateRateTimePeriod(DAYS_TO_FIRST_PROMPT);
}

void cRatePrompt::showRate(eRateMode mode, int level)
{
    if (cRateWindow::isVersionRated())
        return;
    if ((mode == AfterLevel && takeLevelPrompt(level)) || (mode == InRampage && takeTimedPrompt()))
        (new cRateWindow)->show();
}

void cRatePrompt::loadRateTimer()
{
    const void* data;
    uint32_t size;
    // A shorter blob leaves the remaining bytes at their initial zero.
    if (config().getBlob(RATE_TIMER, &data, &size))
        std::memcpy(&mRateTimer, data, std::min<size_t>(size, sizeof mRateTimer));
    else
        updateRateTimer(getUnixTime());
}

void cRatePrompt::updateRateTimer(int64_t unixTime)
{
    mRateTimer = unixTime;
    config().setBlob(RATE_TIMER, &mRateTimer, sizeof mRateTimer);
    application().saveConfig();
}

void cRatePrompt::updateRateTimePeriod(int days)
{
    config().setInt(RATE_PERIOD, days);
    config().save();
}

bool cRatePrompt::takeTimedPrompt()
{
    if (!hasElapsed(mRateTimer, config().getInt(RATE_PERIOD, DAYS_BETWEEN_PROMPTS) * DAY))
        return false;
    updateRateTimer(getUnixTime());
    // The constructor's one day stays in force until a prompt comes due after the player has
    // played.
    if (config().getInt(SETTING_HAS_PLAYED, 0) != 0)
        updateRateTimePeriod(DAYS_BETWEEN_PROMPTS);
    return true;
}
