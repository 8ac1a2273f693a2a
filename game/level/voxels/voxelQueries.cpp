/*
 * Traces rays through voxel grids cell by cell, and finds or empties the voxels inside a sphere. A
 * ray is split into one sAxisWalk per axis; sVoxelData::rayCast moves all three to where the ray
 * comes near the grid, then keeps stepping the axis whose cell border comes first. The search over
 * several sets and the occlusion estimate are built on that walk. The sphere functions share
 * getSphereCells for the range and isVoxelInSphere for the exact test.
 */
#include "game/level/voxels/voxelQueries.h"

#include "engine/core/random.h"
#include "engine/core/scalar.h"

#include <cfloat>

using namespace Zelk;

namespace
{

constexpr float PARALLEL = 0.000001f; // a direction's component up to this leads nowhere
constexpr float MARGIN = 1.000001f;   // cells: a ray starts outside the grid, so that its first hit has a face
constexpr float NEVER = FLT_MAX;

/// A ray's way through a grid, seen along one axis. Places are counted from the grid's origin.
struct sAxisWalk
{
    float from, direction;
    int cellCount;

    int cell = 0;
    int step = 0;
    float cost = NEVER;     // of crossing a cell, in lengths of the direction
    float boundary = NEVER; // where the ray leaves the cell

    /// Where the ray comes near the grid.
    float getArrival() const
    {
        // From -5 with a direction of 2 the ray gets to the margin after about 2. A start outside
        // that moves away or runs parallel gives NEVER, which ends the cast at once.
        const float low = -MARGIN, high = float(cellCount) + MARGIN;
        if (from < low)
            return direction > PARALLEL ? (low - from) / direction : NEVER;
        if (from > high)
            return direction < -PARALLEL ? (high - from) / direction : NEVER;
        return 0.0f;
    }

    void begin(float distance)
    {
        // Clamped, since converting a float that does not fit an int is undefined; fmax also turns
        // NaN into -2.
        const float place = std::fmin(std::fmax(from + direction * distance, -2.0f), float(cellCount) + 2.0f);
        cell = int(std::floor(place));
        step = (direction > 0.0f) - (direction < 0.0f);
        if (!(std::abs(direction) > PARALLEL))
            return;
        cost = 1.0f / std::abs(direction);
        // From 2.25 with a direction of 0.5 the cell is 2, crossing one costs 2, and the ray
        // leaves after 0.75 * 2 = 1.5.
        boundary = distance + (step > 0 ? float(cell + 1) - place : place - float(cell)) * cost;
    }

    bool isInside() const { return cell >= 0 && cell < cellCount; }
    bool hasLeft() const { return step > 0 ? cell >= cellCount : cell < 0; }
};

/// Spread over the faces of a cube, 7 by 7 on each.
std::vector<vec3> makeSkyDirections()
{
    std::vector<vec3> directions;
    for (int i = -3; i <= 3; i++)
    {
        for (int k = -3; k <= 3; k++)
        {
            // The middles of seven equal strips from -1 to 1, so -6/7 to 6/7; 294 directions in
            // all.
            const float a = float(i) * 2.0f / 7.0f, b = float(k) * 2.0f / 7.0f;
            for (const vec3& point : {vec3{a, b, 1}, {a, b, -1}, {a, 1, b}, {a, -1, b}, {1, b, a}, {-1, b, a}})
                directions.push_back(normalized(point));
        }
    }
    return directions;
}

bool isVoxelInSphere(const sVoxelData& set, const vec3i& cell, const vec3& center, float radius)
{
    constexpr vec3 TO_MIDDLE = {0.5f, 0.5f, 0.5f};
    return set.at(cell) && lengthSquared(set.origin.toFloat() + TO_MIDDLE + cell.toFloat() - center) < square(radius);
}

} // namespace

bool sVoxelData::rayCast(const vec3& from, const vec3& direction, float maxDistance, sRaycastResult& result) const
{
    const vec3 start = from - origin.toFloat();
    sAxisWalk axes[] = {{start.x, direction.x, size.x}, {start.y, direction.y, size.y}, {start.z, direction.z, size.z}};
    const auto& [x, y, z] = axes;

    result.distance = 0.0f;
    // The latest of the three, since the ray is near the grid only once it is so along every axis.
    const float arrival = std::max({x.getArrival(), y.getArrival(), z.getArrival()});
    if (arrival >= NEVER || arrival > maxDistance)
        return false;
    for (sAxisWalk& axis : axes)
        axis.begin(arrival);

    for (vec3i normal; !x.hasLeft() && !y.hasLeft() && !z.hasLeft();)
    {
        // Chosen before the test for a hit, because a hit reports where the ray leaves. From x =
        // 0.5 with direction (1, 0, 0) and a voxel in cell 2, the borders at 1 and 2 are crossed,
        // and the hit has distance 3 and normal (-1, 0, 0).
        const int next = x.boundary < y.boundary && x.boundary < z.boundary ? 0 : y.boundary < z.boundary ? 1 : 2;
        sAxisWalk& axis = axes[next];
        if (x.isInside() && y.isInside() && z.isInside() && at(x.cell, y.cell, z.cell))
        {
            result = {origin + vec3i{x.cell, y.cell, z.cell}, normal, axis.boundary};
            return true;
        }
        // Tested after the hit, so a voxel entered in time counts even if the ray leaves it beyond
        // maxDistance.
        if (axis.boundary >= NEVER || axis.boundary > maxDistance)
            return false;

        axis.cell += axis.step;
        axis.boundary += axis.cost;
        normal = {};
        normal[next] = -axis.step;
    }
    return false;
}

