/*
 * Works out how the engine and the wheels turn after one step, with the torque that goes between
 * them through clutch and differentials. calculateDriveTrain first solves the step without the
 * clutch, then tries clutch torques: distributeTorque splits a try among the wheels, integrate
 * turns them by it, and cClutchSearch proposes the next. The methods pass their data through
 * members of the wheels, so the split must come before integrate, and the differentials start from
 * the mNewAngularVelocity that the previous integration left. The current mAngularVelocity of
 * wheels and engine is only read here.
 */
#include "engine/physics/drivetrain/cDriveTrainSim.h"

#include "engine/physics/drivetrain/BulletVehicleSim.h"

namespace
{

/// Turns a wheel by its torques over one step. The brakes can hold it, but never turn it back. That the tyre's torque
/// changes with the wheel's speed is taken in, or the wheel would swing around the speed of the ground.
void integrate(BulletWheelSim& wheel, float torque, float dt)
{
    // The steepness sits in the divisor because the step is solved for the speed at its end. With
    // an inertia of 1, a dt of 0.01 and a steepness of -100, the divisor is 2, so a torque changes
    // the speed by only half of what dt / inertia would give.
    const float perTorque = dt / wheel.mInertia / (1.0f - wheel.mTorqueSteepness * dt / wheel.mInertia);
    const float free = wheel.mAngularVelocity + (torque + wheel.mTyreTorque) * perTorque;
    const float brake = wheel.mBrakeTorque * perTorque;
    // With a brake worth 3 rad/s, a free speed of 5 becomes 2 and -5 becomes -2, while 2 ends at 0
    // instead of passing through it.
    if (free > brake)
        wheel.mNewAngularVelocity = free - brake;
    else if (free < -brake)
        wheel.mNewAngularVelocity = free + brake;
    else
        wheel.mNewAngularVelocity = 0.0f;
}

/// A wheel's speed by its tyre alone, and how easily a torque changes it, both over one step.
struct sFreeWheel
{
    sFreeWheel(const BulletWheelSim& wheel, float dtPerInertia)
    {
        const float pull = dtPerInertia * wheel.mTorqueSteepness;
        // A steepness below zero makes pull negative, and the speed then lands between the wheel's
        // own and that of free rolling. For a pull of -1, a wheel at 10 that would roll freely at
        // 20 gets 15, and its mobility is halved. The brakes are left out.
        speed = (wheel.mAngularVelocity - pull * wheel.mFreeRollingVelocity) / (1.0f - pull);
        mobility = dtPerInertia / (1.0f - pull);
    }

    float speed;
    float mobility;
};

/// Finds the clutch's torque at which the engine and the gearbox turn alike, by the secant through the two best tries.
class cClutchSearch
{
public:
    cClutchSearch(float slip, float capacity) : mSlip(slip), mCapacity(capacity) {}

    /// The clutch can only lessen the slip, and only pass on so much.
    float limit(float torque) const
    {
        // A torque with the sign opposite to the slip's would drive engine and gearbox further
        // apart, so it is mirrored before the clamp. The capacity must not be negative, or the
        // bounds of std::clamp would be swapped.
        return std::clamp(torque * mSlip < 0.0f ? -torque : torque, -mCapacity, mCapacity);
    }

    /// Replaces the torque by a better one; false when there is none.
    bool improve(float& torque, float residual)
    {
        const sTry last = {torque, residual};
        const auto isBetterThan = [residual](const sTry& other) {
            return std::abs(residual) < std::abs(other.residual);
        };
        // Two tries at nearly the same torque give no usable secant, so the new one replaces one
        // of them at once. This is also the way in for the first try, as both start at zero
        // torque.
        if (std::abs(mBest.torque - mSecond.torque) < 0.01f)
            (isBetterThan(mSecond) ? mBest : mSecond) = last;
        else if (isBetterThan(mBest))
            mSecond = std::exchange(mBest, last);
        else if (isBetterThan(mSecond))
            mSecond = last;

        const float torqueStep = mBest.torque - mSecond.torque;
        const float residualStep = mBest.residual - mSecond.residual;
        // Equal residuals would mean a division by almost nothing below, and show that the torque
        // no longer makes a difference.
        if (std::abs(residualStep) < 0.0001f)
            return false;
        // If no torque leaves a slip of 20 and a torque of 100 leaves 10, the line through both
        // reaches zero at 200, which is then cut to the capacity.
        const float next =
            limit(std::abs(torqueStep) > 0.01f ? mBest.torque - mBest.residual * torqueStep / residualStep
                                               : (mBest.torque + mSecond.torque) * 0.5f);
        // This also ends the search at the clutch's limit, where the secant asks for more but
        // limit returns the same torque again.
        if (std::abs(next - torque) < 0.0001f)
            return false;
        torque = next;
        return true;
    }

private:
    struct sTry
    {
        float torque;
        float residual; // slip that is left
    };

    float mSlip; // without the clutch
    float mCapacity;
    // Without torque the whole slip is left. Members are initialised in the order of their
    // declaration, so mSlip has to stay above both tries.
    sTry mSecond = {0.0f, mSlip};
    sTry mBest = {0.0f, mSlip};
};

} // namespace

