package com.utils;

import com.wreckhaven.shell.GameActivity;

/** Plays the game's music, one track at a time. The native side decodes it, since Java reads no Ogg. */
public final class AudioHelper {
    private static final AudioHelper INSTANCE = new AudioHelper();

    private boolean started;
    private boolean inBackground;
    private String lastProblem; // a machine without sound is reported once, not with every track

    public static AudioHelper getInstance() {
        return INSTANCE;
    }

    /** The path is that of an asset. */
    public void MusicSetDataSource(String path, boolean loop) {
        MusicStop();
        String problem = open(GameActivity.getAsset(path).toString(), loop);
        if (problem != null && !problem.equals(lastProblem)) {
            System.err.println("The music " + path + " cannot be played: " + problem + ".");
            lastProblem = problem;
        }
    }

    public void MusicStart() {
        started = true;
        setPaused(inBackground);
    }

    public void MusicPause() {
        started = false;
        setPaused(true);
    }

    public void MusicStop() {
        started = false;
        close();
    }

    public void MusicVolume(float left, float right) {
        setVolume(left, right);
    }

    /** The game pauses its effects itself, but leaves the music to the system. */
    public void setInBackground(boolean hidden) {
        inBackground = hidden;
        setPaused(hidden || !started);
    }

    // What suits the device best. The game only writes it to its log.

    public int getLowLatencySampleRate() {
        return 44100;
    }

    public int getLowLatencyFramesPerBuffer() {
        return 1024;
    }

    /** Null, or what went wrong. A track begins paused. */
    private static native String open(String file, boolean loop);
    private static native void close();
    private static native void setPaused(boolean paused);
    private static native void setVolume(float left, float right);

    private AudioHelper() {}
}
