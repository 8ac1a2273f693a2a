package com.wreckhaven.shell;

/** Small services that the game asks for. */
public final class GameUtility {
    /** Where the packaged assets are; on a desktop that is a folder. */
    static native void nativeSetApkPath(String path);

    public static int getDPI() {
        return 160; // what Android calls a medium density
    }

    public static void terminateProcess() {
        System.exit(0);
    }

    /** For what the player has to know before the game ends. */
    public static void showDialogAndTerminate(String title, String message) {
        System.err.println(message);
        GameWindow.showMessage(title, message);
        System.exit(1);
    }

    private GameUtility() {}
}
