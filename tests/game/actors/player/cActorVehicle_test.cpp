/*
 * Follows the player's car through what is bought, what hurts it, what it shows and how it breaks,
 * and ends with two of its pieces alone, the flap and the part. Most checks change the car through
 * takeOut, drive, park or hit, let frames pass, and then read its health, its meshes or its
 * physics. The last test needs no game at all and works out a blow on a door from plain
 * transforms.
 */
#include "game/actors/effects/cActorMeshExplosionParticleSystem.h"
#include "game/actors/player/cFlap.h"
#include "game/actors/player/cPart.h"
#include "game/actors/player/vehicleModels.h"
#include "game/worlds/gameplay/cCollisionInfo.h"
#include "tests/game/actors/player/ProvingGround.h"

#include <btBulletDynamicsCommon.h>

class Vehicle : public ProvingGround
{
protected:
    int mesh(const char* name) const { return car().getRenderNode()->findMesh(name); }
    bool shown(const char* name) const { return h3dGetNodeFlags(mesh(name)) == 0; }
    // Measured in the world from the car's position, so the result stays the same while the car
    // drives or turns and grows when the piece flies off.
    float distanceOf(const char* name) const
    {
        return length(getWorldMatrix(mesh(name)) * vec3() - car().getPosition());
    }
    // Returns the damage that addDamage reports as taken, which can be less than what was dealt:
    // with the armour bought below, 503 costs 500.
    int hit(int damage) { return car().addDamage(damage, {}, nullptr, 0); }
};

TEST_F(Vehicle, IsWhatThePlayerHasBought)
{
    userData().unlockWeapon(eWeaponID::MachineGun);
    userData().setCurrentWeapon(eVehicleID::Buggy, eWeaponID::MachineGun);
    userData().setVehicleUpgradeLevel(eVehicleID::Buggy, eTuningType::Chassis, 3);
    userData().setVehicleUpgradeLevel(eVehicleID::Buggy, eTuningType::Fuel, 1);
    userData().setVehicleUpgradeLevel(eVehicleID::Buggy, eTuningType::AmmoBox, 2);
    play("proving_ground");

    EXPECT_EQ(car().getHealth(), 775);
    EXPECT_EQ(car().getFuel(), 75.0f);
    EXPECT_EQ(car().getAmmo(), 200);
    EXPECT_EQ(hit(3), 0); // the armour
    EXPECT_EQ(hit(503), 500);
    car().addHp(0.2f);
    // addHp takes a share of the full health: 775 - 500 leaves 275, and 0.2 * 775 adds 155, which
    // makes 430. A further whole share would come to 1205 but stops at 775.
    EXPECT_EQ(car().getHealth(), 275 + 155);
    car().addHp(1.0f);
    EXPECT_EQ(car().getHealth(), 775);

    car().applyFullTuning(car().getVehicleData());
    EXPECT_EQ(car().getHealth(), 1000);
    EXPECT_EQ(hit(3), 3);
    car().makeInvulnerable();
    EXPECT_EQ(hit(5000), 0);
}

TEST_F(Vehicle, StillDrivesWhenItsPhysicsAreMisspeltOrAnothers)
{
    for (const auto& [path, fault] : {std::pair{"vehicles/Buggy/bugy.xml", "File not found"},
                                      std::pair{"vehicles/Buggy/wheel.xml", "No chassis in"}})
    {
        // The path is changed in the shared game data, so it has to be set before takeOut begins
        // the run that reads it. Taking the log in each round keeps the first message out of the
        // second comparison.
        const_cast<cVehicleData*>(gameData().getVehicleByID(eVehicleID::Buggy))->mPhysics = path;
        takeOut(eVehicleID::Buggy);
        EXPECT_EQ(mLog.take(), std::string("BulletVehicle create error. ") + fault + ": " + path + "\n");
        drive(Gas);
        mGame->wait(1.0f);
        EXPECT_GT(physics().getVehicleSpeed(), 3.0f);
    }
}

TEST_F(Vehicle, ABlastHurtsByItsDistanceAndAThrownThingOnce)
{
    takeOut(PICKUP);
    // The gap is counted from the car's bounding radius, not its centre. Full damage reaches past
    // the hull to 1.5, half is left at 4.9 and a tenth at 30. Together that is 40 + 40 + 20 + 4 =
    // 104, so the car survives on 96 of its 200 and can be healed for the next part.
    for (const auto& [gap, damage] : {std::pair{-1.0f, 40}, {1.5f, 40}, {4.9f, 20}, {30.0f, 4}})
    {
        const int before = car().getHealth();
        car().inExplosionArea({}, 10.0f, car().getBoundingRadius() + gap, 0.0f, 40, false);
        EXPECT_EQ(before - car().getHealth(), damage) << gap;
    }

    car().addHp(1.0f);
    spawn("container", car().getPosition() + Y_AXIS * 3.0f)->setThrown(30);
    cActorDestroyable& crate = *all<cActorDestroyable>().back();
    // The body is woken before it gets its speed, so that it falls onto the car at once. The exact
    // 200 - 30 afterwards shows that touching the car for several frames costs no more than one
    // blow.
    crate.wakeUpBone();
    crate.getBone()->setLinearVelocity({0.0f, -8.0f, 0.0f});
    mGame->wait(1.0f);
    EXPECT_EQ(car().getHealth(), 200 - 30);
}

