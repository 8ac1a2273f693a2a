/*
 * Gives Bullet's collision shapes a mass and a local transform. The simple classes build their
 * Bullet shape in `init` from `size`; the hull, mesh and height field build theirs in `setData`,
 * and their `init` only sets place and mass, so there the two calls can come in either order.
 * Until the shape is built, `getCollisionShape` gives null. A compound needs its `init` before the
 * first child is added, and it shares ownership of the children's Bullet shapes, because Bullet
 * itself keeps plain pointers to them.
 */
#include "engine/physics/BulletShape.h"

#include <BulletCollision/CollisionDispatch/btInternalEdgeUtility.h>
#include <BulletCollision/CollisionShapes/btHeightfieldTerrainShape.h>
#include <btBulletCollisionCommon.h>

#include <strings.h>

namespace Zelk
{

std::unique_ptr<BulletShape> BulletShape::createPrimitive(const char* name)
{
    if (strcasecmp(name, "box") == 0)
        return std::make_unique<BulletShapeBox>();
    if (strcasecmp(name, "sphere") == 0)
        return std::make_unique<BulletShapeSphere>();
    if (strcasecmp(name, "cylinder") == 0)
        return std::make_unique<BulletShapeCylinder>();
    if (strcasecmp(name, "capsule") == 0)
        return std::make_unique<BulletShapeCapsule>();
    return nullptr;
}

void BulletShape::init(const btTransform& transform, const float* size, float mass)
{
    mLocalTransform = transform;
    mMass = mass;
}

void BulletShapeBox::init(const btTransform& transform, const float* size, float mass)
{
    BulletShape::init(transform, size, mass);
    // Bullet takes half extents: edges of 2, 1 and 4 become 1, 0.5 and 2.
    mCollisionShape = std::make_shared<btBoxShape>(btVector3(size[0], size[1], size[2]) * 0.5f);
}

void BulletShapeSphere::init(const btTransform& transform, const float* size, float mass)
{
    BulletShape::init(transform, size, mass);
    mCollisionShape = std::make_shared<btSphereShape>(size[0]);
}

void BulletShapeCylinder::init(const btTransform& transform, const float* size, float mass)
{
    BulletShape::init(transform, size, mass);
    // Half extents again, but a radius already is one, so only the height is halved: radius 0.5
    // and height 2 give 0.5, 1 and 0.5.
    mCollisionShape = std::make_shared<btCylinderShape>(btVector3(size[0], size[1] * 0.5f, size[0]));
}

void BulletShapeCapsule::init(const btTransform& transform, const float* size, float mass)
{
    BulletShape::init(transform, size, mass);
    // Bullet measures the height between the centres of the two caps, so radius 0.5 and height 1
    // stand 2 high in all.
    mCollisionShape = std::make_shared<btCapsuleShape>(size[0], size[1]);
}

void BulletShapePlane::init(const btTransform& transform, const float* size, float mass)
{
    BulletShape::init(transform, size, mass);
    mCollisionShape = std::make_shared<btStaticPlaneShape>(btVector3(size[0], size[1], size[2]), size[3]);
}

void BulletShapeConvex::setData(std::span<const btVector3> vertices)
{
    mCollisionShape = std::make_shared<btConvexHullShape>(vertices.data()->m_floats, int(vertices.size()));
}

std::span<const btVector3> BulletShapeConvex::getVertexData() const
{
    const auto* hull = static_cast<const btConvexHullShape*>(getCollisionShape());
    if (!hull)
        return {};
    return {hull->getUnscaledPoints(), size_t(hull->getNumPoints())};
}

/// Bullet reads the arrays in place, so they live and die with its shape.
struct BulletShapeStaticConcave::sTriangles
{
    // The mesh must point into the members' copies, hence `this->`: the parameters of the same
    // names may be gone after the call. Seven indices make two triangles; the odd one is ignored.
    sTriangles(std::span<const btVector3> vertices, std::span<const int> indices)
        : vertices(vertices.begin(), vertices.end()), indices(indices.begin(), indices.end()),
          mesh(int(indices.size() / 3), this->indices.data(), 3 * sizeof(int), int(vertices.size()),
               this->vertices.data()->m_floats, sizeof(btVector3)),
          shape(&mesh, true)
    {
        // With this the world keeps bodies from catching on the edges between two triangles.
        btGenerateInternalEdgeInfo(&shape, &edges);
    }

