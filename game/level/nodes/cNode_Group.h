#pragma once

#include "engine/render/cRenderNodeModel.h"
#include "game/level/nodes/cNode.h"

#include <memory>
#include <vector>

/// Nodes that an editor selects as one, by a handle that floats above them. Moving the group moves the handle alone.
class cNode_Group : public cNode
{
public:
    cNode_Group(cLevel* level, const std::vector<Zelk::shared_ptr<cNode>>& members, uint32_t templateId);

    eNodeType::Enum getType() const override { return eNodeType::Group; }

    const std::vector<Zelk::weak_ptr<cNode>>& getMembers() const { return mMembers; }
    bool empty() const; // no member is in a level any more
    void replaceNode(const cNode* oldNode, cNode* newNode);

    void create() override;
    void destroy() override { mEditorModel.reset(); }
    void refreshPosition(); // on top of the members
    void updateTransform() override;

    void getWorldBB(Zelk::vec3& center, Zelk::vec3& size) const override;
    void getLocalBB(Zelk::vec3& center, Zelk::vec3& size) const override;
    bool hasRenderNode(const Zelk::cRenderNode* node) const override { return node && node == mEditorModel.get(); }

private:
    std::vector<Zelk::weak_ptr<cNode>> mMembers;
    std::unique_ptr<Zelk::cRenderNodeModel> mEditorModel;
};
