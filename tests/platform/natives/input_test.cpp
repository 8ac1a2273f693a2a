#include "engine/gui/cGuiManager.h"
#include "engine/gui/widgets/cButton.h"
#include "engine/gui/widgets/cScrollArea.h"
#include "engine/gui/widgets/cSlider.h"
#include "engine/io/cConfig.h"
#include "platform/director/cGLView.h"
#include "platform/director/cGameControllers.h"
#include "tests/support/JavaMachine.h"

#include <filesystem>
#include <thread>

using namespace Zelk;

namespace
{

/// The running game. Everything the player does comes from Java, as it does on a phone.
class PlayerInput : public testing::Test
{
public:
    void onPressed(cButton*) { mPresses++; }

protected:
    static constexpr int WIDTH = 640, HEIGHT = 360;

    static void SetUpTestSuite()
    {
        startJavaMachine();
        for (const char* library : {"libwreckhaven_shell.so", "libarrow_natives.so"})
            cJavaStatic("com/wreckhaven/shell/Main", "loadLibrary", "(Ljava/lang/String;)V").callVoid(library);
        std::filesystem::remove_all(testing::TempDir() + "player_input"); // a new player
        useSaveFolder(testing::TempDir() + "player_input");
        cJavaStatic("com/wreckhaven/shell/GameUtility", "nativeSetApkPath", "(Ljava/lang/String;)V")
            .callVoid(std::filesystem::absolute("assets").c_str());
        cJavaStatic("com/wreckhaven/shell/GameWindow", "open", "(Ljava/lang/String;IIZ)Ljava/lang/String;")
            .callString("", WIDTH, HEIGHT, false);
        cJavaStatic("com/wreckhaven/shell/GameWindow", "createContext", "()Ljava/lang/String;").callString();
        cJavaStatic("com/wreckhaven/shell/GameRenderer", "nativeInit", "(II)V").callVoid(WIDTH, HEIGHT);
        cSingleton<cConfig>::mSingleton->setInt("AutoDetail", 1); // no measuring
        for (int i = 0; i < 10; i++)                              // through the start
            frame();
    }

    void SetUp() override
    {
        mWindow = new cWidget; // over the menu
        mWindow->setEventHandler(WidgetEventHandler_ReturnTrue, &mOwner);
        cSingleton<cGuiManager>::mSingleton->getRootWidget()->addChild(mWindow.get(), cWidget::ON_TOP);
    }
    void TearDown() override { mWindow->removeFromParent(); }

    static void frame() { cJavaStatic("com/wreckhaven/shell/GameRenderer", "nativeRender", "()V").callVoid(); }

    void touch(const char* what, float x, float yFromBottom)
    {
        cJavaStatic("com/wreckhaven/shell/Input", what, "(IFF)V").callVoid(7, x, float(HEIGHT) - yFromBottom);
        frame();
    }
    void drag(const sGuiVec2& from, const sGuiVec2& to)
    {
        touch("touchBegan", from.x, from.y);
        for (float way = 0.0f; way <= 1.0f; way += 0.125f)
            touch("touchMoved", from.x + (to.x - from.x) * way, from.y + (to.y - from.y) * way);
        touch("touchEnded", to.x, to.y);
    }
    void key(const char* name)
    {
        for (const bool down : {true, false})
            cJavaStatic("com/wreckhaven/shell/Input", "keyChanged", "(Ljava/lang/String;Z)V").callVoid(name, down);
        frame();
    }
    void controllerButton(int androidKey)
    {
        for (const bool down : {true, false})
            cJavaStatic("com/wreckhaven/shell/Input", "controllerButton", "(IIZ)V").callVoid(3, androidKey, down);
        frame(); // hears of it
        frame();
    }

    template <class Widget>
    Widget* add(Widget* widget, const sGuiVec2& position)
    {
        mWindow->addChild(widget);
        widget->setPosition(position);
        return widget;
    }
    cButton* addButton(cWidget* parent, const sGuiVec2& position)
    {
        auto* button = new cButton("images/Button_112.png");
        parent->addChild(button);
        button->setPosition(position);
        button->mOnPressed.addHandler({this, &PlayerInput::onPressed}, &mOwner);
        return button;
    }

