#pragma once

#include "engine/core/cEvent1.h"
#include "engine/core/cSingleton.h"
#include "platform/jni/JniBridge.h"

#include <string>

namespace eSGScreen
{
enum Enum : int
{
    Settings = -1, // as is every value without a name
    Leaderboards = 0,
    Achievements = 1,
    SignIn = 2,
};
}

namespace eSGLeaderboardScoreFormat
{
enum Enum : int
{
    Number = 0,
    Milliseconds = 1,
};
}

namespace eSGGUIMode
{
enum Enum : int
{
    Default = 0,
};
}

struct sTurnBasedMatchParams
{};

/// The games service: who is signed in, achievements, leaderboards and the service's own screens. It is the Java class
/// `com/utils/GPlayService`; without that nobody is signed in and nothing is sent. Main thread only.
class cSocialGaming
{
public:
    cSocialGaming();
    ~cSocialGaming() { cSingleton<cSocialGaming>::mSingleton = nullptr; }

    // Empty when nobody is signed in. Valid until the next call.
    const char* getLoggedInPlayerID();
    const char* getLoggedInPlayerName();

    void showDashboard(eSGScreen::Enum screen);

    /// A score of an unknown format is not sent.
    void setHighScore(const char* leaderboardID, int score, eSGLeaderboardScoreFormat::Enum format);
    void updateAchievement(const char* achievementID, int steps);
    void unlockAchievement(const char* achievementID);

    // For systems that don't announce their players, or have turn-based matches. Android is neither.
    void pollLocalPlayerChange(float elapsed) { getLoggedInPlayerName(); }
    void showTurnBasedMatchUI(const sTurnBasedMatchParams& parameters, eSGGUIMode::Enum mode) {}
    void loadTurnBasedMatchList() {}

    /// A player has signed in. One who already was is announced in a frame after the construction.
    cEvent0 mSignedInEvent;

private:
    cJavaInstance mJava;
    jmethodID mGetLoggedInPlayerID = nullptr;
    jmethodID mGetLoggedInPlayerName = nullptr;
    jmethodID mShowLeaderboards = nullptr;
    jmethodID mShowAchievements = nullptr;
    jmethodID mShowSignIn = nullptr;
    jmethodID mShowGPlaySettings = nullptr;
    jmethodID mSetHighScore = nullptr;
    jmethodID mSetAchievementCounter = nullptr;
    jmethodID mUnlockAchievement = nullptr;

    std::string mPlayerID; // the last that Java gave
    std::string mPlayerName;
};
