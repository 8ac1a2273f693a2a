/*
 * Exercises voxel sets without a renderer: visibility masks, meshing, rays, spheres and the
 * palette. Small sets are written cell by cell with results worked out by hand, while random
 * rubble is compared with the plain mesher. Masks depend on neighbouring voxels, so both helpers
 * calculate them only once the set is filled.
 */
#include "game/level/voxels/voxelQueries.h"
#include "tests/game/level/voxels/plainMesher.h"
#include "tests/support/EngineLog.h"

#include <random>

using namespace Zelk;

namespace
{

// The lowest bit of the top byte marks a voxel as drawn, and the calculation adds the faces. GLASS
// has the highest bit as well.
constexpr uint32_t RED = 0x010000ff, BLUE = 0x01ff0000, GLASS = 0x81ffffff;

sVoxelData makeSet(const vec3i& size, std::initializer_list<std::pair<vec3i, uint32_t>> voxels)
{
    sVoxelData set({}, size);
    for (const auto& [cell, voxel] : voxels)
        set.at(cell) = voxel;
    set.calculateVisibilityMask();
    return set;
}

sVoxelData makeRubble(std::mt19937& dice, const vec3i& size, unsigned percent)
{
    // With an origin away from zero, mixing up cells and world positions changes the result.
    sVoxelData set({-3, 7, -20}, size);
    for (uint32_t& voxel : set.voxels)
        voxel = dice() % 100 < percent ? uint32_t(dice() % 0x2000000) : 0; // half are solid but not drawn
    set.calculateVisibilityMask();
    return set;
}

} // namespace

TEST(VoxelMasks, HideTheFacesBetweenNeighboursButNotBehindGlass)
{
    const auto masks = [](uint32_t left, uint32_t right) {
        const sVoxelData set = makeSet({2, 1, 1}, {{{0, 0, 0}, left}, {{1, 0, 0}, right}});
        return getVoxelMask(set.voxels[0]) << 8 | getVoxelMask(set.voxels[1]);
    };
    // 0x7d lacks 0x02, the left voxel's face towards +X; 0x7b lacks 0x04, the right one's towards
    // -X. Next to GLASS, RED keeps its face and only the glass loses one. Between two panes both
    // are hidden.
    EXPECT_EQ(masks(RED, BLUE), 0x7d7b);
    EXPECT_EQ(masks(RED, GLASS), 0x7ffb);
    EXPECT_EQ(masks(GLASS, GLASS), 0xfdfb);
    EXPECT_EQ(masks(RED, 0), 0x7f00);
}

TEST(VoxelMesh, ANeighbourDarkensAndTintsTheCornersNearIt)
{
    const sVoxelData set = makeSet({2, 2, 1}, {{{0, 0, 0}, RED}, {{1, 1, 0}, BLUE}});
    // The box ends at x = 1, so only RED is meshed, though BLUE outside it still casts its shade.
    // The limits of 9 go past the set and must be cut to its size.
    const cRenderResGeometryData data = toGeometry(cVoxelMesh(set, {{}, {1, 9, 9}}));
    ASSERT_EQ(data.positions.size(), 24u);

    constexpr int TOP = 2 * 4;
    EXPECT_EQ(data.positions[TOP], (vec3{0, 1, 0}));
    EXPECT_EQ(data.colors[TOP], 0xf50b00f3);
    EXPECT_EQ(data.positions[TOP + 2], (vec3{1, 1, 1}));
    // This corner touches BLUE and the one above does not: it sees less sky, 0xc4 against 0xf5,
    // and takes on more blue, 0x49 against 0x0b.
    EXPECT_EQ(data.colors[TOP + 2], 0xc44900b5);
    EXPECT_EQ(data.colors[TOP + 4], 0xff0000ff); // the bottom sees all of its sky

    for (size_t i = 0; i < data.indices.size(); i += 3)
    {
        const auto corner = [&](int k) { return data.positions[data.indices[i + k]]; };
        // Two sides of a unit square have a cross product of length 1, so it equals the normal
        // exactly if the triangle is wound the right way.
        EXPECT_EQ(cross(corner(1) - corner(0), corner(2) - corner(0)), data.normals[data.indices[i]]);
    }
}

