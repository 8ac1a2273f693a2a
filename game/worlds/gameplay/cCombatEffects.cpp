/*
 * Keeps the short-lived effects of a fight: bullet trails, lightning between two actors, and small
 * pieces that fly and fall. Callers only start an effect; `update` then carries all of them on and
 * drops trails and lightning that are over. Trails and charges live in lists here, while the
 * pieces belong to `mMeshParticles` and are told apart by their index in `PIECE_TYPES`. Most of
 * the piece effects go through `emitDrop`, and differ in where the drops start, how fast they fly
 * and whether they spread on the ground.
 */
#include "game/worlds/gameplay/cCombatEffects.h"

#include "engine/world/cActorMesh.h"
#include "game/actors/effects/cBulletTrail.h"
#include "game/actors/effects/cMeshParticleSystem.h"
#include "game/actors/effects/cTeslaRenderer.h"
#include "game/actors/effects/scatter.h"
#include "game/worlds/gameplay/cGameWorldZoduzoruzi.h"

using namespace Zelk;

namespace
{

// Model and physics body of one sort of piece, with the arguments that `addType` gets for it.
struct sPieceType
{
    const char* model;
    const char* body;
    float scale = 1.0f;
    size_t spares = 0;
};

constexpr size_t SPARE_DROPS = 1500; // what a blast draws from a crowd of a hundred

/// By `eGameWorldMeshParticles`.
constexpr sPieceType PIECE_TYPES[] = {
    {"particles/voxel.h3d", "particles/voxel.xml", 0.35f, SPARE_DROPS},
    {"particles/shell.h3d", "particles/voxel.xml"},
    {"particles/shotgun_shell.h3d", "particles/voxel.xml"},
    {"models/Resources/box_small_part_1.h3d", "models/Resources/box_small_part_1.xml"},
    {"models/Resources/box_small_part_2.h3d", "models/Resources/box_small_part_2.xml"},
    {"models/Resources/box_small_part_3.h3d", "models/Resources/box_small_part_3.xml"},
    {"models/Resources/box_small_part_4.h3d", "models/Resources/box_small_part_4.xml"},
    {"models/Resources/box_large_part_1.h3d", "models/Resources/box_large_part_1.xml"},
    {"models/Resources/box_large_part_2.h3d", "models/Resources/box_large_part_2.xml"},
    {"models/Resources/box_large_part_3.h3d", "models/Resources/box_large_part_3.xml"},
    {"models/Resources/box_large_part_4.h3d", "models/Resources/box_large_part_4.xml"},
};

constexpr int LIGHTNING_QUADS = 100; // 24 beams
constexpr float SINK_TIME = 2.0f;    // seconds
constexpr float SPARK_LIFE = 3.0f, DUST_LIFE = 2.0f, CASING_LIFE = 3.5f, PUDDLE_LIFE = 5.0f;
constexpr vec3 SPIT_COLOR = {0.0f, 1.0f, 0.0f}, UNTINTED = {1.0f, 1.0f, 1.0f};

/// Along a direction, but never downwards and often more steeply up.
vec3 randomSpray(const vec3& direction, float slowest, float fastest)
{
    // With an upward part of 0.5 and a speed of 8, the rise is 4, then multiplied by 1 to 3: 4 to
    // 12. A direction that points down gives a rise of 0, so the piece leaves level.
    const vec3 velocity = direction * randomFloat(slowest, fastest);
    return {velocity.x, std::max(velocity.y, 0.0f) * randomFloat(1.0f, 3.0f), velocity.z};
}

vec3 randomPointInBox(const vec3& size, const vec3& center)
{
    // `size` is the full edge, hence the half: an edge of 2 around 5 gives 4 to 6.
    return center + vec3{randomSpread(size.x), randomSpread(size.y), randomSpread(size.z)} * 0.5f;
}

} // namespace

cCombatEffects::cCombatEffects(cGameWorldZoduzoruzi& world)
    : mWorld(world), mTeslaRenderer(std::make_unique<cTeslaRenderer>(LIGHTNING_QUADS)),
      mMeshParticles(std::make_unique<cMeshParticleSystem>(&world))
{
    mMeshParticles->mFadeTime = SINK_TIME;
    // The row number becomes the type's ID, and the emitting methods pass enum values as IDs. A
    // row put in or moved without the same change in the enum would give every later effect the
    // wrong model.
    for (int id = 0; const sPieceType& type : PIECE_TYPES)
        mMeshParticles->addType(id++, type.model, type.body, type.scale, type.spares);
}

