/*
 * Carries an engine's torque through clutch, gearbox and differentials to the tyres, and pushes
 * the chassis with what comes out. An XML file fills the parts once. After that a step casts the
 * wheels' rays first, then works out engine, brakes and tyres, lets the drivetrain find the new
 * wheel speeds, and last applies the spring forces and the air drag. The stages hand their results
 * on in the wheels' fields: mAngularVelocity keeps the speed at the start of the step and
 * mNewAngularVelocity the one at its end, and both are needed until the tyre forces are applied.
 * The driven axle's velocity has the opposite sign to that of its wheels.
 */
#include "engine/physics/drivetrain/BulletVehicleSim.h"

#include "engine/physics/PhysicsWorld.h"
#include "engine/physics/descriptionXml.h"

#include <btBulletDynamicsCommon.h>

using namespace Zelk;

namespace
{

constexpr uint16_t CHASSIS_MEETS = eCollisionGroup::Default | eCollisionGroup::Vehicle | eCollisionGroup::Debris |
                                   eCollisionGroup::Scenery | eCollisionGroup::Trigger;
constexpr float TRAVEL_UNIT = 10.0f;
constexpr float MAX_STEERING_ANGLE = 0.72f; // radians
constexpr float WHEELBASE = 2.0f;           // metres; of the steering's geometry
constexpr float BASE_INERTIA = 0.04f;       // of the drivetrain without its wheels
constexpr float STEEPEST_TYRE = 50000.0f;   // torque by the wheel's speed; a steeper one would make the step swing
constexpr float STARTING_CLUTCH = 0.85f;    // how open it is while the vehicle pulls away
constexpr float PUSH_ON_GROUND = 0.004f;    // of what the springs push, for each kilogram of what lies below

// "AVG" counts only for the centre differential. On an axle it falls through to Open, as does an
// unknown or missing name.
Differential::eKind readKind(const std::string& name, bool center)
{
    if (name == "CLOSED")
        return Differential::Closed;
    if (name == "LSD")
        return Differential::LimitedSlip;
    return name == "AVG" && center ? Differential::Average : Differential::Open;
}

// A missing node leaves the differential as it was. In a node that exists, a missing torque
// attribute reads as 0.
void readDifferential(const pugi::xml_node& node, Differential& differential, bool center = false)
{
    if (!node)
        return;
    differential.kind = readKind(node.attribute("type").as_string(), center);
    differential.torqueMin = node.attribute("torquemin").as_float();
    differential.torqueMax = node.attribute("torquemax").as_float();
    for (const pugi::xml_node& entry : node.child("DRIVE").children("ENTRY"))
        differential.lockTable.push_back({entry.attribute("input").as_float(), entry.attribute("output").as_float()});
}

} // namespace

// Call it once for each object, since the wheels and tables are appended to, not replaced. Both
// failures return before there is a body, which leaves mChassis null and makes update do nothing.
bool BulletVehicleSim::create(const char* path, PhysicsWorld* world, const btTransform& transform)
{
    mWorld = world;
    pugi::xml_document document;
    if (!loadDescription(path, document))
        return false;
    const pugi::xml_node vehicle = document.child("VEHICLESIM");
    mChassisShape = readChassis(vehicle.child("CHASSIS"), false);
    if (!mChassisShape)
        return false;

    // The body comes before the wheels, because each wheel stores a pointer to it. It is given a
    // plain pointer to the shape, which therefore stays in a member.
    mChassis = world->createRigidBody(mChassisShape.get(), transform);
    mChassis->setFriction(0.8f);
    mChassis->disableDeactivation();
    mChassis->setCollisionFiltering(eCollisionGroup::Vehicle, CHASSIS_MEETS);
    mAirDrag = vehicle.child("CHASSIS").attribute("airdrag").as_float(mAirDrag);

    parseWheels(vehicle.child("WHEELS"));
    // A file without an engine still gives a vehicle: its wheels are there, and the power path
    // keeps its default values.
    if (const pugi::xml_node engine = vehicle.child("ENGINE"))
        parseEngine(engine);
    return true;
}

