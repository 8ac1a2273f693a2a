/*
 * Pushes touches and keys into the GUI and checks how buttons, scroll areas, sliders and
 * checkboxes answer. Touches go through GuiPushEvent, keys straight into mGui, and the handlers
 * that the fixture and the tests hook up append one letter per signal to mJournal. A string such
 * as "bgpe" thus checks both which signals came and in what order. takeJournal empties the
 * journal, so a check sees what came since the one before. Positions count from the bottom left of
 * a window 240 units high.
 */
#include "engine/gui/widgets/cButton.h"
#include "engine/gui/widgets/cCheckbox.h"
#include "engine/gui/widgets/cScrollArea.h"
#include "engine/gui/widgets/cSlider.h"
#include "platform/director/sShellEvent.h"
#include "tests/engine/gui/GuiFixture.h"

namespace
{

/// Plays the player. The journal holds what widgets raised: b(egan), g(lobal), p(ressed), e(nded), v(alue), c(hanged).
class InputTest : public GuiFixture
{
public:
    void onGlobal(cButton*) { mJournal += 'g'; }
    void onBegan(cButton*) { mJournal += 'b'; }
    void onPressed(cButton*) { mJournal += 'p'; }
    void onEnded(cButton*) { mJournal += 'e'; }
    void onChanging(cSlider*) { mJournal += 'v'; }
    void onChanged(cSlider*) { mJournal += 'c'; }

protected:
    InputTest()
    {
        mWhite = makeImage("white", 100, 40, [](int, int) { return sPicture::sPixel{255, 255, 255, 255}; });
        // A static member of cButton, so it is hooked up once here, while the signals that belong
        // to a single button are hooked up in addButton.
        cButton::mOnPressedGlobal.addHandler({this, &InputTest::onGlobal}, &mOwner);
    }

    /// With its middle there.
    shared_ptr<cButton> addButton(cWidget* parent, const sGuiVec2& position)
    {
        // Without text or font the size comes from the image, 100 x 40, which the corner test
        // relies on.
        const shared_ptr<cButton> button = new cButton(mWhite.get(), "", nullptr);
        parent->addChild(button.get());
        button->setPosition(position);
        button->mOnPressBegan.addHandler({this, &InputTest::onBegan}, &mOwner);
        button->mOnPressed.addHandler({this, &InputTest::onPressed}, &mOwner);
        button->mOnPressEnded.addHandler({this, &InputTest::onEnded}, &mOwner);
        return button;
    }

    std::string takeJournal() { return std::exchange(mJournal, {}); }
    // Sends one event, so a tap takes two calls. A y of 50 goes out as 190.
    void finger(eShellEvent::Enum type, float x, float y, int slot = 0)
    {
        GuiPushEvent({type, uint32_t(slot), 0, x, 240 - y, {}}); // the shell counts from the top
    }
    // Returns whether the GUI took the event, which tells a key that was used from one that was
    // ignored.
    bool key(eGuiEvent::Enum kind, int code)
    {
        sGuiEvent event{kind, code, code, 0, 0, {}};
        return mGui.pushEvent(event);
    }

    shared_ptr<cImage> mWhite;
    cWeakPtrBase mOwner;
    std::string mJournal;
};

using enum eShellEvent::Enum;

} // namespace

