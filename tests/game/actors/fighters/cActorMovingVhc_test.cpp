/*
 * Checks movement on the flat, from bare geometry up to actors in a world. The first tests feed
 * plain numbers to the collision functions. The others bring up a world with begin() or enter()
 * before they place anything, then compare positions and speeds after set times. buildHouse()
 * supplies the obstacle both for the box test and for the walker who has to get past it.
 */
#include "game/actors/fighters/flatCollision.h"
#include "game/actors/zombies/cSpawnRecipe.h"
#include "game/level/nodes/cNodeTemplate.h"
#include "tests/game/actors/zombies/ZombieFixture.h"

namespace
{

struct Movers : ZombieFixture
{
    /// At its template's scale, as a level would place it.
    cActorDestroyable* buildHouse(const vec3& position)
    {
        // The local shared_ptr ends with this function, so the pointer handed back relies on the
        // world holding the actor.
        const cSpawnRecipe houses("house");
        const shared_ptr<cActor> house = houses.make(position);
        house->setScale(houses.getTemplate()->mScale);
        world().addActor(house.get());
        return static_cast<cActorDestroyable*>(house.get());
    }
};

/// One whose pedals a test can reach.
struct sDriven : cActorMovingVhc
{
    using cActorMovingVhc::mAccelerate, cActorMovingVhc::mBrake, cActorMovingVhc::mSpeed;
};

TEST(FlatCollision, ACircleLeavesARectangleByTheShortestWay)
{
    // In the dead centre the four ways out tie and -X wins: 2 for the side and 1 for the radius
    // give -3. Near the corner (2, 2) the offset (0.3, 0.4) is 0.5 long and is stretched to the
    // radius, (0.6, 0.8), hence (2.6, 2.8). A circle that just reaches the side, at 3, does not
    // touch.
    const struct
    {
        vec2 from, to;
        bool touches;
    } CASES[] = {{{0, 0}, {-3, 0}, true},
                 {{0.5f, 1.5f}, {0.5f, 3}, true},
                 {{2.5f, 0}, {3, 0}, true},
                 {{2.3f, 2.4f}, {2.6f, 2.8f}, true},
                 {{3, 0}, {3, 0}, false}};
    for (auto [point, to, touches] : CASES)
    {
        EXPECT_EQ(resolveCollision(point, 1.0f, sRect{-2, 2, -2, 2}), touches);
        EXPECT_LT(length(point - to), 1e-5f) << to.x << ", " << to.y;
    }

    vec3 middle;
    // In the middle of a box a touch is reported but the point stays put, unlike in the
    // rectangle's first case.
    EXPECT_TRUE(resolveCollision(middle, 1.0f, sBox{{-1, -1, -1}, {1, 1, 1}}));
    EXPECT_EQ(middle, vec3());
}

TEST(FlatCollision, ATriangleHoldsItsInsideButNotItsEdges)
{
    // Height plays no part, so a point at y = 9 is inside, while (2, 0, 2) lies on the slanted
    // edge and is out. Swapping b and c turns the winding round and must change nothing.
    const vec3 a = {0, 0, 0}, b = {4, 0, 0}, c = {0, 0, 4};
    for (const auto& [point, inside] :
         {std::pair{vec3{1, 9, 1}, true}, {{2, 0, 2}, false}, {a, false}, {{-1, 0, 1}, false}})
    {
        EXPECT_EQ(pointInTriangle(point, a, b, c), inside);
        EXPECT_EQ(pointInTriangle(point, a, c, b), inside);
    }
}

TEST_F(Movers, ACircleTouchesABoxAsThatIsTurnedAndScaled)
{
    begin();
    cActorDestroyable* house = buildHouse({40.0f, 0.0f, 30.0f});
    const quat turn(Y_AXIS, 0.6f);
    house->setOrientation(turn);
    // The scale is left at 1 because the box's size is taken as already scaled.
    const matrix4 place(turn, house->getPosition(), {1.0f, 1.0f, 1.0f});
    const vec3 corner = house->getBoxCenter() + house->getBoxSize() * 0.5f;

    // Offsets from the corner along the house's own axes, for a radius of 1. Past one face 0.9
    // touches and 1.1 does not; past the corner (0.6, 0.6) is 0.85 away and touches, (0.8, 0.8) is
    // 1.13 away and does not. The 50 shows that height is ignored.
    for (const auto& [beyondCorner, touches] : {std::pair{vec3{-1.0f, 50.0f, -1.0f}, true},
                                                {{0.9f, 0.0f, -1.0f}, true},
                                                {{1.1f, 0.0f, -1.0f}, false},
                                                {{0.6f, 0.0f, 0.6f}, true},
                                                {{0.8f, 0.0f, 0.8f}, false}})
        EXPECT_EQ(circleObbTest(place * (corner + beyondCorner), 1.0f, house), touches) << beyondCorner.x;
}

TEST_F(Movers, ItSpeedsUpCoastsReversesAndFalls)
{
    enter();
    auto* mover = new sDriven;
    mover->setRenderModelFilename("models/Npc/doctor.h3d");
    mover->setPosition({0.0f, 9.0f, 40.0f});
    mover->setOrientation({});
    mover->snapToGroundAtCreate();
    world().addActor(mover);
    const float standing = mover->getPosition().y;
    EXPECT_NEAR(standing, 0.5f * mover->getBoxSize().y - mover->getBoxCenter().y, 0.01f);

    mover->mAccelerate = true;
    mGame->wait(1.0f);
    EXPECT_EQ(mover->mSpeed, 7.0f);
    // It heads along -Z and covers 4.6 and not 7 in this second, as the speed has to build up
    // first.
    EXPECT_NEAR(mover->getPosition().z, 35.4f, 0.1f);
    mover->mAccelerate = false;
    mGame->wait(0.3f);
    EXPECT_EQ(mover->mSpeed, 0.0f);
    mover->mBrake = true;
    mGame->wait(1.0f);
    EXPECT_NEAR(mover->mSpeed, -4.0f, 0.01f);

    mover->setPosition(mover->getPosition() + Y_AXIS * 2.0f);
    mGame->wait(0.4f);
    // Of the 2.0 it was lifted, 1.25 are gone after 0.4 s; 0.2 s later it must rest at its
    // standing height and not below.
    EXPECT_NEAR(mover->getPosition().y, standing + 0.75f, 0.05f);
    mGame->wait(0.2f);
    EXPECT_NEAR(mover->getPosition().y, standing, 0.001f);
}

TEST_F(Movers, AWalkerShovesLooseThingsAndKeepsOutOfHouses)
{
    begin();
    const cActorDestroyable* crate = spawn("crate", {40.3f, 1.0f, 52.0f});
    const cActorDestroyable* house = buildHouse({40.0f, 0.0f, 30.0f});
    cActorZombie* zombie = add("basic", 40.0f, 55.0f);
    zombie->startHiking({42.0f, 0.0f, 10.0f});

    const vec3 size = house->getWorldBoundingBoxSize();
    const auto isInside = [&] {
        const vec3 off = zombie->getPosition() - house->getWorldBoundingBoxCenter();
        return std::abs(off.x) < 0.5f * size.x && std::abs(off.z) < 0.5f * size.z;
    };
    // The wait is meant to run out: the condition is tested for the full 18 s, so a brief step
    // into the house would fail too.
    EXPECT_FALSE(mGame->waitUntil(isInside, 18.0f));
    // He must also have come up to the house, or staying outside would prove nothing.
    EXPECT_LT(zombie->getPosition().z, 32.0f + 0.5f * size.z);
    EXPECT_GT(length(flat(crate->getPosition()) - vec3{40.3f, 0.0f, 52.0f}), 1.0f);
}

} // namespace
