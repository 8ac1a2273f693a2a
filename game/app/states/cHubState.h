#pragma once

#include "game/app/states/cGameState.h"

class cGameWorldBase;
struct sPressHandler;
namespace Zelk
{
class cButton;
}

/// Where a run outside the story is chosen: a car in Greg's yard, fully tuned, between two arrows, and the mode's maps
/// below it. Locked cars can be looked at, but only what can be played reaches the save game.
class cHubState : public cGameState
{
public:
    cHubState();
    ~cHubState() override;

    void onEnter(const char* previousState, const char* parameter) override;
    void update(float dt) override;
    void onExit(const char* nextState) override;

    void back();
    void showRampageLockedDialog() {} // a tap on a map says what is missing

protected:
    enum eTag
    {
        Back = 1,
        VehicleName,
        NextVehicle,
        PreviousVehicle,
        LockSign,
        FirstMap = 7, // plus the map's ID
    };

    // What the mode keeps in the save game.
    virtual int getStoredVehicle() const = 0;
    virtual void storeVehicle(int id) = 0;
    virtual bool isVehicleUnlocked(int id) const = 0;

    virtual void addMaps(Zelk::cDockLayout* dock, const sPressHandler& onPress) = 0;
    /// What the player must do before he may play that map, or null.
    virtual const char* getObstacle(int mapID) const = 0;
    virtual void play(int mapID) = 0;

    static bool isChapterOneFinished();

private:
    void addVehiclePicker(const sPressHandler& onPress);
    void onButtonPressed(Zelk::cButton* button);
    void onMapPressed(int mapID);
    void browseVehicles(int step);
    void showVehicle(int id);

    Zelk::shared_ptr<Zelk::cDockLayout> mDock;
    Zelk::shared_ptr<cGameWorldBase> mWorld; // knows the car on show
};
