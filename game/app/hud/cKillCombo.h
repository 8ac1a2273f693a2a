#pragma once

#include "engine/gui/cWidget.h"

#include <utility>

namespace Zelk
{
class cLabel;
}

/// Counts kills that follow each other closely, in the HUD's top-right corner. When a streak that is worth showing
/// ends, it gets a name, and long ones earn achievements.
class cKillCombo : public Zelk::cWidget
{
public:
    void create(); // once it is a child of the HUD's dock layout

    void addToCounter();
    void update(float dt);
    void finish(); // the running streak, at once
    void reset();  // for a new run

    int getComboReward() const; // the tier of the running streak
    int getLastTier() const { return mLastTier; }
    int takeLastTier() { return std::exchange(mLastTier, 0); }
    int getMaxCombo() const { return mMaxCombo; } // of the streaks that have ended

private:
    void endStreak();
    void announceReward();
    void showLabels(bool visible);
    Zelk::sGuiVec2 getCorner() const;

    Zelk::cLabel* mTitleLabel = nullptr;
    Zelk::cLabel* mCountLabel = nullptr;
    int mCount = 0;
    bool mBounced = false; // in this frame; one blast may count a hundred
    float mWindow = 0.0f;  // seconds left for the next kill
    int mMaxCombo = 0;
    int mLastTier = 0;
};
