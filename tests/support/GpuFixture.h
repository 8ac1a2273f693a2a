#pragma once

#include <EGL/egl.h>
#include <EGL/eglext.h>
#include <GLES3/gl3.h>
#include <bgfx/bgfx.h>
#include <gtest/gtest.h>
#include <stb/stb_image_write.h>

#include <cstdarg>
#include <cstdint>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <memory>
#include <optional>
#include <ostream>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

/// What a frame looks like.
struct sPicture
{
    struct sPixel
    {
        int r = 0, g = 0, b = 0, a = 0;

        bool isNear(const sPixel& other, int tolerance = 2) const
        {
            return std::abs(r - other.r) <= tolerance && std::abs(g - other.g) <= tolerance &&
                   std::abs(b - other.b) <= tolerance;
        }
    };

    int width = 0;
    int height = 0;
    std::vector<uint8_t> rgba; // the top row first

    /// Measured from the top-left corner.
    sPixel at(int x, int y) const
    {
        const uint8_t* p = &rgba.at((size_t(y) * width + x) * 4);
        return {p[0], p[1], p[2], p[3]};
    }

    /// For people to look at.
    void save(const std::string& file) const { stbi_write_png(file.c_str(), width, height, 4, rgba.data(), width * 4); }

    bool operator==(const sPicture&) const = default;
};

inline std::ostream& operator<<(std::ostream& out, const sPicture::sPixel& p)
{
    return out << '(' << p.r << ' ' << p.g << ' ' << p.b << ' ' << p.a << ')';
}

/// Collects what the graphics device complains about, above all shaders that don't compile.
struct sDeviceErrors : bgfx::CallbackI
{
    std::vector<std::string> texts;

    void fatal(const char*, uint16_t, bgfx::Fatal::Enum, const char* text) override { texts.push_back(text); }
    void traceVargs(const char*, uint16_t, const char*, va_list) override {}
    void profilerBegin(const char*, uint32_t, const char*, uint16_t) override {}
    void profilerBeginLiteral(const char*, uint32_t, const char*, uint16_t) override {}
    void profilerEnd() override {}
    uint32_t cacheReadSize(uint64_t) override { return 0; }
    bool cacheRead(uint64_t, void*, uint32_t) override { return false; }
    void cacheWrite(uint64_t, const void*, uint32_t) override {}
    void screenShot(const char*, uint32_t, uint32_t, uint32_t, const void*, uint32_t, bool) override {}
    void captureBegin(uint32_t, uint32_t, uint32_t, bgfx::TextureFormat::Enum, bool) override {}
    void captureEnd() override {}
    void captureFrame(const void*, uint32_t) override {}
};

/// What the graphics device stands on: an EGL context that draws into a surface in memory.
class cOffscreenContext
{
public:
    static constexpr int MAX_SIZE = 2048; // the surface's; a picture is a corner of it

    cOffscreenContext()
    {
        mDisplay = eglGetPlatformDisplay(EGL_PLATFORM_SURFACELESS_MESA, EGL_DEFAULT_DISPLAY, nullptr);
        require(eglInitialize(mDisplay, nullptr, nullptr), "display");
        eglBindAPI(EGL_OPENGL_ES_API);

        const EGLint wanted[] = {EGL_SURFACE_TYPE, EGL_PBUFFER_BIT, EGL_ALPHA_SIZE, 8, EGL_DEPTH_SIZE, 24, EGL_NONE};
        EGLConfig config = nullptr;
        EGLint found = 0;
        require(eglChooseConfig(mDisplay, wanted, &config, 1, &found) && found, "configuration");

        const EGLint size[] = {EGL_WIDTH, MAX_SIZE, EGL_HEIGHT, MAX_SIZE, EGL_NONE};
        const EGLint version[] = {EGL_CONTEXT_CLIENT_VERSION, 3, EGL_NONE};
        mSurface = eglCreatePbufferSurface(mDisplay, config, size);
        mContext = eglCreateContext(mDisplay, config, EGL_NO_CONTEXT, version);
        require(eglMakeCurrent(mDisplay, mSurface, mSurface, mContext), "context");
        glClear(GL_COLOR_BUFFER_BIT); // a new surface may show old pictures
    }
    ~cOffscreenContext()
    {
        eglMakeCurrent(mDisplay, EGL_NO_SURFACE, EGL_NO_SURFACE, EGL_NO_CONTEXT);
        eglDestroyContext(mDisplay, mContext);
        eglDestroySurface(mDisplay, mSurface);
    }
    cOffscreenContext(const cOffscreenContext&) = delete;
    cOffscreenContext& operator=(const cOffscreenContext&) = delete;

