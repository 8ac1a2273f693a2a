/*
 * Makes nodes from template ids and keeps what they share: id, level and place. A new node starts
 * outside a level and joins one through setLevel. The setters store the value first and then, if
 * asked, call the subclass's updateTransform, which moves what was built.
 */
#include "game/level/nodes/cNode.h"

#include "engine/world/cGameWorld.h"
#include "game/level/nodes/cLevel.h"
#include "game/level/nodes/cNodeTemplate.h"
#include "game/level/nodes/cNode_Actor.h"
#include "game/level/nodes/cNode_Mesh.h"

using namespace Zelk;

cNode* cNode::create(uint32_t templateId, uint32_t uid)
{
    const cNodeTemplate* nodeTemplate = cNodeTemplate::get(templateId);
    if (!nodeTemplate)
    {
        cLogger::logInternal(eLogSeverity::AssetError, "addNode invalid templateID");
        return nullptr;
    }

    cNode* node = nullptr;
    switch (nodeTemplate->getType())
    {
    case eNodeTemplateType::Prefab: return nullptr;
    case eNodeTemplateType::Mesh: node = new cNode_Mesh(nullptr, templateId); break;
    case eNodeTemplateType::Actor:
        node = new cNode_Actor(nullptr, templateId);
        // An actor is placed with its node's scale, not its template's, so the template's is
        // copied here as the starting value.
        node->mScale = static_cast<const cNodeTemplate_Actor*>(nodeTemplate)->mScale;
        break;
    }
    node->mUID = uid;
    return node;
}

cNodeTemplate* cNode::getTemplate() const
{
    return cNodeTemplate::get(mTemplateID);
}

void cNode::setLevel(cLevel* level)
{
    // An id is drawn once; a node that has one keeps it when it moves to another level.
    if (level && mUID == 0)
        mUID = level->takeUID();
    mLevel = level;
}

void cNode::setPosition(const vec3& position, bool update)
{
    mPosition = position;
    if (update)
        updateTransform();
}

void cNode::setOrientation(const quat& orientation, bool update)
{
    mOrientation = orientation;
    if (update)
        updateTransform();
}

void cNode::setScale(float scale, bool update)
{
    mScale = scale;
    if (update)
        updateTransform();
}

cNode::cNode(cLevel* level, uint32_t templateId) : mTemplateID(templateId)
{
    setLevel(level);
}

cRenderWorld* cNode::getRenderWorld() const
{
    return mLevel->getWorld()->mRenderWorld.get();
}

void cNode::splitBox(const bbox2& box, vec3& center, vec3& size)
{
    center = (box.min + box.max) * 0.5f;
    // The full extent, not half: a box from 2 to 6 along an axis gives center 4 and size 4.
    size = box.max - box.min;
}