void BulletVehicleSim::parseWheels(const pugi::xml_node& wheels)
{
    for (const pugi::xml_node& node : wheels.children("WHEEL"))
    {
        // Without a BRAKEFORCE the pedal does not brake this wheel. The handbrake's torque is not
        // read here and keeps the default of the wheel.
        const WheelSimConstructionInfo info = {readWheel(node, TRAVEL_UNIT),
                                               node.child("BRAKEFORCE").attribute("value").as_float()};
        // The reference holds only until the next emplace_back, which may move all the wheels. For
        // the same reason no pointer to a wheel should be kept while they are being read.
        cPacejka& tyre = mWheels.emplace_back(info, mWorld, mChassis.get()).mTyre;
        const pugi::xml_node pacejka = node.child("PACEJKA");
        tyre.setExtraFriction(pacejka.attribute("extrafriction").as_float(1.0f));
        for (const pugi::xml_node& param : pacejka.children("PARAM"))
            tyre.setParam(param.attribute("id").as_int(), param.attribute("val").as_float());
    }
}

void BulletVehicleSim::parseEngine(const pugi::xml_node& engine)
{
    mEngine.setIdleRpm(engine.attribute("idlerpm").as_float());
    if (const float inertia = engine.attribute("inertia").as_float(); inertia > 0.0f)
        mEngine.mInertia = inertia;
    mEngine.mTorqueMultiplier = engine.attribute("torquemul").as_float(1.0f);
    // The entries stay in the order of the file. lookupTorque takes the last one as the end of the
    // engine's range, so they have to be sorted by rising rpm.
    for (const pugi::xml_node& entry : engine.child("TORQUETABLE").children("ENTRY"))
        mTorqueTable.push_back({entry.attribute("rpm").as_float(), entry.attribute("torque").as_float()});
    // With this node all four coefficients are replaced, and one that is left out becomes 0
    // instead of keeping its default.
    if (const pugi::xml_node brake = engine.child("BRAKETORQUE"))
    {
        constexpr const char* NAMES[] = {"a", "b", "c", "d"};
        for (int i = 0; i < 4; i++)
            mBrakeTorque[i] = brake.attribute(NAMES[i]).as_float();
    }

    if (const pugi::xml_node gearBox = engine.child("GEARBOX"))
    {
        mGearBox.init(gearBox.attribute("gears").as_int(), gearBox.attribute("reverseratio").as_float(),
                      gearBox.attribute("rearendratio").as_float());
        for (const pugi::xml_node& ratio : gearBox.children("RATIO"))
            mGearBox.setRatio(ratio.attribute("id").as_int(), ratio.attribute("value").as_float());
    }

    // An empty pugixml node gives empty children, so a file without a DRIVETRAIN passes through
    // here too: the clutch force becomes 0 and the differentials stay as they are.
    const pugi::xml_node driveTrain = engine.child("DRIVETRAIN");
    const pugi::xml_node differentials = driveTrain.child("DIFFERENTIAL");
    mDriveTrain.setClutchForce(driveTrain.attribute("clutchforce").as_float());
    readDifferential(differentials.child("FRONT"), mDriveTrain.mFront);
    readDifferential(differentials.child("REAR"), mDriveTrain.mRear);
    readDifferential(differentials.child("CENTER"), mDriveTrain.mCenter, true);
}

// The rays go first, because the tyres need this step's contact and spring length. Does nothing
// until create has made a chassis.
void BulletVehicleSim::update(float dt)
{
    if (!mChassis)
        return;
    for (BulletWheelSim& wheel : mWheels)
        wheel.updateWheel(dt);
    calculate(dt);
    applySuspensionForces(dt);
    handleAeroDynamics(dt);
}

