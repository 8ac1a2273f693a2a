#pragma once

#include "engine/gui/widgets/cDockLayout.h"
#include "game/app/windows/IPanel.h"

class cMessageBox;
class cSettingsWindow;
class cTopInfoPanel;
class IPanelDock;
namespace Zelk
{
class cButton;
}

/// The menu's first panel: the title, three buttons of which PLAY gives way to the three modes, and the links in the
/// corners. A chosen mode begins once the cloud's copy of the save game is merged, or has taken too long.
class cMainMenuWindow : public Zelk::cDockLayout, public IPanel
{
public:
    enum eTag
    {
        None = -1,
        GameServices = 2,
        Settings = 3,
        Play = 4,
        Statistics = 5,
        Story = 8,
        Survival = 9,
        TimeTrial = 10,
        OurGames = 11,
        CommunityPage = 12,
        NewsPage = 13,
        ServicesPopup = 14, // in the GUI root
        Achievements = 15,
        Leaderboards = 16,
        CloseServices = 18,
        SyncPopup = 19, // in the GUI root
    };

    /// Puts itself on the screen. Without a dock the buttons that lead elsewhere do nothing.
    explicit cMainMenuWindow(IPanelDock* dock);

    void onRemove() override;

    // Without waiting for the cloud.
    void playStory() { play(Story); }
    void playSurvival() { play(Survival); }
    void playRampage() { play(TimeTrial); }

    void onSettingsFinished(cSettingsWindow* settings) {}
    void onTopPanelButtonPressed(cTopInfoPanel* panel);

private:
    virtual void initComponents();
    void showMainButtons();
    void hideMainButtons();
    void showModeButtons();
    void onButtonPressed(Zelk::cButton* button);
    void changePanel(const char* name);

    bool eventHandler(cWidget* widget, Zelk::sGuiEvent& event);
    void askToExit();
    void onExitDialogFinished(cMessageBox* box);

    void showGPlayServices();
    bool eventGpHandler(cWidget* panel, Zelk::sGuiEvent& event);
    void closeGPSettings();

    void chooseMode(eTag mode);
    void showSyncData();
    bool eventHandlerAtSyncPopup(cWidget* widget, Zelk::sGuiEvent& event) { return true; }
    void pollThreadSchedule(float dt);
    void enterToGame();
    void play(eTag mode);

    IPanelDock* mDock;
    float mSyncElapsed = 0.0f; // seconds of waiting for the cloud
    eTag mPendingPlay = None;  // the mode that waits for the cloud
};
