package com.wreckhaven.shell;

import java.net.URISyntaxException;
import java.nio.file.Files;
import java.nio.file.Path;

/** The application as the system sees it: its name, its version and its files. */
public final class GameActivity {
    static final String TITLE = "Wreckhaven";

    /** The folder with the compiled program and its content. */
    static final Path BUILD = findBuild();

    /** Tells the game which parts of the screen's edges are hidden, as fractions of its size. */
    static native void nativeCutoutChanged(float left, float right, float top, float bottom);

    public static String getAppVersion() {
        return "1.0";
    }

    public static float getDisplayDensity() {
        return GameUtility.getDPI() / 160.0f;
    }

    public static boolean isCloudSyncDisabled() {
        return false;
    }

    /** The package with the game's content. Empty when there is none; the game then reads the loose files. */
    public static String getApkExpansionFilename(int version) {
        Path file = BUILD.resolve("wreckhaven.obb");
        return Files.exists(file) ? file.toString() : "";
    }

    /** A file of the game's content. */
    public static Path getAsset(String path) {
        return BUILD.resolve("assets").resolve(path);
    }

    /** A phone deletes the packages of older versions; here the build owns the only one. */
    public static void deleteApkExpansionFile(int version) {}

    public static void showLoadingWindow(String title) {
        GameWindow.setTitle(title + " is loading");
    }

    public static void hideLoadingWindow() {
        GameWindow.setTitle(TITLE);
    }

    private static Path findBuild() {
        try {
            return Path.of(GameActivity.class.getProtectionDomain().getCodeSource().getLocation().toURI()).getParent();
        } catch (URISyntaxException impossible) {
            throw new AssertionError(impossible);
        }
    }

    private GameActivity() {}
}
