/*
 * Checks which entries a lookup in the grid returns and in what order: before it has a size,
 * beyond its edge, after clearing and in a crowded square.
 */
#include "game/level/terrain/cSquareGrid.h"

#include <gtest/gtest.h>

using tFound = std::vector<int>;

TEST(cSquareGrid, FindsTheNeighboursAndWhatStraysBeyondTheEdge)
{
    cSquareGrid<int> grid;
    grid.add(0.0f, 0.0f, 99);
    EXPECT_EQ(grid.around(0.0f, 0.0f), tFound{}) << "it has no size yet";

    grid.init({32.0f, 32.0f}, 4.0f);
    grid.add(7.9f, 1.0f, 1);
    grid.add(8.1f, 1.0f, 2);
    grid.add(-3.0f, -3.0f, 3);
    grid.add(-500.0f, 1.0f, 4);
    // Squares are 4 wide, so from the one holding 1 the neighbours span -4 to 8: 7.9 is in, 8.1 is
    // out.
    EXPECT_EQ(grid.around(1.0f, 1.0f), (tFound{3, 1}));
    EXPECT_EQ(grid.around(-11.0f, 1.0f), tFound{4});

    grid.clear();
    EXPECT_EQ(grid.around(1.0f, 1.0f), tFound{});
}

TEST(cSquareGrid, ACrowdedSquareLosesNobody)
{
    cSquareGrid<int> grid;
    grid.init({32.0f, 32.0f}, 4.0f);
    for (int i = 1; i <= 10; i++)
        grid.add(1.0f, 1.0f, i);
    EXPECT_EQ(grid.around(1.0f, 1.0f), (tFound{9, 10, 1, 2, 3, 4, 5, 6, 7, 8}));
}
