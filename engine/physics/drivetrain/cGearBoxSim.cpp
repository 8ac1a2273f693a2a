/*
 * Runs the clutch and picks gears from the pedals, the speed of the driven wheels and the engine's
 * torque curve. An update counts the timers down, derives the clutch from its timer, and lets
 * updateTransmission decide between reversing, shifting up and shifting down. Decisions go through
 * changeGear, which only sets mTargetGear and the pauses; mCurrentGear follows at the end of the
 * update, so all decisions of one update start from the same gear. Gear count and ratios have to
 * be set before, as the choosers compare gears by them.
 */
#include "engine/physics/drivetrain/cGearBoxSim.h"

#include "engine/physics/drivetrain/BulletVehicleSim.h"

namespace
{

constexpr float PEDAL_DOWN = 0.9f;
constexpr float CLUTCH_OPENING_BRAKE = 0.555f; // of the pedal's way
constexpr float CLUTCH_SLIPPING = 0.9f;        // as open as this it passes on next to nothing

constexpr float UP_SHIFT_PAUSE = 0.5f;    // seconds between two changes
constexpr float DOWN_SHIFT_PAUSE = 0.75f; // seconds between two changes
constexpr float REVERSE_PAUSE = 0.3f;     // seconds that a standing vehicle brakes before it goes backwards
constexpr float SPIN_TO_REVERSE = 6.0f;   // rad/s of the driven wheels; below it the vehicle counts as standing
constexpr float SPIN_TO_FORWARD = 3.0f;   // rad/s; below it one that rolls backwards does
constexpr float MAX_SLIP_TO_SHIFT_UP = 0.444f;

constexpr float MAX_RPM = 6850.0f;
constexpr float SHIFT_RPM = 6781.5f; // up at the latest
constexpr float MAX_RPM_AFTER_DOWN_SHIFT = 8250.0f;
constexpr float USUAL_RPM_AFTER_DOWN_SHIFT = 4500.0f; // or the next change would be up again
constexpr float RPM_AFTER_STALLING = 4575.0f;         // a gear that is too high for the speed is left up to here

// How much more a neighbouring gear must pull, by the gear that the change starts from.
constexpr float UP_SHIFT_FACTORS[] = {1.0f, 1.0f, 1.0f, 1.0f, 1.2f, 0.0f};
constexpr float DOWN_SHIFT_FACTORS[] = {0.0f, 1.0f, 1.0f, 1.0f, 1.1f, 1.2f};

float factorOf(const float (&factors)[6], int gear)
{
    // The gear must be at least 1. Gears from 6 up share the last factor, which is 0 for shifting
    // up: there any pull above zero in the next gear is enough.
    return factors[std::min(gear, 6) - 1];
}

/// How much the driven wheels on the ground slip on average, weighed by their share of the torque.
float drivenWheelsSpinning(const BulletVehicleSim& vehicle)
{
    constexpr float IN_THE_AIR = 1000.0f;
    float ratios = 0.0f;
    float slip = 0.0f;
    for (const BulletWheelSim& wheel : vehicle.mWheels)
    {
        if (!wheel.isDriven() || wheel.mLoad <= 0.0f)
            continue;
        ratios += wheel.mDriveRatio;
        slip += wheel.mDriveRatio * std::abs(wheel.mSlipRatio);
    }
    // With no driven wheel on the ground the result is far above MAX_SLIP_TO_SHIFT_UP, so a
    // vehicle in the air doesn't shift up on its racing wheels.
    return ratios > 0.0f ? slip / ratios : IN_THE_AIR;
}

} // namespace

void cGearBoxSim::init(int gearCount, float reverseRatio, float finalRatio)
{
    // At most 8 forward gears, so that none takes the place of reverse in mRatios. The forward
    // ratios come from setRatio.
    mGearCount = std::clamp(gearCount, 0, REVERSE_GEAR - 1);
    mRatios[REVERSE_GEAR] = reverseRatio;
    mFinalRatio = finalRatio;
}

void cGearBoxSim::setRatio(int gear, float ratio)
{
    if (gear >= 0 && gear <= REVERSE_GEAR)
        mRatios[gear] = ratio;
}

// Ratios and gear count stay. So does mClutch, which the next update derives anew from the cleared
// timer.
void cGearBoxSim::reset()
{
    mCurrentGear = 0;
    mTargetGear = 0;
    mClutchTimer = 0.0f;
    mUpShiftTimer = 0.0f;
    mDownShiftTimer = 0.0f;
    mReverseDelay = 0.0f;
    mReversePending = false;
}

