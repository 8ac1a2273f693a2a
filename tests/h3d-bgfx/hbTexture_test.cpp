/*
 * Checks textures by drawing them into a small picture and comparing pixels, from loading and
 * painting to reading back and the loss of the device. The fixture builds one shader, material,
 * pipeline and camera for each test; a test puts its texture into that material's sampler and
 * draws. The image files are built in memory with one green quarter on red, so a flipped or
 * mirrored picture shows up. Tests of refused loads also check the messages that takeErrors hands
 * over.
 */
#include "h3d-bgfx/hbTexture.h"

#include "tests/h3d-bgfx/BinaryFile.h"
#include "tests/h3d-bgfx/SceneFixture.h"

#include <numeric>

using namespace h3dBgfx;

namespace
{

constexpr int SIDE = 64;
constexpr uint32_t DXT1 = 0x31545844, PTC4 = 0x34435450; // these four letters
constexpr sPicture::sPixel RED{255, 0, 0}, GREEN{0, 255, 0}, DEFAULT_COLOR{255, 160, 128};

// A position from 0 to 1 serves twice: as it is for the texture lookup, and stretched to -1 to 1
// for the place on the screen. Depth test and culling are off, so neither can hide the quad.
constexpr char SHADER_TEXT[] = R"(
[[PARAMETERS]]
sampler2D albedoMap {}
[[CONTEXTS]]
context SHOW { VertexShader = VS  PixelShader = FS  CullMode = None  DepthTest = Disabled }
[[VS]]
attribute vec4 a_position;
varying highp vec2 v_place;
void main() { v_place = a_position.xy; gl_Position = vec4(a_position.xy * 2.0 - 1.0, 0.5, 1.0); }
[[FS]]
varying highp vec2 v_place;
uniform sampler2D albedoMap;
void main() { gl_FragColor = texture2D(albedoMap, v_place); })";

/// A red picture whose top left quarter is green.
std::string makePng()
{
    std::vector<uint8_t> pixels;
    for (int i = 0; i < SIDE * SIDE; i++)
    {
        const bool marked = i % SIDE < SIDE / 2 && i / SIDE < SIDE / 2;
        pixels.insert(pixels.end(), {uint8_t(marked ? 0 : 255), uint8_t(marked ? 255 : 0), 0});
    }
    std::string file;
    stbi_write_png_to_func(
        [](void* out, void* data, int size) {
            static_cast<std::string*>(out)->append(static_cast<char*>(data), size_t(size));
        },
        &file, SIDE, SIDE, 3, pixels.data(), SIDE * 3);
    return file;
}

/// The header of a file of compressed blocks.
BinaryFile makeDdsHeader(int width, int height, int levels, uint32_t format)
{
    // The height goes before the width. At four bytes a value, the 8 values here, the 44 zero
    // bytes and the 13 values after them make a header of 128 bytes.
    BinaryFile file;
    file.put(0x20534444, 124, 0x000A1007).count(height).count(width).put(0, 0).count(levels);
    file.bytes.append(44, '\0');
    file.put(32, 4, format, 0, 0, 0, 0, 0, 0x00401008, 0, 0, 0, 0);
    return file;
}

/// The red picture as compressed blocks with all mip levels. Such files hold the bottom row first.
BinaryFile makeDds()
{
    BinaryFile file = makeDdsHeader(SIDE, SIDE, 7, DXT1);
    for (int size = SIDE; size > 0; size /= 2)
    {
        // A block covers 4 x 4 pixels, and the levels of 2 and 1 pixels still need a whole one.
        // The seven levels have 16, 8, 4, 2, 1, 1 and 1 blocks a side.
        const int blocks = std::max(size / 4, 1);
        for (int i = 0; i < blocks * blocks; i++)
        {
            // With the bottom row first, the upper half of the picture is the second half of the
            // rows, hence >= here where makePng has <. At one block a side nothing is marked, so
            // the smallest three levels are plain red.
            const bool marked = i % blocks < blocks / 2 && i / blocks >= blocks / 2;
            // A block is two 16-bit colours and 32 bits of pixel indices. Indices of zero give all
            // 16 pixels the first colour.
            file.put(uint16_t(marked ? 0x07E0 : 0xF800), uint16_t(0), 0);
        }
    }
    return file;
}

} // namespace

class TextureTest : public SceneFixture
{
protected:
    void SetUp() override
    {
        SceneFixture::SetUp();
        addText(ResourceTypes::Shader, "show.shader", SHADER_TEXT);
        // The material names the shader and the pipeline names the material, so each is added
        // before the text that refers to it.
        mMaterial = addText(ResourceTypes::Material, "show.material", "Shader = show.shader");
        const int pipeline = addText(ResourceTypes::Pipeline, "show.pipeline",
                                     "View Show { DrawQuad { material = show.material  context = SHOW } }");
        mCamera = h3dAddCameraNode(ROOT, "", pipeline);
        // As many pixels as the texture has texels, so level 0 is shown one to one unless a test
        // changes the size.
        setPictureSize(SIDE);
    }

