/*
 * Gives GUI tests a whole engine to drive by hand: a manager with renderer, loader and root
 * widget, on a device that outlives the suites. A test hangs widgets under mRoot, sends touches
 * through touch() and reads the result from the picture draw() returns. Manager and root are new
 * for each test, but the device keeps its size from the one before, which is why the constructor
 * sets the window again.
 */
#pragma once

#include "engine/gui/cGuiManager.h"
#include "engine/gui/drawing/cGuiMaterial.h"
#include "engine/gui/drawing/cGuiRendererBgfx.h"
#include "engine/gui/sGuiEvent.h"
#include "engine/gui/widgets/cSprite.h"
#include "tests/support/GpuFixture.h"
#include "tests/support/sGameContent.h"

#include <filesystem>
#include <functional>

using namespace Zelk;

/// A whole GUI on an offscreen device, with the game's content.
class GuiFixture : public GpuFixture
{
protected:
    /// Making a device takes a second, and a GUI leaves nothing behind on it: all suites share one.
    struct sSharedDevice : testing::Environment
    {
        void SetUp() override { GpuFixture::SetUpTestSuite(); }
        void TearDown() override { GpuFixture::TearDownTestSuite(); }
    };
    // Being inline, this is initialised once, however many test files include the header.
    // Googletest owns the environment from here on and deletes it.
    static inline testing::Environment* const sEnvironment = testing::AddGlobalTestEnvironment(new sSharedDevice);
    // Hides the base's function of the same name, which would otherwise make a device for each
    // suite.
    static void SetUpTestSuite() {}
    static void TearDownTestSuite() {}

    GuiFixture()
    {
        mGui.setTypeDirectory(eGuiResourceType::Material, "engine/gui-bgfx/");
        mGui.setResourceLoader(new cGuiResourceLoader_cFile);
        mGui.setRenderer(new cGuiRendererBgfx(mGui.getRendererStat()));
        cWidget::setGlobalMaterial("default.gmt");
        setWindow(320, 240);
        mRoot = new cWidget;
        mGui.setRootWidget(mRoot.get());
    }
    ~GuiFixture() { bgfx::frame(); } // or what was drawn last would show in the next test's first picture

    void setWindow(int width, int height)
    {
        if (width != mDevice.getWidth() || height != mDevice.getHeight())
            mDevice.resize(width, height);
        mGui.setWindow({float(width), float(height)}, {}, 160);
    }

    /// Draws the GUI over black.
    sPicture draw()
    {
        bgfx::setViewRect(0, 0, 0, uint16_t(mDevice.getWidth()), uint16_t(mDevice.getHeight()));
        bgfx::setViewClear(0, BGFX_CLEAR_COLOR, 0x000000ff);
        // Submits nothing, yet makes bgfx clear view 0, so a GUI that draws nothing still gives a
        // black picture.
        bgfx::touch(0);
        mGui.draw();
        return mDevice.finishFrame();
    }

    /// Gives each pixel its colour, counted from the top-left corner.
    using tPaint = std::function<sPicture::sPixel(int x, int y)>;

    static std::vector<uint8_t> paintPixels(int width, int height, const tPaint& paint)
    {
        std::vector<uint8_t> pixels;
        for (int y = 0; y < height; y++)
            for (int x = 0; x < width; x++)
            {
                const sPicture::sPixel p = paint(x, y);
                pixels.insert(pixels.end(), {uint8_t(p.r), uint8_t(p.g), uint8_t(p.b), uint8_t(p.a)});
            }
        return pixels;
    }

    shared_ptr<cImage> makeImage(const char* name, int width, int height, const tPaint& paint)
    {
        const std::vector<uint8_t> pixels = paintPixels(width, height, paint);
        const shared_ptr<cImage> image = dynamic_cast<cImage*>(mGui.addResource(eGuiResourceType::Image, name).get());
        image->setBuffered(true);
        image->load(pixels.data(), uint32_t(pixels.size()), width, height, eImageFormat::Rgba8);
        return image;
    }

    static void writePng(const std::string& name, int width, int height, const tPaint& paint)
    {
        std::filesystem::create_directories(std::filesystem::path(name).parent_path());
        sPicture{width, height, paintPixels(width, height, paint)}.save(name);
    }

    // Touches count y from the top, widget positions from the bottom: in a window 240 high, a
    // touch at 30 meets a widget at 210.
    bool touch(eGuiEvent::Enum kind, float x, float yFromTop, int finger = 0)
    {
        sGuiEvent event{kind, finger, 0, x, yFromTop, {}};
        return mGui.pushEvent(event);
    }

    sGameContent mContent;
    // Members are destroyed in reverse order, so mRoot lets go of its widget while the manager
    // still exists.
    cGuiManager mGui;
    shared_ptr<cWidget> mRoot;
};
