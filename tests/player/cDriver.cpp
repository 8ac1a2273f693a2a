#include "tests/player/cDriver.h"

#include "engine/physics/vehicle/BulletVehicle.h"
#include "tests/support/cRunningGame.h"

using namespace Zelk;

static constexpr float TURNING_RADIUS = 5.0f;                               // metres
static constexpr float PARKING_REACH = 2.5f;                                // metres
static constexpr float TOO_CLOSE = 10.0f, IN_RANGE = 15.0f;                 // metres; of a target; guns reach 17
static constexpr float STANDING = 1.0f, CRAWL = 3.0f, TURNING_SPEED = 7.0f; // metres a second
static constexpr float BRAKING = 8.0f, CORNERING = 11.0f;                   // metres a second, each second

/// The fastest from which the car can slow down to a speed within so many metres.
static float brakingFor(float way, float speed)
{
    return std::sqrt(square(speed) + 2.0f * BRAKING * std::max(way, 0.0f));
}

/// The fastest at which the car reaches a place that lies off its nose.
static float corneringFor(float bearing, float distance)
{
    const float radius = arcRadiusFor(bearing, distance);
    return std::abs(bearing) > HALF_PI ? TURNING_SPEED : std::max(TURNING_SPEED, std::sqrt(CORNERING * radius));
}

void cDriver::setErrand(const sErrand& errand)
{
    constexpr float SAME_PLACE = 2.0f, ASTRAY = 6.0f; // metres
    constexpr float STALE = 1.5f;                     // seconds

    mErrand = errand;
    if (mWay.empty() || mWayAge > STALE || groundDistance(mWay.back(), errand.place) > SAME_PLACE ||
        groundDistance(mWay[findPlaceOnWay()], mCar.getPosition()) > ASTRAY)
        planWay();
    else
        mWay.back() = errand.place;
}

void cDriver::drive(float dt)
{
    mWayAge += dt;
    watchProgress(dt);
    if (mBackOutWay > 0.0f)
        backOut(dt);
    else if (!park())
        followWay(dt);
}

// --- the way --------------------------------------------------------------------------------------------------------

/// From where the car is about to be, so that of two ways round a thing he keeps to the one he is on.
void cDriver::planWay()
{
    constexpr float COMMITTED = 0.3f; // seconds

    const vec3 car = mCar.getPosition(), soon = car + forwardOf(mCar) * (COMMITTED * getForwardSpeed());
    mWay = mMap.findWay(mMap.getWorstToll(car, soon) < cRoadMap::SOLID_TOLL ? soon : car, mErrand.place);
    mWayAge = 0.0f;
}

size_t cDriver::findPlaceOnWay() const
{
    const vec3 car = mCar.getPosition();
    return std::ranges::min_element(mWay, {}, [&](const vec3& each) { return lengthSquared(flat(each - car)); }) -
           mWay.begin();
}

size_t cDriver::findAim() const
{
    constexpr size_t NEAREST = 4, FURTHEST = 28; // points of the way

    const size_t passed = findPlaceOnWay();
    size_t aim = passed;
    float accepted = std::max(cRoadMap::NARROW_TOLL, mMap.getToll(mCar.getPosition()));
    for (size_t i = passed; i < std::min(passed + FURTHEST, mWay.size()); i++)
    {
        accepted = std::max(accepted, mMap.getToll(mWay[i])); // no short cut may be worse than the way itself
        if (i <= passed + NEAREST || mMap.getWorstToll(mCar.getPosition(), mWay[i]) <= accepted)
            aim = i;
    }
    return aim;
}

// --- driving --------------------------------------------------------------------------------------------------------

bool cDriver::park()
{
    if (mErrand.manner != sErrand::Park || groundDistance(mCar.getPosition(), mErrand.place) > PARKING_REACH)
        return false;
    const float speed = getForwardSpeed();
    hold(speed > STANDING ? -1 : speed < -STANDING, 0);
    return true;
}

