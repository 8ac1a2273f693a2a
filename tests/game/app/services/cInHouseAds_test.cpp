/*
 * Downloads the list of advertised games and their images from a local server, and checks what
 * ends up in the cache. Each download() runs an update to its end; then describe() tells which
 * images are ready, the server which requests came, and listFiles() what was written. The cache
 * lasts within a test, so later downloads build on earlier ones.
 */
#include "game/app/services/cInHouseAds.h"

#include "game/app/services/addresses.h"
#include "tests/game/app/services/sPlainEngine.h"
#include "tests/support/EngineLog.h"
#include "tests/support/PromotionServer.h"

using namespace Zelk;

namespace
{

class cInHouseAdsTest : public testing::Test
{
protected:
    // Forgets earlier requests, so that a count taken afterwards covers this update alone. The
    // answers need the main thread's tasks to run, and the images need the engine's queue.
    void download()
    {
        mServer.takeRequests();
        mAds.start(PROMOTION_BASE_URL);
        ASSERT_TRUE(eventually([this] {
            cTaskManager::runMainThreadTasks();
            if (mAds.isListAnswered()) // or the images of the old list would race it
                mEngine.runQueue(0.01f);
            return mAds.getState() == cInHouseAds::Done;
        }));
    }

    /// The games' images; those that are not there stand in brackets.
    std::string describe() const
    {
        std::string text;
        for (const auto& game : mAds.getGames())
            text += game.imageReady ? game.img + " " : "(" + game.img + ") ";
        return text;
    }

    /// Everything on the phone but the journal.
    static std::set<std::string> listFiles()
    {
        std::set<std::string> names;
        for (const auto& entry : std::filesystem::recursive_directory_iterator(cPhone::getFolder()))
            if (entry.is_regular_file() && entry.path().filename() != "services.log")
                names.insert(entry.path().lexically_relative(cPhone::getFolder()));
        return names;
    }

    cPhone mPhone;
    sPlainEngine mEngine;
    cEngineLog mLog;
    cPromotionServer mServer;
    cInHouseAds mAds{"inhouseads.json"};
};

TEST_F(cInHouseAdsTest, WithoutAnAnswerThePackagedListServes)
{
    download();
    EXPECT_EQ(describe(), "tankranch.jpg lastdance.jpg dustrally.jpg "); // and not this game itself
    EXPECT_EQ(mServer.takeRequests().size(), 1u);
    EXPECT_EQ(mLog.take(), "");
}

TEST_F(cInHouseAdsTest, OnlyWhatIsMissingIsDownloadedAndOnlyWhatIsRightIsKept)
{
    // The list and three images make four requests. The forged b does not match its offer, so it
    // stays in brackets and is not stored.
    mServer.serveList({mServer.offer("a", "first"), mServer.offer("b", "second"), mServer.offer("c", "third")});
    mServer.serveFile("b", "forged");
    download();
    EXPECT_EQ(describe(), "a (b) c ");
    EXPECT_EQ(mServer.takeRequests().size(), 4u);
    EXPECT_EQ(listFiles(), (std::set<std::string>{"cache/a", "cache/c", "cache/inhouseads.json"}));

    // c is already there and a has changed, so only the list and a are fetched. The order follows
    // the new list.
    mServer.serveList({mServer.offer("c", "third"), mServer.offer("a", "repainted")});
    download();
    EXPECT_EQ(describe(), "c a ");
    EXPECT_EQ(mServer.takeRequests().size(), 2u);
    EXPECT_EQ(mPhone.read("cache/a"), "repainted");

    // The stored list and images serve when there is no network.
    mPhone.set("network", "off");
    download();
    EXPECT_EQ(describe(), "c a ");
}

TEST_F(cInHouseAdsTest, NamesNeverLeadOutOfTheCache)
{
    // Entries of the wrong type come first, then names that are empty, lead elsewhere, are far too
    // long or would overwrite the list itself. The good one stands last to show that none of them
    // stops the rest.
    std::vector<std::string> entries = {"7", "{}", R"({"img": {"a": 1}, "url": 3, "md5": []})"};
    for (const std::string& name :
         std::vector<std::string>{"", ".", "..", "../config.dat", "..\\\\x", "a/b", cPhone::getFolder() / "x",
                                  "inhouseads.json", std::string(5000, 'n')})
        entries.push_back(mServer.offer(name, "evil"));
    entries.push_back(mServer.offer("good", "banner"));
    const std::string list = mServer.serveList(entries);
    download();

    EXPECT_TRUE(describe().ends_with(") good "));
    EXPECT_EQ(listFiles(), (std::set<std::string>{"cache/good", "cache/inhouseads.json"}));
    EXPECT_EQ(mPhone.read("cache/inhouseads.json"), list);
}

TEST_F(cInHouseAdsTest, ABrokenListLeavesTheLastGoodOne)
{
    const std::string good = mServer.serveList({mServer.offer("good", "banner")});
    download();

    std::vector<std::string> broken = {"<html>Sign in to the hotel's network</html>", R"({"games": []})",
                                       R"({"games": 5})", std::string(100000, '['), std::string(50, '\0')};
    // Every shorter beginning of the good list is tried as well, from nothing up to all but its
    // last character.
    for (size_t length = 0; length < good.size(); length++)
        broken.push_back(good.substr(0, length));
    for (const std::string& list : broken)
    {
        mServer.serveFile("inhouseads.json", list);
        download();
        ASSERT_EQ(describe(), "good ") << list.substr(0, 200);
        ASSERT_EQ(mPhone.read("cache/inhouseads.json"), good);
    }
}

TEST_F(cInHouseAdsTest, NumbersAreReadFromWhateverStandsThere)
{
    // Text "3" reads as 3, 3.9 is cut to 3, an object gives 0 and a missing number gives 1. The
    // cross fade of 2 is not below the total time of 2.00, which is logged.
    const std::string list = R"({"games": [{"frames": "3"}, {"frames": 3.9}, {"frames": {}}, {"crossFadeTime": 2}]})";
    mAds.parseJson(list.data(), unsigned(list.size()));
    std::vector<int> frames;
    for (const auto& game : mAds.getGames())
        frames.push_back(game.frames);
    EXPECT_EQ(frames, (std::vector{3, 3, 0, 1}));
    EXPECT_NE(mLog.take().find("crossFadeTime < totalAnimTime  (2.00 < 2.00)"), std::string::npos);
}

} // namespace
