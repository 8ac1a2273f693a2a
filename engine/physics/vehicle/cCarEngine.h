#pragma once

#include "engine/physics/vehicle/lookupTable.h"

#include <span>
#include <vector>

namespace Zelk
{

class BulletVehicle;

/// Engine and automatic gearbox of a `BulletVehicle`.
///
/// In neutral the engine spins freely. In gear it turns with the driven wheels, and gives them torque in return; the
/// final ratio only scales its speed, not the torque.
class cCarEngine
{
public:
    /// Gear -1 is reverse, 0 neutral, and the forward gears start at 1.
    static constexpr int REVERSE_GEAR = -1;

    void setParams(BulletVehicle* vehicle, float idleRpm, float maxRpm, float frictionTorque, float inertia);
    /// Points of the torque curve, in the order of rising rpm.
    void addTorqueTableElem(float rpm, float torque) { mTorqueTable.push_back({rpm, torque}); }
    /// `ratios` starts with neutral's, which is 0. Seven fit.
    void setGearboxParams(std::span<const float> ratios, float finalRatio, float reverseRatio);
    /// Back to the ratios and the torque that the engine was made with. The reverse ratio and the gear count stay.
    void setDefaults();

    /// One step: torque to the driven wheels, speed from them, then the gearbox.
    void update(float dt, float throttle);

    float lookupTorque(float rpm) const { return lookupTable(mTorqueTable, rpm); }
    /// What a common engine of this maximum speed would give at the current rpm, whatever the table says.
    float lookupTorque2() const;
    /// What arrives at the axle at full throttle.
    float getCurrentTorque() const;

    int getCurrentGear() const { return mCurrentGear; }
    void setCurrentGear(int gear) { mCurrentGear = gear; }
    void gearUp();   // by hand; not beyond the top gear
    void gearDown(); // by hand; not below neutral
    void setAutoTransmissionEnabled(bool enabled) { mAutomatic = enabled; }

    /// A stopped engine has no rpm and drives nothing.
    bool isRunning() const { return mRunning; }
    void setRunning(bool running) { mRunning = running; }

    void tune_SetTorqueMul(float factor) { mTorqueMul = factor; }
    float tune_GetTorqueMul() const { return mTorqueMul; }

    float mRpm = 0.0f; // idle to maximum while the engine runs
    float mIdleRpm = 1000.0f;

private:
    static constexpr int MAX_GEARS = 7;

    float getRatio(int gear) const { return gear < 0 ? mReverseRatio : mGearRatios[gear]; }
    float getRpmInGear(int gear) const;
    void autoTransmission(float dt);
    void changeUp(float torque);
    void changeDown(float torque);
    void shiftTo(int gear);

    BulletVehicle* mVehicle = nullptr;
    std::vector<sLookupEntry> mTorqueTable; // by rpm
    float mTorqueMul = 1.0f;                // upgrades raise it
    float mFrictionTorque = 25.0f;
    float mInertia = 0.17f;
    float mMaxRpm = 7000.0f;
    float mSpeed = 0.0f; // rad/s, not held within the limits of the rpm
    bool mRunning = true;

    int mCurrentGear = 0;
    int mGearCount = 5; // with neutral
    float mGearRatios[MAX_GEARS] = {0.0f, 2.3f, 1.9f, 1.6f, 1.3f, 1.0f, 0.8f};
    float mReverseRatio = -1.2f;
    float mFinalRatio = 3.6f;
    bool mAutomatic = true;
    float mUpShiftTimer = 0.0f;   // seconds until the gearbox may shift up again
    float mDownShiftTimer = 0.0f; // seconds until it may shift down again
};

} // namespace Zelk
