/*
 * Draws a Cyrillic text with the system's fonts and checks its size, its pixels, its return after
 * a graphics reset, its fading and the release of its image memory.
 */
#include "engine/gui/text/cSysLabel.h"

#include "tests/engine/gui/GuiFixture.h"
#include "tests/support/JavaMachine.h"

namespace
{

/// With a real virtual machine, which draws the texts.
class SysLabelTest : public GuiFixture
{
protected:
    // GoogleTest calls this once before the first test of the suite, not before each test.
    static void SetUpTestSuite() { startJavaMachine(); }

    static int countBright(const sPicture& picture)
    {
        // Looks at green alone, so the pure red ground put behind the label later does not count,
        // but white letters on it would.
        int count = 0;
        for (int y = 0; y < picture.height; y++)
            for (int x = 0; x < picture.width; x++)
                count += picture.at(x, y).g > 128;
        return count;
    }
};

} // namespace

TEST_F(SysLabelTest, ShowsWhatTheGamesFontsLack)
{
    const shared_ptr<cSysLabel> label = new cSysLabel("x", 10);
    label->setFontSize(24);
    label->setText("Пустошь");
    label->setPosition({160, 120});
    mRoot->addChild(label.get());
    EXPECT_GT(label->getContentSize().x, 60.0f);

    const sPicture picture = draw();
    EXPECT_GT(countBright(picture), 200);
    mDevice.loseContext();
    mGui.reloadGraphicsResources();
    EXPECT_EQ(draw(), picture) << "after a graphics reset";

    auto* ground = new cSprite(mGui.mWhiteImage.get());
    ground->setScale(200.0f);
    ground->setColor({1.0f, 0.0f, 0.0f});
    mRoot->addChild(ground, -1);
    label->setOpacityHier(0.0f);
    EXPECT_EQ(countBright(draw()), 0) << "faded away";

    label->setText("");
    // What remains is 64 bytes, expressed in megabytes.
    EXPECT_EQ(mGui.getStat(eGuiStat::ImageMemory), 4 * 4 * 4 / 1048576.0f) << "its picture is gone";
}