float Differential::getLock(float speedA, float speedB) const
{
    if (kind == Closed)
        return 1.0f;
    return kind == LimitedSlip ? Zelk::lookupTable(lockTable, std::abs(speedA - speedB)) : 0.0f;
}

void cDriveTrainSim::calculateDriveTrain(BulletVehicleSim& vehicle, float dt)
{
    constexpr int MAX_PASSES = 9;
    cEngineSim& engine = vehicle.mEngine;
    const cGearBoxSim& gearBox = vehicle.mGearBox;

    // First as if the clutch were open.
    distributeTorque(vehicle, engine.mClutchSyncTorque, dt);
    for (BulletWheelSim& wheel : vehicle.mWheels)
    {
        // mCenterDiffTorque is left out here, since it carries the clutch's share.
        integrate(wheel, wheel.mDiffTorque + wheel.mLockingTorque, dt);
        wheel.mVelocityWithoutClutch = wheel.mNewAngularVelocity;
    }
    const float freeShaft = vehicle.getShaftSpeed();
    const float freeEngine = engine.mAngularVelocity + engine.mTorque * dt / engine.mInertia;
    if (gearBox.isEngaged())
    {
        // Both speeds are compared on the engine's side of the gearbox. A positive slip means that
        // the gearbox is faster, and the positive clutch torque that limit then gives speeds the
        // engine up.
        const float slip = freeShaft * gearBox.getGearRatio() - freeEngine;
        // isEngaged keeps the clutch below 0.89, so the factor stays above 0.01. With the default
        // force, a closed clutch passes on up to 450 and a half open one up to 200.
        cClutchSearch search(slip, (0.9f - gearBox.getClutch()) * mClutchForce);
        float torque = search.limit(engine.mClutchSyncTorque);
        float residual = 0.0f;
        for (int pass = 0; pass < MAX_PASSES; pass++)
        {
            distributeTorque(vehicle, torque, dt);
            // Wheels that aren't driven keep the speeds from the first loop.
            for (BulletWheelSim& wheel : vehicle.mWheels)
                if (wheel.isDriven())
                    integrate(wheel, wheel.mCenterDiffTorque + wheel.mDiffTorque + wheel.mLockingTorque, dt);
            mShaftSpeed = vehicle.getShaftSpeed();
            residual = mShaftSpeed * gearBox.getGearRatio() - engine.mNextAngularVelocity;
            engine.mNextAngularVelocity = freeEngine + torque * dt / engine.mInertia;
            if (std::abs(residual) <= 0.0001f || !search.improve(torque, residual))
                break;
        }
        // A slip of 20 that ends as 25 makes the clutch's work worthless, and the step falls back
        // to the open clutch. A residual of the other sign is kept, whatever its size.
        const bool useless = residual * slip > 0.0f && std::abs(residual) >= std::abs(slip);
        if (!useless)
            return;
        for (BulletWheelSim& wheel : vehicle.mWheels)
            wheel.mNewAngularVelocity = wheel.mVelocityWithoutClutch;
    }
    // A step without an engaged clutch comes here too; the wheels then still hold the speeds of
    // the first loop.
    engine.mNextAngularVelocity = freeEngine;
    mShaftSpeed = freeShaft;
}

void cDriveTrainSim::distributeTorque(BulletVehicleSim& vehicle, float clutchTorque, float dt)
{
    std::vector<BulletWheelSim>& wheels = vehicle.mWheels;
    for (BulletWheelSim& wheel : wheels)
        wheel.mCenterDiffTorque = clutchTorque * vehicle.getGearBoxFinalRatio() * wheel.mDrivePercent;
    // This replaces the shares just set by the loop. The torque goes in negated and is subtracted
    // again there, so both ways give the clutch's part the same sign.
    if (vehicle.hasFourDrivenWheels())
        calculateCenterDifferential(vehicle, -clutchTorque, dt);
    // Wheels go in pairs, 0 and 1 in front, and a last one without a partner is left out. The
    // axles come after the centre, because their locking reads mCenterDiffTorque.
    for (size_t i = 0; i + 1 < wheels.size(); i += 2)
        if (wheels[i].isDriven() && wheels[i + 1].isDriven())
            calculateDifferential(i == 0 ? mFront : mRear, wheels[i], wheels[i + 1], dt);
}

