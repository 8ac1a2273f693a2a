// What the system tells the game about the device. Android does so on threads of its own, so it waits for a frame.

#include "engine/core/cTaskManager.h"
#include "platform/director/cAccelerometer.h"
#include "platform/director/cGLView.h"
#include "platform/natives/natives.h"
#ifndef __ANDROID__
#include "platform/android/asset_root.h"
#endif

SHELL_NATIVE(void, GameActivity, nativeCutoutChanged)
(JNIEnv*, jclass, jfloat left, jfloat right, jfloat top, jfloat bottom)
{
    Zelk::runOnMainThread([=] { cGLView::get().setCutout({left, right, top, bottom}); });
}

/// Android finds the assets in the package by itself; on a desktop they lie in this folder.
SHELL_NATIVE(void, GameUtility, nativeSetApkPath)(JNIEnv*, jclass, jstring path)
{
#ifndef __ANDROID__
    setAssetRoot(fromJavaString(path).c_str());
#endif
}

extern "C" JNIEXPORT void JNICALL Java_com_utils_CCMotion_onSensorChanged(JNIEnv*, jobject, jfloat x, jfloat y,
                                                                          jfloat z, jlong timestamp)
{
    Zelk::runOnMainThread([=] { cAccelerometer::get().onSensorChanged(x, y, z); });
}
