/*
 * Keeps track of the render nodes of a world, finds the model that a ray meets, and shows debug
 * shapes for a single frame. `cube` and `line` go through `show`, which takes the next free shape
 * of a pool or adds one; `imFrame` hides the used ones and starts the count anew. A pool thus
 * grows to the most shapes asked for in one frame and never shrinks while the world lives.
 */
#include "engine/render/cRenderWorld.h"

#include "engine/core/cFrameSchedule.h"
#include "engine/render/cRenderPrimitives.h"

namespace Zelk
{

cRenderWorld::cRenderWorld()
{
    // Without a frame schedule nothing calls `imFrame` from here, and shapes stay visible until
    // someone else does.
    if (cFrameSchedule* frame = cSingleton<cFrameSchedule>::mSingleton)
        frame->mAfterRenderQueue.schedule({this, &cRenderWorld::imFrame}, this, 0.0f, false);
}

cRenderWorld::~cRenderWorld()
{
    // A node takes itself off `mNodes` when it is deleted, so the list is read afresh each time
    // instead of being iterated.
    while (!mNodes.empty())
        delete mNodes.back();
}

// --- nodes ----------------------------------------------------------------------------------------------------------

void cRenderWorld::unregisterChild(cRenderNode* node)
{
    const auto found = std::find(mNodes.rbegin(), mNodes.rend(), node); // most that go have come lately
    // `base()` of a reverse iterator lies one element further on, hence `std::next`. In a, b, c
    // with b found, `found.base()` is c and `std::next(found).base()` is b.
    if (found != mNodes.rend())
        mNodes.erase(std::next(found).base());
}

void cRenderWorld::addChild(cRenderNode* node)
{
    if (node->mWorld == this)
        return;
    if (node->mWorld)
        node->mWorld->unregisterChild(node);
    registerChild(node);
    node->mWorld = this;
}

int cRenderWorld::findModel(int node)
{
    // Climbs through the parents and ends with 0 if no model is among them.
    while (node && h3dGetNodeType(node) != h3dBgfx::SceneNodeTypes::Model)
        node = h3dGetNodeParent(node);
    return node;
}

int cRenderWorld::pickH3DNode(const vec3& origin, const vec3& direction, float* distance, vec3* hit) const
{
    int node = 0;
    float way = 0.0f;
    vec3 point;
    if (h3dCastRay(SCENE_ROOT, origin.x, origin.y, origin.z, direction.x, direction.y, direction.z) > 0)
        h3dGetCastRayResult(0, &node, &way, &point.x);
    if (distance)
        *distance = way;
    if (hit)
        *hit = point;
    return findModel(node);
}

cRenderNode* cRenderWorld::pickNode(const vec3& origin, const vec3& direction, float* distance, vec3* hit) const
{
    return cRenderNode::getNode(pickH3DNode(origin, direction, distance, hit));
}

// --- shapes for debugging -------------------------------------------------------------------------------------------

void cRenderWorld::cube(const vec3& position, const vec3& size, const quat& orientation, const vec3& color)
{
    show(mBoxes, cRenderPrimitives::cube, matrix4(orientation, position, size), color);
}

void cRenderWorld::line(const vec3& from, const vec3& to, float width, const vec3& color)
{
    show(mLines, cRenderPrimitives::prism, cRenderPrimitives::transformPrism(from, to, width), color);
}

void cRenderWorld::show(sShapePool& pool, cRenderResModel (*makeModel)(), const matrix4& transform, const vec3& color)
{
    if (pool.used == pool.shapes.size())
    {
        pool.shapes.push_back(new cRenderNodeModel(this, makeModel()));
        pool.shapes.back()->setMaterial(cRenderResMaterial("", 0)); // for a colour of its own
    }
    cRenderNodeModel& shape = *pool.shapes[pool.used++];
    // Clears `HIDDEN`, which `imFrame` set on a shape that was used before.
    shape.setFlags(0, true);
    shape.setTransformMatrix(transform.m);
    shape.getMaterial().setUniform("diffuseColor", color.x, color.y, color.z, 1.0f, true);
}

void cRenderWorld::imFrame(float)
{
    for (sShapePool* pool : {&mBoxes, &mLines})
    {
        for (size_t i = 0; i < pool->used; i++)
            pool->shapes[i]->setFlags(cRenderNode::HIDDEN, true);
        pool->used = 0;
    }
}

} // namespace Zelk
