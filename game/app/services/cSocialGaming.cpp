/*
 * Forwards each request to a Java object through method IDs that the constructor looks up once.
 * Answers take two ways: the player's ID and name are fetched anew by every getter call, while a
 * sign-in arrives as a native call from Java, which postTo turns into mSignedInEvent.
 */
#include "game/app/services/cSocialGaming.h"

#include "game/app/services/javaCallback.h"

static void onSignedInCallback(JNIEnv*, jobject)
{
    postTo<cSocialGaming>([](cSocialGaming& service) { service.mSignedInEvent.callAll(); });
}

cSocialGaming::cSocialGaming()
{
    cSingleton<cSocialGaming>::mSingleton = this;
    // The IDs stay null after this return and the methods below pass them on unchecked, so mJava
    // has to turn such calls into nothing.
    if (!mJava.bind("com/utils/GPlayService"))
        return;
    mGetLoggedInPlayerID = mJava.getMethod("getLoggedInPlayerID", "()Ljava/lang/String;");
    mGetLoggedInPlayerName = mJava.getMethod("getLoggedInPlayerName", "()Ljava/lang/String;");
    mShowLeaderboards = mJava.getMethod("showLeaderboards", "()V");
    mShowAchievements = mJava.getMethod("showAchievements", "()V");
    mShowSignIn = mJava.getMethod("showSignIn", "()V");
    mShowGPlaySettings = mJava.getMethod("showGPlaySettings", "()V");
    mSetHighScore = mJava.getMethod("setHighScore", "(Ljava/lang/String;I)V");
    mSetAchievementCounter = mJava.getMethod("setAchievementCounter", "(Ljava/lang/String;I)V");
    mUnlockAchievement = mJava.getMethod("unlockAchievement", "(Ljava/lang/String;)V");
    // Registered before setNativeInit, because Java may call back from then on and must find the
    // native in place.
    mJava.registerNative("onSignedInCallback", "()V", onSignedInCallback);
    mJava.callVoid(mJava.getMethod("setNativeInit", "()V")); // from now on Java may call back
}

const char* cSocialGaming::getLoggedInPlayerID()
{
    // Kept in a member, since the caller gets a bare pointer into the text.
    mJava.callString(mGetLoggedInPlayerID, mPlayerID);
    return mPlayerID.c_str();
}

const char* cSocialGaming::getLoggedInPlayerName()
{
    mJava.callString(mGetLoggedInPlayerName, mPlayerName);
    return mPlayerName.c_str();
}

void cSocialGaming::showDashboard(eSGScreen::Enum screen)
{
    switch (screen)
    {
    case eSGScreen::Leaderboards: mJava.callVoid(mShowLeaderboards); break;
    case eSGScreen::Achievements: mJava.callVoid(mShowAchievements); break;
    case eSGScreen::SignIn: mJava.callVoid(mShowSignIn); break;
    default: mJava.callVoid(mShowGPlaySettings); break;
    }
}

void cSocialGaming::setHighScore(const char* leaderboardID, int score, eSGLeaderboardScoreFormat::Enum format)
{
    // Both formats go out as the same plain number; Java isn't told which it was.
    if (format == eSGLeaderboardScoreFormat::Number || format == eSGLeaderboardScoreFormat::Milliseconds)
        mJava.callVoid(mSetHighScore, leaderboardID, score);
}

void cSocialGaming::updateAchievement(const char* achievementID, int steps)
{
    mJava.callVoid(mSetAchievementCounter, achievementID, steps);
}

void cSocialGaming::unlockAchievement(const char* achievementID)
{
    mJava.callVoid(mUnlockAchievement, achievementID);
}
