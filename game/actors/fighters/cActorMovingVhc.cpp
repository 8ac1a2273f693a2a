#include "game/actors/fighters/cActorMovingVhc.h"

#include "engine/core/cClassInfo.h"
#include "engine/core/random.h"
#include "engine/physics/btmath.h"
#include "engine/render/cRenderNodePyro.h"
#include "engine/render/loadResource.h"
#include "game/actors/effects/cMeshParticleSystem.h"
#include "game/actors/fighters/flatCollision.h"
#include "game/level/objects/reach.h"
#include "game/worlds/gameplay/cGameWorldZoduzoruzi.h"

using namespace Zelk;

namespace
{

constexpr int USUAL_HEALTH = 100;
constexpr float VIEW_MARGIN = 1.0f; // metres

// Metres a second squared.
constexpr float BRAKING = 10.0f;
constexpr float REVERSING = 4.0f;
constexpr float COASTING = 25.0f;
constexpr float GRAVITY = 15.0f;

constexpr float SHOVE_INTERVAL = 0.3f;  // seconds
constexpr float SHOVE_REACH = 0.9f;     // metres
constexpr float SHOVE_SPEED = 5.0f;     // metres a second
constexpr float HARDEST_SHOVE = 250.0f; // newton seconds, for what is heavier than a barrel

constexpr float ONE_STOREY = 4.0f;  // metres: who is further above or below is not in the way
constexpr float SAME_SPOT = 0.001f; // metres: too near to tell which way is apart
constexpr float AHEAD = 0.8f;       // the cosine of 37 degrees

constexpr float SMOKING_SPEED = 2.5f; // metres a second

} // namespace

void cActorMovingVhc::registerClass()
{
    using T = cActorMovingVhc;
    cClassInfo& info = addClass();
    info.property("MaxVelocity", &T::getMaxVelocity, &T::setMaxVelocity).setGroup("Movement");
    info.property("Acceleration", &T::getAcceleration, &T::setAcceleration).setGroup("Movement");
    info.property("TurnSpeed", &T::getTurnSpeed, &T::setTurnSpeed).setGroup("Movement");
}

cActorMovingVhc::cActorMovingVhc() : mRiseSpeed(randomFloat(5.0f, 7.0f))
{
    setHealth(USUAL_HEALTH);
    mNonWalkableArea = true;
}

cActorMovingVhc::~cActorMovingVhc() = default;

// --- life -----------------------------------------------------------------------------------------------------------

void cActorMovingVhc::create(cGameWorld* world)
{
    cActorDestroyable::create(world);
    mLand = getHmapWorld();
    mRun = getGameplayWorld();

    if (std::exchange(mSnapToGround, false))
        standOnGround();
    if (std::exchange(mMeasureGroundOffset, false))
    {
        const float soles = getWorldBoundingBoxCenter().y - 0.5f * getWorldBoundingBoxSize().y;
        mGroundOffset = mPosition.y - getGroundHeight({mPosition.x, soles, mPosition.z});
    }

    if (mBody)
        mBody->setKinematic();
    if (mRun)
        mAnimateOnlyInView = !mRun->mSleepers.isVirtualizationEnabled(); // elsewhere all who are awake are seen
}

void cActorMovingVhc::standOnGround()
{
    const float aboveSoles = (0.5f * getLocalBoundingBoxSize().y - getLocalBoundingBoxCenter().y) * getModelScale();
    setPosition({mPosition.x, getGroundHeight(mPosition) + aboveSoles, mPosition.z});
    setRenderNodeTransform();
    setBonePosOri();
}

float cActorMovingVhc::getGroundHeight(const vec3& point) const
{
    return mLand ? mLand->getGroundHeight(point.x, point.y, point.z) : 0.0f;
}

void cActorMovingVhc::destroy()
{
    cActorDestroyable::destroy();
    for (auto& smoke : mSmoke)
        smoke.reset();
    mLand = nullptr;
    mRun = nullptr;
}

