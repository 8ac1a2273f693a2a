package com.utils;

import com.utils.Phone.Setting;
import java.util.function.Consumer;

/** One place for an advertisement, in any of the networks. Showing it uses it up, and the next is loaded unasked. */
public final class Advertisement {
    /** What puts an advertisement in front of the game. */
    public interface Screen {
        /** Later calls `end` once, with whether it stayed for the whole time. */
        void show(double seconds, Consumer<Boolean> end);
    }

    /** Without a screen only the time passes. */
    private static Screen screen = (seconds, end) -> Phone.after(seconds, () -> end.accept(true));

    private volatile boolean loaded;

    public static void useScreen(Screen newScreen) {
        screen = newScreen;
    }

    void load() {
        Phone.answer(() -> loaded = true);
    }

    boolean isReady() {
        return loaded && !Setting.ADS.is("none") && DeviceAndSystem.getInstance().isActiveNetworkConnection();
    }

    /** `finish` is told whether it was watched to the end. False, and it is never called, when none is ready. */
    boolean show(Consumer<Boolean> finish) {
        if (!isReady()) {
            return false;
        }
        loaded = false;
        boolean patient = Setting.ADS.is("watch");
        double seconds = Double.parseDouble(Setting.AD_SECONDS.get());
        screen.show(patient ? seconds : seconds / 2, stayed -> {
            load();
            Phone.answer(() -> finish.accept(patient && stayed));
        });
        return true;
    }

    /** The game cannot tell whether a video began, and stays silent until it ends: one that isn't ready ends at once. */
    void showVideo(Consumer<Boolean> finish) {
        if (!show(finish)) {
            Phone.answer(() -> finish.accept(false));
        }
    }
}
