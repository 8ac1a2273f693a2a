#pragma once

#include "h3d-bgfx/hbModules.h"
#include "h3d-bgfx/hbResource.h"
#include "tests/support/GpuFixture.h"

#include <fstream>
#include <iterator>

/// The whole renderer on an offscreen device, new for every test.
class RendererFixture : public GpuFixture
{
protected:
    void SetUp() override { ASSERT_TRUE(h3dBgfx::Modules::init()); }
    void TearDown() override
    {
        h3dBgfx::Modules::release();
        GpuFixture::TearDown();
    }

    /// What the renderer has complained about since the last call.
    static std::vector<std::string> takeErrors()
    {
        std::vector<std::string> errors;
        for (h3dBgfx::LogMessage message; h3dBgfx::Modules::_engineLog->getMessage(message);)
            if (message.level == 1)
                errors.push_back(message.text);
        return errors;
    }

    /// A file of the built content.
    static std::string readAsset(const std::string& name)
    {
        std::ifstream file("assets/" + name, std::ios::binary);
        EXPECT_TRUE(file) << name;
        return {std::istreambuf_iterator<char>(file), {}};
    }
};
