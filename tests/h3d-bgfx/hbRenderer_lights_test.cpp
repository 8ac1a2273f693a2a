/*
 * Draws a ground plane through small pipelines and compares pixels with values worked out by hand
 * or from the light nodes. `SetUp()` gives the ground a material whose shader shows nothing but
 * light or shadow, so a pixel tells what the light data says at that place. A test adds lamps and
 * patches, puts a camera with its own pipeline above them, draws, and finds world places in the
 * picture by `getPixelsPerMetre()`. The last tests look at visible lights, light volumes, the
 * shadow buffer and camera targets instead.
 */
#include "h3d-bgfx/hbCamera.h"
#include "h3d-bgfx/hbLight.h"
#include "h3d-bgfx/hbRenderer.h"
#include "tests/h3d-bgfx/SceneFixture.h"

#include <algorithm>
#include <cmath>
#include <random>

using namespace h3dBgfx;

namespace
{

/// Lamps over a plain, seen from straight above. Its shader shows nothing but their light.
class Lamps : public SceneFixture
{
protected:
    static constexpr float HEIGHT = 30.0f;
    // FS_GRID reads three vectors for each of 32 lights: position relative to the camera with the
    // inverse radius in w, colour, and direction with the cone's cosine in w. Vector 96 scales and
    // shifts a place to mask coordinates. A mask channel holds eight lights as bits, so light 13
    // is bit 5 of channel 1. FS_CASCADE gives 1 where the stored depth isn't nearer than the
    // place, less a margin of 0.001. Cascade 0 divides x by the count to stay in the first strip
    // of the map; cascade n above it uses the transform pair at 2n - 2.
    static constexpr const char* LIT_SHADER = R"(
[[PARAMETERS]]
float4 cascade // number, count
[[CONTEXTS]]
context GRID { VertexShader = VS PixelShader = FS_GRID }
context ONE { VertexShader = VS PixelShader = FS_ONE BlendMode = Add }
context CASCADE { VertexShader = VS PixelShader = FS_CASCADE }
context SHADOWMAP { VertexShader = VS PixelShader = FS_SHADOWMAP CullMode = None }
[[VS]]
uniform mat4 u_viewProj;
uniform mat4 u_model[1];
attribute vec3 a_position;
varying highp vec3 v_place;
void main()
{
	vec4 position = u_model[0] * vec4(a_position, 1.0);
	v_place = position.xyz;
	gl_Position = u_viewProj * position;
}
[[FS_GRID]]
uniform highp mat4 u_invView;
uniform highp vec4 u_lights[97];
uniform highp sampler2D s_lightMaskMap;
varying highp vec3 v_place;
void main()
{
	highp vec3 place = v_place - u_invView[3].xyz;
	highp vec4 mask = floor(texture2D(s_lightMaskMap, place.xz * u_lights[96].xy + u_lights[96].zw) * 255.0 + 0.5);
	highp vec3 sum = vec3(0.0);
	for (int i = 0; i < 32; ++i)
	{
		highp vec3 way = place - u_lights[3 * i].xyz;
		highp float part = length(way) * u_lights[3 * i].w;
		bool isMarked = mod(floor(mask[i / 8] / exp2(float(i - i / 8 * 8))), 2.0) > 0.5;
		if (isMarked && part < 1.0 && dot(normalize(way), u_lights[3 * i + 2].xyz) > u_lights[3 * i + 2].w)
			sum += u_lights[3 * i + 1].rgb * (1.0 - part);
	}
	gl_FragColor = vec4(sum, 1.0);
}
[[FS_ONE]]
uniform highp vec4 lightPos;
uniform vec4 lightColor;
varying highp vec3 v_place;
void main()
{
	gl_FragColor = vec4(lightColor.rgb * max(1.0 - length(v_place - lightPos.xyz) / lightPos.w, 0.0), 1.0);
}
[[FS_CASCADE]]
uniform highp mat4 shadowMats;
uniform highp vec4 u_shadowCascadeTransforms[6];
uniform highp sampler2D shadowMap;
uniform vec4 cascade;
varying highp vec3 v_place;
void main()
{
	highp vec4 projected = shadowMats * vec4(v_place, 1.0);
	highp vec3 place = projected.xyz / projected.w;
	int pair = 2 * int(cascade.x) - 2;
	if (pair < 0)
		place.x /= cascade.y;
	else
		place = place * u_shadowCascadeTransforms[pair].xyz + u_shadowCascadeTransforms[pair + 1].xyz;
	gl_FragColor = vec4(step(place.z * 0.5 + 0.499, texture2D(shadowMap, place.xy).x));
}
[[FS_SHADOWMAP]]
void main()
{
	gl_FragColor = vec4(0.0);
}
)";