TEST_F(InputTest, AButtonIsPressedWhereItIsSeen)
{
    // Turned and unevenly scaled, the button is a slanted shape in the window. A hit test by an
    // upright box around it would accept points that lie outside.
    const shared_ptr<cWidget> parent = new cWidget;
    mRoot->addChild(parent.get());
    parent->setPosition({160, 120});
    parent->setRotation(0.5f);
    parent->setScaleXY({1.5f, 2.0f});
    const shared_ptr<cButton> button = addButton(parent.get(), {0, 0});

    for (const sGuiVec2& corner : {sGuiVec2{0, 0}, {100, 0}, {0, 40}, {100, 40}})
    {
        // A fiftieth of the way from the middle to the corner. For the corner {0, 0} it is {-1,
        // -0.4}, so inside is {1, 0.4} and outside {-3, -1.2} in the button's own units.
        const sGuiVec2 outward = (corner - sGuiVec2{50, 20}) * 0.02f;
        const sGuiVec2 inside = button->convertToWorldSpace(corner - outward);
        const sGuiVec2 outside = button->convertToWorldSpace(corner + outward * 3.0f);
        finger(TouchBegan, inside.x, inside.y);
        finger(TouchEnded, inside.x, inside.y);
        EXPECT_EQ(takeJournal(), "bgpe");
        finger(TouchBegan, outside.x, outside.y);
        finger(TouchEnded, inside.x, inside.y);
        EXPECT_EQ(takeJournal(), "");
        // The press is decided where the finger lifts: sliding off still brings the end, but no
        // press.
        finger(TouchBegan, inside.x, inside.y);
        finger(TouchEnded, outside.x, outside.y);
        EXPECT_EQ(takeJournal(), "be");
    }
    // The margin widens the touched area to x -20, so -15 hits now, although -3 did not above.
    button->mMargins.left = 20;
    const sGuiVec2 beside = button->convertToWorldSpace({-15, 20});
    finger(TouchBegan, beside.x, beside.y);
    EXPECT_EQ(takeJournal(), "b");
}

TEST_F(InputTest, ButtonsAnswerTheirKeysAndTheFocus)
{
    const shared_ptr<cButton> button = addButton(mRoot.get(), {50, 50});
    button->mKeyCode = eGuiKey::Back;
    EXPECT_TRUE(key(eGuiEvent::KeyDown, eGuiKey::Back));
    // A key presses without the began and ended signals that a finger brings.
    EXPECT_EQ(takeJournal(), "gp");
    EXPECT_FALSE(key(eGuiEvent::KeyDown, eGuiKey::Confirm));
    button->setStateEnabled(eWidgetState::Focused, true);
    EXPECT_TRUE(key(eGuiEvent::KeyDown, eGuiKey::Confirm));
    EXPECT_EQ(takeJournal(), "gp");
    EXPECT_TRUE(key(eGuiEvent::ControllerButtonDown, eGuiControllerButton::Confirm));
    EXPECT_TRUE(key(eGuiEvent::ControllerButtonUp, eGuiControllerButton::Confirm));
    // Down and up of the controller button together add "be" after the press, where a finger has
    // "b" before it.
    EXPECT_EQ(takeJournal(), "gpbe");
}

TEST_F(InputTest, ADragScrollsAndPressesNothing)
{
    const shared_ptr<cScrollArea> area = new cScrollArea({200, 100});
    mRoot->addChild(area.get());
    area->setVirtualContentSize({800, 100}, true);
    area->setSnapGridOptions({100, 0}, {}, 1000);
    addButton(area.get(), {100, 50});

    finger(TouchBegan, 100, 50);
    finger(TouchMoved, 75, 50);
    finger(TouchEnded, 75, 50);
    EXPECT_EQ(takeJournal(), "bgpe") << "a finger may tremble";

    finger(TouchBegan, 100, 50);
    finger(TouchMoved, 69, 50);
    finger(TouchMoved, 60, 50);
    // The way is measured from where the finger landed, 100 - 60 = 40, so the part moved before
    // the drag was recognised is not lost.
    EXPECT_EQ(area->getVirtualPosition(), (sGuiVec2{40, 0}));
    finger(TouchMoved, 40, 50);
    EXPECT_EQ(area->getVirtualPosition(), (sGuiVec2{60, 0}));
    finger(TouchEnded, 40, 50);
    EXPECT_EQ(takeJournal(), "be");
    // One second of frames lets the area slide on from 60 to 100, the nearer of the grid points 0
    // and 100.
    for (int i = 0; i < 60; i++)
        mGui.update(1.0f / 60);
    EXPECT_EQ(area->getVirtualPosition(), (sGuiVec2{100, 0})) << "on the grid";
}