// Defined here, where the classes behind the `unique_ptr` members are complete, as their deletion
// requires.
cCombatEffects::~cCombatEffects() = default;

void cCombatEffects::update(float dt)
{
    // Only the pieces are scaled here: at a time scale of 0.5 a `dt` of 0.02 moves them by 0.01,
    // while trails and charges use `dt` as it comes.
    mMeshParticles->update(dt * mWorld.mTimeScale);
    updateTrails(dt);
    handleElectricCharges(dt);
}

void cCombatEffects::clear()
{
    mBulletTrails.clear();
    mElectricCharges.clear();
    mMeshParticles->cleanUp();
}

// --- trails ---------------------------------------------------------------------------------------------------------

float cCombatEffects::addBulletTrail(const vec3& start, const vec3& end, const vec3& color)
{
    // The list owns the trail before `create` runs. The result is whatever `create` answers.
    return mBulletTrails.emplace_back(std::make_unique<cBulletTrail>())->create(&mWorld, start, end, color);
}

void cCombatEffects::updateTrails(float dt)
{
    for (const auto& trail : mBulletTrails)
        trail->update(dt);
    // Removed in a second pass, because erasing inside the loop would invalidate its iterators.
    std::erase_if(mBulletTrails, [](const auto& trail) { return trail->isFinished(); });
}

// --- lightning ------------------------------------------------------------------------------------------------------

void cCombatEffects::createElectricCharge(cActorMesh* from, cActorMesh* to, float seconds)
{
    // A pair counts as the same in either order. Striking it again sets the time anew, even to a
    // shorter one, and adds no second beam: with 0.4 seconds left, a new charge of 1 leaves 1.
    const auto known = std::ranges::find_if(mElectricCharges, [&](const cElectricCharge& charge) {
        const cActorMesh *a = charge.from.get(), *b = charge.to.get();
        return (a == from && b == to) || (a == to && b == from);
    });
    if (known != mElectricCharges.end())
        known->time = seconds;
    else
        mElectricCharges.push_back({from, to, seconds});
}

// Lets a beam go on when a ragdoll takes the zombie's place, with its remaining time unchanged.
// The zombie is found by address, so call this while the charges still point to it.
void cCombatEffects::findAndReplaceChargedZombie(const cActorMesh* zombie, cActorMesh* ragdoll)
{
    for (cElectricCharge& charge : mElectricCharges)
    {
        if (charge.from.get() == zombie)
            charge.from = ragdoll;
        else if (charge.to.get() == zombie)
            charge.to = ragdoll;
    }
}

void cCombatEffects::handleElectricCharges(float dt)
{
    for (cElectricCharge& charge : mElectricCharges)
        charge.time -= dt;
    // Must come before the drawing below, which asks both ends for their positions without another
    // check for null.
    std::erase_if(mElectricCharges,
                  [](const cElectricCharge& charge) { return charge.time <= 0.0f || !charge.from || !charge.to; });

    // The lines are handed over anew in each frame, and the begin and end calls are made even
    // without a charge.
    mTeslaRenderer->beginUpdate(dt);
    for (const cElectricCharge& charge : mElectricCharges)
        mTeslaRenderer->addLine(charge.from->getPosition(), charge.to->getPosition());
    mTeslaRenderer->endUpdate();
}

// --- flying pieces --------------------------------------------------------------------------------------------------

void cCombatEffects::meshParticleSpark(int count, const vec3& color, const vec3& position, const vec3& direction,
                                       bool spreadsOnGround)
{
    constexpr float FASTEST = 8.0f;
    // The slowest speed is 0, so some drops barely leave the spot while others shoot off.
    for (int i = 0; i < count; i++)
        emitDrop(position, randomSpray(direction, 0.0f, FASTEST), color, SPARK_LIFE, spreadsOnGround);
}

void cCombatEffects::meshParticleBulletDust(int count, const vec3& position, const vec3& color)
{
    constexpr float CLEARANCE = 0.1f; // metres
    constexpr float OUTWARDS = 3.0f, SLOWEST_RISE = 5.0f, FASTEST_RISE = 9.0f;

    vec3 origin = position;
    // Asks for the ground at the hit's own height, so a hit under a bridge isn't lifted onto it.
    // On ground at 2 m, a hit at 2 starts from 2.1, and one at 3 stays there.
    origin.y = std::max(position.y, mWorld.getGroundHeight(position.x, position.y, position.z) + CLEARANCE);
    for (int i = 0; i < count; i++)
    {
        const vec3 reach = {randomSpread(OUTWARDS), randomFloat(SLOWEST_RISE, FASTEST_RISE), randomSpread(OUTWARDS)};
        emitDrop(origin, randomFountain(reach), color, DUST_LIFE, false);
    }
}

