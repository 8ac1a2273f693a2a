#pragma once

#include <LinearMath/btTransform.h>

#include <memory>
#include <span>
#include <vector>

class btCollisionShape;

namespace Zelk
{

/// A collision shape with what Bullet's own shapes don't know: its mass, its material and its place in a compound.
/// Bodies are built from it. Several may share one, so delete the bodies first.
class BulletShape
{
public:
    virtual ~BulletShape() = default;

    /// An empty "box", "sphere", "cylinder" or "capsule", in any case of letters; null for other names.
    static std::unique_ptr<BulletShape> createPrimitive(const char* name);

    /// `size` holds the dimensions that each class names; one that names none accepts null. `transform` is the place
    /// in the compound that the shape may be added to; a body of its own ignores it.
    virtual void init(const btTransform& transform, const float* size, float mass);

    float getMass() const { return mMass; }
    btCollisionShape* getCollisionShape() const { return mCollisionShape.get(); }

    int mMaterial = 0; // 0 none, 1 wood, 2 metal, 3 rubber, 4 stone, 5 car metal

protected:
    friend class BulletShapeCompound;

    float mMass = 0.0f; // 0: never moves
    btTransform mLocalTransform = btTransform::getIdentity();
    std::shared_ptr<btCollisionShape> mCollisionShape; // shared with the compound that the shape was added to
};

/// Size: the edge lengths along x, y and z.
class BulletShapeBox : public BulletShape
{
public:
    void init(const btTransform& transform, const float* size, float mass) override;
};

/// Size: radius.
class BulletShapeSphere : public BulletShape
{
public:
    void init(const btTransform& transform, const float* size, float mass) override;
};

/// Along Y. Size: radius, height.
class BulletShapeCylinder : public BulletShape
{
public:
    void init(const btTransform& transform, const float* size, float mass) override;
};

/// Along Y. Size: radius, height without the caps.
class BulletShapeCapsule : public BulletShape
{
public:
    void init(const btTransform& transform, const float* size, float mass) override;
};

/// Collides as the capsule of its radius and height: a pointed end would catch on everything.
class BulletShapeCone : public BulletShapeCapsule
{};

/// Never moves. Size: the normal's x, y and z, then the distance from the origin along it.
class BulletShapePlane : public BulletShape
{
public:
    void init(const btTransform& transform, const float* size, float mass) override;
};

/// The hull around the points that `setData` gives.
class BulletShapeConvex : public BulletShape
{
public:
    void setData(std::span<const btVector3> vertices);
    std::span<const btVector3> getVertexData() const;
};

/// The triangles that `setData` gives. Never moves, whatever mass it is told.
class BulletShapeStaticConcave : public BulletShape
{
public:
    void init(const btTransform& transform, const float* size, float mass) override;

    /// Copies both. Every three indices make a triangle; each must lie within the vertices.
    void setData(std::span<const btVector3> vertices, std::span<const int> indices);
    std::span<const btVector3> getVertexData() const;
    std::span<const int> getIndices() const;

private:
    struct sTriangles;
    std::shared_ptr<const sTriangles> mTriangles;
};

/// The terrain that `setData` gives. Never moves, whatever mass it is told.
class BulletShapeHeightField : public BulletShape
{
public:
    void init(const btTransform& transform, const float* size, float mass) override;

    /// Reads the heights in place as long as the shape lives: a change there changes the ground. The body's origin is
    /// the middle of the field, and in height the middle between the two limits.
    void setData(const float* heights, int width, int length, float minHeight, float maxHeight, float spacing);
    void setUseInternalEdgeInfo(bool use) { mUseInternalEdgeInfo = use; }

private:
    bool mUseInternalEdgeInfo = false; // kept for the terrain; Bullet's height field has no such switch
};

/// Several shapes as one, with the sum of their masses.
class BulletShapeCompound : public BulletShape
{
public:
    /// A compound of these, each at its own local transform.
    static std::unique_ptr<BulletShapeCompound> join(std::vector<std::unique_ptr<BulletShape>> shapes);

    void init(const btTransform& transform, const float* size, float mass) override;

    /// Adds the child at its own local transform and takes it over.
    void AddShapeToCompound(BulletShape* child);
    /// With `keep` false the child stays the caller's, who may delete it at any time.
    void AddShapeToCompound(BulletShape* child, const btTransform& transform, bool keep);
    /// From now on the child is the caller's.
    void removeShapeFromCompound(BulletShape* child);

    void updateChildTransform(int index, const btTransform& transform);
    const btTransform& getChildTransform(int index) const;

private:
    std::vector<std::shared_ptr<btCollisionShape>> mChildShapes;
    std::vector<std::unique_ptr<BulletShape>> mChildren; // those taken over
};

} // namespace Zelk
