#pragma once

#include "platform/jni/JniBridge.h"

/// How the device is held, in units of gravity. Measured by the Java class `com/utils/CCMotion` between `start` and
/// `stop`. Main thread only.
class cAccelerometer
{
public:
    struct sReading
    {
        double x = 0.0, y = 0.0, z = 0.0;
    };

    static cAccelerometer& get();

    bool isAvailable();
    void start(float interval); // seconds from reading to reading
    void stop();
    const sReading& getReading() const { return mReading; } // the latest

    void onSensorChanged(float x, float y, float z); // metres per second squared, as Android measures them

private:
    cAccelerometer();

    cJavaInstance mJava;
    jmethodID mIsAvailable;
    jmethodID mStart;
    jmethodID mStop;
    jmethodID mGetData; // for asking; readings also come unasked
    sReading mReading;
};
