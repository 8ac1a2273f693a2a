#pragma once

#include "h3d-bgfx/hbResource.h"

#include <bgfx/bgfx.h>

#include <array>

namespace h3dBgfx
{

class MaterialResource;
class Tokenizer;
struct PipelineCommand;

/// A picture to draw into, of a fixed size or one that follows the camera's.
struct PipelineRenderTarget
{
    std::string name;
    bgfx::TextureFormat::Enum format = bgfx::TextureFormat::RGBA8;
    int width = 0; // 0: as the camera's picture; both are scaled
    int height = 0;
    float scale = 1.0f;
    int maxSamples = 0;
    bool depthIsTexture = false; // shaders read the depth
    bool asyncReadBack = false;
    int createdWidth = 0; // in texels
    int createdHeight = 0;
};

struct PipelineTexture : PipelineRenderTarget
{
    bgfx::TextureHandle handle = BGFX_INVALID_HANDLE;
};

/// Has textures of its own, or those of the pipeline that it names.
struct PipelineFrameBuffer : PipelineRenderTarget
{
    std::vector<std::string> textureNames;
    int numColBufs = 1;
    bool depthBuf = false;
    bgfx::FrameBufferHandle handle = BGFX_INVALID_HANDLE;
};

/// Commands that other subsystems add. The parse function reads what follows the keyword, the process function runs the
/// command while its stage draws into a view. Without a parse function "{}" may follow.
using PipelineParseFunc = bool (*)(PipelineCommand& command, Tokenizer& tokens);
using PipelineProcessFunc = void (*)(const PipelineCommand& command, bgfx::ViewId view);

/// One step of a stage. What belongs to a kind stands behind it.
struct PipelineCommand
{
    enum eKind
    {
        BindBuffer,             // renderTarget, bufferIndex, sampler, name
        DrawRenderable,         // context, useFirstLight
        DoForwardLightLoop,     // context
        GenerateLightData,      // debugDraw
        DrawShadowMap,          // context
        DrawQuad,               // material, context
        SetUniform,             // material, name, values
        SetUniformsAndSamplers, // material
        GenerateShadowMap,      // context, mapWidth, mapHeight
        Registered,             // process, and what its parse function has set
    };

    eKind kind = Registered;
    uint32_t context = 0; // shader context id
    SmartResPtr<MaterialResource> material;
    std::string name; // of the uniform or the sampler
    std::array<float, 4> values = {};
    int renderTarget = -1; // as PipelineView::target
    int bufferIndex = 0;
    bgfx::UniformHandle sampler = BGFX_INVALID_HANDLE;
    int mapWidth = 0; // of the shadow map; 0 leaves its size alone
    int mapHeight = 0;
    bool useFirstLight = false; // light the nodes with the first directional light
    bool debugDraw = false;
    PipelineProcessFunc process = nullptr; // may stay null
};

/// A stage: where to draw, and what.
struct PipelineView
{
    static constexpr int CAMERA_TARGET = -1; // the camera's own output
    static constexpr int SHADOW_MAP_TARGET = 0x10000;

    std::string name;
    std::vector<PipelineCommand> commands;
    int target = CAMERA_TARGET; // otherwise an index into the frame buffers
    bool generated = false;     // the command opens its views itself
    uint16_t clearFlags = BGFX_CLEAR_NONE;
    std::array<float, 4> clearColor = {1.0f, 1.0f, 1.0f, 1.0f};
};

/// The content of a pipeline file.
struct PipelineData
{
    std::vector<PipelineTexture> textures;
    std::vector<PipelineFrameBuffer> frameBuffers;
    std::vector<PipelineView> views;
    uint32_t features = 0; // PipelineResource::eFeature bits; those of an earlier text remain

    /// What is wrong with the text, or nothing.
    std::string read(const char* text);
};

/// How a camera's picture comes about: off-screen render targets, and stages that are run in order.
///
///     FrameBuffer SCENE { depthBuf = true }
///     View Scene { Target = SCENE  Clear { color = true depth = true }  DrawRenderable { context = GEOMETRY } }
///     View Final { BindBuffer { sourceRT = SCENE sampler = sceneMap bufIndex = 0 }
///                  DrawQuad { material = postFinal.material context = FINAL } }
class PipelineResource : public Resource
{
public:
    /// What a render must collect before its stages run.
    enum eFeature : uint32_t
    {
        Lights = 0x1,
        CameraFrustum = 0x2,
        LightFrustums = 0x4,
        ShadowFrustums = 0x8,
    };

    PipelineResource(const std::string& name, uint32_t flags);
    ~PipelineResource() override;

    /// A text put in front of all pipelines that are loaded later: the definitions that their conditions test.
    static void setPreamble(const std::string& text) { _preamble = text; }

    /// Must happen before a pipeline with the keyword is loaded. The first command of a name wins.
    static void registerCommand(const std::string& keyword, PipelineParseFunc parse, PipelineProcessFunc process);

    void release() override;
    bool load(const char* data, int size) override;
    void reset(bool before) override;
    int getParamI(int param, int index) override;

    /// Makes the render targets for a camera's picture of this size.
    void resize(int width, int height);

    /// Has bgfx write the screen to a file. False when a frame buffer is named: it takes pictures of none.
    bool getRenderTargetData(const std::string& frameBuffer, const std::string& file) const;

    const std::vector<PipelineView>& getViews() const { return _data.views; }
    uint32_t getFeatures() const { return _data.features; }

    /// Null for the camera's output, the shadow map, and whatever else is no frame buffer of this pipeline.
    const PipelineFrameBuffer* getFrameBuffer(int target) const;

    struct RegisteredCommand
    {
        std::string keyword;
        PipelineParseFunc parse;
        PipelineProcessFunc process;
    };
    static const std::vector<RegisteredCommand>& getRegisteredCommands() { return _registeredCommands; }

private:
    bool raiseError(const std::string& message);
    void createFrameBuffers();
    std::vector<bgfx::TextureHandle> findTextures(PipelineFrameBuffer& buffer) const; // and sets the buffer's size
    void releaseFrameBuffers();

    static inline std::string _preamble;
    static inline std::vector<RegisteredCommand> _registeredCommands;

    PipelineData _data;
    int _baseWidth = 320;
    int _baseHeight = 240;
    int _generation = 0;
};

} // namespace h3dBgfx
