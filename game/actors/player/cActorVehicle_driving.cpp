#include "game/actors/player/cActorVehicle.h"

#include "engine/core/scalar.h"
#include "engine/physics/btmath.h"
#include "engine/physics/vehicle/BulletVehicle.h"
#include "game/worlds/cGameWorldHmap.h"

using namespace Zelk;

static const btVector3 CENTER_OF_MASS(0.0f, 0.0f, 0.0f);

/// Of the chassis, in the world.
struct sAxes
{
    explicit sAxes(const btTransform& chassis)
        : left(chassis.getBasis().getColumn(0)), up(chassis.getBasis().getColumn(1)),
          forward(chassis.getBasis().getColumn(2))
    {}

    btVector3 left, up, forward;
};

// --- controls -------------------------------------------------------------------------------------------------------

void cActorVehicle::setThrottle(float throttle)
{
    mVehicle->setThrottle(throttle);
}

void cActorVehicle::setBrake(float brake)
{
    constexpr float PRESSED = 0.99f, RELEASED = 0.001f;
    mVehicle->setBrake(brake);
    if (brake > PRESSED)
        mBraking = true;
    else if (brake < RELEASED)
        mBraking = false;
}

void cActorVehicle::setSteerAngle(float angle)
{
    mVehicle->setSteerAngle(angle);
}

float cActorVehicle::getSteerAngle() const
{
    return mVehicle->getSteerAngle();
}

void cActorVehicle::wakeUp()
{
    getBone()->wake();
}

void cActorVehicle::setStopped(bool stopped)
{
    mVehicle->mStopped = stopped;
}

void cActorVehicle::setWheelHeightSmoothing(bool on)
{
    if (mVehicle)
        mVehicle->setWheelHeightSmoothing(on);
}

void cActorVehicle::setExtraAirResistance(float factor)
{
    if (mVehicle)
        mVehicle->mExtraAirFactor = factor;
}

void cActorVehicle::setExtraSlip(int wheel, float factor)
{
    if (mVehicle && wheel >= 0 && wheel < std::ssize(mVehicle->mExtraSlipFactors))
        mVehicle->mExtraSlipFactors[wheel] = factor;
}

void cActorVehicle::resetExtraSlip()
{
    if (mVehicle)
        std::ranges::fill(mVehicle->mExtraSlipFactors, 1.0f);
}

// --- gauges ---------------------------------------------------------------------------------------------------------

BulletRigidBody* cActorVehicle::getBone() const
{
    return mVehicle ? mVehicle->getChassis() : cActorDestroyable::getBone();
}

vec3 cActorVehicle::GetPosition() const
{
    return toEngine(mVehicle->getMatrix().getOrigin());
}

float cActorVehicle::getVelocityVector(vec3& direction) const
{
    const vec3 velocity = toEngine(mVehicle->getLinearVelocity());
    direction = normalizedOr(velocity, {});
    return length(velocity);
}

float cActorVehicle::getSpeed() const
{
    return mVehicle->getVehicleSpeedXZ();
}

int cActorVehicle::getCurrentGear() const
{
    return mVehicle->mEngine ? mVehicle->mEngine->getCurrentGear() : 0;
}

float cActorVehicle::getCurrentRpm() const
{
    return mVehicle->mEngine ? mVehicle->mEngine->mRpm : 0.0f;
}

float cActorVehicle::getWheelAngvel(int& count) const
{
    return mVehicle->getDrivenWheelAngvel(count);
}

int cActorVehicle::getWheelCount() const
{
    return int(mWheels.size());
}

float cActorVehicle::getCarRadius() const
{
    return 0.5f * (mRenderNode ? length(getLocalBoundingBoxSize()) : 1.0f);
}

float cActorVehicle::getPosOffsetOnGround() const
{
    return mVehicle->getWheelRadius(0);
}

// --- aids -----------------------------------------------------------------------------------------------------------

/// Once for every step of the physics, which forgets each force after it.
void cActorVehicle::applyAids(float dt)
{
    const float mass = getBone()->getMass();
    getBone()->addTorque({0.0f, mTurnHelp * mass, 0.0f});

    updateHelpers();
    limitWheelSpin();
    handleNitro(dt);
    updateBalance();
    handleForceBrake();
    updateUnderWater();
    pushWhenStuck();
}

/// When all wheels of one side are off the ground, the car is turned back about its length, or about its axles if it
/// stands on end.
void cActorVehicle::updateHelpers()
{
    constexpr float ANTI_ROLL = 10.0f;  // newton metres a kilogram, lying on the side; twice that on the roof
    constexpr float ON_END = 0.8f;      // sine of the slope
    constexpr float FAST_ENOUGH = 3.0f; // radians a second: any faster, it would roll on to its other side

    int lifted[2] = {}; // left and right take turns in the file
    for (size_t i = 0; i < mWheels.size(); i++)
        lifted[i % 2] += !mVehicle->mWheels[i].mOnBareGround; // nobody stands on a zombie or on debris
    const int side = getWheelCount() / 2;
    if (!isAlive() || (lifted[0] != side && lifted[1] != side))
        return;

    const sAxes axes(mVehicle->getMatrix());
    const btVector3& axis = std::abs(axes.forward.y()) > ON_END ? axes.left : axes.forward;
    float lean = axis.dot(axes.up.cross(toBullet(Y_AXIS)));
    if (axes.up.y() < 0.0f) // a broad hull lies firmly on its roof, and must be lifted over its edge
        lean = std::copysign(1.0f - axes.up.y(), lean);
    if (getBone()->getAngularVelocity().dot(axis) * std::copysign(1.0f, lean) < FAST_ENOUGH)
        getBone()->addTorque(axis * (ANTI_ROLL * getBone()->getMass() * lean));
}

