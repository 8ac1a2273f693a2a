#include "platform/director/cGameControllers.h"
#include "tests/platform/director/journal.h"

#include <gtest/gtest.h>

using Controllers = cGameControllers;

TEST(cGameControllers, ButtonsDependOnTheKindOfController)
{
    struct
    {
        int androidKey;
        const char* journal;
        const char* journalOfKind1;
    } const cases[] = {
        {96, "13:7=1", "13:7=12"}, {100, "13:7=13", "13:7=2"}, {19, "13:7=5", "13:7=5"},
        {82, "", "13:7=14"},       {188, "", "13:7=15"},       {110, "", ""},
    };
    for (const auto& [key, journal, journalOfKind1] : cases)
    {
        Controllers controllers;
        controllers.setButton(7, 0, key, true);
        EXPECT_EQ(takeJournal(), journal) << key;
        controllers.setButton(7, 1, key, true);
        EXPECT_EQ(takeJournal(), journalOfKind1) << key;
    }
}

TEST(cGameControllers, TheHatPressesButtons)
{
    constexpr int SIDEWAYS = 15, UPRIGHT = 16;
    Controllers controllers;
    controllers.connect(7, 0);
    takeJournal();

    controllers.setAxis(7, SIDEWAYS, -1.0f);
    controllers.setAxis(7, SIDEWAYS, -1.0f);
    EXPECT_EQ(takeJournal(), "13:7=3");
    controllers.setAxis(7, SIDEWAYS, 1.0f);
    EXPECT_EQ(takeJournal(), "14:7=3 13:7=4");
    controllers.setAxis(7, UPRIGHT, -1.0f);
    controllers.setAxis(7, SIDEWAYS, 0.0f);
    EXPECT_EQ(takeJournal(), "13:7=5 14:7=4");
}

TEST(cGameControllers, SticksPointUpAndForgetWhoLeft)
{
    Controllers controllers;
    controllers.connect(7, 0);
    controllers.setAxis(7, 1, -0.75f);
    controllers.setAxis(7, 22, 0.5f); // brake
    EXPECT_EQ(controllers.getAxisValue(7, Controllers::LeftY), 0.75f);
    EXPECT_EQ(controllers.getAxisValue(7, Controllers::RightTrigger), 0.5f);
    EXPECT_EQ(controllers.getAxisValue(8, Controllers::LeftY), 0.0f);
    EXPECT_EQ(controllers.getAxisValue(7, 22), 0.0f);

    controllers.disconnect(7, 0);
    controllers.connect(7, 0);
    EXPECT_EQ(controllers.getAxisValue(7, Controllers::LeftY), 0.0f);
    EXPECT_EQ(takeJournal(), "15:7 16:7 15:7");
}

TEST(cGameControllers, EightFindAPlace)
{
    Controllers controllers;
    for (int id = 1; id <= 9; id++)
        controllers.connect(id, 0);
    EXPECT_EQ(controllers.getCount(), 8);
    controllers.disconnect(9, 0);
    EXPECT_EQ(controllers.getCount(), 8);
    controllers.disconnect(1, 0);
    EXPECT_EQ(controllers.getCount(), 7);
    takeJournal();
}
