/*
 * Draws strokes with a cHeightmapTool over a flat grid and reads the heights, textures and plants
 * back from it. A stroke is begin() with the map, move() for each further point and end(); type,
 * amount and smoothing are set on the tool beforehand and stay for the next stroke.
 */
#include "game/level/terrain/cHeightmapTool.h"

#include "tests/support/EngineFixture.h"

#include <ranges>

class cHeightmapToolTest : public EngineFixture
{
protected:
    // About 0.063 m: the 16 m from -4 to 12 in 254 steps.
    static constexpr float STEP = 16.0f / 254.0f; // of the heights after a stroke

    void SetUp() override { mTool->getBrush().setRadius(6.0f); }
    void TearDown() override
    {
        // The brush was made with the render world, so it has to go before the engine does.
        mTool.reset();
        EngineFixture::TearDown();
    }

    // Needs at least one point. The last one is passed to move() and again to end(); a single
    // point gets begin() and end() only.
    void stroke(eHeightmapTool::Enum kind, const std::vector<vec2>& points)
    {
        mTool->setType(kind);
        mTool->begin(&mMap, points.front());
        for (const vec2 point : points | std::views::drop(1))
            mTool->move(point);
        mTool->end(points.back());
    }

    // 33 samples 2 m apart reach from -32 to 32, with sample 16 at 0.
    cHeightmap mMap{nullptr, nullptr, 33, 33, 2.0f};
    std::optional<cHeightmapTool> mTool{std::make_unique<cHeightmapBrush>(mWorld->mRenderWorld.get())};
};

// Within the first stroke the brush of 6 m still covers the origin at x = 2, so the spot rises by
// 1 only. At 20 it has left, and coming back raises the spot again: 1 + 1 + 1 = 3.
TEST_F(cHeightmapToolTest, ASpotRisesOnceUnlessTheBrushHasLeftIt)
{
    stroke(eHeightmapTool::Raise, {{0, 0}, {2, 0}, {0, 0}});
    EXPECT_NEAR(mMap.getHeight(0, 0), 1.0f, STEP);
    EXPECT_NEAR(mMap.getHeight(0, 6), 0.0f, STEP);

    stroke(eHeightmapTool::Raise, {{0, 0}, {20, 0}, {21, 0}, {0, 0}});
    EXPECT_NEAR(mMap.getHeight(0, 0), 3.0f, STEP);
}

TEST_F(cHeightmapToolTest, InvertingWithinAStrokeGoesOnDownwards)
{
    mTool->begin(&mMap, {-20, 0});
    mTool->setInverse(true);
    mTool->move({20, 0});
    EXPECT_NEAR(mMap.getHeight(20, 0), -1.0f, STEP);
}

TEST_F(cHeightmapToolTest, FlattensRoughensAndSmooths)
{
    mTool->mAmount = 3.0f;
    stroke(eHeightmapTool::Flatten, {{-20, 0}, {20, 0}});
    // The stroke is a single move of 40 m, so this shows that the ground between two points is
    // worked on too.
    EXPECT_NEAR(mMap.getHeight(4, 0), 3.0f, STEP);

    const auto roughness = [&] {
        float sum = 0.0f;
        // Row 16 is z = 0, and columns 8 to 24 are x = -16 to 16, all within the stroke.
        for (int column = 8; column < 24; column++)
            sum += std::abs(mMap.getHeightSample(column, 16) - mMap.getHeightSample(column + 1, 16));
        return sum;
    };
    stroke(eHeightmapTool::Roughen, {{-20, 0}, {20, 0}});
    const float rough = roughness();
    EXPECT_GT(rough, 5.0f);

    mTool->mSmoothing = 5.0f;
    stroke(eHeightmapTool::Smooth, {{-20, 0}, {20, 0}, {-20, 0}, {20, 0}});
    EXPECT_LT(roughness(), rough / 2.0f);
}

TEST_F(cHeightmapToolTest, PaintingOverTheEdgeTouchesNoOtherRow)
{
    mTool->mPaintIndex = 9;
    stroke(eHeightmapTool::Paint, {{32, 0}, {32, 40}});
    stroke(eHeightmapTool::Plant, {{32, 0}});
    EXPECT_EQ(mMap.getTexture(31, 31), 9);
    EXPECT_TRUE(mMap.hasVegetation(31, 16));
    // In a grid stored row by row, the cell past the end of one row is the first of the next. A
    // brush at x = 32 hangs over that edge, so column 0 is where a missing limit would show.
    for (int row = 0; row < 32; row++)
        EXPECT_TRUE(mMap.getTileTexture(0, row) == 0 && !mMap.hasVegetation(0, row));
}
