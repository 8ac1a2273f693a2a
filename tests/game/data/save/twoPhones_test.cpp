#include "tests/game/data/save/CloudFixture.h"

#include <bit>
#include <random>
#include <set>

using namespace Zelk;

namespace
{

/// Random players with two phones on one account, of which they hold one at a time. What comes next is left to chance,
/// and so is the moment at which the game is killed. Only what was saved by then is there at the next start.
///
/// With `GTEST_RANDOM_SEED=1` others live.
class TwoPhones : public CloudFixture
{
protected:
    static constexpr int SESSIONS = 12;

    void SetUp() override
    {
        set("answers", "inside");            // the main thread hears of them when it has time
        set("cloud", mCloudFolder.string()); // so many saves would take a disk minutes
    }
    void TearDown() override
    {
        SaveFixture::TearDown();
        std::filesystem::remove_all(mCloudFolder);
    }

    void live(int player)
    {
        mDice.seed(unsigned(player));
        mPlayer = "player" + std::to_string(player);
        mDiary = mPlayer;
        mPhones = {};
        mReset.clear();

        for (int session = 0; session < SESSIONS; session++)
            play(mPhones[mDice() % 2]);
        for (int phone : {0, 1, 0}) // in the end both have met
        {
            mPhones[phone].online = mPhones[phone].signedIn = true;
            start(mPhones[phone]);
            visitMenu();
        }
        EXPECT_EQ(getProgress(read(mPhones[0].saved)), getProgress(read(mPhones[1].saved))) << mDiary;
    }

private:
    using sStory = cUserData::sStoryData;

    struct sOwnedPhone
    {
        std::string saved;
        bool online = true;
        bool signedIn = false;
        int64_t clockError = 0;  // seconds
        std::set<int> resetHere; // names of stories
    };

    static constexpr int REWARD = 100; // coins for each mission

    // A story's name is a number in its statistics, which nothing else changes here.
    static constexpr auto NAME = eStatistic::BulletsFired;
    void nameStory() { userData().countStatistic(NAME, ++mStories); }
    static int getName(const sStory& story) { return story.statistics[NAME]; }

    static sStory read(const std::string& saved)
    {
        sStory story;
        if (!saved.empty())
            story.init(saved.data(), uint32_t(saved.size()));
        return story;
    }
    sStory readCloud() const
    {
        constexpr size_t DIGEST_LENGTH = 32;
        const std::string stored = cPhone::read(mCloudFolder / mPlayer / "UserData");
        return read(stored.substr(0, stored.size() - std::min(stored.size(), DIGEST_LENGTH)));
    }
    static std::tuple<int, int, int> getProgress(const sStory& story)
    {
        return {story.lastUnlockedMap, std::popcount(story.finishedMissions.bits), story.currentDay};
    }

    bool chance(int percent) { return int(mDice() % 100) < percent; }
    void save() { mPhone->saved = SaveFixture::save(); }
    void note(const char* event)
    {
        const sStory story = read(SaveFixture::save());
        const auto [chapter, missions, day] = getProgress(story);
        std::ostringstream line;
        line << "\n"
             << (mPhone == &mPhones[0] ? "A " : "B ") << event << ": story " << getName(story) << ", chapter "
             << chapter << ", missions " << missions << ", day " << day << (mPhone->online ? "" : ", offline")
             << (mPhone->signedIn ? "" : ", signed out");
        mDiary += line.str();
    }

    void play(sOwnedPhone& phone)
    {
        phone.online ^= chance(30);
        phone.signedIn ^= chance(25);
        if (chance(5))
            phone.clockError = -int64_t(mDice() % 100'000'000);
        start(phone);
        if (chance(10))
            resetStory();
        while (!chance(10)) // killed
        {
            passTime(600);
            if (chance(10))
                connect(chance(70), chance(70));
            else if (chance(20))
                visitMenu();
            else
                playDay();
        }
    }