TEST_F(Vehicle, ShowsWhatItDoes)
{
    takeOut(eVehicleID::Buggy);
    // The mesh's matrix applied to Y_AXIS, less its translation, gives the direction in which the
    // antenna points. Its z is negative when the tip trails behind the car and positive when it
    // swings forward.
    const auto lean = [&] { return (getMeshMatrix(mesh("antenna")) * Y_AXIS - getMeshTranslation(mesh("antenna"))).z; };
    const float restingArm = getMeshTranslation(mesh("arm_0")).y;
    EXPECT_FALSE(shown("brake_light"));

    drive(Gas);
    mGame->wait(0.6f);
    EXPECT_LT(lean(), -0.02f);
    mGame->wait(2.0f);
    mGame->snapshot("sand");

    drive(Brake);
    mGame->wait(0.4f);
    EXPECT_TRUE(shown("brake_light"));
    EXPECT_GT(lean(), 0.02f);
    EXPECT_GT(getMeshTranslation(mesh("arm_0")).y, restingArm); // the nose dives
    mGame->wait(3.0f);
    EXPECT_FALSE(shown("brake_light")); // backing up

    const cActorMeshExplosionParticleSystem& smoke = *all<cActorMeshExplosionParticleSystem>().at(0);
    EXPECT_FALSE(smoke.mEmitting);
    hit(85);
    park(ROAD);
    drive(Gas);
    mGame->wait(2.0f);
    EXPECT_TRUE(smoke.mEmitting);
    EXPECT_EQ(smoke.getPosition(), car().getPosition());
    mGame->snapshot("road");
}

TEST_F(Vehicle, WreckedItFliesApartAndRestartedItIsWhole)
{
    takeOut(eVehicleID::Buggy);
    const float hood = distanceOf("fallpart");
    // Used after both ways of mending the car. It waits first, because the wheels count as on the
    // ground only after the car has come down and settled.
    const auto expectWhole = [&] {
        mGame->wait(1.5f);
        EXPECT_NEAR(distanceOf("fallpart"), hood, 0.01f);
        EXPECT_EQ(physics().getWheelsOnGround(), 4);
    };

    hit(100);
    mGame->wait(0.9f);
    mGame->snapshot("wrecked");
    EXPECT_GT(distanceOf("fallpart"), hood + 1.0f);
    mGame->wait(1.5f);
    mGame->snapshot("wreck");
    EXPECT_EQ(physics().getWheelsOnGround(), 0);

    // The wreck is mended here within the same run, through the reset in drop; further down a
    // restart of the world has to do the same.
    drop(PLAIN + Y_AXIS, {});
    expectWhole();

    car().blowUp();
    mGame->wait(0.3f);
    world().restart();
    expectWhole();
    EXPECT_TRUE(car().isAlive());
    // A restart must not leave the smoke of the earlier run beside the new one.
    EXPECT_EQ(all<cActorMeshExplosionParticleSystem>().size(), 1u);
    mGame->snapshot("restarted");
}

TEST_F(Vehicle, AFlapTakesItsHingeOutOfTheWorldWithIt)
{
    takeOut(eVehicleID::Buggy);
    PhysicsWorld& physics = *world().mPhysicsWorld;
    // The car may bring constraints of its own, so the hinge is counted on top of those already
    // there.
    const int others = physics.getDynamicsWorld()->getNumConstraints();
    const cFlapDef def;
    auto* hinge = new btHingeConstraint(*car().getBone()->getBody(), def.mPivot, def.mAxis);
    physics.addConstraint(hinge);

    // The optional lets the test end the flap's life at a chosen point and count the constraints
    // right before and after.
    std::optional<cFlap> flap(std::in_place, &physics, hinge);
    EXPECT_EQ(physics.getDynamicsWorld()->getNumConstraints(), others + 1);
    flap.reset();
    EXPECT_EQ(physics.getDynamicsWorld()->getNumConstraints(), others);
    // A flap without a hinge is allowed and reports no impulse.
    EXPECT_EQ(cFlap(&physics, nullptr).getAppliedImpulse(), 0.0f);
}

TEST(Part, KnowsTheBlowsThatLandOnIt)
{
    cPart door(0, true, true, "door");
    door.setAABB({-1.0f, -0.5f, -0.1f}, {1.0f, 0.5f, 0.1f});
    // The quarter turn lays the door's long side along z, and the shift puts it at x = 1. The
    // chassis is turned half round and stands at x = 10, so in the world the door covers x from
    // 8.9 to 9.1 and z from -1 to 1. The blow at (9, 0, 0.9) is inside; the one at x = 11 falls on
    // the opposite side of the car.
    door.setLocalMatrix(matrix4(quat(Y_AXIS, HALF_PI), X_AXIS, {1.0f, 1.0f, 1.0f}).m);
    const btTransform chassis(btQuaternion({0.0f, 1.0f, 0.0f}, PI), {10.0f, 0.0f, 0.0f});

    const sImpulseGroup onIt = {{9.0f, 0.0f, 0.9f}}, otherSide = {{11.0f, 0.0f, 0.9f}};
    // The miss comes first, so the search has to go on past it to find the hit.
    EXPECT_TRUE(door.handleHit(chassis, std::array{&otherSide, &onIt}));
    EXPECT_FALSE(door.handleHit(chassis, std::array{&otherSide}));
}
