/*
 * Shows one panel at a time over the menu world and sends the player on to the chosen mode. Panels
 * are made by name, and changePanel is the one place that swaps them and decides whether the
 * shared back button is visible. play starts the change of state and sets mLeaving, which stops
 * the merging of the cloud copy in update. Leaving takes everything down in onExit, which runs
 * twice when a loading window is used.
 */
#include "game/app/states/cGSMenu.h"

#include "game/app/cApplication.h"
#include "game/app/states/cGSCartoon.h"
#include "game/app/states/stateWidgets.h"
#include "game/app/windows/cCreditsWindow.h"
#include "game/app/windows/cCustomizeControlsWindow.h"
#include "game/app/windows/cMainMenuWindow.h"
#include "game/app/windows/cMessageBox.h"
#include "game/app/windows/cSettingsWindow.h"
#include "game/app/windows/cStatisticsWindow.h"
#include "game/audio/cGameMusic.h"
#include "game/data/save/cUserData.h"
#include "game/worlds/cGameWorldMenu.h"

using namespace Zelk;

static constexpr int BACK_BUTTON = 1; // a tag
static constexpr int QUIT = 3;        // a message box's result

template <class Panel>
static IPanel* make(IPanelDock* dock)
{
    return new Panel(dock);
}

/// It puts itself on the screen.
static IPanel* makePanel(const char* name, IPanelDock* dock)
{
    // Names are compared by their text, so a caller may pass any buffer. One that is not in the
    // table is logged and gives null, which leaves the menu without a panel.
    static constexpr std::pair<std::string_view, IPanel* (*)(IPanelDock*)> PANELS[] = {
        {PANEL_MAIN_MENU, make<cMainMenuWindow>},
        {PANEL_SETTINGS, make<cSettingsWindow>},
        {PANEL_STATISTICS, make<cStatisticsWindow>},
        {PANEL_CREDITS, make<cCreditsWindow>},
        {PANEL_CUSTOMIZE_CONTROLS, make<cCustomizeControlsWindow>},
    };
    for (const auto& [panelName, create] : PANELS)
        if (panelName == name)
            return create(dock);
    cLogger::logInternal(eLogSeverity::CodeError, "Invalid panel name:%s", name);
    return nullptr;
}

cGSMenu::cGSMenu() = default;
cGSMenu::~cGSMenu() = default;

void cGSMenu::onEnter(const char* previousState, const char* parameter)
{
    cSingleton<cGameMusic>::mSingleton->playMenuMusic();
    mDock = addDock(eLayer::State);
    addBackButton(mDock.get(), {70, mDock->mSafeMax.y - 45}, BACK_BUTTON, {this, &cGSMenu::onButtonPressed});

    // Decides what the back button does later: after the end of the story it leads on into the
    // game instead of to another panel.
    mStoryEnded = parameter && std::string_view(parameter) == PANEL_CREDITS;
    changePanel(mStoryEnded ? PANEL_CREDITS : mPanelName.c_str());
    mWorld = new cGameWorldMenu;
    // The state is entered again after a run, and the flag from the last departure would keep
    // update from merging.
    mLeaving = false;
}

void cGSMenu::update(float dt)
{
    application().onMenuFrame();
    if (!mLeaving)
        userData().mCloud.mergeCopy();
    if (mWorld)
        mWorld->update(dt);
}

void cGSMenu::onExit(const char* nextState)
{
    dismiss(mDock);
    // onLoadingDeinit has already come through here when the real onExit follows. Clearing the
    // pointer in the same step keeps onRemove from being called a second time.
    if (mPanel)
        std::exchange(mPanel, nullptr)->onRemove();
    mWorld.reset();
}

void cGSMenu::onLoadingFinished()
{
    if (cGuiFocusHandler* cursor = guiManager().mFocusHandler)
        cursor->setEnabled(true);
}

void cGSMenu::changePanel(const char* name)
{
    // onEnter passes this string's own buffer as the name, so the lines below read the member and
    // not the argument.
    mPanelName = name;
    if (IPanel* old = std::exchange(mPanel, makePanel(mPanelName.c_str(), this)))
        old->onRemove();
    // A panel with an empty back name has nowhere to go back to, so the button is hidden.
    mDock->getChildByTag(BACK_BUTTON)->setVisible(mPanel && *mPanel->getOnBackPanelName());
}

void cGSMenu::play(const char* mode)
{
    userData().mCloud.mergeCopy(); // now or in the next menu: from here on the story decides where to go
    mLeaving = true;
    const std::string_view chosen = mode ? mode : PLAY_CAREER;
    if (chosen == PLAY_CAREER)
        changeBehindLoadingWindow(cGSCartoon::getStateTowardsCamp(), "", eLoadingWindowMode::Career);
    else if (chosen == PLAY_SURVIVAL)
        changeBehindLoadingWindow("survivalbase", "", eLoadingWindowMode::Default);
    else if (chosen == PLAY_KILLEMALL)
        changeBehindLoadingWindow("killemallbase", "", eLoadingWindowMode::Default);
}

void cGSMenu::onMessageBoxFinished(cMessageBox* box)
{
    if (box->getResult() == QUIT)
        application().quit();
}

void cGSMenu::onButtonPressed(cButton* button)
{
    // The panel is gone once the screen is covered, and a late press must not reach it.
    if (!mPanel)
        return;
    mPanel->onBackAction();
    // The flag is cleared as it is read, so the detour into the game happens once.
    if (!std::exchange(mStoryEnded, false))
        return changePanel(mPanel->getOnBackPanelName());

    mPanelName = PANEL_MAIN_MENU; // for the next visit
    play(PLAY_CAREER);
}
