/*
 * Writes small voxel files by hand, or takes sample files, and follows them through the cache into
 * voxel sets, models and finally rendered pictures. The byte-level tests cover matrix choice,
 * packed runs and damaged input; the others compare geometry buffers or pixels. Sets handed out by
 * the cache are cloned before a test changes them, and after voxels are removed the visibility
 * masks are calculated again before a model is built.
 */
#include "engine/io/bytes.h"
#include "engine/render/cRenderNodeModel.h"
#include "game/level/voxels/cVoxelFileCache.h"
#include "game/level/voxels/voxelQueries.h"
#include "tests/game/level/voxels/plainMesher.h"
#include "tests/support/EngineFixture.h"
#include "tests/support/tempFiles.h"

namespace
{

constexpr uint32_t RED = 0x7f0000ff, BLUE = 0x7fff0000, RUN = 2, END = 6;

std::string words(std::initializer_list<uint32_t> values)
{
    std::string bytes;
    for (const uint32_t value : values)
        appendValue(bytes, value);
    return bytes;
}

std::string header(bool compressed, uint32_t matrixCount)
{
    return words({257, 0, 0, compressed, 1, matrixCount});
}

std::string matrix(const std::string& name, std::initializer_list<uint32_t> sizePositionAndVoxels)
{
    // One length byte comes before the name, so a name of three letters fills exactly one word.
    return char(name.size()) + name + words(sizePositionAndVoxels);
}

class Voxels : public EngineFixture
{
protected:
    const sVoxelData* load(const std::string& bytes, const char* matrixName = nullptr, bool withPalette = false)
    {
        // The file name is the same for every call, so a cache that is kept would answer with the
        // earlier contents. Pointers from a previous load must not be used after this.
        mCache.reset();
        mCache.emplace();
        return mCache->loadVoxelData(writeFile("made.qb", bytes).c_str(), matrixName, withPalette);
    }

    std::unique_ptr<sVoxelData> sample(const std::string& name)
    {
        const std::string path = std::filesystem::absolute("tests/test_voxel_files/" + name);
        // The clone belongs to the test, which can change it while the cached set stays as loaded.
        return mCache->loadVoxelData(path.c_str(), nullptr, false)->clone();
    }

    /// As buildings are: without the lowest layer.
    std::unique_ptr<cRenderNodeModel> build(const std::string& name, const sVoxelData& set)
    {
        const sVoxelBox box = {{0, 1, 0}, set.size};
        return std::make_unique<cRenderNodeModel>(mWorld->mRenderWorld.get(),
                                                  mCache->generateModel(name, &set, &box, nullptr));
    }

    sPicture shoot(const std::string& name)
    {
        frame(); // loads what the materials need
        const sPicture picture = look();
        picture.save(testing::TempDir() + name + ".png");
        return picture;
    }

    std::optional<cVoxelFileCache> mCache{std::in_place};
};

bool isTeal(const sPicture::sPixel& pixel)
{
    // Both blue and green must exceed red by more than 15, so grey shades do not count however
    // bright they are.
    return pixel.b > pixel.r + 15 && pixel.g > pixel.r + 15;
}

} // namespace