    shared_ptr<cWidget> mWindow;
    cWeakPtrBase mOwner;
    int mPresses = 0;
};

} // namespace

TEST_F(PlayerInput, FingersPressDragAndScroll)
{
    addButton(mWindow.get(), {500, 300});
    touch("touchBegan", 500, 300);
    touch("touchEnded", 510, 290);
    EXPECT_EQ(mPresses, 1);
    touch("touchBegan", 500, 300);
    touch("touchEnded", 500, 200);
    EXPECT_EQ(mPresses, 1) << "let go beside it";

    const auto* slider =
        add(new cSlider("images/slider_sound.png", {0, 0, 300, 46}, {300, 0, 43, 46}, eSliderType::Knob), {200, 300});
    drag({50, 300}, {275, 310});
    EXPECT_FLOAT_EQ(slider->getValue(), 0.75f);

    auto* area = add(new cScrollArea({600, 100}), {20, 20});
    area->setVirtualContentSize({2000, 100}, true);
    area->setSnapGridOptions({200, 0}, {}, 5000);
    for (int i = 0; i < 10; i++)
        addButton(area, {100 + 200.0f * float(i), 50});
    drag({520, 70}, {210, 70});
    EXPECT_EQ(mPresses, 1) << "a drag presses nothing";
    const auto isOnGrid = [area] {
        const float x = area->getVirtualPosition().x;
        return x >= 200 && std::fmod(x, 200.0f) == 0.0f;
    };
    for (int i = 0; i < 1000 && !isOnGrid(); i++)
        frame();
    EXPECT_TRUE(isOnGrid()) << area->getVirtualPosition().x;
    touch("touchBegan", 120, 70);
    touch("touchEnded", 120, 70);
    EXPECT_EQ(mPresses, 2);
}

TEST_F(PlayerInput, KeysAndControllersReachWhatHasTheFocus)
{
    cButton* button = addButton(mWindow.get(), {500, 300});
    auto* slider = add(new cSlider, {200, 300});
    key("Return");
    EXPECT_EQ(mPresses, 0);
    button->mKeyCode = eGuiKey::Back;
    key("Escape");
    EXPECT_EQ(mPresses, 1);

    cJavaStatic("com/wreckhaven/shell/Input", "controllerConnected", "(I)V").callVoid(3);
    constexpr int ANDROID_A = 96, ANDROID_RIGHT = 22, ANDROID_LEFT = 21;
    frame();
    button->focus();
    key("Return");
    controllerButton(ANDROID_A);
    EXPECT_EQ(mPresses, 3);

    slider->setStateEnabled(eWidgetState::Focusable, true);
    slider->focus();
    key("Right");
    key("Right");
    key("Left");
    controllerButton(ANDROID_RIGHT);
    controllerButton(ANDROID_RIGHT);
    controllerButton(ANDROID_LEFT);
    EXPECT_FLOAT_EQ(slider->getValue(), 0.02f);
}

TEST_F(PlayerInput, WhatAndroidTellsOnOtherThreadsWaitsForAFrame)
{
    static constexpr int CONTROLLER = 4;
    const int before = cGameControllers::get().getCount();
    std::thread([] {
        cJavaStatic("com/wreckhaven/shell/GameActivity", "nativeCutoutChanged", "(FFFF)V")
            .callVoid(0.1f, 0.0f, 0.0f, 0.0f);
        cJavaStatic("com/wreckhaven/shell/Input", "controllerConnected", "(I)V").callVoid(CONTROLLER);
    }).join();
    EXPECT_EQ(cGLView::get().getSafeAreaInsets().left, 0.0f);
    EXPECT_EQ(cGameControllers::get().getCount(), before);
    frame();
    EXPECT_EQ(cGLView::get().getSafeAreaInsets().left, 0.1f * WIDTH);
    EXPECT_EQ(cGameControllers::get().getCount(), before + 1);
    cJavaStatic("com/wreckhaven/shell/Input", "controllerDisconnected", "(I)V").callVoid(CONTROLLER);
}
