#pragma once

#include "game/level/objects/cActorDestroyable.h"

/// Scenery that moves on the spot: one of its meshes turns, like the sails of a windmill, or the whole model loops a
/// range of an animation, or both.
class cActorAnimatedMesh : public cActorDestroyable
{
    CLASS_DECL2(cActorAnimatedMesh, "cActorDestroyable")

public:
    cActorAnimatedMesh();

    void create(Zelk::cGameWorld* world) override;
    void update(float dt) override;

    const std::string& getSubMesh() const { return mSubMeshName; }
    void setSubMesh(const std::string& namePart) { mSubMeshName = namePart; }
    float getRotateSpeed() const { return mRotateSpeed; }
    void setRotateSpeed(float rate) { mRotateSpeed = rate; }
    int getAxisId() const { return mAxisId; }
    void setAxisId(int axis) { mAxisId = axis; }

    const std::string& getAnimationFilename() const { return mAnimationFilename; }
    void setAnimationFilename(const std::string& file) { mAnimationFilename = file; } // counts at the next `create`
    float getAnimationStart() const { return mAnimationStart; }
    void setAnimationStart(float frame) { mAnimationTime = mAnimationStart = frame; }
    float getAnimationEnd() const { return mAnimationEnd; }
    void setAnimationEnd(float frame) { mAnimationEnd = frame; }
    float getAnimationSpeed() const { return mAnimationSpeed; }
    void setAnimationSpeed(float rate) { mAnimationSpeed = rate; }

private:
    int findSubMesh() const; // the first with that name; 0: none
    void playClip(float dt);
    void turn(int mesh, float dt);

    std::string mSubMeshName = "nopenope"; // a part of its name
    int mAxisId = 0;                       // x, y, z; about any other it doesn't turn
    float mRotateSpeed = 1.0f;             // radians a second
    float mAngle;                          // each begins at its own, so that neighbours don't turn in step

    std::string mAnimationFilename;
    float mAnimationStart = 0.0f;  // frames
    float mAnimationEnd = 24.0f;   // frames
    float mAnimationTime = 0.0f;   // frames
    float mAnimationSpeed = 24.0f; // frames a second
};
