#pragma once

#include "engine/gui/widgets/cDockLayout.h"
#include "game/app/windows/IPanel.h"
#include "game/app/windows/IPanelDock.h"

namespace Zelk
{
class cButton;
}

/// The menu's panel on which the player drags the driving controls to where his thumbs are. The save game gets their
/// places when the panel is left.
class cCustomizeControlsWindow : public IPanel, public Zelk::cDockLayout
{
public:
    enum eTag
    {
        Left = 2, // or the pad
        Right = 3,
        Gas = 4,
        Brake = 5,
        Reset = 6,
    };

    explicit cCustomizeControlsWindow(IPanelDock* dock); // puts itself on the screen

    const char* getOnBackPanelName() override { return PANEL_SETTINGS; }
    void onRemove() override;

private:
    void addControls();
    void onButtonPressed(Zelk::cButton* button);

    cWidget* mControls = nullptr; // slides in their place when the panel fades, so their positions are always true
};
