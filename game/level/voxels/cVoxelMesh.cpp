/*
 * Turns the visible faces of a voxel set into shaded quads, and writes those out as vertices and
 * triangles. The constructor walks the cells in rising order and packs cell and face into one
 * sortable number; that order lets it step through an earlier mesh's quads alongside and copy
 * those that no change can have touched. Position and normal are not stored but worked out from
 * that number when the quads are written, either into geometry data or into the renderer's own
 * arrays. Both ways give four vertices a quad in the same order, which the triangles rely on.
 */
#include "game/level/voxels/cVoxelMesh.h"

#include "engine/render/cRenderResGeometry.h"
#include "game/level/voxels/cCornerShades.h"
#include "game/level/voxels/voxelFaces.h"
#include "h3d-bgfx/hbGeometry.h"

#include <algorithm>
#include <bit>
#include <climits>
#include <cstring>
#include <span>

using namespace Zelk;
using sQuad = cVoxelMesh::sQuad;

namespace
{

// The cell's index sits above these bits: index 100 and face 4 make 100 * 8 + 4 = 804. The index
// must therefore stay below 2^29.
constexpr int FACE_BITS = 3; // of a quad's place
constexpr vec2 TEX_COORDS[] = {{0.0f, 0.0f}, {1.0f, 0.0f}, {1.0f, 1.0f}, {0.0f, 1.0f}};

int getFace(const sQuad& quad)
{
    return quad.place % (1 << FACE_BITS);
}

template <class Index>
void writeTriangles(Index* indices, size_t vertex, size_t quadCount)
{
    // Two triangles share the diagonal from the first corner to the third: vertex 4 gives 4, 5, 6
    // and 4, 6, 7. `Index` must be wide enough for the last vertex.
    for (; quadCount > 0; quadCount--, vertex += 4)
        indices = std::ranges::copy(std::array{Index(vertex), Index(vertex + 1), Index(vertex + 2), Index(vertex),
                                               Index(vertex + 2), Index(vertex + 3)},
                                    indices)
                      .out;
}

/// The quads of an earlier mesh of the same grid, as far as they still hold.
class cReusableQuads
{
public:
    cReusableQuads() = default;
    // Both sets must have the same grid, as rows are compared index by index. The quads are only
    // viewed, so their mesh must outlive this object.
    cReusableQuads(std::span<const sQuad> quads, const sVoxelData& before, const sVoxelData& now)
        : mQuads(quads), mRowsPerSlice(now.size.y), mStale(size_t(now.size.y) * now.size.z)
    {
        if (!quads.empty())
            sVoxelBox{{}, {1, now.size.y, now.size.z}}.forEach([&](const vec3i& row) { compare(before, now, row); });
    }

    /// Null when it must be worked out. Ask in rising order.
    const sQuad* find(const vec3i& cell, uint32_t place)
    {
        // Both sides are sorted by place, so quads passed here belong to faces that are gone, and
        // the whole walk is linear. Asking for a lower place later would miss its quad.
        while (!mQuads.empty() && mQuads.front().place < place)
            mQuads = mQuads.subspan(1);
        // The face was hidden before, so there is nothing to take over.
        if (mQuads.empty() || mQuads.front().place != place)
            return nullptr;
        // An untouched row has first above last, so no cell lies within it and the quad holds.
        const sStretch& stale = mStale[cell.y + mRowsPerSlice * cell.z];
        return cell.x >= stale.first && cell.x <= stale.last ? nullptr : &mQuads.front();
    }

private:
    // One stretch a row also covers the cells between two distant changes. That works out some
    // quads needlessly, but keeps no stale one.
    struct sStretch
    {
        int first = INT_MAX, last = INT_MIN;

        void add(int from, int to) { *this = {std::min(first, from), std::max(last, to)}; }
    };

    /// Masks say which faces there are, but not how they look.
    static bool looksAlike(uint32_t a, uint32_t b) { return !a == !b && ((a ^ b) & VOXEL_COLOR_BITS) == 0; }