int rayCast(std::span<const sVoxelData* const> sets, const vec3& from, const vec3& direction, float maxDistance,
            sRaycastResult& result)
{
    int nearest = -1;
    // Hits are ranked by where the ray leaves the voxel, which may be past maxDistance. On a tie
    // the earlier set wins; without a hit this value stays in the result.
    result.distance = maxDistance + 1.0f;
    for (size_t i = 0; i < sets.size(); i++)
    {
        sRaycastResult hit;
        if (sets[i]->rayCast(from, direction, maxDistance, hit) && hit.distance < result.distance)
        {
            result = hit;
            nearest = int(i);
        }
    }
    return nearest;
}

float rayCastOcclusion(const sVoxelData& set, const vec3& point, const vec3& normal, float maxDistance)
{
    constexpr float MIN_WEIGHT = 0.0001f;
    constexpr float HEAD_START = 0.01f; // off the surface on which the point lies
    static const std::vector<vec3> directions = makeSkyDirections();

    float blocked = 0.0f, total = 0.0f;
    for (const vec3& direction : directions)
    {
        const float weight = dot(direction, normal);
        if (weight < MIN_WEIGHT)
            continue;
        total += weight;
        // Full weight up to half of maxDistance, then fading to none at its end: with 8, a hit at
        // 6 counts half.
        if (sRaycastResult hit; set.rayCast(point + direction * HEAD_START, direction, maxDistance, hit))
            blocked += weight * saturate(2.0f - 2.0f * hit.distance / maxDistance);
    }
    return total > 0.0f ? blocked / total : 0.0f;
}

sVoxelBox getSphereCells(const sVoxelData& set, const vec3& center, float radius)
{
    const vec3 origin = set.origin.toFloat();
    const auto toCell = [&](const vec3& point) {
        // Clamped while still a float, so an infinite radius gives the whole grid instead of a
        // cast out of range.
        const vec3 inside = min(max(point - origin, {}), set.size.toFloat()); // these also do away with NaN
        return vec3i{int(inside.x), int(inside.y), int(inside.z)};
    };
    const auto& [x, y, z] = center;
    return set.clip({toCell({std::floor(x - radius), std::floor(y - radius), std::floor(z - radius)}),
                     toCell({std::ceil(x + radius), std::ceil(y + radius), std::ceil(z + radius)})});
}

bool intersectVoxelSphere(const sVoxelData& set, const vec3& center, float radius)
{
    const sVoxelBox cells = getSphereCells(set, center, radius);
    // Plain loops, since forEach could not stop at the first hit.
    for (int z = cells.start.z; z < cells.end.z; z++)
        for (int y = cells.start.y; y < cells.end.y; y++)
            for (int x = cells.start.x; x < cells.end.x; x++)
                if (isVoxelInSphere(set, {x, y, z}, center, radius))
                    return true;
    return false;
}

int removeSphere(sVoxelData& set, const vec3& center, float radius, vec3* colors, int capacity)
{
    int written = 0;
    getSphereCells(set, center, radius).forEach([&](const vec3i& cell) {
        if (!isVoxelInSphere(set, cell, center, radius))
            return;
        // Cells are emptied even when there is no room left, so the result can be less than the
        // number removed.
        if (written < capacity)
            colors[written++] = getVoxelColor(set.at(cell));
        set.at(cell) = 0;
    });
    return written;
}

bool getRandomColorsFromSurface(const sVoxelData& set, std::vector<vec3>& colors, int count)
{
    constexpr vec3 SOOT = {0.1f, 0.1f, 0.1f}; // when nothing can be seen
    if (!set.palette)
        return false;

    // One element a voxel, so a colour that covers more of the surface is picked more often. The
    // 12 bits of an entry reach 4095, past the end of the palette, hence the range test.
    std::vector<uint32_t> surface; // the entry of each voxel
    for (const uint32_t voxel : set.voxels)
        if (getVoxelMask(voxel) & eVoxelMask::Faces && getVoxelEntry(voxel) < sVoxelAnimPalette::ENTRY_COUNT)
            surface.push_back(getVoxelEntry(voxel));

    for (int i = 0; i < count; i++)
        colors.push_back(
            surface.empty() ? SOOT : getVoxelColor(set.palette->entries[surface[randomInt(int(surface.size()))]][0]));
    return true;
}
