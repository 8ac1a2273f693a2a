/*
 * Sets zombies at measured spots around the car, lets its turret weapons work on them, and reads
 * back ammunition, health and turret model as game time passes. The fixture gives zombies so much
 * health that a hit shows as a loss and not as a death, and loads a known number of volleys. The
 * gun aims and fires by itself once the run is on, so a test loads it and places its targets
 * first, then waits.
 */
#include "game/actors/player/vehicleModels.h"
#include "game/actors/zombies/cActorZombie.h"
#include "tests/game/actors/player/ProvingGround.h"

class Weapon : public ProvingGround
{
protected:
    static constexpr int TOUGH = 100000;

    /// So far to the car's left and ahead of it.
    cActorZombie& zombie(float left, float ahead) const
    {
        cActorZombie& placed = *spawn<cActorZombie>("zombie_basic", PLAIN + vec3{left, 0.0f, ahead});
        placed.setHealth(TOUGH);
        return placed;
    }
    void leaveVolleys(int count)
    {
        // Emptying first makes count the whole load. An int adds that many volleys, while a float,
        // as in addAmmo(0.25f) below, adds a share of the full load.
        car().dropAmmo();
        car().addAmmo(count);
    }
    static bool hurt(const cActorZombie& zombie) { return zombie.getHealth() < TOUGH; }
    float aim() const
    {
        const matrix4 gun = getWorldMatrix(car().getTurretModel()->getHandle());
        // Taking away the transformed origin leaves a pure direction, so the gun's position does
        // not bend the heading.
        return headingOf(gun * Z_AXIS - gun * vec3());
    }
};

TEST_F(Weapon, EachAimsFiresHitsRunsEmptyAndIsBackWithNewAmmunition)
{
    for (const int weapon : {eWeaponID::MachineGun, eWeaponID::Shotgun, eWeaponID::RocketLauncher, eWeaponID::Electric,
                             eWeaponID::TankTurret})
    {
        SCOPED_TRACE(weapon);
        arm(weapon);
        leaveVolleys(2);
        // Read before this round's shots, so that the later check counts just this weapon's two
        // volleys.
        const int fired = userData().getStatistic(eStatistic::BulletsFired, true);
        const cActorZombie& target = zombie(4.0f, 15.0f);

        // One of the two volleys goes off within this time, and the turret must have swung to
        // atan2(4, 15), about 0.26 rad.
        mGame->wait(0.08f);
        mGame->snapshot("weapon" + std::to_string(weapon));
        EXPECT_EQ(car().getAmmo(), 1);
        EXPECT_NEAR(aim(), std::atan2(4.0f, 15.0f), 0.05f);
        EXPECT_TRUE(mGame->waitUntil([&] { return hurt(target); }, 1.5f));
        mGame->snapshot("hit" + std::to_string(weapon));

        zombie(0.0f, 16.0f);
        EXPECT_TRUE(mGame->waitUntil([&] { return car().getAmmo() == 0; }, 2.5f));
        mGame->wait(0.4f);
        mGame->snapshot("empty" + std::to_string(weapon));
        EXPECT_EQ(car().getTurretModel() != nullptr, weapon == eWeaponID::TankTurret);
        EXPECT_EQ(car().getAmmo(), 0);
        EXPECT_GE(userData().getStatistic(eStatistic::BulletsFired, true), fired + 2);

        car().addAmmo(1.0f);
        mGame->frame();
        EXPECT_NE(car().getTurretModel(), nullptr);
    }
}

TEST_F(Weapon, TakesTheNearestInItsSightThatNothingCovers)
{
    arm(eWeaponID::MachineGun);
    leaveVolleys(1);
    cActorDestroyable* cover = dynamic_cast<cActorDestroyable*>(
        world().spawnActorByTemplate("container_large", PLAIN + vec3{-2.0f, 1.0f, 7.0f}));
    cover->setBulletStopper(true);
    cover->setCollisionFiltering();
    // Three of those spared are closer than the one hit at 13.3: one is behind, one about 41
    // degrees aside, and the line to the third passes x -2.1 at z 7, where the container stands.
    const cActorZombie &behind = zombie(0.0f, -6.0f), &aside = zombie(7.0f, 8.0f), &covered = zombie(-3.0f, 10.0f),
                       &nearest = zombie(3.0f, 13.0f), &further = zombie(0.0f, 16.0f);

    mGame->wait(0.1f);
    EXPECT_FALSE(hurt(nearest)); // the bullet is on its way
    mGame->wait(0.2f);
    EXPECT_EQ(nearest.getHealth(), TOUGH - 10);
    for (const cActorZombie* spared : {&behind, &aside, &covered, &further})
        EXPECT_FALSE(hurt(*spared));
}

TEST_F(Weapon, AShotgunTakesThreeWithOneVolleyAndNobodyShootsBeforeTheStart)
{
    arm(eWeaponID::Shotgun);
    // The restart puts the world back before its start, so the load of 40 must stay whole until
    // start().
    world().restart();
    park(PLAIN);
    const cActorZombie* pack[] = {&zombie(-3.0f, 10.0f), &zombie(0.0f, 11.0f), &zombie(3.0f, 12.0f),
                                  &zombie(0.0f, 16.5f)};
    mGame->wait(0.2f);
    EXPECT_EQ(car().getAmmo(), 40);

    start();
    mGame->wait(0.4f);
    EXPECT_EQ(car().getAmmo(), 39);
    for (size_t i = 0; i < std::size(pack); i++)
        EXPECT_EQ(hurt(*pack[i]), i < 3) << i;
}

TEST_F(Weapon, OneThatAModeLendsComesBackThoughThePlayerHasNotGotIt)
{
    takeOut(eVehicleID::Buggy);
    EXPECT_EQ(car().getTurretModel(), nullptr);
    EXPECT_EQ(car().getAmmoNormalized(), 0.0f);

    car().createTurretById(eWeaponID::RocketLauncher);
    EXPECT_EQ(car().getAmmo(), 20);
    car().createTurretById(eWeaponID::MachineGun);
    EXPECT_EQ(car().getAmmo(), 300);
    EXPECT_EQ(h3dGetNodeFlags(car().getTurretModel()->findMesh("bulletpos")), cRenderNode::HIDDEN);

    car().dropAmmo();
    mGame->frame();
    // A quarter of the machine gun's 300 is 75.
    car().addAmmo(0.25f);
    mGame->frame();
    EXPECT_EQ(car().getAmmo(), 75);
    ASSERT_NE(car().getTurretModel(), nullptr);
    EXPECT_NE(car().getTurretModel()->getHandle(), 0);

    // Unlike a turret that ran empty, one that was removed does not return with new ammunition.
    car().removeTurret();
    car().addAmmo(100);
    mGame->frame();
    EXPECT_EQ(car().getTurretModel(), nullptr);
}
