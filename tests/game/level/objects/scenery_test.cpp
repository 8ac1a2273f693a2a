/*
 * Puts actors into the yard, lets time pass through mGame and checks what shows from outside: the
 * matrix of a bone or a render node, a ray through the physics, the log. Small lambdas read the
 * matrices afresh, since the nodes move between one look and the next.
 */
#include "tests/game/level/objects/scenery.h"

#include "engine/core/cClassInfo.h"
#include "game/level/objects/cActorAnimatedMesh.h"
#include "game/level/objects/cActorBaseGate.h"
#include "game/level/objects/cActorCarCollider.h"
#include "game/level/objects/cActorCollider.h"
#include "game/level/objects/cActorDecalProjector.h"
#include "game/level/objects/cActorTree.h"

using Scenery = YardFixture;

// The path runs from x = 1 to 9 at 8 m/s. Half a second leads to 5, and turning back there for a
// quarter leads to 3. The last 2 m take another quarter, so a wait of 1 s also shows that the door
// stops at its start. The tolerance of 0.2 is 0.025 s of travel.
TEST_F(Scenery, ADoorSlidesThereAndTurnsBackWhereItIs)
{
    auto* door = add<cActorMovingMesh>({1.0f, 0.0f, 0.0f}, GATE + tProperties{{"MoveBy", "8 0 0"}, {"MoveTime", "1"}});
    const auto xAfter = [&](float seconds) {
        mGame->wait(seconds);
        return door->getBone()->getMatrix().getOrigin().x();
    };
    door->startMoving();
    EXPECT_NEAR(xAfter(0.5f), 5.0f, 0.2f);
    door->startMoving();
    EXPECT_NEAR(xAfter(0.25f), 3.0f, 0.2f);
    recreate(door); // its path stays
    EXPECT_NEAR(xAfter(1.0f), 1.0f, 0.2f);
    door->startMoving();
    EXPECT_NEAR(xAfter(1.5f), 9.0f, 0.2f);
}

// Only the render node is shifted, by 0.25 from the origin; its scale of 0.5 and the actor's own
// position stay. After 0.1 s the shift has to be exactly zero again.
TEST_F(Scenery, ABlowRattlesTheGatesModelForAMoment)
{
    auto* gate = add<cActorBaseGate>({}, GATE + tProperties{{"VoxelScale", "0.5"}});
    gate->addDamage(1, {}, nullptr, 0);
    mGame->frame();
    const matrix4 shaken = matrixOf(gate->getRenderNode());
    EXPECT_NEAR(length(shaken * vec3()), 0.25f, 0.001f);
    EXPECT_FLOAT_EQ(shaken.m[0], 0.5f);
    EXPECT_EQ(gate->getPosition(), vec3());
    mGame->wait(0.1f);
    EXPECT_EQ(matrixOf(gate->getRenderNode()) * vec3(), vec3());
}

TEST_F(Scenery, ATreeSwaysAwayFromABlastAndStandsUpAgain)
{
    auto* tree = add<cActorTree>({}, PINE + tProperties{{"Health", "10"}});
    const auto crown = [&] { return matrixOf(tree->getRenderNode()) * Y_AXIS; };
    // With the blast in the tree's own place there is no direction to normalise. A NaN from it
    // would stay in the sway and fail the comparisons below.
    tree->inExplosionArea({}, 5.0f, 0.0f, 300.0f, 300, false); // from no side at all
    tree->inExplosionArea({3.0f, 0.0f, -3.0f}, 5.0f, 4.0f, 300.0f, 300, false);
    mGame->wait(0.3f);
    // The blast came from +x and -z, so the tip of the trunk has to lean to -x and +z.
    EXPECT_LT(crown().x, -0.1f);
    EXPECT_GT(crown().z, 0.1f);

    // Rebuilt in the middle of its sway, the tree must still come to rest, and neither blast may
    // have cost it health.
    recreate(tree);
    mGame->wait(6.0f);
    EXPECT_LT(length(flat(crown())), 0.01f);
    EXPECT_EQ(tree->getHealth(), 10);
}

TEST_F(Scenery, AMeshTurnsAboutItsAxisAndNoOther)
{
    for (const auto& [axis, turns] : {std::pair{"1", true}, {"3", false}})
    {
        auto* mill = add<cActorAnimatedMesh>({}, PINE + tProperties{{"SubMesh", ""}, {"AxisId", axis}});
        const auto arm = [&] { return matrixOf(mill->getRenderNode()->getChild(0)) * X_AXIS; };
        mGame->frame();
        const float before = headingOf(arm());
        mGame->wait(0.5f);
        // The difference is wrapped because a heading jumps by a full turn at its limit. Half a
        // second turns the arm by -0.5, so by one radian a second.
        EXPECT_NEAR(wrapAngle(headingOf(arm()) - before), turns ? -0.5f : 0.0f, 0.02f);
    }
}

TEST_F(Scenery, WhatTurnsKeepsItsSizeOverADent)
{
    auto* mill = add<cActorAnimatedMesh>({}, VOXEL_HOUSE + tProperties{{"SubMesh", ""}});
    mGame->frame();
    ASSERT_TRUE(mill->handleDeform({0.0f, 2.0f, 3.0f}, {}, 4.0f, 2.0f, 3.0f, true));
    mGame->wait(0.1f);
    const matrix4 place = matrixOf(mill->getRenderNode());
    // Taking off the image of the origin leaves the turned axis alone, whose length is the house's
    // scale of 0.25. A rotation written without the scale would give 1.
    EXPECT_NEAR(length(place * X_AXIS - place * vec3()), 0.25f, 0.001f);
}

