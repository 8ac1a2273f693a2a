/*
 * Checks the lightmapper, which holds shadows, decals and lights in lists and draws them into a
 * window around the view. Some tests look at the lists and the window's transform, others at the
 * brightness of the ground in a picture, compared with one taken before the shadows were added.
 */
#include "tests/game/level/terrain/TerrainFixture.h"

class cLightmapperTest : public TerrainFixture
{
protected:
    int addShadow(const vec3& position, float scale = 1.0f)
    {
        const int index = mLightmapper.createProjectedRect(mLightmapper.mShadowCasters, "buggy");
        mLightmapper.updateShadowCaster(index, matrix4(quat(), position, {scale, scale, scale}).m, 1.0f);
        return index;
    }

    // 65 samples 2 m apart, so level ground from -64 to 64.
    void addFlatGround()
    {
        addTerrain(65);
        terrain().create();
    }
};

TEST_F(cLightmapperTest, FreedPlacesAreUsedAgainAndUnknownShapesAreNone)
{
    const int first = addShadow({}), second = addShadow({});
    mLightmapper.destroyProjectedRect(mLightmapper.mShadowCasters, first);
    EXPECT_EQ(addShadow({}), first);
    // The freed place is taken by now, so the list grows at its end.
    EXPECT_EQ(addShadow({}), second + 1);

    const int none = mLightmapper.createDecal("no such shape", 0);
    EXPECT_EQ(none, cLightmapper::NONE);
    // NONE may be passed on like any index; neither call may touch the list.
    mLightmapper.updateDecal(none, {}, {}, 1.0f);
    mLightmapper.destroyProjectedRect(mLightmapper.mDecals, none);
    EXPECT_TRUE(mLightmapper.mDecals.empty());
}

TEST_F(cLightmapperTest, TheWindowHasAMarginAndSurvivesALookAtTheHorizon)
{
    mLightmapper.update({vec2{-10, -10}, {-10, 10}, {10, -10}, {10, 10}});
    // A corner on the horizon is not finite, and the window has to stay as it was. It is 34 wide,
    // the 20 between the corners and 7 on each side.
    mLightmapper.update({vec2{INFINITY, NAN}, {-10, 10}, {10, -10}, {10, 10}});
    const auto [u, v] = mLightmapper.getTransform();
    EXPECT_NEAR(u.y, 1.0f / 34.0f, 1e-6f);
    EXPECT_NEAR(v.x, -1.0f / 34.0f, 1e-6f);
    EXPECT_NEAR(u.z, 0.5f, 1.01f / 384.0f);
    EXPECT_NEAR(v.z, 0.5f, 1.01f / 256.0f);
}

TEST_F(cLightmapperTest, ALargeShadowReachesInFromBeyondTheView)
{
    addFlatGround();
    const sPicture sunny = lookDownOn(0.0f, 0.0f);
    // Its centre is out of view at x = 45, but it reaches 35 m and further inwards. Sorting out
    // shadows by their centre would lose it.
    addShadow({45.0f, 0.0f, 0.0f}, 50.0f);
    const vec3 point = {10.0f, 0.0f, 0.0f};
    EXPECT_LT(lookAt(look(), point).r, lookAt(sunny, point).r - 50);
}

TEST_F(cLightmapperTest, ALightLiftsAShadow)
{
    addFlatGround();
    const sPicture sunny = lookDownOn(0.0f, 0.0f);
    for (int i = 0; i < 1100; i++) // more than one draw holds
        addShadow({});
    EXPECT_LT(lookAt(look(), {}).r, lookAt(sunny, {}).r - 50);

    mLightmapper.mLights.push_back({true, {}, 2.0f, 5.0f, {1.0f, 1.0f, 1.0f}});
    // A light in the same place has to outweigh all 1100 shadows and bring back the sunny ground.
    EXPECT_TRUE(lookAt(look(), {}).isNear(lookAt(sunny, {})));
}
