#pragma once

#include "h3d-bgfx/hbMath.h"

#include <array>

namespace h3dBgfx
{

/// A convex volume with six sides: what a camera sees, what a light reaches, what casts shadows into view.
class Frustum
{
public:
    enum eCorner
    {
        NearLeftBottom,
        NearRightBottom,
        NearRightTop,
        NearLeftTop,
        FarLeftBottom,
        FarRightBottom,
        FarRightTop,
        FarLeftTop,
    };

    void buildViewFrustum(const Matrix4f& transform, float fov, float aspect, float near, float far); // fov: degrees
    void buildViewFrustum(const Matrix4f& transform, float left, float right, float bottom, float top, float near,
                          float far);
    void buildViewFrustum(const Matrix4f& view, const Matrix4f& projection);

    /// Front and back are z values; with front above back the planes face outwards.
    void buildBoxFrustum(const Matrix4f& transform, float left, float right, float bottom, float top, float front,
                         float back);

    // True when the object certainly lies outside.
    bool cullSphere(const Vec3f& center, float radius) const;
    bool cullBox(const BoundingBox& box) const;
    bool cullConvex(const Vec3f* points, int count) const;
    bool cullFrustum(const Frustum& other) const { return cullConvex(other.corners.data(), 8); }

    BoundingBox calcAABB() const;
    void calcBoundingSphere(Vec3f& center, float& radius) const;

    std::array<Plane, 6> planes;  // left, right, bottom, top, near, far; unit normals pointing outwards
    Vec3f origin;                 // the eye
    std::array<Vec3f, 8> corners; // as eCorner

private:
    void setCorners(const Matrix4f& transform, float left, float right, float bottom, float top, float front,
                    float back, float backScale);
};

/// True when the cone lies wholly on the inner side of the plane. The direction has length 1.
bool cullPlaneCone(const Plane& plane, const Vec3f& apex, const Vec3f& direction, float length, float radius);

} // namespace h3dBgfx
