/*
 * Renders particle effects and compares pictures to see whether, where and how long they show. The
 * fixture draws the scene once before a test adds anything, and findEffect later counts the pixels
 * that differ from that picture and averages their positions. Particles move only in run, so two
 * drawings without a run between them show the same moment and can be compared exactly. Other
 * tests cover clipping boxes, a lost graphics device and unusable resources.
 */
#include "engine/io/cFileManager.h"
#include "engine/io/cPackage.h"
#include "tests/engine/render/EffectFixture.h"

#include <cmath>

using namespace h3dBgfx;

namespace
{

/// One emitter in the middle of an empty picture, seen from 20 m away.
class Effects : public EffectFixture
{
protected:
    void SetUp() override
    {
        EffectFixture::SetUp();
        mCamera = addCamera();
        h3dSetNodeTransform(mCamera, 0, 0, 20, 0, 0, 0, 1, 1, 1);
        // Has to be drawn before any effect exists, since findEffect takes whatever differs from
        // it for the effect.
        mEmpty = draw(mCamera);
    }

    struct sSpot
    {
        int pixels = 0;           // that differ from the empty picture
        float x = 0.0f, y = 0.0f; // their centre
    };
    sSpot findEffect()
    {
        const sPicture picture = draw(mCamera);
        sSpot spot;
        for (int y = 0; y < picture.height; y++)
            for (int x = 0; x < picture.width; x++)
                if (!picture.at(x, y).isNear(mEmpty.at(x, y)))
                {
                    spot.pixels++;
                    spot.x += float(x);
                    spot.y += float(y);
                }
        // With no differing pixel the sums are divided by 1 instead of 0, which leaves the centre
        // at 0, 0. The position means something only when pixels isn't 0.
        spot.x /= float(std::max(spot.pixels, 1));
        spot.y /= float(std::max(spot.pixels, 1));
        return spot;
    }

    int mCamera = 0;
    sPicture mEmpty;
};

} // namespace

TEST_F(Effects, SmokeFromThePackageRisesWhereItIsPutAndEnds)
{
    Zelk::cFileManager files;
    files.loadPackage("wreckhaven.obb", Zelk::ePackageMode::HeaderInMemory);
    const auto file = files.load("particles/smoke.pyro");
    const int resource = h3dAddResource(H3DEXTPyro::RESOURCE_TYPE, "particles/smoke.pyro", 0);
    // The resource is filled from the package under the name that addEffect asks for below, so the
    // node plays the packed data.
    ASSERT_TRUE(h3dLoadResource(resource, file->getData(), int(file->getSize())));

    const int smoke = addEffect("particles/smoke.pyro", 4.0f, -2.0f, 0.0f);
    run(smoke, 2.0f);
    const sSpot spot = findEffect();
    // The 120 pixels of half the picture's height show 20 * tan 22.5 = 8.28 m at this distance,
    // which makes about 14.5 pixels a metre. An emitter 4 m to the right is therefore expected
    // near x = 160 + 58 = 218.
    const float pixelsAMetre = 120.0f / (20.0f * std::tan(22.5f * DEG_TO_RAD));
    EXPECT_GT(spot.pixels, 100);
    EXPECT_NEAR(spot.x, 160.0f + 4.0f * pixelsAMetre, 0.5f * pixelsAMetre);
    EXPECT_NEAR(spot.y, 120.0f, pixelsAMetre); // it has risen by 2 m

    h3dSetNodeParamI(smoke, H3DEXTPyro::EmittingI, 0);
    run(smoke, 0.6f);
    EXPECT_GT(findEffect().pixels, 0); // what flies lives on
    run(smoke, 1.3f);
    EXPECT_EQ(h3dGetNodeParamI(smoke, H3DEXTPyro::HasParticlesI), 0);
    EXPECT_EQ(findEffect().pixels, 0);
    h3dRemoveResource(resource);
}

TEST_F(Effects, HideBehindAWall)
{
    const int smoke = addEffect("particles/smoke.pyro", 0.0f, 0.0f, -5.0f);
    run(smoke, 1.0f);
    EXPECT_GT(findEffect().pixels, 0);

    const int wall = addGround(10.0f);
    h3dSetNodeTransform(wall, 0, 0, 0, 90, 0, 0, 1, 1, 1);
    // The wall stands at z = 0, between the camera and the smoke at z = -5. If hiding the smoke
    // changes no pixel, the wall had covered all of it.
    const sPicture before = draw(mCamera);
    h3dSetNodeFlags(smoke, SceneNodeFlags::SkipDraw, false);
    EXPECT_EQ(draw(mCamera), before);
}

