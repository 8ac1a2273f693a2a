#pragma once

#include "engine/world/cActor.h"
#include "game/level/nodes/cNode.h"
#include "game/level/nodes/cNode_Actor_Property.h"

class cNodeTemplate_Actor;
class cNode_ScriptLink;

/// An actor of the level. Its template gives the class and the usual values, the node what is special about this one.
/// The actor belongs to the world; once it is gone, `create` makes a new one.
class cNode_Actor : public cNode
{
public:
    cNode_Actor(cLevel* level, uint32_t templateId) : cNode(level, templateId) {}

    eNodeType::Enum getType() const override { return eNodeType::Actor; }
    const cNodeTemplate_Actor* getActorTemplate() const; // or null

    /// Makes the actor, sets it up and wires it; one that still lives is only reset. Without `addToWorld` nobody owns
    /// the new actor: the caller takes it from `getActor`.
    void create(bool addToWorld);
    void create() override { create(true); }
    void destroy() override;
    void updateTransform() override;
    Zelk::cActor* getActor() const { return mActor.get(); } // or null

    // The node's own values; those of the template are not among them. They count when the actor is made.
    const char* getPropertyValue(std::string_view name, const char* fallback) const;
    void setProperty(std::string_view name, std::string_view value);
    void removeProperty(std::string_view name);
    const tNodeProperties& getProperties() const { return mProperties; }

    // A cube of one metre unless the actor is a `cActorMesh`.
    void getWorldBB(Zelk::vec3& center, Zelk::vec3& size) const override;
    void getLocalBB(Zelk::vec3& center, Zelk::vec3& size) const override;
    bool hasRenderNode(const Zelk::cRenderNode* node) const override { return mActor && mActor->hasRenderNode(node); }

    std::vector<int> mLinkIDs; // of the links that begin or end here: positions in the level's node list

private:
    void place(Zelk::cActor& actor) const;
    void bindLinks(Zelk::cActor& actor) const;
    static void bindLink(Zelk::cActor& actor, const cNode_ScriptLink& link, const cNode_Actor& target);

    Zelk::weak_ptr<Zelk::cActor> mActor;
    tNodeProperties mProperties;
};
