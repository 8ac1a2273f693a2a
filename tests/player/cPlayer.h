#pragma once

#include "tests/player/cDiary.h"
#include "tests/player/cLedger.h"
#include "tests/player/cRunPlayer.h"
#include "tests/player/cScreens.h"
#include "tests/support/EngineLog.h"

/// Somebody who plays the game: he starts it, goes through its modes run by run, and prints a line for each. He acts by
/// touches and keys alone, and may read anything. When he cannot go on, or the game logs an error, he throws
/// `sGivingUp`.
class cPlayer
{
public:
    cPlayer(eSkill skill, int mostRuns); // after so many he stops, content
    ~cPlayer();                          // says how much was in his way

    void drawEvery(int frames) { mGame.drawEvery(frames); }
    void keepLedger();

    void playStory(int chapters); // until so many are behind him

    // These first play as much of the story as it takes to unlock them.
    void playKillemall();
    void playSurvival();
    void playFreeRoam();

    void quit(); // as on a phone, which saves the game

private:
    void playDay();
    bool unlockArenas();
    sRunReport playRun(const std::string& name, float longest);
    void readLog();

    cEngineLog mLog;
    cRunningGame mGame;
    cScreens mScreens{mGame};
    cDiary mDiary;
    std::optional<cLedger> mLedger;
    const eSkill mSkill;
    const int mPatience;
    int mRunsLeft;
    cHindrances mHindrances;  // of all runs
    std::string mWhereabouts; // at the end of the last run
};
