#include "tests/game/app/states/StatesFixture.h"

#include <random>

namespace
{

/// Where the tapping begins.
struct sScreen
{
    const char* name;
    int chapter;                  // the story is complete at 8
    const char* mode;             // or null for the menu
    const char* button = nullptr; // that leads on from there
    const char* run = nullptr;    // the game state's parameter
};

std::ostream& operator<<(std::ostream& out, const sScreen& screen)
{
    return out << screen.name;
}

const sScreen SCREENS[] = {
    {"menu", 0, nullptr},
    {"settings", 1, nullptr, "SETTINGS"},
    {"comic", 0, PLAY_CAREER},
    {"garage", 1, PLAY_CAREER, "GO"},
    {"freeRoam", 8, PLAY_CAREER},
    {"timeTrialHub", 3, PLAY_KILLEMALL},
    {"survivalHub", 3, PLAY_SURVIVAL},
    {"day", 1, nullptr, nullptr, ""},
    {"convoy", 2, nullptr, nullptr, ""},
    {"defence", 4, nullptr, nullptr, ""},
    {"timeTrial", 3, nullptr, nullptr, "killemall"},
    {"survival", 3, nullptr, nullptr, "survival"},
};

/// A child has the phone: ten taps a second, ten minutes in all. `--gtest_random_seed` brings another child.
class RandomTaps : public StatesFixture, public testing::WithParamInterface<sScreen>
{
protected:
    static constexpr int TAPS = 6000 / std::size(SCREENS);

    void open(const sScreen& screen)
    {
        reach(std::min(screen.chapter, gameData().getNumMaps() - 1), screen.chapter == 0 ? 0 : 5);
        userData().setLastUnlockedMap(screen.chapter);
        userData().addCurrency(5000);
        if (screen.chapter > 0)
            userData().unlockKillemallMap(0);

        enter(screen);
        if (screen.button)
        {
            listen();
            follow(screen.button);
        }
    }

    void enter(const sScreen& screen)
    {
        if (screen.mode)
            play(screen.mode);
        else
            goTo(screen.run ? "game" : "menu", screen.run ? screen.run : "");
        settle();
    }
    /// The menu is where all ways end, and would get half of the taps. Nobody can leave it beneath its own popup.
    bool hasStrayed(const sScreen& screen) const
    {
        return (screen.mode || screen.run) && mGame->getState() == "menu" && !mGame->findWidget<cLoadingWindow>() &&
               !showsServices();
    }

    /// Every other tap is meant for a button, reachable or not: blind ones seldom get far.
    sGuiVec2 choosePoint()
    {
        const std::vector<const cButton*> buttons = mGame->findWidgets<cButton>();
        if (!buttons.empty() && mDice() % 2)
            return mGame->middleOf(*buttons[mDice() % buttons.size()]);
        return {float(mDice() % 960), float(mDice() % 540)};
    }

    void tapSomewhere()
    {
        const sGuiVec2 point = asksToQuit() ? mGame->middleOf(*mGame->findButton("NO")) : choosePoint();
        mRecord << mGame->getState() << " " << point.x << " " << point.y << std::endl;
        mGame->tap(point);
    }
    bool asksToQuit() const { return mGame->shows("DO YOU REALLY WANT TO QUIT?"); }
    bool showsServices() const { return mGame->shows("GAME SERVICES"); }

    /// As a grown-up would, up to the menu's last question.
    bool findWayOut()
    {
        for (int attempt = 0; attempt < 60 && !asksToQuit(); attempt++)
        {
            cButton* way = nullptr;
            for (const char* caption : {"OK", "CANCEL", "GOT IT", "TO CAMP", "BACK TO CAMP", "MENU"})
                way = way ? way : mGame->findButton(caption);
            if (way && mDice() % 4) // it may lie behind a window
                follow(way);
            else if (mGame->getState() == "cartoon" || showsServices()) // these go at a tap, but not by Back
                follow(sGuiVec2{200, 300});
            else
                pressKey(eGuiKey::Back);
        }
        return asksToQuit();
    }

    std::mt19937 mDice{uint32_t(GTEST_FLAG_GET(random_seed))};
    const std::string mRecordFile = testing::TempDir() + "taps_" + GetParam().name + ".txt"; // outlives a crash
    std::ofstream mRecord{mRecordFile};
};

TEST_P(RandomTaps, BreakNothingAndLeaveAWayOut)
{
    SCOPED_TRACE("the taps are in " + mRecordFile);
    mDice.discard(&*std::ranges::find(SCREENS, GetParam().name, &sScreen::name) - SCREENS);
    open(GetParam());
    for (int tap = 0; tap < TAPS; tap++)
    {
        tapSomewhere();
        if (hasStrayed(GetParam()))
            enter(GetParam());
    }

    settle();
    if (!findWayOut())
    {
        mGame->snapshot(std::string("trapped_") + GetParam().name);
        FAIL() << "trapped in " << mGame->getState();
    }
}

INSTANTIATE_TEST_SUITE_P(, RandomTaps, testing::ValuesIn(SCREENS), testing::PrintToStringParamName());

} // namespace
