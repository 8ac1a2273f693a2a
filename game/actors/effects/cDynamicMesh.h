#pragma once

#include "engine/render/cRenderNodeModel.h"
#include "h3d-bgfx/hbGeometry.h"

#include <memory>
#include <span>

/// Triangles in the scene whose vertices their owner rewrites while the game runs. The vertices are in the world's
/// coordinates, so the mesh is never culled. At first all are white, face up and lie in one point.
class cDynamicMesh
{
public:
    /// The vertices, to read and write until `unmap`.
    struct sVertices
    {
        std::span<Zelk::vec3> positions;
        std::span<h3dBgfx::VertexStaticData> looks; // texture coordinates and colours
    };

    /// `nameFormat` makes the name of its geometry from its address.
    cDynamicMesh(const char* nameFormat, const char* material, int vertexCount, std::vector<uint32_t> indices);

    /// Appends the two triangles between two pairs of vertices, each given by its first.
    static void addQuad(std::vector<uint32_t>& indices, uint32_t pair, uint32_t nextPair);

    sVertices map();
    void unmap() { mGeometry.unmapStream(); }

    void drawOnly(int indexCount, int vertexCount); // the first so many
    Zelk::cRenderNodeModel& getNode() const { return *mNode; }

private:
    Zelk::cRenderResGeometry mGeometry;
    std::unique_ptr<Zelk::cRenderNodeModel> mNode;
};