    void start(sOwnedPhone& phone)
    {
        mPhone = &phone;
        passTime(200'000);
        mStorage.emplace("salt");
        connect(phone.online, phone.signedIn);
        if (phone.saved.empty())
        {
            startAnew();
            nameStory();
        }
        else
        {
            load(phone.saved);
        }
        note("starts");
        userData().mCloud.startSync();
    }

    void passTime(int mostSeconds)
    {
        mNow += 1 + mDice() % mostSeconds;
        cTimer::setClock(mNow + mPhone->clockError);
    }

    void connect(bool online, bool signedIn)
    {
        mPhone->online = online;
        mPhone->signedIn = signedIn;
        set("network", online ? "on" : "off");
        set("player", signedIn ? mPlayer : "none");
    }

    void resetStory()
    {
        const int name = userData().getStatistic(NAME, /*global*/ false);
        mReset.insert(name);
        mPhone->resetHere.insert(name);
        userData().restartActiveSlot();
        nameStory();
        save();
        note("resets");
    }

    void visitMenu()
    {
        userData().mCloud.startSync();
        const sStory own = read(SaveFixture::save());
        const sStory cloud = readCloud();
        const bool awaited = userData().mCloud.isCopyAwaited() && mPhone->signedIn;
        cTaskManager::runMainThreadTasks();
        userData().mCloud.mergeCopy();
        save();
        if (awaited)
            judge(own, cloud, read(mPhone->saved));
    }

    /// The further story is kept, unless it was reset.
    void judge(const sStory& own, const sStory& cloud, const sStory& kept)
    {
        note("has met the cloud");
        const sStory& dropped = getName(kept) == getName(own) ? cloud : own;
        EXPECT_TRUE(getProgress(kept) >= getProgress(dropped) || mReset.contains(getName(dropped)))
            << "Lost story " << getName(dropped) << " of " << mDiary;
        EXPECT_FALSE(mPhone->resetHere.contains(getName(kept))) << "A reset was undone: " << mDiary;
    }

    /// From the camp to the results.
    void playDay()
    {
        cUserData& game = userData();
        for (int slot = 0; slot < cUserData::MISSION_SLOTS; slot++)
            if (const int id = game.getActiveMissionID(slot); id >= 0 && game.isMissionActiveWithZeroCounter(id))
            {
                game.addCurrency(REWARD);
                game.retireMission(id);
            }
        if (game.hasFinishedAllMission() && !game.isStoryComplete())
        {
            game.setLastUnlockedMap(game.getLastUnlockedMap() + 1);
            game.setCurrentMap(game.isStoryComplete() ? 0 : game.getLastUnlockedMap());
        }
        while (game.findNewMission() != cUserData::NO_SLOT)
            ;
        game.nextDay();
        save();
        checkPay(read(mPhone->saved));

        if (const int id = game.getActiveMissionID(int(mDice() % cUserData::MISSION_SLOTS)); id >= 0)
            game.setMissionCounter(id, 0);
        if (chance(80)) // or he is killed before
            save();
    }

    void checkPay(const sStory& story) const
    {
        int missions = std::popcount(story.finishedMissions.bits);
        for (int chapter = 0; chapter < story.lastUnlockedMap; chapter++)
            missions += int(gameData().getMap(chapter)->mMissions.size());
        EXPECT_EQ(story.currency, missions * REWARD) << mDiary;
    }

    const std::filesystem::path mCloudFolder = "/dev/shm/cloud_" + std::to_string(getpid()); // in memory

    std::mt19937 mDice;
    std::string mPlayer; // his account
    std::string mDiary;
    std::array<sOwnedPhone, 2> mPhones;
    sOwnedPhone* mPhone = nullptr; // in his hand
    int64_t mNow = 1'800'000'000;  // Unix seconds
    int mStories = 0;              // the name of the latest
    std::set<int> mReset;          // names of stories, on either phone
};

} // namespace

TEST_F(TwoPhones, LoseNoStoryButByAReset)
{
    constexpr int PLAYERS = 1000;
    const int first = GTEST_FLAG_GET(random_seed) * PLAYERS;
    for (int player = first; player < first + PLAYERS && !HasFailure(); player++)
        live(player);
}