void cActorMovingVhc::update(float dt)
{
    if (!mReferencesDone)
        checkActorRefs();
    if (!mAnimateOnlyInView || mRun->mView.isInCameraFrustum(mPosition, mBoundingRadius, VIEW_MARGIN))
        mAnimation.update(dt);
    mVerticalOffset = moveTowards(mVerticalOffset, 0.0f, mRiseSpeed * dt);

    drive(dt);
    handleCollision(dt);
    handleImpulseCollision(dt);
    updateRenderNode();
    placeBody();
    if (mDebris)
        mDebris->update(dt);

    if (mHealth == 0)
    {
        if (mDestroyedAsVirtual)
            imDestroyedVirtual();
        else
            imDestroyed();
        mHealth = DESTROYED;
    }
    if (mRun && mRun->mSleepers.isVirtualizationEnabled())
        checkVirtuality();
    updatePhysicsLOD(dt);
}

// --- place ----------------------------------------------------------------------------------------------------------

void cActorMovingVhc::setPosition(const vec3& position)
{
    mPosition = position;
    mTransform.setOrigin(toBullet(position));
}

void cActorMovingVhc::setOrientation(const quat& orientation)
{
    cActorMesh::setOrientation(orientation);
    const quat& q = orientation;
    const float sine = 2.0f * (q.x * q.z - q.w * q.y) / dot(q, q);
    mHeading = std::abs(sine) < 1.0f ? PI + std::asin(sine) : std::copysign(HALF_PI, sine);
}

float cActorMovingVhc::getVelocityVector(vec3& direction) const
{
    direction = getForward();
    return mSpeed;
}

vec3 cActorMovingVhc::getForward() const
{
    return toEngine(mTransform.getBasis().getColumn(2));
}

vec3 cActorMovingVhc::getSideways() const
{
    return toEngine(mTransform.getBasis().getColumn(0));
}

// --- the steps of an update -----------------------------------------------------------------------------------------

void cActorMovingVhc::drive(float dt)
{
    changeSpeed(dt);
    if (mTurnLeft || mTurnRight)
        mHeading += (mTurnLeft ? mTurnSpeed : -mTurnSpeed) * dt;
    if (mHeading > PI)
        mHeading -= TWO_PI;

    vec3 position = toEngine(mTransform.getOrigin()) + directionOf(mHeading) * (mSpeed * mSpeedMultiplier * dt);
    if (mFollowGround)
        followGround(position, dt);
    mTransform.setOrigin(toBullet(position));
}

void cActorMovingVhc::changeSpeed(float dt)
{
    if (mAccelerate)
        mSpeed = std::min(mSpeed + mAcceleration * dt, mMaxVelocity);
    else if (!mBrake)
        mSpeed = moveTowards(mSpeed, 0.0f, COASTING * dt);
    else if (mSpeed > 0.0f)
        mSpeed -= BRAKING * dt;
    else
        mSpeed = std::max(mSpeed - REVERSING * dt, -mMaxVelocity);
}

void cActorMovingVhc::followGround(vec3& position, float dt)
{
    const float standing = getGroundHeight(position - Y_AXIS * mGroundOffset) + mGroundOffset;
    if (position.y > standing)
    {
        mFallSpeed -= GRAVITY * dt;
        position.y += mFallSpeed * dt;
    }
    if (position.y <= standing)
    {
        position.y = standing;
        mFallSpeed = 0.0f;
    }
}

void cActorMovingVhc::handleImpulseCollision(float dt)
{
    if (mImpulseTimer < SHOVE_INTERVAL)
    {
        mImpulseTimer += dt;
        return;
    }
    if (mBody) // that shoves by itself
        return;
    mImpulseTimer = 0.0f;
    if (!mLand)
        return;

    const vec3 position = toEngine(mTransform.getOrigin());
    for (const cActorDestroyable* thing : mLand->mLooseDestroyables)
    {
        const vec3 away = flat(thing->getPosition() - position);
        if (lengthSquared(away) >= reachSquared(thing->getBoundingRadius(), SHOVE_REACH))
            continue;
        BulletRigidBody* body = thing->getBone();
        if (!body || thing->isCarried() || length(away) < SAME_SPOT)
            continue;
        body->applyImpulseAtPos(toBullet(normalized(away) * std::min(SHOVE_SPEED * body->getMass(), HARDEST_SHOVE)),
                                {0.0f, 0.0f, 0.0f});
        body->wake();
    }
}

