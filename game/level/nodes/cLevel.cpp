/*
 * Keeps a level's nodes and components and builds or takes down what they stand for in the world.
 * `create` goes through the components, then the nodes, then the sun and skydome; `destroy` keeps
 * the same order and, on release, also empties the lists and starts the unique ids again. Adding a
 * node only registers it: it appears when its own `create` runs. The environment is looked up by
 * name in the resource project and replaced as a whole.
 */
#include "game/level/nodes/cLevel.h"

#include "engine/core/cClassInfo.h"
#include "engine/render/cRenderNodeLight.h"
#include "engine/render/cRenderRoot.h"
#include "engine/world/cGameWorld.h"
#include "game/level/nodes/cNode_Group.h"
#include "game/level/nodes/cNode_ScriptLink.h"
#include "game/level/nodes/cResourceProject.h"
#include "game/level/nodes/sEnvironmentParams.h"

#include <algorithm>

using namespace Zelk;

cLevel::cLevel(cGameWorld* world, bool editorMode) : mWorld(world), mEditorMode(editorMode) {}

cLevel::~cLevel()
{
    // Nodes are shared, so letting go of the list alone would not take down one that somebody else
    // still holds.
    destroy(true);
}

void cLevel::create()
{
    for (const auto& component : mComponents)
        component->create();
    resetNodes();
    createEnvironment();
}

void cLevel::resetNodes()
{
    for (const shared_ptr<cNode>& node : mNodes)
        node->create();
}

void cLevel::destroy(bool release)
{
    for (const auto& component : mComponents)
        component->destroy(release);
    for (const shared_ptr<cNode>& node : mNodes)
        node->destroy();
    destroyEnvironment();

    if (release)
    {
        mNodes.clear();
        mComponents.clear();
        mNextUID = 1;
    }
    // Comes last, when nodes, components and environment have let go of their resources; before
    // that these would still count as used.
    cSingleton<cRenderRoot>::mSingleton->releaseUnusedResources();
}

// --- nodes ----------------------------------------------------------------------------------------------------------

cNode* cLevel::addNode(uint32_t templateId, uint32_t uid)
{
    cNode* node = cNode::create(templateId, uid);
    if (node)
        addNode(node);
    return node;
}

void cLevel::addNode(cNode* node)
{
    node->setLevel(this);
    mNodes.emplace_back(node);
}

void cLevel::removeNode(cNode* node)
{
    const auto place = std::ranges::find(mNodes, node, &shared_ptr<cNode>::get);
    if (place == mNodes.end())
        return;
    // Taken down while it still knows its level. The erase below may be what deletes it.
    node->destroy();
    node->setLevel(nullptr);
    mNodes.erase(place);
}

void cLevel::replaceNode(cNode* oldNode, cNode* newNode)
{
    // Groups and links come first, while the list still keeps the old node alive.
    for (const shared_ptr<cNode>& node : mNodes)
    {
        if (auto* group = dynamic_cast<cNode_Group*>(node.get()))
            group->replaceNode(oldNode, newNode);
        else if (auto* link = dynamic_cast<cNode_ScriptLink*>(node.get()))
            link->replaceNode(oldNode, newNode);
    }

    // The new node takes over the old one's position instead of going to the end, so the positions
    // by which actor nodes know their links stay right.
    const auto place = std::ranges::find(mNodes, oldNode, &shared_ptr<cNode>::get);
    if (place == mNodes.end())
        return;
    // Must happen before the assignment, which gives up the level's share in the old node and may
    // delete it.
    oldNode->destroy();
    *place = newNode;
    newNode->setLevel(this);
    newNode->create();
}

void cLevel::removeEmptyGroups()
{
    // Collected first, because `removeNode` erases from the very list that this loop walks.
    std::vector<cNode*> emptyGroups;
    for (const shared_ptr<cNode>& node : mNodes)
        if (auto* group = dynamic_cast<cNode_Group*>(node.get()); group && group->empty())
            emptyGroups.push_back(group);
    for (cNode* group : emptyGroups)
        removeNode(group);
}

cNode* cLevel::getNode(const cRenderNode* renderNode) const
{
    for (const shared_ptr<cNode>& node : mNodes)
        if (renderNode && node->hasRenderNode(renderNode))
            return node.get();
    return nullptr;
}

// --- components -----------------------------------------------------------------------------------------------------

bool cLevel::addComponent(cLevelComponent* component)
{
    if (component->isSingleton() && getComponent(component->getClass()))
    {
        cLogger::logInternal(eLogSeverity::CodeError, "%s is singleton component and the level already has one",
                             component->getClass()->mName.c_str());
        return false;
    }
    component->mLevel = this;
    mComponents.emplace_back(component);
    return true;
}

void cLevel::removeComponent(cLevelComponent* component)
{
    const auto place = std::ranges::find(mComponents, component, &std::unique_ptr<cLevelComponent>::get);
    if (place == mComponents.end())
        return;
    // Gives up ownership first, or the erase would delete the component that the caller is to get
    // back.
    place->release();
    mComponents.erase(place);
}

cLevelComponent* cLevel::getComponent(const cClassInfo* type) const
{
    for (const auto& component : mComponents)
        if (component->getClass() == type)
            return component.get();
    return nullptr;
}

// --- sun and sky ----------------------------------------------------------------------------------------------------

void cLevel::createEnvironment()
{
    // The old sun and sky go even if the new name turns out to be unknown; the level then has
    // neither.
    destroyEnvironment();
    sEnvironmentParams* environment = cSingleton<cResourceProject>::mSingleton->getEnvironmentParams(mEnvironmentName);
    if (!environment)
    {
        cLogger::logInternal(eLogSeverity::AssetError, "Invalid env:%s", mEnvironmentName.c_str());
        return;
    }

    // The level owns the light that `setup` returns.
    mSun.reset(environment->setup(mWorld->mRenderWorld.get()));
    if (environment->skydomeModel.empty())
        return;

    cRenderResModel skydome(environment->skydomeModel);
    skydome.loadWithGeometry();
    // If the model doesn't load, the level keeps its sun and goes without a skydome.
    if (skydome.isLoaded())
    {
        mSkydome = std::make_unique<cRenderNodeModel>(mWorld->mRenderWorld.get(), skydome);
        mSkydome->setNodeFlags(h3dBgfx::SceneNodeFlags::SkipLightPass, true); // no shadow falls on it
    }
    // The offset may have been read or set while there was no skydome, so a new one has to be
    // given it here.
    setSkydomeOffsetZ(mSkydomeOffset);
}

void cLevel::destroyEnvironment()
{
    deleteSunRenderNode();
    mSkydome.reset();
}

void cLevel::deleteSunRenderNode()
{
    mSun.reset();
}

void cLevel::setSkydomeOffsetZ(float offset)
{
    mSkydomeOffset = offset;
    if (mSkydome)
        mSkydome->place({0.0f, 0.0f, offset});
}
