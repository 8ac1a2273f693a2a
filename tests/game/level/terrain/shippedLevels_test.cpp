/*
 * Loads each level file under the assets folder and checks that it has one player start, a
 * heightmap and a sun, and that loading logs nothing. The relative path needs the project root as
 * working directory.
 */
#include "game/level/nodes/cNodeTemplate.h"
#include "tests/game/level/terrain/TerrainFixture.h"

#include <algorithm>
#include <filesystem>

using ShippedLevels = TerrainFixture;

TEST_F(ShippedLevels, AllLoadWithGroundLightAndAStart)
{
    int levels = 0;
    for (const auto& file : std::filesystem::recursive_directory_iterator("assets/levels"))
    {
        if (file.path().extension() != ".lvl")
            continue;
        const std::string path = file.path().lexically_relative("assets");
        SCOPED_TRACE(path);
        ASSERT_TRUE(mLevel->loadFromFile(path.c_str()));
        mLevel->createEnvironment();

        const auto isStart = [](const auto& node) {
            return node->getTemplate() == cNodeTemplate::get("playerStartPos");
        };
        EXPECT_EQ(std::ranges::count_if(mLevel->getNodes(), isStart), 1);
        EXPECT_TRUE(terrain().getHeightmap());
        EXPECT_TRUE(mLevel->getSun());
        // Taking the log also empties it, so a message is charged to the level that caused it.
        EXPECT_EQ(mLog.take(), "");
        levels++;
    }
    // Without this an empty folder would pass.
    EXPECT_GT(levels, 0);
}
