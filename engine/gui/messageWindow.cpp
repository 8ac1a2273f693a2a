/*
 * Builds windows and banners as dock layouts on the root widget, out of a white sprite tinted
 * grey, labels and buttons. newWindow keeps its handler in one global variable; a tap or a press
 * reaches it through report and then takes the window out of the tree. addButton extends such a
 * window and derives the new button's place from the buttons already there. addNotification shares
 * the helpers but has no handler: an action sequence shows and removes its banner.
 */
#include "engine/gui/messageWindow.h"

#include "engine/core/cTimer.h"
#include "engine/gui/cGuiManager.h"
#include "engine/gui/guiactions.h"
#include "engine/gui/guitweens.h"
#include "engine/gui/text/cLabel.h"
#include "engine/gui/widgets/cButton.h"
#include "engine/gui/widgets/cDockLayout.h"
#include "engine/gui/widgets/cSprite.h"

#include <cstdarg>
#include <cstdio>

using namespace Zelk;

static constexpr char FONT[] = "fonts/rpgfont.fixfnt";

static cDockLayout* addLayout(const sGuiVec2& size)
{
    cWidget* root = cSingleton<cGuiManager>::mSingleton->getRootWidget();
    return root->addChild(new cDockLayout(eDockLayout::FitCenter, size, true), cWidget::ON_TOP);
}

/// The grey that the text lies on.
static void addGround(cWidget* window, const sGuiVec2& size, const sGuiVec2& anchor, const sGuiVec2& position)
{
    auto* ground = window->addChild(new cSprite(cSingleton<cGuiManager>::mSingleton->mWhiteImage.get()));
    ground->setColor({0.5f, 0.5f, 0.5f});
    // One factor, taken from the image's width, serves both axes, so the image has to be square.
    // With an image 4 pixels wide, a ground of 600 by 440 gets the scales 150 and 110.
    ground->setScaleXY(size * (1.0f / ground->getContentSize().x));
    ground->setAnchorPoint(anchor);
    ground->setPosition(position);
}

static cLabel* addLabel(cWidget* window, const cLocalizedString& text, const sGuiVec2& position)
{
    auto* label = window->addChild(new cLabel(text, FONT));
    label->setPosition(position);
    return label;
}

/// The handler may open the next window, which replaces it.
static void report(int tag)
{
    const auto handler = gButtonHandler;
    if (handler)
        handler(tag);
}

static bool closeOnTap(cWidget* window, sGuiEvent& event)
{
    if (event.kind != eGuiEvent::TouchBegan)
        return false;
    report(0);
    window->removeFromParent();
    return true;
}

static void closeOnPress(cButton* button)
{
    report(int(button->getTag()));
    // The parent is asked for after the handler has run; a button that has none by then leaves
    // nothing to remove.
    if (cWidget* window = button->getParent())
        window->removeFromParent();
}

cWidget* newWindow(const char* text, eWindowType::Enum type, const fastdelegate::FastDelegate1<int>& handler)
{
    gButtonHandler = handler;
    cDockLayout* window = addLayout({640.0f, 480.0f});
    const sGuiVec2 barSize = window->getContentSize() * sGuiVec2{1.0f, 0.125f};
    sGuiVec2 textPosition = {320.0f, 440.0f};
    switch (type)
    {
    case eWindowType::BottomBar:
        addGround(window, barSize, {0.0f, 0.0f}, window->mSafeMin);
        textPosition.y = window->mSafeMin.y + 40.0f;
        break;
    case eWindowType::TopBar:
        addGround(window, barSize, {0.0f, 1.0f}, {window->mSafeMin.x, window->mSafeMax.y});
        textPosition.y = window->mSafeMax.y - 40.0f;
        break;
    // Panel and TapPanel share this ground. It is centred in 640 by 480 and leaves 20 free on each
    // side, so its top edge is at 460 and the text's position 20 below that.
    default: addGround(window, {600.0f, 440.0f}, {0.5f, 0.5f}, {320.0f, 240.0f}); break;
    }
    addLabel(window, text, textPosition);

    if (type == eWindowType::TapPanel)
    {
        window->setEventHandler(closeOnTap, &gDummyEventTarget);
        addLabel(window, "Tap to dismiss", {320.0f, 50.0f});
    }
    return window;
}

void addButton(cWidget* window, int tag, const char* text)
{
    // The ground and the labels are children too, so only real buttons are counted. The first
    // button goes to a height of 250, the second to 200, the third to 150.
    int buttons = 0;
    for (size_t i = 0; i < window->getChildCount(); i++)
        buttons += dynamic_cast<cButton*>(window->getChild(i)) != nullptr;

    auto* button = window->addChild(new cButton(nullptr, text, FONT), 0, tag);
    button->setPosition({320.0f, 250.0f - 50.0f * buttons});
    button->setScale(std::min(1.0f, 50.0f / button->getContentSize().x));
    button->mOnPressed.addHandler(closeOnPress, &gDummyEventTarget);
}

void destroyWindow(cWidget* window)
{
    window->removeFromParent();
}

void addNotification(const char* format, ...)
{
    char message[4096];
    va_list arguments;
    va_start(arguments, format);
    std::vsnprintf(message, sizeof message, format, arguments);
    va_end(arguments);

    // One every three seconds.
    static int64_t nextTime = 0; // Unix time
    const int64_t now = cSingleton<cTimer>::mSingleton->getUnixDate();
    // nextTime is when the latest banner starts. Three calls within one second get delays of 0, 3
    // and 6. A call two seconds after the latest start waits 1 more, and from three seconds on
    // there is no wait.
    const int64_t delay = nextTime + 2 < now ? 0 : nextTime - now + 3;
    nextTime = now + delay;

    cDockLayout* banner = addLayout({960.0f, 640.0f});
    banner->setVisible(false);
    const sGuiVec2 top = {480.0f, banner->mSafeMax.y};
    addGround(banner, {800.0f, 16.0f}, {0.5f, 1.0f}, top);
    addLabel(banner, cLocalizedString(message, FromFLOC), top)->setAnchorPoint({0.5f, 1.0f});
    // The banner is in the tree from the start and waits there unseen. It shows for 2.5 seconds,
    // which leaves half a second before the next one.
    banner->runAction(new cGuiSequence({new cGuiDelay(float(delay)), new cGuiSet(cWidget::getPropertyVisible(), true),
                                        new cGuiDelay(2.5f), new cGuiRemove}));
}
