#include "engine/physics/vehicle/cCarEngine.h"

#include "engine/physics/vehicle/BulletVehicle.h"

namespace Zelk
{

namespace
{

constexpr float RPM_PER_ANGULAR_SPEED = 9.5495787f; // from rad/s
constexpr float EFFICIENCY = 0.86f;                 // of the drive train
constexpr float FULL_FRICTION_SPIN = 1.0f;          // rad/s behind the gearbox
constexpr float MAX_RPM_AFTER_DOWN_SHIFT = 8000.0f;
constexpr float TIME_BETWEEN_SHIFTS = 1.5f; // seconds
constexpr float SHIFT_TIMER_OVER = 0.0001f; // rounding leaves less than this when the time is up

// Below this wheel speed the pedals choose between forwards and backwards.
constexpr float NEARLY_STANDING = 1.5f;
constexpr float PEDAL_DOWN = 0.9f;

} // namespace

void cCarEngine::setParams(BulletVehicle* vehicle, float idleRpm, float maxRpm, float frictionTorque, float inertia)
{
    mVehicle = vehicle;
    mIdleRpm = idleRpm;
    mMaxRpm = maxRpm;
    mFrictionTorque = frictionTorque;
    mInertia = inertia;
}

void cCarEngine::setGearboxParams(std::span<const float> ratios, float finalRatio, float reverseRatio)
{
    mGearCount = int(std::min<size_t>(ratios.size(), MAX_GEARS));
    std::copy_n(ratios.begin(), mGearCount, mGearRatios);
    mFinalRatio = finalRatio;
    mReverseRatio = reverseRatio;
}

void cCarEngine::setDefaults()
{
    const cCarEngine fresh;
    std::ranges::copy(fresh.mGearRatios, mGearRatios);
    mFinalRatio = fresh.mFinalRatio;
    mTorqueMul = fresh.mTorqueMul;
}

void cCarEngine::update(float dt, float throttle)
{
    if (!mRunning)
    {
        mRpm = 0.0f;
        mSpeed = 0.0f;
        return;
    }

    const float ratio = getRatio(mCurrentGear);
    const float torque = lookupTorque(mRpm) * mTorqueMul * throttle;
    if (ratio == 0.0f)
    {
        mSpeed += (torque - mFrictionTorque) / mInertia * dt;
    }
    else
    {
        for (BulletWheel& wheel : mVehicle->mWheels)
        {
            if (!wheel.isDriven())
                continue;
            wheel.mEngineInertia = ratio * ratio * mInertia * wheel.mDriveRatio;
            // In the air a wheel only feels the engine's drag; with its torque it would race at once.
            wheel.mDriveTorque = -wheel.mSpin * std::abs(ratio) * mFrictionTorque * wheel.mDriveRatio;
            // Friction ends with the motion, or it would drive a parked vehicle against its gear.
            const float friction = mFrictionTorque * std::clamp(wheel.mSpin * ratio / FULL_FRICTION_SPIN, 0.0f, 1.0f);
            if (wheel.mContact)
                wheel.mDriveTorque += ratio * (torque - friction) * wheel.mDriveRatio;
        }
        mSpeed = ratio * mVehicle->getDrivenWheelAngvel() * mFinalRatio;
    }
    mRpm = std::min(std::max(mSpeed * RPM_PER_ANGULAR_SPEED, mIdleRpm), mMaxRpm);

    if (mAutomatic)
        autoTransmission(dt);
}

float cCarEngine::lookupTorque2() const
{
    constexpr float PEAK_TORQUE = 664.0f;
    constexpr float PEAK_RPM = 4000.0f;
    if (mRpm < 0.0f)
        return 0.0f;
    const float rise = mRpm / PEAK_RPM - 1.0f;
    const float fall = mRpm - PEAK_RPM;
    float torque = mRpm < PEAK_RPM ? PEAK_TORQUE * (1.0f - rise * rise) : PEAK_TORQUE - 0.0000586f * fall * fall;
    if (mRpm > mMaxRpm)
        torque *= std::max(1.0f - 0.006f * (mRpm - mMaxRpm), 0.0f);
    return std::max(torque, 0.0f);
}

float cCarEngine::getCurrentTorque() const
{
    return lookupTorque(mRpm) * getRatio(mCurrentGear) * mFinalRatio * EFFICIENCY;
}

void cCarEngine::gearUp()
{
    if (mCurrentGear < mGearCount - 1)
        mCurrentGear++;
}

void cCarEngine::gearDown()
{
    if (mCurrentGear > 0)
        mCurrentGear--;
}

float cCarEngine::getRpmInGear(int gear) const
{
    return mVehicle->getDrivenWheelAngvel() * mGearRatios[gear] * mFinalRatio * RPM_PER_ANGULAR_SPEED;
}

void cCarEngine::autoTransmission(float dt)
{
    const float throttle = mVehicle->getThrottle();
    const float brake = mVehicle->getBrake();
    const float wheelSpeed = mVehicle->getVehicleWheelSpeed();
    const float spin = mVehicle->getDrivenWheelAngvel();

    if (brake > PEDAL_DOWN && (wheelSpeed < NEARLY_STANDING || spin < -5.0f) && mCurrentGear != REVERSE_GEAR)
    {
        mCurrentGear = REVERSE_GEAR;
        return;
    }
    if (mCurrentGear == REVERSE_GEAR && throttle > PEDAL_DOWN && (wheelSpeed < NEARLY_STANDING || spin > 5.0f))
    {
        mCurrentGear = 0;
        return;
    }

    const float demand = throttle - brake;
    if (demand < 0.0f)
    {
        if (mCurrentGear > 1)
            changeDown(mRpm < mMaxRpm ? lookupTorque(mRpm) : 0.0f);
        else if (mCurrentGear == 1 && wheelSpeed < NEARLY_STANDING)
            mCurrentGear = 0;
    }
    else if (demand > 0.1f)
    {
        if (mCurrentGear <= 0)
        {
            mCurrentGear++;
        }
        else
        {
            const float torque = lookupTorque(mRpm);
            changeUp(torque);
            changeDown(torque);
        }
    }

    mUpShiftTimer = std::max(mUpShiftTimer - dt, 0.0f);
    mDownShiftTimer = std::max(mDownShiftTimer - dt, 0.0f);
}

void cCarEngine::changeUp(float torque)
{
    if (mCurrentGear >= mGearCount - 1 || std::abs(mGearRatios[mCurrentGear]) <= 0.01f)
        return;
    if (torque <= 0.0f || mVehicle->getThrottle() <= 0.0f || mUpShiftTimer >= SHIFT_TIMER_OVER)
        return;
    const int higher = mCurrentGear + 1;
    const float rpm = getRpmInGear(higher);
    const float higherTorque = rpm < mMaxRpm ? lookupTorque(rpm) : 0.0f;
    if (mGearRatios[higher] * higherTorque > mGearRatios[mCurrentGear] * torque)
        shiftTo(higher);
}

void cCarEngine::changeDown(float torque)
{
    if (mCurrentGear <= 1)
        return;
    const int lower = mCurrentGear - 1;
    const float rpm = getRpmInGear(lower);
    const float lowerTorque = rpm < MAX_RPM_AFTER_DOWN_SHIFT ? lookupTorque(rpm) : 0.0f;
    const bool stronger = mGearRatios[lower] * lowerTorque > mGearRatios[mCurrentGear] * torque;
    const bool rollingBack = mVehicle->getDrivenWheelAngvel() < 0.0f;
    if ((stronger && mDownShiftTimer < SHIFT_TIMER_OVER) || rollingBack)
        shiftTo(lower);
}

void cCarEngine::shiftTo(int gear)
{
    mCurrentGear = gear;
    mUpShiftTimer = TIME_BETWEEN_SHIFTS;
    mDownShiftTimer = TIME_BETWEEN_SHIFTS;
}

} // namespace Zelk
