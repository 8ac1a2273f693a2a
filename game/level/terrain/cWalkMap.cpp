/*
 * Answers how high a raised surface lies over a point. add files a copy of each surface in the
 * squares that its bounds meet, and getHeight searches just the point's square. Squares repeat
 * every 512 metres, so one may also hold surfaces from far away, which the test of u and v turns
 * down.
 */
#include "game/level/terrain/cWalkMap.h"

#include "engine/core/scalar.h"

using namespace Zelk;

sWalkMapRect::sEdge::sEdge(const vec3& corner, const vec3& edge) : rise(edge.y)
{
    // Spreads dot(point - corner, edge) / squaredLength into three numbers, so the edge needs some
    // horizontal length. From x = 10 along 4 metres, x is 0.25 and offset -2.5: a point at 12 has
    // the share 0.5.
    const float squaredLength = lengthSquared(flat(edge));
    x = edge.x / squaredLength;
    z = edge.z / squaredLength;
    offset = -dot(corner, flat(edge)) / squaredLength;
}

/// Around the points that lie alongside both edges. Where those aren't at right angles, that is more than they span.
static bbox2 boundsOf(const sWalkMapRect& rect, const vec3& corner)
{
    constexpr vec3 ROUNDING = {0.1f, 0.0f, 0.1f};
    const float determinant = rect.a.x * rect.b.z - rect.a.z * rect.b.x;
    // The step that takes a's share from 0 to 1 and leaves b's alone; second is the reverse.
    // Parallel edges would make the determinant zero.
    const vec3 first = vec3{rect.b.z, 0.0f, -rect.b.x} / determinant;
    const vec3 second = vec3{-rect.a.z, 0.0f, rect.a.x} / determinant;
    return {corner + min(first, {}) + min(second, {}) - ROUNDING, corner + max(first, {}) + max(second, {}) + ROUNDING};
}

int cWalkMap::add(const vec3& corner, const vec3& edgeA, const vec3& edgeB)
{
    const int id = mIds.emplace_back(mIds.empty() ? 1 : mIds.back() + 1);
    const sWalkMapRect rect = {{corner, edgeA}, {corner, edgeB}, corner.y, id};

    const bbox2 bounds = boundsOf(rect, corner);
    const int firstColumn = squareOf(bounds.min.x), firstRow = squareOf(bounds.min.z);
    // Past 32 squares the indices repeat, and the same square would get the surface twice.
    const int lastColumn = std::min(squareOf(bounds.max.x), firstColumn + SQUARES - 1);
    const int lastRow = std::min(squareOf(bounds.max.z), firstRow + SQUARES - 1);
    for (int row = firstRow; row <= lastRow; row++)
        for (int column = firstColumn; column <= lastColumn; column++)
            mSquares[indexOf(column, row)].push_back(rect);
    return id;
}

void cWalkMap::remove(int id)
{
    if (!std::erase(mIds, id))
        return;
    for (std::vector<sWalkMapRect>& square : mSquares)
        std::erase_if(square, [id](const sWalkMapRect& rect) { return rect.id == id; });
}

float cWalkMap::getHeight(float x, float z) const
{
    for (const sWalkMapRect& rect : mSquares[indexOf(squareOf(x), squareOf(z))])
    {
        const float u = rect.a.shareAt(x, z), v = rect.b.shareAt(x, z);
        if (u >= 0.0f && u <= 1.0f && v >= 0.0f && v <= 1.0f)
            return rect.baseHeight + u * rect.a.rise + v * rect.b.rise;
    }
    return NO_SURFACE;
}

inline int cWalkMap::squareOf(float metres)
{
    constexpr float FARTHEST = 1024.0f; // squares from the origin; counted from there, cutting off rounds down
    // -8 metres gives 1023.5 and so 1023, while 8 gives 1024. Cutting off -0.5 and 0.5 directly
    // would put both in one square.
    return int(std::min(std::max(0.0f, metres / SQUARE_SIZE + FARTHEST), 2.0f * FARTHEST));
}
