#include "engine/core/scalar.h"
#include "game/worlds/modes/cGameWorldConvoy.h"
#include "tests/support/GameFixture.h"

namespace
{

/// The physics and its contacts run beside the drawing, which other tests mostly leave out. These draw every frame, for
/// the thread sanitizer to watch.
class Races : public GameFixture
{
protected:
    void SetUp() override
    {
        boot(192, 108);
        mGame->setFrameTime(0.05f);
    }
    void watch(float seconds)
    {
        for (float time = 0.0f; time < seconds; time += 0.05f)
            mGame->frame(true);
    }
};

TEST_F(Races, AFightARammedHouseAndAWreck)
{
    userData().unlockWeapon(0);
    userData().setCurrentWeapon(userData().getCurrentVehicle(), 0);
    play("brawl");
    spawn("nitro", {0.0f, 0.5f, -26.0f});
    drive(Gas);
    watch(3.0f);
    EXPECT_GT(world().getKillCount(), 3);
    EXPECT_GT(car().GetPosition().z, -4.0f) << "in the house";

    car().addDamage(100000, car().getPosition(), nullptr, 0);
    watch(0.5f);
    world().restart();
    watch(0.2f);
}

TEST_F(Races, AConvoy)
{
    userData().forceActiveMission(2, 10);
    play<cGameWorldConvoy>("lane");
    mGame->touch(0, {30.0f, 30.0f}); // on the turret's stick
    mGame->wait(4.0f);

    const vec3 leader = world().getPlayerVehicle(1)->GetPosition();
    for (int i = 0; i < 6; i++)
        spawn("zombie_basic", leader + Z_AXIS * float(4 + i));
    watch(3.0f);
    EXPECT_GT(world().getKillCount(), 0);
}

} // namespace
