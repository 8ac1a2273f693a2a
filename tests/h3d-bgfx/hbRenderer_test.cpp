#include "tests/h3d-bgfx/SceneFixture.h"

class Picture : public SceneFixture
{
};

TEST_F(Picture, HouseInTheSun)
{
    for (int level = 0; level < 4; level++)
    {
        setDetail(level);
        const int camera = addCamera();
        h3dSetNodeTransform(camera, 0, 10, 22, -20, 0, 0, 1, 1, 1);
        addSun(45, 60);
        addGround(150);
        addModel("models/buildings/house.h3d", 0, 0, 0, 30);
        addModel("models/Npc/survivor.h3d", 6, 0, 5, 30);
        draw(camera).save("house" + std::to_string(level) + ".png");
        TearDown();
        SetUp();
    }
}

TEST_F(Picture, SurvivesALostDevice)
{
    setDetail(3);
    const int camera = addCamera();
    h3dSetNodeTransform(camera, 0, 10, 22, -20, 0, 0, 1, 1, 1);
    addSun(45, 60);
    addGround(150);
    addModel("models/buildings/house.h3d", 0, 0, 0, 30);
    addModel("models/Npc/survivor.h3d", 6, 0, 5, 30);
    const sPicture before = draw(camera);
    before.save("lost0.png");

    h3dHandleBgfxReset(true);
    mDevice.loseContext();
    h3dHandleBgfxReset(false);
    loadPending();
    const sPicture after = draw(camera);
    after.save("lost1.png");
    EXPECT_EQ(before, after);
}
