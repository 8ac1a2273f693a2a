package com.utils;

import com.utils.Phone.Setting;
import java.io.IOException;
import java.io.InputStream;
import java.net.HttpURLConnection;
import java.net.Proxy;
import java.net.URL;
import java.util.regex.Matcher;

/** Downloads, each on a thread of its own. On a desktop they never leave the computer. */
public final class HttpGet {
    private static final HttpGet INSTANCE = new HttpGet();
    private static final String OUR_SERVERS = "^https://\\w+\\.wreckhaven\\.example(?=/)";
    private static final int LARGEST_FILE = 8 << 20; // bytes
    private static final int LONGEST_SILENCE = 30_000; // milliseconds

    /** The bytes are null when the download failed. */
    private native void onFileDownloadFinished(int slot, byte[] data);

    public static HttpGet getInstance() {
        return INSTANCE;
    }

    public void download(int slot, String address) {
        Phone.note("download", address);
        String server = Setting.WEB.get();
        String local = server.isEmpty() ? address : address.replaceFirst(OUR_SERVERS, Matcher.quoteReplacement(server));
        boolean online = DeviceAndSystem.getInstance().isActiveNetworkConnection();
        Phone.newThread(() -> {
            byte[] data = online ? fetch(local) : null;
            Phone.answer(() -> onFileDownloadFinished(slot, data));
        }).start();
    }

    private static byte[] fetch(String address) {
        try {
            URL url = new URL(address);
            if (!url.getProtocol().equals("http") || !url.getHost().matches("127\\.0\\.0\\.1|localhost")) {
                return null;
            }
            HttpURLConnection connection = (HttpURLConnection) url.openConnection(Proxy.NO_PROXY);
            connection.setInstanceFollowRedirects(false); // they could lead anywhere
            connection.setConnectTimeout(LONGEST_SILENCE);
            connection.setReadTimeout(LONGEST_SILENCE);
            try (InputStream body = connection.getInputStream()) {
                byte[] data = body.readNBytes(LARGEST_FILE + 1);
                boolean whole = data.length <= LARGEST_FILE && data.length >= connection.getContentLengthLong();
                return whole && connection.getResponseCode() == HttpURLConnection.HTTP_OK ? data : null;
            } finally {
                connection.disconnect();
            }
        } catch (IOException | RuntimeException problem) { // whatever it was, the game must get its slot back
            return null;
        }
    }

    private HttpGet() {}
}