TEST_F(Scenery, AClipLoopsAndAnEmptyRangeHoldsStill)
{
    for (const auto& [end, moves] : {std::pair{"12", true}, {"0", false}})
    {
        auto* figure = add<cActorAnimatedMesh>({}, {{"RenderModelFilename", "models/Npc/survivor.h3d"},
                                                    {"AnimationFilename", "models/Npc/survivor.anim"},
                                                    {"AnimationEnd", end}});
        // Calls update() directly, so that the steps are exactly these. They are sums of powers of
        // two and add up without rounding, which lets whole poses be compared for equality.
        const auto poseAfter = [&](float seconds) {
            figure->update(seconds);
            std::vector<float> pose;
            for (int i = 0; const cRenderNode* child = figure->getRenderNode()->getChild(i); i++)
                std::ranges::copy(matrixOf(child).m, std::back_inserter(pose));
            return pose;
        };
        const auto first = poseAfter(0.125f);
        EXPECT_EQ(poseAfter(0.25f) != first, moves);
        // This is 0.25 + 1.25 = 1.5 s after the first pose, which has to be a whole number of
        // loops.
        EXPECT_EQ(poseAfter(1.25f), first);
    }
}

TEST_F(Scenery, ACarColliderStopsVehiclesOnly)
{
    auto* box = add<cActorCarCollider>({0.0f, 5.0f, 0.0f}, {{"Scale", "3"}});
    // The ray accepts everything, so it is the filter of the box that decides which group hits it.
    const auto cast = [&](uint16_t group) {
        return yard().mPhysicsWorld->castRay({20.0f, 5.0f, 0.0f}, {0.0f, 5.0f, 0.0f}, group,
                                             eCollisionGroup::Everything);
    };
    EXPECT_NEAR(cast(eCollisionGroup::Vehicle).point.x, 1.5f, 0.05f);
    EXPECT_FALSE(cast(eCollisionGroup::Default).hit);
    box->setScaleMod({4.0f, 2.0f, 2.0f});
    box->setPosition({1.0f, 5.0f, 0.0f});
    // The near face is at 1 + 3, the position plus half the new width; at first it was 0 + 1.5. No
    // frame runs in between, so both setters must reach the physics at once.
    EXPECT_NEAR(cast(eCollisionGroup::Vehicle).point.x, 4.0f, 0.05f);
}

TEST_F(Scenery, AnInvisibleWallIsAsLongAsItIsStretchedAndPushesNothing)
{
    const auto *plain = add<cActorCollider>({}), *stretched = add<cActorCollider>({}, {{"ScaleMod", "4 1 1"}});
    mGame->frame();
    EXPECT_FLOAT_EQ(stretched->getBoxSize().x, 4.0f * plain->getBoxSize().x);
    EXPECT_NEAR(stretched->getWorldBoundingBoxSize().x, stretched->getBoxSize().x, 0.01f);
    // Without contact response Bullet still reports contacts, but pushes nothing apart.
    EXPECT_FALSE(stretched->getBone()->getBody()->hasContactResponse());
    EXPECT_EQ(h3dGetNodeFlags(stretched->getRenderNode()->getHandle()), cRenderNode::HIDDEN);
}

TEST_F(Scenery, TheEditorFindsAModelForEveryIcon)
{
    // Both are set before the first actor is added, so each of them is created for the editor.
    yard().mEditMode = yard().mShowLogic = true;
    add<cActorMovingMesh>({0.0f, 0.0f, -6.0f}, GATE + tProperties{{"MoveBy", "0 6 0"}});

    float x = -9.0f;
    for (const char* name : {"cActorTrigger", "cActorArea", "cActorTimer", "cActorMission", "cActorMissionDependency",
                             "cActorNpcMessage", "cActorWaypoint", "cActorPlayerStart", "cActorCarCollider"})
    {
        auto* actor = static_cast<cActor*>(cClassManager::getClassInfo(name)->create());
        // x is raised before it is used: the nine icons stand from -7 to 9, two metres apart.
        actor->setPosition({x += 2.0f, 1.0f, 3.0f});
        yard().addActor(actor);
        mGame->frame();
        // Taking the log after each actor empties it, so a complaint is pinned to the class that
        // caused it.
        EXPECT_EQ(mLog.take(), "") << name;
    }
    mGame->snapshot("editor_icons");
}

TEST_F(Scenery, ADecalLiesOnTheGroundBelowItsProjector)
{
    const auto& decals = cSingleton<cLightmapper>::mSingleton->mDecals;
    add<cActorDecalProjector>({}, {{"DecalTemplate", "no such"}});
    auto* projector = add<cActorDecalProjector>({}, {{"DecalTemplate", "house"}});
    projector->setPosition({3.0f, 7.0f, 4.0f});
    mGame->frame();
    // The projector with the unknown template must not have left a decal, so the one here belongs
    // to the second.
    ASSERT_EQ(decals.size(), 1u);
    // The position is flat: its y is the z of the world. The height is that of the ground, not the
    // 7 m of the projector.
    EXPECT_FLOAT_EQ(decals[0].position.y, 4.0f);
    EXPECT_NEAR(decals[0].height, 0.0f, 0.5f);

    projector->removeFromWorld();
    mGame->frame();
    // A freed decal may keep its place in the list, so either outcome will do.
    EXPECT_TRUE(decals.empty() || decals[0].isFree());
}
