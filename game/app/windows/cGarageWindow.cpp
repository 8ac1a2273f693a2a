/*
 * Lets the player leaf through vehicles and weapons in front of a world that shows the car, and
 * see and open the parts of the vehicle on show. `mVehicleID` and `mWeaponID` hold what is on
 * show, which may be locked and then differs from the choice in the save data. Button presses are
 * told apart by tag in onButtonPressed(); a step changes the world's car or its tuning and
 * rebuilds the strip of parts. show() must come before the other steps, as it makes the children
 * that they look up by tag without a test.
 */
#include "game/app/windows/cGarageWindow.h"

#include "engine/core/cLogger.h"
#include "engine/core/scalar.h"
#include "engine/frame/cGameEngine.h"
#include "engine/gui/widgets/cScrollArea.h"
#include "game/app/services/cRatePrompt.h"
#include "game/app/widgets/cButtonPanel.h"
#include "game/app/windows/browsing.h"
#include "game/app/windows/cMessageBox.h"
#include "game/data/records/cGameData.h"
#include "game/data/save/cUserData.h"
#include "game/worlds/cGameWorldBase.h"

using namespace Zelk;
using namespace eWidgetID;

static constexpr float ARROW_AWAY_INSET = -220.0f; // from the screen's side
static constexpr float ARROW_MARGIN = 20.0f;
static constexpr float ARROW_WAIT = 1.0f;       // seconds
static constexpr float ARROW_MIN_SPEED = 10.0f; // units a second
static constexpr float ARROW_SPEED = 50.0f;     // times the root of the way that is left
// Given as the time step, it outlasts ARROW_WAIT and makes a single step longer than the whole
// way.
static constexpr float AT_ONCE = 10.0f;         // seconds; more than any arrow needs

static constexpr sGuiVec2 STRIP_SIZE = {1200.0f, 280.0f};
static constexpr float TILE_SPACING = 240.0f;
static constexpr sGuiVec2 ICON_SIZE = {256.0f, 128.0f};
static constexpr float NOTCH_WIDTH = 13.0f, BAR_HEIGHT = 32.0f;

/// Fast at first, and gently into place.
static void slideTowards(cWidget* arrow, const sGuiVec2& target, float dt)
{
    const sGuiVec2 way = target - arrow->getPosition();
    const float distance = way.length();
    // The speed falls with the root of the distance: 300 units away it is about 866 units a
    // second, 4 units away it is 100. The minimum makes sure that the arrow arrives.
    const float step = std::max(ARROW_MIN_SPEED, ARROW_SPEED * std::sqrt(distance)) * dt;
    // Taking the target when the step reaches it prevents overshooting, and also keeps a distance
    // of zero out of the division.
    arrow->setPosition(distance <= step ? target : arrow->getPosition() + way * (step / distance));
}

eTuningType::Enum getTuningType(eWidgetID::Enum id)
{
    switch (id)
    {
    case Ammo: return eTuningType::AmmoBox;
    case Engine: return eTuningType::Engine;
    case FuelTank: return eTuningType::Fuel;
    case Durability: return eTuningType::Chassis;
    default:
        // Weapon ends up here too, since its upgrades belong to the weapon's record and not to the
        // vehicle's tuning. describePart() deals with it before calling this.
        cLogger::logInternal(eLogSeverity::CodeError, "cannot convert widget id to tuning type");
        return eTuningType::Weapon;
    }
}

cGarageWindow::cGarageWindow(cGameWorldBase* world)
    : cDockLayout(eDockLayout::FitWidth, DESIGN_SIZE, true), mWorld(world)
{
    guiRoot()->addChild(this, eLayer::Garage);
    cSingleton<cGameEngine>::mSingleton->mMainQueue.schedule({this, &cGarageWindow::update}, this, 0.0f, false);
}

void cGarageWindow::show()
{
    // Either the news or the rating prompt, never both. The news unlocks the map that is tested
    // here, so it appears only once.
    if (userData().getLastUnlockedMap() >= 1 && !userData().isKillemallMapUnlocked(0))
        announceNewModes();
    else
        ratePrompt().showRateAfterLevelComplete(userData().getCurrentMap());

    mNameLabel = addLabel(this, NO_TEXT, FONT_BIG, {.at = {600, mSafeMax.y - 45}, .z = 1, .tag = VehicleName});
    addArrows(PreviousVehicle, NextVehicle);
    addArrows(PreviousWeapon, NextWeapon);
    addSprite(this, "images/garage/locked.png", {.at = {600, getVehicleHeight(this)}, .z = 1, .tag = LockSign});
    addPanel(this, {1240, 100}, {.at = {600, -20}, .anchor = ANCHOR_BOTTOM, .tag = StripBacking, .opacity = 0.5f});

    const int vehicleID = userData().getCurrentVehicle();
    // The car is changed only if the world shows another one than the save data names.
    if (mWorld->getCarId() != vehicleID)
        mWorld->changeCar(vehicleID, false);
    // Fills the label, lock sign and strip, so all of these children must have been added above.
    handleVehicleChanged(vehicleID);
    // Both pairs of arrows were made at the same places. This sends the unwanted one off the
    // screen before the player sees them overlap.
    updatePrevNextButtons(AT_ONCE);
}

