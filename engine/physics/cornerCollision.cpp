/*
 * Gives Bullet's dispatcher a choice of two algorithms for a box and a terrain. When such a pair
 * comes near, sAlgorithmChoice looks at the mark on the box's body: marked ones get
 * CornerAlgorithm, which holds each corner against the terrain triangle at its place, and the rest
 * get Bullet's general one. The choice lasts as long as the pair's algorithm does, so the
 * functions must be registered and the body marked before the two meet.
 */
#include "engine/physics/cornerCollision.h"

#include "engine/physics/BulletRigidBody.h"

#include <BulletCollision/CollisionDispatch/btCollisionObjectWrapper.h>
#include <BulletCollision/CollisionDispatch/btConvexConcaveCollisionAlgorithm.h>
#include <BulletCollision/CollisionShapes/btHeightfieldTerrainShape.h>
#include <btBulletDynamicsCommon.h>

#include <algorithm>
#include <optional>

namespace Zelk
{

namespace
{

// Bullet starts the index at -1, so bodies that nobody marked take the general way. A marked
// body's index can't serve another purpose.
constexpr int MEETS_WITH_CORNERS = 1; // as a body's user index

bool isBox(const btCollisionObjectWrapper* part)
{
    return part->getCollisionShape()->getShapeType() == BOX_SHAPE_PROXYTYPE;
}

/// The plane of the terrain's triangle below or above a point, in the terrain's own space.
struct sSlope
{
    btVector3 point, normal;
};

std::optional<sSlope> findSlope(const btHeightfieldTerrainShape& terrain, const btVector3& first, const btVector3& at)
{
    // The first sample lies at minus half the extent: if its x is -64, points between -64 and 64
    // are over the terrain. Written as a negation so that a NaN is turned away as well.
    if (!(std::abs(at.x()) < -first.x() && std::abs(at.z()) < -first.z())) // the samples lie about the origin
        return {};
    // Measured in cells from the first sample. With that sample at -64 and a spacing of 2, there
    // are 64 cells along x.
    const btVector3 cells = (at - first) / terrain.getLocalScaling(), all = first * -2.0f / terrain.getLocalScaling();
    // Taking off a half before truncating makes 63 the last cell even if rounding left 63.999 or
    // 64.001, so x + 1 never passes the last sample.
    const int x = std::min(int(cells.x()), int(all.x() - 0.5f)), z = std::min(int(cells.z()), int(all.z() - 0.5f));
    // The fractions within the cell decide: 0.7 and 0.6 add up to 1.3, which is the far half; 0.2
    // and 0.5 are in the near one.
    const int far = cells.x() - float(x) + cells.z() - float(z) > 1.0f; // the half of the cell, beyond its diagonal

    btVector3 corner, alongX, alongZ;
    // The near triangle has its right angle at (x, z), the far one at (x + 1, z + 1), and the
    // other two samples are the ends of the diagonal.
    terrain.getVertex(x + far, z + far, corner);
    terrain.getVertex(x + 1 - far, z + far, alongX);
    terrain.getVertex(x + far, z + 1 - far, alongZ);
    // Z cross x points up. In the far half both edges are reversed, which leaves the sign of the
    // product as it is.
    return sSlope{corner, (alongZ - corner).cross(alongX - corner).normalized()};
}

/// Lives as long as the two are near each other, and keeps their contacts from step to step.
class CornerAlgorithm : public btCollisionAlgorithm
{
public:
    // The box is the manifold's first body and the terrain its second, in whichever order the pair
    // comes. The normals added later point from the terrain to the box, as Bullet expects.
    CornerAlgorithm(const btCollisionAlgorithmConstructionInfo& info, const btCollisionObject* box,
                    const btCollisionObject* terrain)
        : btCollisionAlgorithm(info), mContacts(m_dispatcher->getNewManifold(box, terrain))
    {}
    ~CornerAlgorithm() override { m_dispatcher->releaseManifold(mContacts); }

