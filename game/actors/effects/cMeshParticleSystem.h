#pragma once

#include "game/actors/effects/cMeshParticleEntry.h"

#include <deque>
#include <vector>

/// A kind of piece.
struct cMeshParticleType
{
    Zelk::cRenderResModel model; // held, so that it isn't read again for every burst
    std::string physicsName;     // empty: never a body
    int id = 0;
    float scale = 1.0f;
    size_t maxSpares = 0;
    std::vector<std::unique_ptr<cMeshParticleEntry>> spares; // out of sight, without a body, for the next burst
};

/// Solid things with a short life: debris, wheels off a wreck, casings, dust. Its owner names the kinds, emits pieces
/// of them, and updates it every frame. It must go before its world does; without spares, cleaning up is enough.
///
/// A kind that nobody has added is not emitted. Lifetimes are seconds.
class cMeshParticleSystem
{
public:
    explicit cMeshParticleSystem(Zelk::cGameWorld* world) : mWorld(world) {}

    /// So many pieces without a body are made at once and used again and again: for what comes in large bursts.
    void addType(int id, const std::string& modelName, const std::string& physicsName, float scale, size_t spares = 0);
    cMeshParticleType* getTypeByID(int id); // the first with that id, or null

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
    void cleanUp(); // the kinds stay

    float mFadeTime = 0.0f; // the last seconds of a piece's life, in which it sinks into the ground

private:
    struct sPiece
    {
        std::unique_ptr<cMeshParticleEntry> entry;
        cMeshParticleType* kind; // whose spare it may become; null: it has a body
    };

    cMeshParticleEntry& addPiece(const cMeshParticleType& type, const Zelk::vec3& position,
                                 const Zelk::quat& orientation, float lifetime);
    cMeshParticleEntry& addPieceWithoutBody(cMeshParticleType& type, const Zelk::vec3& position, float lifetime);
    static void addSpare(cMeshParticleType& type, std::unique_ptr<cMeshParticleEntry> piece);
    static void retire(sPiece& piece); // among the spares, while its kind has room for it

    Zelk::cGameWorld* mWorld;
    std::deque<cMeshParticleType> mTypes; // pieces know their place
    std::vector<sPiece> mPieces;          // oldest first
};