void BulletVehicleSim::calculate(float dt)
{
    // In reverse the pedals swap.
    const bool backwards = mGearBox.getCurrentGear() == cGearBoxSim::REVERSE_GEAR;
    const float throttle = std::abs(backwards ? mBrake : mThrottle);
    const float brake = std::abs(backwards ? mThrottle : mBrake);

    // The pedals were assigned by the gear from before this call, so a shift into or out of
    // reverse swaps them one step later. Everything below uses the new gear.
    mGearBox.update(*this, brake, dt);
    calcEngine(throttle, dt);
    calcBrakes(brake);
    for (BulletWheelSim& wheel : mWheels)
    {
        // fmod keeps the sign of its first argument, so the angle stays between -2 pi and 2 pi and
        // falls while the wheel's speed is positive.
        wheel.mRotationAngle = std::fmod(wheel.mRotationAngle - wheel.mAngularVelocity * dt, SIMD_2_PI);
        wheel.updateTyre(dt);

        // The drivetrain starts from the present speed and from no differential torque, so nothing
        // is carried over from the last step.
        wheel.mNewAngularVelocity = wheel.mAngularVelocity;
        wheel.mDiffTorque = 0.0f;
        wheel.mLockingTorque = 0.0f;
        const float toRolling = std::abs(wheel.mFreeRollingVelocity - wheel.mAngularVelocity);
        const float torque = std::abs(wheel.mTyreTorque);
        const bool slips = toRolling > 0.001f && torque > 0.001f;
        // The slope of a line from the free rolling speed to the present one: a torque of 600 at a
        // difference of 0.5 rad/s gives -1200. With next to no slip the quotient would mean
        // nothing, so it is 0.
        wheel.mTorqueSteepness = slips ? -std::min(torque / toRolling, STEEPEST_TYRE) : 0.0f;
    }
    splitDrive();
    calcClutchSync();

    mDriveTrain.calculateDriveTrain(*this, dt);

    for (BulletWheelSim& wheel : mWheels)
    {
        // Has to come before the next line, because the force depends on the wheel's speed both
        // before and after the step.
        applyTyreForce(wheel, dt);
        wheel.mAngularVelocity = mStopped || mWheelsBlocked ? 0.0f : wheel.mNewAngularVelocity;
    }
    // An averaging centre ties all four wheels to one speed. The mean is taken from the speeds
    // just stored, so stopped or blocked wheels stay at 0.
    if (hasFourDrivenWheels() && mDriveTrain.mCenter.kind == Differential::Average)
    {
        const float mean = getDrivenWheelAngvel();
        for (BulletWheelSim& wheel : mWheels)
            wheel.mAngularVelocity = mean;
    }
    mEngine.mAngularVelocity = mEngine.mNextAngularVelocity;
    // Replaces the estimate of splitDrive by what the drivetrain arrived at, for the gearbox to
    // use in the next step. With a ratio of 0 the estimate stays.
    if (mGearBox.getRearEndRatio() != 0.0f)
        mDrivenAxleVelocity = mDriveTrain.mShaftSpeed / mGearBox.getRearEndRatio();
    updateSteering();
}

void BulletVehicleSim::calcEngine(float throttle, float dt)
{
    if (mStopped)
    {
        mEngine.mAngularVelocity = 0.0f;
    }
    else if (mEngine.mAngularVelocity < mEngine.mIdleAngularVelocity)
    {
        // The load would stall the engine: let the clutch slip.
        mEngine.mAngularVelocity = mEngine.mIdleAngularVelocity;
        if (throttle > 0.1f)
            mGearBox.clutchSlip(STARTING_CLUTCH, cGearBoxSim::CLUTCH_TIME);
    }

    const float rpm = mEngine.getRpm();
    // The torque lies on a line between closed and full throttle: with -40 and 200, half throttle
    // gives -40 + 0.5 * 240 = 80.
    const float braking = lookupTorque(rpm, 0.0f, dt);
    mEngine.mTorque = mStopped ? 0.0f : braking + throttle * (lookupTorque(rpm, 1.0f, dt) - braking);
}