void cGarageWindow::showPartsWindow()
{
    mPartsShown = true;
    mNameLabel->setVisible(true);
    getChildByTag(StripBacking)->setVisible(true);

    // The strip is rebuilt from scratch, because its tiles are drawn once and don't follow later
    // changes. Call this again after anything that alters a level, a price or the chosen weapon.
    if (mPartsArea)
        mPartsArea->removeFromParent();
    mPartsArea = addChild(new cScrollArea(STRIP_SIZE));
    mPartsArea->setVirtualContentSize(STRIP_SIZE, true);
    // Without a record the strip stays empty, but the area exists.
    if (!gameData().getVehicleByID(mVehicleID))
        return;

    for (eWidgetID::Enum id : PARTS)
    {
        auto* tile =
            addWidget(mPartsArea, new cButtonPanel("images/garage/upgrade_panel.png", NO_TEXT),
                      {.at = {10 + TILE_SPACING * float(id - Weapon), 10}, .anchor = ANCHOR_BOTTOM_LEFT, .tag = id});
        tile->mOnPressed.addHandler({this, &cGarageWindow::onButtonPressed}, this);
        // Shows the weapon that the vehicle carries according to the save data, not `mWeaponID`,
        // which may be a locked one that is only being looked at.
        drawPart(tile, describePart(id, userData().getCurrentWeapon(mVehicleID)));
    }
}

void cGarageWindow::hidePartsWindows()
{
    // Also stops updatePrevNextButtons(), which would otherwise make the arrows visible again.
    mPartsShown = false;
    if (mPartsArea)
        std::exchange(mPartsArea, nullptr)->removeFromParent();
    for (eWidgetID::Enum id : {StripBacking, VehicleName, PreviousVehicle, NextVehicle, PreviousWeapon, NextWeapon})
        getChildByTag(id)->setVisible(false);
}

void cGarageWindow::handleVehicleChanged(int vehicleID)
{
    // Both IDs are set before the strip is rebuilt, since describePart() reads the vehicle from
    // here. The weapon starts over with the one that the new vehicle carries.
    mVehicleID = vehicleID;
    mWeaponID = userData().getCurrentWeapon(vehicleID);

    mNameLabel->setText(getVehicleTitle(vehicleID));
    getChildByTag(LockSign)->setVisible(!userData().isVehicleUnlocked(vehicleID));
    showPartsWindow();
}

void cGarageWindow::announceNewModes()
{
    // Unlocked before the box is shown, so the modes are available however the box is closed.
    userData().unlockKillemallMap(0);
    auto* box =
        new cMessageBox("GOOD NEWS",
                        "#FFCC35TIME TRIAL#FFFFFF AND #FFCC35SURVIVAL MODES#FFFFFF ARE NOW #FFCC35UNLOCKED!#FFFFFF "
                        "YOU CAN FIND THEM IN THE\n#FFCC35MAIN MENU-> PLAY SECTION #FFFFFF",
                        eMessageBoxType::Centered);
    box->show();
}

// --- the arrows -----------------------------------------------------------------------------------------------------

void cGarageWindow::addArrows(eWidgetID::Enum previous, eWidgetID::Enum next)
{
    const sPressHandler onPress(this, &cGarageWindow::onButtonPressed);
    for (cButton* arrow : {addArrow(this, -1, 2, previous, onPress), addArrow(this, +1, 2, next, onPress)})
        arrow->mMargins = {ARROW_MARGIN, ARROW_MARGIN, ARROW_MARGIN, ARROW_MARGIN};
}

