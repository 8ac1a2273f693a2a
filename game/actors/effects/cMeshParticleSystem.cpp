/*
 * Keeps the list of living pieces and runs each from birth to end. Emitting finds the kind, makes
 * an entry or takes a spare, begins its life, then hands its motion either to a physics body or to
 * the entry itself. `update` ages the pieces in order, lets them sink in their last seconds and
 * closes the gaps that ended ones leave. Only pieces emitted without a body remember their kind,
 * and only these return to its spares; the rest are destroyed.
 */
#include "game/actors/effects/cMeshParticleSystem.h"

#include "engine/physics/PhysicsWorld.h"
#include "engine/physics/btmath.h"
#include "engine/physics/cPhysicsMeshManager.h"
#include "platform/memory/prefetch.h"

#include <algorithm>

using namespace Zelk;

namespace
{

// Neither mask names `Debris`, the group `launch` puts every body in, so pieces don't ask to
// collide with each other.
constexpr uint16_t MEETS_SCENERY = eCollisionGroup::Default | eCollisionGroup::Scenery;
constexpr uint16_t MEETS_CARS_TOO = MEETS_SCENERY | eCollisionGroup::Vehicle;
constexpr float SWEEP_THRESHOLD = 0.1f;                // metres
constexpr float SWEEP_RADIUS = 0.2f;                   // metres
constexpr vec3 OUT_OF_SIGHT = {0.0f, -10000.0f, 0.0f}; // spares are moved anyway when they are used; flags would cost

void launch(BulletRigidBody& body, const vec3& velocity, const vec3& angularVelocity, uint16_t mask)
{
    body.setLinearVelocity(toBullet(velocity));
    body.setAngularVelocity(toBullet(angularVelocity));
    body.setCollisionFiltering(eCollisionGroup::Debris, mask);
}

/// For what is small and fast: it neither passes through the ground nor slides far on it.
void launchSwept(BulletRigidBody& body, const vec3& velocity, const vec3& angularVelocity)
{
    // Sweeping costs more than a plain step, so the threshold leaves slow pieces out: at 60 steps
    // a second, 0.1 m a step is 6 m/s.
    launch(body, velocity, angularVelocity, MEETS_SCENERY);
    body.setCCDParams(SWEEP_THRESHOLD, SWEEP_RADIUS);
    body.setFriction(1.0f);
    body.wake();
}

/// From 1 to 1.5, so that a heap doesn't sink as one.
float getSinkingPace(size_t index)
{
    // The fraction scatters neighbours over the range: index 0 gives 1.0, index 1 gives 1.135,
    // index 2 gives 1.27, index 3 gives 1.406 and index 4 falls back to 1.041.
    const float halves = float(index) * 28.2704f;
    return 1.0f + 0.5f * (halves - std::floor(halves));
}

} // namespace

void cMeshParticleSystem::addType(int id, const std::string& modelName, const std::string& physicsName, float scale,
                                  size_t spares)
{
    // Growing a deque at its end leaves the earlier kinds where they are, so the `kind` pointers
    // of living pieces stay valid when kinds are added later.
    mTypes.push_back({cRenderResModel(modelName), physicsName, id, scale, spares, {}});
    if (!physicsName.empty())
        cSingleton<cPhysicsMeshManager>::mSingleton->loadMesh(physicsName.c_str(), 1.0f, false);

    cMeshParticleType& type = mTypes.back();
    // The stock is filled to the same number that `retire` later tops it up to.
    while (type.spares.size() < spares)
        addSpare(type, std::make_unique<cMeshParticleEntry>(type.model, scale, mWorld));
}

cMeshParticleType* cMeshParticleSystem::getTypeByID(int id)
{
    const auto type = std::ranges::find(mTypes, id, &cMeshParticleType::id);
    return type != mTypes.end() ? &*type : nullptr;
}

void cMeshParticleSystem::emitParticle(const vec3& position, const vec3& velocity, int type, float lifetime)
{
    emitParticle(position, quat(), velocity, {}, type, lifetime);
}

void cMeshParticleSystem::emitParticle(const vec3& position, const quat& orientation, const vec3& velocity,
                                       const vec3& angularVelocity, int type, float lifetime)
{
    const cMeshParticleType* kind = getTypeByID(type);
    if (!kind)
        return;
    // The piece is in the list and ages whether or not it got a body; without one there is just
    // nothing to launch.
    if (BulletRigidBody* body = addPiece(*kind, position, orientation, lifetime).getBody())
        launch(*body, velocity, angularVelocity, MEETS_CARS_TOO);
}

void cMeshParticleSystem::emitParticle(const vec3& position, const vec3& velocity, const vec3& angularVelocity,
                                       int type, float lifetime)
{
    const cMeshParticleType* kind = getTypeByID(type);
    if (!kind)
        return;
    if (BulletRigidBody* body = addPiece(*kind, position, {}, lifetime).getBody())
    {
        launch(*body, velocity, angularVelocity, MEETS_SCENERY);
        // Bullet puts a body to sleep once it has been slow for a while; this one is simulated
        // until its piece is destroyed.
        body->disableDeactivation();
    }
}

