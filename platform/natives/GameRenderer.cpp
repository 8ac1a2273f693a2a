// The drawing thread: start, frames, and what the player does.

#include "engine/core/cTaskManager.h"
#include "engine/core/profiler.h"
#include "game/app/MyApplication.h"
#include "game/app/cApplication.h"
#include "platform/director/cDirector.h"
#include "platform/director/cGLView.h"
#include "platform/director/shellCalls.h"
#include "platform/natives/natives.h"

#include <android/log.h>
#include <bgfx/bgfx.h>

// Android's own numbers for these keys, as nativeKeyDown receives them.
static constexpr jint ANDROID_KEY_BACK = 4;
static constexpr jint ANDROID_KEY_MENU = 82;

// --- start, pause and return ----------------------------------------------------------------------------------------

/// The context is a new one: everything that lived in the old one has to be made again.
static void restartGraphics()
{
    // Nothing is rebuilt in this call. It arms the reset and puts its phase back to 0, while the
    // running game keeps its state.
    app->mResetArmed = true;
    app->mResetPhase = 0;
    // The new context may come with a new drawing thread, and tasks for the main thread have to
    // run on the one that draws now.
    if (auto* tasks = cSingleton<Zelk::cTaskManager>::mSingleton)
        tasks->setCurrentThreadAsMainThread();
    showLoadingWindowJNI("Wreckhaven");
}

static void startGame(int width, int height)
{
    hideLoadingWindowJNI();
    // The longer side becomes the width, in whichever order Java names them: 1080 by 1920 gives a
    // frame of 1920 by 1080.
    cGLView::get().setFrameSize(float(std::max(width, height)), float(std::min(width, height)));
    cDirector::get().setDeltaTimeSmoothing(true);

    // startGame runs only while `app` is null, and its last line needs `app`, so both objects must
    // be made before that.
    new MyApplication;
    auto* game = new cApplication(0);
    if (isCloudSyncDisabled())
    {
        __android_log_write(ANDROID_LOG_DEBUG, "game", "nativeInit - CloudSyncDisabled");
        game->setDebugFeatures(1);
    }
    app->applicationDidFinishLaunching();
}

// Can run more than once in a process. Without `app` it starts the game; otherwise the game goes
// on, only its graphics are renewed, and the size is ignored.
SHELL_NATIVE(void, GameRenderer, nativeInit)(JNIEnv*, jclass, jint width, jint height)
{
    __android_log_print(ANDROID_LOG_DEBUG, "game", "nativeInit w:%d h:%d", width, height);
    if (app)
        restartGraphics();
    else
        startGame(width, height);
}

// One frame: the measured time drives the step, then bgfx gets what was drawn. `app` isn't checked
// here, so nativeInit has to come first.
SHELL_NATIVE(void, GameRenderer, nativeRender)(JNIEnv*, jclass)
{
    app->step(cDirector::get().measureFrame());
    bgfx::frame();
    Zelk::ProfileNextFrame();
}

SHELL_NATIVE(void, GameRenderer, nativeOnPause)(JNIEnv*, jclass)
{
    // A pause can come before the game was started, and then there is nobody to tell.
    if (app)
        app->applicationDidEnterBackground();
}

SHELL_NATIVE(void, GameRenderer, nativeOnResume)(JNIEnv*, jclass)
{
    if (app)
        app->applicationWillEnterForeground();
}

// --- touches --------------------------------------------------------------------------------------------------------

using tTouch = void (cGLView::*)(int64_t pointer, float x, float y);

// Copies the Java arrays, so nothing has to be released, and makes one call per pointer. Both
// coordinate arrays must be at least as long as `pointers`, whose length serves for all three.
// Pointers 0 and 2 with xs 10, 50 and ys 20, 60 become touch(0, 10, 20) and touch(2, 50, 60).
static void forEachTouch(JNIEnv* env, jintArray pointers, jfloatArray xs, jfloatArray ys, tTouch touch)
{
    const jsize count = env->GetArrayLength(pointers);
    std::vector<jint> pointer(count);
    std::vector<jfloat> x(count), y(count);
    env->GetIntArrayRegion(pointers, 0, count, pointer.data());
    env->GetFloatArrayRegion(xs, 0, count, x.data());
    env->GetFloatArrayRegion(ys, 0, count, y.data());
    for (jsize i = 0; i < count; i++)
        (cGLView::get().*touch)(pointer[i], x[i], y[i]);
}

SHELL_NATIVE(void, GameRenderer, nativeTouchesBegin)(JNIEnv*, jclass, jint pointer, jfloat x, jfloat y)
{
    cGLView::get().touchBegan(pointer, x, y);
}

SHELL_NATIVE(void, GameRenderer, nativeTouchesEnd)(JNIEnv*, jclass, jint pointer, jfloat x, jfloat y)
{
    cGLView::get().touchEnded(pointer, x, y);
}

SHELL_NATIVE(void, GameRenderer, nativeTouchesMove)
(JNIEnv* env, jclass, jintArray pointers, jfloatArray xs, jfloatArray ys)
{
    forEachTouch(env, pointers, xs, ys, &cGLView::touchMoved);
}

SHELL_NATIVE(void, GameRenderer, nativeTouchesCancel)
(JNIEnv* env, jclass, jintArray pointers, jfloatArray xs, jfloatArray ys)
{
    forEachTouch(env, pointers, xs, ys, &cGLView::touchCancelled);
}

// --- keys and text --------------------------------------------------------------------------------------------------

/// True tells Android that the key is done with.
SHELL_NATIVE(jboolean, GameRenderer, nativeKeyDown)(JNIEnv*, jclass, jint androidKey)
{
    if (androidKey == ANDROID_KEY_BACK)
        cDirector::get().pushEvent({.type = eShellEvent::KeyDown, .code = sShellEvent::KEY_BACK});
    // The menu key is claimed but causes no event. Any other key, such as volume, is left to
    // Android.
    return androidKey == ANDROID_KEY_BACK || androidKey == ANDROID_KEY_MENU;
}

SHELL_NATIVE(jboolean, GameRenderer, nativeKeyUp)(JNIEnv*, jclass, jint)
{
    return false;
}

SHELL_NATIVE(void, GameRenderer, nativeInsertText)(JNIEnv*, jclass, jstring text)
{
    cDirector::get().pushText(fromJavaString(text));
}

SHELL_NATIVE(void, GameRenderer, nativeDeleteBackward)(JNIEnv*, jclass)
{
    cDirector::get().pushEvent({.type = eShellEvent::DeleteBackward});
}

SHELL_NATIVE(jstring, GameRenderer, nativeGetContentText)(JNIEnv*, jclass)
{
    return toJavaString("");
}
