package com.utils;

import com.utils.Phone.Setting;
import com.wreckhaven.shell.GameWindow;
import java.io.IOException;
import java.net.NetworkInterface;
import java.net.SocketException;
import java.nio.charset.StandardCharsets;
import java.util.Locale;
import java.util.UUID;
import java.util.concurrent.TimeUnit;

/** What the game asks of the device, answered by a desktop. */
public final class DeviceAndSystem {
    private static final DeviceAndSystem INSTANCE = new DeviceAndSystem();
    private static final String DEVICE_ID = "device-id";

    public static DeviceAndSystem getInstance() {
        return INSTANCE;
    }

    /** Shows a web page in the desktop's browser. False when there is none. */
    public boolean OpenURL(String url) {
        Phone.note("OpenURL", url);
        if (!url.startsWith("https://") && !url.startsWith("http://")) {
            return false; // the address may come from a download, and the desktop opens more than pages
        }
        if (Setting.BROWSER.is("off")) {
            return false;
        }
        try {
            Process opener = new ProcessBuilder("xdg-open", url)
                    .redirectOutput(ProcessBuilder.Redirect.DISCARD) // a browser that nobody reads would get stuck
                    .redirectError(ProcessBuilder.Redirect.DISCARD)
                    .start();
            boolean refused = opener.waitFor(300, TimeUnit.MILLISECONDS) && opener.exitValue() != 0;
            return !refused;
        } catch (IOException | InterruptedException problem) {
            return false;
        }
    }

    public boolean isActiveNetworkConnection() {
        return Setting.NETWORK.is("host") ? isHostOnline() : Setting.NETWORK.is("on");
    }

    private static boolean isHostOnline() {
        try {
            for (NetworkInterface card : (Iterable<NetworkInterface>) NetworkInterface.networkInterfaces()::iterator) {
                if (card.isUp() && !card.isLoopback() && card.getInetAddresses().hasMoreElements()) {
                    return true;
                }
            }
            return false;
        } catch (SocketException problem) {
            return false;
        }
    }

    public void SetAutoPowerSave(boolean enabled) {
        GameWindow.allowScreenSaver(enabled);
    }

    /** Random, and the same for as long as the saved game exists. */
    public String GetDeviceID() {
        FileHelper files = FileHelper.getInstance();
        byte[] stored = files.readPersistentData(DEVICE_ID);
        if (stored != null) {
            return new String(stored, StandardCharsets.UTF_8);
        }
        String id = UUID.randomUUID().toString();
        files.writePersistentData(DEVICE_ID, id.getBytes(StandardCharsets.UTF_8));
        return id;
    }

    public String getOS() {
        return System.getProperty("os.name");
    }

    public String getClipBoardText() {
        return GameWindow.getClipboardText();
    }

    public String getCountryCode() {
        String country = Setting.COUNTRY.is("host") ? Locale.getDefault().getCountry() : Setting.COUNTRY.get();
        return country.isEmpty() || country.equals("unknown") ? null : country.toUpperCase(Locale.ROOT);
    }

    public boolean HasVibrator() {
        return false;
    }

    public void Vibrate() {}

    public void addLocalNotification(String id, int delay, String title, String text) {
        System.err.println("In " + delay + " s a phone would notify: " + title + ": " + text);
    }

    public void cancelLocalNotifications(String id) {}

    private DeviceAndSystem() {}
}