    // Members are built in this order and destroyed in reverse. The mesh needs the arrays and the
    // shape needs the mesh, so the order matters.
    std::vector<btVector3> vertices;
    std::vector<int> indices;
    btTriangleIndexVertexArray mesh;
    btTriangleInfoMap edges;
    btBvhTriangleMeshShape shape;
};

void BulletShapeStaticConcave::init(const btTransform& transform, const float* size, float)
{
    BulletShape::init(transform, size, 0.0f);
}

void BulletShapeStaticConcave::setData(std::span<const btVector3> vertices, std::span<const int> indices)
{
    const auto triangles = std::make_shared<sTriangles>(vertices, indices);
    // Points at the inner shape but counts as an owner of the whole struct, so a compound that
    // holds only this pointer keeps the arrays, the mesh and the edges alive too.
    mCollisionShape = std::shared_ptr<btCollisionShape>(triangles, &triangles->shape);
    mTriangles = triangles;
}

std::span<const btVector3> BulletShapeStaticConcave::getVertexData() const
{
    return mTriangles ? std::span(mTriangles->vertices) : std::span<const btVector3>();
}

std::span<const int> BulletShapeStaticConcave::getIndices() const
{
    return mTriangles ? std::span(mTriangles->indices) : std::span<const int>();
}

void BulletShapeHeightField::init(const btTransform& transform, const float* size, float)
{
    BulletShape::init(transform, size, 0.0f);
}

void BulletShapeHeightField::setData(const float* heights, int width, int length, float minHeight, float maxHeight,
                                     float spacing)
{
    constexpr int UP_AXIS = 1;
    mCollisionShape =
        std::make_shared<btHeightfieldTerrainShape>(width, length, heights, minHeight, maxHeight, UP_AXIS, false);
    // Bullet's samples lie one unit apart. The scaling spreads them along x and z and leaves the
    // heights alone: 129 samples at spacing 2 cover 256 units.
    mCollisionShape->setLocalScaling({spacing, 1.0f, spacing});
}

std::unique_ptr<BulletShapeCompound> BulletShapeCompound::join(std::vector<std::unique_ptr<BulletShape>> shapes)
{
    auto compound = std::make_unique<BulletShapeCompound>();
    compound->init(btTransform::getIdentity(), nullptr, 0.0f);
    for (auto& shape : shapes)
        compound->AddShapeToCompound(shape.release());
    return compound;
}

void BulletShapeCompound::init(const btTransform& transform, const float* size, float mass)
{
    BulletShape::init(transform, size, mass);
    mCollisionShape = std::make_shared<btCompoundShape>();
}

static btCompoundShape& compoundOf(const BulletShapeCompound& shape)
{
    return static_cast<btCompoundShape&>(*shape.getCollisionShape());
}

void BulletShapeCompound::AddShapeToCompound(BulletShape* child)
{
    AddShapeToCompound(child, child->mLocalTransform, true);
}

void BulletShapeCompound::AddShapeToCompound(BulletShape* child, const btTransform& transform, bool keep)
{
    mMass += child->mMass;
    compoundOf(*this).addChildShape(transform, child->getCollisionShape());
    // This share keeps the Bullet shape alive when a child that wasn't kept is deleted.
    mChildShapes.push_back(child->mCollisionShape);
    if (keep)
        mChildren.emplace_back(child);
}

void BulletShapeCompound::removeShapeFromCompound(BulletShape* child)
{
    mMass -= child->mMass;
    // Bullet fills the gap with its last child, so the indices for `updateChildTransform` can
    // change: taking A out of A, B, C leaves C, B.
    compoundOf(*this).removeChildShape(child->getCollisionShape());
    std::erase(mChildShapes, child->mCollisionShape);

    const auto kept = std::find_if(mChildren.begin(), mChildren.end(), [child](auto& c) { return c.get() == child; });
    // The pointer is released before the erase, which would otherwise delete a child that now
    // belongs to the caller.
    if (kept != mChildren.end())
    {
        (void)kept->release();
        mChildren.erase(kept);
    }
}

void BulletShapeCompound::updateChildTransform(int index, const btTransform& transform)
{
    // Moves the child inside Bullet's shape only; its own local transform stays as it was.
    compoundOf(*this).updateChildTransform(index, transform);
}

const btTransform& BulletShapeCompound::getChildTransform(int index) const
{
    return compoundOf(*this).getChildTransform(index);
}

} // namespace Zelk
