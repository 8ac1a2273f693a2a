/*
 * Wraps one dynamic geometry in a model with a single mesh. The indices are fixed at construction;
 * afterwards the owner rewrites vertices between `map` and `unmap`, and uses `drawOnly` to show
 * just the front part of both lists.
 */
#include "game/actors/effects/cDynamicMesh.h"

#include "engine/core/scalar.h"

#include <cstdio>

using namespace Zelk;
using h3dBgfx::ResourceFlags;

static constexpr uint32_t WHITE = 0xffffffff;

cDynamicMesh::cDynamicMesh(const char* nameFormat, const char* material, int vertexCount, std::vector<uint32_t> indices)
{
    // Counted before the move, which empties the vector that the mesh's range is made from.
    const int indexCount = int(indices.size());
    cRenderResGeometryData data;
    data.indices = std::move(indices);
    data.positions.resize(vertexCount);
    data.normals.resize(vertexCount, Y_AXIS);
    data.colors.resize(vertexCount, WHITE);

    char name[64];
    // The format must take one pointer, as `%p` does. A name longer than 63 characters is cut.
    std::snprintf(name, sizeof(name), nameFormat, static_cast<void*>(this));
    mGeometry = cRenderResGeometry(name, ResourceFlags::GeoDynamic | ResourceFlags::NotQueried);
    mGeometry.unload(); // one that had this address a moment ago may have left its own behind
    mGeometry.load(data);

    cRenderResModel model("");
    model.load(name, {{"mesh", material, 0, indexCount, 0, vertexCount - 1}});
    mNode = std::make_unique<cRenderNodeModel>(nullptr, model);
    mNode->setNodeFlags(h3dBgfx::SceneNodeFlags::SkipCulling, true);
}

void cDynamicMesh::addQuad(std::vector<uint32_t>& indices, uint32_t pair, uint32_t nextPair)
{
    // Pairs 0 and 2 give the triangles 0, 2, 1 and 2, 3, 1, which wind the same way.
    indices.insert(indices.end(), {pair, nextPair, pair + 1, nextPair, nextPair + 1, pair + 1});
}

cDynamicMesh::sVertices cDynamicMesh::map()
{
    const size_t count = mGeometry.getVertexCount();
    void* positions = mGeometry.mapStream(eRenderResGeometryStream::Positions, true, true);
    void* looks = mGeometry.mapStream(eRenderResGeometryStream::Static, true, true);
    return {{static_cast<vec3*>(positions), count}, {static_cast<h3dBgfx::VertexStaticData*>(looks), count}};
}

void cDynamicMesh::drawOnly(int indexCount, int vertexCount)
{
    const int mesh = h3dGetNodeChild(mNode->getHandle(), 0);
    h3dSetNodeParamI(mesh, H3DMesh::BatchCountI, indexCount);
    // The last vertex is inclusive: 8 vertices end at 7.
    h3dSetNodeParamI(mesh, H3DMesh::VertREndI, vertexCount - 1);
}
