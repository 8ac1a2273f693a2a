#pragma once

#include "engine/core/vecmath.h"

#include <algorithm>
#include <array>
#include <vector>

/// Things filed by the square of the map in which they stand, so that each meets only its neighbours. It is filled anew
/// every frame and keeps its memory. What lies beyond the map counts to the squares at its edge.
template <class T>
class cSquareGrid
{
public:
    /// Covers a map that is centred on the origin. Until then the grid takes nothing.
    void init(Zelk::vec2 extent, float squareSize)
    {
        mSquareSize = squareSize;
        mOrigin = extent * -0.5f;
        mColumns = int(std::ceil(extent.x / squareSize));
        mRows = int(std::ceil(extent.y / squareSize));
        mHeads.assign(size_t(mColumns) * mRows, END);
        mNodes.clear();
    }

    void clear()
    {
        for (const sNode& node : mNodes)
            mHeads[node.square] = END;
        mNodes.clear();
        mFound.clear();
    }

    void add(float x, float z, const T& thing)
    {
        if (mHeads.empty())
            return;
        const int square = columnOf(x) + rowOf(z) * mColumns;
        int& head = mHeads[square];
        if (head == END || mNodes[head].count == NODE_SIZE)
        {
            mNodes.push_back({.next = head, .square = square});
            head = int(mNodes.size()) - 1;
        }
        sNode& node = mNodes[head];
        node.things[node.count++] = thing;
    }

    /// All in the point's square and the eight around it. The list holds until the next question.
    const std::vector<T>& around(float x, float z)
    {
        mFound.clear();
        const int column = columnOf(x), row = rowOf(z);
        for (int j = std::max(row - 1, 0); j <= std::min(row + 1, mRows - 1); j++)
            for (int i = std::max(column - 1, 0); i <= std::min(column + 1, mColumns - 1); i++)
                for (int at = mHeads[i + j * mColumns]; at != END; at = mNodes[at].next)
                    mFound.insert(mFound.end(), mNodes[at].things.begin(),
                                  mNodes[at].things.begin() + mNodes[at].count);
        return mFound;
    }

private:
    static constexpr int NODE_SIZE = 8;
    static constexpr int END = -1;

    /// A square's things lie in a chain of these, the youngest first.
    struct sNode
    {
        std::array<T, NODE_SIZE> things = {};
        int count = 0;
        int next = END;
        int square = 0;
    };

    int squareOf(float metres, int count) const
    {
        return int(std::min(std::max(0.0f, metres / mSquareSize), float(count - 1)));
    }
    int columnOf(float x) const { return squareOf(x - mOrigin.x, mColumns); }
    int rowOf(float z) const { return squareOf(z - mOrigin.y, mRows); }

    float mSquareSize = 1.0f; // metres
    Zelk::vec2 mOrigin;
    int mColumns = 0;
    int mRows = 0;
    std::vector<int> mHeads; // of each square's chain
    std::vector<sNode> mNodes;
    std::vector<T> mFound;
};
