/*
 * Drives the car into scenery in a real run, or strikes things directly, and checks what the run
 * makes of it: ruins that last into the next run, health bars, bridges, fading roofs, falling
 * trees, gates and things that fall asleep out of sight. Every test starts with play, which builds
 * the world; map settings such as virtualization are changed before it. The car starts at z = -30
 * and drives towards +z, so the positions of the things are chosen along that line.
 */
#include "engine/gui/widgets/cSlider.h"
#include "game/level/objects/cActorBaseGate.h"
#include "game/level/objects/cActorDestroyableContainer.h"
#include "game/level/objects/cActorTree.h"
#include "tests/game/level/objects/scenery.h"

/// Scenery in a run. The car stands 30 m before the origin, and faces it.
class SceneryInARun : public GameFixture
{
protected:
    static constexpr int HOUSE_ID = 1, LIFT_ID = 2;

    // Steps on the gas and waits until the car has passed z, or gives false when the time is up.
    // The gas stays on afterwards, so a test that needs the car to roll out has to call
    // drive(Coast).
    bool driveUntil(float z, float seconds = 6.0f)
    {
        drive(Gas);
        return mGame->waitUntil([&] { return car().getPosition().z > z; }, seconds);
    }
    // Goes by height alone, so it needs the house to have its ruined shape already, not just no
    // health left.
    bool isRuin() const { return actor(HOUSE_ID)->getWorldBoundingBoxSize().y < 3.0f; }
};

TEST_F(SceneryInARun, TheCarGoesThroughAHouseAndTakesTheWallsAlong)
{
    play("village_street");
    const cActorDestroyable& house = *actor(HOUSE_ID);
    EXPECT_LT(house.getBoundingRadius(), 10.0f); // in metres, not in voxels
    const int voxels = house.getVoxelCount();
    ASSERT_TRUE(driveUntil(-8.0f));
    // Taken only on request. The car keeps driving meanwhile, which makes 12 * 0.1 s = 1.2 s of
    // the crash.
    for (int picture = 0; getenv("WRECKHAVEN_PICTURES") && picture < 12; picture++, mGame->wait(0.1f))
        mGame->snapshot("ram_" + std::to_string(picture));
    ASSERT_TRUE(driveUntil(8.0f));

    EXPECT_LT(house.getVoxelCount(), voxels - 300);
    vec3 wall;
    // A ray at 1.2 m above the ground, right along the car's way, must meet nothing: no remains of
    // the front or back wall may stand there.
    EXPECT_FALSE(house.voxelRayCast({0.0f, 1.2f, -20.0f}, Z_AXIS, 40.0f, wall)) << "a wall stands at " << wall.z;
}

TEST_F(SceneryInARun, ARuinIsARuinFromTheFirstFrameOfTheNextRun)
{
    play("village_street");
    actor(HOUSE_ID)->addDamage(200, {}, nullptr, 0);
    mGame->frame();
    EXPECT_TRUE(isRuin());

    map().mVirtualization = true;
    play("village_street");
    // Asked before any frame has run, so the house has to be created as a ruin and not burst anew.
    EXPECT_TRUE(isRuin());
    mGame->wait(0.6f);
    EXPECT_NEAR(actor(LIFT_ID)->getPosition().y, 4.0f, 0.3f);

    // Out of sight and back: the script doesn't hear of it again.
    const int& ends = cEventCounter::on(actor(HOUSE_ID)->mDestroyedEvent, world());
    // At z = 100 the car is far enough for the house to leave the world, at -15 near enough to
    // bring it back.
    for (const auto& [z, state] : {std::pair{100.0f, eActorState::Removed}, {-15.0f, eActorState::InWorld}})
    {
        car().setMatrix({0.0f, 1.0f, z}, {});
        ASSERT_TRUE(mGame->waitUntil([&] { return actor(HOUSE_ID)->getState() == state; }, 5.0f));
    }
    mGame->wait(0.1f);
    EXPECT_TRUE(isRuin());
    EXPECT_EQ(ends, 0);
}

