/*
 * Checks how destroyable scenery takes damage, blows, projectiles and dents, what it gives back
 * when it ends or is created again, and how it behaves without its files or in water. The second
 * half plays animation clips on a model and compares whole poses. Many tests take a count or a ray
 * hit first and compare it after the change, so the order of these readings matters.
 */
#include "game/actors/explosives/cActorProjectile.h"
#include "game/level/objects/cAnimationHelper.h"
#include "tests/game/level/objects/scenery.h"
#include "tests/support/tempFiles.h"

using Destroyable = YardFixture;

TEST_F(Destroyable, ArmourAndBonusDecideWhatIsDealt)
{
    struct sArmoured : cActorDestroyable
    {
        // The armour is set from within a subclass, not through a property.
        sArmoured() { mArmour = 5; }
    };
    auto* thing = add<sArmoured>({}, {{"Health", "20"}});
    // Damage below the armour still deals 1: 3 against 5. Then 10 - 5 = 5 with a last argument of
    // -1, and 7 with 1. This leaves 20 - 1 - 5 - 7 = 7.
    EXPECT_EQ(thing->addDamage(3, {}, nullptr, 0), 1);
    EXPECT_EQ(thing->addDamage(10, {}, nullptr, -1), 5);
    EXPECT_EQ(thing->addDamage(10, {}, nullptr, 1), 7);
    EXPECT_EQ(thing->getHealth(), 7);
}

TEST_F(Destroyable, EndsOnceInTheNextUpdate)
{
    // Held by a shared_ptr, because it is still read after it has left the world.
    const shared_ptr<cActorDestroyable> barrel = add<cActorDestroyable>({}, BARREL + tProperties{{"Health", "20"}});
    const int& ends = cEventCounter::on(barrel->mDestroyedEvent, yard());
    barrel->addDamage(500, {}, nullptr, 0);
    // Health stops at 0 instead of going to -480. It stays 0 until the update ends the barrel, and
    // reads DESTROYED from then on.
    EXPECT_EQ(barrel->getHealth(), 0);
    EXPECT_EQ(ends, 0);

    mGame->wait(0.1f);
    EXPECT_EQ(ends, 1);
    EXPECT_EQ(barrel->getState(), eActorState::Removed);
    EXPECT_EQ(barrel->addDamage(500, {}, nullptr, 0), 0);
    EXPECT_EQ(barrel->getHealth(), cActorDestroyable::DESTROYED);
}

TEST_F(Destroyable, OnlyAHardBlowOfAnActorIsAHit)
{
    auto *gate = add<cActorDestroyable>({}, GATE), *other = add<cActorDestroyable>({});
    const int& hits = cEventCounter::on(gate->mHitEvent, yard());
    // Neither blow counts: 85 is just the bound, which has to be exceeded, and 1000 comes from no
    // actor.
    strike(*gate, other, 85.0f);
    strike(*gate, nullptr, 1000.0f);
    mGame->frame();
    EXPECT_EQ(hits, 0);

    // Both blows are hard enough, but they fall into the same frame and make one event.
    strike(*gate, other, 85.1f);
    strike(*gate, other, 1000.0f);
    mGame->wait(0.1f);
    EXPECT_EQ(hits, 1);
}

TEST_F(Destroyable, AProjectileDentsItOnceAndTheDebrisGoesAgain)
{
    auto* house = add<cActorDestroyable>({}, VOXEL_HOUSE);
    vec3 wall, behind;
    // The ray finds the surface of the wall, so that the ball can be put right on it and the other
    // projectile 2.3 in front of it, too far away to hit.
    ASSERT_TRUE(house->voxelRayCast({1.0f, 2.0f, 20.0f}, -Z_AXIS, 1.0f, wall));
    auto *ball = add<cActorProjectile>(wall), *miss = add<cActorProjectile>(wall + Z_AXIS * 2.3f);
    // Counted after both projectiles are added, so the differences below come from the debris
    // alone.
    const int voxels = house->getVoxelCount(), nodes = h3dGetNodeCount(), bodies = countBodies();
    mGame->snapshot("dent_0");

    // The ball strikes twice before the frame. A second dent would double the debris expected
    // below.
    for (cActor* projectile : {miss, ball, ball})
        strike(*house, projectile, 1.0f);
    mGame->frame();
    EXPECT_EQ(ball->getActorHit(), house);
    EXPECT_EQ(miss->getActorHit(), nullptr);
    EXPECT_LT(house->getVoxelCount(), voxels - 100);
    EXPECT_EQ(h3dGetNodeCount(), nodes + 40);
    EXPECT_EQ(countBodies(), bodies + 10);
    ASSERT_TRUE(house->voxelRayCast({1.0f, 2.0f, 20.0f}, -Z_AXIS, 1.0f, behind));
    // The same ray as before now goes through the hole and ends more than 2 deeper.
    EXPECT_LT(behind.z, wall.z - 2.0f);

    for (const char* name : {"dent_1", "dent_2", "dent_3"})
    {
        mGame->snapshot(name);
        mGame->wait(0.3f);
    }
    // With the three waits of 0.3 s this makes 5.1 s since the dent, enough for all debris nodes
    // and bodies to be gone.
    mGame->wait(4.2f);
    EXPECT_EQ(h3dGetNodeCount(), nodes);
    EXPECT_EQ(countBodies(), bodies);
}

