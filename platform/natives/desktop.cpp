// What only a desktop has: a folder of assets instead of a package, and a keyboard to drive with.

#ifndef __ANDROID__

#include "platform/android/asset_root.h"
#include "platform/director/cDirector.h"
#include "platform/natives/natives.h"

SHELL_NATIVE(void, GameUtility, nativeSetApkPath)(JNIEnv*, jclass, jstring path)
{
    setAssetRoot(fromJavaString(path).c_str());
}

SHELL_NATIVE(void, GameRenderer, nativeKeyboard)(JNIEnv*, jclass, jint key, jboolean down)
{
    cDirector::get().pushEvent({.type = down ? eShellEvent::KeyDown : eShellEvent::KeyUp, .code = uint32_t(key)});
}

#endif
