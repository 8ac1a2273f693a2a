/*
 * Tests the window with our own games against a local promotion server that hands out lists and
 * generated pictures. A test usually sets the list, opens the window a day later, lets the
 * downloads finish and then reads the colour on the screen or the journal of the phone. Pictures
 * of plain colours make it possible to tell from one pixel which banner or frame is shown. The
 * server can hold back its answers, which separates opening the window from the arrival of the
 * list.
 */
#include "game/app/windows/cInHouseAdsWindow.h"

#include "engine/core/cTimer.h"
#include "engine/gui/widgets/cScrollArea.h"
#include "game/app/services/cAdvertising.h"
#include "tests/support/GameFixture.h"
#include "tests/support/PromotionServer.h"

namespace
{

using sPixel = sPicture::sPixel;
constexpr sPixel RED = {255, 0, 0}, GREEN = {0, 255, 0}, BLUE = {0, 0, 255};

/// A PNG of squares side by side.
std::string makePicture(std::initializer_list<sPixel> colors, int side = 16)
{
    // Three bytes per pixel, row by row from the top. Three colours with a side of 16 give a
    // picture of 48 by 16.
    std::vector<uint8_t> pixels;
    for (int row = 0; row < side; row++)
        for (const sPixel& color : colors)
            for (int column = 0; column < side; column++)
                pixels.insert(pixels.end(), {uint8_t(color.r), uint8_t(color.g), uint8_t(color.b)});
    std::string file;
    const auto append = [](void* to, void* bytes, int size) {
        static_cast<std::string*>(to)->append(static_cast<char*>(bytes), size);
    };
    // The writer hands over the file through the callback, which appends each piece. A stride of 0
    // stands for rows without gaps.
    stbi_write_png_to_func(append, &file, side * int(colors.size()), side, 3, pixels.data(), 0);
    return file;
}

class cInHouseAdsWindowTest : public GameFixture
{
protected:
    static cInHouseAds& ads() { return *cSingleton<cInHouseAds>::mSingleton; }
    // Null without a window as well, so a test can also ask this after closing it.
    static cWidget* find(int tag)
    {
        cWidget* window = cRunningGame::findWidget<cInHouseAdsWindow>();
        return window ? window->getChildByTag(tag) : nullptr;
    }
    // Needs an open window with its banners in place. A game whose picture was refused has no
    // banner and gives null.
    static cWidget* banner(int game)
    {
        return find(cInHouseAdsWindow::Banners)->getChildByTag(cInHouseAdsWindow::FirstGame + game);
    }

    void open()
    {
        advertising().showOurGames();
        mGame->wait(0.4f);
    }
    void close()
    {
        mGame->key(eGuiKey::Back, true);
        mGame->key(eGuiKey::Back, false);
        mGame->frame();
        EXPECT_FALSE(find(cInHouseAdsWindow::Exit));
    }

    /// The game's clock stands still meanwhile, so a slow machine runs into no timeout.
    void finishDownloads()
    {
        // No frames run in this loop, so it has to work off the main thread's tasks and the
        // engine's queue itself; otherwise no download would ever be reported as done. It ends
        // once the list is answered and no picture is due or under way.
        ASSERT_TRUE(eventually([] {
            cTaskManager::runMainThreadTasks();
            cRunningGame::engine().mMainQueue.process(0.001f);
            return ads().isListAnswered() && ads().getState() != cInHouseAds::ReadyForImage &&
                   ads().getState() != cInHouseAds::WaitingForImage;
        }));
        mGame->frame();
    }
    void openAfresh()
    {
        // 86400 seconds are one day, after which the list is due again. The server is held until
        // the window is open, so the new list always reaches an open window.
        cTimer::advanceClock(86400);
        mServer.hold(true);
        open();
        mServer.hold(false);
        finishDownloads();
    }

    sPixel colorOf(int game)
    {
        const sPicture picture = mGame->look();
        const sGuiVec2 middle = mGame->middleOf(*banner(game));
        // Rows of the picture count from the top, the GUI's y from the bottom: in a picture 1000
        // high, y = 700 is row 300.
        return picture.at(int(middle.x), picture.height - int(middle.y));
    }
    std::string tapBanner(int game)
    {
        // Drops older entries, so what is returned comes from this tap.
        mPhone.takeJournal();
        mGame->tap(banner(game));
        return mPhone.takeJournal();
    }

