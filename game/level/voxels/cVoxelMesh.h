#pragma once

#include "game/level/voxels/sVoxelData.h"

namespace Zelk
{
class cRenderResGeometry;
struct cRenderResGeometryData;
} // namespace Zelk

/// The faces of a voxel set that can be seen, a quad each, with the shade baked into their corners (voxelFaces.h).
/// Needs no renderer. It keeps the voxels that it was made of, so that after a dent the next one can take over every
/// quad that lies out of the dent's reach.
class cVoxelMesh
{
public:
    struct sQuad
    {
        uint32_t place;                 // its cell's index and its face; quads are sorted by this
        std::array<uint32_t, 4> colors; // of the corners; the top byte is their share of the sky
    };

    /// Of the voxels in the box; those outside still cast their shade. `earlier` only makes it quicker.
    cVoxelMesh(const sVoxelData& set, const sVoxelBox& box, const cVoxelMesh* earlier = nullptr);

    bool shows(const sVoxelData& set, const sVoxelBox& box) const;
    /// Whether these could be its own voxels after some were knocked out.
    bool isDentedInto(const sVoxelData& set, const sVoxelBox& box) const;

    const std::vector<sQuad>& getQuads() const { return mQuads; }
    void appendTo(Zelk::cRenderResGeometryData& geometry) const;
    /// Loads an empty geometry with what `appendTo` gives, but straight into the renderer's arrays: going by way of a
    /// file's image would be half of what a dent costs.
    void upload(Zelk::cRenderResGeometry& geometry) const;

private:
    Zelk::vec3 getVoxelCorner(const sQuad& quad) const; // the lowest, in model space
    bool hasGridOf(const sVoxelData& set, const sVoxelBox& box) const;

    std::unique_ptr<const sVoxelData> mSet;
    sVoxelBox mBox;
    std::vector<sQuad> mQuads;
};

/// Adds `count` quads of zeros, with their triangles, and tells the first of their vertices.
size_t appendQuads(Zelk::cRenderResGeometryData& geometry, size_t count);
/// Gives the four vertices from `vertex` on their positions, normals and texture coordinates.
void placeQuad(Zelk::cRenderResGeometryData& geometry, size_t vertex, const Zelk::vec3& voxelCorner, int face);
