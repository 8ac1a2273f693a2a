/*
 * Builds small models from lists of vertices and indices. Each model is first asked for by name
 * and returned if it is loaded; otherwise its data goes to build, which loads a geometry and a
 * model that names it. The cube and the prism take one more reference, so that they outlive their
 * last user.
 */
#include "engine/render/cRenderPrimitives.h"

#include <cmath>
#include <cstring>

namespace Zelk
{

/// There is no file for any of them, also not when the graphics device was lost and content loads again.
constexpr int NO_FILE = h3dBgfx::ResourceFlags::NotQueried;

/// Fills a model with one mesh that uses the whole geometry.
static void build(cRenderResModel& model, const std::string& geometryName, const cRenderResGeometryData& data,
                  const std::string& meshName, const std::string& material,
                  eRenderPrimitiveType::Enum type = eRenderPrimitiveType::Triangles)
{
    cRenderResGeometry geometry(geometryName, NO_FILE);
    geometry.load(data);
    // The vertex range includes its last vertex, hence the minus one: 8 positions give the range 0
    // to 7.
    model.load(geometryName,
               {{meshName, material, 0, int(data.indices.size()), 0, int(data.positions.size()) - 1, type}});
}

cRenderResModel cRenderPrimitives::cube()
{
    cRenderResModel model("wire_cube_model", NO_FILE);
    if (model.isLoaded())
        return model;

    cRenderResGeometryData data;
    // Bits 0, 1 and 2 of the number choose the side in x, y and z, so corner 5 is (-0.5, 0.5,
    // -0.5). The indices join corners that differ in a single bit, which gives 12 edges.
    for (int corner = 0; corner < 8; corner++)
        data.positions.push_back({corner & 1 ? -0.5f : 0.5f, corner & 2 ? -0.5f : 0.5f, corner & 4 ? -0.5f : 0.5f});
    data.indices = {0, 1, 1, 3, 3, 2, 2, 0, 4, 5, 5, 7, 7, 6, 6, 4, 0, 4, 1, 5, 2, 6, 3, 7};
    build(model, "wire_cube_geom", data, "wire_cube", "editor/materials/wire.material", eRenderPrimitiveType::Lines);
    h3dAddResourceRef(model.getHandle()); // stays for good
    return model;
}

cRenderResModel cRenderPrimitives::prism()
{
    cRenderResModel model("flat_prism", NO_FILE);
    if (model.isLoaded())
        return model;

    constexpr uint32_t SIDES = 6;
    cRenderResGeometryData data;
    for (const float z : {0.0f, 1.0f})
    {
        for (uint32_t k = 0; k < SIDES; k++)
        {
            const float angle = float(k) / SIDES * 6.283185f;
            data.positions.push_back({0.5f * std::cos(angle), 0.5f * std::sin(angle), z});
        }
    }
    // Corners 0 to 5 lie at z = 0 and 6 to 11 at z = 1. Four triangles cover each hexagon.
    for (const uint32_t end : {0u, SIDES})
        for (const uint32_t corner : {0, 3, 1, 0, 4, 3, 0, 5, 4, 1, 3, 2})
            data.indices.push_back(end + corner);
    for (uint32_t k = 0; k < SIDES; k++)
    {
        // Wraps around, so the last side joins corners 5 and 11 to 0 and 6.
        const uint32_t next = (k + 1) % SIDES;
        for (const uint32_t corner : {k, SIDES + k, next, next, SIDES + k, SIDES + next})
            data.indices.push_back(corner);
    }
    build(model, "flat_prism_geom", data, "flat_prism_cube", "flat_color.material");
    h3dAddResourceRef(model.getHandle()); // stays for good
    return model;
}

matrix4 cRenderPrimitives::transformPrism(const vec3& from, const vec3& to, float width)
{
    if (from == to)
        return matrix4(quat(), from, vec3()); // without a direction there is nothing to see
    const vec3 way = to - from, along = normalized(way);
    // The helper axis must not be parallel to `along`, or the cross product would vanish. The x
    // axis serves when `along` has hardly any x in it, the y axis otherwise.
    const vec3 other = std::abs(along.x) < 0.05f ? vec3{1.0f, 0.0f, 0.0f} : vec3{0.0f, 1.0f, 0.0f};
    const vec3 side = normalized(cross(other, along)), up = cross(along, side);
    // Side and up have length 1 and are scaled by the width, while the third column is the whole
    // way, so the prism's end at z = 1 lands on `to`.
    const float columns[16] = {side.x * width, side.y * width, side.z * width, 0.0f, //
                               up.x * width,   up.y * width,   up.z * width,   0.0f, //
                               way.x,          way.y,          way.z,          0.0f, //
                               from.x,         from.y,         from.z,         1.0f};
    return matrix4(columns);
}

/// A triangle without an area, and a vertex without a triangle, has none.
static vec3 normalOrZero(const vec3& v)
{
    const float size = length(v);
    return size > 0.0f ? v / size : vec3();
}

cRenderResModel cRenderPrimitives::physicsMesh(const std::string& name, const void* vertices, int stride,
                                               int vertexCount, const uint32_t* indices, int indexCount)
{
    // A model already loaded under this name wins over the arrays passed in, so a different mesh
    // needs a different name.
    cRenderResModel model(name, NO_FILE);
    if (model.isLoaded())
        return model;

    cRenderResGeometryData data;
    data.positions.resize(vertexCount);
    for (int i = 0; i < vertexCount; i++)
        std::memcpy(&data.positions[i], static_cast<const char*>(vertices) + size_t(i) * stride, sizeof(vec3));
    data.indices.assign(indices, indices + indexCount);

    data.normals.resize(vertexCount);
    // Each triangle adds its unit normal to its three vertices, whatever its area, and the sums
    // are brought to length 1 afterwards. Indices must be below vertexCount; those left over after
    // the last full triple add nothing.
    for (int i = 0; i + 2 < indexCount; i += 3)
    {
        const vec3 &p0 = data.positions[indices[i]], &p1 = data.positions[indices[i + 1]],
                   &p2 = data.positions[indices[i + 2]];
        const vec3 normal = normalOrZero(cross(p0 - p1, p0 - p2));
        for (int corner = i; corner < i + 3; corner++)
            data.normals[indices[corner]] += normal;
    }
    std::transform(data.normals.begin(), data.normals.end(), data.normals.begin(), normalOrZero);
    build(model, name + "_geom", data, "mesh", "debug_physics.material");
    return model;
}

} // namespace Zelk