TEST_F(InputTest, ACanvasWithoutAGridCoastsAndCanBeSentSomewhere)
{
    const shared_ptr<cScrollArea> area = new cScrollArea({200, 100});
    mRoot->addChild(area.get());
    area->setVirtualContentSize({2000, 100}, true);
    // Runs at least one frame, even for the 0.01 used below. Ten units per frame of 1/60 second
    // give the speed of the drag.
    const auto runFor = [&](float seconds) {
        for (float time = 0.0f; time < seconds; time += 1.0f / 60)
            mGui.update(1.0f / 60);
        return area->getVirtualPosition().x;
    };

    finger(TouchBegan, 180, 50);
    for (float x = 170; x >= 20; x -= 10) // 600 units a second
    {
        finger(TouchMoved, x, 50);
        runFor(0.01f);
    }
    const float released = area->getVirtualPosition().x;
    finger(TouchEnded, 20, 50);
    const float rest = runFor(8.0f);
    // Half a second at full speed would cover these 300 units. Content of 2000 in an area of 200
    // can scroll to 1800, so the edge does not cut the way short.
    EXPECT_NEAR(rest - released, 300.0f, 40.0f);
    // Compared exactly, because coasting has to end in a full stop and not creep on.
    EXPECT_EQ(runFor(1.0f), rest);

    area->setVirtualPositionAnimated({1000, 0});
    EXPECT_LT(runFor(0.1f), 700.0f) << "on its way";
    EXPECT_EQ(runFor(8.0f), 1000.0f);
}

TEST_F(InputTest, AScrollAreaHidesWhatLiesOutside)
{
    // The frame covers x 20 to 79 and y 10 to 49. The sprite is 100 wide, so without clipping the
    // white would run on to x 119.
    const shared_ptr<cScrollArea> area = new cScrollArea({60, 40});
    mRoot->addChild(area.get());
    area->setPosition({20, 10});
    area->setStateEnabled(eWidgetState::ClipToFrame, true);
    const shared_ptr<cSprite> sprite = new cSprite(mWhite.get());
    sprite->setAnchorPoint({0, 0});
    area->addChild(sprite.get());

    const sPicture picture = draw();
    const auto isWhite = [&](int x, int y) { return picture.at(x, 239 - y).r > 250; };
    EXPECT_TRUE(isWhite(20, 10) && isWhite(79, 49));
    EXPECT_FALSE(isWhite(19, 10) || isWhite(20, 9) || isWhite(80, 49) || isWhite(79, 50));
}

TEST_F(InputTest, ASliderFollowsFingersAndKeys)
{
    const shared_ptr<cSlider> slider = new cSlider(mWhite.get(), {0, 0, 100, 20}, {0, 20, 30, 20}, eSliderType::Knob);
    mRoot->addChild(slider.get());
    slider->setPosition({100, 100});
    // The base spans x 50 to 150, and the border leaves 60 to 140 for the middle of the knob. At
    // value 0 the knob, 30 wide, reaches from 45 to 75.
    slider->setBaseBorder(10);
    slider->mOnValueChanging.addHandler({this, &InputTest::onChanging}, &mOwner);
    slider->mOnValueChanged.addHandler({this, &InputTest::onChanged}, &mOwner);

    finger(TouchBegan, 45, 100); // on the knob, which reaches over the end
    EXPECT_EQ(slider->getValue(), 0.0f);
    // (80 - 60) / 80 = 0.25. Once the knob is held, the height of the finger does not matter.
    finger(TouchMoved, 80, 150);
    EXPECT_FLOAT_EQ(slider->getValue(), 0.25f);
    finger(TouchEnded, 300, 100);
    EXPECT_EQ(slider->getValue(), 1.0f);
    // Landing, moving and lifting raise a v each, even the landing that left the value at 0. The c
    // follows once, at the end.
    EXPECT_EQ(takeJournal(), "vvvc");

    slider->setValue(0.0f);
    EXPECT_FALSE(key(eGuiEvent::KeyDown, eGuiKey::Right));
    slider->setStateEnabled(eWidgetState::Focused, true);
    EXPECT_TRUE(key(eGuiEvent::KeyDown, eGuiKey::Right));
    mGui.update(0.0f);
    for (int i = 0; i < 200; i++)
        mGui.update(0.01f);
    // One step of 0.01 for the key press, then 0.3 a second during 1.5 of the 2 seconds, which
    // makes 0.46.
    EXPECT_NEAR(slider->getValue(), 0.01f + 1.5f * 0.3f, 0.005f);
    key(eGuiEvent::KeyUp, eGuiKey::Right);
    const float value = slider->getValue();
    mGui.update(1.0f);
    EXPECT_EQ(slider->getValue(), value);
    // Drops what the keys raised so far, so that the c below can come only from losing the focus.
    takeJournal();
    slider->setStateEnabled(eWidgetState::Focused, false);
    EXPECT_EQ(takeJournal(), "c") << "nothing more comes from the keys";
}

