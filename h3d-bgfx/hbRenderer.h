#pragma once

#include "h3d-bgfx/hbMath.h"
#include "h3d-bgfx/hbModules.h"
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
class PipelineResource;
class ShaderResource;
class TextureResource;
struct PipelineCommand;
struct PipelineView;
struct ShaderContext;

/// "Draw what this frustum sees with this shader context into this view."
struct RenderableCommand
{
    bgfx::ViewId view = 0;
    uint32_t context = 0;             // shader context id
    uint32_t frustumMask = 0;         // meets the visibility bits of what is to be drawn
    const LightNode* light = nullptr; // the one it is lit by, if any

    bool draws(const VisibleRenderable& renderable) const { return (renderable.visibility & frustumMask) != 0; }
};

/// What a material comes to in one pass: all that bgfx must be told before a draw. It serves any number of draws of the
/// render in which it was made.
struct MaterialBinding
{
    struct Uniform
    {
        bgfx::UniformHandle handle = BGFX_INVALID_HANDLE;
        Vec4f value;
        const void* array = nullptr; // in place of the value, for more than one
        uint16_t count = 1;
    };
    struct Texture
    {
        uint8_t unit = 0;
        bgfx::UniformHandle sampler = BGFX_INVALID_HANDLE;
        bgfx::TextureHandle texture = BGFX_INVALID_HANDLE;
        uint32_t flags = 0;
    };

    const ShaderCombination* combination = nullptr; // null: nothing can be drawn
    uint64_t state = 0;
    uint32_t targetBlending = 0;
    std::vector<Uniform> uniforms;
    std::vector<Texture> textures;
};

/// Draws the nodes of its type among the visible renderables of the scene.
using RenderFunc = void (*)(const Vec3f& cameraPosition, const RenderableCommand* commands, int count);

/// Shader flags that the drawing code adds to those of the material.
constexpr uint64_t SHADER_FLAG_SKINNING = 0x80000000u;         // _F32_
constexpr uint64_t SHADER_FLAG_DYNAMIC_BATCHING = 0x40000000u; // _F31_
constexpr uint64_t SHADER_FLAG_INSTANCING = 0x20000000u;       // _F30_

/// Turns what a camera sees into draws on bgfx.
///
/// A render runs the stages of the camera's pipeline in order. They open bgfx views, but only record what is to be
/// drawn into them: a `RenderableCommand` each for the picture, the shadow map, every light. Then the scene is tested
/// against the frustums of all commands at once, and the render function of each node type draws its visible nodes for
/// all of them in one pass. Before a draw, `setMaterial` tells bgfx how the surface looks.
class Renderer
{
public:
    Renderer() { _uniforms.fill(BGFX_INVALID_HANDLE); }
    ~Renderer();

    bool init();             // makes the GPU objects
    void reset(bool before); // forgets them, or makes them anew

    void registerRenderFunc(int nodeType, RenderFunc render, void (*init)(), void (*release)());
    void initRenderers();
    void deinitRenderers();

    /// Runs the camera's pipeline; with owners, only these models and lights take part.
    void render(CameraNode& camera, const NodeSet* owners = nullptr);
    void finalizeFrame();

    // Programs and materials

    /// Compiles and links a program. Lists the uniforms that belong to neither the renderer nor a view: the material's.
    void createShaderComb(const std::string& vertexText, const std::string& fragmentText,
                          ShaderCombination& combination, std::vector<bgfx::UniformHandle>& customUniforms);

    /// Destroys the program, if there is one. The combination is no longer the current one.
    void destroyShaderComb(ShaderCombination& combination);

    /// Sets program, render state, uniforms and textures for the next draw. Values come from the override material, the
    /// material, the light's material, the view and the shader's defaults, in this order. False: nothing can be drawn.
    bool setMaterial(bgfx::ViewId view, MaterialResource* material, MaterialResource* overrideMaterial,
                     uint32_t context, const LightNode* light, uint64_t extraState, uint64_t extraShaderFlags,
                     uint64_t* outState = nullptr);

    // The same in two steps, for who draws much in few materials.
    void bindMaterial(MaterialBinding& binding, bgfx::ViewId view, MaterialResource* material,
                      MaterialResource* overrideMaterial, uint32_t context, const LightNode* light, uint64_t extraState,
                      uint64_t extraShaderFlags);
    bool setMaterial(const MaterialBinding& binding);

