#include "tests/player/cScreens.h"

#include "game/app/states/cGSGame.h"
#include "game/app/windows/cLoadingWindow.h"
#include "game/app/windows/cOurGamesWindow.h"
#include "game/worlds/gameplay/cGameWorldZoduzoruzi.h"

using namespace Zelk;

static constexpr float PATIENCE = 30.0f, GLANCE = 0.6f; // seconds
static constexpr int MOST_TAPS = 60;

void cScreens::press(std::string_view caption)
{
    tap(mGame.findButton(caption), caption);
}

void cScreens::pressPicture(int tag)
{
    tap(mGame.findWidget<cButton>([&](const cButton& each) { return each.getTag() == tag; }),
        "button " + std::to_string(tag));
}

void cScreens::chooseMap(std::string_view name)
{
    const cWidget* label = mGame.findWidget([&](const cWidget& each) { return mGame.textOf(each) == name; });
    tap(label ? label->getParent() : nullptr, name);
}

void cScreens::enterMode(std::string_view caption)
{
    for (int taps = 0; taps < MOST_TAPS && !mGame.findButton(caption) && !mGame.findButton("PLAY"); taps++)
        goBack();
    if (!mGame.findButton(caption))
        press("PLAY");
    press(caption);
}

void cScreens::leaveRun()
{
    const auto findWayOut = [this] {
        cButton* button = nullptr;
        for (const char* caption : {"BACK TO CAMP", "TO CAMP", "MENU"})
            button = button ? button : mGame.findButton(caption);
        return button;
    };
    if (static_cast<cGSGame*>(mGame.engine().mStateManager.getCurrentStateClass())->getWorld()->isPlaying())
        goBack();
    mGame.waitUntil([&] { return findWayOut() || mGame.getState() != "game"; }, PATIENCE);
    settle(); // the story's last run has no results

    // Results take their time to feel touches, and those of kill-all lead out through the pause menu.
    for (int taps = 0; taps < MOST_TAPS && mGame.getState() == "game"; taps++)
        tap(findWayOut(), "way out of the run");
}

void cScreens::settle()
{
    for (int taps = 0; taps < MOST_TAPS; taps++)
    {
        mGame.frame();
        mGame.waitUntil([this] { return !mGame.findWidget<cLoadingWindow>() && mGame.getState() != "splash"; },
                        PATIENCE);
        mGame.wait(GLANCE);
        if (!mGame.findWidget<cLoadingWindow>() && !dismissSomething())
            return;
    }
    throw sGivingUp("The screen \"" + mGame.getState() + "\" never comes to rest.");
}

void cScreens::tap(const cWidget* widget, std::string_view what)
{
    if (!mGame.tap(widget))
        throw sGivingUp("The screen \"" + mGame.getState() + "\" has no " + std::string(what) + ".");
    settle();
}

void cScreens::goBack()
{
    for (const bool down : {true, false})
    {
        mGame.key(eGuiKey::Back, down);
        mGame.frame();
    }
    settle();
}

bool cScreens::dismissSomething()
{
    if (mGame.getState() == "cartoon")
        mGame.tap(mGame.middleOf(*cSingleton<cGuiManager>::mSingleton->getRootWidget()));
    else if (cWidget* advertisement = mGame.findWidget<cOurGamesWindow>()) // its only button comes late
        mGame.tap(mGame.findWidget<cButton>([](const cButton&) { return true; }, advertisement));
    else
        return mGame.tapButton("LATER") || mGame.tapButton("OK");
    return true;
}