    // Loads a resource from memory instead of a file. A failed load is reported as a test failure,
    // but the handle is still returned. A name used before leads to the resource that already has
    // it, which the test of the lost device relies on.
    static int addText(int type, const std::string& name, const std::string& text)
    {
        const int resource = h3dAddResource(type, name.c_str(), 0);
        EXPECT_TRUE(h3dLoadResource(resource, text.data(), int(text.size())));
        return resource;
    }

    void setPictureSize(int size)
    {
        h3dSetNodeParamI(mCamera, H3DCamera::ViewportWidthI, size);
        h3dSetNodeParamI(mCamera, H3DCamera::ViewportHeightI, size);
    }

    /// The texture over the top left corner of the picture.
    sPicture show(int texture)
    {
        // All textures share the one material, so the sampler has to be set before each draw.
        h3dSetMaterialSampler(mMaterial, "albedoMap", texture, -1, true);
        return draw(mCamera);
    }

    // Three quarters are enough to tell how the texture lies: mirrored sideways the green would be
    // at (56, 8), upside down at (8, 56), and after half a turn (8, 8) would be red.
    void expectMarkedCorner(int texture)
    {
        const sPicture picture = show(texture);
        EXPECT_TRUE(picture.at(8, 8).isNear(GREEN)) << picture.at(8, 8);
        EXPECT_TRUE(picture.at(56, 8).isNear(RED)) << picture.at(56, 8);
        EXPECT_TRUE(picture.at(8, 56).isNear(RED)) << picture.at(8, 56);
    }

    /// A checkerboard of single pixels.
    static void paint(int texture)
    {
        auto* pixels = static_cast<uint32_t*>(
            h3dMapResStream(texture, H3DTexRes::ImageElem, 0, H3DTexRes::ImgPixelStream, false, true));
        // SIDE is even, so i alone would give upright stripes; adding the row number shifts every
        // second row by one. Pixel 0 is black, pixel 1 white, and pixel 64, the first of row 1,
        // gives 64 + 1 = 65 and is white.
        for (int i = 0; i < SIDE * SIDE; i++)
            pixels[i] = (i + i / SIDE) % 2 ? 0xFFFFFFFF : 0xFF000000;
        h3dUnmapResStream(texture);
    }

    int mMaterial = 0;
    int mCamera = 0;
};

TEST_F(TextureTest, picturesAndContainersStandUpright)
{
    expectMarkedCorner(addText(ResourceTypes::Texture, "a.png", makePng()));
    const int dds = addText(ResourceTypes::Texture, "a.dds", makeDds().bytes);
    expectMarkedCorner(dds);
    // Halving 64 down to 1 takes seven levels, so element 6 is the one that is a single pixel
    // wide.
    EXPECT_EQ(h3dGetResElemCount(dds, H3DTexRes::ImageElem), 7);
    EXPECT_EQ(h3dGetResParamI(dds, H3DTexRes::ImageElem, 6, H3DTexRes::ImgWidthI), 1);

    EXPECT_EQ(h3dMapResStream(dds, H3DTexRes::ImageElem, 0, H3DTexRes::ImgPixelStream, false, true), nullptr);
    EXPECT_EQ(takeErrors().size(), 1u) << "the device keeps compressed content as it is";
}

TEST_F(TextureTest, largeLevelsCanBeLeftOut)
{
    // Leaving out the levels of 64 and 32 pixels makes the one of 16 pixels element 0. It still
    // has 4 x 4 blocks, so the green quarter can be checked as before.
    h3dSetOption(EngineOptions::SkipTopMips, 2);
    const int dds = addText(ResourceTypes::Texture, "a.dds", makeDds().bytes);
    EXPECT_EQ(h3dGetResParamI(dds, H3DTexRes::ImageElem, 0, H3DTexRes::ImgWidthI), 16);
    expectMarkedCorner(dds);
    // The option belongs to the engine and not to this texture, so it is put back for whatever is
    // loaded next.
    h3dSetOption(EngineOptions::SkipTopMips, 0);
}

TEST_F(TextureTest, canBePaintedAtAnyTime)
{
    const int made = h3dCreateTexture("made", SIDE, SIDE, 1, 1, 0, nullptr);
    const int loaded = addText(ResourceTypes::Texture, "a.png", makePng());
    for (const int texture : {made, loaded})
    {
        paint(texture);
        // The round before has left the picture at a quarter of its size.
        setPictureSize(SIDE);
        const sPicture sharp = show(texture);
        // Full contrast between neighbours means that level 0 is shown and no filter mixes its
        // pixels.
        EXPECT_EQ(std::abs(sharp.at(20, 20).r - sharp.at(21, 20).r), 255);

        // From afar the smaller levels show, and they are grey.
        setPictureSize(SIDE / 4);
        const sPicture small = show(texture);
        // Black and white in equal parts average to about 128. Place (5, 5) lies in the green
        // quarter of the loaded file, so smaller levels left over from before the painting would
        // show green here.
        EXPECT_TRUE(small.at(5, 5).isNear({128, 128, 128})) << small.at(5, 5);
    }
}

