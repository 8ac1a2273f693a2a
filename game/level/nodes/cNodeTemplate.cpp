/*
 * Looks templates up through the resource project, by name or by id, and fills prefabs. A prefab's
 * links name their ends by the positions addNode returns, so its nodes have to keep their order.
 */
#include "game/level/nodes/cNodeTemplate.h"

#include "game/level/nodes/cResourceProject.h"

using namespace Zelk;

cNodeTemplate* cNodeTemplate::get(std::string_view name)
{
    const cResourceProject* project = cSingleton<cResourceProject>::mSingleton;
    return project ? project->getNodeTemplate(name) : nullptr;
}

cNodeTemplate* cNodeTemplate::get(uint32_t id)
{
    const cResourceProject* project = cSingleton<cResourceProject>::mSingleton;
    return project ? project->getNodeTemplate(id) : nullptr;
}

uint32_t cNodeTemplate_Prefab::addNode(uint32_t templateId, const vec3& position, const quat& orientation, float scale,
                                       const tNodeProperties& properties)
{
    mNodes.push_back({templateId, position, orientation, scale, properties});
    // The index of the node just added: 0 for the first, 1 for the second.
    return uint32_t(mNodes.size() - 1);
}

void cNodeTemplate_Prefab::addLink(uint32_t source, uint32_t target, const char* event, const char* action,
                                   const char* param, float delay, bool oneShot)
{
    // The three texts are copied into strings, so they must not be null but need not outlast the
    // call.
    mLinks.push_back({source, target, event, action, param, delay, oneShot});
}
