#pragma once

#include "game/app/states/cGameState.h"
#include "game/app/windows/IPanelDock.h"

#include <string>

class IPanel;
class cGameWorldMenu;
class cMessageBox;
namespace Zelk
{
class cButton;
}

/// The menu: one panel at a time in front of the coast, and the back button that they share. It opens on the panel on
/// which it was left. With the parameter "credits" it rolls those, and its back button then leads on to free roam.
class cGSMenu : public cGameState, public IPanelDock
{
public:
    cGSMenu();
    ~cGSMenu() override;

    void onEnter(const char* previousState, const char* parameter) override;
    void update(float dt) override;
    void onExit(const char* nextState) override;
    void onLoadingDeinit() override { onExit(nullptr); }
    void onLoadingFinished() override;

    const char* getCurrentPanelName() override { return mPanelName.c_str(); }
    void changePanel(const char* name) override;
    void play(const char* mode) override; // null: the story

    /// For a question whether to quit. The main panel, which asks it, hears the answer itself.
    void onMessageBoxFinished(cMessageBox* box);

private:
    void onButtonPressed(Zelk::cButton* button);

    Zelk::shared_ptr<Zelk::cDockLayout> mDock;
    IPanel* mPanel = nullptr; // belongs to the GUI root
    std::string mPanelName = PANEL_MAIN_MENU;
    Zelk::shared_ptr<cGameWorldMenu> mWorld;
    bool mStoryEnded = false; // these credits are its end
    bool mLeaving = false;    // it only waits for the loading window
};