void cGarageWindow::updatePrevNextButtons(float dt)
{
    if (!mPartsShown || !mPartsArea)
        return;
    const auto showWhereListGoesOn = [this](eWidgetID::Enum previous, eWidgetID::Enum next, const sListPlace& place) {
        getChildByTag(previous)->setVisible(place.has(-1));
        getChildByTag(next)->setVisible(place.has(+1));
    };
    // An open upgrade window is a child of this one and bears its part's tag. The weapon arrows
    // are wanted only with the weapon's window open, the vehicle arrows only with no window open;
    // with the engine's window, for example, both pairs leave.
    const bool choosingWeapon = getChildByTag(Weapon), choosingVehicle = !isUpgradeWindowOpen();
    // Visibility is updated only for the pair that is wanted. The other keeps what it had while it
    // slides out.
    if (choosingWeapon)
        showWhereListGoesOn(PreviousWeapon, NextWeapon, findWeapon(mWeaponID)); // the tank's gun is not in the list
    if (choosingVehicle)
        showWhereListGoesOn(PreviousVehicle, NextVehicle, findVehicle(mVehicleID));

    slideArrows(PreviousVehicle, NextVehicle, choosingVehicle, mVehicleArrowTimer, dt);
    slideArrows(PreviousWeapon, NextWeapon, choosingWeapon, mWeaponArrowTimer, dt);
}

/// A pair leaves at once but comes only after a wait, so the two are never taken for each other.
void cGarageWindow::slideArrows(eWidgetID::Enum previous, eWidgetID::Enum next, bool wanted, float& timer, float dt)
{
    // While a pair is unwanted its timer is held at the full second, so each return waits anew.
    // Once wanted, it counts down and the arrows stay put until it falls below zero.
    timer = wanted ? timer - dt : ARROW_WAIT;
    if (wanted && timer >= 0.0f)
        return;
    // The two sides mirror each other: the previous arrow goes to x = 80 or -220, the next one as
    // far from the right side.
    const float inset = wanted ? ARROW_INSET : ARROW_AWAY_INSET;
    slideTowards(getChildByTag(previous), {inset, getArrowHeight(this)}, dt);
    slideTowards(getChildByTag(next), {DESIGN_SIZE.x - inset, getArrowHeight(this)}, dt);
}

// --- the parts ------------------------------------------------------------------------------------------------------

cGarageWindow::sPart cGarageWindow::describePart(eWidgetID::Enum id, int weaponID) const
{
    if (id == Weapon)
    {
        const cWeaponData* weapon = gameData().getWeaponByID(weaponID);
        // A vehicle without a weapon record still gets a picture, that of the machine gun, but no
        // tuning.
        const cWeaponData* pictured = weapon ? weapon : gameData().getWeaponByID(eWeaponID::MachineGun);
        const int level = userData().getWeaponUpgradeLevel(weaponID);
        return {id, weapon ? &weapon->mUpgrade : nullptr, level, pictured ? pictured->getIconIndex(level) : 0};
    }

    const eTuningType::Enum type = getTuningType(id);
    const cVehicleData* vehicle = gameData().getVehicleByID(mVehicleID);
    // Ammunition is of no use without a weapon. The level of -1 makes isLocked() true, even on an
    // unlocked vehicle.
    const bool useless = id == Ammo && weaponID == eWeaponID::None;
    // The picture's number is the distance from Ammo, so the enumeration must keep the order of
    // the tiles in upgrades.png.
    return {id, vehicle ? vehicle->getTuning(type) : nullptr,
            useless ? -1 : userData().getVehicleUpgradeLevel(mVehicleID, type), id - Ammo};
}

bool cGarageWindow::isLocked(const sPart& part) const
{
    return part.level < 0 || !userData().isVehicleUnlocked(mVehicleID);
}

bool cGarageWindow::sPart::isEndless() const
{
    return id == FuelTank && userData().isStoryComplete();
}

void cGarageWindow::addEndlessSign(cWidget* parent, const sPlace& place)
{
    // An 8 turned by a quarter serves as the sign for infinity.
    addLabel(parent, "8", FONT_TEXT, place)->setRotation(PI / 2.0f);
}

