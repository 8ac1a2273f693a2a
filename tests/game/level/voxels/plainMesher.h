/*
 * Produces the geometry that the real mesher is measured against, with no shortcuts or reuse. It
 * first counts the visible faces, then makes room for their quads and fills them in the same cell
 * order. Tests compare the outcome byte by byte, so the order of cells, faces and corners matters
 * here as much as the values.
 */
#pragma once

#include "engine/render/cRenderResGeometry.h"
#include "game/level/voxels/cVoxelMesh.h"
#include "game/level/voxels/voxelFaces.h"

#include <bit>

/// Meshing at its simplest: every corner of every face looks at all of its 108 cells.
inline Zelk::cRenderResGeometryData meshPlainly(const sVoxelData& set, const sVoxelBox& box)
{
    size_t faceCount = 0;
    // Empty voxels are counted too but get no quads below, so their mask must have no face bits.
    box.forEach([&](const vec3i& cell) { faceCount += std::popcount(getVisibleFaces(set.at(cell))); });

    Zelk::cRenderResGeometryData data;
    size_t vertex = appendQuads(data, faceCount);
    data.colors.resize(data.positions.size());
    box.forEach([&](const vec3i& cell) {
        const uint32_t voxel = set.at(cell);
        for (int face = 0; voxel && face < 6; face++)
        {
            if (!(getVisibleFaces(voxel) & VOXEL_FACES[face].mask))
                continue;
            placeQuad(data, vertex, (set.origin + cell).toFloat(), face);
            for (int corner = 0; corner < 4; corner++)
            {
                uint32_t occluder;
                const float sky = set.getVoxelSideAO(set.origin + cell, face, corner, occluder);
                const float tint = float(occluder >> 24) / 255.0f * 0.5f;
                // The neighbour's colour makes up at most half: a top byte of 255 gives 0.5. The
                // visible share of sky goes into the top byte.
                data.colors[vertex++] = lerpColor(voxel, occluder, tint) | uint32_t(sky * 255.0f) << 24;
            }
        }
    });
    return data;
}

inline Zelk::cRenderResGeometryData toGeometry(const cVoxelMesh& mesh)
{
    Zelk::cRenderResGeometryData data;
    mesh.appendTo(data);
    return data;
}
