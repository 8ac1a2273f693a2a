#pragma once

#include "engine/render/cRenderNodeModel.h"
#include "game/level/nodes/cNode.h"

#include <memory>

/// A model that only stands there.
class cNode_Mesh : public cNode
{
public:
    cNode_Mesh(cLevel* level, uint32_t templateId) : cNode(level, templateId) {}

    eNodeType::Enum getType() const override { return eNodeType::Mesh; }

    void create() override;
    void destroy() override { mRenderNode.reset(); }
    void updateTransform() override;

    // Without a model the outputs stay as they are.
    void getWorldBB(Zelk::vec3& center, Zelk::vec3& size) const override;
    void getLocalBB(Zelk::vec3& center, Zelk::vec3& size) const override;
    bool hasRenderNode(const Zelk::cRenderNode* node) const override { return node && node == mRenderNode.get(); }

private:
    std::unique_ptr<Zelk::cRenderNodeModel> mRenderNode;
};
