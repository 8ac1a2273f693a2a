#pragma once

#include "game/level/voxels/sVoxelData.h"

#include <span>

/// Rays and spheres against voxels, all in model space.

/// The position in the list of the set with the nearest hit, or -1.
int rayCast(std::span<const sVoxelData* const> sets, const Zelk::vec3& from, const Zelk::vec3& direction,
            float maxDistance, sRaycastResult& result);

/// How much of the half of the sky above a point is hidden by voxels near it, from 0 to 1.
float rayCastOcclusion(const sVoxelData& set, const Zelk::vec3& point, const Zelk::vec3& normal, float maxDistance);

/// The cells of the grid that the cube around a sphere touches. Any numbers will do, even infinite ones.
sVoxelBox getSphereCells(const sVoxelData& set, const Zelk::vec3& center, float radius);

/// Whether the middle of any voxel lies inside.
bool intersectVoxelSphere(const sVoxelData& set, const Zelk::vec3& center, float radius);

/// Empties those cells and writes as many of their colours as there is room for; tells how many. The masks are the
/// caller's to calculate anew.
int removeSphere(sVoxelData& set, const Zelk::vec3& center, float radius, Zelk::vec3* colors, int capacity);

/// Appends the colours of voxels that can be seen, picked by chance. False for a set without a palette.
bool getRandomColorsFromSurface(const sVoxelData& set, std::vector<Zelk::vec3>& colors, int count);