TEST_F(SceneryInARun, OtherModesNeitherSeeNorLeaveRuins)
{
    struct sOtherMode : cGameWorldZoduzoruzi
    {
        using cGameWorldZoduzoruzi::cGameWorldZoduzoruzi;
        bool remembersActors() const override { return false; }
    };
    play<sOtherMode>("village_street");
    actor(HOUSE_ID)->addDamage(200, {}, nullptr, 0);
    // The first half: a mode that doesn't remember actors writes nothing about the destroyed
    // house.
    EXPECT_FALSE(userData().isActorInSet(HOUSE_ID));

    // Entered by hand, since the mode didn't do it. The next run shows that it doesn't read the
    // set either.
    userData().addActorToSet(HOUSE_ID);
    play<sOtherMode>("village_street");
    EXPECT_FALSE(isRuin());
}

TEST_F(SceneryInARun, ABarShowsAboveAHurtBuildingForTwoSeconds)
{
    play("empty_yard");
    auto* house = addActor<cActorDestroyableBuilding>(
        world(), {0.0f, 0.0f, -21.0f}, HOUSE + tProperties{{"Health", "200"}, {"NeedsHpSlider", "true"}});
    mGame->wait(2.0f); // the camera rises
    house->addDamage(50, {}, nullptr, 0);
    mGame->snapshot("hurt_house");
    // The bar is found by its value: (200 - 50) / 200 = 0.75.
    const auto* bar = cRunningGame::findWidget<cSlider>([](const cSlider& each) { return each.getValue() == 0.75f; },
                                                        world().mView.getViewPort());
    ASSERT_TRUE(bar);
    EXPECT_NEAR(bar->getPosition().x, 480.0f, 50.0f);
    EXPECT_NEAR(bar->getPosition().y, 400.0f, 130.0f);
    // 1.4 s after the damage the bar is still fully visible; 0.7 s later, at 2.1 s, it is gone.
    mGame->wait(1.4f);
    EXPECT_EQ(bar->getOpacity(), 1.0f);
    mGame->wait(0.7f);
    EXPECT_EQ(bar->getOpacity(), 0.0f);
}

TEST_F(SceneryInARun, TheCarStandsOnABridgeAndABarrelBelowIt)
{
    play("empty_yard");
    // The comma lets the car settle first and then reads its height, which serves as the offset
    // above any ground.
    const float onSand = (mGame->wait(1.0f), car().getPosition().y);
    addActor<cActorDestroyableBuilding>(world(), {0.0f, 4.0f, -25.0f}, BRIDGE);
    auto* barrel = addActor<cActorDestroyable>(world(), {0.0f, 1.5f, -25.0f}, BARREL);
    barrel->wakeUpBone();
    // Slightly above the deck at 4.1, so that the car drops onto it. It is woken because a
    // sleeping body wouldn't fall.
    car().setMatrix({0.0f, 4.2f + onSand, -30.0f}, {});
    car().getBone()->wake();
    mGame->wait(1.5f);
    mGame->snapshot("bridge");
    EXPECT_NEAR(car().getPosition().y, 4.1f + onSand, 0.2f);
    // The barrel starts at 1.5 below the deck and must sink to the sand, not be lifted onto the
    // bridge as its ground.
    EXPECT_LT(barrel->getPosition().y, 1.2f);
}

TEST_F(SceneryInARun, ARoofDissolvesWhileItHidesTheCar)
{
    play("empty_yard");
    mGame->wait(2.0f); // the camera rises
    auto* barn = addActor<cActorDestroyable>(
        world(), {0.0f, 0.0f, -33.0f}, {{"RenderModelFilename", "models/buildings/barn.h3d"}, {"FadeOutTop", "true"}});
    const int roof = barn->getRenderNode()->findMesh("_Top");
    const auto isDrawnAfter = [&](float seconds) {
        mGame->wait(seconds);
        return !(h3dGetNodeFlags(roof) & h3dBgfx::SceneNodeFlags::SkipDraw);
    };
    // After 0.25 s the roof is still drawn, at 0.55 s it is skipped, and it stays so while the
    // barn hides the car. Moved aside, the barn shows it again almost at once.
    EXPECT_TRUE(isDrawnAfter(0.25f));
    mGame->snapshot("roof_0");
    EXPECT_FALSE(isDrawnAfter(0.3f));
    mGame->snapshot("roof_1");
    EXPECT_FALSE(isDrawnAfter(0.3f));
    barn->setPosition({15.0f, 0.0f, -22.0f});
    EXPECT_TRUE(isDrawnAfter(0.05f));
}