void cActorMovingVhc::updateRenderNode()
{
    mPosition = toEngine(mTransform.getOrigin());
    if (!mRenderNode)
        return;

    const vec3 forward = directionOf(mHeading);
    mTransform.getBasis().setValue(forward.z, 0.0f, forward.x, 0.0f, 1.0f, 0.0f, -forward.x, 0.0f, forward.z);
    matrix4 matrix = toModelMatrix(mTransform, getModelScale());
    placeShadow(matrix.m, 1.0f);
    matrix.m[13] += mVerticalOffset;
    mRenderNode->setTransformMatrix(matrix.m);
}

void cActorMovingVhc::placeBody()
{
    if (!mBody)
        return;
    mBody->disableDeactivation();
    // Both, and in this order: the body then has no speed of its own, and walking up to a car is no crash.
    mBody->setMatrix(mTransform);
    mBody->setMatrixNow(mTransform);
}

// --- keeping clear --------------------------------------------------------------------------------------------------

bool cActorMovingVhc::collideToCircle(vec3& position, float radius, cActorMovingVhc* other, float otherRadius)
{
    const vec3 towards = other->mPosition - position;
    const float reach = radius + otherRadius, squared = lengthSquared(flat(towards));
    if (squared >= square(reach) || squared <= square(SAME_SPOT) || std::abs(towards.y) > ONE_STOREY)
        return false;

    const float distance = std::sqrt(squared);
    const vec3 direction = flat(towards) / distance, step = direction * (0.5f * (reach - distance));
    position -= step;
    other->setPosition(other->mPosition + step);
    if (dot(direction, getForward()) > AHEAD)
        mBlockedAhead = true;
    return true;
}

bool cActorMovingVhc::collideToAABB(vec3& position, float radius, const sRect& footprint)
{
    vec2 center = {position.x, position.z};
    if (!resolveCollision(center, radius, footprint))
        return false;
    position = {center.x, position.y, center.y};
    return true;
}

bool cActorMovingVhc::collideToObb(vec3& position, float radius, const cActorDestroyable* other)
{
    const BulletRigidBody* body = other->getBone();
    if (!body)
        return false;

    const btTransform place = body->getMatrix();
    const vec3 half = other->getBoxSize() * 0.5f;
    vec3 local = toEngine(btPointToLocalSpace(place, toBullet(position)));
    if (!resolveCollision(local, radius, sBox{other->getBoxCenter() - half, other->getBoxCenter() + half}))
        return false;

    const btVector3 outside = place * toBullet(local);
    position = {outside.x(), position.y, outside.z()};
    return true;
}

// --- exhausts -------------------------------------------------------------------------------------------------------

void cActorMovingVhc::createSmokeParticles(const std::string& effect)
{
    const auto particles = loadResource<cRenderResPyro>(effect);
    const auto material = loadResource<cRenderResMaterial>("particle.material");
    for (auto& smoke : mSmoke)
    {
        smoke = std::make_unique<cRenderNodePyro>(mWorld->mRenderWorld.get(), particles, "", material);
        smoke->setEmitting(false);
    }
}

void cActorMovingVhc::updateSmokeParticles(float dt)
{
    const vec3 between = mPosition + getForward() * mSmokeForwardOffset, aside = getSideways() * mSmokeSideOffset;
    for (const auto& [smoke, place] : {std::pair{mSmoke[0].get(), between - aside}, {mSmoke[1].get(), between + aside}})
    {
        if (!smoke)
            continue;
        smoke->place(place);
        smoke->setEmitting(mSpeed > SMOKING_SPEED);
        smoke->update(dt);
    }
}
