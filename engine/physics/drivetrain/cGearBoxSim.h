#pragma once

class BulletVehicleSim;

/// How a gear change holds back the next ones.
namespace eGearChangeMode
{
enum Enum
{
    Up = 0,
    Down = 1,
    Direction = 2, // between forwards and backwards: nothing waits
    Any = 3,       // whatever the current gear
};
}

/// Clutch and automatic gearbox of a `BulletVehicleSim`, not of the game's own cars. Gear 0 is neutral, 1 to 8 drive
/// forwards, and 9 backwards, which `Zelk::cCarEngine` calls -1: here gears are numbered as in the vehicle's file.
class cGearBoxSim
{
public:
    static constexpr int REVERSE_GEAR = 9;
    static constexpr float CLUTCH_TIME = 0.32f; // seconds from open to closed

    void init(int gearCount, float reverseRatio, float finalRatio);
    void setRatio(int gear, float ratio); // ignores gears that there aren't
    void reset();                         // to neutral

    /// Lets the clutch move on and chooses the gear. `brake` is the pedal that brakes at the moment.
    void update(BulletVehicleSim& vehicle, float brake, float dt);
    /// Takes effect at the end of an update. Gears that can't be reached from the current one are refused.
    void changeGear(eGearChangeMode::Enum mode, int gear);
    /// Opens the clutch by hand for some seconds: 1 is fully open.
    void clutchSlip(float clutch, float time);

    int getCurrentGear() const { return mCurrentGear; }
    float getGearRatio() const { return mRatios[mCurrentGear]; }
    float getRearEndRatio() const { return mFinalRatio; }
    float getClutch() const { return mClutch; } // 0 closed, 1 fully open
    /// The drivetrain is coupled to the engine.
    bool isEngaged() const { return getGearRatio() * mFinalRatio != 0.0f && mClutch < 0.89f; }

private:
    void updateTransmission(const BulletVehicleSim& vehicle, float brake, float dt);
    void autotransmissionUp(const BulletVehicleSim& vehicle, float rpm, float torque, float dt);
    void autotransmissionDown(const BulletVehicleSim& vehicle, float rpm, float torque, float dt);

    int mCurrentGear = 0;
    int mTargetGear = 0;
    int mGearCount = 0;       // forward
    float mRatios[10] = {};   // by gear
    float mFinalRatio = 0.0f; // of the rear end
    float mClutch = 0.0f;
    float mClutchTimer = 0.0f;    // seconds until the clutch is closed
    float mUpShiftTimer = 0.0f;   // seconds until the gearbox may shift up again
    float mDownShiftTimer = 0.0f; // seconds until it may shift down again
    float mReverseDelay = 0.0f;   // seconds until a standing vehicle that brakes goes into reverse
    bool mReversePending = false;
};