TEST_F(SceneryInARun, ATowerMakesWayForTheCarButNotForItsOwnSails)
{
    play("empty_yard");
    mGame->wait(2.0f); // the camera rises
    const auto makesWay = [&](const char* name, float distance) {
        // The tower stands behind the car, on the side away from its driving direction.
        auto* tower = spawn<cActorCubicMesh>(name, car().getPosition() - Z_AXIS * distance);
        const int top = tower->getRenderNode()->findMesh("_Top");
        const bool vanished =
            mGame->waitUntil([&] { return h3dGetNodeFlags(top) & h3dBgfx::SceneNodeFlags::SkipDraw; }, 3.0f);
        mGame->snapshot(name);
        // Removed again, so that the next tower is tested alone.
        tower->removeFromWorld();
        return vanished;
    };
    for (const char* name : {"farm_silo", "farm_windmill", "water_tower", "mine_headframe"})
        EXPECT_TRUE(makesWay(name, 5.0f)) << name;
    // At 11 m the top must stay drawn for the whole 3 s of waiting.
    EXPECT_FALSE(makesWay("farm_windmill", 11.0f));
}

TEST_F(SceneryInARun, AScriptBlowsUpABuildingOnce)
{
    map().mVirtualization = false;
    play("village_street");
    start();
    // A neighbour with health to spare counts the blasts: one costs it 300 and leaves 700, a
    // second would leave 400.
    auto* next =
        addActor<cActorDestroyableBuilding>(world(), {-7.0f, 0.0f, 0.0f}, HOUSE + tProperties{{"Health", "1000"}});
    mGame->frame();
    actor(HOUSE_ID)->setExplodeOnScriptRemove(true);
    for (int call = 0; call < 2; call++, mGame->wait(0.1f))
        actor(HOUSE_ID)->remove();
    EXPECT_TRUE(isRuin());
    EXPECT_EQ(next->getHealth(), 700);
}

TEST_F(SceneryInARun, ARammedTreeFallsAwayAndStaysDown)
{
    play("empty_yard");
    auto* tree = addActor<cActorTree>(world(), {}, PINE + tProperties{{"NonWalkableArea", "true"}});
    const int& falls = cEventCounter::on(tree->mFallingEvent, world());
    strike(*tree, addActor<cActorDestroyable>(world(), {0.0f, 0.0f, -9.0f}, GATE), 9000.0f); // no vehicle
    // The gate stands at z = -9, in the way of the car that is to ram the tree later on.
    all<cActorDestroyable>().back()->removeFromWorld();
    strike(*tree, &car(), 4000.0f); // not hard enough
    mGame->frame();
    EXPECT_EQ(falls, 0);

    ASSERT_TRUE(driveUntil(-3.0f));
    ASSERT_TRUE(mGame->waitUntil([&] { return falls > 0; }, 1.0f));
    drive(Coast);
    world().mSleepers.addNonVirtualArea(tree, 0.0f, 0.0f, 5.0f);
    mGame->wait(4.0f);
    quat pose;
    tree->getRenderNode()->getTransform(nullptr, &pose, nullptr);
    // The tree's own up axis now points along +z, the way the car was going: it lies within about
    // 26 degrees of flat, and away from the car.
    EXPECT_GT((pose * Y_AXIS).z, 0.9f);
    // A fallen tree blocks nobody: its body and its non-walkable area are both gone.
    EXPECT_FALSE(tree->getBone() || tree->getNonWalkableArea());
    EXPECT_EQ(falls, 1);
}

