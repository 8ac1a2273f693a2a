/*
 * Watches loose physics bodies and counts each one once, when it is pushed fast enough. update
 * compares the body's speed with a threshold and calls the virtual fall, which plays a sound or,
 * for a target with an effect, sets off an explosion that throws its neighbours. Those may then
 * pass the threshold in their own update, so explosions can spread. Walkers steer their body by
 * hand until they fall, then leave it to the physics. The tallies and the prey's position live in
 * cTown, which has to be their world.
 */
#include "tests/scene/cActorTarget.h"

#include "engine/core/cClassInfo.h"
#include "engine/physics/btmath.h"
#include "engine/world/cActorParticle.h"
#include "game/audio/cSoundMgr.h"
#include "tests/scene/cTown.h"

using namespace Zelk;

static constexpr float FALL_SPEED = 2.5f;   // metres per second; slower pushes only shift things
static constexpr float BLAST_RADIUS = 8.0f; // metres
static constexpr float BLAST_SPEED = 16.0f; // of what lies next to it
static constexpr float WALK_SPEED = 0.8f;
static constexpr float TURN_SPEED = 1.5f;   // radians per second
static constexpr float SIGHT = 25.0f;       // metres
static constexpr float WALK_FRAMES = 30.0f; // the clip "walk" lies at the start of every file
static constexpr float FRAMES_A_SECOND = 30.0f;

void cActorTarget::registerClass()
{
    addClass().property("EffectFilename", &cActorTarget::mEffectFilename);
}

void cActorTarget::create(cGameWorld* world)
{
    cActorMesh::create(world);
    if (mEffectFilename.empty())
        return;
    mEffect = cRenderResPyro(mEffectFilename);
    mEffect.loadFromFile();
}

void cActorTarget::update(float dt)
{
    cActorMesh::update(dt);
    // Speed decides, not tilt: a thing that tips over slowly doesn't count.
    if (mFallen || mBody->getLinearVelocity().length() < FALL_SPEED)
        return;
    mFallen = true;
    fall();
}

void cActorTarget::fall()
{
    static_cast<cTown*>(mWorld)->mTargetsDown++;
    const vec3 place = toEngine(mBody->getMatrix().getOrigin());
    if (mEffect)
        explode(place);
    else
        cSingleton<cSoundMgr>::mSingleton->playSound(eSoundTypes::ContainerDestroyed, place);
}

void cActorTarget::explode(const vec3& place)
{
    auto* fire = new cActorParticle;
    fire->setEffectFilename(mEffectFilename);
    fire->setPosition(place);
    fire->setRemoveOnFinish(true);
    mWorld->addActor(fire);
    cSingleton<cSoundMgr>::mSingleton->playSound(eSoundTypes::Explosion, place);

    removeFromWorld();

    // The cast picks out targets and walkers; the car is neither and feels no blast.
    for (const shared_ptr<cActor>& actor : mWorld->mActors)
        if (auto* other = dynamic_cast<cActorTarget*>(actor.get()); other && other != this)
            other->blowAway(place);
}

void cActorTarget::blowAway(const vec3& blast)
{
    const btVector3 way = mBody->getMatrix().getOrigin() - toBullet(blast);
    const float strength = 1.0f - way.length() / BLAST_RADIUS;
    if (strength <= 0.0f)
        return;
    mBody->wake();
    // Replaces the old velocity. At 4 m the strength is 0.5, which makes about 9.8 m/s with the
    // upward part; beyond about 7 m the push stays under FALL_SPEED.
    mBody->setLinearVelocity((way.normalized() + btVector3(0.0f, 0.7f, 0.0f)) * (strength * BLAST_SPEED));
}

// --- zombies --------------------------------------------------------------------------------------------------------

void cActorWalker::registerClass()
{
    addClass().property("AnimationFilename", &cActorWalker::mAnimationFilename);
}

void cActorWalker::create(cGameWorld* world)
{
    cActorTarget::create(world);
    mRenderNode->setupAnimStage(0, cRenderResAnimation(mAnimationFilename), 0, "", false);
    const vec3 forward = mOrientation * vec3{0.0f, 0.0f, 1.0f};
    mHeading = std::atan2(forward.x, forward.z);
    mAnimTime = mHeading * WALK_FRAMES; // everyone in a step of his own
}

void cActorWalker::update(float dt)
{
    cActorTarget::update(dt);
    // Tested after the base update, so a walker that falls in this frame isn't set upright again.
    if (!mFallen)
        walk(dt);
}

void cActorWalker::walk(float dt)
{
    const btTransform place = mBody->getMatrixNow();
    const vec3 way = static_cast<cTown*>(mWorld)->mPrey - toEngine(place.getOrigin());
    // Out of sight the goal stays one radian ahead, so the walker keeps circling, with a radius of
    // 0.8 / 1.5, about half a metre.
    const float wanted = length(way) < SIGHT ? std::atan2(way.x, way.z) : mHeading + 1.0f;
    // Takes the shorter way round: from 3 to -3 radians the difference of -6 becomes 0.28.
    const float turn = std::remainder(wanted - mHeading, 6.2831853f);
    mHeading += std::clamp(turn, -TURN_SPEED * dt, TURN_SPEED * dt);

    mBody->wake();
    mBody->setMatrixNow(btTransform(btQuaternion({0.0f, 1.0f, 0.0f}, mHeading), place.getOrigin()));
    // The vertical speed is kept, or walking would cancel the pull of gravity in each frame.
    mBody->setLinearVelocity(
        {std::sin(mHeading) * WALK_SPEED, mBody->getLinearVelocity().y(), std::cos(mHeading) * WALK_SPEED});
    mBody->setAngularVelocity({0.0f, 0.0f, 0.0f});

    mAnimTime = std::fmod(mAnimTime + dt * FRAMES_A_SECOND, WALK_FRAMES);
    mRenderNode->setAnimParams(0, mAnimTime, 1.0f);
    mRenderNode->update(h3dBgfx::ModelUpdateFlags::Animation);
}

// Doesn't call the base version, so a walker counts as a zombie and not as a target, and doesn't
// explode.
void cActorWalker::fall()
{
    static_cast<cTown*>(mWorld)->mZombiesDown++;
    cSingleton<cSoundMgr>::mSingleton->playSound(eSoundTypes::ZombieDeath, toEngine(mBody->getMatrix().getOrigin()));
}
