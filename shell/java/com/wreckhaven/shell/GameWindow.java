package com.wreckhaven.shell;

/** The window, its graphics context and the desktop around it. */
public final class GameWindow {
    /** Null, or what went wrong. */
    static native String open(String title, int width, int height, boolean visible);
    static native void setTitle(String title);
    static native int getWidth();
    static native int getHeight();

    /** Makes a context for the calling thread. Null, or what went wrong. */
    static native String createContext();
    static native void destroyContext();

    /** Paints over the frame that was drawn last. Pixels count from the bottom left corner. */
    static native void fill(int x, int y, int width, int height, int rgb);

    static native boolean savePicture(String path); // of the frame that was drawn last
    static native void swap();                      // shows it

    static native void showMessage(String title, String text);
    public static native void allowScreenSaver(boolean allow);
    public static native String getClipboardText();

    /** Game controllers are reported from now on. */
    public static native void watchControllers();

    /** Hands everything that happened since the last call to {@link Input}. */
    static native void pollInput();

    private GameWindow() {}
}