void cDriveTrainSim::calculateCenterDifferential(BulletVehicleSim& vehicle, float torque, float dt)
{
    // The indices below need at least four wheels, front pair first, which is why the caller asks
    // hasFourDrivenWheels.
    BulletWheelSim* wheels = vehicle.mWheels.data();
    const auto groundTorque = [](const BulletWheelSim& wheel) {
        return wheel.mTyreTorque - wheel.mBrakeTorque * signOf(wheel.mNewAngularVelocity);
    };
    const float fromFront = groundTorque(wheels[0]) + groundTorque(wheels[1]);
    const float fromRear = groundTorque(wheels[2]) + groundTorque(wheels[3]);

    const float frontShare = mCenter.split;
    const float rearShare = 1.0f - frontShare;
    const float shares = frontShare * frontShare + rearShare * rearShare;
    // The weights add up to 1: a split of 0.5 gives one half each, a split of 0.4 about 0.31 and
    // 0.69.
    const float frontWeight = frontShare * frontShare / shares;
    const float rearWeight = rearShare * rearShare / shares;
    const float exchanged = 0.5f * (frontWeight * fromFront - rearWeight * fromRear);
    const float ratio = vehicle.getGearBoxFinalRatio();
    float front = exchanged - torque * frontShare * ratio;
    float rear = -exchanged - torque * rearShare * ratio;

    const float frontSpeed = (wheels[0].mNewAngularVelocity + wheels[1].mNewAngularVelocity) * 0.5f;
    const float rearSpeed = (wheels[2].mNewAngularVelocity + wheels[3].mNewAngularVelocity) * 0.5f;
    const float lock = mCenter.getLock(frontSpeed, rearSpeed);
    if (lock > 0.001f)
    {
        const float inertia = frontShare * (wheels[0].mInertia + wheels[1].mInertia) +
                              2.0f * rearShare * (wheels[2].mInertia + wheels[3].mInertia);
        const float dtPerInertia = dt / (0.25f * inertia);
        const sFreeWheel free[] = {
            {wheels[0], dtPerInertia}, {wheels[1], dtPerInertia}, {wheels[2], dtPerInertia}, {wheels[3], dtPerInertia}};
        const float difference = free[2].speed + free[3].speed - free[0].speed - free[1].speed;
        const float frontMobility = free[0].mobility + free[1].mobility;
        const float rearMobility = free[2].mobility + free[3].mobility;
        const float locking = std::clamp((difference + torque * 0.25f * (frontMobility - rearMobility)) /
                                             (lock * (frontMobility + rearMobility + (fromRear - fromFront) * 0.5f)),
                                         mCenter.torqueMin, mCenter.torqueMax);
        // What one axle gains the other loses, so front and rear still add up to the torque from
        // the clutch.
        front += locking;
        rear -= locking;
    }
    wheels[0].mCenterDiffTorque = wheels[1].mCenterDiffTorque = front * 0.5f;
    wheels[2].mCenterDiffTorque = wheels[3].mCenterDiffTorque = rear * 0.5f;
}

void cDriveTrainSim::calculateDifferential(const Differential& differential, BulletWheelSim& a, BulletWheelSim& b,
                                           float dt)
{
    // The tyre's torque in the middle of the step
    const auto tyreTorque = [](const BulletWheelSim& wheel) {
        const float limit = std::abs(wheel.mTyreTorque);
        // A tyre torque of 100 with a steepness of -20 drops to 60 when the wheel gains 4 rad/s.
        // The clamp keeps the estimate from growing beyond the torque at the start of the step, in
        // either direction.
        const float change = wheel.mTorqueSteepness * (wheel.mNewAngularVelocity - wheel.mAngularVelocity) * 0.5f;
        return std::clamp(wheel.mTyreTorque + change, -limit, limit);
    };
    float brakeA = -a.mBrakeTorque * signOf(a.mAngularVelocity);
    if (a.mAngularVelocity * a.mNewAngularVelocity < 0.0f)
    {
        // It turned round within the step, so the brake worked in both directions.
        const float before = std::abs(a.mAngularVelocity);
        const float after = std::abs(a.mNewAngularVelocity);
        brakeA = a.mBrakeTorque * (after - before) / (after + before);
    }
    const bool turnAlike = b.mAngularVelocity * a.mNewAngularVelocity > 0.0f;
    const float brakeB = turnAlike ? -b.mBrakeTorque * signOf(b.mAngularVelocity) : 0.0f;
    const float exchanged = (tyreTorque(a) + brakeA - tyreTorque(b) - brakeB) * 0.25f;

    // Stays zero for an open differential and is still written to both wheels below, which clears
    // the locking of an earlier pass.
    float locking = 0.0f;
    const float lock = differential.getLock(a.mNewAngularVelocity, b.mNewAngularVelocity);
    if (lock > 0.001f)
    {
        const float dtPerInertia = dt / ((a.mInertia + b.mInertia) * 0.5f);
        const sFreeWheel freeA(a, dtPerInertia);
        const sFreeWheel freeB(b, dtPerInertia);
        // The axle's torque speeds up the more mobile wheel more, so its effect belongs to the
        // difference that has to be closed.
        const float difference = freeB.speed - freeA.speed - (freeA.mobility - freeB.mobility) * a.mCenterDiffTorque;
        // Dividing by both mobilities gives the torque that evens out the speeds when one wheel
        // gets it and the other loses it. A difference of 2 with mobilities of 0.01 each needs
        // 100, and a lock of 0.5 applies half of that, if nothing is exchanged.
        locking = std::clamp(lock * (difference / (freeA.mobility + freeB.mobility) - exchanged),
                             differential.torqueMin, differential.torqueMax);
    }
    a.mDiffTorque = 2.0f * exchanged - a.mDiffTorque;
    b.mDiffTorque = -2.0f * exchanged - b.mDiffTorque;
    a.mLockingTorque = locking;
    b.mLockingTorque = -locking;
}
