/*
 * Joins two nodes by weak pointers and can draw a rod between them. The position is derived:
 * `refreshPosition` sets it to the middle of the ends and then stretches the rod through
 * `updateTransform`. `replaceNode` changes an end without moving anything, so `refreshPosition`
 * has to follow if the new end lies elsewhere.
 */
#include "game/level/nodes/cNode_ScriptLink.h"

#include "engine/render/cRenderPrimitives.h"
#include "engine/world/cGameWorld.h"
#include "game/level/nodes/cLevel.h"

using namespace Zelk;

static constexpr float ROD_THICKNESS = 0.12f; // metres

static bool isActorNode(const cNode* node)
{
    return node && node->getType() == eNodeType::Actor;
}

cNode_ScriptLink::cNode_ScriptLink(cLevel* level, cNode* source, cNode* target, uint32_t uid)
    : cNode(level, NO_TEMPLATE), mSource(source), mTarget(target)
{
    // Only a message: the link is made all the same, even with a null end.
    if (!isActorNode(source) || !isActorNode(target))
        cLogger::logInternal(eLogSeverity::AssetError,
                             "link must be between two actor node. this link will probably do nothing");
    if (uid != 0)
        mUID = uid;
    refreshPosition();
}

void cNode_ScriptLink::replaceNode(const cNode* oldNode, cNode* newNode)
{
    if (getSource() == oldNode)
        mSource = newNode;
    // Not an `else`, so a link from a node to itself has both ends replaced.
    if (getTarget() == oldNode)
        mTarget = newNode;
}

void cNode_ScriptLink::swapNodes()
{
    std::swap(mSource, mTarget);
    mEvent.clear();
    mAction.clear();
}

void cNode_ScriptLink::create()
{
    if (mPrism || !mSource || !mTarget || !mLevel->getWorld()->mShowLogic)
        return;

    cRenderResMaterial red("");
    red.setUniform("diffuseColor", 1.0f, 0.0f, 0.0f, 0.0f, true);
    mPrism = std::make_unique<cRenderNodeModel>(getRenderWorld(), cRenderPrimitives::prism());
    mPrism->setMaterial(red);
    refreshPosition();
}

void cNode_ScriptLink::refreshPosition()
{
    // Written straight to the field, since `setPosition` does nothing here. Ends at x = 2 and x =
    // 6 give 4.
    mPosition = (getSourcePos() + getTargetPos()) * 0.5f;
    updateTransform();
}

void cNode_ScriptLink::updateTransform()
{
    if (!mPrism)
        return;
    mPrism->setTransformMatrix(cRenderPrimitives::transformPrism(getSourcePos(), getTargetPos(), ROD_THICKNESS).m);
    mPrism->show(!empty());
}

void cNode_ScriptLink::getWorldBB(vec3& center, vec3& size) const
{
    // Sorted by component, as either end may be the higher one: (1, 5, 0) and (4, 2, 0) give the
    // corners (1, 2, 0) and (4, 5, 0).
    splitBox({min(getSourcePos(), getTargetPos()), max(getSourcePos(), getTargetPos())}, center, size);
}

void cNode_ScriptLink::getLocalBB(vec3& center, vec3& size) const
{
    center = {};
    size = UNIT_SIZE;
}
