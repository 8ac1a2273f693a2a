/*
 * Passes requests on to the Java object and keeps the latest reading, converted to units of
 * gravity, for the game to poll.
 */
#include "platform/director/cAccelerometer.h"

cAccelerometer& cAccelerometer::get()
{
    static cAccelerometer accelerometer;
    return accelerometer;
}

cAccelerometer::cAccelerometer()
{
    mJava.bind("com/utils/CCMotion");
    mIsAvailable = mJava.getMethod("isAccelerometerAvailable", "()Z");
    mStart = mJava.getMethod("startAccelerometerUpdate", "(F)V");
    mStop = mJava.getMethod("stopAccelerometerUpdate", "()V");
    mGetData = mJava.getMethod("getAccelerationData", "()[F");
}

bool cAccelerometer::isAvailable()
{
    return mJava.callBool(mIsAvailable);
}

void cAccelerometer::start(float interval)
{
    mJava.callVoid(mStart, interval);
}

void cAccelerometer::stop()
{
    mJava.callVoid(mStop);
}

void cAccelerometer::onSensorChanged(float x, float y, float z)
{
    constexpr double GRAVITY = -9.80665; // the sensor reports what holds the device up, not what pulls it down
    // Dividing by the negative constant also turns the direction round: a device lying on its back
    // measures z = 9.80665 and reads -1.
    mReading = {x / GRAVITY, y / GRAVITY, z / GRAVITY};
}