    void SetUp() override
    {
        SceneFixture::SetUp();
        const std::string material = "Shader = lit.shader";
        const int shader = h3dAddResource(ResourceTypes::Shader, "lit.shader", 0);
        ASSERT_TRUE(h3dLoadResource(shader, LIT_SHADER, int(std::strlen(LIT_SHADER))));
        mLit = h3dAddResource(ResourceTypes::Material, "lit", 0);
        ASSERT_TRUE(h3dLoadResource(mLit, material.data(), int(material.size())));
        mGround = addGround(40);
        h3dSetNodeParamI(h3dGetNodeChild(mGround, 0), H3DMesh::MatResI, mLit);
    }

    /// The ground again, smaller.
    void addPatch(float x, float y, float z, float scale) const
    {
        // Finds the ground's model by name, so `SetUp()` must have added it. The ground reaches 40
        // metres to each side, so a scale of 0.05 leaves 2 metres and 0.1 leaves 4.
        const int patch = h3dAddModel(ROOT, h3dFindResource(ResourceTypes::Model, "ground"));
        h3dSetNodeParamI(h3dGetNodeChild(patch, 0), H3DMesh::MatResI, mLit);
        h3dSetNodeTransform(patch, x, y, z, 0, 0, 0, scale, 1, scale);
    }

    // Turned by -90 degrees about x, the camera looks straight down with -z at the top of the
    // picture. So x grows to the right and z downwards, which `getPixel()` relies on.
    int addCameraAbove(const std::string& name, const std::string& pipeline)
    {
        const int resource = h3dAddResource(ResourceTypes::Pipeline, name.c_str(), 0);
        EXPECT_TRUE(h3dLoadResource(resource, pipeline.data(), int(pipeline.size())));
        const int camera = addCamera(name);
        h3dSetNodeTransform(camera, 0, HEIGHT, 0, -90, 0, 0, 1, 1, 1);
        return camera;
    }

    static const LightNode& addLamp(int type, const Vec3f& place, float radius, const Vec3f& color)
    {
        const int lamp = h3dAddLightNode(ROOT, "", 0, "", "");
        h3dSetNodeTransform(lamp, place.x, place.y, place.z, -70, 0, 0, 1, 1, 1); // spots shine down
        h3dSetNodeParamI(lamp, H3DLight::TypeI, type);
        h3dSetNodeParamF(lamp, H3DLight::RadiusF, 0, radius);
        h3dSetNodeParamF(lamp, H3DLight::ColorF3, 0, color.x);
        h3dSetNodeParamF(lamp, H3DLight::ColorF3, 1, color.y);
        h3dSetNodeParamF(lamp, H3DLight::ColorF3, 2, color.z);
        return *Modules::_sceneManager->resolveHandle<LightNode>(lamp, SceneNodeTypes::Light);
    }

    // Half the picture's height covers 30 * tan(22.5°), about 12.4 metres, which takes the
    // vertical field of view to be 45 degrees. It holds only for things at height 0; higher ones
    // look larger.
    float getPixelsPerMetre() const
    {
        return 0.5f * float(mDevice.getHeight()) / (HEIGHT * std::tan(22.5f * DEG_TO_RAD));
    }

    /// Of the ground, at a place in the world.
    sPicture::sPixel getPixel(const sPicture& picture, float x, float z) const
    {
        return picture.at(int(0.5f * float(picture.width) + x * getPixelsPerMetre()),
                          int(0.5f * float(picture.height) + z * getPixelsPerMetre()));
    }

