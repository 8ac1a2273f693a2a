#pragma once

#include <cstdint>

/// What the player did, as the shell queues it.
namespace eShellEvent
{
enum Enum
{
    None = 0,       // ends the frame's input
    Character = 4,  // code: the character
    KeyDown = 5,    // code: the key; Android's back key is KEY_BACK
    KeyUp = 6,      // code: the key
    MouseWheel = 7, // code: the wheel's delta
    MousePressed = 8,
    MouseReleased = 9,
    MouseMoved = 10,
    ControllerButtonDown = 13, // code: the controller's id; value: the button
    ControllerButtonUp = 14,
    ControllerConnected = 15, // code: the controller's id; value: its kind
    ControllerDisconnected = 16,
    TouchBegan = 17, // code: the finger's slot, 0 to 4; x, y
    TouchEnded = 18,
    TouchCancelled = 19,
    TouchMoved = 20,
    KeyboardShown = 21,
    KeyboardHidden = 22,
    Text = 23, // text, and value: its length; longer texts come in several events
    DeleteBackward = 24,
};
}

struct sShellEvent
{
    static constexpr uint32_t KEY_BACK = 279;
    static constexpr int MAX_TEXT = 8; // bytes of UTF-8

    eShellEvent::Enum type = eShellEvent::None;
    uint32_t code = 0;
    int32_t value = 0;
    float x = 0.0f; // pixels from the view's left edge
    float y = 0.0f; // pixels from its top
    char text[MAX_TEXT] = {};
};
