/*
 * Opens message boxes over other widgets and checks the answers they report, their texts and who
 * gets the input meanwhile. make() ties the finished event to noteResult(), which collects each
 * box's result in mResults, while buttons outside the box leave their number in mPressed.
 * Comparing the two lists shows whether an input reached the box or went past it.
 */
#include "game/app/windows/cMessageBox.h"

#include "game/data/save/cUserData.h"
#include "tests/support/ScreenFixture.h"

class MessageBox : public ScreenFixture
{
protected:
    cMessageBox* make(eMessageBoxType::Enum type, const char* text = "REALLY?")
    {
        auto* box = new cMessageBox("EXIT", text, type);
        box->mFinishedEvent.addHandler({this, &MessageBox::noteResult}, this);
        return box;
    }
    void noteResult(cMessageBox* box) { mResults.push_back(box->getResult()); }

    std::vector<int> mResults;
};

TEST_F(MessageBox, ReportsOneAnswerAndThenLetsTouchesThroughOnScreensOfAllShapes)
{
    cWidget* beneath = addTestButton(guiRoot(), {110, 40}, 9);
    for (const uint32_t width : {640, 854, 1066})
    {
        mResults = mPressed = {};
        sEngine->setWindowSize(width, 480);
        // Held weakly, since the box goes away by itself after its answer and the test checks just
        // that.
        const weak_ptr<cMessageBox> box = make(eMessageBoxType::Centered);
        cWidget* no = box.get()->addButton(1, "NO");
        cWidget* yes = box.get()->addButton(2, "YES");
        box.get()->show();
        wait(0.25f);

        tap(beneath);
        // Both buttons are tapped, yet only the first tap counts: one result, 2, and none for NO.
        tap(yes);
        tap(no);
        EXPECT_EQ(mResults, std::vector{2});
        EXPECT_TRUE(mPressed.empty());
        wait(0.25f);
        EXPECT_FALSE(box.get());
        tap(beneath);
        EXPECT_EQ(mPressed, std::vector{9});
    }
}

TEST_F(MessageBox, AnEmptyRowGetsOKWhichTheBackKeyPresses)
{
    cMessageBox* box = make(eMessageBoxType::Plain);
    box->addButton(1, "NO");
    box->removeButtons();
    box->addCloseButton(5, eGuiKey::None);
    box->show();
    EXPECT_EQ(readTexts(box), "OK|EXIT|REALLY?|");
    pressKey(eGuiKey::Back);
    EXPECT_EQ(mResults, std::vector{cMessageBox::OK});
}

TEST_F(MessageBox, AControllerStaysWithinItsRow)
{
    plugInController();
    // Has the focus before the box opens. The box must keep the focus to itself while it is up, so
    // that Right and Left end on answer 2, and give it back afterwards, so that the last Confirm
    // presses 9.
    addTestButton(guiRoot(), {1000, 375}, 9)->focus();
    cMessageBox* box = make(eMessageBoxType::Plain);
    const cWidget* first = box->addButton(1, "NO");
    box->addButton(2, "LATER");
    const cWidget* last = box->addButton(3, "YES");
    EXPECT_FLOAT_EQ(first->getPosition().x, 128.0f);
    EXPECT_FLOAT_EQ(last->getPosition().x, 512.0f);
    box->show();
    wait(0.25f);
    for (const int button : {eGuiControllerButton::Right, eGuiControllerButton::Left, eGuiControllerButton::Confirm})
        pressControllerButton(button);
    wait(0.25f);
    pressControllerButton(eGuiControllerButton::Confirm);
    EXPECT_EQ(mResults, std::vector{2});
    EXPECT_EQ(mPressed, std::vector{9});
}

TEST_F(MessageBox, WhoeverIsInTheCampTypesTheText)
{
    cUserData save;
    cMessageBox* box = make(eMessageBoxType::Conversation, "ONE PARCEL IS LEFT, AND I HAVE NEVER MISSED A DELIVERY.");
    box->show();
    EXPECT_TRUE(readTexts(box).starts_with("OK|VINCE|ONE"));
    const cWidget* panel = box->getPanel();
    wait(1.0f);
    // Text is typed at 30 characters a second, so one second shows 30 of this longer text. The
    // cast needs the text to be the panel's last child.
    EXPECT_EQ(static_cast<cMultiLabel*>(panel->getChild(panel->getChildCount() - 1))->mVisibleChars, 30);

    save.setLastUnlockedMap(1);
    save.setCurrentMap(1);
    box = make(eMessageBoxType::Conversation);
    box->show();
    EXPECT_EQ(readTexts(box), "OK|GREG|REALLY?|");
}
