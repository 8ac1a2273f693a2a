/*
 * Plays explosive charges out in a running game: barrels that are rammed, tapped, scripted, shot
 * or thrown, a rigged car, a siren and mines. Each test starts with playLane(), which loads the
 * level and opens the journal in its world, so mJournal is null before that call and watch() has
 * to come after it. Watched events land in the journal under the names given to them, and the
 * tests compare either a count or the whole order. The car's health and the world's kill count
 * tell whom a blast has reached.
 */
#include "engine/render/cRenderNodeCamera.h"
#include "game/actors/explosives/cActorExplodingObject.h"
#include "game/actors/explosives/cActorMine.h"
#include "game/actors/explosives/cActorNoiseMaker.h"
#include "game/actors/zombies/cActorZombie.h"
#include "game/app/widgets/layout.h"
#include "game/level/logic/cActorMission.h"
#include "tests/support/GameFixture.h"
#include "tests/support/cEventJournal.h"

namespace
{

/// The ids in "powder_lane.py".
enum eThing
{
    // The rest count up from this 1, so Container is 8. A name put in the middle would shift the
    // ones after it away from the ids in the level.
    Rammed = 1,
    Tapped,
    Scripted,
    Goal,
    SecondInChain,
    ThirdInChain,
    Bystander,
    Container,
};

class Charges : public GameFixture
{
protected:
    void SetUp() override
    {
        GameFixture::SetUp();
        sMission mission;
        mission.id = 1;
        mission.info = "BLOW UP THE BARRELS";
        useMissions({mission});
    }

    void playLane(bool withSleepers = false)
    {
        // Set before play(), so the level comes up with the choice made. When it is on, a barrel
        // that nobody sees can reach the state Removed, which one test waits for.
        map().mVirtualization = withSleepers;
        play("powder_lane");
        mJournal = &cEventJournal::openIn(world());
        start();
        mGame->wait(0.5f);
    }

    void tap(const cActor& thing)
    {
        sGuiVec2 point;
        // The projected point is a fraction of the window, hence the scaling in the next step. A
        // failed ASSERT leaves this helper and not the test, which would then go on without its
        // tap.
        ASSERT_TRUE(world().mView.getCamera().project(thing.getPosition(), point.x, point.y));
        mGame->tap(point * guiManager().getWindowSize());
    }

    vec3 nearCar(float aside, float ahead, float height = 0.0f) const
    {
        // Offsets run along the world's X and Z and not the car's own axes, and the height counts
        // from zero, since flat() drops the car's.
        return flat(car().GetPosition()) + vec3{aside, height, ahead};
    }

    cEventJournal* mJournal = nullptr;
};

} // namespace

TEST_F(Charges, EachBarrelOfTheLaneIsDestroyedOnceAndTheThirdEndsTheMission)
{
    playLane();
    // The first element spells out std::pair because the type of the list is deduced from it; the
    // bare braces after it could not supply one.
    for (const auto& [id, name] : {std::pair{Rammed, "rammed"},
                                   {Tapped, "tapped"},
                                   {Scripted, "scripted"},
                                   {SecondInChain, "second"},
                                   {ThirdInChain, "third"}})
        mJournal->watch(actor(id)->mDestroyedEvent, name);
    mJournal->watch(actor<cActorMission>(Goal)->mFinishedEvent, "goal");

    EXPECT_TRUE(actor<cActorTargetable>(Tapped)->isTargeted());
    EXPECT_FALSE(actor<cActorTargetable>(Scripted)->isTargeted());
    mGame->snapshot("barrels_targeted");
    tap(*actor(Tapped));
    EXPECT_EQ(mJournal->count("tapped"), 1);

    drive(Gas);
    // A rammed barrel burns before it bursts: 0.3 s and 0.6 s after it is seen lit, its
    // destruction must still be missing from the journal.
    ASSERT_TRUE(mGame->waitUntil([&] { return actor<cActorExplodingObject>(Rammed)->isLit(); }, 5.0f));
    mGame->wait(0.3f);
    mGame->snapshot("barrel_burning");
    mGame->wait(0.6f);
    EXPECT_EQ(mJournal->count("rammed"), 0);

    ASSERT_TRUE(mGame->waitUntil([&] { return mJournal->count("third") > 0; }, 8.0f));
    mGame->snapshot("barrel_chain");
    mGame->wait(0.5f);
    // The goal follows the third barrel to go, which is "scripted", and not the barrel called
    // "third". Comparing the whole list also catches a barrel that reports its end twice.
    EXPECT_EQ(mJournal->mEntries, (cEventJournal::tEntries{"tapped", "rammed", "scripted", "goal", "second", "third"}));
    EXPECT_TRUE(actor(Bystander)); // blasts don't light barrels
    EXPECT_FALSE(actor(Container));
    EXPECT_EQ(car().getHealth(), car().getMaxHealth());
}

TEST_F(Charges, TheScriptSetsOffABarrelThatNobodySees)
{
    playLane(/*withSleepers*/ true);
    auto* barrel = actor<cActorExplodingObject>(Scripted);
    mJournal->watch(barrel->mDestroyedEvent, "destroyed");
    // The barrel has to be out of the world before explode() is called, or the test would show
    // nothing about one that sleeps.
    ASSERT_TRUE(mGame->waitUntil([&] { return barrel->getState() == eActorState::Removed; }, 3.0f));

    barrel->explode();
    mGame->wait(0.1f);
    EXPECT_EQ(mJournal->count("destroyed"), 1);
}

