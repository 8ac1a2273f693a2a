#pragma once

class btMatrix3x3;

class BulletWheelSim;

/// Tyre model of `BulletVehicleSim`, after the Magic Formula: from how a wheel slips and what it carries to the force
/// in its contact patch.
class cPacejka
{
public:
    static constexpr int PARAM_COUNT = 37;

    float getParam(int number) const; // 0 for a number that there isn't
    void setParam(int number, float value);
    void setExtraFriction(float friction) { mExtraFriction = friction; }
    void setMultipliers(float shape, float friction, float rolling);

    /// Adds the tyre's torque to the wheel and sets its force. `basis` is the wheel's place in the world.
    void calculate(float load, BulletWheelSim& wheel, const btMatrix3x3& basis) const;

    /// The force of a slip, whatever its direction.
    float pacejkaForce(float slip, float load, float speed, float stiffness) const;
    /// A tyre can't use all of a heavy load.
    static float calculateEffectiveLoad(float load, float saturation, float blend);

private:
    enum eParam
    {
        Shape = 0,
        FrictionByLoad = 1,
        Friction = 2,
        MinStiffnessByLoad = 3,
        Stiffness = 4,
        CurvatureByLoad2 = 6,
        CurvatureByLoad = 7,
        Curvature = 8,
        SlipShiftByLoad = 9,
        SlipShift = 10,
        LoadSaturation = 11,
        RollingResistance = 13,
        LoadSaturationBlend = 14,
        StiffnessLoadOffset = 15,
        StiffnessLoadReference = 16,
        MinStiffness = 21,
        ForwardBias = 28,
        FadingSpeed = 33,
        SideForceFactor = 36,
    };

    // By number. Those without a name are kept for the files that set them, but no formula asks for them.
    float mParams[PARAM_COUNT] = {1.3f, 0.0f,    1.3f,   10.0f,   23.35f, 0.0f,    0.0f,    0.0f, 0.0f, 0.0f,
                                  0.0f, 6650.0f, 1.001f, 0.0009f, 1.0f,   2063.0f, 3765.0f, 0.0f, 0.0f, 0.0f,
                                  0.0f, 1.0f,    1.0f,   1.0f,    0.0f,   0.0f,    10.0f,   0.0f, 0.1f, 0.0f,
                                  0.5f, 0.0f,    0.0f,   2000.0f, 0.0f,   0.0f,    1.0f};
    float mShapeMultiplier = 1.0f;
    float mFrictionMultiplier = 1.0f;
    float mRollingMultiplier = 1.0f;
    float mExtraFriction = 1.0f;
};
