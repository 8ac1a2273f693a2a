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
    cMeshParticleEntry(const Zelk::cRenderResModel& model, float scale, Zelk::cGameWorld* world);

    /// Begins a life; again and again, as long as it has no body. Then it is given one, or tossed.
    void begin(float lifetime, const Zelk::vec3& position);
    /// It still has none when the physics file is not named, or not there.
    void addBody(Zelk::cGameWorld& world, const std::string& physicsName, const Zelk::quat& orientation);
    /// See `cMeshParticleSystem::emitParticleColor`.
    void toss(const Zelk::vec3& velocity, float spin, bool spreads);

    Zelk::cRenderNodeModel* getRenderNode() { return mRenderNode ? &*mRenderNode : nullptr; } // none without its file
    Zelk::BulletRigidBody* getBody() const { return mBody.get(); }

    void prefetch() const;    // what `update` will need
    void update(float dt);    // moves and ages it
    void sink(float heights); // only the model
    float getTimeLeft() const { return mLife.length - mLife.age; }

private:
    void stepSimulation(float dt);
    void placeModel();

    struct sLife
    {
        float length = 0.0f; // seconds
        float age = 0.0f;    // seconds
        Zelk::vec3 drawOffset;

        // Without a body.
        Zelk::vec3 position;
        Zelk::vec3 velocity;
        Zelk::vec3 acceleration;
        Zelk::ypr angles;     // a slight tilt, and the spin about the vertical
        float stretch = 1.0f; // of its width and depth
        bool spreads = false;
        bool spinning = false;
        bool landed = false;

        Zelk::vec3 shownAt; // with this stretch: most pieces lie still for most of their life
        float shownStretch = 0.0f;
    };

    sLife mLife;
    float mScale;
    std::optional<float> mModelHeight; // before the scale; measured when it begins to sink
    std::unique_ptr<Zelk::BulletRigidBody> mBody;
    std::optional<Zelk::cRenderNodeModel> mRenderNode;
    const cGameWorldHmap* mGround; // null: without a body it falls for ever
};
