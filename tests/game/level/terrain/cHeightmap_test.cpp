/*
 * Checks cHeightmap by itself, without an engine: heights between samples, what a cell stores,
 * rounding to 8 bits, and segments against the ground. Most of it works on a small grid of 5 by 5
 * samples, thus 4 by 4 cells, with a single peak.
 */
#include "game/level/terrain/cHeightmap.h"

#include "tests/support/EngineLog.h"

using namespace Zelk;

/// Flat from -4 to 4, with a peak of 2 m in the middle.
static cHeightmap peak()
{
    cHeightmap map(nullptr, nullptr, 5, 5, 2.0f);
    map.setHeightSample(2, 2, 2.0f);
    return map;
}

TEST(cHeightmap, HeightsLieOnTwoTrianglesACellAndEndAtTheEdge)
{
    cHeightmap map = peak();
    map.setHeightSample(0, 2, 3.0f);
    map.setHeightSample(4, 2, 1.0f);
    // Each is x, expected height, z. The middle of a cell tells its diagonal: at (1, 1) it joins
    // two flat corners and gives 0, at (-1, 1) it starts at the peak and gives 1. Far outside, the
    // position is held just within the edge, hence 0.999 instead of 1.
    const vec3 points[] = {{0, 2, 0},       {1, 1, 0},    {1, 0, 1},       {-1, 1, 1},
                           {0.5f, 1, 0.5f}, {-100, 3, 0}, {100, 0.999f, 0}};
    for (const vec3& point : points)
        EXPECT_NEAR(map.getHeight(point.x, point.z), point.y, 1e-4f) << point.x << " " << point.z;
    EXPECT_EQ(map.getHeight(NAN, NAN), 0.0f);
}

TEST(cHeightmap, ACellKeepsItsTextureAndItsPlantApart)
{
    cEngineLog log;
    cHeightmap map = peak();
    map.setVegetation(3, 2, true);
    map.setTileTexture(3, 2, 9);
    // Unchecked, column 4 of row 1 would be index 1 * 4 + 4 = 8, which is cell (0, 2), looked at
    // below.
    map.setTileTexture(4, 1, 7); // a sample, but no cell
    EXPECT_TRUE(map.hasVegetation(3, 2));
    EXPECT_EQ(map.getTexture(100.0f, 1.0f), 9);
    EXPECT_EQ(map.getTileTexture(0, 2), 0);

    // 130 contains 128, the bit that marks a plant, so it must be refused rather than stored.
    map.setTileTexture(0, 0, 130);
    EXPECT_FALSE(map.hasVegetation(0, 0));
    EXPECT_TRUE(log.take().find("Invalid Texture tile index") != std::string::npos);
}

TEST(cHeightmap, QuantizesToTheEditorsRange)
{
    const float heights[] = {-6.0f, 20.0f, 0.0f, 0.5f};
    cHeightmap map(heights, nullptr, 2, 2, 1.0f);
    map.quantizeHeight8bit(-10.0f);
    // The range is -4 to 12 in steps of 16 / 254. 0 lies at step 63.5, is rounded to 64 and
    // becomes 0.0315; 0.5 lies at 71.44 and becomes step 71, 0.4724. What is outside is cut off.
    const float expected[] = {-4.0f, 12.0f, 0.0315f, 0.4724f};
    for (int i = 0; i < 4; i++)
        EXPECT_NEAR(map.getHeightSamples()[i], expected[i], 1e-4f);
}

TEST(cHeightmap, ASegmentMeetsTheFirstGroundOnItsWay)
{
    const struct
    {
        // The segment is an offset from the origin, not an end point: from 5 m up, -6 reaches the
        // ground and -4.9 does not.
        vec3 origin, segment;
        std::optional<vec3> hit;
    } cases[] = {
        {{3, 5, 2.5f}, {0, -6, 0}, vec3{3, 0, 2.5f}},
        {{3, 5, 2.5f}, {0, -4.9f, 0}, {}},
        {{-20, 1, -0.2f}, {40, 0, 0}, vec3{-1, 1, -0.2f}},
        {{20, 1, 0.2f}, {-40, 0, 0}, vec3{1, 1, 0.2f}},
        {{-20, 3, 0}, {40, 0, 1}, {}},
        {{10, 5, 10}, {5, -10, 5}, {}},
    };
    for (const auto& each : cases)
    {
        vec3 hit;
        ASSERT_EQ(peak().checkIntersection(each.origin, each.segment, hit), each.hit.has_value()) << &each - cases;
        // Where no hit is expected, value_or() compares the hit with itself, which gives 0.
        EXPECT_LT(length(hit - each.hit.value_or(hit)), 1e-4f) << &each - cases;
    }
}