TEST_F(Effects, FlagsWorldsAndBoxesHideThem)
{
    const int smoke = addEffect("particles/smoke.pyro");
    run(smoke, 1.0f);
    // No time passes after this, so the particles stand still and exactly this number has to come
    // back once the node is visible again.
    const int seen = findEffect().pixels;
    EXPECT_GT(seen, 0);

    h3dSetNodeFlags(smoke, SceneNodeFlags::SkipDraw, false);
    EXPECT_EQ(findEffect().pixels, 0);
    h3dSetNodeFlags(smoke, 0, false);
    h3dSetNodeWorld(smoke, 3);
    EXPECT_EQ(findEffect().pixels, 0);
    h3dSetNodeWorld(smoke, 0);
    EXPECT_EQ(findEffect().pixels, seen);

    // Only the x half size is set. With the node at x = 10 the box reaches from 10 - 3 = 7 to 13,
    // while its upper y edge keeps the half size of 5.
    h3dSetNodeParamF(smoke, H3DEXTPyro::BoxHalfSizeF3, 0, 3.0f);
    h3dSetNodeTransform(smoke, 10, 0, 0, 0, 0, 0, 1, 1, 1);
    float box[6];
    h3dGetNodeAABB(smoke, &box[0], &box[1], &box[2], &box[3], &box[4], &box[5], false);
    EXPECT_FLOAT_EQ(box[0], 7.0f);
    EXPECT_FLOAT_EQ(box[3], 13.0f);
    EXPECT_FLOAT_EQ(box[4], 5.0f);
}

TEST_F(Effects, LookTheSameAfterALostDevice)
{
    run(addEffect("particles/carexplode.pyro"), 0.4f); // blocks and glowing sparks
    const sPicture before = draw(mCamera);
    EXPECT_NE(before, mEmpty);

    // The engine is told before the device goes and again when the new one is there. Resources
    // have to be loaded anew before the next drawing.
    h3dHandleBgfxReset(true);
    mDevice.loseContext();
    h3dHandleBgfxReset(false);
    loadPending();
    EXPECT_EQ(draw(mCamera), before);
}

TEST_F(Effects, FlyInTheDirectionThatIsSet)
{
    const int smoke = addEffect("particles/splash.pyro");
    const auto aim = [smoke](float x, float y, float z) {
        for (int i = 0; i < 3; i++)
            h3dSetNodeParamF(smoke, H3DEXTPyro::DirectionF3, i, std::array{x, y, z}[size_t(i)]);
    };
    aim(5.0f, 0.0f, 0.0f);
    run(smoke, 1.0f);
    const float right = findEffect().x;
    EXPECT_GT(right, 165.0f);
    // A zero vector has no direction, so the effect is to go on as before instead of falling back
    // to another one.
    aim(0.0f, 0.0f, 0.0f); // says nothing
    run(smoke, 1.0f);
    EXPECT_NEAR(findEffect().x, right, 6.0f);
    aim(-1.0f, 0.0f, 0.0f);
    run(smoke, 1.0f);
    // The picture's centre is at x = 160, so the limits of 165 and 155 ask for 5 pixels to the
    // right or left of it.
    EXPECT_LT(findEffect().x, 155.0f);

    h3dSetNodeParamF(smoke, H3DEXTPyro::ScaleF, 0, 0.0f);
    run(smoke, 1.0f);
    EXPECT_EQ(findEffect().pixels, 0);
    // An effect that was scaled to nothing has to recover, so a scale of 0 must leave no lasting
    // damage.
    h3dSetNodeParamF(smoke, H3DEXTPyro::ScaleF, 0, 2.0f);
    run(smoke, 1.0f);
    EXPECT_FLOAT_EQ(h3dGetNodeParamF(smoke, H3DEXTPyro::ScaleF, 0), 2.0f);
    EXPECT_GT(findEffect().pixels, 0);
}

TEST_F(Effects, BadFilesAndHandlesGiveNothing)
{
    const int material = load(ResourceTypes::Material, "particle.material");
    const int broken = h3dAddResource(H3DEXTPyro::RESOURCE_TYPE, "broken", 0);
    EXPECT_FALSE(h3dLoadResource(broken, "no effect", 9));
    EXPECT_EQ(takeErrors(), std::vector<std::string>{"Pyro resource 'broken': Invalid file"});

    // Wrong types give no node: first a material stands in for the effect, then an effect for the
    // material.
    EXPECT_EQ(h3dextAddPyroNode(ROOT, "", material, nullptr, material), 0);
    EXPECT_EQ(h3dextAddPyroNode(ROOT, "", broken, nullptr, broken), 0);
    // A resource whose loading failed still has the right type, so the node is created; it simply
    // has nothing to emit.
    const int empty = h3dextAddPyroNode(ROOT, "", broken, nullptr, material);
    EXPECT_NE(empty, 0);
    run(empty, 0.1f);
    EXPECT_EQ(findEffect().pixels, 0);
}