    cPromotionServer mServer;
};

TEST_F(cInHouseAdsWindowTest, TheListIsAskedForOnceADay)
{
    open();
    finishDownloads();
    mGame->snapshot("inhouseads");
    EXPECT_EQ(mServer.takeRequests().size(), 1u);
    EXPECT_FALSE(find(cInHouseAdsWindow::Indicator)->getVisible());

    const sGuiVec2 large = banner(0)->getPosition(), upper = banner(1)->getPosition(), lower = banner(2)->getPosition();
    // Game 0 stands on the left; games 1 and 2 form a column to its right, with 1 level with 0 and
    // 2 below it.
    EXPECT_TRUE(upper.x > large.x && upper.y == large.y && lower.x == upper.x && lower.y < upper.y);

    close();
    // Some time after closing, the pictures must have left the GUI's memory.
    mGame->wait(0.7f);
    EXPECT_FALSE(cSingleton<cGuiManager>::mSingleton->findResource(eGuiResourceType::Image,
                                                                   "images/ourgames/inhouseads/tankranch.jpg"));
    mPhone.takeJournal();
    open();
    // On the same day the banners are there at once, without the waiting sign and without a new
    // entry in the phone's journal.
    EXPECT_TRUE(banner(2) && !find(cInHouseAdsWindow::Indicator));
    EXPECT_EQ(mPhone.takeJournal(), "");
}

TEST_F(cInHouseAdsWindowTest, FramesFadeIntoEachOther)
{
    mServer.serveList({mServer.offer("show.png", makePicture({RED, GREEN, BLUE}),
                                     R"("frames": 3, "frameWidth": 16, "frameHeight": 16)")});
    openAfresh();
    // The waits add up. The second one ends in the middle of a fade, half red and half green,
    // which gives 128, 128, 0. After blue, the last frame, red comes round again.
    for (const auto& [seconds, color] :
         {std::pair{1.4f, RED}, {0.32f, {128, 128, 0}}, {0.5f, GREEN}, {2.0f, BLUE}, {2.0f, RED}})
    {
        mGame->wait(seconds);
        const sPixel seen = colorOf(0);
        EXPECT_TRUE(seen.isNear(color, 25)) << seen << " for " << color;
    }
}

TEST_F(cInHouseAdsWindowTest, ANewPictureReplacesTheOldOneOfItsName)
{
    // The file name stays the same on both days, so a picture kept under that name must give way
    // to the new one.
    for (const sPixel& color : {RED, BLUE})
    {
        mServer.serveList({mServer.offer("game.png", makePicture({color}))});
        openAfresh();
        EXPECT_TRUE(colorOf(0).isNear(color)) << color;
        close();
    }
    open();
    // The textures are lost with the context, and the picture that is loaded again must be the
    // blue one too.
    mGame->loseGraphicsContext();
    EXPECT_TRUE(colorOf(0).isNear(BLUE));
    mLog.take();
}

TEST_F(cInHouseAdsWindowTest, ATapOpensTheGameThatIsShownWhenTheListComesLate)
{
    mServer.serveList({mServer.offer("new.png", makePicture({RED}))});
    mServer.hold(true);
    open();
    // The sign still turns after 9 s and has given up by 12 s, although the server hasn't
    // answered.
    mGame->wait(9.0f);
    EXPECT_TRUE(find(cInHouseAdsWindow::Indicator)->getVisible());
    mGame->wait(3.0f);
    EXPECT_FALSE(find(cInHouseAdsWindow::Indicator)->getVisible());

    mServer.hold(false);
    finishDownloads();
    // The late list has a single game, yet the open window keeps the games it already shows: the
    // third banner still leads to its own game.
    EXPECT_EQ(ads().getGames().size(), 1u);
    EXPECT_TRUE(tapBanner(0).ends_with("/tankranch\n"));
    EXPECT_TRUE(tapBanner(2).ends_with("/dustrally\n"));
}

TEST_F(cInHouseAdsWindowTest, RebuildingKeepsThePlaceAndDecodesNothing)
{
    std::vector<std::string> entries;
    for (int i = 0; i < 12; i++)
        entries.push_back(mServer.offer(std::to_string(i), makePicture({GREEN})));
    mServer.serveList(entries);
    openAfresh();
    mGame->findWidget<cScrollArea>()->setVirtualPosition({300, 0});

    // Spoils the stored file of banner 5. If rebuilding read it again, the green picture would be
    // lost.
    std::ofstream(mPhone.getFolder() / "cache/5") << "no picture any more";
    mGame->findWidget<cInHouseAdsWindow>()->refreshGames();
    EXPECT_EQ(mGame->findWidget<cScrollArea>()->getVirtualPosition().x, 300.0f);
    EXPECT_TRUE(colorOf(5).isNear(GREEN));
    EXPECT_EQ(tapBanner(5), "OpenURL https://games.example/5\n");
}

TEST_F(cInHouseAdsWindowTest, GoodBannersStayAmongHostileOnes)
{
    const std::string picture = makePicture({RED, GREEN});
    std::string enormous = picture;
    // A PNG has its width at byte 16, after the signature (8), the chunk length (4) and type (4),
    // and its height right behind. Both are big-endian, and 0x4000 is 16,384. The length 8 is
    // given because the text contains zero bytes.
    enormous.replace(16, 8, "\0\0\x40\0\0\0\x40\0", 8); // 16,384 pixels each way

    std::vector<std::string> entries = {
        mServer.offer("page", "<html>"),
        mServer.offer("enormous", enormous),
        mServer.offer("flat", picture, R"("frames": 2, "frameHeight": 0)"),
        mServer.offer("thin", picture, R"("frames": 0, "frameWidth": -5)"),
        mServer.offer("endless", picture, R"("frames": 2, "frameWidth": 1000000, "frameHeight": 1)"),
        mServer.offer("line", picture, R"("frames": 2, "frameWidth": 32, "frameHeight": 1)"),
        mServer.offer("pnm", "P6 4096 4096 65535\n"),
        mServer.offer("..", picture),
    };
    // The entries up to here must get no banner. For those added below, no banner is checked
    // except the last; they just must not disturb it.
    const int refused = int(entries.size());
    for (const char* members : {R"("totalAnimTime": 0)", R"("totalAnimTime": -1)", R"("totalAnimTime": 1e-30)",
                                R"("totalAnimTime": "nan")", R"("crossFadeTime": "nan")"})
        entries.push_back(mServer.offer(
            "odd", picture, std::string(R"("frames": 2147483647, "frameWidth": 16, "frameHeight": 16, )") + members));
    // The same picture cut off after every possible number of bytes.
    for (size_t length = 1; length < picture.size(); length++)
        entries.push_back(mServer.offer("cut" + std::to_string(length), picture.substr(0, length)));
    entries.push_back(mServer.offer("good", makePicture({BLUE})));
    mServer.serveList(entries);
    openAfresh();
    mGame->wait(0.2f);

    for (int game = 0; game < refused; game++)
        EXPECT_FALSE(banner(game)) << entries[game];
    const int good = int(entries.size()) - 1;
    // Scrolls to the last banner first, as its colour can only be read on the screen.
    mGame->findWidget<cScrollArea>()->setVirtualPosition({banner(good)->getPosition().x, 0});
    EXPECT_TRUE(colorOf(good).isNear(BLUE));
    EXPECT_NE(mLog.take().find("Invalid or missing image file: enormous"), std::string::npos);
}

TEST_F(cInHouseAdsWindowTest, HugeBannersEatNeitherTheMemoryNorTheOthersPlace)
{
    const std::string huge = makePicture({RED}, 2048);
    // The first huge picture is accepted and the second, though the same, is refused. The smaller
    // one after it must still get its place.
    mServer.serveList(
        {mServer.offer("huge", huge), mServer.offer("toomuch", huge), mServer.offer("good", makePicture({BLUE}, 512))});
    openAfresh();
    mGame->snapshot("huge_banners");

    EXPECT_TRUE(banner(0));
    EXPECT_FALSE(banner(1));
    EXPECT_TRUE(banner(2));
    EXPECT_EQ(mLog.take(), "Invalid or missing image file: toomuch\n");
}

} // namespace