// The engine's friction works against its rotation: the default cubic gives 33 + 3.68 + 0.544 +
// 0.248 = 37.472 at 2000 rpm, so the torque is -37.472. The table takes over only below its last
// rpm and where it gives more than 0. Beyond that the friction alone is left, which keeps the
// engine from revving on.
float BulletVehicleSim::lookupTorque(float rpm, float throttle, float dt) const
{
    const float x = std::abs(rpm) / 1000.0f;
    const float friction = ((mBrakeTorque[3] * x + mBrakeTorque[2]) * x + mBrakeTorque[1]) * x + mBrakeTorque[0];
    float torque = -signOf(rpm) * friction;
    if (throttle != 0.0f && !mTorqueTable.empty() && rpm < mTorqueTable.back().input)
    {
        const float full = lookupTable(mTorqueTable, rpm);
        if (full > 0.0f)
            torque = full * throttle + (1.0f - throttle) * torque;
    }
    if (torque * rpm < 0.0f)
    {
        // Friction may stop the engine within two steps, not turn it back.
        const float limit = std::abs(rpm / cEngineSim::RPM_PER_ANGULAR_SPEED) * mEngine.mInertia * 0.5f / dt;
        // The limit is half the torque that would take away all of the engine's speed in one step,
        // before the multiplier below.
        torque = std::clamp(torque, -limit, limit);
    }
    return torque * mEngine.mTorqueMultiplier;
}

void BulletVehicleSim::calcBrakes(float brake)
{
    for (BulletWheelSim& wheel : mWheels)
        wheel.mBrakeTorque = std::max(brake * wheel.mBrakeForce + std::abs(mHandbrake) * wheel.mHandbrakeForce, 0.0f);
}

/// How much of the drive each wheel takes part in, and how fast the driven axles turn.
void BulletVehicleSim::splitDrive()
{
    // The centre differential has a say only when all four wheels are driven. With a front share
    // of 0.4 and ratios of 0.25, the front wheels get 0.1 each and the rear ones 0.15, so the
    // total is 0.5.
    const bool fourDriven = hasFourDrivenWheels();
    const float frontShare = mDriveTrain.mCenter.split;
    mTotalDriveRatio = 0.0f;
    for (size_t i = 0; i < mWheels.size(); i++)
    {
        BulletWheelSim& wheel = mWheels[i];
        wheel.mActualDriveRatio = wheel.isDriven() ? wheel.mDriveRatio : 0.0f;
        if (fourDriven)
            wheel.mActualDriveRatio *= i < 2 ? frontShare : 1.0f - frontShare;
        mTotalDriveRatio += wheel.mActualDriveRatio;
    }
    // calcClutchSync and getShaftSpeed divide by the total, so without driven wheels it must not
    // be 0.
    if (mTotalDriveRatio < 0.001f)
        mTotalDriveRatio = 1.0f;

    float axleSpeeds[2] = {};
    // Takes the wheels in pairs and leaves out a last one without a partner. With several driven
    // axles but no four-wheel drive, the last driven axle sets the velocity.
    for (size_t i = 0; i + 1 < mWheels.size(); i += 2)
    {
        if (!mWheels[i].isDriven() || !mWheels[i + 1].isDriven())
            continue;
        const float split = i == 0 ? mDriveTrain.mFront.split : mDriveTrain.mRear.split;
        const float speed = mWheels[i].mAngularVelocity * (1.0f - split) + mWheels[i + 1].mAngularVelocity * split;
        axleSpeeds[i != 0] = speed;
        mDrivenAxleVelocity = -speed;
    }
    if (fourDriven)
        mDrivenAxleVelocity = -(axleSpeeds[0] * frontShare + axleSpeeds[1] * (1.0f - frontShare));
}