    int mLit = 0;
    int mGround = 0;
};

} // namespace

TEST_F(Lamps, TheGridHoldsThe32Nearest)
{
    // The seed is fixed, but the compiler chooses the order in which the arguments of `addLamp()`
    // are evaluated, so the scene can differ between builds. The expected colours are read from
    // the nodes and follow it.
    std::mt19937 random(7);
    const auto pick = [&](float low, float high) { return std::uniform_real_distribution<float>(low, high)(random); };
    std::vector<const LightNode*> lamps;
    for (int i = 0; i < 40; i++)
    {
        lamps.push_back(&addLamp(i % 3 ? H3DLight::Point : H3DLight::Spot, {pick(-14, 14), pick(1, 4), pick(-10, 10)},
                                 pick(5, 8), {pick(0, 0.5f), pick(0, 0.5f), pick(0, 0.5f)}));
    }
    // It stays out of `lamps`, so its white would spoil the comparison if it got into the grid.
    addLamp(H3DLight::Directional, {}, 1e20f, {1, 1, 1}); // a draw without a light gets no grid, either
    const sPicture picture =
        draw(addCameraAbove("grid", "View Scene { Clear { color = true depth = true } GenerateLightData {} "
                                    "DrawRenderable { context = GRID useFirstLight = true } }"));

    const Vec3f eye{0, HEIGHT, 0};
    // Nearest means nearest to the camera, not to the middle of the ground. Cutting the sorted
    // list at 32 drops the eight farthest.
    std::ranges::sort(lamps, {}, [&](const LightNode* lamp) { return length(lamp->getPosition() - eye); });
    lamps.resize(32);
    int lit = 0;
    for (int y = 5; y < picture.height; y += 10)
    {
        for (int x = 5; x < picture.width; x += 10)
        {
            const Vec3f place{(float(x) + 0.5f - 0.5f * float(picture.width)) / getPixelsPerMetre(), 0,
                              (float(y) + 0.5f - 0.5f * float(picture.height)) / getPixelsPerMetre()};
            Vec3f sum;
            bool isEdge = false; // of a cone, where rounding decides
            for (const LightNode* lamp : lamps)
            {
                const Vec3f way = place - lamp->getPosition();
                const float part = length(way) / lamp->getParams().radius.x;
                const float inside = dot(normalized(way), lamp->getDirection()) - lamp->getConeCosine();
                const bool isSpot = lamp->getParams().type == H3DLight::Spot;
                // A cone ends abruptly, so this close to its cosine a tiny rounding error switches
                // the lamp's whole share on or off. Such pixels aren't compared.
                isEdge |= isSpot && part < 1 && std::fabs(inside) < 0.001f;
                if (part < 1 && (!isSpot || inside > 0))
                    sum += lamp->getParams().color * (1 - part);
            }
            const auto toByte = [](float value) { return int(std::min(value, 1.0f) * 255.0f + 0.5f); };
            const sPicture::sPixel expected{toByte(sum.x), toByte(sum.y), toByte(sum.z)};
            EXPECT_TRUE(isEdge || picture.at(x, y).isNear(expected, 3))
                << x << ", " << y << ": " << picture.at(x, y) << " instead of " << expected;
            lit += sum != Vec3f();
        }
    }
    // Without enough lit samples, a black picture could pass the comparison as well.
    EXPECT_GT(lit, 300);
}

