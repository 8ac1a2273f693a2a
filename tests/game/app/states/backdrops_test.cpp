/*
 * Exercises the two animated backdrops, the camp and the menu, by building each world directly and
 * stepping it beside a running game. The shared fixture owns the world and advances it and the
 * game by the same step, so camera and actors move in known time. The camp tests feed touches in
 * and read the view back from the camera as heading, pitch and distance to the car. The menu test
 * watches three files of walkers cross, one after the other.
 */
#include "engine/core/scalar.h"
#include "engine/render/cRenderNodeCamera.h"
#include "game/actors/people/cActorMenuNpc.h"
#include "game/actors/player/cActorGarageVehicle.h"
#include "game/worlds/cGameWorldBase.h"
#include "game/worlds/cGameWorldMenu.h"
#include "tests/support/GameFixture.h"

namespace
{

template <class World>
class BackdropTest : public GameFixture
{
protected:
    // The world is a member and would outlive this call, so it is released by hand before the base
    // tears down what it stands on.
    void TearDown() override
    {
        mWorld.reset();
        GameFixture::TearDown();
    }

    // Rounds to whole frames: 0.01 s at the default step is one frame, 1 s at step 0.1 is ten. The
    // world is updated before the game's frame.
    void wait(float seconds, float step = 0.01f)
    {
        mGame->setFrameTime(step);
        for (int frame = 0; frame < std::lround(seconds / step); frame++)
        {
            mWorld->update(step);
            mGame->frame();
        }
    }
    template <class Actor>
    std::vector<Actor*> all() const
    {
        std::vector<Actor*> found;
        for (const shared_ptr<cActor>& each : mWorld->mActors)
            if (auto* fitting = dynamic_cast<Actor*>(each.get()))
                found.push_back(fitting);
        return found;
    }

    shared_ptr<World> mWorld;
};

class CampWorldTest : public BackdropTest<cGameWorldBase>
{
protected:
    static constexpr float SWAY = 2.1f; // degrees from end to end

    void SetUp() override
    {
        boot();
        mWorld = new cGameWorldBase("levels/Killemall/base.lvl", 70.0f, 45.0f);
        mWorld->changeCar(eVehicleID::Buggy, false);
        wait(0.01f);
    }

    vec3 backwards() const { return normalized(mWorld->getCamera().getEyeDir()); }
    float pitch() const { return std::asin(backwards().y) * 180.0f / PI; }
    float turnSince(const vec3& before) const
    {
        return wrapAngle(headingOf(before) - headingOf(backwards())) * 180.0f / PI;
    }
    // Length along the line of sight. The level gap is divided by the level share of the view
    // direction: at 35 degrees of pitch, 10.65 / 0.819 gives 13.
    float distance() const
    {
        const vec3 car = all<cActorGarageVehicle>()[0]->getPosition();
        return length(flat(mWorld->getCamera().getEyePos() - car)) / length(flat(backwards()));
    }

    /// The finger stays down.
    sGuiVec2 drag(sGuiVec2 way, float seconds)
    {
        const sGuiVec2 from = {300, 200};
        mGame->touch(0, from);
        const int steps = int(std::lround(seconds / 0.01f));
        for (int step = 1; step <= steps; step++)
        {
            mGame->slide(0, from + way * (float(step) / float(steps)));
            wait(0.01f);
        }
        return from + way;
    }
};

TEST_F(CampWorldTest, AFlickCoastsAndAFingerThatRestsHoldsTheView)
{
    vec3 before = backwards();
    const sGuiVec2 end = drag({250, 0}, 0.5f); // 100 degrees a second
    wait(1.0f);
    mGame->lift(0, end);
    wait(1.0f);
    EXPECT_NEAR(turnSince(before), 50.0f, SWAY);

    // Lifted while still moving, so the view coasts. The heading is taken after the lift: the 100
    // degrees are the coasting alone, without the drag's own 50.
    mGame->lift(0, drag({250, 0}, 0.5f));
    before = backwards();
    wait(3.0f);
    EXPECT_NEAR(turnSince(before), 100.0f, 3.0f * SWAY);
}

TEST_F(CampWorldTest, TheViewStaysAboveTheGround)
{
    mGame->lift(0, drag({0, -100}, 0.1f));
    wait(0.02f);
    EXPECT_NEAR(pitch(), 35.0f, 0.6f);
    mGame->lift(0, drag({0, 300}, 0.1f));
    wait(0.02f);
    EXPECT_NEAR(pitch(), 12.0f, 0.6f);
}

TEST_F(CampWorldTest, TheCameraGlidesAndTurnsBackWithoutAJump)
{
    // The glide starts slowly: after 0.1 of 0.25 s it has covered 0.4² = 0.16 of the 3 units from
    // 16 to 13, hence 15.52.
    mWorld->setCameraParams(cGameWorldBase::CLOSE_UP);
    wait(0.1f);
    EXPECT_NEAR(distance(), 15.52f, 0.02f);
    wait(0.15f);
    EXPECT_NEAR(distance(), 13.0f, 0.02f);

    mWorld->setCameraParams(cGameWorldBase::OVERVIEW);
    wait(0.01f);
    // A jump to the far view would show in this first frame.
    EXPECT_NEAR(distance(), 13.0f, 0.02f);
    wait(0.49f);
    EXPECT_NEAR(distance(), 16.0f, 0.02f);
}

TEST_F(CampWorldTest, OneCarStandsOnTheGroundWhateverIsAskedFor)
{
    // 77 stands for an id without a car of its own: it is still reported back, and one car must
    // stand there. Neither the change nor the reload may leave a second.
    for (const int id : {int(eVehicleID::Tank), 77})
    {
        mWorld->changeCar(id, true);
        mWorld->reloadResource("vehicles/vehicles.json");
        wait(0.01f);
        EXPECT_EQ(mWorld->getCarId(), id);
        ASSERT_EQ(all<cActorGarageVehicle>().size(), 1u);
        const cActorGarageVehicle& car = *all<cActorGarageVehicle>()[0];
        const vec3 at = car.getPosition();
        EXPECT_NEAR(at.y + car.getCarBottom(), mWorld->getGroundHeight(at.x, at.z), 0.05f);
    }
}

using MenuWorldTest = BackdropTest<cGameWorldMenu>;

TEST_F(MenuWorldTest, FilesCrossByTurnsAndEveryThirdHumanWalksBehind)
{
    mWorld = new cGameWorldMenu;
    for (const auto& [direction, humanPlace] : {std::pair{1.0f, 0u}, {-1.0f, 0u}, {1.0f, 7u}})
    {
        wait(1.0f, 0.1f);
        std::vector<cActorMenuNpc*> file = all<cActorMenuNpc>();
        ASSERT_EQ(file.size(), 8u);
        for (size_t i = 0; i < file.size(); i++)
        {
            EXPECT_EQ(file[i]->getRenderModelFilename().starts_with("models/Npc/"), i == humanPlace);
            if (i > 0)
            {
                // Positive when the earlier actor is ahead in walking direction. The wider gap of
                // 7 lies behind a human, so the third file, whose human is last at place 7, has
                // none.
                const float gap = direction * (file[i - 1]->getPosition().x - file[i]->getPosition().x);
                EXPECT_NEAR(gap, i - 1 == humanPlace ? 7.0f : 3.7f, 0.55f);
            }
        }
        wait(8.0f, 0.1f);
        mGame->snapshot("coast");
        wait(16.0f, 0.1f);
        std::ranges::for_each(all<cActorMenuNpc>(), &cActor::removeFromWorld); // stragglers
    }
}

} // namespace
