/*
 * Holds one reference to a render resource and gives it back on destruction, so that a resource
 * stays while a wrapper names it. Handle 0 makes an empty wrapper, on which loading and unloading
 * do nothing. Constructing, copying and loading belong on the main thread.
 */
#include "engine/render/cRenderResource.h"

#include "engine/core/cTaskManager.h"
#include "engine/render/cRenderRoot.h"

namespace Zelk
{

cRenderResource::cRenderResource(int handle) : mHandle(handle)
{
    _checkMainThread("cRenderResource(H3DRes)");
    if (mHandle)
        h3dAddResourceRef(mHandle);
}

cRenderResource::cRenderResource(int type, const std::string& name, int flags)
{
    _checkMainThread("cRenderResource(type,name,flags)");
    // The call already counts a reference for this object. If the type and name exist, it gives
    // the handle of that resource.
    mHandle = h3dAddResource(type, name.c_str(), flags);
}

cRenderResource::cRenderResource(const cRenderResource& other) : mHandle(other.mHandle)
{
    _checkMainThread("cRenderResource(cRenderResource&)");
    if (mHandle)
        h3dAddResourceRef(mHandle);
}

// The parameter is a copy with its own reference. After the swap it carries the old handle, which
// its destructor gives back, so assigning an object to itself works too.
cRenderResource& cRenderResource::operator=(cRenderResource other) noexcept
{
    std::swap(mHandle, other.mHandle);
    return *this;
}

cRenderResource::~cRenderResource()
{
    if (mHandle)
        h3dRemoveResource(mHandle);
}

void cRenderResource::loadFromFile()
{
    _checkMainThread("cRenderResource::loadFromFile()");
    if (mHandle)
        cSingleton<cRenderRoot>::mSingleton->loadResource(mHandle);
}

void cRenderResource::loadDefault()
{
    _checkMainThread("cRenderResource::loadDefault()");
    if (mHandle)
        h3dLoadResource(mHandle, nullptr, 0);
}

void cRenderResource::load(const char* data, int size)
{
    _checkMainThread("cRenderResource::load(char*,int)");
    if (mHandle)
        h3dLoadResource(mHandle, data, size);
}

void cRenderResource::unload()
{
    _checkMainThread("cRenderResource::unload()");
    if (mHandle)
        h3dUnloadResource(mHandle);
}

int cRenderResource::clone(const std::string& newName) const
{
    const int copy = mHandle ? cSingleton<cRenderRoot>::mSingleton->cloneResource(mHandle, newName.c_str()) : 0;
    // Drops the reference that the clone came with. The number returned owns nothing, so whoever
    // keeps it must wrap it.
    if (copy)
        h3dRemoveResource(copy);
    return copy;
}

} // namespace Zelk
