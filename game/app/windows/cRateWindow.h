#pragma once

#include "engine/core/cEvent.h"
#include "engine/gui/widgets/cDockLayout.h"

namespace Zelk
{
class cButton;
}

/// Asks the player to rate the game in the store. `cRatePrompt` decides when.
class cRateWindow : public Zelk::cDockLayout
{
public:
    enum eTag
    {
        Later = 0,
        Rate = 1,
    };

    /// Whether the player has pressed RATE in the version that is running.
    static bool isVersionRated();

    cRateWindow();
    void show();

    Zelk::cEvent<cRateWindow*> mClosedEvent; // by either button

private:
    void onButtonPressed(Zelk::cButton* button);
};