void cGearBoxSim::update(BulletVehicleSim& vehicle, float brake, float dt)
{
    mUpShiftTimer = std::max(mUpShiftTimer - dt, 0.0f);
    mDownShiftTimer = std::max(mDownShiftTimer - dt, 0.0f);
    mClutchTimer = std::max(mClutchTimer - dt, 0.0f);
    // With 0.16 of the 0.32 seconds left, the clutch is half open.
    mClutch = mClutchTimer / CLUTCH_TIME;

    const bool pedalsFree = vehicle.mThrottle == 0.0f && vehicle.mBrake == 0.0f;
    const bool nearIdle = vehicle.mEngine.getRpm() < vehicle.mEngine.getIdleRpm() * 1.1f;
    // A fully open clutch makes isEngaged false, so braked wheels can't drag the engine down with
    // them. At the default idle speed of about 800 rpm, a vehicle that rolls with both pedals free
    // is uncoupled below about 880.
    if (brake > CLUTCH_OPENING_BRAKE || (pedalsFree && nearIdle))
        mClutch = 1.0f;

    updateTransmission(vehicle, brake, dt);
    mCurrentGear = mTargetGear;
}

void cGearBoxSim::changeGear(eGearChangeMode::Enum mode, int gear)
{
    // Asking again for the gear that is already chosen must not restart the pauses.
    if (mTargetGear == gear)
        return;
    const bool waits = mode != eGearChangeMode::Direction;
    mUpShiftTimer = waits ? UP_SHIFT_PAUSE : 0.0f;
    mDownShiftTimer = waits ? DOWN_SHIFT_PAUSE : 0.0f;

    if (mode == eGearChangeMode::Up)
    {
        // From reverse the way up leads to neutral first, whatever gear was asked for;
        // updateTransmission then goes on to first gear once the pause is over.
        if (mCurrentGear == REVERSE_GEAR)
            gear = 0;
        else if (gear > mGearCount)
            return;
    }
    else if (mode == eGearChangeMode::Down)
    {
        if (mCurrentGear == REVERSE_GEAR)
            return;
        if (mCurrentGear == 0)
            gear = REVERSE_GEAR;
    }
    // The modes Direction and Any get here without a check, so their callers must pass a gear from
    // 0 to 9: getGearRatio uses it as an index.
    mTargetGear = gear;
}

void cGearBoxSim::clutchSlip(float clutch, float time)
{
    mClutch = clutch;
    mClutchTimer = time;
}

void cGearBoxSim::updateTransmission(const BulletVehicleSim& vehicle, float brake, float dt)
{
    // Braking on after the vehicle stands means going the other way.
    const float spin = std::abs(vehicle.getDrivenWheelAngvel());
    const bool backwards = mCurrentGear == REVERSE_GEAR;
    if (!backwards && spin < SPIN_TO_REVERSE && brake > PEDAL_DOWN)
    {
        if (!mReversePending)
            mReverseDelay = REVERSE_PAUSE;
        mReversePending = true;
        // The delay is tested before it is lowered. With a dt of 0.25 it goes from 0.3 to 0.05 and
        // -0.2, and the third update shifts.
        if (mReverseDelay < 0.0f)
            changeGear(eGearChangeMode::Direction, REVERSE_GEAR);
        mReverseDelay -= dt;
        return;
    }
    if (backwards && spin < SPIN_TO_FORWARD && brake > PEDAL_DOWN)
    {
        // Forwards needs no delay, but the next reversing has to start its own.
        mReversePending = false;
        changeGear(eGearChangeMode::Direction, 1);
        return;
    }

    const float demand = vehicle.mThrottle - brake;
    // Braking in second gear or higher may still shift down, though never up.
    const bool braking = demand < 0.0f && mCurrentGear >= 2 && !backwards;
    if (demand <= 0.01f && !braking)
        return;
    // While the pause still runs, neutral falls through to the choosers, and both turn it away.
    if (mCurrentGear == 0 && mUpShiftTimer <= 0.0f)
    {
        changeGear(eGearChangeMode::Up, 1);
        return;
    }

    // The engine speed is derived from the wheels, as it would be with the clutch closed, so a
    // slipping clutch doesn't mislead the choice.
    const float shaftSpeed = vehicle.getDrivenAxleVelocity() * mFinalRatio * getGearRatio();
    const float rpm = shaftSpeed * cEngineSim::RPM_PER_ANGULAR_SPEED;
    const float torque = rpm > MAX_RPM ? 0.0f : vehicle.lookupTorque(rpm, 1.0f, dt);
    if (!braking)
    {
        const float engineSpeed = std::abs(vehicle.mEngine.mAngularVelocity);
        // The added 1 keeps the division defined at a standstill. An engine at 210 rad/s over a
        // shaft at 199 gives 1.055 and waits.
        if (mClutch >= CLUTCH_SLIPPING && (engineSpeed + 1.0f) / (std::abs(shaftSpeed) + 1.0f) >= 1.05f)
            return; // the clutch still slips
        // A shift up sets mDownShiftTimer, so the call after it can't undo the change in the same
        // update.
        if (drivenWheelsSpinning(vehicle) < MAX_SLIP_TO_SHIFT_UP)
            autotransmissionUp(vehicle, rpm, torque, dt);
    }
    autotransmissionDown(vehicle, rpm, torque, dt);
}

