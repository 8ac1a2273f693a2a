#pragma once

#include "engine/core/cSingleton.h"
#include "engine/core/cSmartPtr.h"

#include <string>
#include <vector>

/// What can happen that achievements count.
namespace eAchievementTypes
{
enum Enum
{
    KillZombie,
    KillArmored,
    KillSpitter,
    KillCharger,
    KillBoss,
    ThreeMissionsAtOnce,
    WeaponFullyUpgraded,
    VehicleFullyUpgraded,
    RunWithoutKill,
    StoryFinished,
    Combo20,
    Combo50,
    Combo100,
    Combo200,
    StoryIn60Days,
    StoryIn100Days,
    KillemallThreeStars,
    SurvivalWave6,
    SurvivalWave11,
    SurvivalWave21,
};
}

/// One achievement and the player's way towards it.
class cAchievement
{
public:
    enum eState : int
    {
        Running,
        Completed,
        Reported, // to the games service
    };

    cAchievement(eAchievementTypes::Enum type, int target, const char* id, bool oneRun, bool unlockOnly);

    // False, and nothing changes, once it is completed.
    bool incCounter(int amount);
    bool setCounter(int value);

    eAchievementTypes::Enum mType;
    int mTarget;
    std::string mID;  // at the games service
    bool mOneRun;     // must be reached within one run
    bool mUnlockOnly; // the games service hears of no steps, only of the end
    int mCounter = 0;
    eState mState = Running;
};

/// The game's own table of achievements. It counts events, keeps each player's progress in the settings store and
/// reports to the games service. What is counted before anybody signs in goes to the player who does.
class cAchievementData : public Zelk::cWeakPtrBase
{
public:
    cAchievementData(); // after the games service
    ~cAchievementData();

    void setupAchievements(); // builds the table and loads it
    void loadFromConfig();    // for the player who is signed in
    void saveToConfig();      // for the player it was loaded for; the caller writes the settings store

    void achievementEvent(eAchievementTypes::Enum type, int amount);
    void achievementEventNonIncrement(eAchievementTypes::Enum type, int value);
    void resetOneRunAchievements();

    void uploadAchievements(bool notify); // our games service decides by itself when to notify the player
    void forceUploadAchievements();       // also those that were reported before

    void onUserLoggedIn();

    const std::vector<cAchievement>& getAchievements() const { return mAchievements; }

private:
    void changePlayer();

    std::vector<cAchievement> mAchievements;
    std::string mPlayerID; // whose progress the table holds; empty for nobody's
};

/// There from the boot on.
inline cAchievementData& achievements()
{
    return *cSingleton<cAchievementData>::mSingleton;
}
