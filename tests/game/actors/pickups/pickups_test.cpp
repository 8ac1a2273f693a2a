/*
 * Drives the car over things it can collect, in a lane along +Z, and checks what it gains and what
 * becomes of the pickup. playLane() starts a world and mounts a machine gun; ahead() then places
 * things relative to where the car is at that moment, and driveOn() carries it past them. Some
 * pickups leave the world when taken and are held by weak_ptr so that this can be seen. Others
 * hide as ghosts or far below the ground and come back after a time.
 */
#include "game/actors/pickups/cActorAmmoCrate.h"
#include "game/actors/pickups/cActorHpCrate.h"
#include "game/actors/pickups/cActorNitro.h"
#include "game/actors/pickups/cActorPickable.h"
#include "game/actors/pickups/cActorResource.h"
#include "game/actors/pickups/cActorResourceAnimated.h"
#include "game/actors/pickups/cActorSurvivalWeapon.h"
#include "game/actors/pickups/cActorWeaponCrate.h"
#include "game/worlds/modes/cGameWorldFreeRoam.h"
#include "tests/support/GameFixture.h"
#include "tests/support/cEventJournal.h"

namespace
{

class Pickups : public GameFixture
{
protected:
    // The world's class is a parameter because crates come back in free roam, which needs its own
    // world.
    template <class World = cGameWorldZoduzoruzi>
    void playLane()
    {
        play<World>("pickup_lane");
        car().createTurretById(eWeaponID::MachineGun);
        mGame->wait(0.5f);
    }

    // The distance counts from the car, but the sideways place is absolute in X, so repeated calls
    // stay in line with the lane.
    vec3 ahead(float metres, float aside = 0.0f) const { return {aside, 0.6f, car().GetPosition().z + metres}; }

    bool driveOn(float metres)
    {
        // Fixed before the car moves, since ahead() would move along with it. The gas stays
        // pressed afterwards, and a car that is stuck gives false after 10 s.
        const float goal = ahead(metres).z;
        drive(Gas);
        return mGame->waitUntil([&] { return car().GetPosition().z > goal; }, 10.0f);
    }
};

} // namespace

TEST_F(Pickups, AmmunitionIsTakenByAGunWithRoomForIt)
{
    playLane();
    const weak_ptr<cActorAmmoCrate> spare = spawn<cActorAmmoCrate>("ammobox", ahead(8.0f));
    ASSERT_TRUE(driveOn(10.0f));
    EXPECT_TRUE(spare && spare->isAlive());
    // The crate that was passed over would otherwise still be found by the check that no crates
    // are left.
    spare->removeFromWorld();

    for (const auto& [crate, share] : {std::pair{"ammobox", 0.5f}, {"ammobox_large", 1.0f}})
    {
        car().dropAmmo();
        spawn(crate, ahead(8.0f));
        ASSERT_TRUE(driveOn(15.0f));
        EXPECT_NEAR(car().getAmmoNormalized(), share, 0.02f);
        EXPECT_TRUE(all<cActorAmmoCrate>().empty());
    }

    // With no gun at all the crate must be left lying, just as with a full one.
    car().removeTurret();
    const weak_ptr<cActorAmmoCrate> useless = spawn<cActorAmmoCrate>("ammobox", ahead(8.0f));
    ASSERT_TRUE(driveOn(10.0f));
    EXPECT_TRUE(useless && useless->isAlive());
}

TEST_F(Pickups, InFreeRoamATakenCrateComesBackWhereItStood)
{
    // Keeps the long wait for the crate from using up the car's fuel.
    map().mFuelLossMul = 0.0f;
    playLane<cGameWorldFreeRoam>();
    const vec3 place = ahead(8.0f), home = car().GetPosition();
    const weak_ptr<cActorAmmoCrate> crate = spawn<cActorAmmoCrate>("ammobox", place);
    const auto takeFromHome = [&] {
        car().setMatrix(home, {});
        // Clears the motion left from the last drive, which setMatrix() alone might not do.
        car().getBone()->reset();
        // Emptied on each run, so that ammunition afterwards can only have come from the crate.
        car().dropAmmo();
        driveOn(12.0f);
        drive(Coast);
        return car().getAmmo() > 0;
    };

    ASSERT_TRUE(takeFromHome());
    // A taken crate is parked deep below the ground and not destroyed, which is why the weak
    // pointer may still be followed here.
    EXPECT_LT(crate->getPosition().y, -40.0f);
    // At 0.1 s a frame, two minutes pass in about 1210 frames and not 7260. The usual rate returns
    // before the car is driven again.
    mGame->setFrameTime(0.1f);
    ASSERT_TRUE(mGame->waitUntil([&] { return crate->isAlive(); }, 121.0f));
    mGame->setFrameTime(1.0f / 60.0f);
    car().setMatrix(home, {});
    mGame->wait(1.0f);
    EXPECT_LT(length(crate->getPosition() - place), 0.5f);
    EXPECT_TRUE(takeFromHome());
}

