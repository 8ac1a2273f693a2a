// What the activity and its helpers tell the game.

#include "platform/director/cGLView.h"
#include "platform/natives/natives.h"

SHELL_NATIVE(void, GameActivity, nativeCutoutChanged)
(JNIEnv*, jclass, jfloat left, jfloat right, jfloat top, jfloat bottom)
{
    cGLView::get().setCutout({left, right, top, bottom});
}
