#pragma once

#include "engine/render/cRenderResModel.h"

namespace Zelk
{

/// Simple models made in code. Each is built once.
struct cRenderPrimitives
{
    static cRenderResModel cube();  // the edges of a cube of size 1 around the origin
    static cRenderResModel prism(); // with six sides, 1 thick, from z = 0 to z = 1

    /// Lays the prism from one point to another.
    static matrix4 transformPrism(const vec3& from, const vec3& to, float width);

    /// Shows a physics mesh. `vertices` begin with three floats each, `stride` bytes apart.
    static cRenderResModel physicsMesh(const std::string& name, const void* vertices, int stride, int vertexCount,
                                       const uint32_t* indices, int indexCount);
};

} // namespace Zelk