TEST_F(SceneryInARun, SmallThingsGiveWayAndEndOnTheirFeet)
{
    play("empty_yard");
    for (const char* name : {"signboard", "sign", "bench", "rock_1", "gulch_boulder", "tyres", "mine_cart", "log_pile",
                             "wreck", "saloon_blue", "army_tent", "boat"})
    {
        SCOPED_TRACE(name);
        // The car starts each round afresh from the same place, whatever the last thing did to it.
        car().reset();
        car().setMatrix({0.0f, 1.0f, -30.0f}, {});
        auto* thing = spawn<cActorMesh>(name, {0.4f, world().getGroundHeight(0.4f, -15.0f), -15.0f});
        EXPECT_TRUE(driveUntil(-8.0f, 4.0f));
        drive(Coast);
        // Taken back at once, so that it can't push the thing while that comes to rest.
        car().setMatrix({0.0f, 1.0f, -30.0f}, {});
        EXPECT_TRUE(mGame->waitUntil([&] { return thing->boneSleeping(); }, 12.0f));
        // Column 1 is the body's up axis. Its y is the cosine of the tilt, so above 0.9 means less
        // than about 26 degrees.
        EXPECT_GT(thing->getBone()->getMatrix().getBasis().getColumn(1).y(), 0.9f);
        thing->removeFromWorld();
    }
}

TEST_F(SceneryInARun, TheCarHoldsADoorAndTheGatesEndLosesTheRun)
{
    play("empty_yard");
    auto* gate = addActor<cActorBaseGate>(world(), {0.0f, 0.0f, -15.0f}, GATE);
    gate->startMoving();
    // Struck anew before every frame: the car has to keep touching the gate to hold it.
    for (int frame = 0; frame < 10; frame++, mGame->frame())
        strike(*gate, &car(), 1.0f);
    EXPECT_EQ(gate->getPosition().x, 0.0f);

    // This second gate ends before start, and the run must still be playing afterwards. The end of
    // the first one, after start, is what loses it.
    addActor<cActorBaseGate>(world(), {30.0f, 0.0f, 0.0f}, GATE)->imDestroyed(); // before the run it loses nothing
    start();
    ASSERT_TRUE(world().isPlaying());
    gate->remove();
    mGame->frame();
    EXPECT_FALSE(world().isPlaying());
}

TEST_F(SceneryInARun, ABumpBreaksAContainerOnlyNearThePlayer)
{
    play("empty_yard");
    auto* box = addActor<cActorDestroyableContainer>(world(), {0.0f, 1.0f, -15.0f}, BARREL);
    // The car is still 15 m away, so the bump does nothing. While the box is carried, a blast
    // doesn't break it either.
    strike(*box, addActor<cActorMesh>(world(), {0.0f, 0.0f, -5.0f}), 1.0f);
    box->setCarried(true);
    box->inExplosionArea({}, 5.0f, 1.0f, 1.0f, 1, false);
    EXPECT_TRUE(box->isAlive());

    box->setCarried(false);
    // Only a weak pointer may be asked later on, because the box is freed once it breaks, not just
    // taken out of the world.
    const weak_ptr<cActor> standing = box;
    ASSERT_TRUE(driveUntil(-12.0f));
    mGame->wait(0.1f);
    EXPECT_FALSE(standing);
}

TEST_F(SceneryInARun, OnlyWhatRestsOutOfSightFallsAsleep)
{
    map().mVirtualization = true;
    play("empty_yard");
    const auto barrelAt = [&](const vec3& position) { return addActor<cActorDestroyable>(world(), position, BARREL); };
    auto *seen = barrelAt({0.0f, 1.0f, -15.0f}), *resting = barrelAt({0.0f, 1.0f, -110.0f}),
         *rolling = barrelAt({10.0f, 1.0f, -110.0f}), *carried = barrelAt({20.0f, 1.0f, -110.0f});
    // Just above the speed at which a thing counts as resting; the next one has exactly 0.5 and
    // still does. Each of the three that must stay awake misses one condition: out of sight, at
    // rest, or not carried.
    rolling->getBone()->setLinearVelocity({0.51f, 0.0f, 0.0f});
    resting->getBone()->setLinearVelocity({0.5f, 0.0f, 0.0f});
    carried->setCarried(true);
    mGame->frame();
    EXPECT_NE(resting->getState(), eActorState::InWorld);
    for (const cActor* awake : {seen, rolling, carried})
        EXPECT_EQ(awake->getState(), eActorState::InWorld);
}
