// The window that tells about one part and sells its next level.

#include "game/app/windows/cGarageWindow.h"

#include "engine/gui/widgets/cScrollArea.h"
#include "game/app/cApplication.h"
#include "game/app/widgets/animations.h"
#include "game/app/widgets/formatting.h"
#include "game/app/widgets/layout.h"
#include "game/app/windows/cMessageBox.h"
#include "game/audio/sounds.h"
#include "game/data/records/cGameData.h"
#include "game/data/save/cAchievementData.h"
#include "game/data/save/cUserData.h"
#include "game/worlds/cGameWorldBase.h"

using namespace Zelk;
using namespace eWidgetID;

namespace
{

constexpr sGuiVec2 PANEL_SIZE = {730.0f, 340.0f};
constexpr float HEADROOM = 105.0f; // on a flat screen the panel and its cross stay below the camp's coins
constexpr sGuiColor3f TITLE_COLOR = {1.1f, 0.919f, 0.242f};
constexpr float HALF_DIGIT = 8.0f; // width
constexpr float FADE_TIME = 0.4f;  // seconds in which the new level can be admired

struct sPartTexts
{
    const char* title;
    const char* description;
};
// The rows follow the order of the part tags from `Ammo` to `Durability`, because `getTexts` uses
// the distance from `Ammo` as the index: `Engine` is 10, so 10 - 9 picks row 1. A part added to
// the enum in between needs its row at the same place.
constexpr sPartTexts VEHICLE_PART_TEXTS[] = {
    {"AMMO CAPACITY", "INCREASE THE AMMO YOU CAN CARRY IN YOUR CAR\n\nMORE AMMO MEANS MORE DEAD ZOMBIES"},
    {"ENGINE", "INCREASE THE MAXIMUM SPEED OF YOUR CAR\n\nBE FASTER, REACH FARTHER"},
    {"FUEL TANK", "INCREASE THE CAPACITY OF YOUR FUEL TANK\n\nSTAY LONGER OUTSIDE, DO MORE STUFF"},
    {"DURABILITY", "INCREASE THE DURABILITY OF YOUR CAR\n\nWITHSTAND MORE DAMAGE BEFORE EXPLODING"},
};

// For a weapon the pointers borrow the strings of its record, so they are good only as long as
// that record stays unchanged. The record must exist: the lookup is dereferenced at once.
sPartTexts getTexts(eWidgetID::Enum id, int weaponID)
{
    if (id != Weapon)
        return VEHICLE_PART_TEXTS[id - Ammo];
    const cWeaponData& weapon = *gameData().getWeaponByID(weaponID);
    return {weapon.mName.c_str(), weapon.mDescription.c_str()};
}

void achieve(eAchievementTypes::Enum type)
{
    achievements().achievementEventNonIncrement(type, 1);
    achievements().uploadAchievements(true);
}

} // namespace

cWidget* cGarageWindow::showUpgradeWindow(eWidgetID::Enum id)
{
    // After a purchase the window is built again while the old one is still open. Two children
    // with the same tag would make every lookup by tag ambiguous.
    if (cWidget* old = getChildByTag(id))
        old->removeFromParent();
    const sPart part = describePart(id, mWeaponID);
    const sPartTexts texts = getTexts(id, mWeaponID);

    const float height = std::min((mSafeMin.y + 200 + mSafeMax.y) / 2, mSafeMax.y - HEADROOM - PANEL_SIZE.y / 2);
    // The part's ID serves as the tag, from which the event handler later learns which part the
    // panel belongs to.
    cWidget* panel = addPanel(this, PANEL_SIZE, {.at = {600, height}, .z = 1, .tag = id});
    panel->setEventHandler({this, &cGarageWindow::upgradeWindowEventHandler}, this);
    addDimmer(panel, 0.3f, -1);

    drawPart(addSprite(panel, "images/garage/upgrade_panel.png", {.at = {485, 90}, .anchor = ANCHOR_BOTTOM_LEFT}),
             part);
    addSprite(panel, "images/garage/missions_header.tga", {.at = {240, 300}});
    addLabel(panel, texts.title, FONT_BILLBOARD, {.at = {240, 300}, .color = TITLE_COLOR});
    addShade(panel, {440, 170}, {.at = {240, 265}, .anchor = ANCHOR_TOP, .color = COLOR_BLACK, .opacity = 0.5f});
    addText(panel, texts.description, FONT_TEXT, 420, {.at = {30, 253}, .anchor = ANCHOR_TOP_LEFT});
    addShade(panel, {440, 65}, {.at = {240, 18}, .anchor = ANCHOR_BOTTOM, .color = COLOR_BLACK, .opacity = 0.5f});
    addStatistics(panel, part);

    const sPressHandler onPress(this, &cGarageWindow::onButtonPressed);
    // A weapon the player doesn't have is at level -1 and so not upgradable: its window has no
    // such button, just like that of a part at its top level.
    if (part.isUpgradable())
        addButton(panel, cButtonNormal::DEFAULT_IMAGE, "UPGRADE", {.at = {595, 50}, .z = 1, .tag = Upgrade}, onPress);
    addCloseButton(panel, CloseUpgrade, onPress);
    return panel;
}

