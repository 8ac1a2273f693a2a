/*
 * Works out how much sky reaches the corner of a voxel face, and scales colours into 16-bit
 * channels. getVoxelSideAO looks up a precomputed weight for each filled cell near the corner,
 * adds the weights up by octant and lets getSkyShare turn the sums into one share.
 */
#include "game/level/voxels/voxelFaces.h"

#include "engine/core/scalar.h"

using namespace Zelk;

namespace
{

constexpr int SPAN = 2 * SHADE_REACH;
constexpr sVoxelBox ALL_OFFSETS = {{-SHADE_REACH, -SHADE_REACH, -SHADE_REACH}, {SHADE_REACH, SHADE_REACH, SHADE_REACH}};

constexpr float FALLOFF = 1.4f;          // power of the squared distance
constexpr int FULL_OCTANT = 100;         // weight
constexpr float SKY_BY_WEIGHT = 0.0025f; // four full octants hide it all
constexpr float BLACK_BELOW = 0.2f;      // of the sky

int indexOf(const vec3i& offset)
{
    const vec3i cell = offset - ALL_OFFSETS.start;
    return cell.x + SPAN * (cell.y + SPAN * cell.z);
}

const auto WEIGHTS = [] {
    std::array<int, SPAN * SPAN * SPAN> weights;
    ALL_OFFSETS.forEach([&](const vec3i& offset) {
        // Measured to the middle of the cell. Offset (0, 0, 0) has a squared distance of 0.75 and
        // weighs 74; (1, 0, 0) has 2.75 and weighs 12.
        const float distance2 = lengthSquared(offset.toFloat() + vec3{0.5f, 0.5f, 0.5f});
        weights[indexOf(offset)] = int(0.5f / std::pow(distance2, FALLOFF) * FULL_OCTANT);
    });
    return weights;
}();

} // namespace

int getShadeWeight(const vec3i& offset)
{
    return WEIGHTS[indexOf(offset)];
}

float getSkyShare(const std::array<int, 8>& octantWeights)
{
    int hidden = 0;
    // Capped, so that a crowd in one octant cannot hide more than that octant. A single weight of
    // 74 leaves 0.77 of the sky.
    for (const int weight : octantWeights)
        hidden += std::min(weight, FULL_OCTANT);
    return saturate((1.0f - SKY_BY_WEIGHT * float(hidden) - BLACK_BELOW) / (1.0f - BLACK_BELOW));
}

void getVoxelSideColorFast(float factor, uint32_t color, int16_t channels[3])
{
    const vec3 scaled = getVoxelColor(color) * factor * 32767.0f;
    channels[0] = int16_t(scaled.x);
    channels[1] = int16_t(scaled.y);
    channels[2] = int16_t(scaled.z);
}

float sVoxelData::getVoxelSideAO(const vec3i& position, int face, int corner, uint32_t& occluder) const
{
    const vec3i point = position - origin + VOXEL_FACES[face].corners[corner];
    const sVoxelBox offsets = getShadingCells(VOXEL_FACES[face]);

    std::array<int, 8> octantWeights = {};
    int strongest = 0;
    occluder = 0;
    // Cells beyond the grid are clipped away and so count as empty.
    clip({point + offsets.start, point + offsets.end}).forEach([&](const vec3i& cell) {
        if (!at(cell))
            return;
        const int weight = getShadeWeight(cell - point);
        octantWeights[getOctant(cell - point)] += weight;
        // On a tie the first cell in memory order stays the occluder.
        if (weight <= strongest)
            return;
        strongest = weight;
        occluder = makeOccluder(at(cell), weight);
    });
    return getSkyShare(octantWeights);
}
