/*
 * Checks matrices, rotations and bounding boxes by numbers alone, without an engine or a device.
 * Where an expected matrix would be hard to write down, the tests go there and back, by composing
 * again what was taken apart or by multiplying with the inverse, and compare through expectNear().
 * Boxes are checked against a plain calculation over their corners.
 */
#include "h3d-bgfx/hbMath.h"

#include <gtest/gtest.h>

#include <random>

using namespace h3dBgfx;

// The tolerance is absolute and the same for all elements, rotation and translation alike.
static void expectNear(const Matrix4f& a, const Matrix4f& b, float tolerance)
{
    for (int i = 0; i < 16; i++)
        EXPECT_NEAR(a.x[i], b.x[i], tolerance) << "element " << i;
}

TEST(Matrix4f, TurnsAboutZFirstThenXThenY)
{
    const auto turn = [](const Vec3f& degrees, const Vec3f& v) {
        return Matrix4f::rotation(Quaternion::fromEuler(degrees)).transformDirection(v);
    };
    EXPECT_NEAR(turn({90, 0, 0}, {0, 1, 0}).z, 1.0f, 1e-6f);
    EXPECT_NEAR(turn({0, 90, 0}, {0, 0, 1}).x, 1.0f, 1e-6f);
    // With X first, the x axis would stay where it is and Z would then leave it on y, so z would
    // be 0.
    EXPECT_NEAR(turn({90, 0, 90}, {1, 0, 0}).z, 1.0f, 1e-6f); // to y by Z, then to z by X
}

TEST(Matrix4f, ComesApartAsItWasComposed)
{
    // The fixed seed makes a failing round come back in the next run.
    std::mt19937 random(1);
    std::uniform_real_distribution<float> angle(-180.0f, 180.0f), size(0.1f, 5.0f), place(-50.0f, 50.0f);
    for (int i = 0; i < 2000; i++)
    {
        Vec3f degrees{angle(random), angle(random), angle(random)};
        // The x angle steps through -180 to 180 and z through 0 to 270. Round 4, for example,
        // gives {-90, 180, 0}.
        if (i % 4 == 0) // half turns and straight views are where formulas break
            degrees = {90.0f * float(i / 4 % 5 - 2), 180.0f, 90.0f * float(i / 20 % 4)};
        const Vec3f translation{place(random), place(random), place(random)};
        // Even rounds mirror the z axis, so the sign has to survive decompose() as well.
        const Vec3f scale{size(random), size(random), i % 2 ? size(random) : -size(random)};
        const Matrix4f m = Matrix4f::compose(translation, degrees, scale);

        Vec3f t, s, euler;
        Quaternion q;
        m.decompose(t, q, s);
        // Matrices are compared instead of parts, since different rotations and scales can make
        // the same matrix.
        expectNear(Matrix4f::compose(t, q, s), m, 2e-5f);

        // Near the vertical, two of the three angles mean the same turn and only their sum is kept.
        m.decompose(t, euler, s);
        // The limit of 0.002 covers about 3.6 degrees around the vertical.
        const bool isSteep = std::fabs(std::fabs(std::sin(euler.x)) - 1.0f) < 0.002f;
        expectNear(Matrix4f::compose(t, euler * RAD_TO_DEG, s), m, isSteep ? 0.3f : 1e-3f);
        if (HasFailure())
            return;
    }
}

TEST(Matrix4f, InverseAndAffineProduct)
{
    const Matrix4f a = Matrix4f::compose({1, 2, 3}, Vec3f{10, 20, 30}, {1, 2, 0.5f});
    const Matrix4f b = Matrix4f::compose({-4, 5, 6}, Vec3f{70, -80, 90}, {3, 1, 1});
    const Matrix4f projection = Matrix4f::perspective(-1, 1, -1, 1, 1, 100);
    expectNear(a * a.inverted(), {}, 1e-5f);
    expectNear(projection * projection.inverted(), {}, 1e-4f);

    Matrix4f product;
    Matrix4f::fastMult43(product, a, b);
    expectNear(product, a * b, 1e-4f);
}

TEST(BoundingBox, HoldsWhatIsTransformed)
{
    const BoundingBox box{{-1, 0, 2}, {3, 1, 5}};
    const Matrix4f m = Matrix4f::compose({7, 8, 9}, Vec3f{30, 40, 50}, {2, -1, 3});
    const BoundingBox moved = box.transformed(m);
    // Starting inside out lets the first corner set both ends.
    BoundingBox corners{{FLT_MAX, FLT_MAX, FLT_MAX}, {-FLT_MAX, -FLT_MAX, -FLT_MAX}};
    for (int i = 0; i < 8; i++)
    {
        // The bits of i choose the side on each axis: 5 takes the largest x, the smallest y and
        // the largest z.
        const Vec3f corner = m.transformPoint(
            {i & 1 ? box.max.x : box.min.x, i & 2 ? box.max.y : box.min.y, i & 4 ? box.max.z : box.min.z});
        corners = {min(corners.min, corner), max(corners.max, corner)};
    }
    EXPECT_LT(length(moved.min - corners.min), 1e-4f);
    EXPECT_LT(length(moved.max - corners.max), 1e-4f);
}

TEST(BoundingBox, UnionIgnoresEmptyOnes)
{
    BoundingBox box;
    EXPECT_TRUE(box.makeUnion({{5, 5, 5}, {6, 6, 6}}));
    EXPECT_EQ(box.min, (Vec3f{5, 5, 5}));
    // The result tells whether the box has grown, so an empty box and one that lies inside both
    // give false.
    EXPECT_FALSE(box.makeUnion({}));
    EXPECT_FALSE(box.makeUnion({{5, 5, 5}, {5.5f, 6, 6}}));
    EXPECT_TRUE(box.makeUnion({{0, 5, 5}, {1, 6, 6}}));
    EXPECT_EQ(box.min, (Vec3f{0, 5, 5}));
    EXPECT_EQ(box.max, (Vec3f{6, 6, 6}));
}