TEST(VoxelMesh, HasTheBytesOfThePlainLoopAlsoWhenItReusesAnEarlierOne)
{
    std::mt19937 dice(1);
    for (const vec3i size : {vec3i{1, 5, 1}, {2, 3, 9}, {21, 12, 13}})
    {
        for (const unsigned percent : {10, 60, 100})
        {
            sVoxelData set = makeRubble(dice, size, percent);
            const sVoxelBox box = {{0, 1, 0}, size};
            set.clearVisibilityMaskBits(eVoxelMask::Bottom);
            cVoxelMesh mesh(set, box);
            for (int dent = 0; dent < 4; dent++)
            {
                // The first round checks a mesh made from scratch, the next three check meshes
                // that were given their predecessor.
                ASSERT_TRUE(toGeometry(mesh).makeImage() == meshPlainly(set, box).makeImage())
                    << size.x << " wide, " << percent << " %, dent " << dent;

                const auto anywhere = [&] {
                    return vec3i{int(dice() % size.x), int(dice() % size.y), int(dice() % size.z)};
                };
                removeSphere(set, (set.origin + anywhere()).toFloat(), 1.8f, nullptr, 0);
                // Halves the range of each colour channel but leaves the top byte, so a colour
                // changes where no face does. Neighbours tinted by this voxel have to follow.
                set.at(anywhere()) &= 0xff7f7f7f; // scorched
                set.calculateVisibilityMask();
                // The old mesh can be both source and target, because the new one is complete
                // before it is assigned.
                mesh = cVoxelMesh(set, box, &mesh);
            }
        }
    }
}

TEST(VoxelRays, FindTheFirstVoxelAndTheFaceTheyCameThrough)
{
    const sVoxelData set = makeSet({4, 4, 4}, {{{0, 0, 0}, RED}, {{3, 0, 0}, BLUE}});
    // The expected distance is where the ray leaves the voxel, in lengths of its direction. From
    // -5 it enters at 5 and leaves at 6; from 9 with direction -2 it leaves x = 3 after 6 / 2 = 3.
    // Reach counts up to the entry, so 4.9 is too short for 5. A ray that starts inside a voxel
    // has no normal, and rays with no direction or with NAN must end despite their infinite reach.
    const struct
    {
        vec3 from, direction;
        float reach;
        bool hits;
        sRaycastResult expected = {};
    } cases[] = {
        {{-5, 0.5f, 0.5f}, {1, 0, 0}, 100, true, {{0, 0, 0}, {-1, 0, 0}, 6}},
        {{9, 0.5f, 0.5f}, {-2, 0, 0}, 100, true, {{3, 0, 0}, {1, 0, 0}, 3}},
        {{-6.5f, 10.8f, 0.5f}, {1, -1, 0}, 100, true, {{3, 0, 0}, {0, 1, 0}, 10.5f}},
        {{0.5f, 0, 0}, {1, 0, 0}, 100, true, {{0, 0, 0}, {}, 0.5f}},
        {{-5, 0.5f, 0.5f}, {1, 0, 0}, 4.9f, false},
        {{-5, 0.5f, 0.5f}, {0, 1, 0}, 100, false},
        {{2, 2, 2}, {0, 0, 0}, INFINITY, false},
        {{NAN, 2, 2}, {NAN, 1, 0}, INFINITY, false},
    };
    for (const auto& ray : cases)
    {
        SCOPED_TRACE(&ray - cases);
        sRaycastResult result;
        ASSERT_EQ(set.rayCast(ray.from, ray.direction, ray.reach, result), ray.hits);
        if (!ray.hits)
            continue;
        EXPECT_EQ(result.voxel, ray.expected.voxel);
        EXPECT_EQ(result.normal, ray.expected.normal);
        EXPECT_NEAR(result.distance, ray.expected.distance, 1e-4f);
    }
}