// The middle of each patch lies 1 metre below a lamp of radius 5, so it gets 1 - 1/5 = 0.8 of the
// colour, and 0.8 * 255 = 204. The passes are added up, so light from the wrong lamp would show in
// the other channel.
TEST_F(Lamps, EachHasAPassOfItsOwn)
{
    addLamp(H3DLight::Point, {-8, 1, 0}, 5, {1, 0, 0});
    addLamp(H3DLight::Point, {8, 1, 4}, 5, {0, 0, 1});
    // Each has a patch of ground that the other one doesn't reach.
    h3dRemoveNode(mGround);
    // The patches span x from -12 to -4 and from 4 to 12, while the lamps reach only to -3 and 3
    // on their inner sides.
    addPatch(-8, 0, 0, 0.1f);
    addPatch(8, 0, 4, 0.1f);
    const sPicture picture =
        draw(addCameraAbove("loop", "View Scene { Clear { color = true depth = true colorValue = {0, 0, 0, 1} } "
                                    "DoForwardLightLoop { context = ONE } }"));
    EXPECT_TRUE(getPixel(picture, -8, 0).isNear({204, 0, 0}, 3)) << getPixel(picture, -8, 0);
    EXPECT_TRUE(getPixel(picture, 8, 4).isNear({0, 0, 204}, 3)) << getPixel(picture, 8, 4);
    EXPECT_EQ(h3dGetStat(EngineStats::LightPassCount, true), 2.0f);
}

// Light falling at 45 degrees from the east moves a shadow as far west as its caster is high. The
// patch is 5 metres up at x = -5, so its shadow is centred at x = -10 and covers -12 to -8, with z
// from -2 to 2. The bright samples at x = -13 and z = 3 and -3 lie one metre outside.
TEST_F(Lamps, EveryCascadeHoldsTheShadowsOfItsDistance)
{
    setDetail(3);
    const int sun = addSun(45, -90); // in the east, along x
    h3dSetNodeParamI(sun, H3DLight::ShadowMapCountI, 3);
    h3dSetNodeFlags(mGround, SceneNodeFlags::SkipShadow, true);
    addPatch(-5, 5, 0, 0.05f); // two metres to each side
    const int camera = addCameraAbove("cascades", "ViewGen ShadowMap { context = SHADOWMAP } "
                                                  "View Scene { Clear { color = true depth = true } "
                                                  "GenerateLightData {} "
                                                  "DrawRenderable { context = CASCADE useFirstLight = true } }");
    // Each row puts another cascade over the ground: 30 is below 40 in the first, between 10 and
    // 40 in the second, and between 20 and 40 in the third. The camera looks straight down, so the
    // whole ground has the same depth and falls into one cascade.
    const float splits[][3] = {{40, 50, 60}, {10, 40, 50}, {10, 20, 40}}; // the ground is 30 metres away
    for (int cascade = 0; cascade < 3; cascade++)
    {
        for (int i = 0; i < 3; i++)
            h3dSetNodeParamF(sun, H3DLight::ShadowSplitDistF4, i, splits[cascade][i]);
        // The number has to match the cascade that the splits select, and the count has to match
        // `ShadowMapCountI`.
        h3dSetMaterialUniform(mLit, "cascade", float(cascade), 3, 0, 0, true);
        for (const int stable : {0, 1})
        {
            h3dSetNodeParamI(sun, H3DLight::StabiliseI, stable);
            const sPicture picture = draw(camera);
            EXPECT_EQ(getPixel(picture, -10, 0).r, 0) << cascade << stable;
            for (const auto& [x, z] : {std::pair(-13.0f, 0.0f), {-10, 3}, {-10, -3}, {0, 0}, {14, 8}})
                EXPECT_EQ(getPixel(picture, x, z).r, 255) << cascade << stable << ": " << x << ", " << z;
        }
    }
}

