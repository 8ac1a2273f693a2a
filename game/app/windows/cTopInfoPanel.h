#pragma once

#include "engine/core/cEvent.h"
#include "engine/gui/widgets/cDockLayout.h"

class IPanelDock;
namespace Zelk
{
class cButton;
class cLabel;
} // namespace Zelk

/// A strip along the top of the screen: the vehicle's name, the coins as they change, and a back button that slides in
/// when it is wanted. Its maker adds it to the GUI.
class cTopInfoPanel : public Zelk::cDockLayout
{
public:
    enum eTag
    {
        VehicleName = 1,
        Back = 4097,
    };

    explicit cTopInfoPanel(IPanelDock* dock);

    void setBackVisible(bool visible);
    int getPressedID() const { return mPressedID; } // the tag of the button that was pressed last

    Zelk::cEvent<cTopInfoPanel*> mPressedEvent;

private:
    void onButtonPressed(Zelk::cButton* button);
    void update(float dt);

    int mPressedID = -1;
    Zelk::cLabel* mCoinLabel = nullptr;
    int mShownCoins;
};
