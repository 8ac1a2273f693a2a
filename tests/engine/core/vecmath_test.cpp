/*
 * Checks the vector, quaternion and matrix code against Bullet, against its own inverse
 * operations, against brute force and against cases worked out by hand. The random tests draw from
 * a generator with a fixed seed, so a failure comes back on the next run. Rotations are compared
 * as matrices, because a quaternion and its negative mean the same turn. Tolerances grow with the
 * size of the numbers and the steps involved.
 */
#include "engine/core/vecmath.h"

#include <bullet/LinearMath/btTransform.h>
#include <gtest/gtest.h>

#include <random>

using namespace Zelk;

namespace
{

constexpr float PI = 3.14159265f;

class Random
{
public:
    float number(float min, float max) { return std::uniform_real_distribution<float>(min, max)(mEngine); }
    vec3 vector(float reach) { return {number(-reach, reach), number(-reach, reach), number(-reach, reach)}; }
    quat rotation() { return {vector(1.0f), number(-PI, PI)}; }

private:
    // Each test makes its own Random and so starts from the same sequence, whichever tests ran
    // before.
    std::mt19937 mEngine{7};
};

btTransform toBullet(const quat& q, const vec3& v)
{
    return btTransform(btQuaternion(q.x, q.y, q.z, q.w), btVector3(v.x, v.y, v.z));
}

/// The largest difference between two matrices' elements.
float difference(const matrix4& a, const matrix4& b)
{
    float largest = 0.0f;
    for (int i = 0; i < 16; i++)
        largest = std::max(largest, std::abs(a.m[i] - b.m[i]));
    return largest;
}

/// Of two rotations, whichever way round their quaternions are.
float difference(const quat& a, const quat& b)
{
    return difference(matrix4(a), matrix4(b));
}

} // namespace

TEST(vecmath, RandomPosesAgreeWithBullet)
{
    Random random;
    for (int i = 0; i < 10000; i++)
    {
        const quat a = random.rotation(), b = random.rotation();
        const vec3 moveA = random.vector(10.0f), moveB = random.vector(10.0f), point = random.vector(10.0f);
        const matrix4 ours = matrix4(a, moveA, {1, 1, 1}) * matrix4(b, moveB, {1, 1, 1});
        const btTransform theirs = toBullet(a, moveA) * toBullet(b, moveB);

        matrix4 expected;
        // Bullet writes 16 floats column by column, which is the layout that matrix4 is compared
        // in.
        theirs.getOpenGLMatrix(expected.m);
        ASSERT_LT(difference(ours, expected), 1e-4f);
        ASSERT_LT(difference(a * b, quat(theirs.getRotation().x(), theirs.getRotation().y(), theirs.getRotation().z(),
                                         theirs.getRotation().w())),
                  1e-4f);
        ASSERT_LT(difference(ours * ours.inverted(), matrix4()), 1e-4f);
        // A rotation with a move and no scaling keeps volumes, so the determinant is 1.
        ASSERT_NEAR(ours.determinant(), 1.0f, 1e-4f);

        const btVector3 moved = theirs * btVector3(point.x, point.y, point.z);
        ASSERT_LT(length(ours * point - vec3{moved.x(), moved.y(), moved.z()}), 1e-3f);
        ASSERT_LT(length(a * point - matrix4(a) * point), 1e-4f);

        matrix4 affine;
        (matrix4x3(a, moveA, {1, 2, 3}) * matrix4x3(b, moveB, {3, 2, 1})).getFloat16Array(affine.m);
        // The short matrix must give the same product as the full one, here with unequal scales,
        // which the comparison with Bullet leaves out.
        ASSERT_LT(difference(affine, matrix4(a, moveA, {1, 2, 3}) * matrix4(b, moveB, {3, 2, 1})), 1e-3f);
    }
}

TEST(vecmath, DecomposingUndoesTheConstructor)
{
    Random random;
    for (int i = 0; i < 10000; i++)
    {
        // Every other pose is a half turn, every fourth looks straight up or down.
        const float pitch = i % 4 == 0 ? std::copysign(PI / 2, random.number(-1, 1)) : random.number(-1.5f, 1.5f);
        // Odd poses turn by PI give or take 0.001, where the quaternion's w is close to 0 and its
        // sign can flip. Every fourth pose has a pitch of exactly a quarter turn, where yaw and
        // roll turn about the same axis and cannot be told apart.
        const quat rotation = i % 2 == 0 ? quat(pitch, random.number(-PI, PI), random.number(-PI, PI))
                                         : quat(random.vector(1.0f), PI + random.number(-1e-3f, 1e-3f));
        const vec3 translation = random.vector(10.0f);
        const float size = random.number(0.1f, 5.0f);
        const matrix4 pose(rotation, translation, {size, size, size});

        quat asQuat;
        ypr asAngles;
        vec3 move, scale;
        pose.decompose(asQuat, move, scale);
        ASSERT_LT(difference(asQuat, rotation), 1e-3f);
        // The translation is only copied, so it must match exactly.
        ASSERT_EQ(move, translation);
        ASSERT_NEAR(scale.y, size, 1e-4f);
        pose.decompose(asAngles, move, scale);
        ASSERT_LT(difference(quat(asAngles), rotation), 0.05f); // near straight up the angles are rounded
        ASSERT_NEAR(scale.x, size, 1e-4f);
    }
}

