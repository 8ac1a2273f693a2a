/*
 * Compares the scene's culling with a plain loop that tests each box against each frustum. Things
 * with random boxes, worlds and flags are added, some are removed again, and
 * `collectRenderables()` fills a list in which bit j of a node's visibility stands for frustum j.
 * The second test narrows that list to nodes with certain owners.
 */
#include "h3d-bgfx/hbScene.h"

#include <gtest/gtest.h>

#include <deque>
#include <random>

using namespace h3dBgfx;

namespace
{

struct Thing
{
    SceneNode node{SceneNodeTypes::Mesh};
    BoundingBox box;
    uint16_t world = 0;
    uint16_t flags = 0;
    int entry = 0;
};

// A node that isn't in the list counts as seen by no frustum, so 0 matches an empty expected mask.
uint32_t visibilityOf(const Scene& scene, const SceneNode& node)
{
    for (const VisibleRenderable& visible : scene.getVisibleRenderables())
        if (visible.node == &node)
            return visible.visibility;
    return 0;
}

} // namespace

TEST(Scene, SeesTheSameAsTestingBoxByBox)
{
    std::mt19937 random(3);
    std::uniform_real_distribution<float> place(-60.0f, 60.0f), size(0.1f, 4.0f);
    const auto anywhere = [&] { return Vec3f{place(random), place(random), place(random)}; };

    std::vector<Frustum> frustums(8);
    for (Frustum& frustum : frustums)
        frustum.buildViewFrustum(Matrix4f::compose(anywhere(), anywhere() * 3.0f, {1, 1, 1}), 70.0f, 1.5f, 0.1f, 80.0f);
    sFrustumList list;
    for (int i = 0; i < 8; i++)
        list.add(frustums[i].planes, i % 2 ? SceneNodeFlags::SkipShadow : SceneNodeFlags::SkipDraw, i == 5);

    Scene scene;
    std::deque<Thing> things(1001);
    for (Thing& thing : things)
    {
        const Vec3f center = anywhere(), half{size(random), size(random), size(random)};
        thing.box = random() % 50 ? BoundingBox{center - half, center + half} : BoundingBox::infinite();
        thing.world = random() % 4 == 0;
        thing.flags = random() % 4;
        thing.entry = scene.addRenderableNode(&thing.node, nullptr, thing.world, thing.flags);
        scene.updateRenderableNode(thing.entry, thing.box);
    }
    for (int i = 0; i < 1001; i += 7) // holes in the list
    {
        scene.removeRenderableNode(things[i].entry);
        // The scene was only asked for world 0, so the loop below now expects this removed thing
        // to be invisible.
        things[i].world = 99;
    }

    scene.collectRenderables(list, 0);
    size_t expectedCount = 0;
    for (const Thing& thing : things)
    {
        // Frustums are taken in order because a refining one only counts when an earlier one has
        // already seen the thing. Here that is number 5: a box that lies in it but in none of 0 to
        // 4 doesn't get bit 5, though 6 or 7 can still see it.
        uint32_t expected = 0;
        for (int j = 0; j < 8 && thing.world == 0; j++)
            if (!(thing.flags & list.exclusionMasks[j]) && (expected || !list.refining[j]) &&
                !frustums[j].cullBox(thing.box))
                expected |= 1u << j;
        expectedCount += expected != 0;
        ASSERT_EQ(visibilityOf(scene, thing.node), expected);
    }
    EXPECT_EQ(scene.getVisibleRenderables().size(), expectedCount);
    EXPECT_GT(expectedCount, 100u);

    scene.collectRenderables({}, 0);
    EXPECT_TRUE(scene.getVisibleRenderables().empty()) << "without a frustum nothing is visible";
}

TEST(Scene, ARenderCanBeLimitedToSomeOwners)
{
    Scene scene;
    Frustum everything;
    everything.buildBoxFrustum({}, -9, 9, -9, 9, 9, -9);
    sFrustumList list;
    list.add(everything.planes, 0);

    SceneNode model(SceneNodeTypes::Model), mesh(SceneNodeTypes::Mesh), other(SceneNodeTypes::Mesh);
    scene.addRenderableNode(&mesh, &model, 0, 0);
    scene.addRenderableNode(&other, nullptr, 0, 0);
    // `other` has no owner, so it drops out although it passes the same frustum test as `mesh`.
    const NodeSet owners = {&model};
    scene.collectRenderables(list, 0, &owners);
    ASSERT_EQ(scene.getVisibleRenderables().size(), 1u);
    EXPECT_EQ(scene.getVisibleRenderables()[0].node, &mesh);
}