/// Price or state, picture and level: the same in the strip and in the upgrade window.
void cGarageWindow::drawPart(cWidget* tile, const sPart& part) const
{
    constexpr int NO_WEAPON_TOP_LEVEL = 9;
    const float middle = centerOf(tile).x;

    const sPlace state = {.at = {middle, 197}, .color = COLOR_RED};
    // The order of the tests matters: a locked part shows no price, and an endless tank is not
    // called maxed out. A part at level 0 that has no price gets no text at all.
    if (isLocked(part))
        addLabel(tile, "LOCKED", FONT_TEXT, state);
    else if (const int price = part.getPrice(); price > 0)
        addText(tile, formatText("#FFFFFF\x01#BASE%d", price), FONT_TEXT, 300,
                {.at = {30, 197},
                 .anchor = ANCHOR_LEFT,
                 .color = userData().getCurrency() < price ? COLOR_RED : sGuiColor3f()});
    else if (part.isEndless())
        addEndlessSign(tile, state);
    else if (part.level > 0)
        addLabel(tile, "MAXED OUT", FONT_TEXT, state);

    cWidget* icon = addTile(tile, part.id == Weapon ? "images/garage/weapons.png" : "images/garage/upgrades.png",
                            ICON_SIZE, part.icon, {.at = {middle, 108}});
    if (isLocked(part))
        icon->setMaterial("greyscale.gmt");

    const int top = part.tuning ? part.tuning->getTopLevel() : NO_WEAPON_TOP_LEVEL;
    // Without levels there is no bar, and the division below would be by zero.
    if (top < 1)
        return;
    // One notch for each level: a top level of 9 makes the bar 117 wide, and level 3 fills a third
    // of it, which is 39 or three notches. The clamp turns the -1 of a useless part into an empty
    // bar.
    const float width = NOTCH_WIDTH * float(top);
    addBar(tile, "images/garage/upgrade_bar.png", {0, 0, width, BAR_HEIGHT}, {0, BAR_HEIGHT, width, BAR_HEIGHT},
           {.at = {middle, 22}})
        ->setValue(float(std::clamp(part.level, 0, top)) / float(top));
}

// --- the buttons ----------------------------------------------------------------------------------------------------

void cGarageWindow::onButtonPressed(cButton* button)
{
    switch (const auto id = eWidgetID::Enum(button->getTag()))
    {
    case PreviousVehicle: stepVehicle(-1); break;
    case NextVehicle: stepVehicle(+1); break;
    case PreviousWeapon: stepWeapon(-1); break;
    case NextWeapon: stepWeapon(+1); break;
    case Weapon:
    case Ammo:
    case Engine:
    case FuelTank:
    case Durability: openPart(id); break;
    // The button itself doesn't know the part. It must be a direct child of the upgrade window,
    // whose tag names it.
    case Upgrade: buyUpgrade(eWidgetID::Enum(button->getParent()->getTag())); break;
    case CloseUpgrade: closeUpgradeWindow(eWidgetID::Enum(button->getParent()->getTag())); break;
    default: break;
    }
}

void cGarageWindow::stepVehicle(int direction)
{
    // Arrows on their way out can still be hit, and the open window would then sell for another vehicle than it shows.
    const sListPlace place = findVehicle(mVehicleID);
    if (isUpgradeWindowOpen() || !place.has(direction))
        return;
    // In range thanks to has(): at index 5 of 6 a step of +1 is refused, and so is any step from a
    // vehicle that is not in the list.
    const int id = gameData().getVehicleByIndex(place.index + direction)->mID;
    mWorld->changeCar(id, false);
    // A locked vehicle can be looked at, but the save data keeps the last unlocked one as the
    // player's choice.
    if (userData().isVehicleUnlocked(id))
        userData().setCurrentVehicle(id);
    handleVehicleChanged(id);
}

void cGarageWindow::stepWeapon(int direction)
{
    const sListPlace place = findWeapon(mWeaponID);
    // The arrows can be pressed while they slide away, so the weapon's window has to be open for a
    // step to count.
    if (!getChildByTag(Weapon) || !place.has(direction))
        return;
    mWeaponID = gameData().getWeaponByIndex(place.index + direction)->mID;
    if (userData().isWeaponUnlocked(mWeaponID))
    {
        // Stored first, because the strip reads the weapon back from the save data.
        userData().setCurrentWeapon(mVehicleID, mWeaponID);
        mWorld->applyCarTuning(false);
        showPartsWindow();
    }
    // A locked weapon gets its window as well, while the car and the strip stay with the one it
    // carries.
    showUpgradeWindow(Weapon);
}

void cGarageWindow::openPart(eWidgetID::Enum id)
{
    const sPart part = describePart(id, mWeaponID);
    if (isLocked(part))
        return (new cMessageBox("LOCKED", "PLAY THE STORY TO UNLOCK THIS", eMessageBoxType::Centered))->show();
    // A part without a tuning record opens nothing. The focus goes to the button that makes sense:
    // Upgrade if there is a level to buy, otherwise the one that closes the window.
    if (part.tuning)
        showUpgradeWindow(id)->getChildByTag(part.isUpgradable() ? Upgrade : CloseUpgrade)->focus();
}
