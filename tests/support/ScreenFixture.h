#pragma once

#include "engine/frame/cGameEngine.h"
#include "game/app/widgets/cCursor.h"
#include "game/app/widgets/layout.h"
#include "platform/director/cDirector.h"
#include "platform/director/cGameControllers.h"
#include "tests/support/EngineLog.h"
#include "tests/support/GpuFixture.h"
#include "tests/support/sGameContent.h"

using namespace Zelk;

/// The GUI as the boot leaves it, without a state or a world, and a player with fingers and a controller. Whatever the
/// engine logs and no test takes away is a failure.
class ScreenFixture : public testing::Test, public cWeakPtrBase
{
protected:
    static constexpr float FRAME = 1.0f / 64.0f; // seconds; adds up without rounding

    static void SetUpTestSuite()
    {
        useGameContent();
        setenv("ALSOFT_DRIVERS", "null", 1); // nobody listens
        sContext = std::make_unique<cOffscreenContext>();
        sEngine = std::make_unique<cGameEngine>(cGameEngine::ThreadedTasks);
        cGameControllers::get(); // complains once that there is no Java
    }
    static void TearDownTestSuite()
    {
        sEngine.reset();
        sContext.reset();
    }

    ScreenFixture()
    {
        sEngine->setWindowSize(uint32_t(DESIGN_SIZE.x), uint32_t(DESIGN_SIZE.y));
        cWidget::setGlobalMaterial("default.gmt");
        cWidget::setGlobalFont(FONT_TEXT);
        guiManager().setRootWidget(new cDockLayout);
        mCursor = cCursor::install();
    }
    void TearDown() override
    {
        if (cGameControllers::get().getCount() > 0)
            unplugController();
        guiManager().setRootWidget(nullptr);
        cWidget::deleteUnreferencedWidgets();
        EXPECT_EQ(mLog.take(), "");
    }

    /// Time passes for the widgets; nothing is drawn.
    static void wait(float seconds)
    {
        for (float time = 0.0f; time < seconds; time += FRAME)
        {
            guiManager().frame();
            guiManager().update(FRAME);
        }
    }

    /// A whole frame, in which no time passes.
    static sPicture look()
    {
        sEngine->beginFrame();
        guiManager().clearScreen();
        sEngine->updateAndRender(0.0f);
        bgfx::frame();
        return sContext->read(int(sEngine->getWindowWidth()), int(sEngine->getWindowHeight()));
    }

    /// A point of a widget in the window, y up.
    static sGuiVec2 pointOn(const cWidget* widget, const sGuiVec2& share = ANCHOR_CENTER)
    {
        return widget->convertToWorldSpace(widget->getContentSize() * share);
    }
    static bool send(sGuiEvent event) { return guiManager().pushEvent(event); }
    static bool touch(eGuiEvent::Enum kind, const sGuiVec2& point, int finger = 0)
    {
        return send({.kind = kind, .code = finger, .x = point.x, .y = guiManager().getWindowSize().y - point.y});
    }
    static void tap(const cWidget* widget, const sGuiVec2& share = ANCHOR_CENTER)
    {
        const sGuiVec2 point = pointOn(widget, share);
        touch(eGuiEvent::TouchBegan, point);
        touch(eGuiEvent::TouchEnded, point);
    }
    static void pressKey(int key)
    {
        send({.kind = eGuiEvent::KeyDown, .code = key});
        send({.kind = eGuiEvent::KeyUp, .code = key});
    }

    void plugInController(int kind = 0)
    {
        cGameControllers::get().connect(CONTROLLER, mControllerKind = kind);
        deliverShellEvents();
    }
    void unplugController()
    {
        cGameControllers::get().disconnect(CONTROLLER, mControllerKind);
        deliverShellEvents();
    }
    static void pressControllerButton(int button)
    {
        send({.kind = eGuiEvent::ControllerButtonDown, .code = CONTROLLER, .value = button});
        send({.kind = eGuiEvent::ControllerButtonUp, .code = CONTROLLER, .value = button});
    }

    /// Its presses are noted in `mPressed`.
    cButtonNormal* addTestButton(cWidget* parent, const sGuiVec2& position, int tag)
    {
        return addButton(parent, cButtonNormal::DEFAULT_IMAGE, "GO", {.at = position, .tag = tag},
                         {this, &ScreenFixture::notePress});
    }
    void notePress(cButton* button) { mPressed.push_back(int(button->getTag())); }

    /// What the visible labels and buttons say, from the back to the front, each followed by "|".
    static std::string readTexts(const cWidget* widget)
    {
        if (!widget->getVisible())
            return "";
        std::string texts = readText<cLabel>(widget) + readText<cMultiLabel>(widget) + readText<cButton>(widget);
        for (size_t i = 0; i < widget->getChildCount(); i++)
            texts += readTexts(widget->getChild(i));
        return texts;
    }

    static inline std::unique_ptr<cOffscreenContext> sContext;
    static inline std::unique_ptr<cGameEngine> sEngine;
    cEngineLog mLog;
    cCursor* mCursor = nullptr;
    std::vector<int> mPressed; // tags

private:
    static constexpr int CONTROLLER = 7;

    template <class Widget>
    static std::string readText(const cWidget* widget)
    {
        const auto* withText = dynamic_cast<const Widget*>(widget);
        return withText && *withText->getLocalizedText() ? withText->getLocalizedText() + std::string("|") : "";
    }
    static void deliverShellEvents()
    {
        for (sShellEvent event; cDirector::get().popEvent(event);)
            GuiPushEvent(event);
    }

    int mControllerKind = 0;
};
