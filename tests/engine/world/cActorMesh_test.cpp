/*
 * Checks actors that join a drawn model to a physics body, mostly over a floor that the fixture
 * builds in code. Actors are placed by properties or setters, frames are run, and the result is
 * read in three ways: from the body, from the bounding boxes, and from rendered pictures or picked
 * nodes. Bodies start asleep, so a test that wants something to fall has to wake it first. Missing
 * files and changes between standing and moving bodies are covered too.
 */
#include "engine/world/cActorMesh2.h"

#include "engine/physics/btmath.h"
#include "tests/support/EngineFixture.h"

namespace
{

/// A floor in front of a camera, and crates.
class cActorMeshTest : public EngineFixture
{
protected:
    cActorMeshTest()
    {
        // Comes first, since the actor below asks for the model by the name "floor". The model's
        // surface is at 0.5 and the actor at -0.5, which puts the top of the floor at height 0.
        makeFloorModel();
        add("cActorMesh",
            {{"RenderModelFilename", "floor"}, {"PhysicsFilename", "models/floor.xml"}, {"Position", "0 -0.5 0"}});
    }

    /// As large as its body.
    static void makeFloorModel()
    {
        cRenderResGeometryData data;
        for (const vec3& corner : {vec3{-20, 0.5f, -20}, vec3{-20, 0.5f, 20}, vec3{20, 0.5f, 20}, vec3{20, 0.5f, -20}})
            data.positions.push_back(corner);
        data.normals.assign(4, {0.0f, 1.0f, 0.0f});
        data.colors.assign(4, 0xff9098a0);
        // Two triangles wound so that they face up, as the normals do: for 0, 1, 2 the cross
        // product of the edges points along +Y.
        data.indices = {0, 1, 2, 2, 3, 0};
        cRenderResGeometry geometry("floor_geometry");
        geometry.load(data);
        // The batch takes 6 indices from 0 on and the corners 0 to 3, so these numbers must change
        // along with the data above.
        cRenderResModel("floor").load("floor_geometry", {{"floor", "painted.material", 0, 6, 0, 3}});
    }

    template <class Actor = cActorMesh>
    Actor* addCrate(const char* position, const char* className = "cActorMesh")
    {
        return add<Actor>(className, {{"RenderModelFilename", "models/crate.h3d"},
                                      {"PhysicsFilename", "models/crate.xml"},
                                      {"Position", position}});
    }
};

// Asks the body, not the drawn node, so it shows a move even before the next frame. The actor must
// have a body: getBone() is null when its physics file is missing.
vec3 placeOf(const cActorMesh* actor)
{
    return toEngine(actor->getBone()->getMatrix().getOrigin());
}

} // namespace

TEST_F(cActorMeshTest, ACrateFallsOnTheFloorAndLiesThere)
{
    addCamera({4.0f, 4.0f, 9.0f}, {0.0f, 2.0f, 0.0f});
    const vec3 high = {0.0f, 4.0f, 0.0f}, low = {0.0f, 0.5f, 0.0f};
    frame();
    // Taken before the crate exists; a place counts as showing something when its colour differs
    // from this picture by more than 20.
    const sPicture empty = look();
    const auto isSeen = [&](const sPicture& picture, const vec3& place) {
        return !lookAt(picture, place).isNear(lookAt(empty, place), 20);
    };

    cActorMesh* crate = addCrate("0 4 0");
    frame();
    const sPicture above = look();
    above.save("world_above.png");
    EXPECT_TRUE(isSeen(above, high) && !isSeen(above, low));
    EXPECT_TRUE(crate->hasRenderNode(pick(high)));
    // Still at height 4 after a frame because the body sleeps until it is woken.
    EXPECT_TRUE(crate->boneSleeping());
    EXPECT_NEAR(placeOf(crate).y, 4.0f, 1e-5f);

    crate->wakeUpBone();
    for (int i = 0; i < 240; i++)
        frame();
    const sPicture below = look();
    below.save("world_below.png");
    // The crate has sides of 1 and the floor's top is at 0, so its centre rests at 0.5.
    EXPECT_NEAR(placeOf(crate).y, 0.5f, 0.05f);
    EXPECT_TRUE(crate->boneSleeping());
    EXPECT_TRUE(isSeen(below, low) && !isSeen(below, high));
    EXPECT_TRUE(crate->hasRenderNode(pick(low)));
    EXPECT_FALSE(crate->hasRenderNode(pick(high)));
    frame();
    EXPECT_TRUE(look() == below) << "it lies still";
}

