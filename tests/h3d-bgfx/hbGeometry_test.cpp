/*
 * Loads geometry files built in memory and checks the decoded streams, the errors for damaged
 * files and the limits for indices, batching and discarded data. makeTriangle() gives its vertices
 * different values, so that a mixed-up byte or stream shows in readsEveryStream. The tests for
 * errors change or cut those same bytes, which ties them to the order in which the triangle is
 * written.
 */
#include "h3d-bgfx/hbGeometry.h"

#include "tests/h3d-bgfx/BinaryFile.h"
#include "tests/h3d-bgfx/RendererFixture.h"

using namespace h3dBgfx;

namespace
{

constexpr uint32_t MAGIC = 0x47443348; // "H3DG"

/// A triangle with everything a file can hold: two joints, all streams, one morph target.
BinaryFile makeTriangle()
{
    BinaryFile file;
    file.put(MAGIC, 6u).count(2);
    // These matrices lead from the model into the space of a joint. The shift of -3 therefore
    // means a joint at y = 3, which is where the skeleton box ends.
    file.put(Matrix4f(), Matrix4f::translation({0, -3, 0}));
    file.count(8).count(3);
    // A stream starts with its number and its bytes per vertex, here 12 for three floats, followed
    // by one entry for each vertex.
    file.put(0u, 12u, Vec3f{0, 0, 0}, Vec3f{1, 0, 0}, Vec3f{0, 1, 0});
    file.put(1u, 6u);
    for (int i = 0; i < 3; i++)
        file.put(int16_t(0), int16_t(0), int16_t(32767));
    // Only x and y of the tangent are stored, and z follows from the unit length. For (0, 1) the
    // clear bit in x gives z = -1 and the set bit in y a handedness of -1; (1, 0) gives 1 for
    // both.
    file.put(2u, 4u, int16_t(0), int16_t(1), int16_t(1), int16_t(0), int16_t(32767), int16_t(0));
    // Four joints in one number, lowest byte first, so 0x00000100 puts joint 1 into the second
    // place.
    file.put(4u, 4u, 0x00000000u, 0x00000100u, 0x00000001u);
    // Weights are packed the same way: 0x7F80 is 0x80 and 0x7F, together 255.
    file.put(5u, 4u, 0x000000FFu, 0x00007F80u, 0x000000FFu);
    file.put(6u, 8u, 0.0f, 0.0f, 1.0f, 0.0f, 0.0f, 1.0f);
    file.put(7u, 4u, 0x0000FFFFu, 0xFFFF0000u, 0u);
    // Three bytes for each colour. The first vertex is stored as 10, 20, 30 in hexadecimal,
    // because the low byte of 0x2010 comes first.
    file.put(8u, 3u).put(uint16_t(0x2010), uint8_t(0x30), uint16_t(0), uint8_t(0), uint16_t(0), uint8_t(0));
    // The 2 is the number of bytes per index. The version 5 file in keepsLargeIndices has no such
    // field and goes straight on with 32-bit indices.
    file.count(3).put(2u).put(uint16_t(0), uint16_t(1), uint16_t(2));
    file.count(1).name("bulge").count(1).put(2u);
    file.count(1).put(0u, 12u, Vec3f{0, 0.5f, 0});
    return file;
}

} // namespace

class GeometryTest : public RendererFixture
{
protected:
    bool load(const std::string& bytes)
    {
        // One resource serves for many loads, so what an earlier one left is dropped first.
        mGeometry.unload();
        return mGeometry.load(bytes.data(), int(bytes.size()));
    }

    GeometryResource mGeometry{"test.geo", 0};
};

TEST_F(GeometryTest, readsEveryStream)
{
    ASSERT_TRUE(load(makeTriangle().bytes));
    const GeometryData& data = mGeometry.getData();

    EXPECT_EQ(data.positions[1], Vec3f(1, 0, 0));
    EXPECT_NEAR(data.tangentSpaces[0].normal.z, 1.0f, 1e-6f);
    EXPECT_EQ(data.indices[2], 2u);

    // The lowest bits hold the signs of z (set: positive) and of the bitangent (set: negative).
    EXPECT_NEAR(data.tangentSpaces[0].tangent.z, -1.0f, 1e-4f);
    EXPECT_EQ(data.tangentSpaces[0].handedness, -1.0f);
    EXPECT_NEAR(data.tangentSpaces[1].tangent.z, 1.0f, 1e-4f);
    EXPECT_EQ(data.tangentSpaces[1].handedness, 1.0f);
    EXPECT_NEAR(data.tangentSpaces[2].tangent.x, 1.0f, 1e-4f);

    const VertexStaticData& second = data.staticData[1];
    EXPECT_EQ(second.joints[1], 1);
    EXPECT_EQ(second.weights[0], 0x80);
    EXPECT_EQ(second.texCoord0[0], 1.0f);
    EXPECT_EQ(second.texCoord1[1], 1.0f);
    EXPECT_EQ(data.staticData[0].color[2], 0x30);
    EXPECT_EQ(data.staticData[0].color[3], 255); // files may leave out alpha

    EXPECT_EQ(data.skeletonBox.max, Vec3f(0, 3, 0));
    ASSERT_EQ(data.morphTargets.size(), 1u);
    EXPECT_EQ(data.morphTargets[0].name, "bulge");
    EXPECT_EQ(data.morphTargets[0].diffs[0].position, Vec3f(0, 0.5f, 0));
    EXPECT_TRUE(mGeometry.hasSkinningInfo(0, 3));
    // The first vertex alone hangs wholly on joint 0, which doesn't count as skinning. The range
    // of three includes vertices that use joint 1.
    EXPECT_FALSE(mGeometry.hasSkinningInfo(0, 1));
}

