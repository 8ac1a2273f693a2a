#pragma once

#include "engine/core/vecmath.h"

#include <array>
#include <vector>

/// A raised surface to walk on, flat or sloping: from a corner along two edges A and B.
struct sWalkMapRect
{
    /// How far along an edge a point lies, from 0 to 1.
    struct sEdge
    {
        sEdge(const Zelk::vec3& corner, const Zelk::vec3& edge);
        float shareAt(float pointX, float pointZ) const { return offset + x * pointX + z * pointZ; }

        float x, z, offset;
        float rise; // metres, from end to end
    };

    sEdge a, b;
    float baseHeight; // of the corner
    int id;
};

/// The surfaces that buildings lay over the terrain: bridges, ramps, porches. Every zombie and every piece of debris
/// asks in every frame, so they are filed in squares, and a question meets only those nearby.
class cWalkMap
{
public:
    static constexpr float NO_SURFACE = -100.0f; // a height below all terrain

    /// Answers an id, one above the highest in use.
    int add(const Zelk::vec3& corner, const Zelk::vec3& edgeA, const Zelk::vec3& edgeB);
    void remove(int id);

    /// Of the oldest surface over the point, even if a younger one is higher.
    float getHeight(float x, float z) const;

private:
    // The squares repeat in all directions, so that any place has one.
    static constexpr int SQUARES = 32;          // along a side
    static constexpr float SQUARE_SIZE = 16.0f; // metres

    static int squareOf(float metres);
    static size_t indexOf(int column, int row)
    {
        return unsigned(column) % SQUARES + unsigned(row) % SQUARES * SQUARES;
    }

    std::vector<int> mIds;                                             // rising
    std::array<std::vector<sWalkMapRect>, SQUARES * SQUARES> mSquares; // each from old to young
};
