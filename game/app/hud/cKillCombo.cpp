/*
 * Keeps a count of kills and a window of time that each kill opens anew. addToCounter raises the
 * count, and update, called once a frame, runs the window down and ends the streak when it closes.
 * The end gives the streak its name, its achievements and its place in the maximum, and then
 * clears the count. create has to come before the other calls that touch the labels.
 */
#include "game/app/hud/cKillCombo.h"

#include "game/app/widgets/animations.h"
#include "game/app/widgets/layout.h"
#include "game/audio/sounds.h"
#include "game/data/save/cAchievementData.h"

using namespace Zelk;

static constexpr float STREAK_WINDOW = 2.5f; // seconds from one kill to the next
static constexpr int SHORTEST_SHOWN = 5;     // kills

// For each tier the longest streak that it takes, and its name.
static constexpr int gComboRewardCounters[] = {5, 10, 20, 50, 100, 200, 300, 400, 500, 100000};
// Runs parallel to gComboRewardCounters, so both need the same length and order.
static constexpr const char* gComboRewardNames[] = {"GOOD", "AWESOME", "AMAZING", "SUPERB",     "MASTER",
                                                    "EPIC", "MASTER",  "GODLIKE", "MONSTROUS!", "CHEAT?"};

static constexpr std::pair<int, eAchievementTypes::Enum> STREAK_ACHIEVEMENTS[] = {
    {20, eAchievementTypes::Combo20},
    {50, eAchievementTypes::Combo50},
    {100, eAchievementTypes::Combo100},
    {200, eAchievementTypes::Combo200},
};

// From the HUD's top-right corner.
static constexpr sGuiVec2 TITLE_OFFSET = {-80.0f, -120.0f};
static constexpr sGuiVec2 COUNT_OFFSET = {-80.0f, -155.0f};
static constexpr sGuiVec2 REWARD_OFFSET = {-80.0f, -185.0f};

static constexpr float COUNT_BOUNCE = 1.6f;
static constexpr float REWARD_SCALE = 0.8f;
static constexpr float REWARD_HOLD = 1.5f; // seconds
static constexpr float REWARD_VOLUME = 0.4f;

void cKillCombo::create()
{
    mTitleLabel = addLabel(this, "COMBO", FONT_TEXT, {.at = getCorner() + TITLE_OFFSET});
    mCountLabel = addLabel(this, "0", FONT_BIG, {.at = getCorner() + COUNT_OFFSET, .color = COLOR_ORANGE});
    showLabels(false);
}

void cKillCombo::addToCounter()
{
    mCount++;
    mWindow = STREAK_WINDOW;
    if (mCount < SHORTEST_SHOWN)
        return;
    showLabels(true);
    mCountLabel->setText(formatText("%d", mCount));
    // The text above is set for each kill, but only the first kill of a frame starts the bounce.
    // update clears the flag for the next frame.
    if (std::exchange(mBounced, true))
        return;
    mCountLabel->stopAllActions();
    mCountLabel->setScale(1.0f);
    mCountLabel->runAction(AnimateBounceScale(COUNT_BOUNCE));
}

void cKillCombo::update(float dt)
{
    mBounced = false;
    if (mWindow <= 0.0f)
        return;
    mWindow -= dt;
    if (mWindow <= 0.0f)
        endStreak();
}

// Passing the whole remaining window brings it to exactly 0, which ends the streak by the usual
// way. With no streak running the window is already 0 and nothing happens.
void cKillCombo::finish()
{
    update(mWindow);
}

void cKillCombo::reset()
{
    mCount = mMaxCombo = mLastTier = 0;
    mWindow = 0.0f;
    showLabels(false);
}

int cKillCombo::getComboReward() const
{
    // Finds the first limit that is not below the count, so the limits have to stay in ascending
    // order. A count of 5 gives tier 0, 6 to 10 give 1, and 11 to 20 give 2. Counts below 5 also
    // give 0, as does one beyond the last limit.
    const int* tier = std::ranges::lower_bound(gComboRewardCounters, mCount);
    return tier == std::end(gComboRewardCounters) ? 0 : int(tier - gComboRewardCounters);
}

void cKillCombo::endStreak()
{
    showLabels(false);
    // The reward reads its tier from mCount, so the count may be cleared only at the end.
    if (mCount >= SHORTEST_SHOWN)
        announceReward();
    // A long streak also earns the shorter ones: 60 kills report both Combo20 and Combo50.
    for (const auto& [kills, achievement] : STREAK_ACHIEVEMENTS)
        if (mCount >= kills)
            achievements().achievementEvent(achievement, 1);
    mMaxCombo = std::max(mMaxCombo, mCount);
    mCount = 0;
}

void cKillCombo::announceReward()
{
    mLastTier = getComboReward();
    cLabel* name = addLabel(this, gComboRewardNames[mLastTier], FONT_BIG,
                            {.at = getCorner() + REWARD_OFFSET, .scale = REWARD_SCALE});
    animateSpriteSpinEffect(name, 0.0f, REWARD_HOLD, true);
    playSound("sounds/combo.wav")->setVolume(REWARD_VOLUME);
}

void cKillCombo::showLabels(bool visible)
{
    mTitleLabel->setVisible(visible);
    mCountLabel->setVisible(visible);
}

// The cast is not checked, so the parent has to be a cDockLayout.
sGuiVec2 cKillCombo::getCorner() const
{
    return static_cast<const cDockLayout*>(getParent())->mSafeMax;
}