TEST_F(Destroyable, DentsLieWhereATurnedHouseIsHitAndHealInItsSleep)
{
    auto* house =
        add<cActorDestroyable>({30.0f, 0.0f, 0.0f}, VOXEL_HOUSE + tProperties{{"Scale", "0.5"}, {"VoxelScale", "0.5"}});
    house->setOrientation(quat(Y_AXIS, 1.0f));
    const vec3 eye = {50.0f, 2.0f, 1.0f};
    vec3 wall, later;
    ASSERT_TRUE(house->voxelRayCast(eye, -X_AXIS, 1.0f, wall));
    // The ray runs along X, so a hit in world space keeps the z of the eye, however the house is
    // turned, moved and scaled. A hit left in the model's own space would fail here.
    EXPECT_NEAR(wall.z, eye.z, 0.4f);
    ASSERT_TRUE(house->handleDeform(wall, {}, 0.5f, 1.0f, 0.0f, true));
    ASSERT_TRUE(house->voxelRayCast(eye, -X_AXIS, 1.0f, later));
    EXPECT_LT(later.x, wall.x - 0.7f);

    // Creating it again restores the voxels: the ray meets the wall where it was before the dent.
    recreate(house);
    ASSERT_TRUE(house->voxelRayCast(eye, -X_AXIS, 1.0f, later));
    EXPECT_NEAR(later.x, wall.x, 0.01f);
}

TEST_F(Destroyable, LeavesNothingBehindHoweverOftenItIsCreated)
{
    auto* house = add<cActorDestroyable>({}, VOXEL_HOUSE + tProperties{{"FadeOutTop", "true"}});
    const auto count = [&] {
        mGame->wait(0.05f);
        int resources = 0;
        // Walks over resources of every type: 0 asks for the first one, and 0 comes back after the
        // last, which ends the loop.
        for (int handle = 0; (handle = h3dGetNextResource(h3dBgfx::ResourceTypes::Undefined, handle));)
            resources++;
        // Entries that are free stay in the list, so they are subtracted to get the casters in
        // use.
        const auto& shadows = cSingleton<cLightmapper>::mSingleton->mShadowCasters;
        return std::tuple(resources, h3dGetNodeCount(), countBodies(),
                          std::ssize(shadows) - std::ranges::count_if(shadows, &cLightmapper::sProjectedRect::isFree));
    };
    // The first count goes through the same wait as the later ones, so that all are taken in a
    // like state.
    const auto atFirst = count();
    for (int round = 0; round < 3; round++)
    {
        ASSERT_TRUE(house->handleDeform({0.0f, 2.0f, 3.0f}, {}, 4.0f, 2.0f, 3.0f, true));
        // The middle round calls create on a house that is still in the world, the others go
        // through recreate. Both ways must replace the old resources, nodes, bodies and shadow
        // casters, not add to them.
        round == 1 ? house->create(&yard()) : recreate(house);
        EXPECT_EQ(count(), atFirst);
    }
}

TEST_F(Destroyable, WithoutItsFilesItHasNeitherModelNorBody)
{
    // One name for each kind of model, voxels and mesh. A missing file must leave null pointers
    // and a refused dent, not a half-built thing.
    for (const char* model : {"nothing.qb", "nothing.h3d"})
    {
        auto* thing = add<cActorDestroyable>(
            {},
            {{"RenderModelFilename", model}, {"PhysicsFilename", "nothing.xml"}, {"ShadowCasterTemplate", "house"}});
        mGame->frame();
        EXPECT_FALSE(thing->getRenderNode() || thing->getBone());
        EXPECT_FALSE(thing->handleDeform({}, {}, 9.0f, 9.0f, 9.0f, false));
        EXPECT_NE(mLog.take().find("File not found: nothing.xml"), std::string::npos);
    }
}

TEST_F(Destroyable, WhatFloatsStaysAtTheSurface)
{
    yard().mWaterLevel = 5.0f;
    // Both barrels start 1 above the water and differ only in Floats, so the property alone
    // decides which one sinks.
    auto* cork = add<cActorDestroyable>({0.0f, 6.0f, 0.0f}, BARREL + tProperties{{"Floats", "true"}});
    auto* stone = add<cActorDestroyable>({4.0f, 6.0f, 0.0f}, BARREL);
    cork->wakeUpBone();
    stone->wakeUpBone();
    mGame->wait(4.0f);
    EXPECT_NEAR(cork->getPosition().y, 5.0f, 0.5f);
    EXPECT_LT(stone->getPosition().y, 1.5f);
}