    EGLContext getHandle() const { return mContext; }

    /// What has been drawn.
    sPicture read(int width, int height) const
    {
        sPicture picture{width, height, std::vector<uint8_t>(size_t(width) * height * 4)};
        for (int row = 0; row < height; row++) // the device counts rows from the bottom
            glReadPixels(0, height - 1 - row, width, 1, GL_RGBA, GL_UNSIGNED_BYTE,
                         &picture.rgba[size_t(row) * width * 4]);
        return picture;
    }

    static void require(bool done, const char* what)
    {
        if (!done)
            throw std::runtime_error(std::string("no offscreen device: ") + what);
    }

private:
    EGLDisplay mDisplay = EGL_NO_DISPLAY;
    EGLSurface mSurface = EGL_NO_SURFACE;
    EGLContext mContext = EGL_NO_CONTEXT;
};

/// A graphics device without a screen. One of type Noop takes everything and draws nothing, for measurements of what
/// comes before it.
class cOffscreenDevice
{
public:
    cOffscreenDevice(int width, int height, bgfx::RendererType::Enum type = bgfx::RendererType::OpenGLES)
        : mType(type), mWidth(width), mHeight(height)
    {
        open();
    }
    ~cOffscreenDevice() { bgfx::shutdown(); }
    cOffscreenDevice(const cOffscreenDevice&) = delete;
    cOffscreenDevice& operator=(const cOffscreenDevice&) = delete;

    /// The system takes the context away, and everything on it, and gives a new one.
    void loseContext()
    {
        bgfx::shutdown();
        open();
    }

    void resize(int width, int height)
    {
        mWidth = width;
        mHeight = height;
        bgfx::reset(uint32_t(width), uint32_t(height), BGFX_RESET_NONE);
    }

    /// Draws what was submitted and reads it back.
    sPicture finishFrame()
    {
        bgfx::frame();
        return mContext->read(mWidth, mHeight);
    }

    int getWidth() const { return mWidth; }
    int getHeight() const { return mHeight; }

    /// The complaints since the last call. A test that provokes some takes them away.
    std::vector<std::string> takeErrors() { return std::exchange(mErrors.texts, {}); }

private:
    void open()
    {
        mContext.reset();
        mContext.emplace();

        bgfx::Init init;
        init.type = mType;
        init.callback = &mErrors;
        init.platformData.context = mContext->getHandle();
        init.resolution.width = uint32_t(mWidth);
        init.resolution.height = uint32_t(mHeight);
        init.resolution.reset = BGFX_RESET_NONE;
        cOffscreenContext::require(bgfx::init(init), "renderer");
    }

    std::optional<cOffscreenContext> mContext;
    sDeviceErrors mErrors;
    bgfx::RendererType::Enum mType;
    int mWidth;
    int mHeight;
};

/// Base of tests that draw real frames. Making a device takes a second, so the tests of a suite share theirs.
class GpuFixture : public testing::Test
{
protected:
    static void SetUpTestSuite() { sDevice = std::make_unique<cOffscreenDevice>(320, 240); }
    static void TearDownTestSuite() { sDevice.reset(); }
    void TearDown() override
    {
        for (const std::string& text : mDevice.takeErrors())
            ADD_FAILURE() << "the graphics device says: " << text;
    }

    /// A file that can be loaded under this name.
    static void writeFile(const std::string& name, std::string_view content)
    {
        std::filesystem::create_directories(std::filesystem::path(name).parent_path());
        std::ofstream(name, std::ios::binary) << content;
    }

    static inline std::unique_ptr<cOffscreenDevice> sDevice;
    cOffscreenDevice& mDevice = *sDevice;
};
