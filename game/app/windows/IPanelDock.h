#pragma once

// The menu's panels.
inline constexpr char PANEL_MAIN_MENU[] = "mainmenu";
inline constexpr char PANEL_SETTINGS[] = "settings";
inline constexpr char PANEL_STATISTICS[] = "statistics";
inline constexpr char PANEL_CREDITS[] = "credits";
inline constexpr char PANEL_CUSTOMIZE_CONTROLS[] = "customizecontrols";

// The ways to play.
inline constexpr char PLAY_CAREER[] = "career";
inline constexpr char PLAY_SURVIVAL[] = "survival";
inline constexpr char PLAY_KILLEMALL[] = "killemall";

/// What a panel asks of the menu that shows it.
class IPanelDock
{
public:
    virtual const char* getCurrentPanelName() = 0;
    /// Makes the new panel, which puts itself on the screen, and then tells the old one to go.
    virtual void changePanel(const char* name) = 0;
    /// Leaves the menu through the loading window.
    virtual void play(const char* mode) = 0;

protected:
    ~IPanelDock() = default;
};
