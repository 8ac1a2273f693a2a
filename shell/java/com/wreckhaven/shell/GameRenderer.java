package com.wreckhaven.shell;

/** The game's drawing side. Every native runs on the thread that owns the graphics context. */
public final class GameRenderer {
    private static long interval = 1_000_000_000 / 60; // nanoseconds

    static native void nativeInit(int width, int height);
    static native void nativeRender();
    static native void nativeOnPause();
    static native void nativeOnResume();

    static native void nativeTouchesBegin(int pointer, float x, float y);
    static native void nativeTouchesEnd(int pointer, float x, float y);
    static native void nativeTouchesMove(int[] pointers, float[] xs, float[] ys);
    static native void nativeTouchesCancel(int[] pointers, float[] xs, float[] ys);

    static native boolean nativeKeyDown(int androidKey);
    static native boolean nativeKeyUp(int androidKey);
    static native void nativeInsertText(String text);
    static native void nativeDeleteBackward();
    static native String nativeGetContentText();

    /** Keys that only a desktop has, with the game's own numbers. */
    static native void nativeKeyboard(int key, boolean down);

    /** Every frame takes this many seconds of the game's time, however long it is in the making. */
    static native void nativeSetSteadyFrameTime(float seconds);

    /** The game's dice begin with this number, not with the time of day. */
    static native void nativeSetSeed(int seed);

    /** Called by the game: how many seconds there should be from frame to frame. */
    public static void setAnimationInterval(double seconds) {
        interval = (long) (seconds * 1e9);
    }

    static long getInterval() {
        return interval;
    }

    private GameRenderer() {}
}