bool cGarageWindow::isUpgradeWindowOpen() const
{
    // The tiles carry the same tags but are children of `mPartsArea`, so a part's tag on a child
    // of the garage itself means an upgrade window.
    return std::ranges::any_of(PARTS, [this](eWidgetID::Enum id) { return getChildByTag(id) != nullptr; });
}

std::vector<cGarageWindow::sStatistic> cGarageWindow::getStatistics(const sPart& part) const
{
    const int level = std::max(part.level, 0); // a locked weapon shows what it begins with
    // The value one level higher is worked out even at the top level; `addStatistics` doesn't show
    // it there.
    const auto along = [&](const std::string& name, const sTuningRange<int>& range) {
        return sStatistic{name, int(range.at(part.tuning->getLevelFraction(level))),
                          int(range.at(part.tuning->getLevelFraction(level + 1)))};
    };

    const cWeaponData* weapon = gameData().getWeaponByID(mWeaponID);
    if (part.id == Weapon)
        return {{"DAMAGE", weapon->getDamage(level), weapon->getDamage(level + 1)},
                along("RPM", weapon->mUpgrade.mRpm)};
    if (part.id == Ammo && weapon)
        return {along("AMMO", weapon->mUpgrade.mAmmo)};
    // Ammo is kept out here too, so without a weapon it gets no row at all.
    if (part.id != Ammo && !part.tuning->mDisplayParams.empty())
        return {along(part.tuning->mDisplayParams[0].name, part.tuning->mDisplayParams[0].range)};
    return {};
}

void cGarageWindow::addStatistics(cWidget* panel, const sPart& part) const
{
    const std::vector<sStatistic> rows = getStatistics(part);
    // The shade behind the rows reaches from 18 to 83. A single row sits in its middle at 50, two
    // rows sit at 34 and 64.
    for (float y = rows.size() == 1 ? 50.0f : 34.0f; const auto& [name, now, next] : rows)
    {
        addLabel(panel, name.c_str(), FONT_TEXT, {.at = {30, y}, .anchor = ANCHOR_LEFT});
        // The label is placed by its centre, so it moves left by half its width to end at 340
        // however long the number is: 125 has three digits and is centred at 340 - 24 = 316. The
        // next value mirrors this and begins at 380.
        const sPlace nowPlace = {.at = {340 - HALF_DIGIT * float(digitCount(now)), y}};
        if (part.isEndless())
            addEndlessSign(panel, nowPlace);
        else
            addLabel(panel, formatText("%d", now), FONT_TEXT, nowPlace);

        if (part.isUpgradable() && next != now)
        {
            addSprite(panel, "images/garage/upgrade_arrow.png", {.at = {365, y}})->setRotation(PI / 2.0f);
            addLabel(panel, formatText("%d", next), FONT_TEXT, {.at = {380 + HALF_DIGIT * float(digitCount(next)), y}});
        }
        y += 30.0f;
    }
}

