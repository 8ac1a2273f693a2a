#pragma once

#include <bgfx/bgfx.h>

namespace h3dBgfx
{

/// Destroys a GPU object, if there is one, and forgets it.
template <class Handle>
void destroyHandle(Handle& handle)
{
    if (bgfx::isValid(handle))
        bgfx::destroy(handle);
    handle = BGFX_INVALID_HANDLE;
}

} // namespace h3dBgfx
