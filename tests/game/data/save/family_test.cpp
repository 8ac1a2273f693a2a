#include "tests/game/data/save/CloudFixture.h"

#include <bit>
#include <random>
#include <set>

using namespace Zelk;

namespace
{

/// Random families: two people, each with a phone and an account, and a tablet for both. They play one after another,
/// on any device. What comes next is left to chance: who is signed in and when, the network, days in the background,
/// and the moment at which the game is killed. Only what was saved by then is there at the next start.
///
/// With `GTEST_RANDOM_SEED=1` others live.
class Family : public CloudFixture
{
protected:
    static constexpr int SESSIONS = 16;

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

    void live(int family)
    {
        mDice.seed(unsigned(family));
        mName = "family" + std::to_string(family);
        mDiary = mName;
        mPeople = {};
        mDevices = std::make_unique<sDevice[]>(3);

        for (const int person : {0, 1}) // their own phones; the tablet is new until somebody takes it
        {
            begin(person, person);
            playDay();
        }
        for (int session = 0; session < SESSIONS; session++)
            play();
        for (const int device : {0, 1, 2, 0, 1, 2})
            for (const int person : {0, 1})
                begin(device, person);
        for (const int device : {0, 1, 2})
            for (const int person : {0, 1})
                checkStory(device, person);
        mDevices.reset();
    }

private:
    using sStory = cUserData::sStoryData;
    using tProgress = std::tuple<int, int, int>;

    static constexpr int NOBODY = -1;

    struct sPerson
    {
        tProgress furthest{};   // of what was saved and not reset since
        std::set<int> resets{}; // names of stories
    };

    struct sDevice
    {
        cConfig settings{"config.dat", "salt"};
        cConfig saved{"config.dat", "salt"}; // what outlives a kill
        std::optional<cUserData> game;       // while it runs, be it in the background
        std::optional<cCloudSave> storage;
        bool online = true;
        int account = NOBODY;   // who is signed in
        int person = NOBODY;    // who was last
        int64_t clockError = 0; // seconds
        bool wasOnline = false; // the whole last day, with a story of who is signed in
    };

    static constexpr int REWARD = 100; // coins for each mission

    // A story's name is a number in its statistics, which nothing else changes here. Odd ones are the second person's.
    static constexpr auto NAME = eStatistic::BulletsFired;
    void nameStory() { userData().countStatistic(NAME, 2 * ++mStories + mDevice->person); }
    static int getName(const sStory& story) { return story.statistics[NAME]; }
    static int getAuthor(const sStory& story) { return getName(story) % 2; }

    static sStory read(const std::string& saved)
    {
        sStory story;
        if (!saved.empty())
            story.init(saved.data(), uint32_t(saved.size()));
        return story;
    }
    static sStory readOwn() { return read(getStoredBlob()); }
    std::string getAccount(int person) const
    {
        return person == NOBODY ? "none" : mName + (person == 0 ? "ann" : "bob");
    }
    sStory readCloud(int person) const
    {
        constexpr size_t DIGEST_LENGTH = 32;
        const std::string stored = cPhone::read(mCloudFolder / getAccount(person) / "UserData");
        return read(stored.substr(0, stored.size() - std::min(stored.size(), DIGEST_LENGTH)));
    }
    static tProgress getProgress(const sStory& story)
    {
        return {story.lastUnlockedMap, std::popcount(story.finishedMissions.bits), story.currentDay};
    }
    bool isReset(const sStory& story) const { return mPeople[getAuthor(story)].resets.contains(getName(story)); }

    int roll(int sides) { return int(mDice() % unsigned(sides)); }
    bool chance(int percent) { return roll(100) < percent; }

    void save()
    {
        SaveFixture::save();
        mDevice->saved = mDevice->settings;
        const sStory story = readOwn();
        tProgress& furthest = mPeople[getAuthor(story)].furthest;
        if (!isReset(story))
            furthest = std::max(furthest, getProgress(story));
        else if (getProgress(story) >= furthest)
            furthest = {}; // lost to this one, of whose end the device hasn't heard
    }
    void note(const char* event)
    {
        const sStory story = readOwn();
        const auto [chapter, missions, day] = getProgress(story);
        std::ostringstream line;
        line << "\ndevice " << mDevice - mDevices.get() << ", " << getAccount(mDevice->account)
             << (mDevice->online ? "" : ", offline") << " " << event << ": story " << getName(story) << ", chapter "
             << chapter << ", missions " << missions << ", day " << day;
        mDiary += line.str();
    }

    void play()
    {
        take(mDevices[roll(3)]);
        if (mDevice->person == NOBODY)
            mDevice->account = mDevice->person = roll(2);
        if (chance(5))
            mDevice->clockError = -int64_t(roll(100'000'000));
        if (mDevice->game && chance(50))
            wakeUp();
        else
            start();
        if (chance(60))
            visitMenu();
        while (!chance(10)) // or it goes to the background, where it may be killed
        {
            passTime(600);
            if (chance(20))
                connect(chance(70), roll(3) - 1);
            else if (chance(20))
                visitMenu();
            else
                playDay();
        }
    }

