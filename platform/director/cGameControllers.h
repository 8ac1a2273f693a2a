#pragma once

#include "platform/jni/JniBridge.h"

#include <array>

/// The game controllers that Java reports. Buttons become events of the director; sticks are asked for their position.
/// Created on first use. Main thread only.
class cGameControllers
{
public:
    enum eAxis
    {
        LeftX,
        LeftY, // up is positive
        RightX,
        RightY,
        LeftTrigger,
        RightTrigger,
        NumAxes,
    };

    static cGameControllers& get();

    int getCount() const;
    float getAxisValue(int id, int axis) const; // 0 for whatever does not exist

    // What Java reports, with Android's numbers for keys and axes.
    void connect(int id, int kind); // a ninth controller only gives events
    void disconnect(int id, int kind);
    void setButton(int id, int kind, int androidKey, bool down);
    void setAxis(int id, int androidAxis, float value);

private:
    struct sController
    {
        bool connected = false;
        int id = 0;
        std::array<float, NumAxes> axes{};
        bool left = false, right = false, up = false, down = false; // pressed on the hat
    };

    void startJava();
    void pressHat(const sController& controller, bool& pressed, bool press, int button);

    std::array<sController, 8> mControllers;
    cJavaInstance mJava;
};