bool cGarageWindow::upgradeWindowEventHandler(cWidget* panel, sGuiEvent& event)
{
    if (isTouchBeside(panel, event))
        closeUpgradeWindow(eWidgetID::Enum(panel->getTag()));
    return true;
}

void cGarageWindow::closeUpgradeWindow(eWidgetID::Enum id)
{
    removeChildByTag(id);
    returnToTile(id);
}

void cGarageWindow::returnToTile(eWidgetID::Enum id)
{
    // The order matters: the weapon on show is put back first, then the tiles are built, and only
    // then can the tile be found, as `mPartsArea` is null while the strip is hidden.
    mWeaponID = userData().getCurrentWeapon(mVehicleID); // a locked one was only looked at
    showPartsWindow();
    mPartsArea->getChildByTag(id)->focus();
}

// --- buying ---------------------------------------------------------------------------------------------------------

void cGarageWindow::buyUpgrade(eWidgetID::Enum id)
{
    // The part is described afresh at each press, so price and level are those of this moment and
    // not of the time the window was opened.
    const sPart part = describePart(id, mWeaponID);
    if (isLocked(part))
        return closeUpgradeWindow(id);
    if (!payFor(part))
        return;

    playSound("sounds/garageupgrade.wav");
    if (id == Weapon)
        upgradeWeapon(part);
    else
        upgradeVehicle(part);
    // Saved only now, when both the payment and the new level are in the user data.
    application().saveConfig();
    // A new window replaces the old one to show the level just bought, and fades while the tiles
    // are already back. It must be built before `returnToTile`, which sets `mWeaponID` again.
    FadeOutHier(showUpgradeWindow(id), 0.0f, FADE_TIME, true, true);
    returnToTile(id);
}

bool cGarageWindow::payFor(const sPart& part)
{
    // This check must come before the payment: `getPrice` answers 0 for a part that can't be
    // upgraded, which would pass as a purchase for nothing.
    if (!part.isUpgradable())
    {
        (new cMessageBox("MAXED OUT", "MAXED OUT", eMessageBoxType::Conversation))->show();
        return false;
    }
    // On success the coins are already gone, so the caller has to grant the level.
    if (userData().spendCurrency(unsigned(part.getPrice())))
        return true;

    auto* box = new cMessageBox("ERM...NOPE",
                                "ERM... NOPE. THAT TAKES MORE #FFCC35COINS#FFFFFF THAN YOU HAVE.\n\n"
                                "GO AND KILL SOME #FFCC35ZOMBIES#FFFFFF. THEY DON'T NEED THEIRS.",
                                eMessageBoxType::Conversation);
    box->removeButtons();
    box->addCloseButton(cMessageBox::OK, eGuiKey::Back);
    box->show();
    return false;
}

void cGarageWindow::upgradeWeapon(const sPart& part)
{
    userData().setWeaponUpgradeLevel(mWeaponID, part.level + 1);
    // `part` still holds the state before the purchase, so a second description is needed to see
    // whether the new level has another icon and whether it was the last one.
    const sPart upgraded = describePart(Weapon, mWeaponID);
    const bool newMark = upgraded.icon != part.icon;
    mWorld->applyCarTuning(newMark);
    if (!upgraded.isUpgradable())
        achieve(eAchievementTypes::WeaponFullyUpgraded);
}

void cGarageWindow::upgradeVehicle(const sPart& part)
{
    userData().setVehicleUpgradeLevel(mVehicleID, getTuningType(part.id), part.level + 1);
    mWorld->applyCarTuning(true);
    if (part.id == Durability)
        mWorld->spawnEffect();

    // Each part is described anew, after the level has been stored, so the purchase just made
    // counts. All four need a tuning record here.
    const auto isAtTop = [this](eWidgetID::Enum id) {
        const sPart each = describePart(id, mWeaponID);
        return each.level >= each.tuning->getTopLevel(); // the endless fuel tank is even above it
    };
    if (std::ranges::all_of(std::array{Ammo, Engine, FuelTank, Durability}, isAtTop))
        achieve(eAchievementTypes::VehicleFullyUpgraded);
}
