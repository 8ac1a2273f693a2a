/*
 * Turns the stages of a camera's pipeline into bgfx views and gathers what bgfx must know before a
 * draw. A render collects frustums, then runs the stages, which append to a shared command list,
 * then tests visibility and hands that list to the registered render functions. Their draws go
 * through the material code, which merges materials, view bindings and shader defaults into one
 * binding, and end in a submit with the current combination. The built-in uniforms must exist
 * before a shader is compiled here, because its uniforms are sorted by comparing handles with
 * them.
 */
#include "h3d-bgfx/hbRenderer.h"

#include "h3d-bgfx/hbCamera.h"
#include "h3d-bgfx/hbHandle.h"
#include "h3d-bgfx/hbLight.h"
#include "h3d-bgfx/hbMaterial.h"
#include "h3d-bgfx/hbPipeline.h"
#include "h3d-bgfx/hbShader.h"
#include "h3d-bgfx/hbShaderCompiler.h"
#include "h3d-bgfx/hbTexture.h"

namespace h3dBgfx
{

namespace
{

// Opaque draws all have the key 0, so they come first, grouped by program. Blended ones follow from far to near. The
// default mode would group those by program too, and smoke would lie over or under a skid mark by the order of loading.
constexpr bgfx::ViewMode::Enum SORTED = bgfx::ViewMode::DepthAscending;

// A builtin of 0 means that no bit tells whether a program uses the uniform. `createShaderComb`
// then lists it among the custom ones, as it does with `color`, or among the view's, as with
// `u_shadowBiasScale`.
struct BuiltinUniform
{
    const char* name;
    bgfx::UniformType::Enum type;
    uint16_t count;
    uint32_t builtin; // its bit in ShaderCombination::builtins, if it has one
};

// The counts of the arrays must agree with the members they are read from: 97 is 3 * 32 + 1, the
// size of `_lightData`, and 6 is 2 * (4 - 1), the size of `_cascadeTransforms`. bgfx reads as many
// vectors as stand here, so a change of the limits in the header has to be made here too.
constexpr BuiltinUniform BUILTIN_UNIFORMS[] = {
    // in the order of Renderer::eUniform
    {"color", bgfx::UniformType::Vec4, 1, 0},
    {"lightPos", bgfx::UniformType::Vec4, 1, ShaderCombination::LightPos},
    {"lightDir", bgfx::UniformType::Vec4, 1, ShaderCombination::LightDir},
    {"lightColor", bgfx::UniformType::Vec4, 1, ShaderCombination::LightColor},
    {"u_lights", bgfx::UniformType::Vec4, 97, ShaderCombination::Lights},
    {"shadowSplitDists", bgfx::UniformType::Vec4, 1, ShaderCombination::ShadowSplitDists},
    {"shadowMats", bgfx::UniformType::Mat4, 1, ShaderCombination::ShadowMats},
    {"shadowMapSize", bgfx::UniformType::Vec4, 1, ShaderCombination::ShadowMapSize},
    {"u_shadowCascadeTransforms", bgfx::UniformType::Vec4, 6, ShaderCombination::ShadowCascadeTransforms},
    {"shadowBias", bgfx::UniformType::Vec4, 1, ShaderCombination::ShadowBias},
    {"u_shadowBiasScale", bgfx::UniformType::Vec4, 1, 0},
    {"shadowMap", bgfx::UniformType::Sampler, 1, ShaderCombination::ShadowMap},
    {"s_lightMaskMap", bgfx::UniformType::Sampler, 1, ShaderCombination::LightMaskMap},
};

} // namespace

// The release functions of the node types run first, while the renderer's own GPU objects still
// exist.
Renderer::~Renderer()
{
    deinitRenderers();
    releaseGpuObjects();
}

// A shadow map that can't be made is logged but does not stop the start: `render` then skips the
// stages that draw into it.
bool Renderer::init()
{
    if (!(bgfx::getCaps()->formats[bgfx::TextureFormat::RGBA16F] & BGFX_CAPS_FORMAT_TEXTURE_2D))
        Modules::_engineLog->writeWarning("Renderer: No floating point texture support available");
    // bgfx hands out one handle per uniform name, so a shader compiled later that declares
    // `lightPos` reports the handle made here. `createShaderComb` depends on that, hence the
    // uniforms come before the debug program.
    for (int i = 0; i < UniformCount; i++)
        _uniforms[i] =
            bgfx::createUniform(BUILTIN_UNIFORMS[i].name, BUILTIN_UNIFORMS[i].type, BUILTIN_UNIFORMS[i].count);
    createShapes();

    // Receives `color`, which has no builtin bit. The list is dropped, since `drawAABB` sets that
    // uniform itself.
    std::vector<bgfx::UniformHandle> customUniforms;
    createShaderComb("uniform mat4 u_viewProj;\n"
                     "uniform mat4 u_model[1];\n"
                     "attribute vec3 a_position;\n"
                     "void main() {\n"
                     "\tgl_Position = u_viewProj * u_model[0] * vec4( a_position, 1.0 );\n"
                     "}\n",
                     "uniform lowp vec4 color;\n"
                     "void main() {\n"
                     "\tgl_FragColor = color;\n"
                     "}\n",
                     _debugCombination, customUniforms);

    const int shadowMapSize = Modules::_engineConfig->shadowMapSize;
    if (!createShadowFB(shadowMapSize, shadowMapSize))
        Modules::_engineLog->writeError("Failed to create shadow map");
    // 16 texels of two bytes, each 0xFFFF, which is depth 1.0 in D16. bgfx takes over the memory
    // with the call that creates the texture.
    const bgfx::Memory* farthest = bgfx::alloc(4 * 4 * sizeof(uint16_t));
    std::memset(farthest->data, 0xFF, farthest->size);
    _defaultShadowMap = bgfx::createTexture2D(4, 4, false, 1, bgfx::TextureFormat::D16, BGFX_TEXTURE_NONE, farthest);

    Modules::_statManager->getTimer(EngineStats::FrameTime)->setEnabled(true);
    return true;
}

void Renderer::createShapes()
{
    _positionLayout.begin().add(bgfx::Attrib::Position, 3, bgfx::AttribType::Float).end();

    // One triangle over the unit square, which is what a full-screen material sees of it.
    const Vec3f triangle[] = {{0.0f, 0.0f, 0.5f}, {2.0f, 0.0f, 1.0f}, {0.0f, 2.0f, 0.5f}};
    // The long side runs from (2, 0) to (0, 2) and passes through (1, 1), so the whole unit square
    // lies inside. `bgfx::copy` duplicates the local array, which may go away before bgfx uploads
    // it.
    _fullScreenTriangle = bgfx::createVertexBuffer(bgfx::copy(triangle, sizeof(triangle)), _positionLayout);

    // Corners 0 to 3 lie at z = 1 and 4 to 7 at z = 0. Six sides of two triangles make the 36
    // indices that `drawAABB` submits.
    const Vec3f box[] = {{0, 0, 1}, {1, 0, 1}, {1, 1, 1}, {0, 1, 1}, {0, 0, 0}, {1, 0, 0}, {1, 1, 0}, {0, 1, 0}};
    const uint16_t boxIndices[] = {0, 1, 2, 2, 3, 0, 1, 5, 6, 6, 2, 1, 5, 4, 7, 7, 6, 5,
                                   4, 0, 3, 3, 7, 4, 3, 2, 6, 6, 7, 3, 4, 5, 1, 1, 0, 4};
    _boxVertices = bgfx::createVertexBuffer(bgfx::copy(box, sizeof(box)), _positionLayout);
    _boxIndices = bgfx::createIndexBuffer(bgfx::copy(boxIndices, sizeof(boxIndices)));

    // 2048 quads have 8192 vertices, so the highest index is 8191. With 16-bit indices the limit
    // would be 16384 quads.
    constexpr int QUADS = 2048;
    const bgfx::Memory* quadIndices = bgfx::alloc(QUADS * 6 * sizeof(uint16_t));
    auto* index = reinterpret_cast<uint16_t*>(quadIndices->data);
    // Four vertices a quad, in order around its edge. Quad 1 gets the indices 4, 5, 6, 6, 7, 4.
    for (int first = 0; first < 4 * QUADS; first += 4)
        for (int corner : {0, 1, 2, 2, 3, 0})
            *index++ = uint16_t(first + corner);
    _quadIndexBuffer = bgfx::createIndexBuffer(quadIndices);
}

// What `init` creates has to be released here as well: `reset` calls `init` again, which
// overwrites the handles and would leak the old objects.
void Renderer::releaseGpuObjects()
{
    destroyShaderComb(_debugCombination);
    releaseShadowFB();
    destroyHandle(_defaultShadowMap);
    destroyHandle(_lightGrid);
    destroyHandle(_fullScreenTriangle);
    destroyHandle(_boxVertices);
    destroyHandle(_boxIndices);
    destroyHandle(_quadIndexBuffer);
    for (bgfx::UniformHandle& uniform : _uniforms)
        destroyHandle(uniform);
}

// Called twice around a device reset, first with true, then with false. The node types are
// released before the renderer's objects and set up again after them, so their init functions can
// already use uniforms and shapes.
void Renderer::reset(bool before)
{
    if (before)
    {
        deinitRenderers();
        releaseGpuObjects();
        return;
    }
    init();
    initRenderers();
}

// Only adds to the list; `initRenderers` has to run afterwards for init to be called. Init and
// release may be null, render may not, as it is called unchecked. Node types are drawn in the
// order of their registration.
void Renderer::registerRenderFunc(int nodeType, RenderFunc render, void (*init)(), void (*release)())
{
    _renderFuncs.push_back({nodeType, render, init, release});
}

void Renderer::initRenderers()
{
    for (const RenderFuncListItem& item : _renderFuncs)
        if (item.init)
            item.init();
}

void Renderer::deinitRenderers()
{
    for (const RenderFuncListItem& item : _renderFuncs)
        if (item.release)
            item.release();
}

// Stages are run first and the recorded commands drawn afterwards. bgfx executes views by their
// id, not by the time of submission, so the picture still builds up in the order of the stages. A
// camera without a pipeline draws nothing.
void Renderer::render(CameraNode& camera, const NodeSet* owners)
{
    const PipelineResource* pipeline = camera.getPipeline();
    if (!pipeline)
        return;
    _camera = &camera;
    camera.setRendering(true);
    Modules::_sceneManager->updateNodes();

    // Must come before the stages, because a command refers to its frustum by index.
    collectFrustums(*pipeline, owners);
    _view = camera.getFirstView();
    for (const PipelineView& stage : pipeline->getViews())
    {
        if (stage.target == PipelineView::SHADOW_MAP_TARGET && !bgfx::isValid(_shadowFB))
            continue; // it would draw over the screen
        // A generated stage gets no view of its own and does not move `_view` on by itself; its
        // commands start from the view that comes next.
        if (!stage.generated)
            setupView(*pipeline, stage);
        for (const PipelineCommand& command : stage.commands)
            runCommand(*pipeline, command);
        if (!stage.generated)
            advanceView();
    }

    {
        // The braces end the timer before the render functions run, so that drawing is not counted
        // as visibility time.
        const TimedScope timer(EngineStats::VisibilityTime);
        Modules::_visManager->collectRenderables(_frustums, camera.getWorld(), owners);
    }
    if (!_commands.empty())
        for (const RenderFuncListItem& item : _renderFuncs)
            item.render(camera.getPosition(), _commands.data(), int(_commands.size()));

    // The view bindings had to last until here, since the render functions look them up whenever
    // they bind a material. The next render may use the same view ids and must not inherit them.
    _commands.clear();
    clearViewUniformsAndSamplers();
    camera.setRendering(false);
    _camera = nullptr;
}

// Fills `_frustums` with just what the pipeline's features ask for, and notes in each visible
// light which entries belong to it.
void Renderer::collectFrustums(const PipelineResource& pipeline, const NodeSet* owners)
{
    constexpr uint16_t SKIP_LIT = SceneNodeFlags::SkipDraw | SceneNodeFlags::SkipLightPass;

    _frustums.clear();
    const uint32_t features = pipeline.getFeatures();
    Modules::_visManager->getVisibleLights().clear(); // those of another camera
    if (features & PipelineResource::Lights)
        Modules::_visManager->collectLights(_camera->getFrustum(), _camera->getWorld(), SKIP_LIT, owners);
    // Added first after the clear, so this is the frustum 0 that `DrawRenderable` commands name.
    if (features & (PipelineResource::CameraFrustum | PipelineResource::LightFrustums))
        _frustums.add(_camera->getFrustum().planes, SceneNodeFlags::SkipDraw);
    if (!(features & (PipelineResource::LightFrustums | PipelineResource::ShadowFrustums)))
        return;
    for (VisibleLight& visible : Modules::_visManager->getVisibleLights())
    {
        if (features & PipelineResource::LightFrustums)
            visible.frustum = _frustums.add(visible.light->getVolume().planes, SKIP_LIT, /*refines*/ true);
        // Casters can stand outside the picture and still throw a shadow into it, so they get
        // planes of their own. They go by SkipShadow instead of SkipDraw, which keeps being seen
        // and casting a shadow separate choices.
        if (visible.light->getParams().shadowMapCount != 0)
        {
            const std::array<Plane, 6> casters = generateShadowFrustums(*visible.light);
            visible.shadowFrustum = _frustums.add(casters, SceneNodeFlags::SkipShadow);
        }
    }
}

// Draws go to the camera's output and viewport unless the stage names a buffer of the pipeline or
// the shadow map, which are then used in full size.
void Renderer::setupView(const PipelineResource& pipeline, const PipelineView& stage)
{
    bgfx::FrameBufferHandle frameBuffer = _camera->getOutputBuffer();
    const CameraNode::Viewport& viewport = _camera->getViewport();
    _viewRect = {viewport.x, viewport.y, viewport.width, viewport.height};
    if (const PipelineFrameBuffer* target = pipeline.getFrameBuffer(stage.target))
    {
        frameBuffer = target->handle;
        _viewRect = {0, 0, target->createdWidth, target->createdHeight};
    }
    else if (stage.target == PipelineView::SHADOW_MAP_TARGET)
    {
        frameBuffer = _shadowFB;
        _viewRect = {0, 0, _shadowMapWidth, _shadowMapHeight};
    }

    bgfx::setViewName(_view, stage.name.c_str());
    bgfx::setViewFrameBuffer(_view, frameBuffer);
    bgfx::setViewRect(_view, uint16_t(_viewRect.x), uint16_t(_viewRect.y), uint16_t(_viewRect.width),
                      uint16_t(_viewRect.height));
    // bgfx keeps the settings of a view from frame to frame. Without this call and the next, a
    // scissor or the sequential mode from an earlier use of the same id would still apply.
    bgfx::setViewScissor(_view);
    bgfx::setViewMode(_view, SORTED);
    bgfx::setViewTransform(_view, _camera->getViewMat().x, _camera->getRenderProjMat().x);
    setupViewClear(stage);
    bgfx::touch(_view); // it must clear even when nothing is drawn
}

// Colours go through bgfx's palette, which holds floats, so values above 1 survive in floating
// point targets. Once its 16 places are taken, a new colour falls back to eight bits a channel.
void Renderer::setupViewClear(const PipelineView& stage)
{
    if (!(stage.clearFlags & BGFX_CLEAR_COLOR))
    {
        bgfx::setViewClear(_view, stage.clearFlags, 0, 1.0f, 0);
        return;
    }
    // Other cameras of this frame use the same palette, so a colour keeps its place in it.
    constexpr size_t PALETTE_SIZE = 16;
    // For a new colour the index is the first free place: with three colours known it is 3, and
    // the colour is then appended there. It is computed before `push_back`, which can invalidate
    // the iterator.
    const auto known = std::find(_clearColors.begin(), _clearColors.end(), stage.clearColor);
    const size_t index = known - _clearColors.begin();
    // A colour that was found has an index of 15 at most, so 16 means that it is new and the
    // palette is full.
    if (index == PALETTE_SIZE)
    {
        uint32_t rgba = 0;
        // Red ends up in the highest byte. {1, 0.5, 0, 1} becomes 0xFF8000FF, as 0.5 * 255 + 0.5
        // is 128.
        for (float channel : stage.clearColor)
            rgba = rgba << 8 | uint32_t(std::clamp(channel, 0.0f, 1.0f) * 255.0f + 0.5f);
        bgfx::setViewClear(_view, stage.clearFlags, rgba, 1.0f, 0);
        return;
    }
    if (known == _clearColors.end())
        _clearColors.push_back(stage.clearColor);
    bgfx::setPaletteColor(uint8_t(index), stage.clearColor.data());
    bgfx::setViewClear(_view, stage.clearFlags, 1.0f, 0, uint8_t(index));
}

// Quads are submitted at once, while `DrawRenderable` merely records a command that is drawn after
// the last stage.
void Renderer::runCommand(const PipelineResource& pipeline, const PipelineCommand& command)
{
    switch (command.kind)
    {
    case PipelineCommand::BindBuffer:
        // Recorded draws read the bindings after the stages have run, so they see the last one
        // made for a sampler in their view, even if it follows them in the stage. A quad sees just
        // those made before it. An unknown target binds nothing.
        if (const PipelineFrameBuffer* source = pipeline.getFrameBuffer(command.renderTarget))
            bindViewSampler(_view, command.sampler, source->handle, command.bufferIndex);
        else if (command.renderTarget == PipelineView::SHADOW_MAP_TARGET)
            bindViewSampler(_view, command.sampler, _shadowFB, 0);
        break;
    case PipelineCommand::DrawRenderable:
        addRenderableCommand(command.context, 0, command.useFirstLight ? findDirectionalLight() : nullptr);
        break;
    case PipelineCommand::DoForwardLightLoop: drawForwardLightLoop(command.context); break;
    case PipelineCommand::GenerateLightData: generateLightData(command.debugDraw); break;
    case PipelineCommand::DrawShadowMap: drawShadowMap(); break;
    case PipelineCommand::DrawQuad: drawFSQuad(command.material.get(), command.context); break;
    case PipelineCommand::SetUniform:
        command.material->setUniform(command.name, command.values[0], command.values[1], command.values[2],
                                     command.values[3], false);
        break;
    case PipelineCommand::SetUniformsAndSamplers: setGlobalMaterial(*command.material); break;
    case PipelineCommand::GenerateShadowMap: generateShadowMap(command.mapWidth, command.mapHeight); break;
    case PipelineCommand::Registered:
        if (command.process)
            command.process(command, _view);
        break;
    }
}

// The list was emptied at the start of the render and is filled only for pipelines with the Lights
// feature; without it the answer is null.
const LightNode* Renderer::findDirectionalLight() const
{
    for (const VisibleLight& visible : Modules::_visManager->getVisibleLights())
        if (visible.light->getParams().type == H3DLight::Directional)
            return visible.light;
    return nullptr;
}

void Renderer::setGlobalMaterial(const MaterialResource& material)
{
    for (const MatUniform& uniform : material.getUniforms())
        bgfx::setUniform(uniform.handle, uniform.values);
    // bgfx keeps uniform values after a draw but drops textures with it. Textures are therefore
    // stored with the view, where `bindSamplers` finds them for later draws.
    for (const MatSampler& sampler : material.getSamplers())
        bindViewSampler(_view, sampler.handle, sampler.texture.get());
    // Uniforms travel with the next draw. This empty one has no state that could sort it behind the real ones.
    bgfx::setState(0);
    bgfx::touch(_view);
}

void Renderer::addRenderableCommand(uint32_t context, int frustum, const LightNode* light)
{
    // There are 32 visibility bits, so indices wrap around: frustum 33 gives 33 % 32 = 1, the mask
    // 2, the same as frustum 1.
    _commands.push_back({_view, context, 1u << (frustum % 32), light});
    // A quad drawn earlier in this stage has made the view sequential. The mode counts for the
    // whole view, and the last call decides.
    bgfx::setViewMode(_view, SORTED);
}

// Belongs after the last camera of a frame, because the palette places given out in
// `setupViewClear` must stay fixed until then. Clearing the list frees them for the colours of the
// next frame.
void Renderer::finalizeFrame()
{
    StatManager& stats = *Modules::_statManager;
    Timer& timer = *stats.getTimer(EngineStats::FrameTime);
    stats.getStat(EngineStats::FrameTime, true);
    stats.incStat(EngineStats::FrameTime, timer.getElapsedTimeMS());
    timer.reset();
    _clearColors.clear();
}

// Needs the built-in uniforms from `init`. It runs through the uniforms of both shaders one after
// the other, so a custom uniform that both use can be listed twice.
void Renderer::createShaderComb(const std::string& vertexText, const std::string& fragmentText,
                                ShaderCombination& combination, std::vector<bgfx::UniformHandle>& customUniforms)
{
    combination.builtins = 0;
    combination.viewUniforms.clear();
    customUniforms.clear();

    const auto createShader = [&](const std::string& text, ShaderType::Enum type) {
        // The length includes the terminating zero.
        const auto shader = bgfx::createShader(compileShader(text.c_str(), uint32_t(text.size()) + 1, type));
        // Without a buffer the call just returns the number of uniforms, which sizes the vector;
        // the second call fills it.
        std::vector<bgfx::UniformHandle> uniforms(bgfx::getShaderUniforms(shader));
        bgfx::getShaderUniforms(shader, uniforms.data(), uint16_t(uniforms.size()));
        for (bgfx::UniformHandle uniform : uniforms)
        {
            int i = 0;
            while (i < UniformCount && _uniforms[i].idx != uniform.idx)
                ++i;
            // `u_shadowBiasScale` is offered by views, so the combination keeps its handle. Those
            // with a bit are noted in `builtins` for `commitGeneralUniforms`, and the rest are
            // left to the materials.
            if (i == ShadowBiasScale)
                combination.viewUniforms.push_back(uniform);
            else if (i < UniformCount && BUILTIN_UNIFORMS[i].builtin != 0)
                combination.builtins |= BUILTIN_UNIFORMS[i].builtin;
            else
                customUniforms.push_back(uniform);
        }
        return shader;
    };
    const bgfx::ShaderHandle vertexShader = createShader(vertexText, ShaderType::Vertex);
    const bgfx::ShaderHandle fragmentShader = createShader(fragmentText, ShaderType::Fragment);
    // The last argument makes the program own its shaders, so destroying the program is enough.
    combination.program = bgfx::createProgram(vertexShader, fragmentShader, true);
}

void Renderer::destroyShaderComb(ShaderCombination& combination)
{
    destroyHandle(combination.program);
    // `submit` takes the program from this pointer and would otherwise use one that is gone.
    if (_combination == &combination)
        _combination = nullptr;
}

/// Where a draw's values come from, the first one that has them.
struct Renderer::MaterialChain
{
    MaterialChain(const ShaderResource& shader, const MaterialResource* overrideMaterial,
                  const MaterialResource* material, const MaterialResource* lightMaterial)
        : shader(shader)
    {
        // Skips nulls and repeats, so a material that overrides itself is searched once. Entries
        // from `count` on stay uninitialised, which is why the searches stop there.
        for (const MaterialResource* next : {overrideMaterial, material, lightMaterial})
            if (next && std::find(materials, materials + count, next) == materials + count)
                materials[count++] = next;
    }

