/*
 * Plays particle effects as GUI widgets and compares the pictures they draw. play() puts an effect
 * at (160, 120) below the root, run() moves the GUI's time on, and draw() from the fixture takes
 * the picture. Time passes in run() alone, so two draws with no run() between them must match; the
 * checks of release and reload rest on this.
 */
#include "engine/gui/widgets/cParticle2D.h"
#include "h3d-bgfx/h3d.h"
#include "tests/engine/gui/GuiFixture.h"

namespace
{

class Particles : public GuiFixture
{
protected:
    void SetUp() override
    {
        ASSERT_TRUE(h3dInit(nullptr)); // particles share the 3D renderer's index buffer
        mGui.setTypeDirectory(eGuiResourceType::Particle2D, "particles/");
    }
    void TearDown() override
    {
        h3dRelease();
        GuiFixture::TearDown();
    }

    shared_ptr<cParticle2D> play(const char* file)
    {
        const shared_ptr<cParticle2D> effect = new cParticle2D(file);
        effect->setPosition({160.0f, 120.0f});
        mRoot->addChild(effect.get());
        return effect;
    }

    void run(float seconds)
    {
        // A 64th is a power of two, so run(1.0f) makes exactly 64 steps and run(0.5f) 32, with no
        // extra step from a rounded sum.
        constexpr float STEP = 1.0f / 64.0f; // adds up without rounding
        for (float time = 0.0f; time < seconds; time += STEP)
            mGui.update(STEP);
    }

    /// The sum of each channel.
    static sPicture::sPixel getLight(const sPicture& picture)
    {
        sPicture::sPixel sum;
        for (int y = 0; y < picture.height; y++)
            for (int x = 0; x < picture.width; x++)
            {
                const sPicture::sPixel pixel = picture.at(x, y);
                sum.r += pixel.r;
                sum.g += pixel.g;
                sum.b += pixel.b;
            }
        return sum;
    }
};

} // namespace

TEST_F(Particles, PlayAtTheirWidgetInItsColour)
{
    const shared_ptr<cParticle2D> effect = play("snow_smoke.pyro");
    run(1.0f);
    const sPicture white = draw();
    EXPECT_GT(white.at(160, 115).g, 150);
    EXPECT_EQ(white.at(20, 20).g, 0);

    effect->setPaused(true);
    run(1.0f);
    EXPECT_EQ(draw(), white);

    effect->setColor({1.0f, 0.0f, 0.0f});
    const sPicture red = draw();
    // The colour multiplies each channel: red times 1 stays as it was, green times 0 vanishes.
    EXPECT_EQ(getLight(red).r, getLight(white).r);
    EXPECT_EQ(getLight(red).g, 0);
    mRoot->setOpacityHier(0.5f);
    EXPECT_LT(getLight(draw()).r, getLight(red).r * 0.9f); // some cover each other
}

TEST_F(Particles, LeaveWhenTheyAreOver)
{
    const shared_ptr<cParticle2D> finite = play("demolution.pyro"), endless = play("smoke.pyro");
    const shared_ptr<cParticle2D> missing = play("nothing.pyro");
    for (const auto& effect : {finite, endless, missing})
        effect->setRemoveOnFinish(true);
    run(0.5f);
    // The finite effect has not ended after half a second. At 3.5 seconds in all it has left the
    // root, while the endless one and the one without a file stay.
    EXPECT_EQ(mRoot->getChildCount(), 3u);
    run(3.0f);
    EXPECT_EQ(finite->getParent(), nullptr);
    EXPECT_EQ(mRoot->getChildCount(), 2u);
}

TEST_F(Particles, KeepTheFileTheyShow)
{
    play("snow_smoke.pyro");
    run(1.0f);
    const sPicture before = draw();
    mGui.releaseUnusedResources();
    EXPECT_EQ(draw(), before);
    // Rules out that the two pictures match because both are empty.
    EXPECT_GT(before.at(160, 115).g, 150);
}

TEST_F(Particles, WithoutAFileThereIsNoNamedEmitter)
{
    mRoot->addChild(new cParticle2D("nothing.pyro", "Smoke"));
    run(0.1f);
    EXPECT_EQ(getLight(draw()).g, 0);
}

TEST_F(Particles, SurviveALostDevice)
{
    play("demolution.pyro"); // blocks and glowing sparks
    run(0.3f);
    const sPicture before = draw();
    // The 3D renderer is told before and after the loss, and the GUI reloads its own resources
    // last.
    h3dHandleBgfxReset(true);
    mDevice.loseContext();
    h3dHandleBgfxReset(false);
    mGui.reloadGraphicsResources();
    EXPECT_EQ(draw(), before);
}
