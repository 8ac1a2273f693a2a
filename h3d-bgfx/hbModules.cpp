/*
 * Creates, resets and destroys the modules the renderer shares, and implements the smaller ones:
 * options, timers, log, statistics, device capabilities and extensions. Modules::init must succeed
 * before the rest is used, since the services reach each other through its static pointers. Errors
 * from misuse go through setError, which raises a flag for the host and writes to the log; the log
 * in turn asks the options which levels to keep. Statistics combine plain counters with timers
 * that run during a TimedScope.
 */
#include "h3d-bgfx/hbModules.h"

#include "h3d-bgfx/hbAnimation.h"
#include "h3d-bgfx/hbCode.h"
#include "h3d-bgfx/hbGeometry.h"
#include "h3d-bgfx/hbMaterial.h"
#include "h3d-bgfx/hbMesh.h"
#include "h3d-bgfx/hbModel.h"
#include "h3d-bgfx/hbPipeline.h"
#include "h3d-bgfx/hbRenderer.h"
#include "h3d-bgfx/hbScene.h"
#include "h3d-bgfx/hbShader.h"
#include "h3d-bgfx/hbTexture.h"

#include <bgfx/bgfx.h>

#include <chrono>
#include <set>

namespace h3dBgfx
{

bool Modules::init()
{
    // Creates only what is still null, so another call to init keeps the existing modules and
    // their state.
    const auto create = [](auto*& module) {
        if (!module)
            module = new std::remove_reference_t<decltype(*module)>;
    };
    create(_extensionManager);
    create(_engineLog);
    create(_engineConfig);
    create(_sceneManager);
    create(_visManager);
    create(_resourceManager);
    create(_renderer);
    create(_statManager);

    // On failure the modules stay allocated; release deletes them.
    if (!_renderer->init())
        return false;
    ResourceManager& resources = *_resourceManager;
    // Types are registered before createDefaultResources runs, because that looks up and adds
    // textures.
    resources.registerResType<ModelResource>(ResourceTypes::Model, "Model");
    resources.registerResType<GeometryResource>(ResourceTypes::Geometry, "Geometry",
                                                GeometryResource::initializationFunc);
    resources.registerResType<AnimationResource>(ResourceTypes::Animation, "Animation");
    resources.registerResType<MaterialResource>(ResourceTypes::Material, "Material");
    resources.registerResType<CodeResource>(ResourceTypes::Code, "Code");
    resources.registerResType<ShaderResource>(ResourceTypes::Shader, "Shader");
    resources.registerResType<TextureResource>(ResourceTypes::Texture, "Texture", TextureResource::initializationFunc,
                                               TextureResource::releaseFunc);
    resources.registerResType<PipelineResource>(ResourceTypes::Pipeline, "Pipeline");

    _renderer->registerRenderFunc(SceneNodeTypes::Mesh, MeshNode::rendererDraw, MeshNode::rendererInit,
                                  MeshNode::rendererRelease);
    _renderer->initRenderers();
    createDefaultResources();
    return true;
}

void Modules::release()
{
    const auto destroy = [](auto*& module) {
        delete module;
        module = nullptr;
    };
    // Extensions go first, while the modules they may use in their release still exist.
    destroy(_extensionManager);
    destroy(_sceneManager); // nodes hold resources
    destroy(_visManager);
    destroy(_resourceManager);
    destroy(_renderer);
    destroy(_statManager);
    // The log and the options go last, so that other destructors can still write messages; the log
    // reads its level limit from the options.
    destroy(_engineLog);
    destroy(_engineConfig);
}

void Modules::reset(bool before)
{
    if (!before)
    {
        // What resources rely on comes first: the default textures, and the uniforms by which shaders are recognised.
        _resourceManager->initResTypes();
        _renderer->reset(false);
    }
    // The handle is read after the reset, so a resource must still exist once its own reset
    // returns.
    for (Resource* r = _resourceManager->getNextResource(0, 0); r;
         r = _resourceManager->getNextResource(0, r->getHandle()))
        r->reset(before);
    if (before)
    {
        _sceneManager->forgetGpuObjects();
        _renderer->reset(true);
    }
    _extensionManager->reset(before);
    // Runs after each resource's own reset, so the refilled pixels are not touched by it
    // afterwards.
    if (!before)
        createDefaultResources();
}

namespace
{

/// A texture that is always there, every pixel in one colour.
void createDefaultTexture(const char* name, int size, int depth, uint32_t flags, uint32_t rgba)
{
    const auto format = bgfx::TextureFormat::RGBA8;
    auto* texture =
        static_cast<TextureResource*>(Modules::_resourceManager->findResource(ResourceTypes::Texture, name));
    if (texture)
    {
        // Loading into the existing object keeps its identity, so whoever refers to the default
        // texture need not look it up again.
        texture->load(size, size, depth, format, flags);
    }
    else
    {
        auto created = std::make_unique<TextureResource>(name, size, size, depth, format, flags);
        // The raw pointer is taken before ownership moves to the manager, as it is still needed
        // for filling the pixels.
        texture = created.get();
        texture->addInternalRef(); // never unused
        Modules::_resourceManager->addNonExistingResource(std::move(created), false);
    }

    const int faces = flags & ResourceFlags::TexCubemap ? 6 : 1;
    for (int face = 0; face < faces; face++)
    {
        auto* pixels = static_cast<uint32_t*>(texture->mapStream(H3DTexRes::ImgPixelStream, face, false, true));
        // One depth layer after another is covered in a single run: 32 * 32 * 1 and 16 * 16 * 4
        // both give 1024 pixels.
        std::fill_n(pixels, size * size * depth, rgba);
        texture->unmapStream();
    }
}

} // namespace

void Modules::createDefaultResources()
{
    // On a little-endian machine the top byte is the fourth in memory, which is alpha in RGBA8, so
    // the black is opaque.
    constexpr uint32_t WHITE = 0xFFFFFFFF, BLACK = 0xFF000000;
    createDefaultTexture("$Tex2D", 32, 1, ResourceFlags::NoTexMipmaps, WHITE);
    createDefaultTexture("$TexCube", 32, 1, ResourceFlags::NoTexMipmaps | ResourceFlags::TexCubemap, BLACK);
    // Without support for 3D textures "$Tex3D" is not created, so a lookup of it must expect
    // nothing.
    if (bgfx::getCaps()->supported & BGFX_CAPS_TEXTURE_3D)
        createDefaultTexture("$Tex3D", 16, 4, ResourceFlags::NoTexMipmaps, WHITE);
}

void Modules::setError(const char* message, const char* name)
{
    _errorFlag = true;
    // Both texts are arguments rather than the format, so a percent sign in them is printed as it
    // stands.
    _engineLog->writeError("%s%s", message, name);
}

bool Modules::getError()
{
    // Reading clears the flag: a second call returns false until another error is raised.
    return std::exchange(_errorFlag, false);
}

float EngineConfig::getOption(int option) const
{
    switch (option)
    {
    case EngineOptions::LogLevelLimit: return float(logLevelLimit);
    case EngineOptions::MessageQueueLimit: return float(Modules::_engineLog->messageQueueLimit);
    case EngineOptions::Option4: return float(option4);
    case EngineOptions::TextureLoading: return textureLoading;
    case EngineOptions::NearestKeyFrames: return nearestKeyFrames;
    case EngineOptions::ShadowMapSize: return float(shadowMapSize);
    case EngineOptions::SampleLimit: return float(sampleLimit);
    case EngineOptions::Option12: return option12;
    case EngineOptions::TimeStats: return timeStats;
    case EngineOptions::SkipTopMips: return float(skipTopMips);
    case EngineOptions::PlainShadowSampling: return plainShadowSampling;
    case EngineOptions::ReflectionAdjust: return reflectionAdjust;
    }
    Modules::setError("Invalid param for h3dGetOption");
    // NaN differs from every value including itself, so a caller has to test for it with
    // std::isnan.
    return INVALID_FLOAT;
}

bool EngineConfig::setOption(int option, float value)
{
    // Rounds to the nearest integer, halves to even in the default rounding mode: 2.5 gives 2 and
    // 3.5 gives 4. Switches look at the raw value instead, so 0.4 turns one on although it rounds
    // to 0.
    const int integer = int(std::nearbyint(value));
    const bool isOn = value != 0.0f;
    switch (option)
    {
    case EngineOptions::LogLevelLimit: logLevelLimit = integer; return true;
    case EngineOptions::MessageQueueLimit: Modules::_engineLog->messageQueueLimit = uint32_t(integer); return true;
    case EngineOptions::Option4: option4 = integer; return true;
    case EngineOptions::TextureLoading: textureLoading = isOn; return true;
    case EngineOptions::NearestKeyFrames: nearestKeyFrames = isOn; return true;
    case EngineOptions::ShadowMapSize: return setShadowMapSize(integer);
    case EngineOptions::SampleLimit: sampleLimit = integer; return true;
    case EngineOptions::Option12: option12 = isOn; return true;
    case EngineOptions::TimeStats: timeStats = isOn; return true;
    case EngineOptions::SkipTopMips: skipTopMips = integer; return true;
    case EngineOptions::PlainShadowSampling: plainShadowSampling = isOn; return true;
    case EngineOptions::ReflectionAdjust: reflectionAdjust = isOn; return true;
    }
    Modules::setError("Invalid param for h3dSetOption");
    return false;
}

bool EngineConfig::setShadowMapSize(int size)
{
    // An unchanged size is a success and does not rebuild the buffer.
    if (size == shadowMapSize)
        return true;
    // A power of two shares no bit with its predecessor: 1024 & 1023 is 0, while 1000 & 999 is 992
    // and is refused.
    if (size < 128 || (size & (size - 1)) != 0)
        return false;
    if (!Renderer::hasDepthTextures())
    {
        Modules::_engineLog->writeWarning("Failed to create shadow map: depth textures not supported");
        shadowMapSize = size;
        return false;
    }
    // The limit is checked first, so an oversized buffer is never requested.
    if (size > int(bgfx::getCaps()->limits.maxTextureSize) || !Modules::_renderer->createShadowFB(size, size))
    {
        Modules::_engineLog->writeWarning("Failed to create shadow map");
        // The field still holds the previous size here, so the buffer is requested again to match
        // the option.
        Modules::_renderer->createShadowFB(shadowMapSize, shadowMapSize);
        return false;
    }
    shadowMapSize = size;
    return true;
}

namespace
{

// The steady clock does not jump when the system time is changed. Its origin is arbitrary, so only
// differences mean something.
int64_t monotonicNanoseconds()
{
    return std::chrono::duration_cast<std::chrono::nanoseconds>(std::chrono::steady_clock::now().time_since_epoch())
        .count();
}

} // namespace

void Timer::setEnabled(bool enabled)
{
    // A repeated enable must not move the start, or the time since the first one would be lost. It
    // also means that of two nested scopes on one timer, the end of the inner one stops it.
    if (enabled == _enabled)
        return;
    const int64_t now = monotonicNanoseconds();
    if (enabled)
        _start = now;
    else
        _elapsed += double(now - _start) * 1e-9;
    _enabled = enabled;
}

void Timer::reset()
{
    _elapsed = 0.0;
    // A running timer keeps running and counts from now on; for a stopped one the next enable
    // overwrites this start.
    _start = monotonicNanoseconds();
}

float Timer::getElapsedTimeMS() const
{
    // The current run is included without ending it: 0.25 s collected plus 0.05 s running gives
    // 300 ms.
    const double running = _enabled ? double(monotonicNanoseconds() - _start) * 1e-9 : 0.0;
    return float((_elapsed + running) * 1000.0);
}

void EngineLog::push(int level, const char* format, va_list arguments)
{
    if (Modules::_engineConfig->logLevelLimit < level)
        return;
    // With a limit of 512 this is 511, the count at which one place remains. A limit of 0 wraps to
    // 4294967295, which serves as no limit.
    const uint32_t lastFree = messageQueueLimit - 1; // no limit wraps around to a huge one
    if (_messages.size() > lastFree)
        return;
    const float time = _timer.getElapsedTimeMS() / 1000.0f;
    // The last place goes to the notice, and the message itself is lost. Once the host fetches a
    // single message, the next one written produces the notice again.
    if (_messages.size() == lastFree)
    {
        _messages.push_back({"Message queue is full", 2, time});
        return;
    }
    char text[2048];
    // Longer texts are cut to 2047 characters and stay terminated.
    std::vsnprintf(text, sizeof(text), format, arguments);
    _messages.push_back({text, level, time});
}

// The four writers differ only in the level they pass. Each has to pair va_start and va_end
// itself, because C requires both in the same function.
void EngineLog::writeError(const char* format, ...)
{
    va_list arguments;
    va_start(arguments, format);
    push(1, format, arguments);
    va_end(arguments);
}

void EngineLog::writeWarning(const char* format, ...)
{
    va_list arguments;
    va_start(arguments, format);
    push(2, format, arguments);
    va_end(arguments);
}

void EngineLog::writeInfo(const char* format, ...)
{
    va_list arguments;
    va_start(arguments, format);
    push(3, format, arguments);
    va_end(arguments);
}

void EngineLog::writeDebugInfo(const char* format, ...)
{
    va_list arguments;
    va_start(arguments, format);
    push(4, format, arguments);
    va_end(arguments);
}

// Leaves the caller's message untouched when the queue is empty.
bool EngineLog::getMessage(LogMessage& message)
{
    if (_messages.empty())
        return false;
    message = std::move(_messages.front());
    _messages.pop_front();
    return true;
}

float StatManager::getStat(int stat, bool reset)
{
    // Takes the value by reference, so one helper can return and zero both the integer counters
    // and the float.
    const auto read = [reset](auto& value) {
        const float result = float(value);
        value = reset ? 0 : value;
        return result;
    };
    // Shifting first drops any incomplete kilobyte: 1572864 bytes are 1536 kilobytes and give 1.5.
    const auto toMegabytes = [](uint32_t bytes) { return float(bytes >> 10) / 1024.0f; };
    switch (stat)
    {
    case EngineStats::TriCount: return read(_triangles);
    case EngineStats::BatchCount: return read(_batches);
    case EngineStats::LightPassCount: return read(_lightPasses);
    // Answers from the accumulated float, not from the timer that getTimer returns for the same
    // number.
    case EngineStats::FrameTime: return read(_frameTime);
    case EngineStats::TextureMemory: return toMegabytes(TextureResource::getMemoryUsage());
    case EngineStats::GeometryMemory: return toMegabytes(GeometryResource::getMemoryUsage());
    }
    Timer* timer = getTimer(stat);
    if (!timer)
    {
        Modules::setError("Invalid param for h3dGetStat");
        return INVALID_FLOAT;
    }
    // The time is read before a reset, so the caller gets the period that just ended.
    const float time = timer->getElapsedTimeMS();
    if (reset)
        timer->reset();
    return time;
}

// Counters round the amount to a whole number, while the frame time adds it as it is. Other
// numbers are ignored without an error.
void StatManager::incStat(int stat, float amount)
{
    switch (stat)
    {
    case EngineStats::TriCount: _triangles += uint32_t(std::nearbyint(amount)); break;
    case EngineStats::BatchCount: _batches += uint32_t(std::nearbyint(amount)); break;
    case EngineStats::LightPassCount: _lightPasses += uint32_t(std::nearbyint(amount)); break;
    case EngineStats::FrameTime: _frameTime += amount; break;
    }
}

// Null serves two callers: getStat reports the number as invalid, and TimedScope then measures
// nothing.
Timer* StatManager::getTimer(int stat)
{
    switch (stat)
    {
    case EngineStats::FrameTime: return &_frameTimer;
    case EngineStats::AnimationTime: return &_animationTimer;
    case EngineStats::GeoUpdateTime: return &_geometryTimer;
    case EngineStats::VisibilityTime: return &_visibilityTimer;
    }
    return nullptr;
}

int CapsManager::getCap(int cap)
{
    using Format = bgfx::TextureFormat;
    const bgfx::Caps& caps = *bgfx::getCaps();
    const auto hasFormat = [&caps](Format::Enum format) {
        constexpr uint32_t NATIVE = BGFX_CAPS_FORMAT_TEXTURE_2D, EMULATED = BGFX_CAPS_FORMAT_TEXTURE_2D_EMULATED;
        // Passes only when the native bit is set and the emulated bit is clear, so a format that
        // bgfx merely converts counts as missing.
        return (caps.formats[format] & (NATIVE | EMULATED)) == NATIVE;
    };
    // Yes or no answers come back as 1 or 0, case 10 as a count. Numbers not listed give 0, the
    // same as an absent feature.
    switch (cap)
    {
    case 1: return hasFormat(Format::BC1) && hasFormat(Format::BC2) && hasFormat(Format::BC3);
    case 2:
        return hasFormat(Format::PTC12) && hasFormat(Format::PTC12A) && hasFormat(Format::PTC14) &&
               hasFormat(Format::PTC14A);
    case 3: return hasFormat(Format::ETC1);
    case 4: return hasFormat(Format::RGBA16F);
    case 5: return hasFormat(Format::D16) || hasFormat(Format::D24);
    case 6: return (caps.supported & BGFX_CAPS_TEXTURE_COMPARE_LEQUAL) != 0;
    case 7: return (caps.supported & BGFX_CAPS_TEXTURE_3D) != 0;
    case 9: return 1;
    case 10: return caps.limits.maxFBAttachments;
    }
    return 0;
}

ExtensionManager::~ExtensionManager()
{
    // All extensions are released before the first is destroyed, since the vector frees them only
    // after this body. One may therefore still reach another in its release.
    for (const auto& extension : _extensions)
        extension->release();
}

bool ExtensionManager::installExtension(std::unique_ptr<IExtension> extension)
{
    // Listed before init runs, so the extension can be found by name during it. One whose init
    // returns false stays listed and still receives reset and release.
    _extensions.push_back(std::move(extension));
    return _extensions.back()->init();
}

IExtension* ExtensionManager::getExtension(const std::string& name) const
{
    // The comparison is case-sensitive, and of two extensions with the same name the first
    // installed is found.
    for (const auto& extension : _extensions)
        if (name == extension->getName())
            return extension.get();
    return nullptr;
}

void ExtensionManager::reset(bool before)
{
    for (const auto& extension : _extensions)
        extension->reset(before);
}

bool isEqual(const char* a, const char* b)
{
    const auto lower = [](char c) { return c >= 'A' && c <= 'Z' ? char(c + 32) : c; };
    // Testing the end of a is enough: if b is shorter, its terminator differs from the character
    // in a and ends the loop before either is read too far.
    while (*a && lower(*a) == lower(*b))
    {
        ++a;
        ++b;
    }
    // Equal only if both ended together: for "ab" and "abc" this compares the terminator with 'c'.
    return lower(*a) == lower(*b);
}

void reportStubbed(const char* text, std::source_location where)
{
    static std::set<std::string> told;
    // Insertion reports whether the text was new. The text alone is the key, so the same words
    // from a second place stay silent.
    if (told.insert(text).second)
    {
        const char* slash = std::strrchr(where.file_name(), '/');
        std::fprintf(stderr, "STUBBED: %s at %s (%s:%u)\n", text, where.function_name(),
                     slash ? slash + 1 : where.file_name(), unsigned(where.line()));
    }
}

} // namespace h3dBgfx
