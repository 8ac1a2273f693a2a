/*
 * Turns the slip and load of a wheel into the force and torque of its tyre. calculate joins
 * sideways and forward slip into one amount and a direction, asks pacejkaForce for the size of the
 * force, and splits that by the direction again. It adds to mTyreTorque and subtracts from
 * mFreeRollingVelocity, so the caller has to clear both before a new step.
 */
#include "engine/physics/drivetrain/cPacejka.h"

#include "engine/physics/drivetrain/BulletWheelSim.h"

float cPacejka::getParam(int number) const
{
    return number >= 0 && number < PARAM_COUNT ? mParams[number] : 0.0f;
}

void cPacejka::setParam(int number, float value)
{
    if (number >= 0 && number < PARAM_COUNT)
        mParams[number] = value;
}

void cPacejka::setMultipliers(float shape, float friction, float rolling)
{
    mShapeMultiplier = shape;
    mFrictionMultiplier = friction;
    mRollingMultiplier = rolling;
}

void cPacejka::calculate(float load, BulletWheelSim& wheel, const btMatrix3x3& basis) const
{
    const float sideSlip = std::sin(wheel.mSlipAngle);
    // A slip ratio that isn't a number counts as none, or it would spread into the force and
    // torque.
    const float forwardSlip = std::isnan(wheel.mSlipRatio) ? 0.0f : wheel.mSlipRatio;

    // How much the tyre slips altogether, and how its force splits: (side, forward).
    float slip, side, forward;
    if (forwardSlip == 0.0f)
    {
        slip = std::abs(wheel.mSlipAngle);
        side = signOf(wheel.mSlipAngle);
        forward = 0.0f;
    }
    else
    {
        const float both = std::hypot(sideSlip, forwardSlip);
        const float amount = std::abs(forwardSlip);
        // Forward slip of one sign counts a little more and of the other a little less. At a ratio
        // of 1 and the default bias of 0.1 it is about 0.08. The floor below leaves at least a
        // tenth of the joint slip.
        const float bias = mParams[ForwardBias] * signOf(forwardSlip) *
                           (0.5f * std::min(amount, 1.0f) + 0.5f * std::atan(amount * SIMD_HALF_PI) / SIMD_HALF_PI);
        const bool locked = std::abs((1.0f - forwardSlip) / forwardSlip) < 0.0001f;
        slip = locked ? amount : both + std::max(bias, -0.9f * both);
        const bool splits = !locked && both * both > 0.00001f;
        // A side slip of 0.8 with a forward slip of 0.6 gives 0.8 and -0.6, a direction of length
        // 1. When the joint slip is tiny, the division is avoided and the angle alone gives the
        // direction.
        side = splits ? sideSlip / both : sideSlip;
        forward = splits ? -forwardSlip / both : -std::cos(wheel.mSlipAngle) * signOf(forwardSlip);
    }
    // Force, torque and rolling speed then stay as the caller left them.
    if (slip <= 0.0f)
        return;

    const float usedLoad = calculateEffectiveLoad(load, mParams[LoadSaturation], mParams[LoadSaturationBlend]);
    // With the default parameters the stiffness is constant up to a load of 2063 and falls beyond
    // it: at 7891 the factor is 5828 / 11656, so 23.35 is halved.
    const float stiffness =
        std::max(mParams[Stiffness] * std::min((mParams[StiffnessLoadOffset] + mParams[StiffnessLoadReference]) /
                                                   (mParams[StiffnessLoadReference] + load),
                                               1.0f),
                 mParams[MinStiffness] - mParams[MinStiffnessByLoad] * usedLoad);
    const float speed = wheel.mLongitudinalSpeed;
    const float force = pacejkaForce(slip, usedLoad, speed, stiffness);
    const float forwardForce = force * forward;
    const float sideForce = force * side * mParams[SideForceFactor];
    const float rolling = usedLoad * speed * mParams[RollingResistance] * mRollingMultiplier;

    wheel.mTyreTorque += forwardForce * wheel.mRadius;
    wheel.mFreeRollingVelocity -= speed / wheel.mRadius;

    // The force lies in the ground, which may be tilted against the wheel.
    const btVector3 normal = wheel.getGroundNormal() * basis;
    const btVector3 across = normal.cross({0.0f, 0.0f, 1.0f}).normalized();
    const btVector3 along = across.cross(normal).normalized();
    wheel.mTyreForce = across * sideForce + along * (rolling - forwardForce);
}

float cPacejka::pacejkaForce(float slip, float load, float speed, float stiffness) const
{
    const float friction = (mParams[FrictionByLoad] * load + mParams[Friction] * mExtraFriction * mFrictionMultiplier) *
                           mParams[FadingSpeed] / (std::abs(speed) + mParams[FadingSpeed]);
    const float shift = mParams[SlipShiftByLoad] * load + mParams[SlipShift];
    // Dividing by shape and friction makes the force start out as stiffness times load times slip,
    // with a shape multiplier of 1 and no shift. Neither divisor may be 0.
    const float x = stiffness * (slip + shift) / (mParams[Shape] * friction);
    const float curvature = (mParams[CurvatureByLoad2] * load + mParams[CurvatureByLoad]) * load + mParams[Curvature];
    const float bent = std::atan(x + curvature * (std::atan(x) - x));
    // The sine limits the force to friction times load, and past its peak more slip gives less
    // force.
    return std::max(friction * load * std::sin(mParams[Shape] * mShapeMultiplier * bent), 0.0f);
}

float cPacejka::calculateEffectiveLoad(float load, float saturation, float blend)
{
    // Small loads pass almost unchanged and huge ones approach the saturation. With a blend of 1,
    // a load equal to the default saturation of 6650 counts as about 4250.
    const float soft = saturation * std::atan(load * SIMD_HALF_PI / saturation) / SIMD_HALF_PI;
    return std::min(load, saturation) * (1.0f - blend) + blend * soft;
}
