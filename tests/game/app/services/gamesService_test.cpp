/*
 * Exercises sign-in, scores, cloud blobs, leaderboard queries and match delegates against the
 * phone's game service. Handlers write what they hear into one string, which takeEvents() compares
 * and empties after letting the phone answer. What reached the service is read from the phone's
 * files and journal.
 */
#include "game/app/services/cCloudSave.h"
#include "game/app/services/cSGLeaderboardQuery.h"
#include "game/app/services/cSocialGaming.h"
#include "game/app/services/cTurnBasedMatch.h"

#include "tests/game/app/services/sPlainEngine.h"
#include "tests/support/Phone.h"

using namespace Zelk;

namespace
{

class GamesServiceTest : public testing::Test, public cWeakPtrBase
{
public:
    void onSignedIn() { mEvents += "signed in;"; }
    // Null data is written apart from an empty blob, because the two mean different things:
    // unreadable and never saved.
    void onLoaded(bool success, cCloudSaveData* data, cSmartPtrBase*)
    {
        mEvents += (success ? "loaded " : "failed ") + (data ? '"' + data->mData + '"' : "null") + ";";
    }
    void onSaved(bool success, cSmartPtrBase*) { mEvents += success ? "saved;" : "not saved;"; }
    void onQueryFinished(cSGLeaderboardQuery* query)
    {
        mEvents += std::to_string(query->getEntries().size()) + " rows;";
    }
    void onMatch(cTurnBasedMatch* match) { mEvents += match->getID() + ";"; }

protected:
    void load(const char* name = "blob") { mCloud.loadData(name, {this, &GamesServiceTest::onLoaded}, nullptr); }
    void save(std::string_view bytes, cSmartPtrBase* context = nullptr)
    {
        mCloud.saveData("blob", bytes.data(), unsigned(bytes.size()), {this, &GamesServiceTest::onSaved}, context);
    }

    // Fails if anything was raised before the answers were taken, then hands over the events and
    // clears them.
    std::string takeEvents()
    {
        EXPECT_EQ(mEvents, "") << "raised before the main thread took the answers";
        mPhone.answer();
        return std::exchange(mEvents, "");
    }

