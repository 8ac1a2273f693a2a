/*
 * Checks the profiler's screen against a history made for the purpose. The constructor records
 * sixty frames with runFrame() before it opens the screen, because the history stands still while
 * the screen is up. From then on the tests touch the screen, let update() carry that through the
 * states and the GUI, and read the rows back as short strings from getList() and getBars().
 */
#include "engine/core/StateManager.h"
#include "engine/core/cTimer.h"
#include "engine/gui/cGSProfileScreen.h"
#include "engine/gui/text/cLabel.h"
#include "tests/engine/gui/GuiFixture.h"

#include <chrono>
#include <thread>

namespace
{

class ProfileScreenTest : public GuiFixture
{
protected:
    ProfileScreenTest()
    {
        setWindow(960, 640); // the screen's own size, so units are pixels
        ProfileNextFrame();
        // Frames 0, 20 and 40 load something, so a frame ten away from one of them does not.
        for (int frame = 0; frame < 60; frame++)
            runFrame(frame % 20 == 0);
        mStates.init();
        mStates.registerState("game", &mGame);
        mStates.registerState("profile", new cGSProfileScreen(mStates));
        mStates.update(0.01f);
        mStates.pushState("profile");
        update();
    }

    static void runFrame(bool loads)
    {
        static const int drawing = ProfileNodeID("drawing"), physics = ProfileNodeID("physics");
        const auto spend = [](int node, int microseconds) {
            ProfileBegin(node);
            std::this_thread::sleep_for(std::chrono::microseconds(microseconds));
            ProfileEnd(node);
        };
        // physics runs twice in a frame and still gets a single row in the list.
        spend(physics, 100);
        spend(physics, 200);
        spend(drawing, loads ? 2000 : 400);
        if (loads)
            ProfileLog("load", "models/buildings/barn.geo", cTimer::convertToPC(0.006));
        ProfileNextFrame();
    }

    void update()
    {
        mStates.update(0.01f);
        mGui.update(0.01f);
    }

    void tap(float x, float y)
    {
        touch(eGuiEvent::TouchBegan, x, y);
        touch(eGuiEvent::TouchEnded, x, y);
        update();
    }

    /// The first words of the rows, from the top down.
    std::string getList()
    {
        std::string list;
        cWidget* rows = mRoot->getChildByTagRec(101);
        // Five letters tell the rows apart: physics becomes physi, while load takes the space
        // behind it along and so ends in two. Children that are no labels are passed over.
        for (size_t i = 0; i < rows->getChildCount(); i++)
            if (const auto* label = dynamic_cast<cLabel*>(rows->getChild(i)))
                list += std::string(label->getLocalizedText()).substr(0, 5) + " ";
        return list;
    }

    /// The rows that show when their node ran, in a bar behind the text.
    std::string getBars()
    {
        std::string bars;
        cWidget* rows = mRoot->getChildByTagRec(101);
        // Positions count from the bottom of the 640 pixels and a row is 20 high: a bar at y = 610
        // gives 30 / 20 = 1, the second row.
        for (size_t i = 0; i < rows->getChildCount(); i++)
            if (rows->getChild(i)->getOpacity() < 1.0f)
                bars += std::to_string(int(640 - rows->getChild(i)->getPosition().y) / 20);
        return bars;
    }

    cTimer mTimer;
    IBaseState mGame;
    StateManager mStates;
};

} // namespace

TEST_F(ProfileScreenTest, ShowsTheNodesOfAFrameInTheirOrder)
{
    EXPECT_EQ(getList(), "physi drawi load  "); // the frame forty before the end loaded something
    const sPicture picture = draw();
    EXPECT_TRUE(picture.at(719, 300).b == 255 || picture.at(720, 300).b == 255); // the line that marks it

    touch(eGuiEvent::TouchBegan, 500, 300);
    touch(eGuiEvent::TouchMoved, 420, 300); // ten frames on
    update();
    EXPECT_EQ(getList(), "physi drawi ");
}

TEST_F(ProfileScreenTest, ATouchOnANodeLeavesOnlyThatOne)
{
    EXPECT_EQ(getBars(), "01");
    tap(200, 30);
    EXPECT_EQ(getBars(), "1");
    // This row is not the one left over; touching it brings both bars back.
    tap(200, 10);
    EXPECT_EQ(getBars(), "01");
}

TEST_F(ProfileScreenTest, TheHistoryWaitsUntilItIsClosed)
{
    // The address of the newest frame tells whether the history moved on: it stays while the
    // screen is open and changes with the first frame after closing.
    const sProfileFrame* last = getFrame(ProfileGetFrameCount() - 1);
    runFrame(false);
    EXPECT_EQ(getFrame(ProfileGetFrameCount() - 1), last);

    tap(940, 10);
    EXPECT_STREQ(mStates.getState(), "game");
    EXPECT_EQ(mRoot->getChildCount(), 0u);
    runFrame(false);
    EXPECT_NE(getFrame(ProfileGetFrameCount() - 1), last);
}
