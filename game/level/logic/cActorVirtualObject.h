#pragma once

#include "engine/render/cRenderNodeModel.h"
#include "engine/world/cActor.h"

#include <memory>
#include <string>

/// Base of the parts of a level's script that nobody sees or touches: timers, missions, messages. Only a world that
/// shows its logic has an icon for them.
class cActorVirtualObject : public Zelk::cActor
{
    CLASS_DECL2(cActorVirtualObject, "cActor")

public:
    explicit cActorVirtualObject(const char* iconFile = "") : mRenderFileName(iconFile) {}

    void create(Zelk::cGameWorld* world) override;
    void destroy() override { mEditorIcon.reset(); }
    void update(float dt) override;
    bool hasRenderNode(const Zelk::cRenderNode* node) const override { return node && node == mEditorIcon.get(); }

    const std::string& getRenderFileName() const { return mRenderFileName; }
    void setRenderFileName(const std::string& file) { mRenderFileName = file; } // of the icon, at the next `create`

private:
    std::unique_ptr<Zelk::cRenderNodeModel> mEditorIcon;
    std::string mRenderFileName;
};