    /// Draws with the program of the last successful `setMaterial` and counts it in the statistics.
    void submit(bgfx::ViewId view, uint32_t sortKey, uint32_t indexCount, uint8_t discarded = BGFX_DISCARD_ALL)
    {
        bgfx::submit(view, _combination->program, sortKey, discarded);
        Modules::_statManager->countDraw((indexCount + 1) / 3);
    }

    /// Covers the current view with a material.
    void drawFSQuad(MaterialResource* material, uint32_t context);

    // What a view offers to all materials drawn in it, until the end of the render. For views 0 to 31.

    void bindViewSampler(bgfx::ViewId view, bgfx::UniformHandle sampler, TextureResource* texture);
    void bindViewSampler(bgfx::ViewId view, bgfx::UniformHandle sampler, bgfx::FrameBufferHandle frameBuffer,
                         int attachment);
    void bindViewUniform(bgfx::ViewId view, bgfx::UniformHandle uniform, const Vec4f& value);

    // The shadow map: one depth texture, in which the cascades of the light lie side by side

    static bool hasDepthTextures(); // that can be drawn into and compared with
    bool createShadowFB(int width, int height);
    void releaseShadowFB();
    bgfx::FrameBufferHandle getShadowFB() const { return _shadowFB; }

    /// Projections are built for depths from -1 to 1; some graphics devices want 0 to 1.
    static Matrix4f toDeviceDepth(const Matrix4f& projection);

    // Pixels of what the current view draws into, for a registered pipeline command.
    int getTargetWidth() const { return _viewRect.width; }
    int getTargetHeight() const { return _viewRect.height; }

    const ShaderCombination* getCurrentCombination() const { return _combination; }
    const CameraNode* getCurrentCamera() const { return _camera; }                  // null outside `render`
    bgfx::IndexBufferHandle getQuadIndexBuffer() const { return _quadIndexBuffer; } // 2048 quads, two triangles each

private:
    static constexpr int MAX_BOUND_VIEWS = 32;
    static constexpr int MAX_CASCADES = 4;
    static constexpr int MAX_GRID_LIGHTS = 32;
    static constexpr int GRID_SIZE = 64; // cells along each side of the light grid

    struct RenderFuncListItem
    {
        int nodeType = 0;
        RenderFunc render = nullptr;
        void (*init)() = nullptr;
        void (*release)() = nullptr;
    };
    struct ViewSamplerBinding
    {
        bgfx::UniformHandle sampler = BGFX_INVALID_HANDLE;
        TextureResource* texture = nullptr; // null: an attachment of the frame buffer
        bgfx::FrameBufferHandle frameBuffer = BGFX_INVALID_HANDLE;
        int attachment = 0;
    };
    struct ViewUniformBinding
    {
        bgfx::UniformHandle uniform = BGFX_INVALID_HANDLE;
        Vec4f value;
    };
    struct ViewBindings
    {
        std::vector<ViewSamplerBinding> samplers;
        std::vector<ViewUniformBinding> uniforms;
    };
    struct Rect
    {
        int x = 0, y = 0, width = 0, height = 0;
    };
    enum eUniform
    {
        Color,
        LightPos,
        LightDir,
        LightColor,
        Lights,
        ShadowSplitDists,
        ShadowMats,
        ShadowMapSize,
        ShadowCascadeTransforms,
        ShadowBias,
        ShadowBiasScale,
        ShadowMap,
        LightMaskMap,
        UniformCount,
    };

    void createShapes();
    void releaseGpuObjects();

    // A render, step by step
    void collectFrustums(const PipelineResource& pipeline, const NodeSet* owners);
    void setupView(const PipelineResource& pipeline, const PipelineView& stage);
    void setupViewClear(const PipelineView& stage);
    void runCommand(const PipelineResource& pipeline, const PipelineCommand& command);
    void setGlobalMaterial(const MaterialResource& material);
    const LightNode* findDirectionalLight() const; // the first one that is visible
    void addRenderableCommand(uint32_t context, int frustum, const LightNode* light);
    void advanceView() { _view = uint8_t(_view + 1); }