/// The gun only sees ahead, so he backs away from what comes at him.
bool cDriver::holdTarget()
{
    constexpr float IN_THE_SIGHTS = 0.35f, DEAD_AHEAD = 0.1f; // radians

    const vec3 car = mCar.getPosition(), target = mErrand.place;
    const float distance = groundDistance(car, target), bearing = bearingOf(mCar, target), speed = getForwardSpeed();
    const bool tooClose = distance < TOO_CLOSE, sighted = distance < IN_RANGE && std::abs(bearing) < IN_THE_SIGHTS;
    if (mErrand.manner != sErrand::Shoot || !(tooClose || sighted))
        return false;

    // Backwards the nose swings away from the side to which he steers.
    const int backwards = bearing > DEAD_AHEAD ? -1 : bearing < -DEAD_AHEAD;
    if (std::abs(bearing) > HALF_PI)
        hold(1, 0);
    else
        hold(tooClose || speed > STANDING ? -1 : 0, speed > 0.0f ? steerTowards(bearing, distance) : backwards);
    return true;
}

void cDriver::followWay(float)
{
    constexpr float SPEEDING = 1.5f;                 // metres a second over the limit
    constexpr float BOXED_IN = 2.0f, OVERRUN = 3.0f; // metres
    constexpr float CRASH_ZONE = 5.0f;               // metres
    constexpr float THREE_POINT_TURN = 2.5f;         // metres backwards
    constexpr float ASIDE = 0.8f;                    // radians

    if (holdTarget())
        return;
    const size_t aim = findAim();
    const float bearing = bearingOf(mCar, mWay[aim]), distance = groundDistance(mCar.getPosition(), mWay[aim]);
    const float toGo = groundDistance(mCar.getPosition(), mErrand.place), speed = getForwardSpeed();

    const float stoppingWay = square(speed) / (2.0f * BRAKING) + TURNING_RADIUS;
    const float beyond = mErrand.manner == sErrand::Ram     ? OVERRUN
                         : mErrand.manner == sErrand::Crash ? -CRASH_ZONE
                                                            : 0.0f;
    const sCourse course = chooseCourse(bearing, std::min(stoppingWay, toGo + beyond));

    // Steering towards a place within the turning circle only goes round it.
    const bool tooTight = std::abs(bearing) > ASIDE && toGo < 2.0f * TURNING_RADIUS * std::abs(std::sin(bearing));
    if ((speed < CRAWL && course.room < BOXED_IN) || (speed < TURNING_SPEED + SPEEDING && tooTight))
        return startBackingOut(-1, bearing, THREE_POINT_TURN);

    const float limit = getSpeedLimit(course, aim);
    const int pedal = speed < limit ? 1 : speed > limit + SPEEDING ? -1 : 0;
    const bool swerves = course.bearing != bearing; // and at once, not in an arc to the aim
    hold(pedal, speed < -STANDING ? 0 : steerTowards(course.bearing, swerves ? 0.0f : distance));
}

cDriver::sCourse cDriver::chooseCourse(float bearing, float reach) const
{
    // Radians. An obstacle is worth so much of a swerve, at the end of his reach and right before him.
    constexpr float SWERVES[] = {0.0f, 0.12f, -0.12f, 0.25f, -0.25f, 0.45f, -0.45f, 0.7f, -0.7f, 1.0f, -1.0f};
    constexpr float FAR_OBSTACLE = 0.75f, NEAR_OBSTACLE = 2.5f;

    sCourse best;
    float lowest = UNWANTED;
    for (const float swerve : SWERVES)
    {
        const float room = measureRoom(bearing + swerve, reach);
        const float cost = std::abs(swerve) + (room < reach ? mix(NEAR_OBSTACLE, FAR_OBSTACLE, room / reach) : 0.0f);
        if (cost < lowest)
            best = {bearing + swerve, room}, lowest = cost;
        if (room >= reach)
            break;
    }
    return best;
}

float cDriver::measureRoom(float bearing, float reach) const
{
    constexpr float STEP = 0.75f;     // metres
    constexpr float REACTION = 0.15f; // seconds until the wheel has turned

    const float speed = std::max(getForwardSpeed(), 0.0f);
    const float turnPerStep = STEP / std::max(TURNING_RADIUS, square(speed) / CORNERING);
    const float nose = headingOf(forwardOf(mCar));

    vec3 place = mCar.getPosition();
    float turned = 0.0f, toll = mMap.getToll(place);
    for (float way = 0.0f; way < reach; way += STEP)
    {
        if (way >= REACTION * speed)
            turned = moveTowards(turned, bearing, turnPerStep);
        place += directionOf(nose + turned) * STEP;
        // Who already touches a thing may go along it or away from it.
        const float before = std::exchange(toll, mMap.getToll(place));
        if (toll >= cRoadMap::SOLID_TOLL && toll > before)
            return way;
    }
    return UNWANTED;
}