void cCombatEffects::meshParticleShellCasing(const vec3& baseVelocity, const vec3& position, const vec3& direction,
                                             eGameWorldMeshParticles::Enum type)
{
    constexpr float SLOWEST = 2.0f, FASTEST = 8.0f;

    // Used twice: added to `baseVelocity` for the flight, and alone as the next argument, so the
    // shooter's own motion doesn't count there.
    const vec3 ejection = randomSpray(direction, SLOWEST, FASTEST);
    // Rounding can push a unit vector's part slightly past 1, for which `acos` gives NaN; hence
    // the clamp. The angle is 0 for a direction along x and pi for the opposite one.
    const float spin = std::acos(std::clamp(direction.x, -1.0f, 1.0f));
    mMeshParticles->emitParticleColor(position, baseVelocity + ejection, ejection, UNTINTED, type, CASING_LIFE, false,
                                      false, spin);
}

void cCombatEffects::meshParticleZombieSquish(const vec3& size, const vec3& center)
{
    constexpr int DROPS = 15;
    constexpr float CARRIED_ALONG = 0.5f, RISE = 2.0f;

    // Half the player's velocity: at 20 m/s the drops fly along at 10 and rise at 2. All share
    // this velocity, and only their starting points differ.
    const vec3 velocity = mWorld.getPlayerVelocity() * CARRIED_ALONG + Y_AXIS * RISE;
    for (int i = 0; i < DROPS; i++)
        emitDrop(randomPointInBox(size, center), velocity, BLOOD_COLOR, PUDDLE_LIFE, true);
}

void cCombatEffects::meshParticleBlood(const vec3& size, const vec3& center, const vec3& blowVelocity)
{
    constexpr int DROPS = 9;
    constexpr float CARRIED_ALONG = 0.3f, RISE = 4.0f, SHADES = 0.05f;

    const vec3 velocity = blowVelocity * CARRIED_ALONG + Y_AXIS * RISE;
    for (int i = 0; i < DROPS; i++)
    {
        // Drawn for each drop. One factor of 0.95 to 1.05 scales all three channels, which changes
        // the brightness but not the hue.
        const vec3 color = BLOOD_COLOR * (1.0f + randomSpread(SHADES));
        emitDrop(randomPointInBox(size, center), velocity, color, PUDDLE_LIFE, true);
    }
}

void cCombatEffects::meshParticleSplash(const vec3& position)
{
    constexpr int DROPS = 4;
    constexpr vec3 REACH = {3.0f, 6.0f, 3.0f};

    // Unlike blood, these drops don't spread on the ground.
    for (int i = 0; i < DROPS; i++)
        emitDrop(position, randomFountain(REACH), SPIT_COLOR, PUDDLE_LIFE, false);
}

/// The parts begin as the whole box.
void cCombatEffects::meshParticleBox(bool large, const vec3& position, const quat& orientation)
{
    constexpr int PARTS = 4;
    constexpr float LIFE = 5.0f; // seconds

    // Needs the four parts of a box to follow each other in the enum as in the table, where rows 3
    // to 6 are the small box and 7 to 10 the large.
    const int first = large ? eGameWorldMeshParticles::LargeBoxPart : eGameWorldMeshParticles::SmallBoxPart;
    // All four start at the same place, turned alike and without a velocity.
    for (int part = first; part < first + PARTS; part++)
        mMeshParticles->emitParticle(position, orientation, {}, {}, part, LIFE);
}

cMeshParticleEntry* cCombatEffects::addUserMeshParticle(const std::string& model, const std::string& physics,
                                                        const vec3& position, const quat& orientation,
                                                        const vec3& velocity, const vec3& angularVelocity, float life)
{
    // Names its files directly, so the model needs no row in `PIECE_TYPES`.
    return mMeshParticles->emitUserParticle(model, physics, position, orientation, velocity, angularVelocity, life);
}

void cCombatEffects::emitDrop(const vec3& position, const vec3& velocity, const vec3& color, float life,
                              bool spreadsOnGround)
{
    // A drop is a `Voxel` with the spin left at 0; what varies is passed in.
    mMeshParticles->emitParticleColor(position, velocity, {}, color, eGameWorldMeshParticles::Voxel, life, false,
                                      spreadsOnGround, 0.0f);
}
