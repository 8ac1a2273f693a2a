/*
 * Opens message windows and notifications through their free functions and checks where they lie,
 * which tag a tap reports and when they close. Handlers append tags to mPressed, and the child
 * count of mRoot tells whether a window is still there. Taps count y from the bottom, while the
 * rows of a drawn picture count from the top.
 */
#include "engine/core/cTimer.h"
#include "engine/gui/messageWindow.h"
#include "tests/engine/gui/GuiFixture.h"

namespace
{

class MessageWindowTest : public GuiFixture
{
public:
    MessageWindowTest()
    {
        setWindow(640, 480); // a window's own size, so units are pixels
    }

    void onButton(int tag) { mPressed.push_back(tag); }
    // The minus sign tells the two handlers apart in one list. It needs a tag other than 0, the
    // tag that a tap on a TapPanel reports.
    void onOtherButton(int tag) { mPressed.push_back(-tag); }

    // Returns whether the touch down was taken. The answer to the release is not looked at.
    bool tap(float x, float yFromBottom)
    {
        const bool taken = touch(eGuiEvent::TouchBegan, x, 480 - yFromBottom);
        touch(eGuiEvent::TouchEnded, x, 480 - yFromBottom);
        mGui.update(0.01f);
        return taken;
    }

    cTimer mTimer;
    std::vector<int> mPressed;
};

constexpr sPicture::sPixel NOTHING = {0, 0, 0, 255};
constexpr sPicture::sPixel GROUND = {127, 127, 127, 255};

} // namespace

TEST_F(MessageWindowTest, EachTypeLiesInItsPlace)
{
    struct sCase
    {
        eWindowType::Enum type;
        bool top, middle, bottom; // whether the window covers it
    };
    for (const auto& [type, top, middle, bottom] : {
             sCase{eWindowType::Panel, false, true, false},
             sCase{eWindowType::TapPanel, false, true, false},
             sCase{eWindowType::BottomBar, false, false, true},
             sCase{eWindowType::TopBar, true, false, false},
         })
    {
        // The three samples lie near the top edge, at half height and near the bottom edge of the
        // 480 rows.
        cWidget* window = newWindow("THE ROAD IS BLOCKED", type, {this, &MessageWindowTest::onButton});
        const sPicture picture = draw();
        EXPECT_TRUE(picture.at(30, 5).isNear(top ? GROUND : NOTHING)) << type;
        EXPECT_TRUE(picture.at(30, 240).isNear(middle ? GROUND : NOTHING)) << type;
        EXPECT_TRUE(picture.at(30, 475).isNear(bottom ? GROUND : NOTHING)) << type;
        destroyWindow(window);
        EXPECT_EQ(mRoot->getChildCount(), 0u);
    }
}

TEST_F(MessageWindowTest, AButtonReportsItsTagAndClosesTheWindow)
{
    cWidget* first = newWindow("LEAVE THE CAMP?", eWindowType::Panel, {this, &MessageWindowTest::onButton});
    addButton(first, 7, "GO");
    addButton(first, 8, "STAY");
    addButton(first, 9, "HIDE");
    // The gap between buttons lets the touch through, although the window covers that place, and
    // the window stays open.
    EXPECT_FALSE(tap(320, 225)); // between two of them
    EXPECT_TRUE(tap(320, 150));
    EXPECT_EQ(mPressed, std::vector{9});
    EXPECT_EQ(mRoot->getChildCount(), 0u);

    // A second window takes over the buttons of the first.
    first = newWindow("FIRST", eWindowType::Panel, {this, &MessageWindowTest::onButton});
    addButton(first, 1, "OK");
    cWidget* second = newWindow("SECOND", eWindowType::TopBar, {this, &MessageWindowTest::onOtherButton});
    EXPECT_TRUE(tap(320, 250));
    // The button sits in the first window but reports -1, so the handler given last has answered.
    // Still, it is the first window that closes, which makes the second one child 0.
    EXPECT_EQ(mPressed, (std::vector{9, -1}));
    EXPECT_EQ(mRoot->getChild(0), second);
}

TEST_F(MessageWindowTest, ATapDismissesAndMayFindNoHandler)
{
    newWindow("DAY 3", eWindowType::TapPanel, {this, &MessageWindowTest::onButton});
    sGuiEvent key{eGuiEvent::KeyDown, 65};
    EXPECT_FALSE(mGui.pushEvent(key));
    // The corner lies far from the panel, so a tap need not hit it to dismiss it. Such a tap
    // reports tag 0.
    EXPECT_TRUE(tap(5, 5));
    EXPECT_EQ(mPressed, std::vector{0});

    newWindow("DAY 4", eWindowType::TapPanel, {});
    // With an empty handler the tap is still taken and the window closes, just without a report.
    EXPECT_TRUE(tap(5, 5));
    EXPECT_EQ(mRoot->getChildCount(), 0u);
}

TEST_F(MessageWindowTest, NotificationsWaitForEachOther)
{
    for (int i = 1; i <= 3; i++)
        addNotification("%d ZOMBIES ARE NEAR", i);
    std::string journal;
    for (int step = 0; step < 90; step++, mGui.update(0.1f))
        for (size_t i = 0; step % 30 == 10 && i < mRoot->getChildCount(); i++) // after 1, 4 and 7 seconds
            journal += mRoot->getChild(i)->getVisible() ? "shown " : "hidden ";
    // The first is gone by 4 seconds and the second by 7, so they follow each other about 3
    // seconds apart. The last is gone before the 9 seconds are over.
    EXPECT_EQ(journal, "shown hidden hidden shown hidden shown ");
    EXPECT_EQ(mRoot->getChildCount(), 0u);
}
