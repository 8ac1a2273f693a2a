#include "game/data/save/cAchievementData.h"

#include "engine/core/cLogger.h"
#include "engine/io/cChunkReader.h"
#include "engine/io/cChunkWriter.h"
#include "game/data/save/cUserData.h"
#include "game/data/save/settings.h"
#include "game/data/save/signedInPlayer.h"

#include <algorithm>

using namespace Zelk;

namespace
{

struct sDefinition
{
    const char* id;
    eAchievementTypes::Enum type;
    int target = 1; // one that takes a single event is only unlocked; the others report their steps
};

using namespace eAchievementTypes;
constexpr sDefinition DEFINITIONS[] = {
    {"wh_kill_zombie_010", KillZombie, 10},
    {"wh_kill_zombie_100", KillZombie, 100},
    {"wh_kill_zombie_01k", KillZombie, 1000},
    {"wh_kill_armored_10", KillArmored, 10},
    {"wh_kill_armored_50", KillArmored, 50},
    {"wh_kill_spitter_25", KillSpitter, 25},
    {"wh_kill_spitter100", KillSpitter, 100},
    {"wh_kill_charger_05", KillCharger, 5},
    {"wh_kill_charger_20", KillCharger, 20},
    {"wh_kill_charger100", KillCharger, 100},
    {"wh_kill_first_boss", KillBoss},
    {"wh_three_in_one_go", ThreeMissionsAtOnce},
    {"wh_garage_best_gun", WeaponFullyUpgraded},
    {"wh_garage_best_car", VehicleFullyUpgraded},
    {"wh_day_of_no_kills", RunWithoutKill},
    {"wh_story_delivered", StoryFinished},
    {"wh_story_days__060", StoryIn60Days},
    {"wh_story_days__100", StoryIn100Days},
    {"wh_combo_kills_020", Combo20},
    {"wh_combo_kills_050", Combo50},
    {"wh_combo_kills_100", Combo100},
    {"wh_combo_kills_200", Combo200},
    {"wh_killall_3_stars", KillemallThreeStars},
    {"wh_survive_wave_06", SurvivalWave6},
    {"wh_survive_wave_11", SurvivalWave11},
    {"wh_survive_wave_21", SurvivalWave21},
};

/// The blob under this key is a zero and the number of entries, then for each its ID, counter, state and a zero.
std::string getConfigKey(const std::string& playerID)
{
    char key[128];
    std::snprintf(key, sizeof key, "Achievement_%s", playerID.c_str());
    return key;
}

} // namespace

cAchievement::cAchievement(eAchievementTypes::Enum type, int target, const char* id, bool oneRun, bool unlockOnly)
    : mType(type), mTarget(target), mID(id), mOneRun(oneRun), mUnlockOnly(unlockOnly)
{}

bool cAchievement::incCounter(int amount)
{
    return setCounter(mCounter + amount);
}

bool cAchievement::setCounter(int value)
{
    if (mState != Running)
        return false;
    mCounter = value;
    if (mCounter >= mTarget)
        mState = Completed;
    return true;
}

cAchievementData::cAchievementData()
{
    cSingleton<cAchievementData>::mSingleton = this;
    if (cSocialGaming* service = cSingleton<cSocialGaming>::mSingleton)
        service->mSignedInEvent.addHandler({this, &cAchievementData::onUserLoggedIn}, this);
}

cAchievementData::~cAchievementData()
{
    cSingleton<cAchievementData>::mSingleton = nullptr;
}

void cAchievementData::setupAchievements()
{
    mAchievements.clear();
    for (const sDefinition& definition : DEFINITIONS)
        mAchievements.emplace_back(definition.type, definition.target, definition.id, /*oneRun*/ false,
                                   /*unlockOnly*/ definition.target == 1);
    loadFromConfig();
}