    // Materials
    struct MaterialChain;
    void bindUniforms(MaterialBinding& binding, bgfx::ViewId view, const MaterialChain& materials) const;
    void bindSamplers(MaterialBinding& binding, bgfx::ViewId view, const MaterialChain& materials) const;
    void commitGeneralUniforms(MaterialBinding& binding, const LightNode& light) const;
    bool hasShadowMap(const LightNode& light) const;
    MaterialBinding::Texture setupShadowSampler(const LightNode& light) const;
    const ViewSamplerBinding* findViewSampler(bgfx::ViewId view, bgfx::UniformHandle sampler) const;
    void bindViewSampler(bgfx::ViewId view, const ViewSamplerBinding& binding);
    void clearViewUniformsAndSamplers();

    // Light passes and the light grid
    void drawForwardLightLoop(uint32_t context);
    void generateLightData(bool debugDraw);
    void setLightRecord(int index, const LightNode& light);
    static void markLightCells(const LightNode& light, uint32_t bit, const Vec3f& origin, float cell, uint32_t* cells);
    void drawAABB(const BoundingBox& box);

    // Shadow maps
    void setSplitPlanes(const LightNode& light);
    Frustum calcSplitFrustum(float near, float far) const; // what the camera sees between two distances
    void setShadowProjection(const LightNode& light, const Matrix4f& projection);
    // Both answer with the planes around all that can cast a shadow into the picture. The second one prepares the
    // shadow map that `drawShadowMap` draws.
    std::array<Plane, 6> calcCasterPlanes(const Frustum& shadowed, const LightNode& light) const;
    std::array<Plane, 6> generateShadowFrustums(const LightNode& light);
    void drawShadowMap();
    void generateShadowMap(int mapWidth, int mapHeight);
    void setCascadeTransform(int cascade, int count, const Matrix4f& projection);
    void setupShadowView(const LightNode& light, const Matrix4f& projection, const Rect& rect, const Rect& scissor);

    std::vector<RenderFuncListItem> _renderFuncs;

    // The render that is going on
    CameraNode* _camera = nullptr;
    bgfx::ViewId _view = 0;
    Rect _viewRect; // of the current view, in pixels from the top left corner
    sFrustumList _frustums;
    std::vector<RenderableCommand> _commands;
    std::array<ViewBindings, MAX_BOUND_VIEWS> _viewBindings;
    std::vector<std::array<float, 4>> _clearColors; // bgfx's palette, as far as it is in use this frame

    MaterialBinding _binding;                        // of the last single draw, kept for its memory
    const ShaderCombination* _combination = nullptr; // of the last successful setMaterial
    ShaderCombination _debugCombination;             // one colour, for debug shapes

    // Shadows
    bgfx::FrameBufferHandle _shadowFB = BGFX_INVALID_HANDLE;
    int _shadowMapWidth = 0, _shadowMapHeight = 0;
    bgfx::TextureHandle _defaultShadowMap = BGFX_INVALID_HANDLE;       // nothing lies in shadow
    std::array<float, MAX_CASCADES + 1> _splitPlanes = {};             // where the cascades begin and end
    Matrix4f _shadowProjMat;                                           // from the light's view into cascade 0
    Matrix4f _shadowMat;                                               // from the world into its texture
    std::array<Vec4f, 2 * (MAX_CASCADES - 1)> _cascadeTransforms = {}; // scale and offset from cascade 0 to the others

    // The light grid: which of the nearest lights touch which cell of the ground plan
    std::array<Vec4f, 3 * MAX_GRID_LIGHTS + 1> _lightData = {}; // three vectors a light, then the grid's place
    bgfx::TextureHandle _lightGrid = BGFX_INVALID_HANDLE;

    // Built-in shapes
    bgfx::VertexLayout _positionLayout;
    bgfx::VertexBufferHandle _fullScreenTriangle = BGFX_INVALID_HANDLE;
    bgfx::VertexBufferHandle _boxVertices = BGFX_INVALID_HANDLE;
    bgfx::IndexBufferHandle _boxIndices = BGFX_INVALID_HANDLE;
    bgfx::IndexBufferHandle _quadIndexBuffer = BGFX_INVALID_HANDLE;

    std::array<bgfx::UniformHandle, UniformCount> _uniforms;
};

} // namespace h3dBgfx