TEST_F(Charges, AShotBarrelHurtsTheCarOnlyIfItIsMeantToAndARemovedOneNobody)
{
    playLane();
    const auto addBarrel = [&](bool damagesCar) {
        auto* barrel = spawn<cActorExplodingObject>("barrel", nearCar(-4.0f, 0.0f, 0.7f));
        barrel->setDamage(30);
        barrel->setDamagesCar(damagesCar);
        mJournal->watch(barrel->mDestroyedEvent, "destroyed");
        mGame->frame();
        return barrel;
    };

    // This one may hurt the car, so the full health checked further down shows that a removed
    // barrel does no harm, though its destruction is still reported.
    addBarrel(true)->remove();
    mGame->wait(0.1f);
    cActorExplodingObject* harmless = addBarrel(false);
    // The first 6 points leave the barrel unlit and the second 6 finish it, so it stands more than
    // one hit of this size.
    world().addDamage(harmless, &car(), 6, {});
    EXPECT_FALSE(harmless->isLit());
    world().addDamage(harmless, &car(), 6, {});
    mGame->wait(0.1f);
    EXPECT_EQ(car().getHealth(), car().getMaxHealth());

    world().addDamage(addBarrel(true), &car(), 50, {});
    mGame->wait(0.1f);
    EXPECT_LT(car().getHealth(), car().getMaxHealth());
    // One each for the removed, the harmless and the harmful barrel.
    EXPECT_EQ(mJournal->count("destroyed"), 3);
}

TEST_F(Charges, AThrownBarrelGoesOffOnWhatItMeetsAndSparesNobody)
{
    playLane();
    spawn("wreck", nearCar(-5.0f, 0.0f));
    auto* barrel = spawn<cActorExplodingObject>("barrel", nearCar(-5.0f, 0.0f, 5.0f));
    mJournal->watch(barrel->mDestroyedEvent, "destroyed");
    barrel->setDamage(30);
    barrel->wakeUpBone();
    // At 8 downwards it covers 4.8 in the 0.6 s even before gravity adds to that, enough to bring
    // it from height 5 down to the wreck.
    barrel->getBone()->setLinearVelocity({0.0f, -8.0f, 0.0f});
    // setDamagesCar() is not called in this test; the car is hurt because the barrel counts as
    // thrown.
    barrel->setThrown(1);
    mGame->wait(0.6f);
    EXPECT_EQ(mJournal->count("destroyed"), 1);
    EXPECT_LT(car().getHealth(), car().getMaxHealth());
}

TEST_F(Charges, ARiggedCarGathersZombiesAndBlowsThemUpBehindThePlayersBack)
{
    playLane(/*withSleepers*/ true);
    const vec3 place = nearCar(-14.0f, 20.0f);
    auto* trap = spawn<cActorNoiseMaker>("riggedCar", place);
    mJournal->watch(trap->mActivatedEvent, "activated");
    mJournal->watch(trap->mDestroyedEvent, "destroyed");
    // The eight stand on an arc of radius 16, from -0.5 to 0.9 radians in steps of 0.2, so a kill
    // means that the noise has drawn them in.
    for (int i = 0; i < 8; i++) // beyond the blast
        spawn("zombie_basic", place + directionOf(0.2f * float(i) - 0.5f) * 16.0f);
    mGame->wait(0.1f);

    tap(*trap);
    // The second tap must not set the trap off anew: the journal has to hold a single "activated".
    tap(*trap);
    mGame->wait(2.5f);
    mGame->snapshot("siren");
    // With the car this far off, the trap has to finish unseen. No zombie is dead about 4.8 s
    // after the taps and all eight are by 5.3 s, so the blast falls in between.
    car().setMatrix(nearCar(80.0f, 100.0f, 1.0f), {});
    mGame->wait(2.3f);
    EXPECT_EQ(world().getKillCount(), 0);
    mGame->wait(0.5f);
    EXPECT_EQ(world().getKillCount(), 8);
    EXPECT_EQ(mJournal->mEntries, (cEventJournal::tEntries{"activated", "destroyed"}));
}

TEST_F(Charges, ARammedSirenHowlsOnceAndStays)
{
    playLane();
    auto* siren = spawn<cActorNoiseMaker>("siren", nearCar(0.0f, 10.0f));
    mJournal->watch(siren->mActivatedEvent, "activated");
    drive(Gas);
    ASSERT_TRUE(mGame->waitUntil([&] { return siren->isActivated(); }, 4.0f));
    mGame->wait(5.5f);
    // Reading the plain pointer after the howl relies on the siren outlasting it.
    EXPECT_FALSE(siren->isActivated() || siren->isTargeted());
    EXPECT_EQ(mJournal->count("activated"), 1);
}

TEST_F(Charges, AMineIsForZombiesOnlyAndADudForNobody)
{
    playLane();
    const weak_ptr<cActorMine> mine = spawn<cActorMine>("mine", nearCar(0.0f, 0.0f));
    const weak_ptr<cActorMine> dud = spawn<cActorMine>("mine", nearCar(-10.0f, 10.0f));
    // This hit turns the mine into a dud: a zombie then stands on it for half a second and it is
    // still there, as is the live mine under the car.
    dud->addDamage(2, {}, nullptr, 0);
    spawn("zombie_basic", dud->getPosition());
    mGame->wait(0.5f);
    mGame->snapshot("mines");
    ASSERT_TRUE(mine && dud);

    // Now the live mine lies 3 from the car and 1 from a new zombie. The single kill is that
    // zombie, as the one on the dud is about 12 away.
    mine->setPosition(nearCar(-3.0f, 0.0f));
    spawn("zombie_basic", nearCar(-4.0f, 0.0f));
    mGame->wait(0.3f);
    EXPECT_FALSE(mine);
    EXPECT_EQ(world().getKillCount(), 1);
    EXPECT_EQ(car().getHealth(), car().getMaxHealth());
}