    void begin(int device, int person)
    {
        take(mDevices[device]);
        mDevice->person = mDevice->account = person;
        mDevice->online = true;
        start();
        cTaskManager::runMainThreadTasks();
        userData().mCloud.mergeCopy();
        save();
        note("has met the cloud");
    }

    void take(sDevice& device)
    {
        mDevice = &device;
        device.wasOnline = false;
        cSingleton<cConfig>::mSingleton = &device.settings;
        if (device.game)
        {
            cSingleton<cUserData>::mSingleton = &*device.game;
            cSingleton<cCloudSave>::mSingleton = &*device.storage;
        }
        passTime(200'000);
    }

    void start()
    {
        const bool isNew = getStoredBlob().empty();
        mDevice->settings = mDevice->saved;
        mDevice->storage.emplace("salt");
        mDevice->game.emplace().loadFromConfig();
        if (isNew)
            nameStory();
        connect(mDevice->online, mDevice->account);
        save();
        note("starts");
    }

    void wakeUp()
    {
        connect(mDevice->online, mDevice->account);
        userData().mCloud.startAnew();
        note("wakes up");
    }

    void passTime(int mostSeconds)
    {
        mNow += 1 + roll(mostSeconds);
        cTimer::setClock(mNow + mDevice->clockError);
    }

    void connect(bool online, int account)
    {
        mDevice->online = online;
        mDevice->account = account;
        mDevice->wasOnline = false;
        set("network", online ? "on" : "off");
        set("player", getAccount(account));
        if (account == NOBODY)
            return;
        mDevice->person = account;
        userData().mCloud.startSync(); // which the sign-in calls
    }

    void visitMenu()
    {
        save();
        for (int answers = 0; answers < roll(3); answers++)
            cTaskManager::runMainThreadTasks();
        userData().mCloud.mergeCopy();
        if (chance(10))
            return; // and is perhaps killed before the save
        save();
        note("has been in the menu");
        if (const sStory story = readOwn(); chance(5) && (mDevice->account != NOBODY || isAuthor(story)))
            resetStory(story);
    }
    bool isAuthor(const sStory& story) const { return getAuthor(story) == mDevice->person; }

    void resetStory(const sStory& story)
    {
        if (isAuthor(story))
        {
            mPeople[mDevice->person].resets.insert(getName(story));
            mPeople[mDevice->person].furthest = {};
        }
        userData().restartActiveSlot();
        nameStory();
        save();
        note("has reset the story");
    }

    /// From the camp to the results.
    void playDay()
    {
        const sStory evening = readOwn();
        if (mDevice->wasOnline && !isReset(evening))
        {
            EXPECT_GE(getProgress(readCloud(mDevice->account)), getProgress(evening)) << "Not in the cloud: " << mDiary;
        }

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
        checkPay(readOwn());

        cTaskManager::runMainThreadTasks();
        if (const int id = game.getActiveMissionID(roll(cUserData::MISSION_SLOTS)); id >= 0)
            game.setMissionCounter(id, 0);
        const bool saved = chance(80); // or he is killed before
        if (saved)
            save();
        mDevice->wasOnline = saved && mDevice->online && mDevice->account != NOBODY && isAuthor(readOwn());
        note("has played a day");
    }

    void checkPay(const sStory& story) const
    {
        int missions = std::popcount(story.finishedMissions.bits);
        for (int chapter = 0; chapter < story.lastUnlockedMap; chapter++)
            missions += int(gameData().getMap(chapter)->mMissions.size());
        EXPECT_EQ(story.currency, missions * REWARD) << mDiary;
    }

    void checkStory(int device, int person)
    {
        begin(device, person);
        const sStory story = readOwn();
        EXPECT_TRUE(isAuthor(story)) << "Another's story: " << mDiary;
        EXPECT_GE(getProgress(story), mPeople[person].furthest) << "A lost story: " << mDiary;
        EXPECT_FALSE(isReset(story)) << "A reset was undone: " << mDiary;
    }

    const std::filesystem::path mCloudFolder = "/dev/shm/cloud_" + std::to_string(getpid()); // in memory

    std::mt19937 mDice;
    std::string mName, mDiary;
    std::array<sPerson, 2> mPeople;
    std::unique_ptr<sDevice[]> mDevices; // a phone for each, and the tablet
    sDevice* mDevice = nullptr;          // in somebody's hands
    int64_t mNow = 1'800'000'000;        // Unix seconds
    int mStories = 0;
};

} // namespace

TEST_F(Family, LosesNoStoryButByItsOwnPlayersReset)
{
    constexpr int FAMILIES = 500;
    const int first = GTEST_FLAG_GET(random_seed) * FAMILIES;
    for (int family = first; family < first + FAMILIES && !HasFailure(); family++)
        live(family);
}
