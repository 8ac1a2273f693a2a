#include "engine/physics/cPhysicsMeshManager.h"

#include "tests/engine/physics/sSmallWorld.h"
#include "tests/support/sGameContent.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

using namespace Zelk;

namespace
{

/// A folder of physics files, gone after the test.
struct sDescriptions
{
    sDescriptions() { std::filesystem::create_directory("descriptions"); }
    ~sDescriptions() { std::filesystem::remove_all("descriptions"); }

    void write(const std::string& name, const std::string& text)
    {
        std::ofstream("descriptions/" + name, std::ios::binary) << text;
    }

    /// A square of two triangles in the height 1, reaching from -1 to 1.
    void writeSquare(const std::string& name, int indexCount = 6, int vertexCount = 4, int lastIndex = 3)
    {
        const int indices[] = {0, 1, 2, 0, 2, lastIndex};
        const float vertices[][3] = {{-1, 1, -1}, {-1, 1, 1}, {1, 1, 1}, {1, 1, -1}};
        std::string data(8, '\0');
        const auto append = [&data](const void* bytes, size_t size) {
            data.append(static_cast<const char*>(bytes), size);
        };
        append(&indexCount, sizeof indexCount);
        append(indices, sizeof indices);
        append(&vertexCount, sizeof vertexCount);
        append(vertices, sizeof vertices);
        write(name, data);
    }

    sGameContent content;
    cPhysicsMeshManager meshes;
};

constexpr char SQUARE[] = "<Body><Shape type='mesh' idxStart='0' idxCount='6' vertFirst='0' vertCount='4'/></Body>";

} // namespace

TEST(cPhysicsMeshManager, EachFileAndScaleIsOneShape)
{
    sDescriptions folder;
    folder.write("thing.xml", R"(
        <Body walkable="1" friction="0.7" material="Metal">
            <Shape type="box" mass="2" a="1" b="2" c="3"><Pos x="4"/></Shape>
            <Shape type="Sphere" mass="3" radius="1"/>
            <Shape type="torus" mass="100"/>
            <Shape type="mesh" idxStart="0" idxCount="6" vertFirst="0" vertCount="4"/>
        </Body>)");
    folder.writeSquare("thing.phy");

    const cPhysicsMeshEntry* entry = folder.meshes.loadMesh("descriptions/thing.xml", 2.0f, false);
    ASSERT_TRUE(entry);
    EXPECT_FLOAT_EQ(entry->shape->getMass(), 10.0f);
    EXPECT_EQ(entry->shape->mMaterial, 2);
    EXPECT_TRUE(entry->walkable);
    EXPECT_FLOAT_EQ(entry->friction, 0.7f);
    EXPECT_FLOAT_EQ(entry->rollingFriction, 0.1f);
    EXPECT_EQ(folder.meshes.loadMesh("Descriptions/THING.xml", 2.0f, false), entry);
    EXPECT_NE(folder.meshes.loadMesh("descriptions/thing.xml", 1.0f, false), entry);
    EXPECT_NE(folder.meshes.loadMesh("descriptions/thing.xml", 2.0f, true), entry);

    sSmallWorld small;
    auto thing = small.world.createRigidBody(entry->shape.get(), btTransform::getIdentity());
    thing->setCollisionFiltering(eCollisionGroup::Vehicle, eCollisionGroup::Everything);
    const struct
    {
        float x, z, top;
    } rays[] = {{8.0f, 0.0f, 2.0f}, {1.9f, -1.9f, 2.0f}, {-5.0f, 0.0f, 0.0f}};
    for (const auto& ray : rays)
    {
        const sPhysicsRayHit hit =
            small.world.castRay({ray.x, 10.0f, ray.z}, {ray.x, -10.0f, ray.z}, eCollisionGroup::Vehicle);
        EXPECT_NEAR(hit.point.y, ray.top, 0.05f) << "at x = " << ray.x;
    }
}

TEST(cPhysicsMeshManager, BrokenMeshesAreMissingMeshes)
{
    sDescriptions folder;
    folder.write("square.xml", SQUARE);
    EXPECT_FALSE(folder.meshes.loadMesh("descriptions/square.xml", 1.0f, false)) << "without a mesh file";

    const struct
    {
        int indexCount, vertexCount, lastIndex;
        bool usable;
    } cases[] = {{6, 4, 3, true},  {-1, 4, 3, false},         {7, 4, 3, false}, {6, 5, 3, false}, {6, -4, 3, false},
                 {6, 3, 3, false}, {0x40000000, 4, 3, false}, {6, 4, 4, false}, {6, 4, -1, false}};
    for (const auto& c : cases)
    {
        folder.writeSquare("square.phy", c.indexCount, c.vertexCount, c.lastIndex);
        EXPECT_EQ(folder.meshes.loadMesh("descriptions/square.xml", 1.0f, true) != nullptr, c.usable)
            << c.indexCount << " indices, the last " << c.lastIndex << ", " << c.vertexCount << " vertices";
    }
}

TEST(cPhysicsMeshManager, ThingsMadeMovableStayApartFromThoseThatStand)
{
    sDescriptions folder;
    folder.write("post.xml", "<Body><Shape type='cylinder' radius='0.2' height='2'/></Body>");
    folder.meshes.mMassOverride = true;
    EXPECT_FLOAT_EQ(folder.meshes.loadMesh("descriptions/post.xml", 1.0f, true)->shape->getMass(), 50.0f);
    folder.meshes.mMassOverride = false;
    EXPECT_FLOAT_EQ(folder.meshes.loadMesh("descriptions/post.xml", 1.0f, false)->shape->getMass(), 0.0f);
}

TEST(cPhysicsMeshManager, EveryBodyOfTheGameHasAShape)
{
    sDescriptions folder;
    int bodies = 0;
    for (const auto& file : std::filesystem::recursive_directory_iterator("assets"))
    {
        if (file.path().extension() != ".xml")
            continue;
        std::ifstream stream(file.path());
        if (std::string(std::istreambuf_iterator<char>(stream), {}).find("<Body") == std::string::npos)
            continue;
        bodies++;
        EXPECT_TRUE(folder.meshes.loadMesh(file.path().lexically_relative("assets").c_str(), 1.0f, false)) << file;
    }
    EXPECT_GT(bodies, 0);
}
