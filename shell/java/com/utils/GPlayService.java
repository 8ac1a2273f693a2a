package com.utils;

import com.utils.Phone.Setting;
import java.io.IOException;
import java.nio.charset.StandardCharsets;
import java.nio.file.Files;
import java.nio.file.NoSuchFileException;
import java.nio.file.Path;
import java.util.function.IntBinaryOperator;
import java.util.stream.Stream;

/**
 * The games service, kept in a folder for each player: the cloud's blobs lie in it under their names, and below
 * "counters", "unlocks" and "scores" is a file with a number for each achievement or leaderboard. Its screens are
 * printed. A request belongs to the player who was signed in when it was made.
 */
public final class GPlayService {
    private static final GPlayService INSTANCE = new GPlayService();
    private static final String NOBODY = "none";

    private volatile boolean nativeReady;

    private native void onSignedInCallback();
    private native void onCloudDataLoadedCallback(int request, boolean success, byte[] data);
    private native void onCloudDataSavedCallback(int request, boolean success);

    public static GPlayService getInstance() {
        return INSTANCE;
    }

    // --- the player ---

    public void setNativeInit() {
        nativeReady = true;
        announcePlayer();
    }

    void announcePlayer() {
        if (nativeReady && isSignedIn()) {
            Phone.answer(this::onSignedInCallback);
        }
    }

    public String getLoggedInPlayerID() {
        return isSignedIn() ? Setting.PLAYER.get() : "";
    }

    public String getLoggedInPlayerName() {
        return getLoggedInPlayerID();
    }

    private static boolean isSignedIn() {
        return !Setting.PLAYER.is(NOBODY);
    }

    /** Null when nobody is signed in. */
    private static Path getPlayerFolder() {
        Path data = FileHelper.getFolder();
        return isSignedIn() && data != null ? data.resolve(Setting.CLOUD.get()).resolve(Setting.PLAYER.get()) : null;
    }

    // --- the cloud ---

    public void cloudSaveData(String name, int request, byte[] data) {
        Phone.note("cloudSaveData", getLoggedInPlayerID(), name, data.length);
        Path folder = getReachableFolder();
        Phone.answer(() -> onCloudDataSavedCallback(request, folder != null && store(folder.resolve(name), data)));
    }

    /** Success without bytes says that there certainly is no such blob, so the game will store its own. */
    public void cloudLoadData(String name, int request) {
        Phone.note("cloudLoadData", getLoggedInPlayerID(), name);
        Path folder = getReachableFolder();
        Phone.answer(() -> {
            try {
                onCloudDataLoadedCallback(request, folder != null, folder == null ? null : read(folder.resolve(name)));
            } catch (IOException problem) {
                onCloudDataLoadedCallback(request, false, null);
            }
        });
    }

    private static Path getReachableFolder() {
        return DeviceAndSystem.getInstance().isActiveNetworkConnection() ? getPlayerFolder() : null;
    }

    // --- achievements and leaderboards ---

    public void setAchievementCounter(String id, int steps) {
        Phone.note("setAchievementCounter", id, steps);
        record("counters", id, steps, Math::max);
    }

    public void unlockAchievement(String id) {
        Phone.note("unlockAchievement", id);
        record("unlocks", id, 1, Math::max);
    }

    /** Only a real leaderboard knows whether more or less is better. This one keeps the last score. */
    public void setHighScore(String id, int score) {
        Phone.note("setHighScore", id, score);
        record("scores", id, score, (stored, sent) -> sent);
    }

    private static void record(String kind, String id, int number, IntBinaryOperator choose) {
        Path folder = getPlayerFolder();
        if (folder == null) {
            return;
        }
        Path file = folder.resolve(kind).resolve(id);
        Phone.answer(() -> {
            int kept = choose.applyAsInt(readNumber(file), number);
            store(file, Integer.toString(kept).getBytes(StandardCharsets.UTF_8));
        });
    }

    // --- screens ---

    public void showAchievements() {
        Phone.note("showAchievements");
        print("counters");
        print("unlocks");
    }

    public void showLeaderboards() {
        Phone.note("showLeaderboards");
        print("scores");
    }

    public void showSignIn() {
        Phone.note("showSignIn");
        if (!isSignedIn()) {
            Phone.set("player", "local");
        }
    }

    public void showGPlaySettings() {
        Phone.note("showGPlaySettings");
        System.out.println(isSignedIn() ? "Signed in as " + getLoggedInPlayerName() + "." : "Nobody is signed in.");
    }

    private static void print(String kind) {
        Path folder = getPlayerFolder();
        if (folder == null) {
            return;
        }
        Phone.answer(() -> {
            System.out.println("The " + kind + " of " + folder.getFileName() + ":");
            try (Stream<Path> files = Files.list(folder.resolve(kind))) {
                files.sorted().forEach(file -> System.out.println("  " + file.getFileName() + " " + readNumber(file)));
            } catch (IOException none) {
                System.out.println("  none yet");
            }
        });
    }

    // --- files ---

    /** Null when there is no such file. */
    private static byte[] read(Path file) throws IOException {
        try {
            return Files.readAllBytes(file);
        } catch (NoSuchFileException missing) {
            return null;
        }
    }

    private static int readNumber(Path file) {
        try {
            return Integer.parseInt(Files.readString(file));
        } catch (IOException | NumberFormatException none) {
            return 0;
        }
    }

    private static boolean store(Path file, byte[] data) {
        file.getParent().toFile().mkdirs();
        return FileHelper.replaceFile(file, data);
    }

    private GPlayService() {}
}
