/*
 * Launches the game from nothing to watch how the first start measures the frame rate and picks a
 * level of detail from 0 to 3, and how a later start does without measuring. launch() replaces the
 * running game while the phone, and what is stored on it, stays. measure() then feeds frame times
 * until the boot creates the user data.
 */
#include "tests/support/GameFixture.h"

namespace
{

class SplashTest : public testing::Test
{
protected:
    void launch()
    {
        // The old game must be gone first: the assignment alone would build the new one beside it.
        mGame.reset();
        mGame = std::make_unique<cRunningGame>(320, 180);
    }
    /// Up to the boot, at that frame rate but for a few hiccups.
    void measure(float framesPerSecond)
    {
        for (int frame = 0; frame < 40 && !cSingleton<cUserData>::mSingleton; frame++)
        {
            // One frame in eight takes 0.09 s. At 60 frames a second the mean would be about 38.7,
            // which is level 1, while the usual frame gives level 3.
            mGame->setFrameTime(frame % 8 == 0 ? 0.09f : 1.0f / framesPerSecond);
            mGame->frame();
        }
    }
    static int detail() { return cSingleton<cApplication>::mSingleton->mLevelOfDetail; }

    cEngineLog mLog;
    cPhone mPhone;
    std::unique_ptr<cRunningGame> mGame;
};

TEST_F(SplashTest, TheUsualFrameChoosesTheLevelOfDetail)
{
    for (const auto& [framesPerSecond, level] :
         {std::pair{31.9f, 0}, {32.1f, 1}, {43.9f, 1}, {44.1f, 2}, {55.9f, 2}, {56.1f, 3}})
    {
        mGame.reset();
        // A new phone for each row, so that no stored level spares the measurement.
        cPhone another;
        launch();
        measure(framesPerSecond);
        EXPECT_EQ(detail(), level) << framesPerSecond;
    }
}

TEST_F(SplashTest, TheFirstStartLooksAsGoodAsTheSecond)
{
    const auto lookAtCorner = [&] {
        EXPECT_TRUE(mGame->waitUntil([&] { return mGame->getState() == "menu"; }, 1.0f));
        mGame->wait(2.0f);
        mGame->look();
        return int(mGame->look().rgba[0]); // where the vignette is darkest
    };
    launch();
    mGame->look();
    mGame->look(); // the measurement's own shader
    measure(60.0f);
    const int first = lookAtCorner();

    launch();
    EXPECT_NEAR(lookAtCorner(), first, 3);
}

TEST_F(SplashTest, AFirstStartThatDiesInTheBootIsFollowedByOneAtTheLowestDetail)
{
    launch();
    measure(60.0f);
    EXPECT_EQ(detail(), 3);
    EXPECT_NE(mLog.take().find("benchmark: 1500.0 fillscreen/sec\nset detail:3\n"), std::string::npos);

    // The first game got no further than the boot, so this one skips the measurement and takes
    // level 0.
    launch();
    EXPECT_TRUE(mGame->waitUntil([&] { return mGame->getState() == "menu"; }, 0.1f));
    EXPECT_EQ(detail(), 0);
    EXPECT_EQ(mLog.take().find("benchmark"), std::string::npos);
}

} // namespace
