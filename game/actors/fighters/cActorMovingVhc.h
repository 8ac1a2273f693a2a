#pragma once

#include "engine/core/scalar.h"
#include "game/level/objects/cActorDestroyable.h"

namespace Zelk
{
class cRenderNodePyro;
}
struct sRect;

/// A destroyable that moves itself by a few arcade rules instead of the physics: it has a heading and a speed, follows
/// the ground, and keeps clear of others by circles and boxes seen from above. That is cheap enough for hundreds.
///
/// Zombies, people and AI vehicles derive from it. They steer through the four inputs or the heading, and say in
/// `handleCollision` what is in their way.
class cActorMovingVhc : public cActorDestroyable
{
    CLASS_DECL2(cActorMovingVhc, "cActorDestroyable")

public:
    cActorMovingVhc();
    ~cActorMovingVhc() override;

    void create(Zelk::cGameWorld* world) override;
    void destroy() override;
    void update(float dt) override; // instead of the destroyable's

    void setPosition(const Zelk::vec3& position) override; // model and body follow in the next update
    /// Only headings towards -Z come out as they go in; the others are mirrored, and no rotation at all faces -Z.
    void setOrientation(const Zelk::quat& orientation) override;
    float getVelocityVector(Zelk::vec3& direction) const override; // below 0 when it backs up
    const btTransform& getTransform() const { return mTransform; }
    Zelk::vec3 getForward() const;
    Zelk::vec3 getSideways() const; // its +X
    float getHeading() const { return mHeading; }

    void snapToGroundAtCreate() { mSnapToGround = true; }
    virtual void squished() {} // a vehicle has rolled over it

    float getMaxVelocity() const { return mMaxVelocity; }
    void setMaxVelocity(float speed) { mMaxVelocity = speed; }
    float getAcceleration() const { return mAcceleration; }
    void setAcceleration(float acceleration) { mAcceleration = acceleration; }
    float getTurnSpeed() const { return mTurnSpeed; }
    void setTurnSpeed(float rate) { mTurnSpeed = rate; }

protected:
    // The steps of an update, in their order.
    virtual void drive(float dt);
    virtual void handleCollision(float dt) {}
    void handleImpulseCollision(float dt); // shoves loose things aside
    void updateRenderNode();
    void placeBody();
    virtual void updatePhysicsLOD(float dt) {} // makes or drops the body

    // For `handleCollision`: each pushes a circle out of something and answers whether they touched. Another mover
    // gives way by half.
    bool collideToCircle(Zelk::vec3& position, float radius, cActorMovingVhc* other, float otherRadius);
    static bool collideToAABB(Zelk::vec3& position, float radius, const sRect& footprint);
    static bool collideToObb(Zelk::vec3& position, float radius, const cActorDestroyable* other);

    // Two exhausts.
    void createSmokeParticles(const std::string& effect);
    void updateSmokeParticles(float dt);

    // Its world as `getHmapWorld` and `getGameplayWorld` tell it, which are too slow to ask in every frame.
    cGameWorldHmap* mLand = nullptr;
    cGameWorldZoduzoruzi* mRun = nullptr;

    // Inputs. Accelerating wins over braking, left over right.
    bool mAccelerate = false;
    bool mBrake = false; // and then reverse
    bool mTurnLeft = false;
    bool mTurnRight = false;

    float mMaxVelocity = 7.0f;     // metres a second, both ways
    float mAcceleration = 10.0f;   // metres a second squared
    float mTurnSpeed = 1.7f;       // radians a second
    float mSpeedMultiplier = 1.0f; // on the way that it covers

    btTransform mTransform = btTransform::getIdentity(); // its rotation is the heading of the last `updateRenderNode`
    float mHeading = 0.0f;
    float mSpeed = 0.0f;

    bool mFollowGround = true;
    bool mSnapToGround = false;   // at the next `create`
    float mVerticalOffset = 0.0f; // below 0 while the model rises out of the ground

    float mContactRadius = 1.0f;      // against what it attacks
    bool mBlockedAhead = false;       // `collideToCircle` met somebody in front
    bool mPreferOrientedBox = true;   // against cars and colliders
    bool mDestroyedAsVirtual = false; // it was dead before it was created

    float mSmokeSideOffset = 0.0f;
    float mSmokeForwardOffset = 0.0f;

private:
    void standOnGround();
    float getGroundHeight(const Zelk::vec3& point) const;
    void changeSpeed(float dt);
    void followGround(Zelk::vec3& position, float dt);

    bool mMeasureGroundOffset = true; // at the next `create`
    float mGroundOffset = 0.0f;       // of the origin above the ground
    float mFallSpeed = 0.0f;
    float mRiseSpeed;           // metres a second; each has its own
    float mImpulseTimer = 0.0f; // seconds since it last shoved
    std::unique_ptr<Zelk::cRenderNodePyro> mSmoke[2];
};