    // Handles are compared by index. The pointer leads into the material's own values, so it must
    // be used before these change.
    const float* findUniform(bgfx::UniformHandle handle) const
    {
        for (int i = 0; i < count; i++)
        {
            for (const MatUniform& uniform : materials[i]->getUniforms())
                if (uniform.handle.idx == handle.idx)
                    return uniform.values;
        }
        return nullptr;
    }

    const ShaderResource& shader;
    const MaterialResource* materials[3];
    int count = 0;
};

// Binds and sets in one go. `outState` is meaningful only when the result is true, since a failed
// bind leaves the state of an earlier one in `_binding`.
bool Renderer::setMaterial(bgfx::ViewId view, MaterialResource* material, MaterialResource* overrideMaterial,
                           uint32_t context, const LightNode* light, uint64_t extraState, uint64_t extraShaderFlags,
                           uint64_t* outState)
{
    if (!material)
        return false;
    bindMaterial(_binding, view, material, overrideMaterial, context, light, extraState, extraShaderFlags);
    if (outState)
        *outState = _binding.state;
    return setMaterial(_binding);
}

bool Renderer::setMaterial(const MaterialBinding& binding)
{
    // Set even when it is null, so after a failure there is no program and `submit` must not be
    // called.
    _combination = binding.combination;
    if (!_combination)
        return false;
    bgfx::setState(binding.state, binding.targetBlending);
    for (const MaterialBinding::Uniform& uniform : binding.uniforms)
        bgfx::setUniform(uniform.handle, uniform.array ? uniform.array : &uniform.value, uniform.count);
    for (const MaterialBinding::Texture& texture : binding.textures)
        bgfx::setTexture(texture.unit, texture.sampler, texture.texture, texture.flags);
    return true;
}

// The combination is cleared first and set once a valid program is found, so each early return
// leaves a binding that `setMaterial` refuses.
void Renderer::bindMaterial(MaterialBinding& binding, bgfx::ViewId view, MaterialResource* material,
                            MaterialResource* overrideMaterial, uint32_t context, const LightNode* light,
                            uint64_t extraState, uint64_t extraShaderFlags)
{
    binding.combination = nullptr;
    binding.uniforms.clear();
    binding.textures.clear();
    ShaderResource* shader = material ? material->getShader() : nullptr;
    if (!shader)
        return;
    // An override replaces the flags, except for those its mask lets through. With material flags
    // 0110, mask 0010 and override flags 1000 the result is 1010. The extra flags, such as
    // skinning, have to pass the mask too.
    uint64_t flags = extraShaderFlags | material->getShaderFlags();
    if (overrideMaterial)
        flags = overrideMaterial->getShaderFlags() | (flags & overrideMaterial->getPassThroughMask());
    const ShaderContext* pass = shader->getContext(context, flags);
    const ShaderCombination* combination = pass ? shader->getCombination(*pass, flags) : nullptr;
    if (!combination || !bgfx::isValid(combination->program))
        return;

    binding.combination = combination;
    binding.state = extraState | pass->renderState;
    binding.targetBlending = pass->targetBlending;
    // Reads `binding.combination`, so it has to follow the assignment above. Without a light the
    // built-in uniforms are not touched.
    if (light)
        commitGeneralUniforms(binding, *light);
    const MaterialChain materials(*shader, overrideMaterial, material, light ? light->getMaterial() : nullptr);
    bindUniforms(binding, view, materials);
    bindSamplers(binding, view, materials);
}

// Looks through the chain of materials and falls back to the shader's default. A view uniform that
// the view does not offer is left out, and bgfx keeps its last value.
void Renderer::bindUniforms(MaterialBinding& binding, bgfx::ViewId view, const MaterialChain& materials) const
{
    for (const ShaderCombination::UniformIndexPair& uniform : binding.combination->uniforms)
    {
        const float* values = materials.findUniform(uniform.handle);
        if (!values)
            values = materials.shader.getUniforms()[uniform.index].defaultValue;
        binding.uniforms.push_back({uniform.handle, {values[0], values[1], values[2], values[3]}});
    }
    if (view >= MAX_BOUND_VIEWS)
        return;
    for (bgfx::UniformHandle uniform : binding.combination->viewUniforms)
    {
        for (const ViewUniformBinding& offered : _viewBindings[view].uniforms)
            if (offered.uniform.idx == uniform.idx)
                binding.uniforms.push_back({uniform, offered.value});
    }
}

void Renderer::bindSamplers(MaterialBinding& binding, bgfx::ViewId view, const MaterialChain& materials) const
{
    for (const ShaderCombination::UniformIndexPair& pair : binding.combination->samplers)
    {
        const ShaderSampler& sampler = materials.shader.getSamplers()[pair.index];
        const TextureResource* texture = nullptr;
        // -1 until a material names this sampler. The first one that does sets the level, even if
        // its texture is missing or not shown and a later material supplies one: with minLOD 2 in
        // the override, the material's texture is used at level 2.
        int level = -1;
        for (int i = 0; i < materials.count && !texture; i++)
        {
            for (const MatSampler& own : materials.materials[i]->getSamplers())
            {
                if (own.handle.idx == pair.handle.idx)
                {
                    level = level == -1 ? own.minLOD : level;
                    texture = own.texture && own.texture->isShown() ? own.texture.get() : nullptr;
                    break;
                }
            }
        }

        bgfx::TextureHandle handle = BGFX_INVALID_HANDLE;
        const ViewSamplerBinding* offered = texture ? nullptr : findViewSampler(view, pair.handle);
        // A view binding without a texture stands for an attachment of a frame buffer, which has
        // no levels to choose from here.
        if (offered && !offered->texture)
        {
            handle = bgfx::getTexture(offered->frameBuffer, uint8_t(offered->attachment));
        }
        else
        {
            texture = texture ? texture : offered ? offered->texture : sampler.defaultTexture.get();
            if (!texture)
                continue;
            // Turns the -1 of a sampler that no material names into level 0.
            handle = texture->getTexObjectLOD(std::max(level, 0));
        }
        binding.textures.push_back({uint8_t(sampler.texUnit), pair.handle, handle, sampler.samplerState});
    }
}

// Adds just the values whose bit the program has set, which spares bgfx uniforms that no shader
// reads.
void Renderer::commitGeneralUniforms(MaterialBinding& binding, const LightNode& light) const
{
    const uint32_t used = binding.combination->builtins;
    const auto set = [&](eUniform uniform, const Vec4f& value) {
        if (used & BUILTIN_UNIFORMS[uniform].builtin)
            binding.uniforms.push_back({_uniforms[uniform], value});
    };
    // Keeps a pointer to the renderer's own array instead of a copy, so the binding gives what the
    // array holds when it is set, not when it was made.
    const auto setArray = [&](eUniform uniform, const void* values) {
        if (used & BUILTIN_UNIFORMS[uniform].builtin)
            binding.uniforms.push_back({_uniforms[uniform], {}, values, BUILTIN_UNIFORMS[uniform].count});
    };
    const auto extend = [](const Vec3f& v, float w) { return Vec4f{v.x, v.y, v.z, w}; };
    const LightNode::Params& params = light.getParams();

    set(LightPos, extend(light.getPosition(), params.radius.y));
    set(LightDir, extend(light.getDirection(), light.getConeCosine()));
    set(LightColor, extend(params.color * params.colorMultiplier, 0.0f));
    setArray(Lights, _lightData.data());
    // UINT32_MAX tells bgfx to use the sampler flags the texture was created with.
    if (used & ShaderCombination::LightMaskMap)
        binding.textures.push_back({LIGHT_MASK_UNIT, _uniforms[LightMaskMap], _lightGrid, UINT32_MAX});

    const auto& splits = _splitPlanes;
    set(ShadowSplitDists, {splits[1], splits[2], splits[3], splits[4]});
    setArray(ShadowMats, _shadowMat.x);
    // The size set below is 4 for a light without a shadow map, the width of `_defaultShadowMap`.
    if (used & ShaderCombination::ShadowMap)
        binding.textures.push_back(setupShadowSampler(light));
    set(ShadowMapSize, {hasShadowMap(light) ? float(_shadowMapWidth) : 4.0f, splits[0], splits[1], splits[2]});
    set(ShadowBias, {params.shadowBias, params.splitDistances[0], params.splitDistances[1], params.splitDistances[2]});
    setArray(ShadowCascadeTransforms, _cascadeTransforms.data());
}

void Renderer::drawFSQuad(MaterialResource* material, uint32_t context)
{
    if (!setMaterial(_view, material, nullptr, context, nullptr, 0, 0))
        return;
    // Quads must be drawn in the order of their commands, as a later one may build on the result
    // of an earlier one.
    bgfx::setViewMode(_view, bgfx::ViewMode::Sequential);
    bgfx::setVertexBuffer(0, _fullScreenTriangle);
    submit(_view, 0, 3);
}

void Renderer::drawAABB(const BoundingBox& box)
{
    const Vec4f shade{0.0f, 0.0f, 0.0f, 0.25f};
    // Scales first, then moves. For a box from (2, 0, 0) to (5, 1, 4) the corner (1, 0, 1) becomes
    // (3, 0, 4) and then (5, 0, 4).
    const Matrix4f fromUnitCube = Matrix4f::translation(box.min) * Matrix4f::scaling(box.max - box.min);
    // Set by hand because no material is involved; `submit` takes its program from here.
    _combination = &_debugCombination;
    bgfx::setState(BGFX_STATE_WRITE_RGB | BGFX_STATE_WRITE_A | BGFX_STATE_DEPTH_TEST_LESS | BGFX_STATE_BLEND_ALPHA |
                   BGFX_STATE_MSAA);
    bgfx::setUniform(_uniforms[Color], &shade);
    bgfx::setTransform(fromUnitCube.x);
    bgfx::setVertexBuffer(0, _boxVertices);
    bgfx::setIndexBuffer(_boxIndices);
    submit(_view, 0, 36);
}

// The pointer leads into a vector and holds until the next sampler is bound to the view.
const Renderer::ViewSamplerBinding* Renderer::findViewSampler(bgfx::ViewId view, bgfx::UniformHandle sampler) const
{
    if (view >= MAX_BOUND_VIEWS)
        return nullptr;
    for (const ViewSamplerBinding& binding : _viewBindings[view].samplers)
        if (binding.sampler.idx == sampler.idx)
            return &binding;
    return nullptr;
}

void Renderer::bindViewSampler(bgfx::ViewId view, const ViewSamplerBinding& binding)
{
    if (view >= MAX_BOUND_VIEWS || !bgfx::isValid(binding.sampler))
        return;
    // Replacing the entry keeps one per sampler, so that the search, which stops at the first
    // match, finds the latest.
    if (const ViewSamplerBinding* existing = findViewSampler(view, binding.sampler))
    {
        _viewBindings[view].samplers[existing - _viewBindings[view].samplers.data()] = binding;
        return;
    }
    _viewBindings[view].samplers.push_back(binding);
}

// A null texture leaves an earlier binding of the sampler in place, and so does an invalid frame
// buffer in the overload below.
void Renderer::bindViewSampler(bgfx::ViewId view, bgfx::UniformHandle sampler, TextureResource* texture)
{
    if (texture)
        bindViewSampler(view, {sampler, texture});
}

void Renderer::bindViewSampler(bgfx::ViewId view, bgfx::UniformHandle sampler, bgfx::FrameBufferHandle frameBuffer,
                               int attachment)
{
    if (bgfx::isValid(frameBuffer))
        bindViewSampler(view, {sampler, nullptr, frameBuffer, attachment});
}

void Renderer::bindViewUniform(bgfx::ViewId view, bgfx::UniformHandle uniform, const Vec4f& value)
{
    if (view >= MAX_BOUND_VIEWS)
        return;
    auto& uniforms = _viewBindings[view].uniforms;
    const auto existing = std::find_if(uniforms.begin(), uniforms.end(),
                                       [uniform](const auto& binding) { return binding.uniform.idx == uniform.idx; });
    if (existing != uniforms.end())
    {
        existing->value = value;
        return;
    }
    uniforms.push_back({uniform, value});
}

void Renderer::clearViewUniformsAndSamplers()
{
    for (ViewBindings& bindings : _viewBindings)
    {
        bindings.samplers.clear();
        bindings.uniforms.clear();
    }
}

Matrix4f Renderer::toDeviceDepth(const Matrix4f& projection)
{
    if (bgfx::getCaps()->homogeneousDepth)
        return projection;
    // Halves z and adds half of w, which after the division by w maps -1 to 0, 0 to 0.5 and 1 to
    // 1. It has to act on the projected position, so it stands to the left of the projection.
    return Matrix4f::translation({0.0f, 0.0f, 0.5f}) * Matrix4f::scaling({1.0f, 1.0f, 0.5f}) * projection;
}

} // namespace h3dBgfx
