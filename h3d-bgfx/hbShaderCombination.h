#pragma once

#include <bgfx/bgfx.h>

#include <cstdint>
#include <vector>

namespace h3dBgfx
{

// Texture stages that materials leave to the renderer.
constexpr uint8_t SHADOW_MAP_UNIT = 7;
constexpr uint8_t LIGHT_MASK_UNIT = 10;

/// One compiled GPU program with what must be set before it draws. A shader has one for every set of its flags in use.
struct ShaderCombination
{
    /// The built-in light and shadow uniforms that the program reads.
    enum eBuiltin : uint32_t
    {
        LightPos = 0x1,
        LightDir = 0x2,
        LightColor = 0x4,
        ShadowSplitDists = 0x8,
        ShadowMats = 0x10,
        ShadowMapSize = 0x20,
        ShadowBias = 0x40,
        ShadowMap = 0x80,
        Lights = 0x100,
        LightMaskMap = 0x200,
        ShadowCascadeTransforms = 0x400,
    };

    struct UniformIndexPair
    {
        bgfx::UniformHandle handle = BGFX_INVALID_HANDLE;
        uint32_t index = 0; // into the shader's samplers or uniforms
    };

    uint64_t mask = 0; // the shader flags that the program was compiled with
    bgfx::ProgramHandle program = BGFX_INVALID_HANDLE;
    uint32_t builtins = 0; // eBuiltin bits
    std::vector<UniformIndexPair> samplers;
    std::vector<UniformIndexPair> uniforms;
    std::vector<bgfx::UniformHandle> viewUniforms; // bound by view, not by material
};

} // namespace h3dBgfx