    void compare(const sVoxelData& before, const sVoxelData& now, const vec3i& row)
    {
        const size_t first = now.indexOf(0, row.y, row.z);
        const uint32_t *old = &before.voxels[first], *fresh = &now.voxels[first];
        if (std::memcmp(old, fresh, now.size.x * sizeof(uint32_t)) == 0)
            return;

        // A voxel at x = 20 that changes marks 20 - SHADE_REACH to 20 + SHADE_REACH. The ends may
        // lie outside the grid, as they are only compared with.
        sStretch changed;
        for (int x = 0; x < now.size.x; x++)
            if (!looksAlike(old[x], fresh[x]))
                changed.add(x - SHADE_REACH, x + SHADE_REACH);
        // Only masks differ in this row. Faces that appeared or vanished show in the places asked
        // for, and the shade of the others stays.
        if (changed.first > changed.last)
            return;

        // Shade reaches across rows and slices as well. The box's upper end is exclusive, hence
        // the added one, and clipping keeps the index into `mStale` within range.
        const vec3i reach = {0, SHADE_REACH, SHADE_REACH};
        now.clip({row - reach, row + reach + vec3i{1, 1, 1}}).forEach([&](const vec3i& near) {
            mStale[near.y + mRowsPerSlice * near.z].add(changed.first, changed.last);
        });
    }

    std::span<const sQuad> mQuads; // those not passed yet
    int mRowsPerSlice = 0;
    std::vector<sStretch> mStale; // of each row, the cells within reach of a change
};

sQuad makeQuad(cCornerShades& shades, uint32_t voxel, const vec3i& cell, int face, uint32_t place)
{
    // The place must be that of this cell and face, since position and normal are later read back
    // from it.
    sQuad quad = {place, {}};
    for (size_t corner = 0; corner < quad.colors.size(); corner++)
        quad.colors[corner] = shades.shade(voxel, cell + VOXEL_FACES[face].corners[corner], face);
    return quad;
}

} // namespace

// The clone is what later calls compare with, so the caller may go on changing its set.
cVoxelMesh::cVoxelMesh(const sVoxelData& set, const sVoxelBox& box, const cVoxelMesh* earlier)
    : mSet(set.clone()), mBox(set.clip(box))
{
    cReusableQuads reusable;
    // With another grid the same place would mean another cell, so such a mesh is left unused and
    // every quad is worked out.
    if (earlier && earlier->hasGridOf(set, box))
    {
        reusable = {earlier->mQuads, *earlier->mSet, set};
        mQuads.reserve(earlier->mQuads.size() * 5 / 4); // a hole has walls
    }

    // Looks at the whole set, not just the box, so voxels outside the box still darken the
    // corners.
    cCornerShades shades(set);
    set.forEachVoxel(mBox, [&](const vec3i& cell) {
        const uint32_t voxel = set.at(cell);
        for (uint32_t faces = getVisibleFaces(voxel); faces; faces &= faces - 1)
        {
            // The division moves the first face's bit down to bit 0, so the lowest bit left is the
            // index into `VOXEL_FACES`; its entries must follow the order of the mask bits. Bits 2
            // and 4 give faces 2 and 4, in rising order as `find` needs.
            const int face = std::countr_zero(faces / eVoxelMask::PlusX);
            const uint32_t place = uint32_t(set.indexOf(cell.x, cell.y, cell.z)) << FACE_BITS | face;
            if (const sQuad* known = reusable.find(cell, place))
                mQuads.push_back(*known);
            else
                mQuads.push_back(makeQuad(shades, voxel, cell, face, place));
        }
    });
}

bool cVoxelMesh::shows(const sVoxelData& set, const sVoxelBox& box) const
{
    // Masks count too, since they decide which faces are there.
    return hasGridOf(set, box) && mSet->voxels == set.voxels;
}

bool cVoxelMesh::isDentedInto(const sVoxelData& set, const sVoxelBox& box) const
{
    if (!hasGridOf(set, box))
        return false;
    // The net gain in empty cells: three knocked out and one filled in give 2. Equal voxels give
    // 0, which is no dent. The answer only picks a way to build; which quads hold is checked cell
    // by cell later.
    ptrdiff_t lost = 0;
    for (size_t first = 0, width = set.size.x; first < set.voxels.size(); first += width)
    {
        const std::span before(&mSet->voxels[first], width), now(&set.voxels[first], width);
        // Few rows differ, and comparing is much quicker than counting.
        if (!std::equal(now.begin(), now.end(), before.begin()))
            lost += std::ranges::count(now, 0u) - std::ranges::count(before, 0u);
    }
    return lost > 0;
}