void cMeshParticleSystem::emitParticleColor(const vec3& position, const vec3& velocity, const vec3& angularVelocity,
                                            const vec3& color, int type, float lifetime, bool withBody, bool spreads,
                                            float spin)
{
    cMeshParticleType* kind = getTypeByID(type);
    if (!kind)
        return;

    // `withBody` is only a wish. If the physics file is missing, the new piece has no body and is
    // tossed below like the others, but it has no kind and so never becomes a spare.
    cMeshParticleEntry& piece =
        withBody ? addPiece(*kind, position, {}, lifetime) : addPieceWithoutBody(*kind, position, lifetime);
    // Set for each emission, because a spare comes back with the tint of its last life.
    if (cRenderNodeModel* model = piece.getRenderNode())
        model->setInstanceParam(color.x, color.y, color.z, 1.0f);
    if (BulletRigidBody* body = piece.getBody())
        launchSwept(*body, velocity, angularVelocity);
    else
        piece.toss(velocity, spin, spreads);
}

cMeshParticleEntry* cMeshParticleSystem::emitUserParticle(const std::string& modelName, const std::string& physicsName,
                                                          const vec3& position, const quat& orientation,
                                                          const vec3& velocity, const vec3& angularVelocity,
                                                          float lifetime)
{
    // A local will do: `addPiece` stores no kind with the piece, so the list keeps no pointer to
    // it after the return.
    cMeshParticleType kind;
    kind.model = cRenderResModel(modelName);
    kind.physicsName = physicsName;
    cMeshParticleEntry& piece = addPiece(kind, position, orientation, lifetime);
    if (BulletRigidBody* body = piece.getBody())
        launchSwept(*body, velocity, angularVelocity);
    // The entry lives on the heap, so the pointer survives growth and reordering of the list. It
    // ends with the `update` that finds the lifetime used up, or with `cleanUp`.
    return &piece;
}

cMeshParticleEntry& cMeshParticleSystem::addPiece(const cMeshParticleType& type, const vec3& position,
                                                  const quat& orientation, float lifetime)
{
    auto piece = std::make_unique<cMeshParticleEntry>(type.model, type.scale, mWorld);
    // `begin` comes first, since it alone is told the position; `addBody` gets just the
    // orientation.
    piece->begin(lifetime, position);
    piece->addBody(*mWorld, type.physicsName, orientation);
    mPieces.push_back({std::move(piece), nullptr});
    return *mPieces.back().entry;
}

cMeshParticleEntry& cMeshParticleSystem::addPieceWithoutBody(cMeshParticleType& type, const vec3& position,
                                                             float lifetime)
{
    std::unique_ptr<cMeshParticleEntry> piece;
    // The stock is no upper limit. With 10 spares, a burst of 15 makes 5 more; when all have
    // ended, 10 go back and 5 are destroyed.
    if (type.spares.empty())
    {
        piece = std::make_unique<cMeshParticleEntry>(type.model, type.scale, mWorld);
    }
    else
    {
        piece = std::move(type.spares.back());
        type.spares.pop_back();
    }
    piece->begin(lifetime, position);
    mPieces.push_back({std::move(piece), &type});
    return *mPieces.back().entry;
}

void cMeshParticleSystem::addSpare(cMeshParticleType& type, std::unique_ptr<cMeshParticleEntry> piece)
{
    if (cRenderNodeModel* model = piece->getRenderNode())
        model->place(OUT_OF_SIGHT);
    type.spares.push_back(std::move(piece));
}

// Afterwards the entry is either moved away, leaving null, or still owned by the slot. Callers
// must therefore drop the slot without using its entry again.
void cMeshParticleSystem::retire(sPiece& piece)
{
    if (piece.kind && piece.kind->spares.size() < piece.kind->maxSpares)
        addSpare(*piece.kind, std::move(piece.entry));
}

void cMeshParticleSystem::cleanUp()
{
    std::ranges::for_each(mPieces, retire);
    mPieces.clear();
}

void cMeshParticleSystem::update(float dt)
{
    size_t kept = 0;
    for (size_t i = 0; i < mPieces.size(); i++)
    {
        // Two stages: the entry itself is fetched two steps ahead, and one step ahead, when it
        // should have arrived, it is read to fetch what it points to. Pieces ahead of `i` have not
        // been retired yet, so their entries are not null.
        if (i + 2 * PREFETCH_STEP < mPieces.size())
        {
            prefetch(mPieces[i + 2 * PREFETCH_STEP].entry.get(), sizeof(cMeshParticleEntry));
            mPieces[i + PREFETCH_STEP].entry->prefetch();
        }
        cMeshParticleEntry& piece = *mPieces[i].entry;
        piece.update(dt);
        if (piece.getTimeLeft() <= 0.0f)
        {
            retire(mPieces[i]);
            continue;
        }
        // Time left is above 0 here, so `mFadeTime` is too and the division holds; with a fade
        // time of 0 pieces vanish without sinking. The steps add up to about one height times the
        // pace: over 2 s with frames of 0.1 s, 20 steps of 0.05.
        if (piece.getTimeLeft() < mFadeTime)
            piece.sink(getSinkingPace(kept) * dt / mFadeTime);
        // Living pieces move down over the ended ones and keep their order. With A, B, C and B
        // ended, C swaps into slot 1, and the resize below drops slot 2 with whatever B left
        // there.
        std::swap(mPieces[kept++], mPieces[i]);
    }
    mPieces.resize(kept);
}