/// The torque that would bring the engine and the drivetrain to one speed, as the clutch's first guess.
void BulletVehicleSim::calcClutchSync()
{
    const bool engaged = mGearBox.isEngaged();
    const float ratio = mGearBox.getGearRatio();
    const float finalRatio = mGearBox.getRearEndRatio();
    float inertia = BASE_INERTIA;
    for (BulletWheelSim& wheel : mWheels)
    {
        // With the clutch open no wheel has a share. Otherwise the shares of the driven wheels add
        // up to 1: ratios of 0.1, 0.1, 0.15 and 0.15 become 0.2, 0.2, 0.3 and 0.3.
        wheel.mDrivePercent = engaged ? wheel.mActualDriveRatio / mTotalDriveRatio : 0.0f;
        if (wheel.isDriven() && engaged)
            inertia += wheel.mInertia / finalRatio;
    }
    mEngine.mClutchSyncTorque = 0.0f;
    if (!engaged)
        return;
    // Seen from the engine, what lies behind the gear shrinks with the square of the ratio: 3.2
    // counts as 0.8 at a ratio of 2. The return above keeps an open gear away from this division.
    inertia /= ratio * ratio;
    const float shaftSpeed = mDrivenAxleVelocity * finalRatio;
    mEngine.mClutchSyncTorque =
        inertia * (shaftSpeed * ratio - mEngine.mAngularVelocity) / (mEngine.mInertia + inertia) - mEngine.mTorque;
}

void BulletVehicleSim::applyTyreForce(BulletWheelSim& wheel, float dt)
{
    // The tyre's torque is a divisor further down, so a wheel that passes on next to nothing has
    // to leave here.
    if (wheel.mTyreForce.length2() <= 0.01f || std::abs(wheel.mTyreTorque) <= 0.001f)
        return;

    // What the brake had to do with the wheel's change of speed
    const float before = wheel.mAngularVelocity;
    const float after = wheel.mNewAngularVelocity;
    const float change = after - before;
    float braking;
    // The wheel went through zero, so the brake turned round within the step and its mean counts.
    // From 10 to -5 it worked one way for two thirds of the time and the other way for one third:
    // 5 * torque / -15, a third of it against the first direction.
    if (before * after < 0.0f)
    {
        braking = (before + after) * wheel.mBrakeTorque / change;
    }
    else if (std::abs(before + after) > 0.00001f)
    {
        braking = -wheel.mBrakeTorque * signOf(before + after);
    }
    else
    {
        const float limit = std::abs(wheel.mTyreTorque);
        braking = std::min(wheel.mBrakeTorque,
                           std::clamp(wheel.mFreeRollingVelocity * wheel.mTorqueSteepness, -limit, limit));
    }

    // The ground gets no more force than the wheel could hold against.
    float forwardShare = 1.0f;
    if (dt > 0.00001f)
    {
        // What the tyre must have supplied for the wheel to change speed as it did. Going from 20
        // to 18 rad/s in 0.02 s with an inertia of 5.7 takes -570. If the brake gave -270 of that,
        // -300 is left, and a tyre torque of -600 passes on half its forward force.
        const float held = change * wheel.mInertia / dt - wheel.mCenterDiffTorque - braking;
        forwardShare = std::clamp(held / wheel.mTyreTorque, 0.0f, 1.0f);
    }

    const btMatrix3x3 basis = wheel.getTransform().getBasis();
    const btVector3 arm = wheel.getGroundPoint() - getMatrix().getOrigin();
    const btVector3& force = wheel.mTyreForce;
    mChassis->wake();
    // The sideways force acts one unit above the ground, which changes how far it rolls the body.
    // The forward force stays at the contact point.
    mChassis->addForceAtPos(basis * btVector3(force.x(), force.y(), 0.0f), arm + btVector3(0.0f, 1.0f, 0.0f));
    mChassis->addForceAtPos(basis * btVector3(0.0f, 0.0f, force.z() * forwardShare), arm);
}