void cVoxelMesh::appendTo(cRenderResGeometryData& geometry) const
{
    size_t vertex = appendQuads(geometry, mQuads.size());
    // `appendQuads` leaves colours alone, because palette geometry has none. They must match the
    // positions before they are indexed by vertex.
    geometry.colors.resize(geometry.positions.size());

    for (const sQuad& quad : mQuads)
    {
        placeQuad(geometry, vertex, getVoxelCorner(quad), getFace(quad));
        std::ranges::copy(quad.colors, &geometry.colors[vertex]);
        vertex += quad.colors.size();
    }
}

void cVoxelMesh::upload(cRenderResGeometry& geometry) const
{
    using enum eRenderResGeometryStream;
    const size_t quadCount = std::max<size_t>(mQuads.size(), 1); // the renderer takes no empty geometry
    h3dLoadGeometry(geometry.getHandle(), int(4 * quadCount), int(6 * quadCount));

    void* indices = geometry.mapStream(Indices, false, true);
    // The renderer chose the width of the indices; writing the other one would garble them or run
    // past the array.
    if (geometry.isIndices16bit())
        writeTriangles(static_cast<uint16_t*>(indices), 0, quadCount);
    else
        writeTriangles(static_cast<uint32_t*>(indices), 0, quadCount);
    geometry.unmapStream();

    auto* position = static_cast<h3dBgfx::Vec3f*>(geometry.mapStream(Positions, false, true));
    auto* space = static_cast<h3dBgfx::VertexTangentSpace*>(geometry.mapStream(TangentSpace, false, true));
    auto* rest = static_cast<h3dBgfx::VertexStaticData*>(geometry.mapStream(Static, false, true));
    // The three pointers advance together, one vertex at a time, so quad n fills vertices 4n to 4n
    // + 3, as its triangles expect.
    for (const sQuad& quad : mQuads)
    {
        const sVoxelFace& face = VOXEL_FACES[getFace(quad)];
        const vec3 voxelCorner = getVoxelCorner(quad), normal = face.normal.toFloat();
        for (size_t corner = 0; corner < 4; corner++, position++, space++, rest++)
        {
            const vec3 point = voxelCorner + face.corners[corner].toFloat();
            *position = {point.x, point.y, point.z};
            space->normal = {normal.x, normal.y, normal.z};
            std::memcpy(rest->texCoord0, &TEX_COORDS[corner], sizeof rest->texCoord0);
            std::memcpy(rest->color, &quad.colors[corner], sizeof rest->color);
            rest->weights[0] = 255; // not skinned
        }
    }
    geometry.unmapStream(); // all three
}

vec3 cVoxelMesh::getVoxelCorner(const sQuad& quad) const
{
    const uint32_t width = mSet->size.x, height = mSet->size.y;
    // Undoes the packing, with x running fastest, then y, then z. In a grid 10 wide and 5 high,
    // place 1020 is index 127: x = 7, row 12, so y = 2 and z = 2.
    const uint32_t index = quad.place >> FACE_BITS, row = index / width;
    return mSet->origin.toFloat() + vec3i{int(index % width), int(row % height), int(row / height)}.toFloat();
}

bool cVoxelMesh::hasGridOf(const sVoxelData& set, const sVoxelBox& box) const
{
    // The box is clipped first, so two boxes that differ only outside the set count as equal.
    return mSet->origin == set.origin && mSet->size == set.size && mBox == set.clip(box);
}

size_t appendQuads(cRenderResGeometryData& geometry, size_t count)
{
    const size_t first = geometry.positions.size(), end = first + 4 * count;
    geometry.positions.resize(end);
    geometry.normals.resize(end);
    geometry.texCoords.resize(end);

    const size_t firstIndex = geometry.indices.size();
    geometry.indices.resize(firstIndex + 6 * count);
    // Indices count from the start of the whole geometry: after 8 vertices, one more quad gets 8,
    // 9, 10 and 8, 10, 11.
    writeTriangles(geometry.indices.data() + firstIndex, first, count);
    return first;
}

void placeQuad(cRenderResGeometryData& geometry, size_t vertex, const vec3& voxelCorner, int face)
{
    // The four vertices must exist already, and whatever texture coordinates they had are
    // replaced.
    for (size_t corner = 0; corner < 4; corner++)
    {
        geometry.positions[vertex + corner] = voxelCorner + VOXEL_FACES[face].corners[corner].toFloat();
        geometry.normals[vertex + corner] = VOXEL_FACES[face].normal.toFloat();
        geometry.texCoords[vertex + corner] = TEX_COORDS[corner];
    }
}
