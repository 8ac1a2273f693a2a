#pragma once

#include "engine/physics/BulletRigidBody.h"
#include "engine/render/cRenderNodeModel.h"

#include <memory>
#include <optional>
#include <string>

namespace Zelk
{
class cGameWorld;
}
class cGameWorldHmap;

/// One piece of a `cMeshParticleSystem`: a small model that follows its body or, having none, moves by itself and stops
/// on the terrain.
class cMeshParticleEntry
{
public:
    /// Without a body when the physics file is not named, or not there.
    cMeshParticleEntry(float lifetime, const Zelk::vec3& position, const Zelk::quat& orientation, float scale,
                       const Zelk::cRenderResModel& model, const std::string& physicsName, Zelk::cGameWorld* world);

    Zelk::cRenderNodeModel* getRenderNode() { return mRenderNode ? &*mRenderNode : nullptr; } // none without its file
    Zelk::BulletRigidBody* getBody() const { return mBody.get(); }

    /// For one without a body. See `cMeshParticleSystem::emitParticleColor`.
    void toss(const Zelk::vec3& velocity, float spin, bool spreads);

    void prefetch() const;    // what `update` will need
    void update(float dt);    // moves and ages it
    void sink(float heights); // only the model
    float getTimeLeft() const { return mLifetime - mAge; }

private:
    void stepSimulation(float dt);
    void placeModel();

    float mLifetime; // seconds, as the next
    float mAge = 0.0f;
    float mScale;
    std::optional<float> mModelHeight; // before the scale; measured when it begins to sink
    Zelk::vec3 mDrawOffset;

    std::unique_ptr<Zelk::BulletRigidBody> mBody;
    std::optional<Zelk::cRenderNodeModel> mRenderNode;

    // Without a body.
    const cGameWorldHmap* mGround; // null: it falls for ever
    Zelk::vec3 mPosition;
    Zelk::vec3 mVelocity;
    Zelk::vec3 mAcceleration;
    Zelk::ypr mAngles;     // a slight tilt, and the spin about the vertical
    float mStretch = 1.0f; // of its width and depth
    bool mSpreads = false;
    bool mSpinning = false;
    bool mLanded = false;

    Zelk::vec3 mShownAt; // with this stretch: most pieces lie still for most of their life
    float mShownStretch = 0.0f;
};
