/*
 * Tries the manager's bookkeeping: finding and sharing images, dropping unused ones, reading a
 * changed file again and keeping track of controllers. The image tests first write files or pixels
 * through the fixture, then ask the manager by name. Whether an image counts as used depends on
 * the references the test itself keeps.
 */
#include "engine/gui/cGuiManager.h"

#include "tests/engine/gui/GuiFixture.h"

namespace
{

class ManagerTest : public GuiFixture
{};

} // namespace

TEST_F(ManagerTest, AnImageMayBeAJpeg)
{
    std::filesystem::create_directories("test_images");
    const std::vector<uint8_t> blue = paintPixels(16, 8, [](int, int) { return sPicture::sPixel{0, 0, 255, 255}; });
    stbi_write_jpg("test_images/blue.jpg", 16, 8, 4, blue.data(), 100);
    // The test writes blue.jpg, but the name asked for ends in .png. Asking twice gives the same
    // image.
    const shared_ptr<cImage> image = mGui.loadImage("test_images/blue.png");
    ASSERT_TRUE(image->isLoaded());
    EXPECT_EQ(image->getWidth(), 16);
    EXPECT_EQ(mGui.loadImage("test_images/blue.png"), image);
}

TEST_F(ManagerTest, KeepsWhatIsUsed)
{
    // The references returned for a and b are dropped at once, while used keeps its own to the end
    // of the test.
    makeImage("images/a", 4, 4, [](int, int) { return sPicture::sPixel{}; });
    makeImage("images/b", 4, 4, [](int, int) { return sPicture::sPixel{}; });
    const shared_ptr<cImage> used = makeImage("images/used", 4, 4, [](int, int) { return sPicture::sPixel{}; });
    mGui.loadResource(eGuiResourceType::Material, "color.gmt");
    const auto has = [&](const char* name) { return bool(mGui.findResource(eGuiResourceType::Image, name)); };

    mGui.releaseUnusedResourcesWithPrefix("images/a");
    EXPECT_TRUE(!has("images/a") && has("images/b") && has("images/used"));
    mGui.releaseUnusedResources();
    EXPECT_TRUE(!has("images/b") && has("images/used") && has("color.gmt"));
}

TEST_F(ManagerTest, AChangedFileShowsAtOnce)
{
    const auto write = [](sPicture::sPixel color) {
        writePng("test_images/changing.png", 20, 20, [color](int, int) { return color; });
    };
    write({255, 0, 0, 255});
    auto* sprite = new cSprite("test_images/changing.png");
    sprite->setPosition({100, 100});
    mRoot->addChild(sprite);
    // Row 139 from the top is 239 - 139 = 100 from the bottom, where the sprite stands.
    EXPECT_TRUE(draw().at(100, 139).isNear({255, 0, 0}));
    write({0, 255, 0, 255});
    mGui.reloadResource("test_images/changing.png");
    EXPECT_TRUE(draw().at(100, 139).isNear({0, 255, 0}));
}

TEST_F(ManagerTest, KnowsItsControllers)
{
    const auto push = [&](eGuiEvent::Enum kind, int id, int value) {
        sGuiEvent event{kind, id, value, 0, 0, {}};
        mGui.pushEvent(event);
    };
    push(eGuiEvent::ControllerConnected, 7, 4);
    // A second connect for a known id leaves its type at 4. Connecting does not make it the last
    // controller either; a button does.
    push(eGuiEvent::ControllerConnected, 7, 5);
    EXPECT_EQ(mGui.getGameControllerType(7), 4);
    EXPECT_EQ(mGui.getLastController(), -1);
    push(eGuiEvent::ControllerButtonDown, 7, 1);
    EXPECT_EQ(mGui.getLastController(), 7);
    push(eGuiEvent::ControllerDisconnected, 7, 0);
    EXPECT_EQ(mGui.getGameControllerType(7), -1);
}
