#pragma once

struct sShellEvent;

namespace Zelk
{

/// What the player did, as widgets see it. Handlers act only on the kinds they know.
namespace eGuiEvent
{
enum Enum
{
    Character = 0, // code: the character
    KeyDown = 1,   // code: the key
    KeyUp = 2,
    MouseWheel = 3,           // code: the wheel's delta
    MousePressed = 4,         // code: the button; x, y
    MouseReleased = 5,        // code: the button; x, y
    MouseMoved = 6,           // x, y
    ControllerButtonDown = 9, // code: the controller's id; value: the button
    ControllerButtonUp = 10,
    ControllerConnected = 11, // code: the controller's id; value: its kind
    ControllerDisconnected = 12,
    TouchBegan = 13, // code: the finger's slot, 0 to 4; x, y
    TouchEnded = 14,
    TouchCancelled = 15,
    TouchMoved = 16,
    FocusProbe = 17, // nothing was done: the focus cursor asks every frame which widgets can be reached
    KeyboardShown = 18,
    KeyboardHidden = 19,
    Text = 20, // text, and value: how many bytes it has; longer texts come in several events
    DeleteBackward = 21,
};
}

/// Keys and buttons with a fixed meaning. The shell decides which physical ones they are.
namespace eGuiKey
{
enum Enum
{
    Confirm = 278, // presses what has the focus
    Back = 279,
    Left = 291,
    Right = 292,
    Up = 293,
    Down = 294,
    None = 321,
};
}

namespace eGuiControllerButton
{
enum Enum
{
    None = 0,
    Confirm = 1,
    Back = 2,
    Left = 3,
    Right = 4,
    Up = 5,
    Down = 6,
    LeftShoulder = 8,
    RightShoulder = 9,
    X = 12,
    Y = 13,
};
}

struct sGuiEvent
{
    static constexpr int MAX_TEXT = 8; // bytes of UTF-8

    bool isTouch() const { return kind >= eGuiEvent::TouchBegan && kind <= eGuiEvent::TouchMoved; }
    bool isMouse() const { return kind >= eGuiEvent::MousePressed && kind <= eGuiEvent::MouseMoved; }

    eGuiEvent::Enum kind = eGuiEvent::Character;
    int code = 0;
    int value = 0;
    float x = 0.0f;
    float y = 0.0f; // from the bottom of the window once the GUI manager has it, before that from the top
    char text[MAX_TEXT] = {};
};

/// Hands what the shell queued to the GUI manager.
void GuiPushEvent(const sShellEvent& event);

} // namespace Zelk