float cDriver::getSpeedLimit(const sCourse& course, size_t aim) const
{
    constexpr size_t BEND = 12; // points of the way

    const vec3 car = mCar.getPosition(), corner = mWay[aim];
    const float distance = groundDistance(car, corner);
    float limit = std::min(corneringFor(course.bearing, distance), brakingFor(course.room, CRAWL));

    if (aim + BEND < mWay.size())
    {
        const vec3 onwards = mWay[aim + BEND] - corner;
        const float bend = wrapAngle(headingOf(onwards) - headingOf(corner - car));
        limit = std::min(limit, brakingFor(distance, corneringFor(bend, length(flat(onwards)))));
    }
    if (mErrand.manner == sErrand::Park || mErrand.manner == sErrand::Shoot)
    {
        const float halt = mErrand.manner == sErrand::Park ? PARKING_REACH : IN_RANGE;
        limit = std::min(limit, brakingFor(groundDistance(car, mErrand.place) - halt, CRAWL));
    }
    return limit;
}

// --- getting stuck --------------------------------------------------------------------------------------------------

void cDriver::watchProgress(float dt)
{
    constexpr float PROGRESS = 0.8f, BACKING_OUT = 3.0f; // metres

    if (groundDistance(mCar.getPosition(), mLastProgress) > PROGRESS || mPedal == 0)
    {
        mLastProgress = mCar.getPosition();
        mStuckTime = 0.0f;
    }
    else if ((mStuckTime += dt) > mPatience)
    {
        // Not twice in the same way: what failed once would fail for ever.
        mTimesStuck++;
        const float bearing = bearingOf(mCar, mWay[findAim()]);
        startBackingOut(-mPedal, mTimesStuck % 3 ? bearing : -bearing, BACKING_OUT * (mTimesStuck % 2 ? 1.0f : 1.5f));
    }
}

/// The nose swings towards the bearing meanwhile.
void cDriver::startBackingOut(int pedal, float bearing, float way)
{
    mBackOutWay = way;
    mStuckTime = 0.0f;
    mBackOutPedal = pedal;
    mBackOutSide = bearing > 0.0f ? pedal : -pedal;
}

void cDriver::backOut(float dt)
{
    const float progress = float(mBackOutPedal) * getForwardSpeed();
    mBackOutWay -= std::max(progress, 0.0f) * dt;
    hold(mBackOutPedal, progress > -STANDING ? mBackOutSide : 0);
}

// --- the keys -------------------------------------------------------------------------------------------------------

float cDriver::getForwardSpeed() const
{
    return mCar.getPhysicsVehicle()->getSignedVehicleSpeed();
}

/// A key turns the wheel on and on, so it is only held until the wheel stands right for the arc to the aim.
int cDriver::steerTowards(float bearing, float distance) const
{
    constexpr float FORESIGHT = 0.18f;                // seconds that the car goes on turning after the key is let go
    constexpr float GRIP = 9.0f;                      // metres: twice the wheelbase, and more for the tyres' slip
    constexpr float NEAREST = 5.0f, FURTHEST = 12.0f; // metres

    const float miss = bearing - FORESIGHT * mCar.getBone()->getAngularVelocity().y();
    const float wanted = miss * GRIP / std::clamp(distance, NEAREST, FURTHEST), wheel = mCar.getSteerAngle();
    const int side = wanted > 0.0f ? 1 : -1;
    return std::abs(wanted) > float(side) * wheel + 0.02f ? side : 0;
}

void cDriver::hold(int pedal, int side)
{
    const auto change = [](int& held, int wanted, int positiveKey, int negativeKey) {
        if (held == wanted)
            return;
        if (held != 0)
            cRunningGame::key(held > 0 ? positiveKey : negativeKey, false);
        if (wanted != 0)
            cRunningGame::key(wanted > 0 ? positiveKey : negativeKey, true);
        held = wanted;
    };
    change(mPedal, pedal, eGuiKey::Up, eGuiKey::Down);
    change(mSide, side, eGuiKey::Left, eGuiKey::Right);
}
