#pragma once

#include "engine/gui/widgets/cDockLayout.h"
#include "game/app/windows/IPanel.h"
#include "game/app/windows/IPanelDock.h"

namespace Zelk
{
class cButton;
}

/// The menu's panel of what the player has done, in this story or in all.
class cStatisticsWindow : public IPanel, public Zelk::cDockLayout
{
public:
    enum eTag
    {
        Story = 1,
        Overall = 2,
        Outline = 3, // around the one of the two that is shown
        FirstRow = 1000,
    };

    explicit cStatisticsWindow(IPanelDock* dock); // puts itself on the screen

    const char* getOnBackPanelName() override { return PANEL_MAIN_MENU; }
    void onRemove() override;

private:
    void onButtonPressed(Zelk::cButton* button);
    void showStats(bool overall);

    cWidget* mPanel = nullptr;
};
