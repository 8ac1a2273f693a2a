#pragma once

#include "h3d-bgfx/hbMath.h"
#include "h3d-bgfx/hbScene.h"
#include "h3d-bgfx/hbShaderCombination.h"

#include <bgfx/bgfx.h>

#include <array>
#include <cstdint>
#include <string>
#include <vector>

namespace h3dBgfx
{

class CameraNode;
class LightNode;
class MaterialResource;
class TextureResource;
struct PipelineCommand;
struct PipelineView;

/// "Draw what this frustum sees with this shader context into this view." Pipeline stages only record commands; each
/// node type's render function then draws its visible nodes for all of them in one pass.
struct RenderableCommand
{
    bgfx::ViewId view = 0;
    uint32_t context = 0;             // shader context id
    uint32_t frustumMask = 0;         // meets the visibility bits of what is to be drawn
    const LightNode* light = nullptr; // the one it is lit by, if any

    bool draws(const VisibleRenderable& renderable) const { return (renderable.visibility & frustumMask) != 0; }
};

/// Draws the nodes of its type among the visible renderables of the scene.
using RenderFunc = void (*)(const Vec3f& cameraPosition, const RenderableCommand* commands, int count);

/// Shader flags that the drawing code adds to those of the material.
constexpr uint64_t shaderFlagSkinning = 0x80000000u;        // _F32_
constexpr uint64_t shaderFlagDynamicBatching = 0x40000000u; // _F31_
constexpr uint64_t shaderFlagInstancing = 0x20000000u;      // _F30_

/// Runs the pipeline of a camera on bgfx: views, lights, shadow maps, and the binding of materials to draws.
class Renderer
{
public:
    Renderer();
    ~Renderer();

    bool init(); // makes the GPU objects; again after every graphics reset
    void reset(bool before);

    void registerRenderFunc(int nodeType, RenderFunc render, void (*init)(), void (*release)());
    void initRenderers();

    /// Compiles and links a program. Lists the uniforms that belong to neither the renderer nor a view: the material's.
    void createShaderComb(const std::string& vertexText, const std::string& fragmentText,
                          ShaderCombination& combination, std::vector<bgfx::UniformHandle>& customUniforms);

    /// Sets program, render state, uniforms and textures for the next draw. Values come from the override material, the
    /// material, the light's material, the view and the shader's defaults, in this order. False: nothing can be drawn.
    bool setMaterial(bgfx::ViewId view, MaterialResource* material, MaterialResource* overrideMaterial,
                     uint32_t context, const LightNode* light, uint64_t extraState, uint64_t extraShaderFlags,
                     uint64_t* outState = nullptr);

    /// Draws with the program of the last successful `setMaterial` and counts it in the statistics.
    void submit(bgfx::ViewId view, uint32_t sortKey, uint32_t indexCount);

    // What a view offers to all materials drawn in it. Gone after the render.
    void bindViewSampler(bgfx::ViewId view, bgfx::UniformHandle sampler, TextureResource* texture);
    void bindViewSampler(bgfx::ViewId view, bgfx::UniformHandle sampler, bgfx::FrameBufferHandle frameBuffer,
                         int attachment);
    void bindViewUniform(bgfx::ViewId view, bgfx::UniformHandle uniform, const float* values, int count);

    /// Indices of 2048 quads, two triangles each, for what is built of quads.
    bgfx::IndexBufferHandle getQuadIndexBuffer() const;
    bgfx::FrameBufferHandle getShadowFB() const;
    const ShaderCombination* getCurrentCombination() const;
    const CameraNode* getCurrentCamera() const; // only during `render`
};

/// Equal but for ASCII letter case.
bool isEqual(const char* a, const char* b);

} // namespace h3dBgfx