// --- clips ----------------------------------------------------------------------------------------------------------

using AnimationQueue = YardFixture;

TEST_F(AnimationQueue, ClipsFollowEachOtherAndMoveTheModel)
{
    cRenderNodeModel model(nullptr, "models/Npc/survivor.h3d", 0);
    // Gathers the matrices of all submeshes and children into one list, so that two poses can be
    // compared as a whole.
    const auto pose = [&] {
        std::vector<float> all;
        for (const int mesh : cRenderNodeModel::getSubMeshIDs(model.getHandle(), true))
            std::ranges::copy(matrixOf(cRenderNode::getOrCreate(mesh)).m, std::back_inserter(all));
        for (int i = 0; const cRenderNode* child = model.getChild(i); i++)
            std::ranges::copy(matrixOf(child).m, std::back_inserter(all));
        return all;
    };
    // The clips "step" and "nod" can be played although no commas part the entries and one end is
    // a string. Without any end, "half" isn't a clip.
    const std::string list = writeFile("clips.json", R"({
        "step": { "file": "models/Npc/survivor.anim", "start": 0, "end": 10, "speed": 10 }
        "nod":  { "file": "models/Npc/survivor.anim", "start": 10, "end": "20", "speed": 20 }
        "half": { "file": "models/Npc/survivor.anim", "start": 10 } })");
    cAnimationQueue queue;
    queue.setAnimationFile(list.c_str());
    queue.setRenderNode(&model);

    // A step lasts 10 / 10 = 1 s and a nod 10 / 20 = 0.5 s. After 0.5 s the first step is half
    // done; 0.75 s more ends it and leaves 0.25 s for the nod. The unknown clip is logged and
    // leaves the queue as it was.
    queue.play("step", 1).play("nod", 1).play("step", 2).play("half", 1);
    EXPECT_NE(mLog.take().find("Cannot find animation clip:half"), std::string::npos);
    queue.update(0.5f);
    const auto midStep = pose();
    queue.update(0.75f);
    EXPECT_EQ(queue.getCurrentClipName(), "nod");
    EXPECT_NE(pose(), midStep);

    // Time left over passes on to the next clip: 0.25 s ends the nod, 0.5 s goes into the step.
    queue.update(0.75f); // the rest of the nod, and half a step
    EXPECT_EQ(pose(), midStep);
    // At 0.5 + 0.9 = 1.4 s the step has run out and is repeated from its start; the 0.4 s are
    // dropped, or the next 0.5 s wouldn't reach the middle.
    queue.update(0.9f); // begins anew, without what was left over
    queue.update(0.5f);
    EXPECT_EQ(pose(), midStep);
    // 0.5 + 0.6 s passes the end of the last repeat. The queue is empty then, and the model keeps
    // the pose it had before this update.
    queue.update(0.6f);
    EXPECT_EQ(queue.getCurrentClipName(), "");
    EXPECT_EQ(pose(), midStep);

    std::remove(list.c_str()); // the next of its kind doesn't need it
    cAnimationQueue second;
    second.setAnimationFile(list.c_str());
    EXPECT_EQ(second.play("nod", 1).getCurrentClipName(), "nod");
}

TEST_F(AnimationQueue, FaultyListsAreTold)
{
    cAnimationQueue queue;
    queue.setAnimationFile("nothing.json");
    EXPECT_NE(mLog.take().find("Animation file not found:nothing.json"), std::string::npos);
    queue.setAnimationFile(
        writeFile("long.json", R"({"long": {"file": "models/Npc/survivor.anim", "start": 0, "end": 9999}})").c_str());
    EXPECT_NE(mLog.take().find("Invalid timeEnd parameter in"), std::string::npos);
    // An end beyond the animation is only logged; the clip can be played all the same.
    EXPECT_EQ(queue.play("long", 1).getCurrentClipName(), "long");
}

TEST_F(AnimationQueue, TheHelperTellsWhereAJointIs)
{
    const cRenderNodeModel model(nullptr, "models/Npc/survivor.h3d", 0);
    cAnimationHelper helper("models/Npc/survivor.h3d", "models/Npc/survivor.anim");
    const auto path = [&](float time) {
        std::vector<float> all;
        const float* matrix = nullptr;
        for (int i = 0; const cRenderNode* child = model.getChild(i); i++)
            if (helper.getMatrix(child->getName(), time, &matrix))
                all.insert(all.end(), matrix, matrix + 16);
        return all;
    };
    EXPECT_NE(path(0.0f), path(5.0f));
    // Time wraps round instead of stopping at the end: 105 gives the same matrices as 5.
    EXPECT_EQ(path(105.0f), path(5.0f));
    // For an unknown joint the output isn't written, so a null pointer will do.
    EXPECT_FALSE(helper.getMatrix("tail", 0.0f, nullptr));
}
