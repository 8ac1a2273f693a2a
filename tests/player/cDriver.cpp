#include "tests/player/cDriver.h"

#include "tests/support/cRunningGame.h"

using namespace Zelk;

static constexpr float TURNING_RADIUS = 5.0f; // metres, as the next three
static constexpr float PARKING_REACH = 2.5f;
static constexpr float TOO_CLOSE = 11.0f, IN_RANGE = 15.0f; // of a target; guns reach 17
static constexpr float TURNING_SPEED = 8.0f;                // metres a second
static constexpr float BRAKING = 7.0f;                      // metres a second, each second

void cDriver::setErrand(const sErrand& errand)
{
    mErrand = errand;
    mWay = mMap.findWay(mCar.getPosition(), errand.place);
}

void cDriver::drive(float dt)
{
    constexpr float SPEEDING = 2.0f; // metres a second over the limit

    watchProgress(dt);
    if (mBackOutTime > 0.0f)
        return backOut(dt);

    const vec3 aim = findAim();
    const float distance = groundDistance(mCar.getPosition(), mErrand.place), bearing = bearingOf(mCar, aim);
    const float speed = getForwardSpeed();
    const int side = speed < -1.0f ? (bearing > 0.1f ? -1 : bearing < -0.1f)
                                   : steerTowards(bearing, groundDistance(mCar.getPosition(), aim));

    if (mErrand.manner == sErrand::Park && distance < PARKING_REACH)
        return hold(speed > 1.0f ? -1 : speed < -1.0f ? 1 : 0, 0);
    if (mErrand.manner == sErrand::Shoot && distance < IN_RANGE && std::abs(bearing) < 0.35f)
        return hold(distance < TOO_CLOSE || speed > 1.0f ? -1 : 0, side);
    if (mErrand.manner == sErrand::Shoot && distance < TOO_CLOSE)
        return std::abs(bearing) < HALF_PI ? hold(-1, side) : hold(1, 0);

    if (isInsideTurningCircle(bearing, distance))
    {
        const vec3 ahead = mCar.getPosition() + forwardOf(mCar) * (2.0f * TURNING_RADIUS);
        const bool roomAhead = mMap.getWorstToll(mCar.getPosition(), ahead) <= cRoadMap::NARROW_TOLL;
        return roomAhead && mErrand.manner == sErrand::Ram ? hold(speed < TURNING_SPEED, 0) : hold(-1, side);
    }
    const float limit = getSpeedLimit(bearing, distance);
    hold(speed < limit ? 1 : speed > limit + SPEEDING ? -1 : 0, side);
}

vec3 cDriver::findAim() const
{
    constexpr size_t NEAREST = 3, FURTHEST = 18; // points of the way

    const vec3 car = mCar.getPosition();
    const auto nearest =
        std::ranges::min_element(mWay, {}, [&](const vec3& each) { return groundDistance(each, car); });
    const size_t passed = nearest - mWay.begin();

    size_t aim = passed;
    float accepted = mMap.getToll(car); // no short cut may be worse than the way itself
    for (size_t i = passed; i < std::min(passed + FURTHEST, mWay.size()); i++)
    {
        accepted = std::max(accepted, mMap.getToll(mWay[i]));
        if (i <= passed + NEAREST || mMap.getWorstToll(car, mWay[i]) <= accepted)
            aim = i;
    }
    return mWay[aim];
}

float cDriver::getSpeedLimit(float bearing, float distance) const
{
    constexpr float TOP_SPEED = 22.0f, SHARP_TURN = 0.6f; // radians
    constexpr float CRAWL = 2.5f, CAUTIOUS_SPEED = 6.5f;  // metres a second
    constexpr float LOOK_AHEAD = 0.7f;                    // seconds

    const auto brakingFor = [](float way, float speed) {
        return std::sqrt(square(speed) + 2.0f * BRAKING * std::max(way, 0.0f));
    };
    float limit = mix(TOP_SPEED, TURNING_SPEED, saturate(std::abs(bearing) / SHARP_TURN));
    if (const float clearWay = groundDistance(mCar.getPosition(), findAim()); clearWay < distance - 1.0f)
        limit = std::min(limit, brakingFor(clearWay, TURNING_SPEED));
    const vec3 car = mCar.getPosition(), ahead = toEngine(mCar.getBone()->getLinearVelocity()) * LOOK_AHEAD;
    if (mMap.getWorstToll(car, car + ahead) > 3.0f * cRoadMap::NARROW_TOLL)
        limit = std::min(limit, CAUTIOUS_SPEED);
    if (mErrand.manner != sErrand::Ram)
        limit = std::min(
            limit, brakingFor(distance - (mErrand.manner == sErrand::Park ? 2.0f * PARKING_REACH : IN_RANGE), CRAWL));
    return limit;
}

/// Steering towards such a place only circles it.
bool cDriver::isInsideTurningCircle(float bearing, float distance) const
{
    return std::abs(bearing) > 0.7f && distance < 2.0f * TURNING_RADIUS * std::abs(std::sin(bearing)) - 1.0f;
}

void cDriver::watchProgress(float dt)
{
    constexpr float PROGRESS = 1.5f;                     // metres
    constexpr float PATIENCE = 1.1f, BACKING_OUT = 1.1f; // seconds

    if (groundDistance(mCar.getPosition(), mLastProgress) > PROGRESS || mPedal == 0 || mBackOutTime > 0.0f)
    {
        mLastProgress = mCar.getPosition();
        mStuckTime = 0.0f;
    }
    else if ((mStuckTime += dt) > PATIENCE)
    {
        // Not twice in the same way: what failed once would fail for ever.
        mTimesStuck++;
        mBackOutTime = BACKING_OUT * (mTimesStuck % 2 ? 1.0f : 1.5f);
        mBackOutPedal = -mPedal;
        mBackOutSide =
            (bearingOf(mCar, findAim()) > 0.0f ? 1 : -1) * (mTimesStuck % 3 ? mBackOutPedal : -mBackOutPedal);
    }
}

void cDriver::backOut(float dt)
{
    mBackOutTime -= dt;
    hold(mBackOutPedal, mBackOutSide);
}

float cDriver::getForwardSpeed() const
{
    return dot(toEngine(mCar.getBone()->getLinearVelocity()), forwardOf(mCar));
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
