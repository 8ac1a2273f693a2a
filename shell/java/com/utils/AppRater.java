package com.utils;

import java.nio.charset.StandardCharsets;

/** Counts the launches for the store's rating prompt. A desktop has no store to show one. */
public final class AppRater {
    private static final AppRater INSTANCE = new AppRater();

    public static AppRater getInstance() {
        return INSTANCE;
    }

    public void appLaunched(String appName) {
        String counter = appName + ".launches";
        byte[] stored = FileHelper.getInstance().readPersistentData(counter);
        int launches = stored == null ? 0 : Integer.parseInt(new String(stored, StandardCharsets.UTF_8));
        FileHelper.getInstance()
                .writePersistentData(counter, Integer.toString(launches + 1).getBytes(StandardCharsets.UTF_8));
    }

    public void eventRaise() {}

    public boolean rateNow() {
        return false;
    }

    private AppRater() {}
}