TEST_F(Voxels, AFileGivesTheMatrixAskedForPlacedFromItsPivot)
{
    const std::string file = header(false, 3) + matrix("Body", {2, 1, 1, 10, 20, 30, 0xff0000ff, 0}) +
                             matrix("PIVOT_main", {1, 1, 1, 11, 19, 33, RED}) +
                             matrix("Wheels", {1, 1, 1, 0, 0, 0, BLUE});
    const sVoxelData* body = load(file);
    EXPECT_EQ(body->name, "Body");
    // The pivot at (11, 19, 33) becomes the zero point: x is 10 - 11 = -1 and z is 30 - 33 = -3.
    // For y the result is -1, not 20 - 19 = 1, so that axis does not follow the same sum.
    EXPECT_EQ(body->origin, (vec3i{-1, -1, -3}));
    // The top byte went in as 0xff and comes back as 0x7f: its highest bit does not survive
    // loading.
    EXPECT_EQ(body->voxels, (std::vector<uint32_t>{RED, 0}));

    const std::string path = testing::TempDir() + "made.qb";
    // The same pointer, not just equal contents: a second request is answered from the cache.
    EXPECT_EQ(mCache->loadVoxelData(path.c_str(), nullptr, false), body);
    EXPECT_EQ(mCache->loadVoxelData(path.c_str(), "Wheels", false)->voxels, std::vector{BLUE});
    // The palette flag has to be part of what the cache looks up, or this would return the plain
    // BLUE set of the line before.
    EXPECT_EQ(mCache->loadVoxelData(path.c_str(), "Wheels", true)->voxels, std::vector{0x7f110001u});
    EXPECT_EQ(mCache->loadVoxelData("missing.qb", nullptr, false), nullptr);
    // Drops what has been logged so far, so that the search below sees only the message about the
    // matrix.
    mLog.take();
    // An unknown matrix gives a set of size zero, whereas a missing file gives null. Names are
    // compared with their case.
    EXPECT_EQ(mCache->loadVoxelData(path.c_str(), "wheels", false)->size, vec3i());
    EXPECT_NE(mLog.take().find("No 'wheels' matrix found in"), std::string::npos);
}

TEST_F(Voxels, RunsEndWithTheirSlice)
{
    // Slices hold three voxels here. The first gets two RED and is filled up with 0 at END. The
    // second gets BLUE and a run of four billion that is cut to the two places left; the BLUE
    // after it finds no room and is dropped. The third has one BLUE when the data stops, and the
    // rest stays 0.
    const sVoxelData* set =
        load(header(true, 1) + matrix("a", {3, 1, 3, 0, 0, 0, RUN, 2, RED, END, BLUE, RUN, ~0u, RED, BLUE, END, BLUE}));
    EXPECT_EQ(set->voxels, (std::vector<uint32_t>{RED, RED, 0, BLUE, RED, RED, BLUE, 0, 0}));
}

TEST_F(Voxels, ADamagedFileCostsOneMessageAtMostAndNoMemory)
{
    const auto expectHarmless = [&](const std::string& bytes) {
        const sVoxelData* set = load(bytes);
        // Null is fine too. A set that still loads may hold no more than the 2 * 1 * 2 = 4 voxels
        // of the first matrix.
        EXPECT_LE(set ? set->voxels.size() : 0, 4u);
        const std::string said = mLog.take();
        EXPECT_LE(std::ranges::count(said, '\n'), 1) << said;
    };
    // With names of three letters everything lies on whole words.
    const std::string plain = header(false, 2) + matrix("one", {2, 1, 2, 0, 0, 0, RED, RED, 0, BLUE}) +
                              matrix("two", {1, 1, 1, 0, 0, 0, RED});
    const std::string packed = header(true, 2) + matrix("one", {2, 1, 2, 0, 0, 0, RUN, 2, RED, END, 0, BLUE, END}) +
                               matrix("two", {1, 1, 1, 0, 0, 0, RED, END});
    for (const std::string& file : {plain, packed})
    {
        // Cuts the file at every byte, from nothing at all up to one byte short of whole.
        for (size_t length = 0; length < file.size(); length++)
            expectHarmless(file.substr(0, length));
        // Puts the largest number into each word in turn: header fields, names, sizes, positions,
        // voxels and run lengths.
        for (size_t word = 0; word < file.size(); word += 4)
            expectHarmless(std::string(file).replace(word, 4, words({~0u})));
    }

    // Three ways past a careless size check: 2^22 * 2^21 * 2^21 is 2^64 and wraps to 0 in 64 bits;
    // a width of 0 makes the product 0 despite huge other sides; and a few words can unpack to a
    // million voxels.
    for (const std::string& huge :
         {matrix("a", {1 << 22, 1 << 21, 1 << 21, 0, 0, 0}), matrix("a", {0, ~0u, ~0u, 0, 0, 0}),
          matrix("a", {1 << 20, 1, 1, 0, 0, 0, RUN, 1 << 20, RED, END})})
    {
        EXPECT_EQ(load(header(true, 1) + huge), nullptr);
        EXPECT_NE(mLog.take().find("too large"), std::string::npos);
    }
}