    cPhone mPhone;
    cCloudSave mCloud{"salt"};
    std::string mEvents;
};

TEST_F(GamesServiceTest, APlayerAnnouncedBeforeAnybodyListensIsNotMissed)
{
    // The sign-in is announced before the handler is added, yet its event still arrives with the
    // next answers.
    mPhone.set("answers", "inside");
    cSocialGaming service;
    service.mSignedInEvent.addHandler({this, &GamesServiceTest::onSignedIn}, this);
    EXPECT_EQ(takeEvents(), "signed in;");
    EXPECT_STREQ(service.getLoggedInPlayerID(), "local");

    mPhone.set("answers", "thread");
    mPhone.set("player", "none");
    EXPECT_STREQ(service.getLoggedInPlayerID(), "");
    // Two players in a row raise two events, and the name is that of the last one.
    mPhone.set("player", "ann");
    mPhone.set("player", "bob");
    EXPECT_EQ(takeEvents(), "signed in;signed in;");
    EXPECT_STREQ(service.getLoggedInPlayerName(), "bob");
}

TEST_F(GamesServiceTest, ScoresAchievementsAndScreensReachTheService)
{
    cSocialGaming service;
    service.setHighScore("race", 612, eSGLeaderboardScoreFormat::Milliseconds);
    // Formats outside the known ones must send nothing, or the 612 below would have become 1.
    for (const int unknown : {-1, 2})
        service.setHighScore("race", 1, eSGLeaderboardScoreFormat::Enum(unknown));
    service.updateAchievement("kills", 7);
    service.unlockAchievement("first");
    mPhone.answer();
    EXPECT_EQ(mPhone.read("cloud/local/scores/race"), "612");
    EXPECT_EQ(mPhone.read("cloud/local/counters/kills"), "7");
    EXPECT_EQ(mPhone.read("cloud/local/unlocks/first"), "1");

    mPhone.takeJournal();
    for (const int screen : {0, 1, 2, 7})
        service.showDashboard(eSGScreen::Enum(screen));
    EXPECT_EQ(mPhone.takeJournal(), "showLeaderboards\nshowAchievements\nshowSignIn\nshowGPlaySettings\n");
}

TEST_F(GamesServiceTest, EachPlayerGetsHisOwnBlobBack)
{
    for (const char* answers : {"thread", "inside"})
    {
        mPhone.set("answers", answers);
        // Each round has its own player, so its first load finds an empty blob even though the
        // round before has saved one.
        mPhone.set("player", answers);
        load();
        save("coins");
        load();
        load("other");
        EXPECT_EQ(takeEvents(), R"(loaded "";saved;loaded "coins";loaded "";)") << answers;
    }
    // The data is stored as it is, with 32 characters after it that the next test also damages one
    // by one.
    EXPECT_EQ(mPhone.read("cloud/thread/blob"), "coins3bd3378834055d85b8914643f27f6a6e");
}

TEST_F(GamesServiceTest, ABlobThatCannotBeReadIsNotTakenForNone)
{
    save("coins");
    takeEvents();
    const std::string good = mPhone.read("cloud/local/blob");
    for (size_t i = 0; i < good.size(); i++)
    {
        // Turns one bit in each place, which for a letter only changes its case. The second form
        // cuts the blob after that place and adds an x; at the last place it is the whole blob
        // with an x too many.
        std::string flipped = good;
        flipped[i] ^= 0x20;
        for (const std::string& damaged : {flipped, good.substr(0, i + 1) + "x"})
        {
            std::ofstream(mPhone.getFolder() / "cloud/local/blob") << damaged;
            load();
            EXPECT_EQ(takeEvents(), "loaded null;") << damaged;
        }
    }

    // Without a network the load fails, which differs from a load that succeeds with unreadable
    // data.
    mPhone.set("network", "off");
    load();
    save("more");
    EXPECT_EQ(takeEvents(), "failed null;not saved;");
}

TEST_F(GamesServiceTest, ARequestHoldsItsContextUntilTheAnswer)
{
    const shared_ptr<cEventParam<int>> context = new cEventParam(1);
    save("coins", context.get());
    // One reference is the test's and one the request's, which it gives up once answered.
    EXPECT_EQ(context->getRefCount(), 2);
    takeEvents();
    EXPECT_EQ(context->getRefCount(), 1);
}

TEST_F(GamesServiceTest, AQueryThatNobodyHoldsStillEnds)
{
    sPlainEngine engine;
    // The test keeps only a plain pointer, so the query has to last until its event without an
    // owner here.
    auto* query = new cSGLeaderboardQuery("race");
    query->mFinishedEvent.addHandler({this, &GamesServiceTest::onQueryFinished}, this);
    EXPECT_TRUE(query->start());
    EXPECT_FALSE(query->start());
    // Nothing may come after 1.9 seconds, and the event is there by 2.1. With no rows it still has
    // to be raised.
    engine.runQueue(1.9f);
    EXPECT_EQ(takeEvents(), "");
    engine.runQueue(0.2f);
    EXPECT_EQ(takeEvents(), "0 rows;");
}

TEST_F(GamesServiceTest, AMatchsDelegateIsCalledOnce)
{
    // An empty delegate gets the number 0, which no real request should share.
    EXPECT_EQ(addDelegate({}), 0);
    const int request = addDelegate({this, &GamesServiceTest::onMatch});
    // A null match neither calls the delegate nor uses it up, "duel" does both, and "again" finds
    // nobody.
    for (const char* match : {(const char*)nullptr, "duel", "again"})
        callAndDeleteDelegate(request, match);
    EXPECT_EQ(mEvents, "duel;");
}

} // namespace
