#pragma once

#include "engine/gui/widgets/cDockLayout.h"
#include "game/app/windows/IPanel.h"
#include "game/app/windows/IPanelDock.h"

namespace Zelk
{
class cScrollArea;
}

/// The menu's panel on which the credits roll, round and round, unless a finger holds them. For players whose
/// achievements got lost on the way, a tap in the corner of the version reports them all again.
class cCreditsWindow : public IPanel, public Zelk::cDockLayout
{
public:
    enum eTag
    {
        Roll = 1,
        Version = 2,
    };

    explicit cCreditsWindow(IPanelDock* dock); // puts itself on the screen

    const char* getOnBackPanelName() override { return PANEL_SETTINGS; }
    void onRemove() override;

private:
    void addRoll();
    float getRollEnd() const; // the virtual position at which the last line has left the screen
    void update(float dt);
    bool eventHandler(cWidget* widget, Zelk::sGuiEvent& event);

    Zelk::cScrollArea* mRoll = nullptr;
    bool mUploadForced = false;
};
