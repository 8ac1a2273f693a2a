#pragma once

#include "game/level/voxels/sVoxelData.h"

#include <array>
#include <span>

/// A voxel that has broken off.
struct sRemovedVoxel
{
    Zelk::vec3 center; // in model space
    Zelk::vec3 color;
};

inline constexpr int8_t FULL_SUPPORT = 4;
inline constexpr int8_t NO_SUPPORT = -127;

/// How well the ground carries each cell, in the order of the voxels. The lowest layer stands on it; a column hands its
/// support up without loss, and every step sideways costs 1, even through the air. Above 0 is enough.
void computeVoxelSupport(const sVoxelData& voxels, std::span<int8_t> support);

/// Into an order of the game's dice.
void shuffle(std::span<int> values);

/// Breaks holes into one voxel model, and with them whatever they leave hanging in the air. What has always hung there
/// stays, as long as nothing changes about its support.
class cVoxelCarver
{
public:
    static constexpr int MAX_SAMPLES = 40;

    /// The voxels must outlive it. The seed picks the ragged edge of their stump.
    cVoxelCarver(sVoxelData& voxels, unsigned seed);

    /// Empties a sphere and blackens what stays within another, all in model space. The masks are the caller's to
    /// calculate anew. Answers some of the voxels that have gone, none if none has; they hold until the next call.
    std::span<const sRemovedVoxel> carve(const Zelk::vec3& center, float removalRadius, float darkeningRadius,
                                         bool protectBottom);

private:
    int getStumpHeight(int x, int z) const; // its highest layer
    Zelk::vec3 getCenter(const vec3i& cell) const;
    void breakOff(const vec3i& cell);
    void dropUnsupported();

    sVoxelData& mVoxels;
    unsigned mSeed;
    std::vector<int8_t> mSupport;
    std::vector<int8_t> mFormerSupport; // from before the last hole

    std::array<sRemovedVoxel, MAX_SAMPLES> mSamples;
    size_t mSampleCount = 0;
};
