/*
 * Opens the game's windows at three screen shapes and checks their layout: captions fit their
 * buttons, buttons stay on the screen, texts do not lie on each other. check() has checkTree()
 * walk a window's visible widgets and collect the boxes of texts and buttons in screen space, then
 * compares these in pairs. The tests store long numbers, long names or late stages of the story
 * first, since these make the texts grow, and then go from window to window.
 */
#include "engine/gui/widgets/cScrollArea.h"
#include "game/app/windows/cCreditsWindow.h"
#include "game/app/windows/cCustomizeControlsWindow.h"
#include "game/app/windows/cGarageWindow.h"
#include "game/app/windows/cMainMenuWindow.h"
#include "game/app/windows/cMissionWindow.h"
#include "game/app/windows/cSettingsWindow.h"
#include "game/app/windows/cStatisticsWindow.h"
#include "tests/game/app/windows/WindowsFixture.h"

namespace
{

struct sShape
{
    const char* name;
    int width, height;
};

/// The windows with the game's own records, on screens of every shape.
class WindowLayoutTest : public WindowsFixture, public testing::WithParamInterface<sShape>
{
protected:
    // Boots at the size of the parameter through start() and does not call the SetUp() of
    // WindowsFixture. The phone is set first, so the first start already finds the network off.
    void SetUp() override
    {
        mPhone.set("network", "off");
        mPackages.clear();
        start();
    }
    // Menu calls this again in mid-test to boot from what it has saved, so the frame time is set
    // here, after each boot.
    void start()
    {
        boot(GetParam().width, GetParam().height);
        mGame->setFrameTime(0.05f);
    }

    struct sBox
    {
        bool holds(const sBox& other) const { return isInBox(other.min, min, max) && isInBox(other.max, min, max); }
        // Strictly less, so neighbours that share an edge do not meet: a box ending at x = 100 and
        // one starting there give 100 < 100, which is false.
        bool meets(const sBox& other) const
        {
            return min.x < other.max.x && other.min.x < max.x && min.y < other.max.y && other.min.y < max.y;
        }

        sGuiVec2 min, max;
        std::string text = "";
    };
    // The inset is taken off at both ends before the conversion: a text 30 high with an inset of 7
    // counts from 7 to 23. The corners are sorted afterwards, since a mirrored widget swaps them.
    static sBox boxOf(const cWidget* widget, sGuiVec2 inset = {})
    {
        const sGuiVec2 a = widget->convertToWorldSpace(inset),
                       b = widget->convertToWorldSpace(widget->getContentSize() - inset);
        return {{std::min(a.x, b.x), std::min(a.y, b.y)},
                {std::max(a.x, b.x), std::max(a.y, b.y)},
                std::string(cRunningGame::textOf(*widget))};
    }

    /// Buttons are on the screen and wider than their captions; texts stay on what carries them.
    static void checkTree(const cWidget* widget, std::vector<sBox>& taken)
    {
        constexpr float RIM = 8.0f, LEADING = 7.0f; // what a line's box has above and below its letters
        // A hidden widget takes its whole branch out of the check.
        if (!widget->getVisible())
            return;
        const std::string text(cRunningGame::textOf(*widget));
        const sBox screen = {{-1, -1}, guiManager().getWindowSize() + sGuiVec2{1, 1}};
        if (dynamic_cast<const cButton*>(widget))
        {
            // Measures the caption by itself: a button 200 wide has room for 200 - 2 * 8 = 184.
            const shared_ptr<cLabel> caption = new cLabel(text.c_str(), FONT_BILLBOARD);
            EXPECT_LE(caption->getContentSize().x, widget->getContentSize().x - 2 * RIM) << text;
            if (screen.meets(boxOf(widget))) // arrows wait outside
            {
                EXPECT_TRUE(screen.holds(boxOf(widget, {RIM, RIM}))) << "button " << widget->getTag();
            }
            // A button with children is left out here, because texts on it are visited as children
            // and would lie on its box.
            if (!text.empty() && widget->getChildCount() == 0)
                taken.push_back(boxOf(widget));
        }
        else if (!text.empty())
        {
            const sBox box = boxOf(widget, {0, LEADING}), ground = boxOf(widget->getParent());
            if (dynamic_cast<const cImageWidget*>(widget->getParent()))
            {
                EXPECT_TRUE(box.min.x >= ground.min.x && box.max.x <= ground.max.x) << text;
            }
            taken.push_back(box);
        }
        for (size_t i = 0; i < widget->getChildCount(); i++)
            checkTree(widget->getChild(i), taken);
    }