void cAchievementData::loadFromConfig()
{
    if (!cSingleton<cSocialGaming>::mSingleton)
        return;
    mPlayerID = getSignedInPlayer();

    const void* blob;
    uint32_t size;
    if (!config().getBlob(getConfigKey(mPlayerID).c_str(), &blob, &size))
        return;

    cChunkReader reader(blob, size, true);
    reader.readInt32(0); // unused
    for (int count = reader.readInt32(0); count > 0; count--)
    {
        const char* id = reader.readString(nullptr);
        if (!id)
            return;
        const int counter = reader.readInt32(0);
        const auto state = cAchievement::eState(reader.readInt32(cAchievement::Running));
        reader.readInt32(0); // unused

        const auto achievement = std::ranges::find(mAchievements, id, &cAchievement::mID);
        if (achievement == mAchievements.end())
        {
            cLogger::logInternal(eLogSeverity::CodeError, "cannot find achievement with id:%s", id);
            continue;
        }
        achievement->mCounter = counter;
        achievement->mState = state;
    }
}

void cAchievementData::saveToConfig()
{
    if (!cSingleton<cSocialGaming>::mSingleton)
        return;

    cChunkWriter blob;
    blob.writeInt32(0);
    blob.writeInt32(int(mAchievements.size()));
    for (const cAchievement& achievement : mAchievements)
    {
        blob.writeString(achievement.mID.c_str());
        blob.writeInt32(achievement.mCounter);
        blob.writeInt32(achievement.mState);
        blob.writeInt32(0);
    }
    config().setBlob(getConfigKey(mPlayerID).c_str(), blob.getData(), blob.getDataSize());
}

void cAchievementData::achievementEvent(eAchievementTypes::Enum type, int amount)
{
    for (cAchievement& achievement : mAchievements)
        if (achievement.mType == type)
            achievement.incCounter(amount);
}

void cAchievementData::achievementEventNonIncrement(eAchievementTypes::Enum type, int value)
{
    for (cAchievement& achievement : mAchievements)
        if (achievement.mType == type)
            achievement.setCounter(value);
}

void cAchievementData::resetOneRunAchievements()
{
    for (cAchievement& achievement : mAchievements)
        if (achievement.mOneRun)
            achievement.setCounter(0);
}

static void report(cSocialGaming& service, cAchievement& achievement)
{
    if (achievement.mState == cAchievement::Reported)
        return;
    const bool completed = achievement.mState == cAchievement::Completed;
    if (!achievement.mOneRun && !achievement.mUnlockOnly)
        service.updateAchievement(achievement.mID.c_str(), achievement.mCounter);
    else if (completed)
        service.unlockAchievement(achievement.mID.c_str());
    if (completed)
        achievement.mState = cAchievement::Reported;
}

void cAchievementData::uploadAchievements(bool notify)
{
    cSocialGaming* service = cSingleton<cSocialGaming>::mSingleton;
    if (service && !mPlayerID.empty() && getSignedInPlayer() == mPlayerID) // or it reaches nobody, or somebody else
        for (cAchievement& achievement : mAchievements)
            report(*service, achievement);
    saveToConfig();
}

void cAchievementData::forceUploadAchievements()
{
    for (cAchievement& achievement : mAchievements)
        if (achievement.mState == cAchievement::Reported)
            achievement.mState = cAchievement::Completed;
    uploadAchievements(/*notify*/ false);
}

void cAchievementData::onUserLoggedIn()
{
    if (getSignedInPlayer() != mPlayerID)
        changePlayer();
    if (cUserData* saveGame = cSingleton<cUserData>::mSingleton)
        saveGame->forceUploadLdbs();
}

void cAchievementData::changePlayer()
{
    std::vector<cAchievement> anonymous;
    if (mPlayerID.empty())
    {
        anonymous = std::move(mAchievements);
        config().removeBlob(getConfigKey(mPlayerID).c_str()); // or the next player would get it, too
    }
    else
    {
        saveToConfig();
    }

    setupAchievements();
    for (size_t i = 0; i < anonymous.size(); i++)
        mAchievements[i].incCounter(anonymous[i].mCounter);
    saveToConfig();
}
