#pragma once

#include "engine/frame/cGameEngine.h"
#include "engine/gui/cGuiManager.h"
#include "engine/gui/text/cLabel.h"
#include "engine/gui/text/cMultiLabel.h"
#include "engine/gui/widgets/cButton.h"
#include "engine/io/cPackage.h"
#include "game/app/MyApplication.h"
#include "game/app/cApplication.h"
#include "platform/director/cDirector.h"
#include "platform/director/cGLView.h"
#include "tests/support/GpuFixture.h"
#include "tests/support/sGameContent.h"

/// The real application in front of a surface in memory, on a steady clock, with fingers and keys to work it. It draws
/// only the frames that somebody looks at. Points are the window's pixels, from its bottom left corner like widgets.
/// The Java machine must be running.
class cRunningGame
{
public:
    cRunningGame(int width, int height) : mWidth(width), mHeight(height)
    {
        useGameContent();
        setenv("ALSOFT_DRIVERS", "null", 0); // nobody listens
        cGLView::get().setFrameSize(float(width), float(height));
        setFrameTime(1.0f / 60.0f);

        new cApplication(0);
        mShell->applicationDidFinishLaunching();
    }
    ~cRunningGame()
    {
        for (int finger = 0; finger < cGLView::MAX_TOUCHES; finger++)
            cGLView::get().touchCancelled(finger, 0.0f, 0.0f);
        for (sShellEvent event; cDirector::get().popEvent(event);)
            ;
    }

    static Zelk::cGameEngine& engine() { return *cSingleton<Zelk::cGameEngine>::mSingleton; }
    static std::string getState() { return engine().mStateManager.getState(); }

    // --- time ---

    void setFrameTime(float seconds) { cDirector::get().setSteadyFrameTime(mFrameTime = seconds); }

    /// Up to where the next one has begun: the physics is over, and the world may be read and changed.
    /// One that is drawn goes all the way to the device, but fills no pixels.
    void frame(bool drawn = false)
    {
        drawn |= mDrawInterval > 0 && ++mFrames % mDrawInterval == 0;
        glEnable(GL_RASTERIZER_DISCARD); // only clearing the screen costs a software driver more than the game's frame
        step(drawn);
        glDisable(GL_RASTERIZER_DISCARD);
    }
    void drawEvery(int frames) { mDrawInterval = frames; } // though nobody looks; 0 for none
    void afterEachFrame(std::function<void()> call) { mAfterFrame = std::move(call); }

    void wait(float seconds)
    {
        waitUntil([] { return false; }, seconds);
    }
    /// Asks before every frame. False when the seconds are over first.
    template <class Condition>
    bool waitUntil(Condition condition, float seconds)
    {
        for (float time = 0.5f * mFrameTime; time < seconds; time += mFrameTime)
        {
            if (condition())
                return true;
            frame();
        }
        return condition();
    }

    // --- what the system does ---

    void leave() { mShell->applicationDidEnterBackground(); }
    void comeBack() { mShell->applicationWillEnterForeground(); }
    void loseGraphicsContext()
    {
        mContext.reset();
        mContext = std::make_unique<cOffscreenContext>();
        for (int phase = 0; !engine().resetGraphicsDevice(phase);)
            bgfx::frame();
    }

    // --- hands; the next frame feels them ---

    void touch(int finger, Zelk::sGuiVec2 at) { cGLView::get().touchBegan(finger, at.x, float(mHeight) - at.y); }
    void slide(int finger, Zelk::sGuiVec2 to) { cGLView::get().touchMoved(finger, to.x, float(mHeight) - to.y); }
    void lift(int finger, Zelk::sGuiVec2 at = {}) { cGLView::get().touchEnded(finger, at.x, float(mHeight) - at.y); }
    static void key(int code, bool down)
    {
        cDirector::get().pushEvent({.type = down ? eShellEvent::KeyDown : eShellEvent::KeyUp, .code = uint32_t(code)});
    }