TEST_F(TextureTest, canBeReadAFewFramesLater)
{
    std::array<uint32_t, 16> written, read = {};
    // Each pixel gets a value of its own, so swapped rows or columns would be noticed.
    std::iota(written.begin(), written.end(), 0xff102030);
    const int made = h3dCreateTexture("made", 4, 4, /*depth*/ 0, 1, ResourceFlags::NoTexMipmaps, written.data());
    int width = 0, height = 0;
    // The 16 pixels of 4 bytes need 64 bytes, and one byte less is already refused.
    EXPECT_FALSE(h3dReadTexture(made, 0, &width, &height, nullptr, read.data(), sizeof(read) - 1)) << "no room";
    ASSERT_TRUE(h3dReadTexture(made, 0, &width, &height, nullptr, read.data(), sizeof(read)));
    EXPECT_EQ(std::pair(width, height), std::pair(4, 4));
    // The call above only asks for the pixels; they arrive in the array while later frames are
    // processed. The array must therefore stay alive and untouched until then.
    for (int frame = 0; frame < 3; frame++)
        bgfx::frame();
    EXPECT_EQ(read, written);
}

TEST_F(TextureTest, survivesTheLossOfTheDevice)
{
    const int made = h3dCreateTexture("made", SIDE, SIDE, 1, 1, 0, nullptr);
    const int loaded = addText(ResourceTypes::Texture, "a.png", makePng());
    paint(made);
    const sPicture before = show(made);

    // The engine is told before the context goes and again once it is back, and only then are
    // textures used again.
    h3dHandleBgfxReset(true);
    mDevice.loseContext();
    h3dHandleBgfxReset(false);

    EXPECT_TRUE(h3dIsResLoaded(made));
    EXPECT_FALSE(h3dIsResLoaded(loaded)) << "its file is asked for again";
    // The made texture has no file to come back from. It stays usable, but its pixels have to be
    // painted anew before the pictures can match.
    paint(made);
    EXPECT_EQ(show(made), before);
    addText(ResourceTypes::Texture, "a.png", makePng());
    expectMarkedCorner(loaded);
}

TEST_F(TextureTest, refusesBrokenContainersWithOneMessageAndShowsTheDefaultColour)
{
    const int texture = h3dAddResource(ResourceTypes::Texture, "broken.dds", 0);
    for (const std::string& broken : makeDds().getBrokenCopies())
    {
        // Starts each round from an empty resource, so that nothing from the round before can hide
        // a failure.
        h3dUnloadResource(texture);
        EXPECT_FALSE(h3dLoadResource(texture, broken.data(), int(broken.size()))) << broken.size();
        EXPECT_EQ(takeErrors().size(), 1u) << broken.size();
        EXPECT_FALSE(h3dIsResLoaded(texture));
        EXPECT_EQ(h3dGetResParamI(texture, H3DTexRes::ImageElem, 0, H3DTexRes::MemoryI), 0);
    }
    const sPicture picture = show(texture);
    EXPECT_TRUE(picture.at(30, 30).isNear(DEFAULT_COLOR)) << picture.at(30, 30);
}

TEST_F(TextureTest, refusesWhatTheDeviceCantHold)
{
    const int texture = h3dAddResource(ResourceTypes::Texture, "huge", 0);
    // One size is far too large and one is negative; each must be refused with its own message.
    EXPECT_FALSE(h3dLoadTexture(texture, 1 << 20, 4, 1, 1, 0, nullptr));
    EXPECT_FALSE(h3dLoadTexture(texture, -4, 4, 1, 1, 0, nullptr));
    EXPECT_EQ(takeErrors().size(), 2u);
}

TEST_F(TextureTest, oddSizesAreTakenUnlessTheFormatForbidsThem)
{
    BinaryFile odd = makeDdsHeader(70, 46, 7, DXT1);
    // Counts blocks rounded up in both directions: level 0 has 73 / 4 = 18 by 49 / 4 = 12, so 216.
    // At level 6 the height 46 >> 6 is 0 and must be raised to 1, while the width 70 >> 6 is still
    // 1.
    for (int level = 0; level < 7; level++)
        for (int i = 0; i < ((70 >> level) + 3) / 4 * ((std::max(46 >> level, 1) + 3) / 4); i++)
            odd.put(uint16_t(0xF800), uint16_t(0), 0);
    EXPECT_TRUE(show(addText(ResourceTypes::Texture, "odd.dds", odd.bytes)).at(30, 30).isNear(RED));

    // The body has the full half byte for each pixel, 65536 bytes, so the file isn't too short and
    // the message can only be about the format.
    const std::string oblong = makeDdsHeader(512, 256, 1, PTC4).bytes + std::string(512 * 256 / 2, 'x');
    EXPECT_FALSE(
        h3dLoadResource(h3dAddResource(ResourceTypes::Texture, "oblong.dds", 0), oblong.data(), int(oblong.size())));
    EXPECT_EQ(takeErrors(), std::vector<std::string>{"Texture resource 'oblong.dds': Texture format not supported"});
}
