/*
 * Keeps an editor's handle above a set of nodes that it holds weakly. Members that are gone or out
 * of the level are left out of the box, and `updateTransform` hides the handle once none remains.
 * The handle's place is worked out in `refreshPosition` and goes stale when members move, until
 * that runs again.
 */
#include "game/level/nodes/cNode_Group.h"

#include <algorithm>
#include <optional>

using namespace Zelk;

cNode_Group::cNode_Group(cLevel* level, const std::vector<shared_ptr<cNode>>& members, uint32_t templateId)
    : cNode(level, templateId), mMembers(members.begin(), members.end())
{
    refreshPosition();
}

bool cNode_Group::empty() const
{
    return std::ranges::none_of(mMembers, isInLevel, &weak_ptr<cNode>::get);
}

void cNode_Group::replaceNode(const cNode* oldNode, cNode* newNode)
{
    const auto member = std::ranges::find(mMembers, oldNode, &weak_ptr<cNode>::get);
    if (member != mMembers.end())
        *member = newNode;
}

void cNode_Group::create()
{
    if (isHidden() || mEditorModel || mMembers.empty())
        return;
    mEditorModel = std::make_unique<cRenderNodeModel>(getRenderWorld(), "editor/models/group.h3d", 0);
    mEditorModel->place(mPosition);
}

void cNode_Group::refreshPosition()
{
    // A box centred at y = 2 and 4 high puts the handle at y = 4.
    vec3 center, size;
    getWorldBB(center, size);
    setPosition({center.x, center.y + 0.5f * size.y, center.z}, true);
}

void cNode_Group::updateTransform()
{
    if (!mEditorModel)
        return;
    mEditorModel->place(mPosition);
    mEditorModel->show(!empty());
}

void cNode_Group::getWorldBB(vec3& center, vec3& size) const
{
    // Unset until a member counts, so the box grows from that member and not from the origin. With
    // none it shrinks to `mPosition`, and `refreshPosition` leaves the group where it is.
    std::optional<bbox2> all;
    for (const weak_ptr<cNode>& member : mMembers)
    {
        if (!isInLevel(member.get()))
            continue;
        // Starts at the member's position because a mesh without a model leaves the outputs alone.
        vec3 memberCenter = member->getPosition(), memberSize;
        member->getWorldBB(memberCenter, memberSize);
        if (!all)
            all = {memberCenter, memberCenter};
        all->add(memberCenter, memberSize * 0.5f);
    }
    splitBox(all.value_or(bbox2{mPosition, mPosition}), center, size);
}

void cNode_Group::getLocalBB(vec3& center, vec3& size) const
{
    getWorldBB(center, size);
    center = {};
}