TEST_F(Voxels, TheGeneratorsMasksAreOurs)
{
    for (const char* name : {"crate.qb", "house.qb", "big.qb"})
    {
        const auto calculated = sample(name);
        calculated->calculateVisibilityMask();
        // Sample is called anew, so this side still has the masks stored in the file. Whole voxels
        // are compared, which means the calculation must leave the colours alone as well.
        EXPECT_TRUE(calculated->voxels == sample(name)->voxels) << name;
    }
}

TEST_F(Voxels, AHouseLooksTheSamePlainCompressedAndAfterALostDevice)
{
    addCamera({40, 36, -48}, {0, 10, 0});
    // A picture without the house serves as reference; otherwise two equally empty pictures would
    // pass for equal houses.
    const sPicture nothing = shoot("nothing");
    auto house = build("plain", *sample("house.qb"));
    const sPicture plain = shoot("house");
    EXPECT_FALSE(lookAt(plain, {0, 8, 0}).isNear(lookAt(nothing, {0, 8, 0})));

    // Makes the cache build the next model from its voxels instead of reusing one it has.
    mCache->forgetModels();
    house = build("compressed", *sample("house_compressed.qb"));
    EXPECT_TRUE(shoot("house_compressed") == plain);

    cOffscreenEngine::loseDevice();
    // The house is not built again here, so its buffers must come back by themselves, down to the
    // last pixel.
    EXPECT_TRUE(shoot("house_again") == plain);
}

TEST_F(Voxels, TheRendererGetsWhatThePlainLoopWouldGiveIt)
{
    for (const char* name : {"crate.qb", "big.qb"})
    {
        const auto set = sample(name);
        cRenderResGeometry ours = build(name, *set)->getGeometry(), plain("");
        plain.load(meshPlainly(*set, {{0, 1, 0}, set->size}));
        // Stops the test on a mismatch, since the comparison below reads the same number of bytes
        // from both sides.
        ASSERT_EQ(ours.getVertexCount(), plain.getVertexCount());

        using enum eRenderResGeometryStream;
        const int vertices = plain.getVertexCount(),
                  indexBytes = plain.getIndexCount() * (plain.isIndices16bit() ? 2 : 4);
        // Raw bytes are compared, so the order of vertices and indices and the rounding must agree
        // with the plain loop, not just the shape. Positions take 12 bytes, three floats each.
        for (const auto& [stream, bytes] : {std::pair{Indices, indexBytes},
                                            {Positions, vertices * 12},
                                            {TangentSpace, vertices * 28},
                                            {Static, vertices * 28}})
            EXPECT_EQ(std::memcmp(ours.mapStream(stream, true, false), plain.mapStream(stream, true, false), bytes), 0)
                << name << ", stream " << int(stream);
    }
}

