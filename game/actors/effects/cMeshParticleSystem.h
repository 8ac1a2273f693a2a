#pragma once

#include "game/actors/effects/cMeshParticleEntry.h"

#include <vector>

/// A kind of piece.
struct cMeshParticleType
{
    Zelk::cRenderResModel model; // held, so that it isn't read again for every burst
    std::string physicsName;     // empty: never a body
    int id = 0;
    float scale = 1.0f;
};

/// Solid things with a short life: debris, wheels off a wreck, casings, dust. Its owner names the kinds, emits pieces
/// of them, and updates it every frame. It must go, or be cleaned up, before its world does.
///
/// A kind that nobody has added is not emitted. Lifetimes are seconds.
class cMeshParticleSystem
{
public:
    explicit cMeshParticleSystem(Zelk::cGameWorld* world) : mWorld(world) {}

    void addType(int id, const std::string& modelName, const std::string& physicsName, float scale);
    const cMeshParticleType* getTypeByID(int id) const; // the first with that id, or null

    // Pieces that tumble on their bodies; without one they stand still. The first two also get in the car's way, the
    // third never comes to rest.
    void emitParticle(const Zelk::vec3& position, const Zelk::vec3& velocity, int type, float lifetime);
    void emitParticle(const Zelk::vec3& position, const Zelk::quat& orientation, const Zelk::vec3& velocity,
                      const Zelk::vec3& angularVelocity, int type, float lifetime);
    void emitParticle(const Zelk::vec3& position, const Zelk::vec3& velocity, const Zelk::vec3& angularVelocity,
                      int type, float lifetime);

    /// A tinted piece. Without a body it falls by itself, turning from the angle `spin` on unless that is 0, and stays
    /// where it lands; one that `spreads` runs out there like a puddle.
    void emitParticleColor(const Zelk::vec3& position, const Zelk::vec3& velocity, const Zelk::vec3& angularVelocity,
                           const Zelk::vec3& color, int type, float lifetime, bool withBody, bool spreads, float spin);

    /// A piece of no kind. It is the system's, until its life is over.
    cMeshParticleEntry* emitUserParticle(const std::string& modelName, const std::string& physicsName,
                                         const Zelk::vec3& position, const Zelk::quat& orientation,
                                         const Zelk::vec3& velocity, const Zelk::vec3& angularVelocity, float lifetime);

    void update(float dt);
    void cleanUp() { mPieces.clear(); } // the kinds stay

    float mFadeTime = 0.0f; // the last seconds of a piece's life, in which it sinks into the ground

private:
    cMeshParticleEntry& addPiece(const cMeshParticleType& type, const Zelk::vec3& position,
                                 const Zelk::quat& orientation, float lifetime, bool withBody);

    Zelk::cGameWorld* mWorld;
    std::vector<cMeshParticleType> mTypes;
    std::vector<std::unique_ptr<cMeshParticleEntry>> mPieces; // oldest first
};