TEST(vecmath, AnglesTurnAboutTheirAxes)
{
    const quat turned(0.0f, PI / 2, 0.0f);
    // A quarter turn about y takes the z axis to the x axis, which fixes the direction of positive
    // angles.
    EXPECT_LT(length(turned * vec3{0, 0, 1} - vec3{1, 0, 0}), 1e-6f);
    ypr angles;
    vec3 translation, scale;
    matrix4(turned).decompose(angles, translation, scale);
    EXPECT_NEAR(angles.y, PI / 2, 1e-6f);

    quat untouched(0.5f, 0.5f, 0.5f, 0.5f);
    // A scale of 0 flattens the y axis, so no rotation can be read from the matrix and the
    // quaternion is left as it was. The inverse does not exist either; the identity is returned
    // instead.
    matrix4(quat(), {}, {1, 0, 1}).decompose(untouched, translation, scale);
    EXPECT_EQ(untouched, quat(0.5f, 0.5f, 0.5f, 0.5f));
    EXPECT_EQ(difference(matrix4(quat(), {}, {1, 0, 1}).inverted(), matrix4()), 0.0f);
}

TEST(vecmath, ComplainsAboutAQuaternionThatIsNotNormalized)
{
    testing::internal::CaptureStderr();
    matrix4(quat(0, 0, 0, 1.01f));
    // A small error is tolerated: 1.0005 passes in silence, while 1.01 gives the one line
    // expected.
    matrix4(quat(0, 0, 0, 1.0005f));
    EXPECT_EQ(testing::internal::GetCapturedStderr(), "I/zgame: quaternion is assumed to be normalized\n");
}

TEST(vecmath, InterpolationTakesTheShorterWay)
{
    const quat still, turned(vec3{0, 1, 0}, 1.0f), minusTurned(-turned.x, -turned.y, -turned.z, -turned.w);
    EXPECT_LT(difference(Slerp(still, turned, 0.25f), quat(vec3{0, 1, 0}, 0.25f)), 1e-6f);
    // The negated quaternion is the same turn but lies on the far side, so blending towards it
    // unchanged would go the long way round.
    EXPECT_LT(difference(Slerp(still, minusTurned, 0.25f), quat(vec3{0, 1, 0}, 0.25f)), 1e-6f);
    for (const auto interpolate : {Slerp, Nlerp})
    {
        // Equal ends have no angle between them, a case in which the usual slerp formula divides
        // by zero.
        EXPECT_LT(difference(interpolate(turned, turned, 0.5f), turned), 1e-6f);
        EXPECT_LT(difference(interpolate(turned, minusTurned, 0.5f), turned), 1e-6f);
    }
}

TEST(vecmath, DistancesAreTheShortestOfAll)
{
    Random random;
    for (int i = 0; i < 300; i++)
    {
        const vec3 origin = random.vector(2.0f), direction = normalized(random.vector(1.0f));
        const vec3 a = random.vector(2.0f);
        const vec3 b = i % 10 == 0 ? a : i % 10 == 1 ? a + direction : random.vector(2.0f); // a point; parallel

        float shortest = 1e9f;
        // Tries 1001 points along the segment. Sampling can miss the nearest point and only come
        // out too long, hence the tolerance.
        for (int step = 0; step <= 1000; step++)
            shortest = std::min(shortest, RayPointDist(origin, direction, a + step * 0.001f * (b - a)));
        ASSERT_NEAR(RayLineDist(origin, direction, a, b), shortest, 2e-3f);
    }
    // The nearest point of the ray is its origin, so the distance is that from (-3, 4) to (0, 0),
    // which is 5.
    EXPECT_FLOAT_EQ(RayPointDist({0, 0, 0}, {1, 0, 0}, {-3, 4, 0}), 5.0f); // behind the ray

    vec2 closest;
    // The point lies beyond the segment's end, so the end (4, 0) is nearest, 1 away along each
    // axis.
    EXPECT_FLOAT_EQ(PointLineDist({5, 1}, {0, 0}, {4, 0}, &closest), std::sqrt(2.0f));
    EXPECT_FLOAT_EQ(closest.x, 4.0f);
    // A segment without length counts as a point.
    EXPECT_FLOAT_EQ(PointLineDist({3, 4}, {0, 0}, {0, 0}), 5.0f);
}