TEST_F(cActorMeshTest, PropertiesMoveAModelAndItsBody)
{
    cActorMesh* crate = addCrate("0 1 0");
    const auto set = [&](const char* name, const char* text) { crate->getProperty(name)->fromString(crate, text); };
    set("Position", "3 2 1");
    set("Scale", "2");
    // No frame has run since the properties were set: the body has to follow at once.
    EXPECT_EQ(placeOf(crate), (vec3{3.0f, 2.0f, 1.0f}));
    EXPECT_LT(length(crate->getWorldBoundingBoxCenter() - vec3{3.0f, 2.0f, 1.0f}), 1e-4f);
    EXPECT_LT(length(crate->getWorldBoundingBoxSize() - vec3{2.0f, 2.0f, 2.0f}), 1e-4f);
    EXPECT_LT(length(crate->getLocalBoundingBoxSize() - vec3{1.0f, 1.0f, 1.0f}), 1e-4f);
    // During a frame the model may take its transform from the body, which knows no scale; the
    // size of 2 has to survive that.
    frame();
    EXPECT_LT(length(crate->getWorldBoundingBoxSize() - vec3{2.0f, 2.0f, 2.0f}), 1e-4f) << "the body turns, not scales";

    set("OrientationYPR", "0 0.785398 0");
    // Angles are in radians here: 0.785398 is 45 degrees. A box with sides of 2 turned that far is
    // 2 * sqrt(2) = 2.83 wide, and the quaternion holds the sine of half the angle.
    EXPECT_NEAR(crate->getWorldBoundingBoxSize().x, 2.0f * std::sqrt(2.0f), 1e-3f);
    EXPECT_NEAR(crate->getOrientation().y, std::sin(0.392699f), 1e-4f);
    EXPECT_NEAR(crate->getOrientationYPR().y, 0.785398f, 1e-4f);

    EXPECT_EQ(crate->getTriangleCount(), 12);
    set("RenderModelFilename", "editor/models/particle_cube.h3d");
    // The new model takes over scale and turn. Its sides of 0.5 become 1 with the scale of 2, and
    // sqrt(2) across the diagonal.
    EXPECT_LT(length(crate->getWorldBoundingBoxSize() - vec3{std::sqrt(2.0f), 1.0f, std::sqrt(2.0f)}), 1e-3f);
}

TEST_F(cActorMeshTest, WhatFallsOutOfTheWorldStopsFalling)
{
    // Far below the floor, with nothing to land on. The body has to be put to sleep after falling
    // about 11 units, not go on for ever.
    cActorMesh* crate = addCrate("100 -5140 0");
    crate->wakeUpBone();
    for (int i = 0; i < 180; i++)
        frame();
    EXPECT_TRUE(crate->boneSleeping());
    EXPECT_NEAR(placeOf(crate).y, -5151.0f, 1.0f);
}

TEST_F(cActorMeshTest, LivesWithoutTheFilesThatAreMissing)
{
    auto* ghost = add<cActorMesh>("cActorMesh", {{"PhysicsFilename", "models/nothing.xml"}});
    auto* other = add<cActorMesh2>("cActorMesh2", {{"PhysicsFilename", "models/nothing.xml"}});
    // The two classes report the same missing file in different words, in the order in which they
    // were added.
    EXPECT_EQ(mLog.take(), "File not found: models/nothing.xml\nFile not found or invalid: models/nothing.xml\n");
    EXPECT_EQ(ghost->getBone(), nullptr);
    EXPECT_EQ(other->getMobility(), eMobility::None);
    EXPECT_TRUE(ghost->boneSleeping());
    // With neither body nor model these calls must still pass, and the box and triangle count stay
    // zero.
    ghost->setPosition({1.0f, 2.0f, 3.0f});
    ghost->setVisible(false);
    ghost->reset();
    frame();
    EXPECT_EQ(ghost->getWorldBoundingBoxSize(), vec3());
    EXPECT_EQ(ghost->getTriangleCount(), 0);

    ghost->setRenderModelFilename("models/nothing.h3d");
    frame();
    EXPECT_EQ(ghost->getWorldBoundingBoxSize(), vec3());
    EXPECT_EQ(ghost->getTriangleCount(), 0);
    EXPECT_EQ(mLog.take(), "Missing File:models/nothing.h3d\n");
}

TEST_F(cActorMeshTest, ThingsThatStandCanBeMadeToMove)
{
    auto* block = add<cActorMesh2>(
        "cActorMesh2",
        {{"RenderModelFilename", "models/crate.h3d"}, {"PhysicsFilename", "models/floor.xml"}, {"Position", "0 3 0"}});
    EXPECT_EQ(block->getMobility(), eMobility::Static);
    // The file describes a body that stands; true makes a moving one from it, which has to be
    // woken before it falls.
    block->createPhysics(true);
    EXPECT_EQ(block->getMobility(), eMobility::Dynamic);
    block->wakeUpBone();
    for (int i = 0; i < 30; i++)
        frame();
    EXPECT_LT(placeOf(block).y, 2.5f);
    block->createPhysics(false);
    EXPECT_EQ(block->getMobility(), eMobility::Static);

    // This class takes the angles in degrees, unlike the radians of cActorMesh above: 90 degrees
    // give sin(45) = sqrt(0.5).
    block->getProperty("OrientationYPR")->fromString(block, "0 90 0");
    EXPECT_NEAR(block->getOrientation().y, std::sqrt(0.5f), 1e-4f);
    const int node = block->getEditorRenderNode()->getHandle();
    EXPECT_TRUE(block->hasH3dNode(node));
    // Horde3D uses handle 0 for no node.
    EXPECT_FALSE(block->hasH3dNode(0));
}
