/*
 * Loads the models found under assets and checks in pictures that they draw and that their
 * variants and animations show. A test gets a loaded model from add, changes an instance value or,
 * through drawAt, its time, and compares the pictures or counts their blue pixels with
 * countLitLamps.
 */
#include "engine/render/cRenderNodeModel.h"
#include "tests/engine/render/RenderFixture.h"

namespace
{

class ShippedModels : public RenderFixture
{
protected:
    void SetUp() override
    {
        RenderFixture::SetUp();
        setDetail("");
        addGround();
        addSun();
        // Looks at the origin, so the models are placed there or close to it.
        mCamera = addCamera({3.0f, 5.0f, 3.0f}, {});
    }

    void TearDown() override
    {
        mCamera.reset();
        RenderFixture::TearDown();
    }

    std::unique_ptr<cRenderNodeModel> add(const std::string& file)
    {
        auto model = std::make_unique<cRenderNodeModel>(mWorld.get(), file, 0);
        // Loads whatever waits without a time limit, so the caller gets a model that is ready to
        // draw.
        mRoot->loadResources(-1.0f);
        return model;
    }

    /// As the game drives what is animated by "localTime": through a material of the model's own.
    sPicture drawAt(cRenderNodeModel& model, float localTime)
    {
        // A new material for each call, so the time set for one picture doesn't reach the next.
        cRenderResMaterial own("", 0);
        own.loadDefault();
        own.setUniform("localTime", localTime, 1.0f, 0.0f, 0.0f, true);
        model.setMaterial(own);
        return draw(*mCamera);
    }

    std::unique_ptr<cRenderNodeCamera> mCamera;
};

int countLitLamps(const sPicture& picture)
{
    int count = 0;
    for (int y = 0; y < picture.height; y++)
        for (int x = 0; x < picture.width; x++)
            count += picture.at(x, y).b > 220 && picture.at(x, y).b > picture.at(x, y).r + 40;
    return count;
}

} // namespace

TEST_F(ShippedModels, AllLoadAndDrawWithoutAComplaint)
{
    std::vector<std::unique_ptr<cRenderNodeModel>> models;
    for (const auto& file : std::filesystem::recursive_directory_iterator("assets"))
    {
        if (file.path().extension() != ".h3d")
            continue;
        // The models are named relative to assets, and kept until the end so that one picture
        // draws them together.
        models.push_back(add(file.path().lexically_relative("assets")));
        EXPECT_FALSE(models.back()->findMeshes("").empty()) << file;
    }
    // Without this, a folder with no models would pass.
    ASSERT_FALSE(models.empty());
    draw(*mCamera);
}

TEST_F(ShippedModels, TheCommonZombieHasFourDresses)
{
    const auto zombie = add("models/Enemies/Zombies/zombie_basic.h3d");
    zombie->place({0.0f, 1.0f, 0.0f});
    zombie->setDynamicBatching(true);

    std::vector<sPicture> dresses;
    for (const float shift : {0.0f, 0.25f, 0.5f, 0.75f})
    {
        zombie->setInstanceParam(0.0f, 0.0f, 0.0f, shift);
        const sPicture dress = draw(*mCamera);
        // Compared with each dress before it, not just the last, so no two of the four may look
        // alike.
        EXPECT_EQ(std::ranges::count(dresses, dress), 0) << shift;
        dresses.push_back(dress);
    }
}

TEST_F(ShippedModels, TheTanksTracksRun)
{
    const auto tank = add("vehicles/Tank/tank.h3d");
    tank->place({0.0f, 0.8f, 0.0f});
    // The two pictures may be drawn in either order, since each sets its own time.
    EXPECT_FALSE(drawAt(*tank, 0.0f) == drawAt(*tank, 0.1f));
}

TEST_F(ShippedModels, TheDialOfAWeaponFillsAsItsTimeRuns)
{
    const auto dial = add("models/gameobjects/weapon_spawn_timer.h3d");
    const int full = countLitLamps(drawAt(*dial, 0.92f));

    // Enough pixels for the comparison with half to mean something.
    EXPECT_GT(full, 500);
    EXPECT_EQ(countLitLamps(drawAt(*dial, 0.08f)), 0);
    // If 1000 are lit when full, half the time must light 250 to 750.
    EXPECT_NEAR(countLitLamps(drawAt(*dial, 0.5f)), full / 2, full / 4);
}
