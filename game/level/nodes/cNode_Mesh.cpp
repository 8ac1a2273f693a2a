/*
 * Shows the model named by the node's template and keeps it at the node's position, orientation
 * and scale.
 */
#include "game/level/nodes/cNode_Mesh.h"

#include "game/level/nodes/cNodeTemplate.h"

using namespace Zelk;

void cNode_Mesh::create()
{
    if (isHidden() || mRenderNode)
        return;
    // The cast gives null for a missing template as well as for one of another kind, so one test
    // covers both.
    const auto* mesh = dynamic_cast<const cNodeTemplate_Mesh*>(getTemplate());
    if (!mesh || mesh->mRenderModelFilename.empty())
        return;

    mRenderNode = std::make_unique<cRenderNodeModel>(getRenderWorld(), mesh->mRenderModelFilename, 0);
    // The constructor isn't told the node's transform, so the model has to be placed here.
    updateTransform();
}

void cNode_Mesh::updateTransform()
{
    if (mRenderNode)
        mRenderNode->place(mPosition, mOrientation, mScale);
}

void cNode_Mesh::getWorldBB(vec3& center, vec3& size) const
{
    if (mRenderNode)
        splitBox(mRenderNode->getWorldAABB(), center, size);
}

void cNode_Mesh::getLocalBB(vec3& center, vec3& size) const
{
    if (mRenderNode)
        splitBox(mRenderNode->getLocalAABB(), center, size);
}
