/*
 * Carries controller reports from Java to the game. The native functions only repost their
 * arguments to the main thread, where the single cGameControllers translates Android's numbers for
 * keys and axes. Buttons and connections leave as events of the director, while sticks and
 * triggers are stored with their controller until getAxisValue asks for them. The hat arrives as
 * an axis but leaves as button events, so what is pressed on it is remembered for each controller.
 */
#include "platform/director/cGameControllers.h"

#include "engine/core/cTaskManager.h"
#include "platform/director/cDirector.h"

using Zelk::runOnMainThread;

namespace
{

// Also marks keys in the table that a kind does not have; setButton then sends nothing.
constexpr int NO_BUTTON = 0;
// Named because the hat in setAxis has to give the same buttons as the directional pad's keys.
constexpr int BUTTON_LEFT = 3, BUTTON_RIGHT = 4, BUTTON_UP = 5, BUTTON_DOWN = 6;

/// Controllers of kind 1 have the four action buttons in other places, and two more.
int getButton(int androidKey, int kind)
{
    struct sButton
    {
        int androidKey;
        int button;
        int buttonOfKind1;
    };
    static constexpr sButton BUTTONS[] = {
        {96, 1, 12},                    // A
        {97, 2, 13},                    // B
        {99, 12, 1},                    // X
        {100, 13, 2},                   // Y
        {21, BUTTON_LEFT, BUTTON_LEFT}, // directional pad
        {22, BUTTON_RIGHT, BUTTON_RIGHT},
        {19, BUTTON_UP, BUTTON_UP},
        {20, BUTTON_DOWN, BUTTON_DOWN},
        {108, 7, 7},          // start
        {102, 8, 8},          // L1
        {103, 9, 9},          // R1
        {82, NO_BUTTON, 14},  // menu
        {188, NO_BUTTON, 15}, // button 1
    };
    // Key 96 gives button 1, but 12 for kind 1. Key 82 gives a button for kind 1 only.
    for (const sButton& button : BUTTONS)
        if (button.androidKey == androidKey)
            return kind == 1 ? button.buttonOfKind1 : button.button;
    return NO_BUTTON;
}

void pushEvent(eShellEvent::Enum type, int id, int value)
{
    cDirector::get().pushEvent({.type = type, .code = uint32_t(id), .value = value});
}

void pushButton(int id, int button, bool down)
{
    pushEvent(down ? eShellEvent::ControllerButtonDown : eShellEvent::ControllerButtonUp, id, button);
}

// --- what Java calls, on the thread where Android reports a controller ----------------------------------------------

void JNICALL buttonDown(JNIEnv*, jobject, jint id, jint kind, jint key)
{
    // The lambda copies the numbers, so it needs nothing of this call when it runs later.
    runOnMainThread([=] { cGameControllers::get().setButton(id, kind, key, true); });
}

void JNICALL buttonUp(JNIEnv*, jobject, jint id, jint kind, jint key)
{
    runOnMainThread([=] { cGameControllers::get().setButton(id, kind, key, false); });
}

void JNICALL axisChanged(JNIEnv*, jobject, jint id, jint, jint axis, jfloat value)
{
    // The kind is part of the Java signature but is not passed on, because axes mean the same for
    // each kind.
    runOnMainThread([=] { cGameControllers::get().setAxis(id, axis, value); });
}

void JNICALL connected(JNIEnv*, jobject, jint id, jint kind)
{
    runOnMainThread([=] { cGameControllers::get().connect(id, kind); });
}

void JNICALL disconnected(JNIEnv*, jobject, jint id, jint kind)
{
    runOnMainThread([=] { cGameControllers::get().disconnect(id, kind); });
}

// Some JNI headers declare the two strings without const, hence the casts. The function's type is
// lost here, so the compiler cannot check it against the signature: both must be changed together.
template <class Function>
JNINativeMethod nativeMethod(const char* name, const char* signature, Function* function)
{
    return {const_cast<char*>(name), const_cast<char*>(signature), reinterpret_cast<void*>(function)};
}

} // namespace

cGameControllers& cGameControllers::get()
{
    static cGameControllers* controllers = nullptr;
    if (!controllers)
    {
        // The pointer is set before Java starts, so a report that calls get() meanwhile finds this
        // object instead of making another.
        controllers = new cGameControllers;
        controllers->startJava(); // it may report controllers at once
    }
    return *controllers;
}

