/*
 * Checks in a running game how zombies hunt, strike, hike, die, fall as ragdolls and wear rings. A
 * test sets the scene with enter() or begin(), adds actors and then steps the game by frames or
 * seconds, because targets, blows and deaths come about in its updates. begin() also starts the
 * run, so tests that look at the time before the start call enter() and start() apart. Spots and
 * waiting times belong together: moving an actor may call for another time limit.
 */
#include "game/actors/zombies/cActorRagdoll.h"
#include "game/level/terrain/cLightmapper.h"
#include "tests/game/actors/zombies/ZombieFixture.h"
#include "tests/game/level/objects/scenery.h"

namespace
{

using Zombies = ZombieFixture;

// The order matters: tests pick by index, with ordinary kinds at 0 to 6 and bosses from 7 on. A
// kind put in between shifts the layouts and the ring count.
constexpr const char* KINDS[] = {"basic",   "armored", "heavy",          "exploding",    "corrosive",    "mortar",
                                 "thrower", "boss",    "boss_corrosive", "boss_charger", "boss_thrower", "mother"};

TEST_F(Zombies, ACarGoesThroughTenAndKeepsItsSpeed)
{
    begin();
    for (int frame = 0; frame < 30; frame++)
        rollAt(15.0f);
    // Taken after the run-up, as the car has moved by then. The ten stand 1.5 apart, from 6 to
    // 19.5 ahead and 0.7 to either side, without speed so that the car meets them there.
    const float line = car().GetPosition().z + 6.0f;
    for (int i = 0; i < 10; i++)
        add("basic", i % 2 ? 0.7f : -0.7f, line + 1.5f * float(i))->setMaxVelocity(0.0f);

    drive(Gas);
    ASSERT_TRUE(mGame->waitUntil([&] { return world().getKillCount() >= 7; }, 2.0f));
    mGame->snapshot("run_over");
    ASSERT_TRUE(mGame->waitUntil([&] { return world().getKillCount() == 10; }, 1.0f));
    EXPECT_GT(car().getSpeed(), 12.0f);

    const auto flies = [](cActorRagdoll* doll) {
        // A ragdoll at rest gives up its body, so getBone() may be null here.
        return doll->getBone() && doll->getBone()->getLinearVelocity().length() > 5.0f;
    };
    EXPECT_GE(std::ranges::count_if(all<cActorRagdoll>(), flies), 5);
    mGame->wait(0.3f);
    mGame->snapshot("run_over_later");
    mGame->wait(8.0f);
    EXPECT_TRUE(all<cActorRagdoll>().empty());
}

TEST_F(Zombies, AParkedCarIsSurroundedAndBeaten)
{
    enter();
    for (int i = 0; i < 12; i++)
    {
        const vec3 spot = directionOf(float(i) * TWO_PI / 12.0f) * 9.0f;
        add("basic", spot.x, spot.z);
    }
    mGame->wait(1.0f);
    // Targets are compared with null, so 12 means that none has picked one yet.
    EXPECT_EQ(std::ranges::count(all<cActorZombie>(), nullptr, &cActorZombie::getTarget), 12) << "before the start";

    start();
    mGame->wait(10.0f);
    mGame->snapshot("surrounded");
    ASSERT_EQ(all<cActorZombie>().size(), 12u) << "touching a car is not deadly";
    for (const cActorZombie* zombie : all<cActorZombie>())
        EXPECT_LT(length(flat(zombie->getPosition() - car().getPosition())), car().getBoundingRadius() + 3.0f);
    EXPECT_GT(carDamage(), 80);
}

TEST_F(Zombies, TheyStrikeAtTheirIntervalAndAreSolidOnlyNearACar)
{
    begin();
    cActorZombie* zombie = add("basic", 0.0f, 10.0f);
    zombie->setAttackInterval(1.0f);
    mGame->wait(0.1f);
    EXPECT_FALSE(zombie->getBone());

    ASSERT_TRUE(mGame->waitUntil([&] { return carDamage() > 0; }, 8.0f));
    EXPECT_TRUE(zombie->getBone());
    const int blow = carDamage();
    // With an interval of 1 s the second blow must fall between 0.9 and 1.4 s after the first, and
    // must be a single one.
    mGame->wait(0.9f);
    EXPECT_EQ(carDamage(), blow);
    EXPECT_TRUE(mGame->waitUntil([&] { return carDamage() == 2 * blow; }, 0.5f));
}

TEST_F(Zombies, OnlyHardContactsKillAndNotBeforeTheNextUpdate)
{
    begin();
    cActorDestroyable* crate = spawn("crate", {-40.0f, 1.0f, 40.0f});
    cActorDestroyable* thrown = spawn("crate", {-40.0f, 9.0f, 50.0f});
    // The limits are exclusive: a car kills above 70 and a crate above 200. A thrown crate, or a
    // contact without an actor, does not kill even at 900.
    const struct
    {
        cActor* other;
        float impulse;
        bool kills;
    } CASES[] = {{&car(), 70.0f, false}, {&car(), 70.5f, true},   {crate, 200.0f, false},
                 {crate, 201.0f, true},  {thrown, 900.0f, false}, {nullptr, 900.0f, false}};

    for (const auto& [other, impulse, kills] : CASES)
    {
        cActorZombie* zombie = add("basic", 40.0f, 40.0f);
        thrown->setThrown(1);
        strike(*zombie, other, impulse);
        // The strike alone must leave it alive; the frame after it carries out the death.
        EXPECT_TRUE(zombie->isAlive());
        mGame->frame();
        EXPECT_EQ(zombie->isAlive(), !kills) << impulse;
        zombie->removeFromWorld();
    }
}

TEST_F(Zombies, SleepDoesNotSharpenTheirEyes)
{
    struct sWatchfulWorld : cGameWorldZoduzoruzi
    {
        explicit sWatchfulWorld(cGameWorldZoduzoruziCallback* callback) : cGameWorldZoduzoruzi(callback)
        {
            mZombieSightFactor = 2.0f;
        }
    };
    map().mVirtualization = false;
    play<sWatchfulWorld>("graveyard");
    start();
    // With the car near the origin and the factor of 2 applied once, 35 is in sight and 50 is not,
    // so plain sight lies between 17.5 and 25. Applied again when the far one re-enters the world,
    // the factor would give at least 70 and reach it.
    const cActorZombie* near = add("basic", 0.0f, 35.0f);
    // Holds the zombie while it is out of the world, until it is added again.
    const shared_ptr<cActorZombie> far = add("basic", 0.0f, 50.0f);
    far->removeFromWorld();
    mGame->frame();
    world().addActor(far.get());
    mGame->wait(0.1f);
    EXPECT_TRUE(near->getTarget());
    EXPECT_FALSE(far->getTarget());
}

TEST_F(Zombies, AHikerFightsOnItsWayAndGoesOn)
{
    begin();
    cActorZombie* zombie = add("basic", 40.0f, 60.0f);
    zombie->startHiking({40.0f, 0.0f, 40.0f});
    cActorDestroyable* bait = spawn("crate", {55.0f, 1.0f, 45.0f});
    // On the player's side and targetable, the crate passes for prey and draws the hiker off its
    // path.
    bait->setSide(eSide::Player);
    bait->setTargetable(true);

    ASSERT_TRUE(mGame->waitUntil([&] { return zombie->getTarget() == bait; }, 5.0f));
    bait->remove();
    EXPECT_TRUE(mGame->waitUntil([&] { return zombie->getAiState() == eAiState::Hiking; }, 0.2f));
    EXPECT_TRUE(mGame->waitUntil([&] { return zombie->getAiState() == eAiState::Idle; }, 15.0f));
    EXPECT_LT(length(flat(zombie->getPosition()) - vec3{40.0f, 0.0f, 40.0f}), 2.1f);
}

TEST_F(Zombies, ElectricityEatsItsDamageAndStopsAtTheEndOfItsChain)
{
    begin();
    // Sixteen in a 4 by 4 grid, 2 apart. They must outnumber the chain, or its end would not show;
    // the count below is the first one plus its links.
    for (int i = 0; i < 16; i++)
        add("armored", 40.0f + 2.0f * float(i % 4), 40.0f + 2.0f * float(i / 4));
    all<cActorZombie>()[0]->startCharge(10, 2.0f, 0);
    mGame->wait(1.05f);
    EXPECT_EQ(all<cActorZombie>()[0]->getHealth(), 85);

    const int links = gameData().getWeaponByID(eWeaponID::Electric)->mUpgrade.mZapChain.first;
    EXPECT_EQ(std::ranges::count_if(all<cActorZombie>(), &cActorZombie::isCharged), 1 + links);
}

TEST_F(Zombies, TheShotFallDown)
{
    begin();
    for (int i = 0; i < 20; i++)
        add(i % 2 ? "basic" : "armored", 4.0f * float(i % 10) - 18.0f, i < 10 ? 12.0f : 16.0f);
    for (cActorZombie* zombie : all<cActorZombie>())
        zombie->inExplosionArea(car().getPosition(), 30.0f, 29.0f, 150.0f, 1000, true); // as by a bullet
    mGame->wait(1.5f);
    mGame->snapshot("shot");
    ASSERT_EQ(all<cActorRagdoll>().size(), 20u);
    // A cosine under 0.7 is a tilt of more than about 45 degrees.
    for (const cActorRagdoll* doll : all<cActorRagdoll>())
        EXPECT_LT(upright(*doll), 0.7f);
}

TEST_F(Zombies, ARagdollRestsSinksAndFloats)
{
    begin();
    hurt(add("basic", 3.0f, 12.0f), 1000);
    cActorZombie* swimmer = add("basic", 85.0f, 0.0f);
    // add() sets a zombie at height 0, so the swimmer is lifted afterwards.
    swimmer->setPosition({85.0f, 4.0f, 0.0f});
    hurt(swimmer, 1000);
    mGame->wait(6.0f);

    const std::vector<cActorRagdoll*> dolls = all<cActorRagdoll>();
    ASSERT_EQ(dolls.size(), 2u);
    // At rest on land the doll has lost its body; in the next 1.5 s it sinks by about 1.
    EXPECT_FALSE(dolls[0]->getBone());
    EXPECT_NEAR(dolls[1]->getPosition().y, world().mWaterLevel, 0.5f);
    const float height = dolls[0]->getWorldBoundingBoxCenter().y;
    mGame->wait(1.5f);
    EXPECT_NEAR(dolls[0]->getWorldBoundingBoxCenter().y, height - 1.0f, 0.1f);
}

TEST_F(Zombies, ACarThatLandsOnARagdollFlattensIt)
{
    begin();
    auto* doll = new cActorRagdoll;
    doll->setRenderModelFilename("models/Enemies/Zombies/zombie_basic.h3d");
    doll->setPhysicsFilename("models/Enemies/Zombies/zombie_basic.xml");
    doll->setPosition({0.0f, 1.5f, 20.0f});
    world().addActor(doll);
    car().setMatrix({0.0f, 4.5f, 20.0f}, {});
    car().wakeUp();
    EXPECT_TRUE(mGame->waitUntil([&] { return all<cActorRagdoll>().empty(); }, 1.0f));
}

// Lists the values of the lightmapper's decals in use, repeats included, so two equal rings give
// two entries. Anything else that holds a decal would count as well.
std::vector<uint32_t> getRingColors()
{
    std::vector<uint32_t> colors;
    for (const cLightmapper::sProjectedRect& ring : cSingleton<cLightmapper>::mSingleton->mDecals)
        if (!ring.isFree())
            colors.push_back(ring.value);
    return colors;
}

TEST_F(Zombies, AllKindsInARowAndOnlyBossesHaveARing)
{
    enter();
    // Without missions no ordinary kind is prey, which leaves just the rings of bosses to count.
    useMissions({});
    // Ordinary kinds stand in front at x -12 to 12, 4 apart; the five bosses behind them at -18 to
    // 18, 9 apart.
    for (int i = 0; i < std::ssize(KINDS); i++)
        add(KINDS[i], i < 7 ? 4.0f * float(i - 3) : 9.0f * float(i - 9), i < 7 ? 6.0f : 16.0f);
    mGame->wait(0.4f);
    mGame->snapshot("kinds");
    EXPECT_EQ(getRingColors().size(), 5u);

    for (cActorZombie* zombie : all<cActorZombie>())
        zombie->remove();
    mGame->wait(0.1f);
    EXPECT_EQ(getRingColors().size(), 0u);
}

TEST_F(Zombies, AMissionsPreyHasARingInItsColourWhileTheMissionLasts)
{
    sMission killOne;
    killOne.type = eMissionType::Kill;
    killOne.target = eZombieType::Armored;
    useMissions({killOne});
    enter();
    cActorZombie* first = add("armored", -4.0f, 8.0f);
    add("armored", 4.0f, 8.0f);
    add("basic", 0.0f, 8.0f);
    start();
    mGame->snapshot("prey");
    EXPECT_EQ(getRingColors(), std::vector<uint32_t>(2, 0xc6ad28));

    // One death fulfils this mission, so the ring of the second armored zombie must go too.
    hurt(first, first->getHealth());
    mGame->wait(0.1f);
    EXPECT_TRUE(getRingColors().empty());
}

TEST_F(Zombies, ThreeHundredStayOnTheGroundForAMinute)
{
    begin();
    mGame->setFrameTime(0.05f);
    for (int i = 0; i < 300; i++)
    {
        // Of ten in a row four are basic, at remainders 0, 7, 8 and 9, and the other six ordinary
        // kinds come once each.
        add(KINDS[i % 10 < 7 ? i % 10 : 0], randomSpread(45.0f), randomFloat(-70.0f, 30.0f));
        if (i % 10 == 0)
            spawn("crate", {randomSpread(45.0f), 1.0f, randomFloat(-20.0f, 30.0f)});
    }
    for (int boss = 7; boss < std::ssize(KINDS); boss++)
        add(KINDS[boss], 8.0f * float(boss - 9), 24.0f);

    for (int second = 0; second < 60; second++)
    {
        car().addHp(1.0f);
        drive(second % 12 < 9 ? Coast : Gas | Left);
        mGame->wait(1.0f);
        if (second == 5)
            mGame->snapshot("crowd");
        for (const cActorZombie* zombie : all<cActorZombie>())
        {
            const vec3 at = zombie->getPosition();
            // The position may lie in the middle of the body, so the soles are worked out from the
            // box: at y 1, with a box 2 high centred on the position, they are at 0.
            const float soles = at.y + zombie->getBoxCenter().y - 0.5f * zombie->getBoxSize().y;
            // A neighbour's push uphill or down is made good in the next frame.
            ASSERT_NEAR(soles, world().getGroundHeight(at.x, at.z), 1.0f) << "after " << second << " s";
        }
        // A NaN or infinity in one coordinate carries over into the length, so one check covers
        // all three.
        ASSERT_TRUE(std::isfinite(length(car().getPosition())));
    }
    EXPECT_TRUE(world().isPlaying());
    EXPECT_GT(world().getKillCount(), 10);
}

} // namespace