void cGearBoxSim::autotransmissionUp(const BulletVehicleSim& vehicle, float rpm, float torque, float dt)
{
    // The ratio is a divisor below, which rules out neutral. Reverse is turned away too, since its
    // number is above any gear count.
    if (mUpShiftTimer > 0.0f || std::abs(getGearRatio()) <= 0.01f || mCurrentGear >= mGearCount)
        return;
    const float idleRpm = vehicle.mEngine.getIdleRpm();
    int gear = mCurrentGear;
    while (gear < mGearCount)
    {
        // At the same road speed the engine turns in proportion to the ratio: 6000 rpm at a ratio
        // of 3 become 4000 at 2. Repeating this lets one change skip several gears.
        const float nextRpm = rpm / mRatios[gear] * mRatios[gear + 1];
        const float nextTorque = nextRpm < MAX_RPM ? vehicle.lookupTorque(nextRpm, 1.0f, dt) : 0.0f;
        const bool aboveIdle = nextRpm > idleRpm;
        const bool tooFast = rpm > SHIFT_RPM;
        // Counts without throttle or torque, and so also above MAX_RPM, where the torque passed in
        // is 0.
        bool better = tooFast && aboveIdle;
        if (torque > 0.0f && vehicle.mThrottle > 0.0f)
        {
            const float pull = torque * mRatios[gear] * factorOf(UP_SHIFT_FACTORS, gear);
            better = (aboveIdle && nextTorque * mRatios[gear + 1] > pull) || (tooFast && nextTorque >= torque);
        }
        if (!better)
            break;
        gear++;
        rpm = nextRpm;
        torque = nextTorque;
    }
    if (gear != mCurrentGear)
        changeGear(eGearChangeMode::Up, gear);
}

void cGearBoxSim::autotransmissionDown(const BulletVehicleSim& vehicle, float rpm, float torque, float dt)
{
    if (mDownShiftTimer > 0.0f || mCurrentGear == 0 || mCurrentGear == REVERSE_GEAR)
        return;
    const float idleRpm = vehicle.mEngine.getIdleRpm();
    int best = mCurrentGear;
    int lower = mCurrentGear;
    do
    {
        lower--;
        const float lowerRpm = rpm / mRatios[best] * mRatios[lower];
        const float lowerTorque = lowerRpm < MAX_RPM_AFTER_DOWN_SHIFT ? vehicle.lookupTorque(lowerRpm, 1.0f, dt) : 0.0f;
        bool better = rpm < idleRpm && lowerRpm < RPM_AFTER_STALLING;
        if (torque >= 0.0f)
        {
            const float pull = torque * mRatios[best] * factorOf(DOWN_SHIFT_FACTORS, lower + 1);
            // From fourth gear at 2900 rpm, with ratios of 1 and 1.5, third would turn at 4350. It
            // wins if its torque times 1.5 exceeds the present torque; at 3000 rpm it would reach
            // 4500 and be refused.
            better = lowerRpm < USUAL_RPM_AFTER_DOWN_SHIFT && lowerTorque * mRatios[lower] > pull;
        }
        // First gear and neutral are only reached from the gear above them.
        if (!better || (lower <= 1 && best != mCurrentGear))
            continue;
        best = lower;
        rpm = lowerRpm;
        torque = lowerTorque;
    } while (lower > 1);

    if (best != mCurrentGear)
        changeGear(eGearChangeMode::Down, best);
}
