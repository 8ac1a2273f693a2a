#pragma once

#include "engine/world/cActorMesh.h"

/// Keeps one of the lightmapper's decals on the ground below it, turned along its x axis. Itself it is not seen.
/// No level has one yet.
class cActorDecalProjector : public Zelk::cActorMesh
{
    CLASS_DECL2(cActorDecalProjector, "cActorMesh")

public:
    cActorDecalProjector();

    void create(Zelk::cGameWorld* world) override;
    void destroy() override;
    void update(float dt) override;
    void setRenderNodeTransform() override;

    const std::string& getDecalTemplate() const { return mDecalTemplate; }
    void setDecalTemplate(const std::string& name) { mDecalTemplate = name; } // counts at the next `create`

private:
    void placeDecal(bool onGround);

    std::string mDecalTemplate;
    int mDecal; // among the lightmapper's, if it has the template
};