TEST(VoxelRays, OfSeveralSetsTheNearestCountsAndOfEqualOnesTheFirst)
{
    const sVoxelData near = makeSet({1, 1, 1}, {{{}, RED}});
    const auto far = near.clone();
    far->origin.x = 5;
    // The far set comes first and the near one twice, so the answer 1 needs both the shortest
    // distance and the earlier of two equals.
    const sVoxelData* sets[] = {far.get(), &near, &near};

    sRaycastResult result;
    EXPECT_EQ(rayCast(sets, {-5, 0.5f, 0.5f}, {1, 0, 0}, 50, result), 1);
    EXPECT_EQ(rayCast(sets, {-5, 0.5f, 0.5f}, {1, 0, 0}, 2, result), -1);
    // No set is that near, the closest begins 5 away. After a miss the distance means nothing, and
    // only the returned index tells.
    EXPECT_EQ(result.distance, 3.0f);
}

TEST(VoxelRays, ARoofHidesTheSkyButNotTheGround)
{
    sVoxelData roof({-20, 0, -20}, {40, 1, 40});
    std::ranges::fill(roof.voxels, RED);
    EXPECT_FLOAT_EQ(rayCastOcclusion(roof, {0, -0.5f, 0}, {0, 1, 0}, 100), 1.0f);
    EXPECT_FLOAT_EQ(rayCastOcclusion(roof, {0, -0.5f, 0}, {0, -1, 0}, 100), 0.0f);
}

TEST(VoxelSpheres, TakeTheVoxelsWhoseMiddleTheyHold)
{
    sVoxelData set({-2, -2, -2}, {4, 4, 4});
    std::ranges::fill(set.voxels, BLUE);
    // The nearest voxel middles are at 0.5 on all three axes, sqrt(0.75) = 0.87 away: a radius of
    // 0.5 reaches none of them, 0.9 reaches eight.
    EXPECT_FALSE(intersectVoxelSphere(set, {}, 0.5f));
    EXPECT_FALSE(intersectVoxelSphere(set, {-50, 0, 0}, 3));
    EXPECT_FALSE(intersectVoxelSphere(set, {INFINITY, NAN, 0}, INFINITY));
    EXPECT_TRUE(intersectVoxelSphere(set, {}, 0.9f));

    vec3 colors[3];
    // The return value counts the colours handed out, limited by the room for 3. All eight voxels
    // are removed regardless.
    EXPECT_EQ(removeSphere(set, {}, 0.9f, colors, 3), 3);
    EXPECT_EQ(colors[2], (vec3{0, 0, 1}));
    EXPECT_EQ(std::ranges::count(set.voxels, 0u), 8);
    EXPECT_FALSE(set.getColor(-1, -1, -1, colors[0]));
    EXPECT_TRUE(set.getColor(-2, -1, -1, colors[0]));
}

TEST(VoxelPalette, FindsWhatItHasAndAWrongCountStaysInItsEntry)
{
    cEngineLog log;
    sVoxelAnimPalette palette;
    const uint32_t colors[12] = {1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12};
    EXPECT_EQ(palette.addColor(colors, 2, false), 1);
    // The count is part of the key: the same first two colours with a third one make a new entry.
    EXPECT_EQ(palette.addColor(colors, 3, false), 2);
    EXPECT_EQ(palette.addColor(colors, 2, false), 1);
    EXPECT_TRUE(palette.removeColor(colors, 2));
    EXPECT_FALSE(palette.removeColor(1024));

    // Twelve are too many for an entry. They go to number 1 and must not spill into number 2,
    // whose three colours are looked up at the end.
    EXPECT_EQ(palette.addColor(colors, 12, false), 1);
    EXPECT_NE(log.take().find("Invalid count"), std::string::npos);
    EXPECT_EQ(palette.getColorID(colors, 3), 2);
}
