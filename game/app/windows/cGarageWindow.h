#pragma once

#include "engine/gui/widgets/cDockLayout.h"
#include "game/data/records/cVehicleTuning.h"

class cGameWorldBase;
struct sPlace;
namespace Zelk
{
class cButton;
class cLabel;
class cScrollArea;
} // namespace Zelk

/// The tags of the garage's widgets.
namespace eWidgetID
{
enum Enum : int
{
    VehicleName = 2,
    NextVehicle = 3,
    PreviousVehicle = 4,
    NextWeapon = 5,
    PreviousWeapon = 6,
    LockSign = 7,

    // The parts: a tile in the strip, and in the garage itself that part's upgrade window.
    Weapon = 8,
    Ammo = 9,
    Engine = 10,
    FuelTank = 11,
    Durability = 12,

    Upgrade = 13,
    CloseUpgrade = 14,
    StripBacking = 15,
};
constexpr Enum PARTS[] = {Weapon, Ammo, Engine, FuelTank, Durability};
} // namespace eWidgetID

/// Of the four parts of a vehicle. Anything else is an error, and answers `eTuningType::Weapon`.
eTuningType::Enum getTuningType(eWidgetID::Enum id);

/// Lies over the camp, which shows the vehicle: arrows to choose it, and a strip of five tiles for its parts. A tile
/// opens the part's upgrade window, in which the next level is bought; beside the weapon's, the arrows choose weapons.
/// What is still locked can be looked at, but never becomes the save game's choice.
class cGarageWindow : public Zelk::cDockLayout
{
public:
    explicit cGarageWindow(cGameWorldBase* world); // joins the GUI; the camp takes it away

    void show(); // once
    virtual void update(float dt) { updatePrevNextButtons(dt); }

    void showPartsWindow(); // builds the tiles anew
    void hidePartsWindows();

    /// The world shows another vehicle now.
    void handleVehicleChanged(int vehicleID);

private:
    /// How far a part has come.
    struct sPart
    {
        bool isUpgradable() const { return tuning && level >= 0 && level < tuning->getTopLevel(); }
        int getPrice() const { return isUpgradable() ? tuning->getPrice(level) : 0; }
        bool isEndless() const; // the fuel, after the story

        eWidgetID::Enum id;
        const cVehicleTuning* tuning = nullptr; // null without a record
        int level = -1;                         // -1: the player doesn't have it
        int icon = 0;                           // its tile in the sheet
    };

    /// A row of the upgrade window.
    struct sStatistic
    {
        std::string name;
        int now;
        int next; // one level higher
    };

    void announceNewModes();
    void addArrows(eWidgetID::Enum previous, eWidgetID::Enum next);
    void updatePrevNextButtons(float dt);
    void slideArrows(eWidgetID::Enum previous, eWidgetID::Enum next, bool wanted, float& timer, float dt);

    sPart describePart(eWidgetID::Enum id, int weaponID) const;
    bool isLocked(const sPart& part) const;
    static void addEndlessSign(cWidget* parent, const sPlace& place);
    void drawPart(cWidget* tile, const sPart& part) const;

    void onButtonPressed(Zelk::cButton* button);
    void stepVehicle(int direction);
    void stepWeapon(int direction);
    void openPart(eWidgetID::Enum id);

    // cGarageWindow_upgrade.cpp
    cWidget* showUpgradeWindow(eWidgetID::Enum id); // of a part that has a record
    bool isUpgradeWindowOpen() const;
    std::vector<sStatistic> getStatistics(const sPart& part) const;
    void addStatistics(cWidget* panel, const sPart& part) const;
    bool upgradeWindowEventHandler(cWidget* panel, Zelk::sGuiEvent& event);
    void closeUpgradeWindow(eWidgetID::Enum id);
    void returnToTile(eWidgetID::Enum id);
    void buyUpgrade(eWidgetID::Enum id);
    static bool payFor(const sPart& part); // or tells why not
    void upgradeWeapon(const sPart& part);
    void upgradeVehicle(const sPart& part);

    Zelk::cScrollArea* mPartsArea = nullptr; // null while hidden
    Zelk::cLabel* mNameLabel = nullptr;
    int mVehicleID = 0;              // on show
    int mWeaponID = 0;               // on show; -1 for none
    float mVehicleArrowTimer = 1.0f; // seconds until arrows that were sent away may come back
    float mWeaponArrowTimer = 1.0f;
    cGameWorldBase* mWorld;
    bool mPartsShown = true;
};
