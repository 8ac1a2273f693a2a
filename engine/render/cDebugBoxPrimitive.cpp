/*
 * Draws the shared cube model stretched to the box's size, which reaches the picture only as the
 * scale of the node.
 */
#include "engine/render/cDebugBoxPrimitive.h"

#include "engine/render/cRenderPrimitives.h"

namespace Zelk
{

constexpr vec3 COLOR = {0.262745f, 0.196078f, 1.0f};

cDebugBoxPrimitive::cDebugBoxPrimitive(const vec3& size, cRenderWorld* world)
    : mSize(size), mRenderNode(world, cRenderPrimitives::cube())
{
    place({}, {});
    setMaterial(cRenderResMaterial("", 0));
    // The uniform belongs to the material set just before.
    mRenderNode.getMaterial().setUniform("diffuseColor", COLOR.x, COLOR.y, COLOR.z, 0.0f, true);
}

} // namespace Zelk