    // Each pair is compared once, as j stays below i. If the window was not found, ASSERT_TRUE
    // returns only from here and the calling test goes on.
    static void check(const cWidget* window)
    {
        ASSERT_TRUE(window);
        std::vector<sBox> taken;
        checkTree(window, taken);
        for (size_t i = 0; i < taken.size(); i++)
            for (size_t j = 0; j < i; j++)
                EXPECT_FALSE(taken[i].meets(taken[j])) << taken[i].text << " lies on " << taken[j].text;
    }
    void check(const cWidget* window, const std::string& name)
    {
        SCOPED_TRACE(name);
        check(window);
        // Pictures are taken only if the variable is set, and are named by window and shape, such
        // as main_4x3.
        if (getenv("WRECKHAVEN_PICTURES"))
            mGame->snapshot(name + "_" + GetParam().name);
    }
};

TEST_P(WindowLayoutTest, Menu)
{
    openMenu();
    check(find<cMainMenuWindow>(), "main");
    press(button<cMainMenuWindow>(cMainMenuWindow::GameServices));
    check(guiRoot()->getChildByTag(cMainMenuWindow::ServicesPopup), "services");
    // The first Back closes the popup, the second asks whether to quit.
    pressBack();
    pressBack();
    check(find<cMessageBox>(), "exit");
    press("NO");

    for (int statistic = 0; statistic < eStatistic::FinishedOnDay; statistic++)
        userData().countStatistic(eStatistic::Enum(statistic), 888888);
    press("STATISTICS");
    check(find<cStatisticsWindow>(), "statistics");
    pressBack();

    press("SETTINGS");
    check(find<cSettingsWindow>(), "settings");
    press("RESET STORY");
    check(find<cMessageBox>(), "reset");
    press("CANCEL");
    press(button<cSettingsWindow>(cSettingsWindow::Controls));
    check(find<cCustomizeControlsWindow>(), "controls");
    pressBack();
    press("CREDITS");
    find<cScrollArea>()->setVirtualPosition({0, -780});
    check(find<cCreditsWindow>(), "credits");
    pressBack();
    pressBack();
    press("PLAY");
    check(find<cMainMenuWindow>(), "modes");

    mPhone.set("country", "DE");
    userData().mAdConsent = true;
    // Written out before start() boots again, so that the consent is still there and the settings
    // offer WITHDRAW.
    app().saveConfig();
    start();
    openMenu();
    press("SETTINGS");
    check(find<cSettingsWindow>(), "settings_consent");
    press("WITHDRAW");
    check(find<cMessageBox>(), "withdraw");
}

TEST_P(WindowLayoutTest, Garage)
{
    using namespace eWidgetID;
    userData().unlockWeapon(eWeaponID::MachineGun);
    userData().setCurrentWeapon(eVehicleID::Buggy, eWeaponID::MachineGun);
    userData().setWeaponUpgradeLevel(eWeaponID::MachineGun, 2);
    userData().setVehicleUpgradeLevel(eVehicleID::Buggy, eTuningType::Engine, 3);
    userData().addCurrency(150);
    openGarage();
    mGame->wait(SETTLE_TIME);
    check(find<cGarageWindow>(), "garage");

    for (eWidgetID::Enum id : PARTS)
    {
        press(button<cGarageWindow>(id));
        mGame->wait(1.5f);
        check(find<cGarageWindow>()->getChildByTag(id), "upgrade" + std::to_string(id));
        // Only the Weapon panel is leafed through; for the other parts the condition is null at
        // once. The loop ends when no NextWeapon button is found any more.
        while (cButton* next = id == Weapon ? button<cGarageWindow>(NextWeapon) : nullptr)
        {
            press(next);
            check(find<cGarageWindow>()->getChildByTag(id), "weapon_locked");
        }
        pressBack();
    }
    press(button<cGarageWindow>(Weapon));
    press("UPGRADE");
    mGame->wait(4.0f);
    check(find<cMessageBox>(), "nope");
    pressBack();
    pressBack();

    mGame->wait(1.0f);
    while (cButton* next = button<cGarageWindow>(NextVehicle))
    {
        press(next);
        check(find<cGarageWindow>(), "vehicle_locked");
    }
}

TEST_P(WindowLayoutTest, CampAndHubsWithLongNamesAndNumbers)
{
    // Camp and hubs are found by their Back button, whose parent is taken as the window to check.
    const auto screen = [] {
        return cRunningGame::findWidget<cButton>([](const cButton& each) { return each.mKeyCode == eGuiKey::Back; })
            ->getParent();
    };
    int longest = 0;
    for (int chapter = 0; chapter < gameData().getNumMaps(); chapter++)
        if (gameData().getMap(chapter)->mName.size() > gameData().getMap(longest)->mName.size())
            longest = chapter;
    userData().setLastUnlockedMap(longest);
    userData().setCurrentMap(longest);
    while (userData().getCurrentDay() < 188)
        userData().nextDay();
    userData().addCurrency(888888);
    goTo("base");
    check(screen(), "camp");

    userData().unlockKillemallMap(0);
    userData().setKillemallResults(0, 2, 888.88f, false);
    userData().setSurvivalResults(0, 88, 888888, false);
    for (const char* hub : {"killemallbase", "survivalbase"})
    {
        goTo(hub);
        check(screen(), hub);
    }
}

TEST_P(WindowLayoutTest, EveryMessageOfTheStory)
{
    constexpr float ABOVE_REWARD = 168.0f, REWARD_WIDTH = 360.0f, OBJECTIVE_WIDTH = 400.0f;
    openCamp();
    mGame->wait(7.0f);
    check(find<cMissionWindow>(), "conversation");
    goTo("test run");

    for (int chapter = 0; chapter < gameData().getNumMaps(); chapter++)
    {
        userData().setLastUnlockedMap(chapter);
        userData().setCurrentMap(chapter);
        // Each round marks the missions in the slots as done and lets a new window thank for them
        // and bring the next; if none were brought, this loop would not end.
        while (!userData().hasFinishedAllMission())
        {
            for (int slot = 0; slot < cUserData::MISSION_SLOTS; slot++)
                if (const int id = userData().getActiveMissionID(slot); id != sMission::NONE)
                    userData().setMissionCounter(id, 0);

            const shared_ptr<cMissionWindow> window = new cMissionWindow;
            window->show();
            while (window->getChildByTag(cMissionWindow::Dimmer))
            {
                const auto size = [&](int tag) { return window->getChildByTagRec(tag)->getContentSize(); };
                SCOPED_TRACE(read(window.get()));
                EXPECT_LE(size(cMissionWindow::Speech).y, ABOVE_REWARD);
                EXPECT_LE(size(cMissionWindow::RewardLine).x, REWARD_WIDTH);
                for (int slot = 0; slot < cUserData::MISSION_SLOTS; slot++)
                    EXPECT_LE(button<cMissionWindow>(cMissionWindow::FirstSlot + slot)
                                  ->getChildByTag(cMissionWindow::Objective)
                                  ->getContentSize()
                                  .x,
                              OBJECTIVE_WIDTH);
                // The tap completes the typed text, so that OK goes on to the next message. A
                // missing OK ends the test instead of repeating the loop forever.
                mGame->tap(sGuiVec2{1, 1});
                ASSERT_TRUE(mGame->tapButton("OK"));
            }
            window->removeFromParent();
        }
    }
}

// The names become part of the test names, as in Shapes/WindowLayoutTest.Menu/4x3, where only
// letters, digits and underscores are allowed, so a shape cannot be written with a colon.
INSTANTIATE_TEST_SUITE_P(Shapes, WindowLayoutTest,
                         testing::Values(sShape{"4x3", 1024, 768}, sShape{"16x9", 1280, 720},
                                         sShape{"20x9", 1280, 576}),
                         [](const auto& info) { return info.param.name; });

} // namespace