TEST_F(Pickups, AHealthBoxHealsAndItsLikenessFliesIntoTheCar)
{
    playLane();
    car().addDamage(70, {}, nullptr, 0);
    const int hurt = car().getHealth();
    spawn("hpbox", ahead(8.0f));
    drive(Gas);
    // The box is gone once taken; what appears in its place is a separate actor that flies to the
    // car and vanishes within 0.45 s.
    ASSERT_TRUE(mGame->waitUntil([&] { return !all<cActorPickable>().empty(); }, 5.0f));
    EXPECT_EQ(car().getHealth(), hurt + car().getMaxHealth() / 2);
    mGame->wait(0.15f);
    mGame->snapshot("health_flying");
    mGame->wait(0.3f);
    EXPECT_TRUE(all<cActorPickable>().empty() && all<cActorHpCrate>().empty());
}

TEST_F(Pickups, AParcelArrivesOnceEvenFromOutOfSight)
{
    playLane();
    auto* parcel = spawn<cActorPickable>("parcel", ahead(-25.0f, 60.0f));
    cEventJournal& journal = cEventJournal::openIn(world());
    journal.watch(parcel->mDestroyedEvent, "arrived");
    mGame->wait(0.5f);
    ASSERT_NE(parcel->getState(), eActorState::InWorld) << "it should sleep";
    parcel->startMoving();
    mGame->wait(0.5f);
    // A second call in mid flight must not start it over. After 0.95 s in total it has to be near
    // the car and shrunken, where a fresh start would have had just 0.45 s.
    parcel->startMoving();
    mGame->wait(0.45f);
    EXPECT_LT(length(parcel->getPosition() - car().GetPosition()), 6.0f);
    EXPECT_LT(parcel->getScale(), 0.35f);
    mGame->wait(0.2f);
    // From here the journal alone is asked, as the parcel itself may be gone.
    EXPECT_EQ(journal.count("arrived"), 1);
}

TEST_F(Pickups, NitroBoostsTheCarAndReturns)
{
    const auto speedAfterTheCan = [&](float aside) {
        playLane();
        spawn<cActorNitro>("nitro", ahead(6.0f, aside))->setReturnTime(2.0f);
        driveOn(20.0f);
        return car().getSpeed();
    };
    // With the can 8 to the side the car misses it, which gives the speed to compare with over the
    // same distance.
    const float plain = speedAfterTheCan(8.0f);
    EXPECT_GT(speedAfterTheCan(0.0f), plain + 2.0f);

    const cActorNitro& can = *all<cActorNitro>().at(0);
    // A taken can sinks far below the ground, so the reference stays good until it returns.
    EXPECT_LT(can.getWorldBoundingBoxCenter().y, -1000.0f);
    mGame->wait(2.0f);
    EXPECT_NEAR(can.getWorldBoundingBoxCenter().y, 0.6f, 0.6f);
    // The body has to come back along with the picture, or the can would be seen but not
    // collected.
    EXPECT_NEAR(can.getBone()->getMatrix().getOrigin().y(), 0.6f, 0.01f);
}

