/*
 * Compares the lights and shadow casters that the renderer picks with a slow search for points
 * that are lit or shaded in view. What the search finds must have been picked. The reverse is not
 * required object by object, since samples can miss, but the totals at the end limit how much may
 * be picked in vain. Both tests take fixed random numbers and 20 camera positions.
 */
#include "h3d-bgfx/hbLight.h"

#include "h3d-bgfx/hbCamera.h"
#include "tests/h3d-bgfx/SceneFixture.h"

#include <algorithm>
#include <random>

using namespace h3dBgfx;

namespace
{

class Light : public SceneFixture
{
protected:
    Vec3f getRandom(float size)
    {
        std::uniform_real_distribution<float> number(-size, size);
        return {number(mRandom), number(mRandom), number(mRandom)};
    }

    /// Strictly inside, so that rounding doesn't decide.
    static bool contains(const Frustum& frustum, const Vec3f& point)
    {
        return std::ranges::all_of(frustum.planes,
                                   [&](const Plane& plane) { return plane.distanceTo(point) < -0.01f; });
    }

    CameraNode& addCameraAt(const Vec3f& place, float pitch, float yaw)
    {
        const int handle = addCamera();
        h3dSetNodeTransform(handle, place.x, place.y, place.z, pitch, yaw, 0, 1, 1, 1);
        // The new transformation reaches the frustum only with this update. It also places the
        // lights that a test has added before.
        Modules::_sceneManager->updateNodes();
        return *Modules::_sceneManager->resolveHandle<CameraNode>(handle, SceneNodeTypes::Camera);
    }

    std::mt19937 mRandom{4};
};

} // namespace

TEST_F(Light, isCollectedWhenItShinesOnAnythingInView)
{
    constexpr float RADIUS = 12;
    std::vector<LightNode*> lights;
    for (int i = 0; i < 300; i++)
    {
        const int handle = h3dAddLightNode(ROOT, "", 0, "LIGHTING", "");
        const Vec3f place = getRandom(60), turn = getRandom(180);
        h3dSetNodeTransform(handle, place.x, place.y, place.z, turn.x, turn.y, 0, 1, 1, 1);
        h3dSetNodeParamI(handle, H3DLight::TypeI, i % 3);
        // Directional lights get a radius that no distance in the scene comes near; the other two
        // types end at RADIUS.
        h3dSetNodeParamF(handle, H3DLight::RadiusF, 0, i % 3 == H3DLight::Directional ? 1e20f : RADIUS);
        h3dSetNodeParamF(handle, H3DLight::FovF, 0, 70);
        lights.push_back(Modules::_sceneManager->resolveHandle<LightNode>(handle, SceneNodeTypes::Light));
    }
    const auto shinesOn = [&](const LightNode& light, const Vec3f& point) {
        const Vec3f way = point - light.getPosition();
        const float along = dot(way, light.getDirection());
        // The range of a spot light is measured along its axis, so its cone has a flat base. The
        // lower limit also keeps length(way) away from 0 in the division.
        if (light.getParams().type == H3DLight::Spot)
            return along > 0.1f && along < RADIUS && along / length(way) > light.getConeCosine();
        return light.getParams().type == H3DLight::Directional || length(way) < RADIUS;
    };

    int seen = 0, dropped = 0;
    for (int round = 0; round < 20; round++)
    {
        const Vec3f turn = getRandom(180);
        const CameraNode& camera = addCameraAt(getRandom(30), turn.x / 2, turn.y);
        Modules::_visManager->collectLights(camera.getFrustum(), 0, 0);
        const auto& visible = Modules::_visManager->getVisibleLights();
        for (const LightNode* light : lights)
        {
            bool touches = false;
            for (int sample = 0; sample < 200 && !touches; sample++)
            {
                // The cube around the light holds everything within its radius, so samples aren't
                // wasted on places that it can't reach.
                const Vec3f point = light->getPosition() + getRandom(RADIUS);
                touches = shinesOn(*light, point) && contains(camera.getFrustum(), point);
            }
            const bool isCollected =
                std::ranges::any_of(visible, [&](const VisibleLight& other) { return other.light == light; });
            ASSERT_TRUE(isCollected || !touches) << "type " << light->getParams().type;
            // Samples near a directional light say little about where it shines, so this type has
            // to be collected in every round.
            ASSERT_TRUE(isCollected || light->getParams().type != H3DLight::Directional) << "the sun is everywhere";
            seen += touches;
            dropped += !isCollected;
        }
    }
    // Of 6000 pairs of light and camera 2000 are directional and can't be dropped. The limits
    // prove that enough lights were found in view and that enough of the other 4000 were left out.
    EXPECT_GT(seen, 500);
    EXPECT_GT(dropped, 1000);
}

