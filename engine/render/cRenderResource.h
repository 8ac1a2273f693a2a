#pragma once

#include "engine/render/h3dext.h"

#include <string>

namespace Zelk
{

/// Keeps one resource of the renderer alive: what no such object and no part of the scene refers to any more goes with
/// the frame. Copying is cheap. An empty one does nothing and answers 0, false, null or "". Main thread only.
///
/// Made by name, the resource is found or registered, and waits for its file until it is loaded. Without a name it is
/// a new one that nobody else finds and no file belongs to.
class cRenderResource
{
public:
    explicit cRenderResource(int handle = 0);
    cRenderResource(int type, const std::string& name, int flags); // flags: h3dBgfx::ResourceFlags
    cRenderResource(const cRenderResource& other);
    cRenderResource& operator=(cRenderResource other) noexcept;
    ~cRenderResource();

    int getHandle() const { return mHandle; }
    explicit operator bool() const { return mHandle != 0; }

    int getType() const { return mHandle ? h3dGetResType(mHandle) : 0; }
    const char* getName() const { return mHandle ? h3dGetResName(mHandle) : ""; }
    bool isLoaded() const { return mHandle && h3dIsResLoaded(mHandle); }

    void loadFromFile(); // at once, unless it is loaded
    void loadDefault();  // keeps what it was created with, and no longer waits for a file
    void load(const char* data, int size);
    void unload();

    /// A copy that nobody holds yet: make an object of the handle at once.
    int clone(const std::string& newName) const;

protected:
    int mHandle = 0;
};

class cRenderResAnimation : public cRenderResource
{
public:
    explicit cRenderResAnimation(int handle = 0) : cRenderResource(handle) {}
    explicit cRenderResAnimation(const std::string& name, int flags = 0)
        : cRenderResource(h3dBgfx::ResourceTypes::Animation, name, flags)
    {}
};

/// What a camera draws, in which order and into which buffers.
class cRenderResPipeline : public cRenderResource
{
public:
    explicit cRenderResPipeline(int handle = 0) : cRenderResource(handle) {}
    explicit cRenderResPipeline(const std::string& name, int flags = 0)
        : cRenderResource(h3dBgfx::ResourceTypes::Pipeline, name, flags)
    {}
};

class cRenderResShader : public cRenderResource
{
public:
    explicit cRenderResShader(int handle = 0) : cRenderResource(handle) {}
    explicit cRenderResShader(const std::string& name, int flags = 0)
        : cRenderResource(h3dBgfx::ResourceTypes::Shader, name, flags)
    {}

    /// Compiles the variant for these shader flags now, not when it is first drawn.
    bool preloadCombination(uint64_t flags) { return mHandle && h3dShaderPreLoadCombination(mHandle, flags); }
};

/// A file of particle effects.
class cRenderResPyro : public cRenderResource
{
public:
    explicit cRenderResPyro(int handle = 0) : cRenderResource(handle) {}
    explicit cRenderResPyro(const std::string& name, int flags = 0)
        : cRenderResource(H3DEXTPyro::RESOURCE_TYPE, name, flags)
    {}
};

} // namespace Zelk
