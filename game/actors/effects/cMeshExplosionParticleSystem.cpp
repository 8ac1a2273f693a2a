/*
 * Builds explosions from pools of cube models and a ring. The constructor launches the bursts;
 * each `update` then feeds continuous smoke and runs the pools through `animate`, which ages a
 * cube, lets the pool's own function move it, and sets its transform. Sparks add puffs to the
 * trail pool, so that pool comes after them. Burnt-out cubes stay in their pools, where
 * `reuseCube` finds them for smoke and trails.
 */
#include "game/actors/effects/cMeshExplosionParticleSystem.h"

#include "engine/core/random.h"
#include "engine/core/scalar.h"

using namespace Zelk;

namespace
{

// Shares of a life.
constexpr float GROWING = 0.1f;
constexpr float COOLING = 0.2f;
constexpr float FADING = 0.2f;

constexpr float START_ANGLE = 90.0f; // degrees, both ways
constexpr float TRAIL_GRAVITY = 1.0f;

constexpr int SHOWN = h3dBgfx::SceneNodeFlags::SkipRayQuery;

vec3 randomVector(float reach)
{
    return {randomSpread(reach), randomSpread(reach), randomSpread(reach)};
}

void tint(sExplosionParticle& cube, const vec3& color)
{
    cube.node->setInstanceParam(color.x, color.y, color.z, 1.0f);
}

/// Ages the living cubes, and lets `move` have each with how far its life has come. False when none lives.
template <class Move>
bool animate(std::vector<sExplosionParticle>& cubes, float life, float dt, Move move)
{
    bool alive = false;
    for (sExplosionParticle& cube : cubes)
    {
        if (cube.age > life)
            continue;
        // A cube still counts in the step in which it burns out, so false comes one update later.
        alive = true;
        cube.age += dt;
        // A life of 0 is over at once, without a division by 0.
        const float progress = life > 0.0f ? std::min(cube.age / life, 1.0f) : 1.0f;
        // `move` runs before the transform is set, so its result shows in the same frame. It may
        // add cubes to another pool but not to this one: a growing vector would leave `cube`
        // dangling.
        move(cube, progress);
        cube.rotation += cube.rotationSpeed * dt;

        // Full size holds between the first tenth and the last fifth of a life. Progress 0.05
        // gives half the scale, and so does 0.9, as 0.1 / 0.2.
        const float size = cube.scale * std::min({progress / GROWING, 1.0f, (1.0f - progress) / FADING});
        const vec3 angles = cube.rotation * RADIANS;
        cube.node->setTransform(cube.position, ypr{angles.x, angles.y, angles.z}, {size, size, size});
        if (cube.age > life)
            cube.node->show(false);
    }
    return alive;
}

const sExplosionDesc& getLook(const tExplosionDescs& looks, eExplosionParticleType::Enum type)
{
    // The cast turns a negative type into a huge one, which also falls back to Normal.
    return looks[size_t(type) < looks.size() ? type : eExplosionParticleType::Normal]; // levels may say anything
}

} // namespace

cMeshExplosionParticleSystem::cMeshExplosionParticleSystem(const vec3& position, eExplosionParticleType::Enum type)
    : mPosition(position), mLook(getLook(mDesc, type))
{
    if (!mLoadedTemplates)
        loadTemplates();
    mCubeModel.loadWithGeometry();
    mShockwaveModel.loadWithGeometry();

    // The mask is read here for the bursts, and below for the ring, so changing it touches only
    // later explosions. `leaveTrail` reads its own bit while the sparks fly.
    const auto burst = [this](ePart part, tCubes& cubes, const sExplosionDesc::sCubes& kind) {
        if (!(mEmitPart & part))
            return;
        for (int i = 0; i < kind.count; i++)
            launch(addCube(cubes), kind);
    };
    if (!mLook.continuousSmoke)
        burst(Smoke, mSmoke, mLook.smoke);
    burst(Debris, mDebris, mLook.debris);
    burst(Sparks, mSparks, mLook.sparks);
    if ((mEmitPart & Shockwave) && mLook.shockwaveCount > 0)
        createShockwave();
    // A step of no time gives the new cubes their place, at size 0, before the first real update.
    update(0.0f);
}

void cMeshExplosionParticleSystem::loadTemplates()
{
    mDesc = readExplosionDescs("particles/meshExplosion.json");
    mLoadedTemplates = true;
}

bool cMeshExplosionParticleSystem::update(float dt)
{
    bool alive = emitContinuousSmoke(dt);

    // The air slows smoke and debris down.
    alive |= animate(mSmoke, mLook.smoke.life, dt, [&](sExplosionParticle& puff, float progress) {
        cool(puff, progress);
        // The speed falls evenly to 0 over the life, so a puff covers about half of velocity times
        // life.
        puff.position += puff.velocity * ((1.0f - progress) * dt);
    });
    alive |= animate(mDebris, mLook.debris.life, dt, [&](sExplosionParticle& piece, float progress) {
        piece.position += piece.velocity * ((1.0f - progress) * dt);
        piece.velocity.y -= mLook.debris.gravity * dt;
    });
    alive |= animate(mSparks, mLook.sparks.life, dt, [&](sExplosionParticle& spark, float progress) {
        spark.position += spark.velocity * dt;
        spark.velocity.y -= mLook.sparks.gravity * dt;
        leaveTrail(spark, progress);
    });
    alive |= animate(mTrails, mLook.trails.life, dt, [&](sExplosionParticle& puff, float progress) {
        cool(puff, progress);
        puff.position += puff.velocity * dt;
        puff.velocity.y -= TRAIL_GRAVITY * dt;
    });
    // The ring comes first in this expression: the other way round, living cubes would keep it
    // from being updated.
    return updateShockwave(dt) || alive;
}