void BulletVehicleSim::applySuspensionForces(float dt)
{
    const btVector3 centre = getMatrix().getOrigin();
    for (const BulletWheelSim& wheel : mWheels)
    {
        // A wheel in the air has a suspension force of 0, so its push is zero and needs no test.
        const btVector3 push = wheel.getGroundNormal() * (wheel.getSuspensionForce() * dt);
        mChassis->applyImpulseAtPos(push, wheel.getGroundPoint() - centre);
        btRigidBody* ground = wheel.getGroundObject();
        if (!ground || ground->getInvMass() == 0.0f)
            continue;
        // The ground is pushed the other way, in proportion to its mass: a body of 100 kg gets 0.4
        // of the impulse. Static bodies have an inverse mass of 0 and were skipped.
        ground->applyImpulse(push * (-PUSH_ON_GROUND * ground->getMass()),
                             wheel.getGroundPoint() - ground->getCenterOfMassPosition());
        // A sleeping body would not move with its new velocity.
        ground->activate();
    }
}

void BulletVehicleSim::handleAeroDynamics(float dt)
{
    // The drag grows in proportion to the speed. It acts at the chassis' origin, so it slows the
    // vehicle without turning it.
    mChassis->addForceAtPos(getLinearVelocity() * (-mAirDrag * dt * 1000.0f), {0.0f, 0.0f, 0.0f});
}

/// All wheels roll around one point, so the inner ones turn further.
void BulletVehicleSim::updateSteering()
{
    const float angle = mSteerAxis * MAX_STEERING_ANGLE;
    for (BulletWheelSim& wheel : mWheels)
    {
        float steering = 0.0f;
        if (wheel.mSteered && std::abs(angle) > 0.001f)
        {
            // The turning point lies at x = -radius. An angle of 0.5 gives a radius of 3.66; a
            // wheel at x = -0.8 then turns by atan(2 / 2.86) = 0.61 and one at 0.8 by atan(2 /
            // 4.46) = 0.42. Small angles were sorted out above, as the tangent of 0 would divide
            // by zero.
            const float radius = WHEELBASE / std::tan(angle);
            const float x = wheel.mConnectionPoint.x();
            steering = radius > 0.0f ? std::atan2(WHEELBASE, x + radius) : -std::atan2(WHEELBASE, -radius - x);
        }
        wheel.setSteering(steering);
    }
}

// Needs the chassis that create makes. The pedals, the steering axis and the stopped and blocked
// flags keep their values.
void BulletVehicleSim::reset()
{
    mChassis->setLinearVelocity({0.0f, 0.0f, 0.0f});
    mChassis->setAngularVelocity({0.0f, 0.0f, 0.0f});
    mDriveTrain.mShaftSpeed = 0.0f;
    mEngine.reset();
    mGearBox.reset();
    for (BulletWheelSim& wheel : mWheels)
        wheel.reset();
}

void BulletVehicleSim::setSteerAxis(float axis)
{
    mSteerAxis = std::clamp(axis, -1.0f, 1.0f);
}

int BulletVehicleSim::getWheelsOnGround() const
{
    return int(std::ranges::count_if(mWheels, &BulletWheelSim::hasContact));
}

float BulletVehicleSim::getDrivenWheelAngvel() const
{
    float sum = 0.0f;
    int count = 0;
    for (const BulletWheelSim& wheel : mWheels)
    {
        if (!wheel.isDriven())
            continue;
        sum += wheel.mAngularVelocity;
        count++;
    }
    return count ? sum / count : 0.0f;
}

float BulletVehicleSim::getShaftSpeed() const
{
    float sum = 0.0f;
    for (const BulletWheelSim& wheel : mWheels)
        sum -= wheel.mNewAngularVelocity * wheel.mActualDriveRatio;
    return sum / mTotalDriveRatio * mGearBox.getRearEndRatio();
}

bool BulletVehicleSim::hasFourDrivenWheels() const
{
    return mWheels.size() == 4 && std::ranges::all_of(mWheels, &BulletWheelSim::isDriven);
}