TEST_F(InputTest, RadioBoxesSwitchEachOtherOff)
{
    shared_ptr<cCheckbox> boxes[3];
    for (int i = 0; i < 3; i++)
    {
        boxes[i] = new cCheckbox(mWhite.get(), {0, 0, 20, 20}, {20, 0, 20, 20});
        // Boxes 0 and 1 exclude each other. Group 0 stands for no group, so box 2 toggles on its
        // own.
        boxes[i]->mRadioGroup = i < 2 ? 1 : 0;
        boxes[i]->setPosition({float(50 + i * 50), 50});
        mRoot->addChild(boxes[i].get());
    }
    const auto tap = [&](int i) {
        finger(TouchBegan, float(50 + i * 50), 50);
        finger(TouchEnded, float(50 + i * 50), 50);
        return std::string{char('0' + boxes[0]->mChecked), char('0' + boxes[1]->mChecked),
                           char('0' + boxes[2]->mChecked)};
    };
    EXPECT_EQ(tap(0), "100");
    EXPECT_EQ(tap(2), "101");
    EXPECT_EQ(tap(1), "011");
    // A second tap leaves a checked radio box on, whereas box 2 goes off in the next line.
    EXPECT_EQ(tap(1), "011");
    EXPECT_EQ(tap(2), "010");
    finger(TouchBegan, 250, 200);
    finger(TouchEnded, 150, 50);
    EXPECT_FALSE(boxes[2]->mChecked) << "by a finger that comes from elsewhere";
}

TEST_F(InputTest, AHiddenScrollAreaInsideAnotherTakesNoTouches)
{
    auto* outer = new cScrollArea({200, 100});
    auto* inner = new cScrollArea({200, 100});
    mRoot->addChild(outer);
    outer->addChild(inner);
    addButton(inner, {100, 50});
    const auto tap = [&] {
        finger(TouchBegan, 100, 50);
        finger(TouchEnded, 100, 50);
        return takeJournal();
    };
    EXPECT_EQ(tap(), "bgpe");
    inner->setVisible(false);
    EXPECT_EQ(tap(), "");
}

TEST_F(InputTest, AKeyTakesTheToggleFromTheFingerOnACheckbox)
{
    auto* box = new cCheckbox;
    mRoot->addChild(box);
    box->setAnchorPoint({0, 0});
    // The box has no image to take a size from, and the finger at {20, 20} must hit it.
    box->setContentSize({40, 40});
    box->setStateEnabled(eWidgetState::Focused, true);
    finger(TouchBegan, 20, 20);
    key(eGuiEvent::KeyDown, eGuiKey::Confirm);
    finger(TouchEnded, 20, 20);
    // If both the key and the lifted finger counted, the second toggle would leave the box off.
    EXPECT_TRUE(box->mChecked);
}
