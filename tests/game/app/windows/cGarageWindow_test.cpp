/*
 * Plays through the garage as a player would, with taps, the back key or a controller, and checks
 * both what the window shows and what the save data holds. A test prepares money, weapons and
 * levels in the save data first and opens the garage afterwards. Purchases then go through the
 * part's button and its upgrade window. Buttons are looked up anew by their tag for nearly every
 * step, since the window changes as it is used.
 */
#include "game/app/windows/cGarageWindow.h"

#include "game/data/save/cAchievementData.h"
#include "tests/game/app/windows/WindowsFixture.h"

using namespace eWidgetID;

namespace
{

constexpr int PICKUP = 1;
constexpr int PRICE_OF_A_PART = 100 + 200 + 400 + 800; // all of its levels

class GarageTest : public WindowsFixture
{
protected:
    static cButton* widget(eWidgetID::Enum id) { return button<cGarageWindow>(id); }
    static cWidget* upgradeWindow(eWidgetID::Enum id) { return find<cGarageWindow>()->getChildByTag(id); }
    static int level(eTuningType::Enum type) { return userData().getVehicleUpgradeLevel(eVehicleID::Buggy, type); }

    // Unlocks the weapon and puts it on the buggy; of several calls the last decides which one is
    // mounted, while the earlier ones stay owned.
    static void arm(int weapon = eWeaponID::MachineGun)
    {
        userData().unlockWeapon(weapon);
        userData().setCurrentWeapon(eVehicleID::Buggy, weapon);
    }
    // Every state other than Running counts as achieved.
    static bool hasAchieved(eAchievementTypes::Enum type)
    {
        return std::ranges::find(achievements().getAchievements(), type, &cAchievement::mType)->mState !=
               cAchievement::Running;
    }
    // The first press opens the window of the part, the second pays for one level.
    void buy(eWidgetID::Enum id)
    {
        press(widget(id));
        press("UPGRADE");
    }
};

TEST_F(GarageTest, EverythingIsBoughtToTheTopAndKept)
{
    arm();
    // Five parts at 1500 each and 7 on top. Exactly those 7 must be left after the restart.
    userData().addCurrency(5 * PRICE_OF_A_PART + 7);
    openGarage();
    for (eWidgetID::Enum id : PARTS)
    {
        for (int purchase = 0; purchase < 4; purchase++)
        {
            // Asked before each purchase, so an achievement that comes even one level early fails
            // here.
            EXPECT_FALSE(hasAchieved(id == Weapon ? eAchievementTypes::WeaponFullyUpgraded
                                                  : eAchievementTypes::VehicleFullyUpgraded));
            buy(id);
        }
        EXPECT_EQ(read(widget(id)), "MAXED OUT|");
    }
    mGame->wait(3.0f);
    mGame->snapshot("garage_maxed");
    press(widget(Engine));
    EXPECT_FALSE(widget(Upgrade));

    restart();
    EXPECT_EQ(userData().getCurrency(), 7);
    EXPECT_EQ(userData().getWeaponUpgradeLevel(eWeaponID::MachineGun), 4);
    for (int type = 0; type < eTuningType::VEHICLE_PARTS; type++)
        EXPECT_EQ(level(eTuningType::Enum(type)), 4);
    mPhone.answer();
    EXPECT_TRUE(hasAchieved(eAchievementTypes::WeaponFullyUpgraded));
    EXPECT_TRUE(hasAchieved(eAchievementTypes::VehicleFullyUpgraded));
}

TEST_F(GarageTest, APriceIsPaidOnceAndOnlyInFull)
{
    // Enough for the first level at 100 but one short of the second: 299 - 100 = 199, and 200 are
    // needed.
    userData().addCurrency(299);
    openGarage();
    press(widget(Engine));
    EXPECT_TRUE(read(upgradeWindow(Engine)).ends_with("KM/H|72|81|UPGRADE|"));
    // Taken before the first tap, so all three taps hit the same spot, whatever the first one does
    // to the button. There is no settling between them, and only one may buy.
    const sGuiVec2 upgrade = mGame->middleOf(*widget(Upgrade));
    for (int tap = 0; tap < 3; tap++)
        mGame->tap(upgrade);
    mGame->wait(SETTLE_TIME);
    EXPECT_EQ(userData().getCurrency(), 199);
    EXPECT_EQ(level(eTuningType::Engine), 1);
    // The next price is red because 199 can't pay it.
    EXPECT_EQ(mGame->findWidget<cMultiLabel>([](auto&) { return true; }, widget(Engine))->getColor(), COLOR_RED);

    buy(Engine);
    EXPECT_TRUE(mGame->shows("NOPE"));
    EXPECT_EQ(userData().getCurrency(), 199);
    EXPECT_EQ(level(eTuningType::Engine), 1);
}

TEST_F(GarageTest, WithoutAWeaponThereIsNoAmmoEither)
{
    openGarage();
    for (eWidgetID::Enum id : {Weapon, Ammo})
    {
        EXPECT_EQ(read(widget(id)), "LOCKED|");
        press(widget(id));
        EXPECT_TRUE(mGame->shows("PLAY THE STORY TO UNLOCK THIS"));
        press("OK");
    }
}

TEST_F(GarageTest, ALockedVehicleIsOnlyLookedAt)
{
    userData().unlockVehicle(PICKUP);
    openGarage();
    EXPECT_FALSE(widget(PreviousVehicle));
    // From the pick-up to the tank, the last vehicle, where the arrow disappears. Looking at it
    // leaves the saved choice on the pick-up.
    press(widget(NextVehicle));
    press(widget(NextVehicle));
    EXPECT_FALSE(widget(NextVehicle));
    EXPECT_EQ(read(find<cGarageWindow>()), "LOCKED|LOCKED|LOCKED|LOCKED|LOCKED|TANK|");
    EXPECT_EQ(userData().getCurrentVehicle(), PICKUP);

    const cWidget* lock = find<cGarageWindow>()->getChildByTag(LockSign);
    EXPECT_TRUE(lock->getVisible());
    // From a locked vehicle, GO leads back to the one that is owned.
    press("GO");
    EXPECT_TRUE(mGame->shows("PICK-UP"));
    EXPECT_FALSE(lock->getVisible());
}

TEST_F(GarageTest, AnArrowOnItsWayOutChangesNoVehicle)
{
    userData().addCurrency(1000);
    openGarage();
    // Plain taps instead of press(), which would wait until the arrow is gone and so miss the
    // moment in question.
    mGame->tap(widget(Engine));
    mGame->tap(widget(NextVehicle));
    EXPECT_TRUE(mGame->shows("BUGGY"));
}

TEST_F(GarageTest, TheArrowsBesideAWeaponChooseAmongThoseThatAreOwned)
{
    // Both weapons are owned now, and the machine gun, armed last, is the current one.
    arm(eWeaponID::Shotgun);
    arm();
    openGarage();
    press(widget(Weapon));
    mGame->wait(1.5f);
    EXPECT_EQ(widget(NextVehicle)->getPosition().x, 1420.0f);
    // Past the shotgun to the rockets, which are locked. Closing the window there keeps the
    // shotgun, the last owned weapon on the way.
    press(widget(NextWeapon));
    press(widget(NextWeapon));
    EXPECT_EQ(read(upgradeWindow(Weapon)), "LOCKED|ROCKETS|LOUD|DAMAGE|100|RPM|30|");

    mGame->tap(sGuiVec2{480, 20}); // beside the window
    EXPECT_FALSE(upgradeWindow(Weapon));
    EXPECT_EQ(userData().getCurrentWeapon(eVehicleID::Buggy), eWeaponID::Shotgun);
    press(widget(Weapon));
    EXPECT_TRUE(mGame->shows("SHOTGUN"));
}

TEST_F(GarageTest, TheNewModesAreAnnouncedOnce)
{
    userData().setLastUnlockedMap(1);
    openGarage();
    EXPECT_TRUE(mGame->shows("GOOD NEWS"));
    EXPECT_TRUE(userData().isKillemallMapUnlocked(0));
    press("OK");
    pressBack();
    press("GO");
    EXPECT_FALSE(mGame->shows("GOOD NEWS"));
}

TEST_F(GarageTest, TheEndlessTankAfterTheStoryCountsAsFull)
{
    arm();
    userData().setLastUnlockedMap(gameData().getNumMaps());
    userData().unlockKillemallMap(0);
    // Exactly the price of the engine's last level, from 3 to 4.
    userData().addCurrency(800);
    // The fuel tank is left out on purpose: it shows the endless sign instead of a price and has
    // to count as full, or the engine would not complete the vehicle.
    for (const auto& [type, level] :
         {std::pair{eTuningType::AmmoBox, 4}, {eTuningType::Chassis, 4}, {eTuningType::Engine, 3}})
        userData().setVehicleUpgradeLevel(eVehicleID::Buggy, type, level);
    openGarage();
    EXPECT_EQ(read(widget(FuelTank)), "8|");
    buy(Engine);
    EXPECT_TRUE(hasAchieved(eAchievementTypes::VehicleFullyUpgraded));
}

TEST_F(GarageTest, AControllerBuysAndLeaves)
{
    userData().addCurrency(100);
    openGarage();
    mGame->findButton("GO")->focus();
    // Down, Down and Left lead from GO to the fuel tank, the first A opens its window and the
    // second spends all 100.
    pad({PadDown, PadDown, PadLeft, PadA, PadA});
    EXPECT_EQ(level(eTuningType::Fuel), 1);

    pad({PadA, PadA});
    EXPECT_TRUE(mGame->shows("NOPE"));
    // Each B closes one layer: the message, then the upgrade window, then the garage.
    pad({PadB});
    EXPECT_FALSE(find<cMessageBox>());
    pad({PadB});
    EXPECT_FALSE(upgradeWindow(FuelTank));
    pad({PadB});
    EXPECT_FALSE(find<cGarageWindow>());
}

} // namespace
