/*
 * Plays animations built in memory on two nodes that just keep the matrix the controller writes
 * into. The x of "arm" is the frame number times the speed, so the x read back shows which frames
 * were mixed and with what weights. Each test sets up stages, gives them a time and a weight and
 * calls animate().
 */
#include "h3d-bgfx/hbAnimation.h"

#include "tests/h3d-bgfx/BinaryFile.h"
#include "tests/h3d-bgfx/RendererFixture.h"

using namespace h3dBgfx;

namespace
{

constexpr uint32_t MAGIC = 0x41443348; // "H3DA"
constexpr uint32_t FRAME_COUNT = 30;

void putFrame(BinaryFile& file, float x)
{
    file.put(Quaternion(), Vec3f{x, 0, 0}, Vec3f{1, 1, 1});
}

/// "arm" moves one unit along x in every frame; "base" stands still at 7.
BinaryFile makeSlide(float speed = 1.0f)
{
    BinaryFile file;
    // Both numbers go through count(), so the broken copies include one with far too many nodes
    // and one with far too many frames.
    file.put(MAGIC, 3u).count(2).count(FRAME_COUNT);
    // This byte tells how many frames follow: 0 means one for each of the 30, and 1 means a single
    // frame that holds for the whole animation.
    file.name("arm").put(uint8_t(0));
    for (uint32_t i = 0; i < FRAME_COUNT; i++)
        putFrame(file, speed * float(i));
    file.name("base").put(uint8_t(1));
    putFrame(file, 7);
    return file;
}

class TestNode : public IAnimatableNode
{
public:
    TestNode(const char* name, TestNode* parent = nullptr) : mName(name), mParent(parent) {}
    const std::string& getANName() const override { return mName; }
    IAnimatableNode* getANParent() const override { return mParent; }
    Matrix4f& getANRelTransRef() override { return mTransform; }

    // Element 12 is the x of the translation, as the matrix is stored by columns.
    float getX() const { return mTransform.x[12]; }

private:
    std::string mName;
    TestNode* mParent;
    Matrix4f mTransform;
};

} // namespace

class AnimationTest : public RendererFixture
{
protected:
    void SetUp() override
    {
        RendererFixture::SetUp();
        load(mSlide, makeSlide());
        load(mFast, makeSlide(10));
        mController.registerNode(&mBase);
        mController.registerNode(&mArm);
    }

    static void load(AnimationResource& animation, const BinaryFile& file)
    {
        ASSERT_TRUE(animation.load(file.bytes.data(), int(file.bytes.size())));
    }

    /// Where the arm is at a time of the first stage.
    float getArmAt(float time)
    {
        // Only the first stage is changed. Other stages that a test has set up keep their time and
        // weight and still take part.
        mController.setAnimParams(0, time, 1);
        mController.animate(true);
        return mArm.getX();
    }

    AnimationResource mSlide{"slide.anim", 0};
    AnimationResource mFast{"fast.anim", 0};
    TestNode mBase{"base"};
    TestNode mArm{"arm", &mBase};
    // Declared last and therefore destroyed first, before the nodes and animations that it has
    // been given.
    AnimationController mController;
};

TEST_F(AnimationTest, refusesBrokenFilesWithOneMessageAndStaysEmpty)
{
    for (const std::string& broken : makeSlide().getBrokenCopies())
    {
        AnimationResource animation("broken.anim", 0);
        // Drops older messages, so that the comparison below sees those of this one load.
        takeErrors();
        EXPECT_FALSE(animation.load(broken.data(), int(broken.size()))) << broken.size();
        EXPECT_EQ(takeErrors(),
                  std::vector<std::string>{"Animation resource 'broken.anim': Invalid animation resource"});
        EXPECT_EQ(animation.getElemCount(H3DAnimRes::EntityElem), 0);
        EXPECT_EQ(animation.getParamI(H3DAnimRes::FrameCountI, 0), 0);
    }
}

TEST_F(AnimationTest, playsFramesAndWhatLiesBetween)
{
    mController.setupAnimStage(0, &mSlide, 0, "", false);
    // Time wraps around after 30 frames: 30.25 - 30 = 0.25 and -28.5 + 30 = 1.5. Nothing is mixed
    // between the last frame and the first, which would give 14.5 at 29.5.
    for (const auto& [time, x] : {std::pair(0.0f, 0.0f),
                                  {12.0f, 12.0f},
                                  {12.25f, 12.25f},
                                  {29.5f, 29.0f}, // the last stays
                                  {30.25f, 0.25f},
                                  {-1.0f, 29.0f},
                                  {-28.5f, 1.5f}})
        EXPECT_NEAR(getArmAt(time), x, 1e-4f) << time;
    EXPECT_EQ(mBase.getX(), 7.0f);
    EXPECT_FALSE(mController.animate(true)) << "nothing has changed";
}

TEST_F(AnimationTest, wholeFramesAreTakenWhereThatIsAllowed)
{
    Modules::_engineConfig->nearestKeyFrames = true;
    mController.setupAnimStage(0, &mSlide, 0, "", false);
    mController.setAnimParams(0, 12.75f, 1);
    mController.animate(false);
    // The fraction is cut off, not rounded, or 12.75 would give 13.
    EXPECT_EQ(mArm.getX(), 12.0f);
}

TEST_F(AnimationTest, blendsStages)
{
    mController.setupAnimStage(0, &mSlide, 0, "", false);
    mController.setupAnimStage(1, &mFast, 0, "", false);
    mController.setAnimParams(0, 4, 1);
    mController.setAnimParams(1, 4, 3);
    mController.animate(true);
    // Weights on one layer are divided by their sum: 1 and 3 become 0.25 and 0.75, so 4 and 40
    // give 31.
    EXPECT_NEAR(mArm.getX(), 4 * 0.25f + 40 * 0.75f, 1e-4f);

    // A higher layer of full weight leaves nothing for the lower one.
    mController.setupAnimStage(1, &mFast, 1, "", false);
    mController.setAnimParams(1, 2, 1);
    mController.animate(true);
    EXPECT_NEAR(mArm.getX(), 20, 1e-4f);

    // Additive stages add how far they have come since their first frame.
    mController.setupAnimStage(1, &mFast, 0, "", true);
    // The fast animation has come 30 units by frame 3, and half of that is added to the 4 of the
    // first stage.
    mController.setAnimParams(1, 3, 0.5f);
    EXPECT_NEAR(getArmAt(4), 4 + 15, 1e-4f);
}

TEST_F(AnimationTest, aStartNodeLimitsAStageToWhatIsBelowIt)
{
    mController.setupAnimStage(0, &mSlide, 0, "arm", false);
    EXPECT_EQ(getArmAt(5), 5.0f);
    // The base keeps the 0 that it began with; with the whole animation it would stand at 7.
    EXPECT_EQ(mBase.getX(), 0.0f);
}

TEST_F(AnimationTest, goesOnWithWhatWasLoadedAnew)
{
    mController.setupAnimStage(0, &mSlide, 0, "", false);
    getArmAt(5);
    mSlide.unload();
    EXPECT_EQ(getArmAt(6), 5.0f) << "there is nothing to move it";
    load(mSlide, makeSlide(2));
    // The stage isn't set up again and the time is the same as before, so the step from 5 to 12
    // shows that the controller has noticed the new data.
    EXPECT_EQ(getArmAt(6), 12.0f);
}
