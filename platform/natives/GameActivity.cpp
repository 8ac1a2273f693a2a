// What the system tells the game about the device.

#include "platform/director/cAccelerometer.h"
#include "platform/director/cGLView.h"
#include "platform/natives/natives.h"

SHELL_NATIVE(void, GameActivity, nativeCutoutChanged)
(JNIEnv*, jclass, jfloat left, jfloat right, jfloat top, jfloat bottom)
{
    cGLView::get().setCutout({left, right, top, bottom});
}

extern "C" JNIEXPORT void JNICALL Java_com_utils_CCMotion_onSensorChanged(JNIEnv*, jobject, jfloat x, jfloat y,
                                                                          jfloat z, jlong timestamp)
{
    cAccelerometer::get().onSensorChanged(x, y, z);
}
