#pragma once

#include "game/app/states/cGameState.h"

class cGameWorldBase;
class cGarageWindow;
class cMessageBox;
class cMissionWindow;
namespace Zelk
{
class cButton;
class cScrollArea;
} // namespace Zelk

/// The camp between two days. Its people give missions and rewards; after the story a row of maps takes their place. GO
/// opens the garage, and GO in the garage begins the next day.
class cGSBase : public cGameState
{
public:
    cGSBase();
    ~cGSBase() override;

    void onEnter(const char* previousState, const char* parameter) override;
    void onLoadingFinished() override;
    void update(float dt) override;
    void onExit(const char* nextState) override;

private:
    enum eTag
    {
        Go = 1,
        Coins,
        Back,
        Title,

        // In the map selector.
        FirstMap = 100,
        Arrow = 111,
    };

    void addTopBar();
    void refreshLabels();
    void announceFreeRoam();
    void onMessageBoxFinished(cMessageBox* box);

    void showAgenda(); // the missions or the maps
    void showMissionWindow();
    void onMissionWindowFinished(cMissionWindow* window);
    void focusGo();
    void showMapSelector();

    void onButtonPressed(Zelk::cButton* button);
    void chooseMap(int index);
    void go();
    void back();
    void openGarage();
    void closeGarage();
    void startDay();
    void showOwnCar();

    Zelk::shared_ptr<Zelk::cDockLayout> mDock; // null while the camp isn't shown, like all that follows
    Zelk::shared_ptr<cGameWorldBase> mWorld;
    int mShownCoins = -1;

    // One of the three at a time.
    Zelk::shared_ptr<cGarageWindow> mGarageWindow;
    Zelk::shared_ptr<cMissionWindow> mMissionWindow;
    Zelk::shared_ptr<Zelk::cScrollArea> mMapSelector;
};
