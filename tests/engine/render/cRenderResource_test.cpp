/*
 * Checks the objects that hold renderer resources: how they count references, what they answer
 * when they hold nothing, and how materials, textures and geometries take values and give them
 * back. The reference tests follow one resource through copies, assignments and release with
 * countUsers. The geometry tests start from makeTriangle, then add streams or take the indices
 * away before loading.
 */
#include "tests/engine/render/RenderFixture.h"

class cRenderResourceTest : public RenderFixture
{
protected:
    /// How many hold the resource from outside the renderer.
    static int countUsers(int resource)
    {
        // The added reference is removed at once, so the count ends as it was; the removal returns
        // how many remain.
        h3dAddResourceRef(resource);
        return h3dRemoveResource(resource);
    }

    static cRenderResGeometryData makeTriangle()
    {
        cRenderResGeometryData data;
        data.positions = {{0, 0, 0}, {1, 0, 0}, {0, 1, 0}};
        data.indices = {0, 1, 2};
        return data;
    }
};

TEST_F(cRenderResourceTest, EachObjectHoldsOneReference)
{
    cRenderResMaterial first("held", h3dBgfx::ResourceFlags::NotQueried);
    const int resource = first.getHandle();
    EXPECT_EQ(countUsers(resource), 1);
    {
        // Found by name, copied, or made from the handle, each adds one reference to that of
        // first, which makes 4.
        const cRenderResMaterial same("held"), copy = first, fromHandle(resource);
        EXPECT_EQ(same.getHandle(), resource);
        EXPECT_EQ(countUsers(resource), 4);
    }
    EXPECT_EQ(countUsers(resource), 1);

    // Assigning to itself must not give up the only reference before taking it again.
    cRenderResMaterial& self = first;
    first = self;
    EXPECT_EQ(countUsers(resource), 1);
    const cRenderResMaterial copy(first.clone(""));
    // One and not two: nothing is left over from clone that no object would release.
    EXPECT_EQ(countUsers(copy.getHandle()), 1);

    // The old resource loses its last user here but can still be counted by handle; after update
    // its name is no longer found.
    first = cRenderResMaterial("", 0);
    EXPECT_EQ(countUsers(resource), 0);
    mRoot->update();
    EXPECT_EQ(h3dFindResource(ResourceTypes::Material, "held"), 0);
    EXPECT_TRUE(copy.getType() == ResourceTypes::Material && first.getHandle() != 0) << "these are held";
}

TEST_F(cRenderResourceTest, EmptyOnesDoNothing)
{
    // Made without arguments it holds no resource. Calls that change something do nothing, and
    // getters answer 0, null or an empty text.
    cRenderResMaterial material;
    material.setUniform("diffuseColor", 1, 1, 1, 1, true);
    material.setTexture(0, cRenderResTexture());
    material.load("x", 1);
    material.loadFromFile();
    material.unload();
    EXPECT_EQ(material.clone("copy"), 0);
    EXPECT_EQ(material.getType(), 0);
    EXPECT_STREQ(material.getName(), "");
    EXPECT_FALSE(material.isLoaded() || material.setShaderFlag("_F01_Textured", true));
    EXPECT_EQ(cRenderResTexture().mapImage(0), nullptr);
    EXPECT_EQ(cRenderResModel().getGeometry().getVertexCount(), 0);
    EXPECT_FALSE(h3dGetError());
}

TEST_F(cRenderResourceTest, MaterialsChangeValuesAndTextures)
{
    cRenderResMaterial material("", 0);
    // The sevens show that a failed getUniform leaves its outputs alone.
    float a = 7, b = 7, c = 7, d = 7;
    EXPECT_FALSE(material.getUniform("strength", &a, &b, &c, &d));
    EXPECT_EQ(a, 7.0f);
    material.setUniform("strength", 1, 2, 3, 4, true);
    EXPECT_TRUE(material.getUniform("strength", &a, &b, &c, &d));
    EXPECT_TRUE(a == 1 && b == 2 && c == 3 && d == 4);

    const cRenderResTexture texture("painting", 8, 4, h3dBgfx::ResourceFlags::NoTexMipmaps);
    EXPECT_TRUE(texture.getWidth(0) == 8 && texture.getHeight(0) == 4);
    // A taken name gives an empty object, not a second holder of the first texture.
    EXPECT_FALSE(cRenderResTexture("painting", 8, 4, 0)) << "the name is taken";
    EXPECT_EQ(material.getTexture("albedoMap"), 0);
    material.setTexture("albedoMap", texture, 0, true);
    EXPECT_EQ(material.getTexture("albedoMap"), texture.getHandle());
    // Names of samplers are told apart by case.
    EXPECT_EQ(material.getTexture("albedomap"), 0);
}

TEST_F(cRenderResourceTest, GeometriesAreMadeOfAnyStreams)
{
    cRenderResGeometryData data = makeTriangle();
    // One stream of three 12-byte positions with 8 bytes before it, and three 4-byte indices: 20 +
    // 44 + 4 + 12 + 4 = 84 bytes.
    EXPECT_EQ(data.makeImage().size(), 20u + (8 + 3 * 12) + 4 + 3 * 4 + 4);

    data.normals.assign(3, {0, 0, -1});
    data.texCoords = {{0, 0}, {0.5f, 0}, {0, 1}};
    data.texCoords2 = {{1, 1}, {0, 0.25f}, {0, 0}};
    data.colors.assign(3, 0x80ff4020);
    cRenderResGeometry geometry("triangle");
    geometry.load(data);
    ASSERT_TRUE(geometry.isLoaded());
    EXPECT_EQ(geometry.getVertexCount(), 3);
    EXPECT_EQ(geometry.getIndexCount(), 3);
    // The image holds 4-byte indices, but three vertices fit into 16 bits and are stored so.
    EXPECT_TRUE(geometry.isIndices16bit());

    using Stream = eRenderResGeometryStream;
    EXPECT_EQ(static_cast<vec3*>(geometry.mapStream(Stream::Positions, true, false))[1], (vec3{1, 0, 0}));
    EXPECT_EQ(static_cast<float*>(geometry.mapStream(Stream::TangentSpace, true, false))[2], -1.0f);
    // A vertex takes 7 floats' room in this stream, so this is vertex 1: first texture coordinates
    // at 0, second ones at 4 and 5, and the four colour bytes at 6.
    const auto* second = static_cast<float*>(geometry.mapStream(Stream::Static, true, false)) + 7;
    EXPECT_EQ(second[0], 0.5f);
    EXPECT_EQ(second[5], 0.25f);
    EXPECT_EQ(std::memcmp(second + 6, "\x20\x40\xff\x80", 4), 0) << "red comes first";
}

TEST_F(cRenderResourceTest, GeometriesWithoutAnythingStayEmpty)
{
    cRenderResGeometryData data = makeTriangle();
    // Positions alone draw nothing. Such a geometry must not be left waiting to be loaded either.
    data.indices.clear();
    cRenderResGeometry geometry("nothing");
    geometry.load(data);
    EXPECT_FALSE(geometry.isLoaded() || mRoot->hasUnloadedResource());
    EXPECT_EQ(geometry.getVertexCount(), 0);
}
