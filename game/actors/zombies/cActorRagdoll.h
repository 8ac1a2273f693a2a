#pragma once

#include "engine/world/cActorMesh.h"
#include "game/level/objects/cBuoyancy.h"

#include <random>

/// What is left of a zombie: its model on one tumbling body. The limbs are no bodies; they hang on springs and swing as
/// the body is jolted. It floats, can be flattened by a car, comes to rest, sinks into the ground and is gone.
class cActorRagdoll : public Zelk::cActorMesh
{
    CLASS_DECL2(cActorRagdoll, "cActorMesh")

public:
    // How the zombie looked; before `create`.
    void setTextureVarianceOffset(float offset) { mTextureVarianceOffset = offset; }
    void setHitFlash(float flash) { mHitFlash = flash; }

    void create(Zelk::cGameWorld* world) override;
    void update(float dt) override;
    void physicsUpdate(float dt) override;
    /// Also on the physics' thread: it only takes note, for the next `update`.
    void handleHit(cCollisionInfo& info, Zelk::cActor* other) override;

    void addForce(const Zelk::vec3& impulse); // at the centre of mass; nothing without a body

private:
    /// A limb's turn about one axis.
    struct sSwing
    {
        void advance(float jolt, float limit, float dt);

        float angle = 0.0f; // radians
        float speed = 0.0f; // radians a second
    };
    struct sRagdollPart
    {
        int mesh;
        Zelk::vec3 pivot;
        float limit; // radians, either way
        sSwing swingZ = {}, swingX = {};
    };

    void collectLimbs();
    void simulate(float dt);

    void updateMatrix(float dt);
    void updateParts();
    bool isUnderCar();
    void squash();

    std::vector<sRagdollPart> mParts;
    Zelk::vec3 mLocalVelocity; // at the last step of the physics
    std::minstd_rand mDice;    // its own: the physics' thread must not draw from the game's

    float mAge = 0.0f;                               // seconds
    float mSinkOffset = 0.0f;                        // of the model; 0 or below
    btTransform mPlace = btTransform::getIdentity(); // of the body, for as long as there was one

    Zelk::weak_ptr<Zelk::cActorMesh> mPressingCar; // has pushed it downwards since the last update
    cBuoyancy mBuoyancy;

    float mTextureVarianceOffset = 0.0f;
    float mHitFlash = 0.0f;
};
