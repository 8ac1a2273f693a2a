/*
 * Builds convex volumes of six planes and eight corners, and tests spheres, boxes and point sets
 * against them. Each build method fills planes, corners and origin together, because the tests and
 * the bounding volumes rely on their agreement. Normals point outwards, so a positive distance
 * means outside. A test culls when one single plane has the whole object beyond it; an object off
 * an edge or a corner may pass, so false doesn't prove that it is visible.
 */
#include "h3d-bgfx/hbFrustum.h"

namespace h3dBgfx
{

void Frustum::setCorners(const Matrix4f& transform, float left, float right, float bottom, float top, float front,
                         float back, float backScale)
{
    origin = transform.getTranslation();
    for (int i = 0; i < 8; i++)
    {
        // The sides are given for the front. With near 1 and far 100 the scale is 100, and a left
        // of -0.5 becomes -50 at the back.
        const float scale = i < 4 ? 1.0f : backScale;
        const bool isRight = i % 4 == 1 || i % 4 == 2, isTop = i % 4 >= 2;
        corners[i] = transform.transformPoint(
            {(isRight ? right : left) * scale, (isTop ? top : bottom) * scale, i < 4 ? front : back});
    }
}

void Frustum::buildViewFrustum(const Matrix4f& transform, float fov, float aspect, float near, float far)
{
    const float top = std::tan(fov * 0.5f * DEG_TO_RAD) * near;
    buildViewFrustum(transform, -top * aspect, top * aspect, -top, top, near, far);
}

void Frustum::buildViewFrustum(const Matrix4f& transform, float left, float right, float bottom, float top, float near,
                               float far)
{
    // The view looks along -Z, hence the negated depths. Near is a divisor here and must not be 0.
    setCorners(transform, left, right, bottom, top, -near, -far, far / near);
    // The four side planes meet in the eye, so the origin serves as a point of each. The order of
    // the points decides which way a normal faces: swapping two turns the plane inside out.
    planes = {Plane::fromPoints(origin, corners[NearLeftTop], corners[NearLeftBottom]),
              Plane::fromPoints(origin, corners[NearRightBottom], corners[NearRightTop]),
              Plane::fromPoints(origin, corners[NearLeftBottom], corners[NearRightBottom]),
              Plane::fromPoints(origin, corners[NearRightTop], corners[NearLeftTop]),
              Plane::fromPoints(corners[NearLeftBottom], corners[NearRightBottom], corners[NearRightTop]),
              Plane::fromPoints(corners[FarRightBottom], corners[FarLeftBottom], corners[FarLeftTop])};
}

void Frustum::buildViewFrustum(const Matrix4f& view, const Matrix4f& projection)
{
    const Matrix4f clip = projection * view;
    const auto plane = [&clip](int row, float sign) {
        const float* m = clip.x;
        // In clip space a point is inside while -w <= x <= w, and likewise for y and z. The fourth
        // row plus or minus another row is therefore a plane; the minus in front turns its normal
        // outwards.
        const Vec3f normal = -(Vec3f{m[3], m[7], m[11]} + Vec3f{m[row], m[4 + row], m[8 + row]} * sign);
        const float distance = -(m[15] + m[12 + row] * sign);
        const float size = length(normal);
        // A projection without an end has no far plane; what is left of it must cull nothing.
        return size > 0.0f ? Plane{normal * (1.0f / size), distance / size} : Plane{{}, -FLT_MAX};
    };
    planes = {plane(0, 1.0f), plane(0, -1.0f), plane(1, 1.0f), plane(1, -1.0f), plane(2, 1.0f), plane(2, -1.0f)};

    origin = view.inverted().getTranslation();
    const Matrix4f unproject = clip.inverted();
    for (int i = 0; i < 8; i++)
    {
        const bool isRight = i % 4 == 1 || i % 4 == 2, isTop = i % 4 >= 2;
        const Vec4f p = unproject.transform({isRight ? 1.0f : -1.0f, isTop ? 1.0f : -1.0f, i < 4 ? -1.0f : 1.0f, 1.0f});
        corners[i] = {p.x / p.w, p.y / p.w, p.z / p.w};
    }
}

void Frustum::buildBoxFrustum(const Matrix4f& transform, float left, float right, float bottom, float top, float front,
                              float back)
{
    setCorners(transform, left, right, bottom, top, front, back, 1.0f);
    planes = {Plane::fromPoints(corners[NearLeftBottom], corners[NearLeftTop], corners[FarLeftTop]),
              Plane::fromPoints(corners[NearRightTop], corners[NearRightBottom], corners[FarRightBottom]),
              Plane::fromPoints(corners[NearRightBottom], corners[NearLeftBottom], corners[FarLeftBottom]),
              Plane::fromPoints(corners[NearLeftTop], corners[NearRightTop], corners[FarRightTop]),
              Plane::fromPoints(corners[NearLeftBottom], corners[NearRightBottom], corners[NearRightTop]),
              Plane::fromPoints(corners[FarRightBottom], corners[FarLeftBottom], corners[FarLeftTop])};
}

bool Frustum::cullSphere(const Vec3f& center, float radius) const
{
    for (const Plane& plane : planes)
        if (plane.distanceTo(center) > radius)
            return true;
    return false;
}

bool Frustum::cullBox(const BoundingBox& box) const
{
    for (const Plane& plane : planes)
    {
        // The corner that lies least far along the normal. If even that one is outside, so is the
        // whole box: for a normal of (1, 0, 0) and a box from x = 2 to 4, it is x = 2 that gets
        // tested.
        const Vec3f innermost{plane.normal.x > 0.0f ? box.min.x : box.max.x,
                              plane.normal.y > 0.0f ? box.min.y : box.max.y,
                              plane.normal.z > 0.0f ? box.min.z : box.max.z};
        if (plane.distanceTo(innermost) > 0.0f)
            return true;
    }
    return false;
}

bool Frustum::cullConvex(const Vec3f* points, int count) const
{
    for (const Plane& plane : planes)
    {
        // Stops at the first point on the inner side. Points on the plane count as outside, and
        // with a count of 0 the first plane already answers true.
        int i = 0;
        while (i < count && plane.distanceTo(points[i]) >= 0.0f)
            ++i;
        if (i == count)
            return true;
    }
    return false;
}

BoundingBox Frustum::calcAABB() const
{
    BoundingBox box{{FLT_MAX, FLT_MAX, FLT_MAX}, {-FLT_MAX, -FLT_MAX, -FLT_MAX}};
    for (const Vec3f& corner : corners)
    {
        box.min = min(box.min, corner);
        box.max = max(box.max, corner);
    }
    return box;
}

void Frustum::calcBoundingSphere(Vec3f& center, float& radius) const
{
    // In the volume's own frame, where it looks along -Z.
    const Vec3f x = normalized(corners[NearRightBottom] - corners[NearLeftBottom]);
    const Vec3f y = normalized(corners[NearLeftTop] - corners[NearLeftBottom]);
    const Vec3f z = cross(x, y);
    const auto toLocal = [&](const Vec3f& p) {
        return Vec3f{dot(p - origin, x), dot(p - origin, y), dot(p - origin, z)};
    };

    const Vec3f nearCorner = toLocal(corners[NearLeftBottom]);
    const float near = -nearCorner.z, far = -toLocal(corners[FarLeftBottom]).z;
    const float width = length(corners[NearRightBottom] - corners[NearLeftBottom]);
    const float height = length(corners[NearLeftTop] - corners[NearLeftBottom]);

    // k: how far the corners lie off the axis per unit of depth. Past a certain width the sphere is that of the far
    // side.
    const float aspect = width / height;
    const float k = height / (2.0f * near) * std::sqrt(aspect * aspect + 1.0f);
    // The best centre is equally far from near and far corners. Near 1, far 3 and k 0.5 give a
    // depth of 0.5 * 4 * 1.25 = 2.5, with both at a distance of about 1.58. For a larger k that
    // point would lie behind the far side, so the depth stops there.
    const float depth = k * k >= (far - near) / (far + near) ? far : 0.5f * (far + near) * (1.0f + k * k);

    // Measured on the real corners, so the sphere encloses them even when the volume is off
    // centre.
    radius = 0.0f;
    for (const Vec3f& corner : corners)
        radius = std::fmax(radius, length(toLocal(corner) - Vec3f{0.0f, 0.0f, -depth}));
    center = origin - z * depth;
}

bool cullPlaneCone(const Plane& plane, const Vec3f& apex, const Vec3f& direction, float length, float radius)
{
    if (plane.distanceTo(apex) > 0.0f)
        return false;
    // Away from the plane's outer side along the base; near 0 when the cone points straight at the plane.
    Vec3f inwards = cross(cross(plane.normal, direction), direction);
    if (dot(inwards, inwards) > 0.01f)
        inwards = normalized(inwards);
    // The point of the base's rim nearest to the outer side. For a normal of (0, 1, 0) and a
    // direction of (1, 0, 0), inwards is (0, -1, 0), so this goes up by the radius. With the apex
    // inside too, the rest of the cone follows.
    const Vec3f outermost = apex + direction * length - inwards * radius;
    return plane.distanceTo(outermost) < 0.0f;
}

} // namespace h3dBgfx
