/*
 * Renders small scenes from straight above and judges the pipelines by the brightness of the
 * ground and the number of batches. Each shadow test sets the detail, then adds camera, sun,
 * ground and a container before it draws. With the sun in the east at 45 degrees, shadows fall
 * towards negative x. Places are given in metres of the world and turned into pixels by
 * getBrightness.
 */
#include "tests/h3d-bgfx/SceneFixture.h"

#include <cmath>

using namespace h3dBgfx;

namespace
{

/// The game's pipelines, seen from straight above.
class GamePipelines : public SceneFixture
{
protected:
    static constexpr float HEIGHT = 30.0f;

    // Turned by -90 degrees about x, the camera looks straight down on the origin, which
    // getBrightness takes as the centre of the picture.
    int addCameraAbove(const std::string& pipeline)
    {
        const int camera = addCamera(pipeline);
        h3dSetNodeTransform(camera, 0, HEIGHT, 0, -90, 0, 0, 1, 1, 1);
        return camera;
    }

    /// The brightness of the ground at a place in the world.
    int getBrightness(const sPicture& picture, float x, float z) const
    {
        // Half the picture's height shows 30 * tan(22.5°), about 12.4 metres of ground. A picture
        // 240 pixels high would have 120 / 12.4, about 9.7 pixels a metre. This holds at height 0
        // only, and x and z must lie inside the picture.
        const float perMetre = 0.5f * float(picture.height) / (HEIGHT * std::tan(22.5f * DEG_TO_RAD));
        const sPicture::sPixel pixel = picture.at(int(0.5f * float(picture.width) + x * perMetre),
                                                  int(0.5f * float(picture.height) + z * perMetre));
        return pixel.r + pixel.g + pixel.b;
    }
};

} // namespace

TEST_F(GamePipelines, TheShadowFallsAwayFromTheSunAndFollowsItsOwner)
{
    setDetail(3);
    const int camera = addCameraAbove("forward.pipeline");
    addSun(45, -90); // in the east, along x
    addGround(40);
    const int box = addModel("models/Resources/container.h3d", -5, 1, 0);

    const sPicture before = draw(camera);
    // A place off the line of the container, in the light before and after the move, gives the
    // measure for the others.
    const int lit = getBrightness(before, 5, 5);
    EXPECT_GT(lit, 300);
    // The container stands at x = -5: its east side is in the light and the ground to the west is
    // in shadow.
    EXPECT_NEAR(getBrightness(before, -3.5f, 0), lit, 20);
    EXPECT_LT(getBrightness(before, -6.5f, 0), lit * 2 / 3);

    h3dSetNodeTransform(box, 5, 1, 0, 0, 0, 0, 1, 1, 1);
    const sPicture after = draw(camera);
    // The old shadow must be gone and a new one must lie west of x = 5.
    EXPECT_NEAR(getBrightness(after, -6.5f, 0), lit, 20);
    EXPECT_LT(getBrightness(after, 3.5f, 0), lit * 2 / 3);
}

TEST_F(GamePipelines, ShadowsEndOnTheLowestThingThatCanLieInOne)
{
    setDetail(3);
    const int camera = addCameraAbove("forward.pipeline");
    addSun(45, -90); // in the east, along x
    addGround(40);
    addModel("models/Resources/container.h3d", 25, 1, 0); // throws its shadow short of the picture
    // Reading with true sets the counter back, so the second reading holds the batches of this one
    // draw.
    const auto countDraws = [&] {
        h3dGetStat(EngineStats::BatchCount, true);
        draw(camera);
        return h3dGetStat(EngineStats::BatchCount, true);
    };
    const float before = countDraws();
    // At 45 degrees a shadow moves a metre west for each metre it falls. From (25, 1) it reaches
    // the ground at x = 24, outside the picture, but at the coin's depth of -25 it would be at x =
    // -1. A coin that can lie in shadow therefore adds the container's batch to its own two.
    for (const auto& [flag, more] : {std::pair{SceneNodeFlags::SkipLightPass, 2},
                                     {SceneNodeFlags::SkipCulling, 2},
                                     {SceneNodeFlags::Enum(0), 3}}) // the last one brings the container in
    {
        const int deep = addModel("models/Resources/coin.h3d", 0, -25, 0);
        h3dSetNodeFlags(deep, flag, true);
        EXPECT_EQ(countDraws() - before, float(more)) << "flag " << flag;
        // Without this the next round would be counted with two coins.
        h3dRemoveNode(deep);
    }
}

TEST_F(GamePipelines, AnOrdinaryViewCanDrawTheShadowMap)
{
    setDetail(3);
    const int pipeline = h3dAddResource(ResourceTypes::Pipeline, "plain", 0);
    // The view that draws the shadow map stands before the one whose light pass uses it.
    const std::string text = "View Shadows { DrawShadowMap { context = SHADOWMAP } } "
                             "View Scene { Clear { color = true depth = true } "
                             "SetUniformsAndSamplers { material = renderWorldGlobal.material } "
                             "DrawRenderable { context = GEOMETRY useFirstLight = true } }";
    ASSERT_TRUE(h3dLoadResource(pipeline, text.data(), int(text.size())));
    const int camera = addCameraAbove("plain");
    addSun(45, -90);
    addGround(40);
    addModel("models/Resources/container.h3d", -5, 1, 0);

    const sPicture picture = draw(camera);
    const int lit = getBrightness(picture, 5, 5);
    EXPECT_GT(lit, 300);
    EXPECT_LT(getBrightness(picture, -6.5f, 0), lit * 2 / 3);
}

TEST_F(GamePipelines, TheBenchmarkFillsTheScreen25Times)
{
    const int camera = addCameraAbove("benchmark.pipeline");
    draw(camera);
    // There is nothing in the scene but the camera, so all these batches come from the pipeline
    // itself.
    EXPECT_EQ(h3dGetStat(EngineStats::BatchCount, true), 25.0f);
    EXPECT_EQ(takeErrors(), std::vector<std::string>());
}