TEST_F(GeometryTest, refusesBrokenFilesWithOneMessageAndStaysEmpty)
{
    for (const std::string& broken : makeTriangle().getBrokenCopies())
    {
        takeErrors();
        EXPECT_FALSE(load(broken)) << broken.size();
        EXPECT_EQ(takeErrors().size(), 1u) << broken.size();
        EXPECT_EQ(mGeometry.getData().vertexCount, 0u);
        EXPECT_TRUE(mGeometry.getData().positions.empty());
        EXPECT_FALSE(bgfx::isValid(mGeometry.getVertexBuffer()));
    }
}

TEST_F(GeometryTest, saysWhatIsWrong)
{
    const auto getError = [&](size_t position, uint32_t value) {
        std::string bytes = makeTriangle().bytes;
        std::memcpy(&bytes[position], &value, sizeof(value));
        takeErrors();
        EXPECT_FALSE(load(bytes));
        return takeErrors().at(0);
    };
    // counts[2] is where the vertex count stands, after those of joints and streams, and the first
    // stream begins 4 bytes later. Another 4 bytes on is its element size, where 8 replaces the 12
    // of a position.
    const size_t firstStream = makeTriangle().counts[2] + 4;
    EXPECT_EQ(getError(0, 0x41443348), "Geometry resource 'test.geo': Invalid geometry resource");
    EXPECT_EQ(getError(4, 7), "Geometry resource 'test.geo': Unsupported version of geometry file");
    EXPECT_EQ(getError(firstStream + 4, 8), "Geometry resource 'test.geo': Invalid position base stream");
}

TEST_F(GeometryTest, keepsLargeIndices)
{
    // More than the 65536 vertices that 16-bit indices can reach, so the indices must stay at 32
    // bits when read and when mapped.
    const uint32_t vertexCount = 70000;
    BinaryFile file;
    file.put(MAGIC, 5u).count(0).count(1).count(vertexCount).put(0u, 12u);
    for (uint32_t i = 0; i < vertexCount; i++)
        file.put(Vec3f{float(i), 0, 0});
    file.count(3).put(0u, 65536u, 69999u).count(0);

    ASSERT_TRUE(load(file.bytes));
    EXPECT_EQ(mGeometry.getParamI(H3DGeoRes::Indices16I, 0), 0);
    EXPECT_EQ(mGeometry.getData().indices[1], 65536u);
    EXPECT_EQ(static_cast<uint32_t*>(mGeometry.mapStream(H3DGeoRes::IndexStream, 0, true, false))[2], 69999u);
}

TEST_F(GeometryTest, batchesOnlyWhatFitsInto16Bits)
{
    // The start and count of the second mesh add up to 0 in 32 bits, so a check of the plain sum
    // would take it for one that fits.
    const MeshInfo whole{0, 3}, beyond{3, 0xFFFFFFFD};
    GeometryResource large("", 0), small("", 0);
    // 15 copies of 4370 vertices make 65550, too many for 16 bits, while 15 times 4369 is exactly
    // 65535.
    ASSERT_TRUE(large.load(4370, 3));
    ASSERT_TRUE(small.load(4369, 3));
    EXPECT_FALSE(large.enableDynamicBatching(15, {whole}));
    EXPECT_TRUE(small.enableDynamicBatching(15, {beyond, whole}));
    // The mesh that doesn't fit comes first in the list but takes up no room in the batch.
    EXPECT_EQ(small.getDynamicBatchStart(whole), 0u);
    EXPECT_EQ(small.getDynamicBatchStart(beyond), GeometryResource::NOT_BATCHED);
}

TEST_F(GeometryTest, keepsTheCopiesThatItIsDrawnFrom)
{
    const std::string bytes = makeTriangle().bytes;
    for (const uint32_t flags : {0u, uint32_t(ResourceFlags::GeoDynamic)})
    {
        GeometryResource geometry("", flags | ResourceFlags::GeoDiscardData);
        ASSERT_TRUE(geometry.load(bytes.data(), int(bytes.size())));
        // Discarding is asked for in both rounds, but dynamic geometry keeps its data.
        EXPECT_EQ(geometry.getData().staticData.empty(), flags == 0);
    }
}
