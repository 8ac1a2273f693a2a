// What only a desktop has: a keyboard to drive with, and tests.

#ifndef __ANDROID__

#include "engine/core/random.h"
#include "platform/director/cDirector.h"
#include "platform/natives/natives.h"

SHELL_NATIVE(void, GameRenderer, nativeKeyboard)(JNIEnv*, jclass, jint key, jboolean down)
{
    // The key code goes through unchanged, and releases are reported too, unlike in nativeKeyDown
    // and nativeKeyUp.
    cDirector::get().pushEvent({.type = down ? eShellEvent::KeyDown : eShellEvent::KeyUp, .code = uint32_t(key)});
}

SHELL_NATIVE(void, GameRenderer, nativeSetSteadyFrameTime)(JNIEnv*, jclass, jfloat seconds)
{
    cDirector::get().setSteadyFrameTime(seconds);
}

SHELL_NATIVE(void, GameRenderer, nativeSetSeed)(JNIEnv*, jclass, jint seed)
{
    // A negative seed wraps around instead of failing: -1 becomes 4294967295.
    Zelk::gFixedSeed = unsigned(seed);
}

#endif
