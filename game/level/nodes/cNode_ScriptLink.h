#pragma once

#include "engine/render/cRenderNodeModel.h"
#include "game/level/nodes/cNode.h"

#include <memory>
#include <string>

/// One line of a level's script: an event of the source's actor calls an action of the target's. The source wires it
/// when it makes its actor. A world that shows its logic draws the link as a red rod.
class cNode_ScriptLink : public cNode
{
public:
    cNode_ScriptLink(cLevel* level, cNode* source, cNode* target, uint32_t uid);

    eNodeType::Enum getType() const override { return eNodeType::ScriptLink; }

    // The ends; one that is gone is null, and lies at the origin.
    cNode* getSource() const { return mSource.get(); }
    cNode* getTarget() const { return mTarget.get(); }
    Zelk::vec3 getSourcePos() const { return mSource ? mSource->getPosition() : Zelk::vec3(); }
    Zelk::vec3 getTargetPos() const { return mTarget ? mTarget->getPosition() : Zelk::vec3(); }
    bool empty() const { return !isInLevel(getSource()) || !isInLevel(getTarget()); }
    void replaceNode(const cNode* oldNode, cNode* newNode);
    void swapNodes(); // forgets event and action, which belonged to the other ends

    void create() override;
    void destroy() override { mPrism.reset(); }

    // It lies between its ends, and nowhere else.
    void setPosition(const Zelk::vec3& position, bool update) override {}
    void setOrientation(const Zelk::quat& orientation, bool update) override {}
    void setScale(float scale, bool update) override {}
    void refreshPosition();
    void updateTransform() override;

    void getWorldBB(Zelk::vec3& center, Zelk::vec3& size) const override;
    void getLocalBB(Zelk::vec3& center, Zelk::vec3& size) const override;
    bool hasRenderNode(const Zelk::cRenderNode* node) const override { return node && node == mPrism.get(); }

    std::string mEvent; // or an actor link of the source's class, which then refers to the target
    std::string mAction;
    std::string mParam;  // handed to the action
    float mDelay = 0.0f; // seconds
    bool mOneShot = true;

private:
    Zelk::weak_ptr<cNode> mSource;
    Zelk::weak_ptr<cNode> mTarget;
    std::unique_ptr<Zelk::cRenderNodeModel> mPrism;
};