/// A car that rears on its back wheels has its nose pressed down.
void cActorVehicle::updateBalance()
{
    constexpr float BALANCE_TORQUE = 7.5f; // newton metres a kilogram
    constexpr float LEVEL_ENOUGH = 0.85f;  // cosine against the ground

    const std::vector<BulletWheel>& wheels = mVehicle->mWheels;
    const int axle = wheels.size() == 2 ? 1 : 2; // wheels on one; the front's stand first
    const auto grounded = std::ranges::find(wheels, true, &BulletWheel::mContact);
    if (mVehicle->getWheelsOnGround() != axle || grounded - wheels.begin() < axle)
        return;

    const sAxes axes(mVehicle->getMatrix());
    if (grounded->mContactNormal.dot(axes.up) < LEVEL_ENOUGH)
        getBone()->addTorque(axes.left * (BALANCE_TORQUE * getBone()->getMass()));
}

void cActorVehicle::limitWheelSpin()
{
    const float limit = mTopSpeed / mVehicle->getWheelRadius(0);
    for (BulletWheel& wheel : mVehicle->mWheels)
        wheel.mSpin = std::clamp(wheel.mSpin, -limit, limit);
}

void cActorVehicle::handleNitro(float dt)
{
    constexpr float NITRO_FORCE = 12000.0f; // newtons

    if (mNitroTime <= 0.0f)
        return;
    mNitroTime -= dt;
    pushForwards(NITRO_FORCE);
}

/// Brakes that only had the tyres would feel soft.
void cActorVehicle::handleForceBrake()
{
    constexpr float BRAKING_FORCE = 5000.0f; // newtons
    constexpr int GRIPPING_WHEELS = 3;

    if (mVehicle->getWheelsOnGround() < GRIPPING_WHEELS)
        return;
    const bool reversing = getCurrentGear() == cCarEngine::REVERSE_GEAR;
    pushForwards(BRAKING_FORCE * (reversing ? mVehicle->getThrottle() : -mVehicle->getBrake()));
}

/// A car that hangs on something with a wheel in the air still goes where the pedals say.
void cActorVehicle::pushWhenStuck()
{
    constexpr float STUCK_SPEED = 2.0f, ACCELERATION = 10.0f;
    constexpr float UNTOUCHED = 0.0001f; // of a pedal

    const bool stuck = mVehicle->getWheelsOnGround() < getWheelCount() && mVehicle->getVehicleSpeed() < STUCK_SPEED;
    if (!stuck || std::max(mVehicle->getBrake(), mVehicle->getThrottle()) < UNTOUCHED)
        return;
    // Never downwards: that would hold a car on its nose or tail.
    const vec3 ahead = flat(toEngine(sAxes(mVehicle->getMatrix()).forward));
    const float force = getBone()->getMass() * (mVehicle->getBrake() > 0.0f ? -ACCELERATION : ACCELERATION);
    getBone()->addForceAtPos(toBullet(ahead * force), CENTER_OF_MASS);
}

void cActorVehicle::updateUnderWater()
{
    mUnderWater = GetPosition().y + 0.5f * mBoxSize.y < mWaterLevel;
    handleWaterDrag();
}

void cActorVehicle::handleWaterDrag()
{
    constexpr float WATER_DRAG = 1500.0f; // newtons for each metre a second

    const auto onTheBottom = [this](const BulletWheel& wheel) {
        return wheel.mContact && wheel.mContactPoint.y() <= mWaterLevel;
    };
    if (mUnderWater && std::ranges::all_of(mVehicle->mWheels, onTheBottom))
        getBone()->addForceAtPos(mVehicle->getLinearVelocity() * -WATER_DRAG, CENTER_OF_MASS);
}

void cActorVehicle::pushForwards(float force)
{
    getBone()->addForceAtPos(sAxes(mVehicle->getMatrix()).forward * force, CENTER_OF_MASS);
}

void cActorVehicle::rescueFromBelowGround()
{
    constexpr float LOST_DEPTH = 10.0f, DROP_HEIGHT = 2.0f;
    constexpr float BELOW_ALL_BRIDGES = -1000.0f;

    if (mVehicle->getWheelsOnGround() > 0)
        return;
    const float ground = getHmapWorld()->getGroundHeight(mPosition.x, BELOW_ALL_BRIDGES, mPosition.z);
    if (mPosition.y >= ground - LOST_DEPTH)
        return;
    getBone()->reset();
    mVehicle->setMatrix(
        btTransform(mVehicle->getMatrix().getBasis(), {mPosition.x, ground + DROP_HEIGHT, mPosition.z}));
}