// --- cubes ----------------------------------------------------------------------------------------------------------

sExplosionParticle& cMeshExplosionParticleSystem::addCube(tCubes& cubes)
{
    // The reference holds only until another cube joins the same pool, as the vector may move its
    // contents.
    sExplosionParticle& cube = cubes.emplace_back();
    cube.node = std::make_unique<cRenderNodeModel>(nullptr, mCubeModel);
    cube.node->setDynamicBatching(true);
    return cube;
}

sExplosionParticle& cMeshExplosionParticleSystem::reuseCube(tCubes& cubes, float life)
{
    // The pool thus grows only to the largest number alive together: at 10 puffs a second that
    // live 2 seconds, about 20.
    const auto spent = std::ranges::find_if(cubes, [&](const sExplosionParticle& cube) { return cube.age >= life; });
    return spent != cubes.end() ? *spent : addCube(cubes);
}

void cMeshExplosionParticleSystem::launch(sExplosionParticle& cube, const sExplosionDesc::sCubes& kind) const
{
    cube.position = mPosition;
    cube.velocity = {randomSpread(kind.sideSpeed), randomFloat(kind.minUpSpeed, kind.maxUpSpeed),
                     randomSpread(kind.sideSpeed)};
    ignite(cube, kind);
}

void cMeshExplosionParticleSystem::ignite(sExplosionParticle& cube, const sExplosionDesc::sCubes& kind) const
{
    // A reused cube arrives old, hidden and cooled, so all of this is set anew. Position and
    // velocity are up to the caller.
    cube.age = 0.0f;
    cube.rotation = randomVector(START_ANGLE);
    cube.rotationSpeed = randomVector(kind.rotationSpeed);
    cube.scale = randomFloat(kind.minScale, kind.maxScale);
    cube.trailCount = 0;
    cube.node->setNodeFlags(SHOWN, true);
    tint(cube, mLook.getGlowColor());
}

bool cMeshExplosionParticleSystem::emitContinuousSmoke(float dt)
{
    if (!mLook.continuousSmoke || !mEmitting)
        return false;
    // At a rate of 30 a frame of 0.05 seconds makes 1.5 puffs due: one starts now and 0.5 is kept.
    // A long frame may start several together.
    for (mSmokeDue += mLook.smokeRate * dt; mSmokeDue >= 1.0f; mSmokeDue -= 1.0f)
        launch(reuseCube(mSmoke, mLook.smoke.life), mLook.smoke);
    // True even when no puff was due, so a fire does not end in a gap between puffs.
    return true;
}

void cMeshExplosionParticleSystem::leaveTrail(sExplosionParticle& spark, float progress)
{
    // With 10 puffs per spark, progress 0.35 makes 3 due. A spark that had left 1 then leaves a
    // single puff and counts 3: those missed in a long frame are not made up.
    const int due = int(progress * mLook.puffsPerSpark);
    if (spark.age >= mLook.trailTime || spark.trailCount >= due || !(mEmitPart & SparkTrails))
        return;
    spark.trailCount = due;

    sExplosionParticle& puff = reuseCube(mTrails, mLook.trails.life);
    puff.position = spark.position;
    puff.velocity = {};
    ignite(puff, mLook.trails);
}

void cMeshExplosionParticleSystem::cool(sExplosionParticle& cube, float progress) const
{
    // Halfway through the cooling, at progress 0.1, the colour is an even mix of both.
    tint(cube, mix(mLook.getGlowColor(), mLook.getBaseColor(), std::min(progress / COOLING, 1.0f)));
}

// --- the ring -------------------------------------------------------------------------------------------------------

void cMeshExplosionParticleSystem::createShockwave()
{
    mShockwave = std::make_unique<cRenderNodeModel>(nullptr, mShockwaveModel);
    mShockwave->setNodeFlags(SHOWN, true);
    mShockwaveMaterial = cRenderResMaterial("");
    mShockwave->setMaterial(mShockwaveMaterial);
}

bool cMeshExplosionParticleSystem::updateShockwave(float dt)
{
    mShockwaveTime += dt;
    // Dropping the ring first also keeps a life of 0 away from the division below.
    if (mShockwaveTime >= mLook.shockwaveLife)
        mShockwave.reset();
    if (!mShockwave)
        return false;

    mShockwave->place(mPosition, {}, mLook.shockwaveGrowth * mShockwaveTime);
    // At half its life this is 2.5, at nine tenths 0.5, so the ring starts to fade only in the
    // last fifth.
    const float opacity = (1.0f - mShockwaveTime / mLook.shockwaveLife) / FADING; // far above 1 while it is young
    mShockwaveMaterial.setUniform("diffuseColor", 1.0f, 1.0f, 1.0f, opacity, /*create*/ true);
    return true;
}
