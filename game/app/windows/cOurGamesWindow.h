#pragma once

#include "engine/gui/widgets/cDockLayout.h"

namespace Zelk
{
class cButton;
}

/// A picture of our other games, for when no network has an advertisement. A touch anywhere leads to our page in the
/// store; the cross that only closes it comes after three seconds. It shows itself and belongs to the GUI.
class cOurGamesWindow : public Zelk::cDockLayout
{
public:
    cOurGamesWindow();

private:
    bool eventHandler(cWidget* widget, Zelk::sGuiEvent& event);
    void onButtonPressed(Zelk::cButton* button) { close(); }
    void showCloseBtnSchedule(float elapsed);
    void close();

    int64_t mOpenTime; // Unix seconds
    Zelk::cButton* mCloseButton = nullptr;
};