void cGameControllers::startJava()
{
    const JNINativeMethod natives[] = {
        nativeMethod("nativeGamepadButtonDown", "(III)V", buttonDown),
        nativeMethod("nativeGamepadButtonUp", "(III)V", buttonUp),
        nativeMethod("nativeGamepadAxisValueChanged", "(IIIF)V", axisChanged),
        nativeMethod("nativeGamepadConnected", "(II)V", connected),
        nativeMethod("nativeGamepadDisconnected", "(II)V", disconnected),
    };
    // The natives must be registered before init runs, since Java can call them from then on and
    // an unregistered one throws. When binding or registering fails, init is not called.
    if (mJava.bind("com/utils/GameControllerInput") && mJava.registerNatives(natives, std::size(natives)))
        mJava.callVoid(mJava.getMethod("init", "()V"));
}

int cGameControllers::getCount() const
{
    return int(std::count_if(mControllers.begin(), mControllers.end(), std::mem_fn(&sController::connected)));
}

float cGameControllers::getAxisValue(int id, int axis) const
{
    // The axis is the caller's number and indexes a fixed array, so it is checked first.
    if (axis < 0 || axis >= NumAxes)
        return 0.0f;
    for (const sController& controller : mControllers)
        if (controller.connected && controller.id == id)
            return controller.axes[axis];
    return 0.0f;
}

void cGameControllers::connect(int id, int kind)
{
    // Sent before a slot is sought, so a controller that finds all slots taken is still announced.
    // Its buttons work too, as setButton needs no slot, but setAxis ignores it.
    pushEvent(eShellEvent::ControllerConnected, id, kind);
    for (sController& controller : mControllers)
    {
        if (!controller.connected)
        {
            controller = {.connected = true, .id = id};
            return;
        }
    }
}

void cGameControllers::disconnect(int id, int kind)
{
    pushEvent(eShellEvent::ControllerDisconnected, id, kind);
    for (sController& controller : mControllers)
    {
        if (controller.connected && controller.id == id)
        {
            // Clears the axes and the hat as well, so the next controller in this slot starts at
            // rest.
            controller = {};
            return;
        }
    }
}

void cGameControllers::setButton(int id, int kind, int androidKey, bool down)
{
    if (const int button = getButton(androidKey, kind); button != NO_BUTTON)
        pushButton(id, button, down);
}

void cGameControllers::setAxis(int id, int androidAxis, float value)
{
    for (sController& controller : mControllers)
    {
        if (!controller.connected || controller.id != id)
            continue;
        switch (androidAxis)
        {
        case 0: controller.axes[LeftX] = value; break;
        // Android counts downwards as positive, the game upwards: a stick pushed fully up reports
        // -1 and is stored as 1.
        case 1: controller.axes[LeftY] = -value; break;
        case 11: controller.axes[RightX] = value; break;
        case 14: controller.axes[RightY] = -value; break;
        case 17: // left trigger
        case 23: // brake
            // Controllers differ in which of the two axes they report for a trigger. Both write
            // the same value, and the latest report counts.
            controller.axes[LeftTrigger] = value;
            break;
        case 18: // right trigger
        case 22: // gas
            controller.axes[RightTrigger] = value;
            break;
        case 15: // hat, sideways
            // Both directions are checked for each value. Going from -1 straight to 1 releases
            // left and then presses right; 0 releases whichever was pressed.
            pressHat(controller, controller.left, value == -1.0f, BUTTON_LEFT);
            pressHat(controller, controller.right, value == 1.0f, BUTTON_RIGHT);
            break;
        case 16: // hat, up and down
            pressHat(controller, controller.up, value == -1.0f, BUTTON_UP);
            pressHat(controller, controller.down, value == 1.0f, BUTTON_DOWN);
            break;
        }
    }
}

void cGameControllers::pressHat(const sController& controller, bool& pressed, bool press, int button)
{
    // Android may repeat a value that has not changed; only a change becomes an event. The flag is
    // a field of the same controller, passed separately because the controller itself is const
    // here.
    if (pressed == press)
        return;
    pressed = press;
    pushButton(controller.id, button, press);
}
