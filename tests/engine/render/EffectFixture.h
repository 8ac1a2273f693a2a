/*
 * Adds the particle extension to the scene fixture, places effects with their material and
 * advances one effect at a time, independent of the clock.
 */
#pragma once

#include "engine/render/ExtPyro.h"
#include "engine/render/h3dext.h"
#include "tests/h3d-bgfx/SceneFixture.h"

/// A scene with particle effects.
class EffectFixture : public SceneFixture
{
protected:
    void SetUp() override
    {
        SceneFixture::SetUp();
        ASSERT_TRUE(h3dBgfx::Modules::_extensionManager->installExtension(std::make_unique<h3dPyro::ExtPyro>()));
    }

    static int addEffect(const std::string& file, float x = 0.0f, float y = 0.0f, float z = 0.0f)
    {
        const int node = h3dextAddPyroNode(ROOT, "", load(H3DEXTPyro::RESOURCE_TYPE, file), nullptr,
                                           load(h3dBgfx::ResourceTypes::Material, "particle.material"));
        // Zero is the handle of no node, which is what a failed creation returns.
        EXPECT_NE(node, 0);
        h3dSetNodeTransform(node, x, y, z, 0.0f, 0.0f, 0.0f, 1.0f, 1.0f, 1.0f);
        return node;
    }

    static void run(int effect, float seconds)
    {
        constexpr float STEP = 1.0f / 64.0f; // adds up without rounding
        // A time that isn't a multiple of 1/64 s is rounded up: 0.6 s take 39 steps, or about 0.61
        // s.
        for (float time = 0.0f; time < seconds; time += STEP)
            h3dextUpdatePyro(effect, STEP);
    }
};