    /// Takes two frames.
    void tap(Zelk::sGuiVec2 at)
    {
        constexpr int FINGER = cGLView::MAX_TOUCHES - 1;
        touch(FINGER, at);
        frame();
        lift(FINGER, at);
        frame();
    }
    /// False when there is nothing to tap.
    bool tap(const Zelk::cWidget* widget)
    {
        if (widget)
            tap(middleOf(*widget));
        return widget;
    }
    bool tapButton(std::string_view caption) { return tap(findButton(caption)); }

    // --- eyes ---

    /// The next frame. With WRECKHAVEN_PICTURES set, one that has a name is kept in that folder.
    sPicture look(const std::string& name = "")
    {
        step(true);
        sPicture picture = mContext->read(mWidth, mHeight);
        for (size_t alpha = 3; alpha < picture.rgba.size(); alpha += 4)
            picture.rgba[alpha] = 255;
        if (const char* folder = getenv("WRECKHAVEN_PICTURES"); folder && !name.empty())
            picture.save(std::string(folder) + "/" + name + ".png");
        return picture;
    }
    /// The next frame, for people only: it is always drawn, but has pixels only if it is kept.
    void snapshot(const std::string& name)
    {
        if (getenv("WRECKHAVEN_PICTURES"))
            look(name);
        else
            frame(true);
    }

    static Zelk::sGuiVec2 middleOf(const Zelk::cWidget& widget)
    {
        return widget.convertToWorldSpace(widget.getContentSize() * 0.5f);
    }
    /// Of labels and buttons; empty for other widgets.
    static std::string_view textOf(const Zelk::cWidget& widget)
    {
        if (const auto* label = dynamic_cast<const Zelk::cLabel*>(&widget))
            return label->getLocalizedText();
        if (const auto* text = dynamic_cast<const Zelk::cMultiLabel*>(&widget))
            return text->getLocalizedText();
        const auto* button = dynamic_cast<const Zelk::cButton*>(&widget);
        return button ? button->getLocalizedText() : "";
    }

    /// The foremost visible widget of that class that fits, or null.
    template <class Widget = Zelk::cWidget, class Fits>
    static Widget* findWidget(Fits fits, Zelk::cWidget* below = gui().getRootWidget())
    {
        if (!below->getVisible())
            return nullptr;
        for (size_t i = below->getChildCount(); i-- > 0;)
            if (Widget* found = findWidget<Widget>(fits, below->getChild(i)))
                return found;
        auto* widget = dynamic_cast<Widget*>(below);
        return widget && fits(*widget) ? widget : nullptr;
    }
    template <class Widget>
    static Widget* findWidget()
    {
        return findWidget<Widget>([](const Widget&) { return true; });
    }
    /// All that are visible, the foremost first.
    template <class Widget = Zelk::cWidget>
    static std::vector<const Widget*> findWidgets(Zelk::cWidget* below = gui().getRootWidget())
    {
        std::vector<const Widget*> found;
        const auto collect = [&](const Widget& widget) {
            found.push_back(&widget);
            return false;
        };
        findWidget<Widget>(collect, below);
        return found;
    }
    static Zelk::cButton* findButton(std::string_view caption)
    {
        return findWidget<Zelk::cButton>([&](const Zelk::cButton& button) { return textOf(button) == caption; });
    }
    static bool shows(std::string_view words)
    {
        return findWidget([&](const Zelk::cWidget& widget) { return textOf(widget).find(words) != words.npos; });
    }

private:
    static Zelk::cGuiManager& gui() { return *cSingleton<Zelk::cGuiManager>::mSingleton; }

    void step(bool drawn)
    {
        gui().getRenderer()->setFlags(drawn ? 0 : Zelk::eGuiRendererFlag::DrawNothing | Zelk::eGuiRendererFlag::Hide3D);
        mShell->step(cDirector::get().measureFrame());
        bgfx::frame();
        engine().beginFrame();
        if (mAfterFrame)
            mAfterFrame();
    }

    const int mWidth, mHeight;
    float mFrameTime = 0.0f;
    int mDrawInterval = 0, mFrames = 0;
    std::function<void()> mAfterFrame;
    std::unique_ptr<cOffscreenContext> mContext = std::make_unique<cOffscreenContext>();
    std::unique_ptr<MyApplication> mShell = std::make_unique<MyApplication>();
};
