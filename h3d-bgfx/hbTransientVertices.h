#pragma once

#include <bgfx/bgfx.h>

#include <cstdint>

namespace h3dBgfx
{

/// Room for vertices that live as long as the frame. False when there is too little left for all of them.
inline bool allocTransientVertices(bgfx::TransientVertexBuffer& buffer, uint32_t count,
                                   const bgfx::VertexLayout& layout)
{
    // bgfx answers at most `count`, unless less than one vertex is left: then it may be billions.
    if (bgfx::getAvailTransientVertexBuffer(count, layout) != count)
        return false;
    bgfx::allocTransientVertexBuffer(&buffer, count, layout);
    return true;
}

} // namespace h3dBgfx