    void processCollision(const btCollisionObjectWrapper* first, const btCollisionObjectWrapper* second,
                          const btDispatcherInfo&, btManifoldResult* result) override
    {
        const auto [box, terrain] = isBox(first) ? std::pair(first, second) : std::pair(second, first);
        const auto& shape = static_cast<const btBoxShape&>(*box->getCollisionShape());
        const auto& ground = static_cast<const btHeightfieldTerrainShape&>(*terrain->getCollisionShape());
        const btTransform& toWorld = terrain->getWorldTransform();
        const btTransform place = toWorld.inverseTimes(box->getWorldTransform());
        const float deepest = 2.0f * shape.getHalfExtentsWithMargin().length(); // below that it has fallen through

        btVector3 firstSample;
        ground.getVertex(0, 0, firstSample);
        // Must come before the first addContactPoint, which writes to this manifold.
        result->setPersistentManifold(mContacts);
        for (int i = 0; i < shape.getNumVertices(); i++)
        {
            btVector3 corner;
            shape.getVertex(i, corner);
            corner = place * corner;
            const std::optional<sSlope> slope = findSlope(ground, firstSample, corner);
            if (!slope)
                continue;
            // Measured along the normal and not straight down, negative when the corner is under
            // the surface.
            const float height = slope->normal.dot(corner - slope->point);
            // Corners slightly above the ground count too, so that a contact is there before they
            // sink in. With half extents of 1, 2 and 2 the lower limit is -6: a corner at -5.9 is
            // pushed out, one at -6.1 ignored.
            if (height > -deepest && height < mContacts->getContactBreakingThreshold())
                result->addContactPoint(toWorld.getBasis() * slope->normal, toWorld * (corner - slope->normal * height),
                                        height);
        }
        // The manifold outlives the step, so points whose surfaces have moved apart since must be
        // dropped.
        result->refreshContactPoints();
    }

    btScalar calculateTimeOfImpact(btCollisionObject*, btCollisionObject*, const btDispatcherInfo&,
                                   btManifoldResult*) override
    {
        return 1.0f; // none within the step; the world sweeps fast bodies itself
    }
    void getAllContactManifolds(btManifoldArray& all) override { all.push_back(mContacts); }

private:
    btPersistentManifold* const mContacts;
};

struct sAlgorithmChoice : btCollisionAlgorithmCreateFunc
{
    btCollisionAlgorithm* CreateCollisionAlgorithm(btCollisionAlgorithmConstructionInfo& info,
                                                   const btCollisionObjectWrapper* first,
                                                   const btCollisionObjectWrapper* second) override
    {
        const auto [box, terrain] = isBox(first) ? std::pair(first, second) : std::pair(second, first);
        // The mark sits on the body, while the shape may be just one box of its compound.
        if (box->getCollisionObject()->getUserIndex() == MEETS_WITH_CORNERS)
            return new (info.m_dispatcher1->allocateCollisionAlgorithm(sizeof(CornerAlgorithm)))
                CornerAlgorithm(info, box->getCollisionObject(), terrain->getCollisionObject());
        // Bullet's algorithm takes the convex part to be first unless told that the two are
        // swapped.
        return new (info.m_dispatcher1->allocateCollisionAlgorithm(sizeof(btConvexConcaveCollisionAlgorithm)))
            btConvexConcaveCollisionAlgorithm(info, first, second, /*isSwapped*/ box == second);
    }
};

} // namespace

void registerCornerCollision(btCollisionDispatcher& dispatcher)
{
    // Static because the dispatcher keeps the address. Both orders are registered, since it looks
    // the types up in the order they come.
    static sAlgorithmChoice choice;
    dispatcher.registerCollisionCreateFunc(BOX_SHAPE_PROXYTYPE, TERRAIN_SHAPE_PROXYTYPE, &choice);
    dispatcher.registerCollisionCreateFunc(TERRAIN_SHAPE_PROXYTYPE, BOX_SHAPE_PROXYTYPE, &choice);
}

void meetTerrainWithCorners(BulletRigidBody& body)
{
    // Without a Bullet body there is nothing to mark, and a later one won't be marked by itself.
    if (body.getBody())
        body.getBody()->setUserIndex(MEETS_WITH_CORNERS);
}

} // namespace Zelk
