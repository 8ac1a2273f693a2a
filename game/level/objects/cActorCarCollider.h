#pragma once

#include "engine/render/cRenderNodeModel.h"
#include "engine/world/cActor.h"
#include "game/level/objects/cCarBox.h"

#include <optional>

/// An invisible box that stops the player's car and nothing else.
class cActorCarCollider : public Zelk::cActor
{
    CLASS_DECL2(cActorCarCollider, "cActor")

public:
    void create(Zelk::cGameWorld* world) override;
    void destroy() override;
    void update(float dt) override;
    bool hasRenderNode(const Zelk::cRenderNode* node) const override { return node && node == mEditorIcon.get(); }

    // The box follows all of these at once.
    void setPosition(const Zelk::vec3& position) override;
    void setOrientation(const Zelk::quat& orientation) override;
    void setScale(float scale) override;
    virtual void setScaleMod(const Zelk::vec3& factors);
    virtual Zelk::vec3 getScaleMod() const { return mScaleMod; }

    // An editor sees the icon, not the box.
    void createDebugRender() {}
    void updateDebugRender() {}

private:
    void recreateCollider();
    btTransform getTransform() const;

    Zelk::vec3 mScaleMod = {2.0f, 2.0f, 2.0f}; // times the scale: twice the edges of the box
    std::optional<cCarBox> mBox;               // while it is in a world
    std::unique_ptr<Zelk::cRenderNodeModel> mEditorIcon;
};
