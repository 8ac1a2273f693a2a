#include "tests/player/cShopper.h"

#include "game/app/windows/cGarageWindow.h"
#include "game/data/records/cGameData.h"
#include "game/data/save/cUserData.h"

namespace
{

constexpr float ARROWS_DELAY = 1.5f; // seconds until they have slid in

struct sPart
{
    eWidgetID::Enum tile;
    const char* name;
    float worth;
};
constexpr sPart PARTS[] = {{eWidgetID::FuelTank, "fuel", 1.4f},
                           {eWidgetID::Weapon, "weapon", 1.4f},
                           {eWidgetID::Durability, "armour", 1.2f},
                           {eWidgetID::Ammo, "ammo", 1.0f},
                           {eWidgetID::Engine, "engine", 0.8f}};

struct sOffer
{
    const sPart* part;
    int level;
    int price;
};

int getWeapon()
{
    return userData().getCurrentWeapon(userData().getCurrentVehicle());
}

std::vector<sOffer> getOffers()
{
    const int vehicle = userData().getCurrentVehicle();
    const cWeaponData* weapon = gameData().getWeaponByID(getWeapon());
    std::vector<sOffer> offers;
    for (const sPart& part : PARTS)
    {
        const bool isWeapon = part.tile == eWidgetID::Weapon;
        if (!weapon && (isWeapon || part.tile == eWidgetID::Ammo))
            continue;
        const cVehicleTuning& tuning =
            isWeapon ? weapon->mUpgrade : *gameData().getVehicleByID(vehicle)->getTuning(getTuningType(part.tile));
        const int level = isWeapon ? userData().getWeaponUpgradeLevel(weapon->mID)
                                   : userData().getVehicleUpgradeLevel(vehicle, getTuningType(part.tile));
        if (level < tuning.getTopLevel())
            offers.push_back({&part, level + 1, tuning.getPrice(level)});
    }
    return offers;
}

} // namespace

std::string cShopper::shop()
{
    takeNewestVehicle();
    takeNewestWeapon();
    std::string bought;
    for (std::string one; !(one = buyOne()).empty();)
        bought += (bought.empty() ? "" : ", ") + one;
    return bought;
}

void cShopper::takeNewestVehicle()
{
    for (int index = 1; index < gameData().getNumPlayerVehicles(); index++)
        if (gameData().getVehicleByIndex(index - 1)->mID == userData().getCurrentVehicle() &&
            userData().isVehicleUnlocked(gameData().getVehicleByIndex(index)->mID))
        {
            mGame.wait(ARROWS_DELAY);
            mScreens.pressPicture(eWidgetID::NextVehicle);
        }
}

void cShopper::takeNewestWeapon()
{
    int steps = 0;
    for (int index = 0, current = gameData().getNumWeapons(); index < gameData().getNumWeapons(); index++)
    {
        const int id = gameData().getWeaponByIndex(index)->mID;
        if (id == getWeapon())
            current = index;
        if (index > current && userData().isWeaponUnlocked(id))
            steps = index - current;
    }
    if (steps == 0)
        return;

    mScreens.pressPicture(eWidgetID::Weapon);
    mGame.wait(ARROWS_DELAY);
    while (steps-- > 0)
        mScreens.pressPicture(eWidgetID::NextWeapon);
    mScreens.pressPicture(eWidgetID::CloseUpgrade);
}

std::string cShopper::buyOne()
{
    const std::vector<sOffer> offers = getOffers();
    const auto best =
        std::ranges::min_element(offers, {}, [](const sOffer& each) { return float(each.price) / each.part->worth; });
    const int coins = userData().getCurrency();
    if (best == offers.end() || best->price > coins)
        return "";

    mScreens.pressPicture(best->part->tile);
    mScreens.pressPicture(eWidgetID::Upgrade);
    if (userData().getCurrency() != coins - best->price)
        throw sGivingUp(std::string("The garage doesn't sell ") + best->part->name + " at its price.");
    if (mGame.findWidget<Zelk::cButton>(
            [](const Zelk::cButton& each) { return each.getTag() == eWidgetID::CloseUpgrade; }))
        mScreens.pressPicture(eWidgetID::CloseUpgrade);
    return best->part->name + (" " + std::to_string(best->level));
}
