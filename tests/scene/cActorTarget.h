#pragma once

#include "engine/world/cActorMesh.h"

/// Something loose that stands in the way. It counts once it has been knocked over.
class cActorTarget : public Zelk::cActorMesh
{
    CLASS_DECL2(cActorTarget, "cActorMesh")

public:
    void update(float dt) override;

    bool hasFallen() const { return mFallen; }

protected:
    virtual void fall();

private:
    bool mFallen = false;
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
