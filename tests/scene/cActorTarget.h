#pragma once

#include "engine/render/cRenderResource.h"
#include "engine/world/cActorMesh.h"

/// Something loose that stands in the way, and counts once it has been knocked over. With an effect it doesn't just
/// fall over: it blows up.
class cActorTarget : public Zelk::cActorMesh
{
    CLASS_DECL2(cActorTarget, "cActorMesh")

public:
    void create(Zelk::cGameWorld* world) override;
    void update(float dt) override;

protected:
    virtual void fall();
    bool mFallen = false;

private:
    void explode(const Zelk::vec3& place);
    void blowAway(const Zelk::vec3& blast);

    std::string mEffectFilename;
    Zelk::cRenderResPyro mEffect; // kept loaded, or the first explosion would have to wait for it
};

/// A zombie that shambles about, towards the car when that is near.
class cActorWalker : public cActorTarget
{
    CLASS_DECL2(cActorWalker, "cActorTarget")

public:
    void create(Zelk::cGameWorld* world) override;
    void update(float dt) override;

protected:
    void fall() override;

private:
    void walk(float dt);

    std::string mAnimationFilename;
    float mHeading = 0.0f;  // radians
    float mAnimTime = 0.0f; // frames
};