TEST_F(Voxels, ALargeBuildingKeepsItsFarWallAndADentIsItsOwn)
{
    addCamera({35, 40, 85}, {0, 14, 0});
    const auto set = sample("big.qb");
    auto building = build("building", *set);
    auto twin = build("twin", *set);
    twin->place({-55, 0, 0});
    // Beyond 65536 vertices 16-bit indices no longer reach, and the later parts of the building
    // would be drawn from wrong corners.
    EXPECT_GT(building->getGeometry().getVertexCount(), 65536);
    // Two models from the same set share one geometry, which is what makes the dent below a matter
    // of interest: it must not show on the twin.
    EXPECT_EQ(building->getGeometry().getHandle(), twin->getGeometry().getHandle());

    const vec3 hole = {-8, 15, 24}, wall = {15, 15, 24}, twinHole = hole + vec3{-55, 0, 0};
    const sPicture whole = shoot("big");
    EXPECT_TRUE(isTeal(lookAt(whole, wall))) << lookAt(whole, wall);

    // The second, larger dent starts from a set and a model that already have the first one.
    for (const float radius : {3.0f, 7.0f})
    {
        removeSphere(*set, hole, radius, nullptr, 0);
        // Faces that lay against removed voxels were hidden until now; without new masks one would
        // look through the hole into nothing.
        set->calculateVisibilityMask();
        building = build("building", *set);
    }
    const sPicture dented = shoot("big_dented");
    EXPECT_TRUE(lookAt(dented, wall).isNear(lookAt(whole, wall)));
    EXPECT_TRUE(lookAt(dented, twinHole).isNear(lookAt(whole, twinHole)));
    EXPECT_FALSE(lookAt(dented, hole).isNear(lookAt(whole, hole)));

    // The geometry goes with its last user, and a frame must pass before it can no longer be
    // found. The twin is still standing at this point.
    building.reset();
    frame();
    EXPECT_EQ(h3dFindResource(h3dBgfx::ResourceTypes::Geometry, "building_geom"), 0);
}

TEST_F(Voxels, OddSetsStillGiveModels)
{
    sVoxelData set({}, {1, 2, 1});
    // No voxel means no face, yet one quad of four vertices is there, so the geometry is never
    // empty.
    EXPECT_EQ(build("empty", set)->getGeometry().getVertexCount(), 4);

    // The quotes and the line break each turn into an underscore in the mesh name.
    set.name = "a \"b\"\n";
    // In layer 1, because build leaves out layer 0. RED already has its mask bits, so no
    // calculation is needed.
    set.at(0, 1, 0) = RED;
    EXPECT_EQ(build("named", set)->findMeshes("a _b__").size(), 1u);

    const cRenderNodeModel both(mWorld->mRenderWorld.get(), mCache->generateModel("both", &set, nullptr, &set));
    // A lone voxel has 6 faces of 6 indices, so the second set's mesh starts at 36.
    EXPECT_EQ(cRenderNodeModel::getMeshBatchStart(both.findMeshes("a").at(1)), 36);
    frame();
}

TEST_F(Voxels, ASetWithAPaletteTakesItsColoursFromThere)
{
    const auto set = load(header(false, 1) + matrix("Body", {2, 1, 1, 0, 0, 0, RED, BLUE}), nullptr, true)->clone();
    set->at(1, 0, 0) |= uint32_t(eVoxelMask::Glass) << VOXEL_MASK_SHIFT;
    set->calculateVisibilityMask();
    const cRenderNodeModel model(mWorld->mRenderWorld.get(), mCache->generateModel("painted", set.get()));
    // Glass has a mesh of its own. Its face against the solid neighbour is hidden, which leaves
    // five.
    EXPECT_EQ(cRenderNodeModel::getMeshBatchCount(model.findMeshes("Body").at(1)), 5 * 6);

    addCamera({1, 2, -3}, {1, 0.5f, 0.5f});
    const sPicture::sPixel pixel = lookAt(shoot("palette"), {0.5f, 0.5f, 0});
    EXPECT_GT(pixel.r, pixel.b + 60) << pixel;

    std::vector<vec3> colors;
    ASSERT_TRUE(getRandomColorsFromSurface(*set, colors, 5));
    // Each of the five colours must be exactly red or blue: real colours looked up in the palette,
    // not the references stored in the voxels.
    EXPECT_EQ(std::ranges::count(colors, vec3{1, 0, 0}) + std::ranges::count(colors, vec3{0, 0, 1}), 5);
}
