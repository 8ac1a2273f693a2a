/*
 * Fires shots and sets off blasts on the range, then checks who lost health, how long it took and
 * what is left over. Most tests follow one path: start the run, place zombies, create a bullet
 * through fireAt or lob, wait until no projectile is left, then compare health with its value
 * before. Scene nodes, shadow slots and pixels are counted the same way, before and after, because
 * the range has some of its own.
 */
#include "game/actors/effects/cActorMeshExplosionParticleSystem.h"
#include "game/actors/explosives/cActorProjectile.h"
#include "game/actors/zombies/cActorRagdoll.h"
#include "game/level/terrain/cLightmapper.h"
#include "tests/game/worlds/gameplay/RangeFixture.h"

namespace
{

constexpr vec3 MUZZLE = {0.0f, 3.0f, 2.0f};
// Enough health to survive the hits in these tests, so damage can be read as a difference.
constexpr int TOUGH = 1000;

class Combat : public RangeFixture
{
protected:
    void fireAt(eBulletTypes::Enum type, cActorDestroyable* target, int damage, const vec3& from = MUZZLE)
    {
        // The direction points back along the flight: -Z sends the shot off towards +Z, wherever
        // the target is.
        world().createBullet(type, target, from, -Z_AXIS, 120.0f, damage, 2, 100.0f);
    }
    void lob(eBulletTypes::Enum type, cActorDestroyable* shooter, const vec3& from, const vec3& velocity,
             float range = 100.0f)
    {
        // Splits the velocity into direction and speed, so it must not be zero. The damage of 20
        // is what the tests below subtract.
        world().createBullet(type, shooter, from, -normalized(velocity), length(velocity), 20, 0, range);
    }
    bool waitForImpact(float seconds)
    {
        // True as soon as no projectile exists, whether it hit, ran out of range or was never
        // created.
        return mGame->waitUntil([&] { return all<cActorProjectile>().empty(); }, seconds);
    }
    void blast(const vec3& center, float radius, int damage, eSpared spares = eSpared::Nobody)
    {
        world().explosionOccured({.center = center,
                                  .radius = radius,
                                  .force = 300.0f,
                                  .damage = damage,
                                  .scorches = true,
                                  .spares = spares});
    }
    size_t countExplosions() const
    {
        return all<cActorMeshExplosionParticleSystem>().size() - 1;
    } // but the car's smoke
    static long countShadows()
    {
        // Counts the slots in use. Scorch marks take one as well, which is how the tests notice
        // them.
        return std::ranges::count(cSingleton<cLightmapper>::mSingleton->mShadowCasters, false,
                                  &cLightmapper::sProjectedRect::isFree);
    }
};

TEST_F(Combat, ABulletHurtsWhenItsTrailArrives)
{
    const auto isBlue = [](const sPicture::sPixel& pixel) { return pixel.b > 200 && pixel.r < 60 && pixel.g < 60; };
    startOnRange();
    cActorZombie* zombie = standZombie(-6.0f, 21.0f, TOUGH);
    const vec3 muzzle = zombie->getPosition() - Z_AXIS * 14.0f;

    const float delay = world().mEffects.addBulletTrail(muzzle, zombie->getPosition(), {0.0f, 0.0f, 1.0f});
    world().addDelayedDamage(zombie, &car(), 30, muzzle, delay, true, false);
    // 14 units in 0.2 seconds, a trail speed of 70.
    EXPECT_NEAR(delay, 0.2f, 1e-4f);

    // Looks once at 0.15 seconds, before the arrival at 0.2, and once at 0.25, after it.
    mGame->wait(0.15f);
    EXPECT_GT(countPixels("trail", isBlue), 10);
    EXPECT_EQ(zombie->getHealth(), TOUGH);
    mGame->wait(0.1f);
    EXPECT_EQ(zombie->getHealth(), TOUGH - 30);
    EXPECT_EQ(countPixels("trail_arrived", isBlue), 0);
}

TEST_F(Combat, DelayedDamageOutlivesItsAttackerButNotItsTarget)
{
    startOnRange();
    cActorZombie *gone = standZombie(-6.0f, 20.0f, TOUGH), *staying = standZombie(6.0f, 20.0f, TOUGH);
    world().addDelayedDamage(gone, staying, 30, {}, 0.1f, false, false);
    // The two damages cross over: the removed zombie is the target of one and the attacker of the
    // other, and only the second may take effect.
    world().addDelayedDamage(staying, gone, 40, {}, 0.1f, false, false);
    gone->removeFromWorld();
    mGame->wait(0.3f);
    EXPECT_EQ(staying->getHealth(), TOUGH - 40);
}

TEST_F(Combat, ARocketHurtsItsTargetOnceAndTheBystandersButNeverTheCar)
{
    startOnRange();
    cActorZombie *target = standZombie(0.0f, 9.0f, TOUGH), *near = standZombie(3.0f, 10.0f, TOUGH),
                 *far = standZombie(0.0f, 22.0f, TOUGH);
    mGame->frame();
    // Taken after a frame, so that the nodes of the new zombies are included.
    const int nodes = h3dGetNodeCount(), health = car().getHealth();

    fireAt(eBulletTypes::Rocket, target, 100);
    ASSERT_TRUE(waitForImpact(0.2f));
    EXPECT_NEAR(target->getHealth(), TOUGH - 100, 1); // even a blast that spares it costs the least damage
    EXPECT_LT(near->getHealth(), TOUGH - 10);
    EXPECT_EQ(far->getHealth(), TOUGH);
    EXPECT_EQ(car().getHealth(), health);
    EXPECT_EQ(countExplosions(), 1u);

    // Time for the explosion to burn out; every node it added must be gone by then.
    mGame->wait(6.0f);
    EXPECT_EQ(h3dGetNodeCount(), nodes);
}

TEST_F(Combat, HomingShotsArriveAtEveryFrameRate)
{
    startOnRange();
    for (const eBulletTypes::Enum type : {eBulletTypes::Rocket, eBulletTypes::HeavyRocket, eBulletTypes::TeslaOrb})
    {
        for (const float rate : {12.0f, 20.0f, 60.0f})
        {
            // At 12 frames a second a shot with a speed of 120 covers 10 units per frame and could
            // jump over its target or circle around it.
            mGame->setFrameTime(1.0f / rate);
            cActorZombie* target = standZombie(5.0f, 33.0f, TOUGH);
            fireAt(type, target, 100);
            ASSERT_TRUE(waitForImpact(type == eBulletTypes::HeavyRocket ? 0.45f : 0.8f)) << type << " at " << rate;
            EXPECT_LE(target->getHealth(), TOUGH - 100) << type << " at " << rate;
            target->removeFromWorld();
        }
    }
}

TEST_F(Combat, ARocketWhoseTargetHasGoneExplodesWhereItStood)
{
    startOnRange();
    cActorZombie *target = standZombie(0.0f, 30.0f, TOUGH), *near = standZombie(3.0f, 30.0f, TOUGH);
    fireAt(eBulletTypes::Rocket, target, 100);
    // Removed while the rocket is on its way, so the rocket must go by the last known position.
    // The neighbour 3 units away shows that it exploded there.
    target->removeFromWorld();
    ASSERT_TRUE(waitForImpact(1.0f));
    EXPECT_LT(near->getHealth(), TOUGH - 10);
}

TEST_F(Combat, AMachinesRocketHurtsTheCar)
{
    startOnRange();
    const int health = car().getHealth();
    // It starts 20 ahead of the car and flies off away from it, so it has to turn round to hit.
    fireAt(eBulletTypes::Rocket, &car(), 20, {0.0f, 2.0f, 20.0f});
    ASSERT_TRUE(waitForImpact(1.0f));
    EXPECT_EQ(car().getHealth(), health - 20);
}

TEST_F(Combat, AnOrbsLightningJumpsToANeighbour)
{
    const auto isBolt = [](const sPicture::sPixel& pixel) { return pixel.b > 240 && pixel.g > 200; };
    startOnRange();
    cActorZombie *target = standZombie(8.0f, 2.0f, TOUGH), *neighbour = standZombie(12.0f, 3.0f, TOUGH);
    // Bright pixels of the scenery fit as well, so the later counts are measured against this one.
    const int before = countPixels("", isBolt);

    fireAt(eBulletTypes::TeslaOrb, target, 100);
    ASSERT_TRUE(mGame->waitUntil([&] { return neighbour->getHealth() < TOUGH; }, 1.0f));
    EXPECT_GT(countPixels("lightning", isBolt), before + 50);

    // Lost while the lightning is visible, which therefore has to be drawn again from restored
    // resources.
    mGame->loseGraphicsContext();
    mGame->wait(0.2f);
    EXPECT_GT(countPixels("lightning_after_reset", isBolt), before + 50);

    mGame->wait(2.0f);
    EXPECT_LT(countPixels("", isBolt), before + 20);
}

TEST_F(Combat, SpitHurtsTheCarOrEndsOnTheGroundOrOutOfRange)
{
    startOnRange();
    cActorZombie* spitter = standZombie(0.0f, 20.0f, TOUGH, "zombie_corrosive");
    const int health = car().getHealth();

    // Falls 2 at a speed of 5, so it lands after about 0.4 seconds, 8 to the side of the car.
    lob(eBulletTypes::SlowBall, spitter, {8.0f, 2.0f, 15.0f}, {0.0f, -5.0f, -10.0f});
    EXPECT_TRUE(waitForImpact(0.5f));
    // Goes straight up at 20 with a range of 5 and must vanish after about a quarter of a second
    // without touching anything.
    lob(eBulletTypes::SlowBall, spitter, {8.0f, 2.0f, 15.0f}, {0.0f, 20.0f, 0.0f}, 5.0f);
    EXPECT_TRUE(waitForImpact(0.4f));
    EXPECT_EQ(car().getHealth(), health);

    // 12 units at a speed of 20 take 0.6 seconds, just within the wait.
    lob(eBulletTypes::SlowBall, spitter, car().GetPosition() + vec3{0.0f, 0.5f, 12.0f}, {0.0f, 0.0f, -20.0f});
    EXPECT_TRUE(waitForImpact(0.7f));
    EXPECT_EQ(car().getHealth(), health - 20);
}

TEST_F(Combat, OnlyABossSpitBreeds)
{
    startOnRange();
    const auto countBred = [&](const char* kind) {
        cActorZombie* spitter = standZombie(60.0f, 60.0f, TOUGH, kind);
        // Counted after the spitter has been placed, so it does not pass for one of the bred.
        const size_t before = all<cActorZombie>().size();
        for (int i = 0; i < 100; i++)
            lob(eBulletTypes::SlowBall, spitter, {i % 10 * 4.0f - 90.0f, 1.0f, i / 10 * 4.0f}, Y_AXIS * -20.0f);
        EXPECT_TRUE(waitForImpact(0.5f));
        return int(all<cActorZombie>().size() - before);
    };
    EXPECT_EQ(countBred("zombie_corrosive"), 0);
    const int bred = countBred("zombie_boss_corrosive"); // one in ten, by chance
    EXPECT_GT(bred, 0);
    EXPECT_LT(bred, 30);
}

TEST_F(Combat, ABombExplodesOnTheGroundButOnlyBruisesWhatItHits)
{
    startOnRange();
    cActorZombie *thrower = standZombie(0.0f, 25.0f, TOUGH), *bystander = standZombie(4.0f, 0.0f, TOUGH);
    const int health = car().getHealth();
    const long shadows = countShadows();

    // Straight down onto the car: 20 damage, but no blast reaches the bystander 4 units away and
    // no scorch is left.
    lob(eBulletTypes::Bomb, thrower, car().GetPosition() + Y_AXIS * 5.0f, Y_AXIS * -10.0f);
    ASSERT_TRUE(waitForImpact(1.0f));
    EXPECT_EQ(car().getHealth(), health - 20);
    EXPECT_EQ(bystander->getHealth(), TOUGH);
    EXPECT_EQ(countShadows(), shadows);

    // Lands 3 units from the bystander, on open ground.
    lob(eBulletTypes::Bomb, thrower, {7.0f, 5.0f, 0.0f}, Y_AXIS * -10.0f);
    ASSERT_TRUE(waitForImpact(1.0f));
    EXPECT_LT(bystander->getHealth(), TOUGH);
    EXPECT_EQ(countShadows(), shadows + 1); // the scorch
    EXPECT_EQ(countExplosions(), 2u);
}

TEST_F(Combat, AnExceptionCountsForOneExplosion)
{
    startOnRange();
    const int health = car().getHealth();
    // The exemption belongs to this blast alone; the same one without it must hurt the car again.
    blast({0.0f, 0.0f, 3.0f}, 8.0f, 40, eSpared::OwnCar);
    EXPECT_EQ(car().getHealth(), health);
    blast({0.0f, 0.0f, 3.0f}, 8.0f, 40);
    EXPECT_LT(car().getHealth(), health);
}

TEST_F(Combat, ABlastThrowsTheDeadOutwardsEvenFromItsVeryCentre)
{
    startOnRange();
    // The first zombie stands exactly at the centre, where there is no outward direction. It has
    // to be thrown upwards, its neighbours to their sides.
    const vec3 center = flat(standZombie(0.0f, 20.0f, 1)->getPosition());
    standZombie(-3.0f, 20.0f, 1);
    standZombie(3.0f, 20.0f, 1);
    mGame->frame();
    blast(center, 8.0f, 100);
    mGame->wait(0.5f);

    const std::vector<cActorRagdoll*> dead = all<cActorRagdoll>();
    ASSERT_EQ(dead.size(), 3u);
    EXPECT_GT(dead[0]->getPosition().y, 2.5f);
    EXPECT_LT(dead[1]->getPosition().x, -5.0f);
    EXPECT_GT(dead[2]->getPosition().x, 5.0f);
}

TEST_F(Combat, NothingIsFiredOutsideARun)
{
    enterRange();
    // The run has not started, so even a valid shot creates nothing.
    fireAt(eBulletTypes::Rocket, standZombie(0.0f, 20.0f, TOUGH), 100);
    start();
    // Now the run is on, but a type given as a bare number must not create a projectile either.
    fireAt(eBulletTypes::Enum(5), standZombie(5.0f, 20.0f, TOUGH), 100);
    EXPECT_TRUE(all<cActorProjectile>().empty());
}

TEST_F(Combat, BulletTimeLastsItsSecondsOnThePlayersClock)
{
    startOnRange();
    world().bulletTimeStart(1.0f);
    // Time runs at a tenth meanwhile. If the second were measured on that slowed clock, it would
    // take ten.
    mGame->wait(0.95f);
    EXPECT_EQ(world().mTimeScale, 0.1f);
    mGame->wait(0.1f);
    EXPECT_EQ(world().mTimeScale, 1.0f);
}

TEST_F(Combat, ARestartInMidFightLeavesNothingBehind)
{
    startOnRange();
    const int nodes = h3dGetNodeCount();
    const long shadows = countShadows();

    cActorZombie *killed = standZombie(0.0f, 15.0f, 1), *target = standZombie(0.0f, 40.0f, TOUGH);
    mGame->frame();
    blast(killed->getPosition(), 3.0f, 100);
    mGame->wait(0.1f);
    blast({20.0f, 0.0f, 0.0f}, 3.0f, 100);
    fireAt(eBulletTypes::Rocket, target, 100);
    world().mEffects.addBulletTrail(MUZZLE, target->getPosition(), {});
    world().bulletTimeStart(10.0f);

    // At this moment a corpse, scorch marks, a flying rocket, a bullet trail and slowed time all
    // exist at once.
    world().restart();
    // One frame passes before counting, so that removals can take effect.
    mGame->frame();
    EXPECT_EQ(h3dGetNodeCount(), nodes);
    EXPECT_EQ(countShadows(), shadows);
    EXPECT_EQ(world().mTimeScale, 1.0f);
}

} // namespace
