/*
 * Tests the particle library from loading an effect to the quads it draws, without a graphics
 * driver. Effects are read from disk into strings, which the tests may cut or damage before they
 * are loaded through a stream in memory. Emitters are then stepped through time and rendered into
 * a device that records quads and counts living textures. The expectations rest on two effects:
 * "cloud", which ends, and "marks", which emits ten particles a second without end.
 */
#include "pyro/CPyroFile.h"
#include "pyro/CPyroParticleLibrary.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstring>
#include <fstream>
#include <iterator>
#include <random>

using namespace PyroParticles;

namespace
{

// Counts itself in the device's `textures` for as long as it lives, so the device has to outlive
// it.
struct sTexture : PyroGraphics::ITexture
{
    explicit sTexture(int& alive) : mAlive(alive) { mAlive++; }
    ~sTexture() override { mAlive--; }
    void Invalidate() override {}
    int& mAlive;
};

/// Writes down what it is asked to draw.
struct sSketch : PyroGraphics::IDevice, PyroGraphics::IVertexBuffer2
{
    struct sQuad
    {
        float x, y, z; // its centre
        PyroGraphics::CVertex corners[4];
        int blending; // of what lies below

        // Bit for bit, with no tolerance for rounding.
        bool operator==(const sQuad& other) const { return std::memcmp(this, &other, sizeof(sQuad)) == 0; }
    };

    PyroGraphics::CBitmap CreateBitmap(const uint8_t* pixels, int width, int height) override
    {
        return {pixels, width, height};
    }
    std::unique_ptr<PyroGraphics::ITexture> CreateTexture(const PyroGraphics::CBitmap&) override
    {
        return std::make_unique<sTexture>(textures);
    }
    // The sketch serves as its own vertex buffer, so there is just one, and each upload replaces
    // the one before.
    IVertexBuffer2* CreateVertexBuffer2() override { return this; }
    void CopyBufferSubData(const PyroGraphics::CVertex* vertices, int count) override
    {
        buffer.assign(vertices, vertices + count);
    }
    void SetBlendFunc(int, int destination) override { blending = destination; }
    void SetTexture(const PyroGraphics::ITexture* texture) override { hasTexture = texture; }
    void RenderQuads2(const IVertexBuffer2&, int count) override
    {
        // Drawing uses up the texture, so one that is not null must be set before each draw call.
        EXPECT_TRUE(std::exchange(hasTexture, false));
        for (int i = 0; i < count; i++)
        {
            // Asking for the last corner first lets at() check the whole quad: for the third one
            // it checks index 11, then steps back to 8. Drawing more than was uploaded throws.
            const PyroGraphics::CVertex* c = &buffer.at(size_t(4 * i + 3)) - 3;
            // Corners 0 and 2 lie opposite each other, so the point halfway between them is the
            // centre.
            quads.push_back({(c[0].x + c[2].x) / 2, (c[0].y + c[2].y) / 2, (c[0].z + c[2].z) / 2, {}, blending});
            std::copy_n(c, 4, quads.back().corners);
        }
    }

    // Renders once and empties the record, so that the next call does not return these quads
    // again.
    std::vector<sQuad> take(const CPyroParticleEmitter& emitter)
    {
        emitter.Render();
        return std::exchange(quads, {});
    }

