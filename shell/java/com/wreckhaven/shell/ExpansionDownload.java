package com.wreckhaven.shell;

/** Knows which content package belongs to this version of the game. */
public final class ExpansionDownload {
    public static int getObbVersion() {
        return 1;
    }

    private ExpansionDownload() {}
}
