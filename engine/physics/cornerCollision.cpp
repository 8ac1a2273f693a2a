#include "engine/physics/cornerCollision.h"

#include "engine/physics/BulletRigidBody.h"

#include <BulletCollision/CollisionDispatch/btCollisionObjectWrapper.h>
#include <BulletCollision/CollisionDispatch/btConvexConcaveCollisionAlgorithm.h>
#include <btBulletDynamicsCommon.h>

#include <array>

namespace Zelk
{

namespace
{

constexpr int MEETS_WITH_CORNERS = 1; // as a body's user index

bool isBox(const btCollisionObjectWrapper* part)
{
    return part->getCollisionShape()->getShapeType() == BOX_SHAPE_PROXYTYPE;
}

/// Seen from above.
bool isOver(const btVector3* triangle, const btVector3& point)
{
    const auto side = [&](const btVector3& from, const btVector3& to) {
        return (to.x() - from.x()) * (point.z() - from.z()) - (to.z() - from.z()) * (point.x() - from.x());
    };
    const auto [least, most] =
        std::minmax({side(triangle[0], triangle[1]), side(triangle[1], triangle[2]), side(triangle[2], triangle[0])});
    return least >= 0.0f || most <= 0.0f;
}

/// Finds the contacts of one box with the triangles that it is shown. It works in the terrain's own space.
struct sCornerContacts : btTriangleCallback
{
    void processTriangle(btVector3* triangle, int, int) override
    {
        btVector3 normal = (triangle[1] - triangle[0]).cross(triangle[2] - triangle[0]).normalized();
        normal *= normal.y() < 0.0f ? -1.0f : 1.0f;
        for (const btVector3& corner : corners)
            if (const float height = normal.dot(corner - triangle[0]); height < reach && isOver(triangle, corner))
                result->addContactPoint(toWorld.getBasis() * normal, toWorld * (corner - normal * height), height);
    }

    std::array<btVector3, 8> corners;
    btTransform toWorld;
    float reach; // a corner that is further above the ground doesn't count
    btManifoldResult* result;
};

/// Lives as long as the two are near each other, and keeps their contacts from step to step.
class CornerAlgorithm : public btCollisionAlgorithm
{
public:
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
        const btTransform place = terrain->getWorldTransform().inverseTimes(box->getWorldTransform());

        sCornerContacts finder;
        for (int i = 0; btVector3 & corner : finder.corners)
        {
            shape.getVertex(i++, corner);
            corner = place * corner;
        }
        finder.toWorld = terrain->getWorldTransform();
        finder.reach = mContacts->getContactBreakingThreshold();
        finder.result = result;

        btVector3 low, high;
        shape.getAabb(place, low, high);
        low.setY(low.y() - finder.reach);
        result->setPersistentManifold(mContacts);
        static_cast<const btConcaveShape*>(terrain->getCollisionShape())->processAllTriangles(&finder, low, high);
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
        if (box->getCollisionObject()->getUserIndex() == MEETS_WITH_CORNERS)
            return new (info.m_dispatcher1->allocateCollisionAlgorithm(sizeof(CornerAlgorithm)))
                CornerAlgorithm(info, box->getCollisionObject(), terrain->getCollisionObject());
        return new (info.m_dispatcher1->allocateCollisionAlgorithm(sizeof(btConvexConcaveCollisionAlgorithm)))
            btConvexConcaveCollisionAlgorithm(info, first, second, /*isSwapped*/ box == second);
    }
};

} // namespace

void registerCornerCollision(btCollisionDispatcher& dispatcher)
{
    static sAlgorithmChoice choice;
    dispatcher.registerCollisionCreateFunc(BOX_SHAPE_PROXYTYPE, TERRAIN_SHAPE_PROXYTYPE, &choice);
    dispatcher.registerCollisionCreateFunc(TERRAIN_SHAPE_PROXYTYPE, BOX_SHAPE_PROXYTYPE, &choice);
}

void meetTerrainWithCorners(BulletRigidBody& body)
{
    if (body.getBody())
        body.getBody()->setUserIndex(MEETS_WITH_CORNERS);
}

} // namespace Zelk