TEST_F(Pickups, ATossedResourceLandsAndExpiresAndAHoppingOneGoesAtItsHighest)
{
    playLane();
    const vec3 place = ahead(8.0f), toss = {4.0f, 5.0f, 0.0f};
    for (const auto kind :
         {eCollactableItem::Money, eCollactableItem::Water, eCollactableItem::Food, eCollactableItem::Medicine})
    {
        auto* resource = new cActorResource;
        resource->setResourceKind(kind);
        resource->setPosition(place);
        resource->setVelocity(toss);
        world().addActor(resource);
        EXPECT_GT(resource->getTriangleCount(), 0);
    }
    auto* hopper = new cActorResourceAnimated;
    // It gets the same toss as the others, so its end between 0.2 and 0.3 s marks the top of the
    // flight.
    hopper->setVelocity(toss);
    world().addActor(hopper);
    const cActorResource& tossed = *all<cActorResource>().at(0);

    mGame->wait(0.2f);
    EXPECT_GT(tossed.getPosition().y, place.y + 0.4f);
    EXPECT_EQ(all<cActorResourceAnimated>().size(), 1u);
    mGame->wait(0.1f);
    EXPECT_TRUE(all<cActorResourceAnimated>().empty());

    mGame->wait(0.6f);
    // The limit is bracketed: 0.9 s after the toss it has not expired, at 1.05 s it has.
    EXPECT_FALSE(tossed.isExpired());
    mGame->wait(0.15f);
    EXPECT_TRUE(tossed.isExpired());
    // It has come to rest at x = 2, which at 4 a second means half a second in the air.
    EXPECT_LT(length(tossed.getPosition() - vec3{2.0f, 0.5f, place.z}), 0.1f);
}

TEST_F(Pickups, OnlyAnUnlockedWeaponCanBeTaken)
{
    playLane();
    for (const bool unlocked : {false, true})
    {
        userData().setKillemallWeaponUnlocked(eWeaponID::MachineGun, unlocked);
        const weak_ptr<cActorWeaponCrate> crate = spawn<cActorWeaponCrate>("weaponCrate", ahead(8.0f));
        // EXPECT_NE reads as "ghost exactly when locked"; the last check of the loop uses it the
        // same way for "still there exactly when locked".
        EXPECT_NE(crate->isGhost(), unlocked);
        ASSERT_TRUE(driveOn(12.0f));
        EXPECT_NE(bool(crate), unlocked);
    }
}

TEST_F(Pickups, ASurvivalWeaponIsAGhostUntilItsTimeAndAgainOnceTaken)
{
    playLane();
    auto* weapon = spawn<cActorSurvivalWeapon>("survivalWeapon", ahead(8.0f));
    auto* never = spawn<cActorSurvivalWeapon>("survivalWeapon", ahead(14.0f, 6.0f));
    weapon->setRespawnInterval(1.0f);
    never->setCanRespawn(false);
    mGame->wait(2.9f);
    // The first appearance comes at about 3 s although the interval is set to 1 s. Until then
    // there is no body to drive into.
    EXPECT_TRUE(weapon->isGhost() && !weapon->getBone());
    mGame->wait(0.2f);
    EXPECT_TRUE(!weapon->isGhost() && never->isGhost());

    drive(Gas);
    ASSERT_TRUE(mGame->waitUntil([&] { return weapon->isGhost(); }, 3.0f));
    drive(Coast);
    // Moves the car out of the way, so that it does not take the weapon again the moment it
    // returns after its 1 s.
    car().setMatrix(ahead(-10.0f) + Y_AXIS, {});
    car().getBone()->reset();
    mGame->wait(1.1f);
    EXPECT_TRUE(!weapon->isGhost() && weapon->isAlive() && weapon->getBone());
}

TEST_F(Pickups, EveryWeaponHasAModelAndAGhost)
{
    playLane();
    userData().setKillemallWeaponUnlocked(eWeaponID::MachineGun, true);
    for (int type = 0; type < 4; type++)
    {
        // Sets the four types side by side at 9, 3, -3 and -9.
        const float aside = 9.0f - 6.0f * float(type);
        for (cActorWeaponPickup* pickup : {spawn<cActorWeaponPickup>("weaponCrate", ahead(7.0f, aside) + Y_AXIS),
                                           spawn<cActorWeaponPickup>("survivalWeapon", ahead(14.0f, aside) + Y_AXIS)})
        {
            pickup->setWeaponType(type);
            EXPECT_GT(pickup->getTriangleCount(), 0);
        }
    }
    // Raised by 5 before each use, so the five stand at -7, -2, 3, 8 and 13.
    float aside = -12.0f;
    for (const char* other : {"ammobox", "hpbox", "nitro", "parcel", "mine"})
        spawn<cActor>(other, ahead(1.0f, aside += 5.0f));
    mGame->wait(2.0f);
    mGame->snapshot("pickups");
}
