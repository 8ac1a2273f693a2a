/*
 * Reads back the geometry that the skid mark and beam renderers have written and checks it by
 * area, place, texture row and opacity. A test feeds a renderer with wheel positions or lines and
 * closes each batch with endUpdate; the helpers then find the geometry by the start of its name
 * and collect its visible triangles. Expected areas follow from length times width.
 */
#include "engine/core/scalar.h"
#include "game/actors/effects/cSkidmarkRenderer.h"
#include "game/actors/effects/cTeslaRenderer.h"
#include "tests/support/GameFixture.h"

#include <optional>

namespace
{

/// Looks at what the renderers of marks and beams have written.
class DynamicMesh : public GameFixture
{
protected:
    struct sTriangle
    {
        vec3 center;
        float area, v, alpha; // the last two of its first corner
    };

    /// Of the one geometry whose name begins so; without those that cover nothing.
    static std::vector<sTriangle> getTriangles(std::string_view kind)
    {
        // Handle 0 starts the search and is also what comes back when no resource is left, which
        // ends the loop. A geometry of this kind must therefore exist.
        int handle = 0;
        do
            handle = h3dGetNextResource(h3dBgfx::ResourceTypes::Geometry, handle);
        while (handle && !std::string_view(h3dGetResName(handle)).starts_with(kind));

        cRenderResGeometry geometry(handle);
        const auto read = [&](eRenderResGeometryStream stream) { return geometry.mapStream(stream, true, false); };
        const auto* indices = static_cast<uint16_t*>(read(eRenderResGeometryStream::Indices));
        const auto* positions = static_cast<vec3*>(read(eRenderResGeometryStream::Positions));
        const auto* looks = static_cast<h3dBgfx::VertexStaticData*>(read(eRenderResGeometryStream::Static));

        std::vector<sTriangle> triangles;
        for (int i = 0; i < geometry.getIndexCount(); i += 3)
        {
            const vec3 a = positions[indices[i]], b = positions[indices[i + 1]], c = positions[indices[i + 2]];
            const float area = 0.5f * length(cross(b - a, c - a));
            EXPECT_TRUE(std::isfinite(area));
            // Unused parts of the buffers may hold triangles without area, which would spoil the
            // checks of place and opacity.
            if (area > 1e-4f)
                triangles.push_back(
                    {(a + b + c) / 3.0f, area, looks[indices[i]].texCoord0[1], looks[indices[i]].color[3] / 255.0f});
        }
        return triangles;
    }
    static float getArea(std::string_view kind)
    {
        float area = 0.0f;
        for (const sTriangle& triangle : getTriangles(kind))
            area += triangle.area;
        return area;
    }

    /// Both ends included.
    static void roll(cSkidmarkRenderer& marks, const vec3& from, const vec3& to,
                     eGroundType::Enum ground = eGroundType::Sand)
    {
        // Four steps per unit, so 20 units give 81 positions. The ends must lie at least 0.25
        // apart, or steps is 0 and the division below has no valid result.
        const int steps = int(length(to - from) * 4.0f);
        for (int step = 0; step <= steps; step++)
        {
            marks.updateWheelPos(1, mix(from, to, float(step) / steps), ground);
            marks.endUpdate();
        }
    }
};

TEST_F(DynamicMesh, AMarkBreaksAtAJumpAndTakesTheRowOfItsGround)
{
    cSkidmarkRenderer marks(2, 100, 0.5f, 2.0f);
    roll(marks, {10.0f, 0.0f, 0.0f}, {10.0f, 0.0f, 20.0f});
    roll(marks, {10.0f, 0.0f, 30.0f}, {10.0f, 0.0f, 40.0f});
    roll(marks, {10.0f, 0.0f, 40.0f}, {10.0f, 0.0f, 50.0f}, eGroundType::Grass);

    // The paths are 20, 10 and 10 units long and the mark is 1 wide, which makes 40. The jump from
    // 20 to 30 must add nothing.
    EXPECT_NEAR(getArea("Skidmark_"), 40.0f, 0.01f);
    for (const sTriangle& triangle : getTriangles("Skidmark_"))
    {
        EXPECT_FALSE(triangle.center.z > 20.0f && triangle.center.z < 30.0f);
        // The texture has four rows, so v * 4 gives the row: 2 for sand, 3 for grass.
        EXPECT_EQ(int(triangle.v * 4.0f), triangle.center.z < 40.0f ? 2 : 3);
    }
}

TEST_F(DynamicMesh, ALongMarkFadesAndForgetsItsOldEnd)
{
    cSkidmarkRenderer marks(2, 10, 0.5f, 2.0f); // becomes 32 segments
    roll(marks, {10.0f, 0.0f, 0.0f}, {10.0f, 0.0f, 300.0f});

    // At 2 units each, 300 units would need 150 segments. About 30 remain, covering z from 239 to
    // 300 or so.
    EXPECT_NEAR(getArea("Skidmark_"), 60.0f, 3.0f);
    for (const sTriangle& triangle : getTriangles("Skidmark_"))
        EXPECT_NEAR(triangle.alpha, saturate((triangle.center.z - 239.0f) / 34.0f), 0.12f) << triangle.center.z;

    // With two wheels the valid indices are 0 and 1.
    marks.updateWheelPos(2, {}, eGroundType::Sand);
    EXPECT_NE(mLog.take().find("Invalid wheel index:2"), std::string::npos);
}

TEST_F(DynamicMesh, TheNextCarDoesNotInheritMarks)
{
    std::optional<cSkidmarkRenderer> marks(std::in_place, 2, 100, 0.5f, 2.0f);
    roll(*marks, {}, {0.0f, 0.0f, 20.0f});
    // emplace destroys the first renderer and builds the next in the same storage, so anything
    // still kept under that address would turn up again.
    marks.emplace(6, 100, 0.5f, 2.0f); // at the same address
    marks->updateWheelPos(5, {}, eGroundType::Sand);
    marks->endUpdate();
    EXPECT_EQ(getArea("Skidmark_"), 0.0f);
}

TEST_F(DynamicMesh, BeamsStayWithinTheirBudget)
{
    cTeslaRenderer lightning(100);
    lightning.beginUpdate(0.3f);
    lightning.addLine({}, Y_AXIS * 5.0f); // upright: counts, but shows nothing
    for (int i = 0; i < 30; i++)
        lightning.addLine({}, {6.0f, 0.0f, 8.0f});
    lightning.endUpdate();
    EXPECT_NEAR(getArea("Tesla_"), 23 * 10.0f * 2.0f, 0.1f);
}

} // namespace
