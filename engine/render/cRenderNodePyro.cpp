/*
 * Adds a particle emitter to the scene root and sets its vector parameters one component at a
 * time.
 */
#include "engine/render/cRenderNodePyro.h"

#include "engine/render/cRenderWorld.h"

namespace Zelk
{

cRenderNodePyro::cRenderNodePyro(cRenderWorld* world, const cRenderResPyro& effect, const std::string& emitter,
                                 const cRenderResMaterial& material)
    : cRenderNode(world)
{
    registerNode(
        h3dextAddPyroNode(cRenderWorld::SCENE_ROOT, "", effect.getHandle(), emitter.c_str(), material.getHandle()));
}

// Keep the order x, y, z: if z were written earlier, a mix of new and old components would come
// into effect.
void cRenderNodePyro::setVector(int param, const vec3& value)
{
    h3dSetNodeParamF(getHandle(), param, 0, value.x);
    h3dSetNodeParamF(getHandle(), param, 1, value.y);
    h3dSetNodeParamF(getHandle(), param, 2, value.z); // the last one puts all three into effect
}

} // namespace Zelk
