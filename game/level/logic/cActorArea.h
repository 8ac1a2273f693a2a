#pragma once

#include "engine/render/cRenderNodeModel.h"
#include "engine/world/cActor.h"

#include <memory>
#include <string>

/// A rectangle on the ground, along the world's axes, with neither body nor events. Spawners derive from it, and others
/// refer to it. Its sides measure the scale times the x and z of "ScaleMod".
class cActorArea : public Zelk::cActor
{
    CLASS_DECL2(cActorArea, "cActor")

public:
    void create(Zelk::cGameWorld* world) override;
    void destroy() override;

    /// Both corners are at the actor's height.
    void getArea(Zelk::vec3& min, Zelk::vec3& max) const;

    void setPosition(const Zelk::vec3& position) override;
    void setOrientation(const Zelk::quat& orientation) override {}
    void setScale(float scale) override;
    Zelk::vec3 getScaleMod() const { return mScaleMod; }
    void setScaleMod(const Zelk::vec3& factors);

    void setRenderNodeTransform();
    bool hasRenderNode(const Zelk::cRenderNode* node) const override { return node && node == mAreaIcon.get(); }

protected:
    // For the editor.
    std::string mAreaModelFile = "editor/models/area_cube.h3d";
    std::string mIconFile = "editor/models/spawner.h3d";

private:
    std::unique_ptr<Zelk::cRenderNodeModel> mAreaModel;
    std::unique_ptr<Zelk::cRenderNodeModel> mAreaIcon;
    Zelk::vec3 mScaleMod = {1.0f, 1.0f, 1.0f};
};