TEST_F(Light, drawsIntoTheShadowMapWhateverShadesSomethingInView)
{
    constexpr float REACH = 60, EXTENSION = 50; // as the sun of the fixture has them
    constexpr uint32_t IN_SHADOW_MAP = 4;       // the third frustum, after the camera's and the one of all casters
    // The shadow map is defined only at level 3, and the level has to be set before the shaders
    // and the pipeline load.
    setDetail(3);
    addGround(200);
    const int sun = addSun(40, 70);
    std::vector<SceneNode*> coins;
    for (int i = 0; i < 500; i++)
    {
        const Vec3f place = getRandom(60);
        // Coins float from 1 to 16 units above the ground, so there is room below them for a
        // shadow.
        const int coin = addModel("models/Resources/coin.h3d", place.x, 1 + std::fabs(place.y) / 4, place.z);
        // The list of renderables is searched for this first child, not for the model node that
        // addModel() returns.
        coins.push_back(Modules::_sceneManager->resolveHandle(h3dGetNodeChild(coin, 0)));
    }
    Modules::_sceneManager->updateNodes();
    const Vec3f toSun = Modules::_sceneManager->resolveHandle<LightNode>(sun, SceneNodeTypes::Light)->getDirection();

    int casters = 0, wasted = 0;
    for (int round = 0; round < 20; round++)
    {
        const Vec3f place = getRandom(30), turn = getRandom(180);
        // The pitch is from -30 to -90 degrees. With 22.5 degrees above the middle of the picture
        // even its upper edge looks at least 7.5 degrees down.
        const float pitch = -30 - std::fabs(turn.x) / 3; // the ground is always in view
        const CameraNode& camera = addCameraAt({place.x, 5 + std::fabs(place.y), place.z}, pitch, turn.y);
        // Rendering fills the list of renderables, so it has to happen before that list is read.
        h3dRender(camera.getHandle());
        mDevice.finishFrame();
        const auto& visible = Modules::_visManager->getVisibleRenderables();
        for (const SceneNode* coin : coins)
        {
            const Vec3f start = coin->getAbsTrans().getTranslation();
            bool shades = false;
            // Follows the light from the centre of the coin away from the sun in steps of half a
            // unit. The coin counts as a caster once a point above the ground is in view and
            // nearer than REACH.
            for (float way = 0; way < EXTENSION && !shades; way += 0.5f)
            {
                const Vec3f shaded = start - toSun * way;
                // The camera looks along its negative Z axis, so the negated z in view space is
                // the depth.
                shades = shaded.y > 0 && contains(camera.getFrustum(), shaded) &&
                         -camera.getViewMat().transformPoint(shaded).z < REACH;
            }
            const bool isDrawn = std::ranges::any_of(visible, [&](const VisibleRenderable& other) {
                return other.node == coin && (other.visibility & IN_SHADOW_MAP);
            });
            ASSERT_TRUE(isDrawn || !shades);
            casters += shades;
            wasted += isDrawn && !shades;
        }
    }
    EXPECT_GT(casters, 300);
    // Coins drawn for nothing must stay below a quarter of the real casters, so drawing all of
    // them into the shadow map would not pass.
    EXPECT_LT(wasted, casters / 4);
}
