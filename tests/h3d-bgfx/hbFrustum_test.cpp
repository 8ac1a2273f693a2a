/*
 * Checks the planes, corners and culling of view and box volumes, partly against values worked out
 * by hand and partly against random points. Culling may keep something that is out of sight, but
 * must not drop what is in view, so the random test asserts only that direction and uses counts to
 * show that culling happens at all.
 */
#include "h3d-bgfx/hbFrustum.h"

#include <gtest/gtest.h>

#include <random>

using namespace h3dBgfx;

namespace
{

/// All kinds of volumes that the renderer culls against, under one transformation.
std::vector<Frustum> makeVolumes(const Matrix4f& place)
{
    std::vector<Frustum> volumes(6);
    volumes[0].buildViewFrustum(place, 60.0f, 1.5f, 0.5f, 40.0f);
    volumes[1].buildViewFrustum(place, -0.2f, 0.9f, -0.4f, 0.1f, 0.5f, 40.0f);
    // The matrix forms take a view matrix, so the placement is inverted for them, while the other
    // forms take the placement itself.
    volumes[2].buildViewFrustum(place.inverted(), Matrix4f::perspective(-0.5f, 0.5f, -0.3f, 0.3f, 0.5f, 60.0f));
    volumes[3].buildViewFrustum(place.inverted(), Matrix4f::perspective(-0.5f, 0.5f, -0.3f, 0.3f, 0.5f, FLT_MAX));
    volumes[4].buildViewFrustum(place.inverted(), Matrix4f::orthographic(-9.0f, 12.0f, -7.0f, 5.0f, 1.0f, 30.0f));
    // The same box as the orthographic volume above, but given by z coordinates from -1 to -30
    // instead of distances from 1 to 30.
    volumes[5].buildBoxFrustum(place, -9.0f, 12.0f, -7.0f, 5.0f, -1.0f, -30.0f);
    return volumes;
}

bool contains(const Frustum& frustum, const Vec3f& point)
{
    // Planes face outwards, so a point inside has a negative distance to all of them. The small
    // margin keeps points on a plane from being decided by rounding.
    return std::all_of(frustum.planes.begin(), frustum.planes.end(),
                       [&](const Plane& plane) { return plane.distanceTo(point) < -1e-3f; });
}

} // namespace

TEST(Frustum, PlanesFaceOutwards)
{
    Frustum frustum;
    frustum.buildViewFrustum({}, 90.0f, 1.0f, 1.0f, 100.0f);
    // With 90 degrees the left side leans 45 degrees, so its normal has -0.7071 in x and 0.7071 in
    // z. It runs through the origin, hence the distance of 0.
    EXPECT_NEAR(frustum.planes[0].normal.x, -0.7071f, 1e-4f);
    EXPECT_NEAR(frustum.planes[0].normal.z, 0.7071f, 1e-4f);
    EXPECT_NEAR(frustum.planes[0].distance, 0.0f, 1e-5f);

    const Matrix4f place = Matrix4f::compose({3, 4, 5}, Vec3f{20, 130, 0}, {1, 1, 1});
    for (const Frustum& volume : makeVolumes(place))
    {
        EXPECT_TRUE(contains(volume, place.transformPoint({0, 0, -10})));
        EXPECT_FALSE(contains(volume, place.transformPoint({0, 0, 10})));
        // At a depth of 10 the left sides of all six volumes are at most 10 units from the axis,
        // so 50 is well outside.
        EXPECT_FALSE(contains(volume, place.transformPoint({-50, 0, -10})));
    }
}

