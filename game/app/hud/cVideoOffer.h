#pragma once

#include "engine/core/cEvent.h"
#include "engine/gui/cWidget.h"

class cMessageBox;
namespace Zelk
{
class cButton;
}

/// A panel beside the results that promises coins for watching a video. They are paid even if the player has left for
/// the camp before it ends.
class cVideoOffer : public Zelk::cWidget
{
public:
    static bool isOpen(int coins); // some video is ready, and the coins are worth one

    explicit cVideoOffer(int coins);

    Zelk::cEvent<int> mPaidEvent; // the coins, when the player has read that he got them

private:
    void feelTouches(float elapsed);
    bool handleEvent(Zelk::sGuiEvent& event) override; // all of it is a button
    void onButtonPressed(Zelk::cButton* button) { accept(); }
    void accept();
    void onRewardedVideoCompleted(int coins);
    void onRewardedVideoDialogFinished(cMessageBox* box);

    const int mCoins;
};