TEST(vecmath, LinesMeet)
{
    float a, b;
    // Seen from above they cross at (1, 0): halfway along the first, and a quarter of the way from
    // y = -1 to 3 on the second. The z of 5 plays no part.
    ASSERT_TRUE(LineLineIntersect({0, 0, 0}, {2, 0, 0}, {1, -1, 5}, {1, 3, 5}, a, b));
    EXPECT_FLOAT_EQ(a, 0.5f);
    EXPECT_FLOAT_EQ(b, 0.25f);
    EXPECT_FALSE(LineLineIntersect({0, 0, 0}, {2, 0, 0}, {0, 1, 0}, {4, 1, 0}, a, b));
    EXPECT_FALSE(LineLineIntersect({0, 0, 0}, {0, 0, 0}, {0, 1, 0}, {4, 1, 0}, a, b));
}

TEST(vecmath, RaysHitBoxesWithinTheirReach)
{
    const vec3 low = {0, 0, 0}, high = {1, 1, 1};
    EXPECT_TRUE(RayBoxTest({-5, 0.5f, 0.5f}, {10, 0, 0}, low, high));
    // The direction's length is the reach: from x = -5 a step of 4 ends at -1, short of the box,
    // while 10 passes through it.
    EXPECT_FALSE(RayBoxTest({-5, 0.5f, 0.5f}, {4, 0, 0}, low, high));
    EXPECT_FALSE(RayBoxTest({-5, 0.5f, 0.5f}, {-10, 0, 0}, low, high));
    EXPECT_TRUE(RayBoxTest({0.5f, 0.5f, 0.5f}, {0, 0.1f, 0}, low, high));

    Random random;
    for (int i = 0; i < 10000; i++)
    {
        const vec3 origin = random.vector(5.0f);
        const vec3 inside = {random.number(0.001f, 0.999f), random.number(0.001f, 0.999f),
                             random.number(0.001f, 0.999f)};
        // Aims at a point inside and goes slightly past it, so rounding cannot leave the ray
        // short.
        ASSERT_TRUE(RayBoxTest(origin, 1.001f * (inside - origin), low, high));
    }
}

TEST(vecmath, BoxesGrow)
{
    bbox box = {{0, 0, 0}, {1, 1, 1}};
    // Takes a center and half extents. Along x, -1 to 1 and 2 to 4 join to -1 to 4, which gives
    // center 1.5 and half extent 2.5.
    box.add({3, 0, 0}, {1, 2, 0.5f});
    EXPECT_EQ(box.center, (vec3{1.5f, 0, 0}));
    EXPECT_EQ(box.halfExtent, (vec3{2.5f, 2, 1}));

    bbox2 corners = {{0, 0, 0}, {1, 1, 1}};
    corners.add({3, 0, 0});
    // With two arguments it is again a center and half extents, here reaching from -0.5 to 0.5 in
    // x and z and from -2 to 2 in y.
    corners.add({0, 0, 0}, {0.5f, 2, 0.5f});
    EXPECT_EQ(corners.min, (vec3{-0.5f, -2, -0.5f}));
    EXPECT_EQ(corners.max, (vec3{3, 2, 1}));
}

TEST(vecmath, ColorsThereAndBack)
{
    Random random;
    for (int i = 0; i < 1000; i++)
    {
        const rgb color = {random.number(0, 1), random.number(0, 1), random.number(0, 1)};
        const rgb back = hsv2rgb(rgb2hsv(color));
        ASSERT_LT(std::abs(color.r - back.r) + std::abs(color.g - back.g) + std::abs(color.b - back.b), 1e-4f);
    }
    EXPECT_FLOAT_EQ(rgb2hsv({0, 0, 1}).h, 240.0f);
    EXPECT_EQ(rgb2hsv({0, 0, 0}).s, 0.0f);
    EXPECT_FLOAT_EQ(hsv2rgb({0, 0, 1}).g, 0.99f);
    // A hue of 360 is a full circle and gives red, as 0 does.
    EXPECT_FLOAT_EQ(hsv2rgb({360, 1, 1}).r, 1.0f);
}