TEST(Frustum, NeverCullsWhatIsInside)
{
    // The fixed seed repeats the same sequence of numbers in every run.
    std::mt19937 random(2);
    std::uniform_real_distribution<float> place(-40.0f, 40.0f), size(0.0f, 15.0f), part(0.0f, 1.0f);
    const auto anywhere = [&] { return Vec3f{place(random), place(random), place(random)}; };

    int seen = 0, culled = 0;
    for (int round = 0; round < 100; round++)
    {
        const Matrix4f view = Matrix4f::compose(anywhere(), anywhere() * 5.0f, {1, 1, 1});
        for (const Frustum& volume : makeVolumes(view))
            for (int i = 0; i < 20; i++)
            {
                const Vec3f center = anywhere(), half{size(random), size(random), size(random)};
                const BoundingBox box{center - half, center + half};
                // One sample inside the volume proves that the box is in view. Finding none proves
                // nothing, as 50 points can miss a small overlap.
                bool touches = false;
                for (int sample = 0; sample < 50; sample++)
                    touches |= contains(volume, {center.x + half.x * (2 * part(random) - 1),
                                                 center.y + half.y * (2 * part(random) - 1),
                                                 center.z + half.z * (2 * part(random) - 1)});
                std::array<Vec3f, 8> corners;
                // Each bit of c picks the lower or upper end of one axis: 5 is binary 101 and
                // gives min.x, max.y, min.z.
                for (int c = 0; c < 8; c++)
                    corners[c] = {c & 1 ? box.min.x : box.max.x, c & 2 ? box.min.y : box.max.y,
                                  c & 4 ? box.min.z : box.max.z};
                seen += touches;
                culled += volume.cullBox(box);
                ASSERT_FALSE(touches && volume.cullBox(box));
                // A radius of length(half) reaches the corners, so the sphere holds the whole box
                // and must be kept whenever the box is.
                ASSERT_FALSE(touches && volume.cullSphere(center, length(half)));
                ASSERT_FALSE(touches && volume.cullConvex(corners.data(), 8));
            }
    }
    // Both limits, out of 12000 boxes, keep the test from passing with samples that hit nothing or
    // culling that does nothing.
    EXPECT_GT(seen, 500);
    EXPECT_GT(culled, 2000);
}

TEST(Frustum, CullsAtTheVeryEdge)
{
    Frustum frustum;
    frustum.buildBoxFrustum({}, -1, 1, -1, 1, 1, -1);
    EXPECT_FALSE(frustum.cullBox({{1, 0, 0}, {2, 1, 1}})) << "touches";
    EXPECT_TRUE(frustum.cullBox({{1.001f, 0, 0}, {2, 1, 1}}));
    EXPECT_TRUE(frustum.cullConvex(nullptr, 0));
    const Vec3f face[] = {{1, -1, -1}, {1, 1, -1}, {1, 1, 1}, {1, -1, 1}};
    // The face lies exactly on the plane x = 1. Unlike cullBox(), which keeps a box that touches,
    // cullConvex() drops it.
    EXPECT_TRUE(frustum.cullConvex(face, 4)) << "nothing of it is inside";
    EXPECT_FALSE(frustum.cullBox(BoundingBox::infinite()));
}

TEST(Frustum, SphereHoldsAllCorners)
{
    const Matrix4f place = Matrix4f::compose({3, 4, 5}, Vec3f{20, 130, 0}, {1, 1, 1});
    for (float fov : {20.0f, 60.0f, 150.0f})
    {
        Frustum frustum;
        frustum.buildViewFrustum(place, fov, 1.3f, 1.0f, 50.0f);
        Vec3f center;
        float radius = 0.0f;
        frustum.calcBoundingSphere(center, radius);
        for (const Vec3f& corner : frustum.corners)
            EXPECT_LE(length(corner - center), radius * 1.0001f);

        // The corner edges move k units away from the axis per unit of depth. A centre equally far
        // from near and far corners lies at (1 + 50) / 2 * (1 + k * k), but no deeper than the far
        // plane. For 20 degrees k * k is about 0.084 and the depth 27.6; for 150 degrees the limit
        // of 50 applies.
        const float k = std::tan(fov * 0.5f * DEG_TO_RAD) * std::sqrt(1.3f * 1.3f + 1.0f);
        const float depth = length(center - frustum.origin);
        EXPECT_NEAR(depth, k * k >= 49.0f / 51.0f ? 50.0f : 25.5f * (1.0f + k * k), 0.01f);
    }
}

TEST(Frustum, ConeAgainstPlane)
{
    const Plane wall{{1, 0, 0}, -10.0f}; // outside beyond x = 10
    // The cone has its tip at the origin, runs 20 units along z and has a base radius of 9, so it
    // reaches only x = 9.
    EXPECT_TRUE(cullPlaneCone(wall, {0, 0, 0}, {0, 0, 1}, 20.0f, 9.0f));
    EXPECT_FALSE(cullPlaneCone(wall, {0, 0, 0}, {0, 0, 1}, 20.0f, 11.0f)) << "its base reaches through";
    EXPECT_FALSE(cullPlaneCone(wall, {0, 0, 0}, {1, 0, 0}, 11.0f, 1.0f)) << "it points through";
    EXPECT_FALSE(cullPlaneCone(wall, {11, 0, 0}, {1, 0, 0}, 1.0f, 1.0f)) << "it lies beyond";
}
