package com.utils;

/** The device's accelerometer. A desktop has none. */
public final class CCMotion {
    private static final CCMotion INSTANCE = new CCMotion();

    public static CCMotion getInstance() {
        return INSTANCE;
    }

    public boolean isAccelerometerAvailable() {
        return false;
    }

    public void startAccelerometerUpdate(float interval) {}

    public void stopAccelerometerUpdate() {}

    public float[] getAccelerationData() {
        return new float[3];
    }

    private CCMotion() {}
}