// The patch hangs halfway between lamp and ground, so its shadow is twice as large and twice as
// far from the lamp's axis. Its centre lands at x = 6 - 2 * 6 = -6, and it covers x from -10 to -2
// and z from -4 to 4. The bright samples lie a metre outside, and straight below the lamp.
TEST_F(Lamps, ASpotThrowsShadowsAllAround)
{
    setDetail(3);
    const int lamp = addLamp(H3DLight::Spot, {6, 20, 0}, 40, {1, 1, 1}).getHandle();
    h3dSetNodeTransform(lamp, 6, 20, 0, -90, 0, 0, 1, 1, 1);
    h3dSetNodeParamI(lamp, H3DLight::ShadowMapCountI, 1);
    h3dSetNodeParamStr(lamp, H3DLight::ShadowContextStr, "SHADOWMAP");
    h3dSetNodeFlags(mGround, SceneNodeFlags::SkipShadow, true);
    h3dSetMaterialUniform(mLit, "cascade", 0, 1, 0, 0, true);
    addPatch(0, 10, 0, 0.05f);
    const sPicture picture = draw(addCameraAbove("spot", "View Shadows { DrawShadowMap { context = SHADOWMAP } } "
                                                         "View Scene { Clear { color = true depth = true } "
                                                         "DoForwardLightLoop { context = CASCADE } }"));
    EXPECT_EQ(getPixel(picture, -6, 0).r, 0);
    for (const auto& [x, z] : {std::pair(-11.0f, 0.0f), {-6, 5}, {-6, -5}, {6, 0}})
        EXPECT_EQ(getPixel(picture, x, z).r, 255) << x << ", " << z;
}

// The second pipeline generates no light data, so a list left over from the first camera would
// still hold its lamp.
TEST_F(Lamps, BelongToTheCameraThatSeesThem)
{
    addLamp(H3DLight::Point, {0, 1, 0}, 5, {1, 1, 1});
    draw(addCameraAbove("lit", "View Scene { GenerateLightData {} }"));
    EXPECT_EQ(Modules::_visManager->getVisibleLights().size(), 1u);
    draw(addCameraAbove("dark", "View Scene { DrawRenderable { context = GRID useFirstLight = true } }"));
    EXPECT_TRUE(Modules::_visManager->getVisibleLights().empty());
}

// The volume is read after `updateNodes()` both times. Shining down from the origin, the spot
// hardly reaches above y = 0, but a point of radius 10 needs room up to y = 10.
TEST_F(Lamps, AnyTypeCanBecomeAnother)
{
    const LightNode& lamp = addLamp(H3DLight::Spot, {}, 10, {1, 1, 1});
    Modules::_sceneManager->updateNodes();
    EXPECT_LT(lamp.getVolume().calcAABB().max.y, 5.0f);
    h3dSetNodeParamI(lamp.getHandle(), H3DLight::TypeI, H3DLight::Point);
    Modules::_sceneManager->updateNodes();
    EXPECT_GE(lamp.getVolume().calcAABB().max.y, 10.0f) << "it shines upwards, too";
}

// The view for the shadow map comes last and clears to red. A bgfx view without a frame buffer of
// its own goes to the back buffer, so the red would cover the green unless the view is left out.
TEST_F(Lamps, WithoutAShadowMapNothingIsDrawnIntoIt)
{
    const int camera = addCameraAbove("late", "View Scene { Clear { color = true colorValue = {0, 1, 0, 1} } } "
                                              "View Shadows { Target = FRAMEBUFFER_SHADOWMAP "
                                              "Clear { color = true colorValue = {1, 0, 0, 1} } }");
    Modules::_renderer->releaseShadowFB();
    const sPicture picture = draw(camera);
    EXPECT_TRUE(picture.at(5, 5).isNear({0, 255, 0})) << picture.at(5, 5);
}

// A texture without an image is refused with one error. Once `h3dLoadTexture()` has made an empty
// one of 64 by 64, the same call succeeds.
TEST_F(Lamps, ACameraDrawsIntoTexturesThatAreThere)
{
    const int camera = addCamera();
    const int texture = h3dAddResource(ResourceTypes::Texture, "mirror", ResourceFlags::TexRenderable);
    h3dSetNodeParamI(camera, H3DCamera::OutTexResI, texture);
    EXPECT_TRUE(h3dGetError());
    EXPECT_EQ(takeErrors().size(), 1u);
    EXPECT_TRUE(h3dLoadTexture(texture, 64, 64, 1, 1, ResourceFlags::TexRenderable, nullptr));
    h3dSetNodeParamI(camera, H3DCamera::OutTexResI, texture);
    EXPECT_FALSE(h3dGetError());
    EXPECT_EQ(h3dGetNodeParamI(camera, H3DCamera::OutTexResI), texture);
}