    std::vector<PyroGraphics::CVertex> buffer;
    std::vector<sQuad> quads;
    int blending = 0;
    int textures = 0;
    bool hasTexture = false;
};

// A file that cannot be opened gives an empty string. The path counts from the working directory.
std::string readEffect(const char* version)
{
    std::ifstream file(std::string("tests/test_effect_files/") + version + ".pyro", std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
}

struct sMemory : IPyroFileIO
{
    explicit sMemory(const std::string& data) : data(data) {}
    int Read(void* destination, int count) override
    {
        return int(data.copy(static_cast<char*>(destination), size_t(count), size_t(position)));
    }
    void Seek(int offset, int origin) override { position = origin == End ? int(data.size()) - offset : offset; }
    int Tell() const override { return position; }

    std::string data;
    int position = 0;
};

class Effects : public testing::Test
{
protected:
    Effects() { mLibrary->Init(mDevice); }

    // The stream is gone when this returns, so the file must have read all it needs by then.
    std::unique_ptr<CPyroFile> load(const std::string& data) const
    {
        sMemory stream(data);
        return mLibrary->LoadPyroFile(stream);
    }

    // The file stays in `mFile`, where a test can create further emitters from it or drop it
    // before the emitter.
    std::unique_ptr<CPyroParticleEmitter> start(const char* name)
    {
        mFile = load(readEffect("28000"));
        mFile->CreateTextures();
        return mFile->CreateEmitter(name);
    }

    static void run(CPyroParticleEmitter& emitter, float seconds, CVector3 place = {}, bool isEmitting = true)
    {
        // A sum of 64ths is exact in a float, so 0.75 seconds are 48 steps. Other times are
        // rounded up: 0.9 seconds take 58 steps.
        constexpr float STEP = 1.0f / 64.0f; // adds up without rounding
        for (float time = 0.0f; time < seconds; time += STEP)
        {
            emitter.Move(STEP);
            emitter.Prepare(STEP, place, isEmitting);
        }
    }

    // Declared first and so destroyed last, after the file whose textures still count themselves
    // out here.
    sSketch mDevice;
    std::unique_ptr<CPyroParticleLibrary> mLibrary = std::make_unique<CPyroParticleLibrary>();
    std::unique_ptr<CPyroFile> mFile;
};

} // namespace

TEST_F(Effects, LookTheSameInEveryVersionOfTheFile)
{
    std::vector<sSketch::sQuad> newest;
    for (const char* version : {"28000", "27000", "26000", "25000", "24000", "23000", "16000", "15000"})
    {
        const std::unique_ptr<CPyroFile> file = load(readEffect(version));
        ASSERT_TRUE(file) << version;
        file->CreateTextures();
        const auto emitter = file->CreateEmitter("cloud");
        run(*emitter, 0.75f);
        const std::vector<sSketch::sQuad> quads = mDevice.take(*emitter);
        // Without this, versions that draw nothing would pass as equal.
        ASSERT_GT(quads.size(), 20u);
        // The first version in the list becomes the measure for those after it. As quads are
        // compared bit for bit, any chance in an emitter must repeat from one emitter to the next.
        if (newest.empty())
            newest = quads;
        EXPECT_EQ(quads, newest) << version;
    }
}

TEST_F(Effects, BrokenFilesAreRefused)
{
    for (const char* version : {"28000", "15000"})
    {
        const std::string whole = readEffect(version);
        ASSERT_TRUE(load(whole));
        EXPECT_FALSE(load(whole + '\0'));
        // Tries each shorter length, from the empty file to the one that lacks a single byte.
        for (size_t size = 0; size < whole.size(); size++)
            ASSERT_FALSE(load(whole.substr(0, size))) << size;
    }
}

TEST_F(Effects, DamagedNumbersDoNoHarm)
{
    const std::string whole = readEffect("28000");
    // A fixed seed, so that a failure can be repeated.
    std::mt19937 random(1);
    int loaded = 0;
    for (int i = 0; i < 3000; i++)
    {
        std::string damaged = whole;
        const size_t place = random() % (whole.size() - 4);
        // Every third value is a run of ones, which makes extreme counts and sizes: i = 0 gives -1
        // as a signed number, i = 33 the largest int and i = 63 just 1.
        const uint32_t value = i % 3 ? uint32_t(random()) : 0xFFFFFFFFu >> i % 32;
        std::memcpy(&damaged[place], &value, 4);
        const std::unique_ptr<CPyroFile> file = load(damaged);
        // Being refused is a fine outcome, and without an emitter there is nothing to run. What
        // does load must run and draw without a crash, whatever it looks like.
        if (!file || file->GetFileEmitters() == 0)
            continue;
        loaded++;
        file->CreateTextures();
        const auto emitter = file->CreateEmitter(file->GetFileEmitter(0)->GetName());
        run(*emitter, 0.5f);
        mDevice.take(*emitter);
    }
    // Makes sure that enough damaged files got past the loader to try the emitters as well.
    EXPECT_GT(loaded, 100);
}

TEST_F(Effects, MeshesAreReadPast)
{
    // Strings the raw bytes of the values together without padding, so the type of each argument
    // decides its size: an int takes four bytes, a char one.
    const auto put = [](auto... values) {
        std::string bytes;
        (bytes.append(reinterpret_cast<const char*>(&values), sizeof(values)), ...);
        return bytes;
    };
    const auto zeros = [](int count) { return std::string(size_t(count) * 4, '\0'); };
    const auto describe = [&](int kind, int channels) {
        std::string scene = put(1, 7, '\x03') + "bmp" + put(2) + "xx";
        scene += put(2) + zeros(14) + put(1) + zeros(7) + zeros(16); // materials with and without a texture
        // A length of 300 does not fit into one byte, so 0xFF announces two bytes that hold it.
        // The short "bmp" above has its 3 in a single byte.
        scene += put(1, kind, 9, '\xFF', uint16_t(300)) + std::string(300, 'n') + zeros(12); // an object's long name
        scene += put(1) + zeros(3) + put(1) + zeros(3) + put(channels);
        for (int i = 0; i < channels; i++)
            scene += put(1) + zeros(2) + put(1) + zeros(3);
        return scene + put(0, 1, 5, 9) + zeros(3); // a particle mesh of it
    };
    const std::string whole = readEffect("28000");
    // The scene replaces the 16 bytes from 8 to 23. The rest of the file follows unchanged, so it
    // only loads if the reader stops exactly where the meshes end.
    const auto insert = [&](const std::string& scene) { return whole.substr(0, 8) + scene + whole.substr(24); };
    EXPECT_TRUE(load(insert(describe(1, 128))));
    EXPECT_FALSE(load(insert(describe(1, 129))));
    EXPECT_FALSE(load(insert(describe(2, 1)))); // no other objects are known
}

TEST_F(Effects, OnlyPicturesInUseGetTextures)
{
    // The emitter dies at once, but the texture belongs to the file and stays until it is
    // destroyed there.
    start("cloud");
    EXPECT_EQ(mDevice.textures, 1);
    mFile->DestroyTextures();
    EXPECT_EQ(mDevice.textures, 0);
    EXPECT_FALSE(mFile->CreateEmitter("nobody"));
    EXPECT_EQ(mFile->GetFileEmitter(3), nullptr);
}

TEST_F(Effects, EmittersOutliveEverythingTheyCameFrom)
{
    // Held by the test itself, so it is destroyed on return, after the library and the file. Its
    // destructor must need neither.
    const auto emitter = start("marks");
    run(*emitter, 1.0f);
    mFile->DestroyTextures();
    // Without textures it draws nothing, rather than using those that are gone.
    EXPECT_TRUE(mDevice.take(*emitter).empty());
    mLibrary->Done();
    mLibrary.reset();
    mFile.reset();
}

TEST_F(Effects, ParticlesAreBornEvenlyAlongTheWay)
{
    const auto emitter = start("marks"); // ten a second
    emitter->SetScale(0.5f);
    // After 0.75 seconds 7.5 births are due, so seven particles exist.
    constexpr float STEP = 0.25f; // two or three are born at once
    for (int i = 1; i <= 3; i++)
    {
        emitter->Move(STEP);
        emitter->Prepare(STEP, {float(i) * 100.0f, 0.0f, 0.0f}, true);
    }
    std::vector<float> places;
    for (const auto& quad : mDevice.take(*emitter))
        places.push_back(quad.x);
    // They need not be drawn in the order of their birth.
    std::ranges::sort(places);
    ASSERT_EQ(places.size(), 7u);
    // At 400 units a second, births a tenth of a second apart lie 40 units apart, which the scale
    // halves to 20. The two of the first step share one place, and the gap from them to the third
    // is shorter, so the check begins after it.
    for (size_t i = 3; i < places.size(); i++) // before, the emitter had no place to come from
        EXPECT_NEAR(places[i] - places[i - 1], 20.0f, 0.1f);
}

TEST_F(Effects, SwitchingOnAgainStartsAtTheNewPlace)
{
    const auto emitter = start("marks");
    run(*emitter, 2.0f);
    EXPECT_EQ(mDevice.take(*emitter).size(), 10u); // as many are born as die
    run(*emitter, 0.9f, {}, false);
    EXPECT_TRUE(emitter->HasParticles());
    // By now 1.1 seconds have passed since the last birth, longer than a particle lives.
    run(*emitter, 0.2f, {}, false);
    EXPECT_FALSE(emitter->HasParticles());

    // Time that passes while it is off must not be made up for with births, nor may new particles
    // be spread along the way from the old place to 500.
    emitter->Move(10.0f);
    run(*emitter, 0.25f, {500.0f, 0.0f, 0.0f});
    const auto quads = mDevice.take(*emitter);
    EXPECT_LE(quads.size(), 3u);
    for (const auto& quad : quads)
        EXPECT_FLOAT_EQ(quad.x, 500.0f);
}

TEST_F(Effects, FiniteOnesEnd)
{
    const auto cloud = start("cloud");
    EXPECT_FALSE(cloud->HasInfiniteLife());
    EXPECT_TRUE(mFile->CreateEmitter("marks")->HasInfiniteLife());
    run(*cloud, 1.0f);
    EXPECT_TRUE(cloud->HasParticles());
    run(*cloud, 1.0f);
    EXPECT_FALSE(cloud->HasParticles());

    const auto hitch = mFile->CreateEmitter("cloud"); // the whole effect lies within one frame
    // The cloud above was over within two seconds, so a step of five could skip it unseen. It must
    // still show particles.
    hitch->Prepare(5.0f, {}, true);
    EXPECT_TRUE(hitch->HasParticles());
}

TEST_F(Effects, NearParticlesCoverFarOnes)
{
    const auto cloud = start("cloud");
    const float c = std::sqrt(0.5f);
    // A camera turned by 45 degrees about the vertical axis, so that sorting by x or z alone would
    // not pass.
    const CVector3 camera[3] = {{c, 0.0f, -c}, {0.0f, 1.0f, 0.0f}, {c, 0.0f, c}};
    cloud->SetCameraMatrix(camera);
    cloud->SetTintColor(0.5f, 0.5f, 0.5f, 0.5f);
    run(*cloud, 0.75f);
    float last = -1e9f;
    int glowing = 0;
    for (const auto& quad : mDevice.take(*cloud))
    {
        // The top byte is the alpha. The tint halves it, and 127.5 may be rounded up to 128.
        EXPECT_LE(quad.corners[0].color >> 24, 128u);
        glowing += quad.blending == PyroGraphics::One;
        // Quads that add their light to what lies below give the same sum in any order, so only
        // the others must be sorted.
        if (quad.blending == PyroGraphics::One)
            continue;
        // The distance along the camera's third axis, which grows towards the viewer. It may not
        // fall by more than 1 from one quad to the next, so far ones are drawn first.
        const float nearness = (quad.x + quad.z) * c;
        EXPECT_GE(nearness, last - 1.0f);
        last = nearness;
    }
    EXPECT_GT(glowing, 0);
}
