package com.utils;

import com.wreckhaven.shell.GameWindow;

/** Reports game controllers to the game, with Android's numbers for buttons and axes. */
public final class GameControllerInput {
    private static final GameControllerInput INSTANCE = new GameControllerInput();

    /** The game tells apart controllers whose action buttons lie in other places; a desktop's are all alike. */
    private static final int KIND = 0;

    public static GameControllerInput getInstance() {
        return INSTANCE;
    }

    /** Called by the game once its natives are in place. */
    public void init() {
        GameWindow.watchControllers();
    }

    public void connected(int id) {
        nativeGamepadConnected(id, KIND);
    }

    public void disconnected(int id) {
        nativeGamepadDisconnected(id, KIND);
    }

    public void buttonChanged(int id, int androidKey, boolean down) {
        if (down) {
            nativeGamepadButtonDown(id, KIND, androidKey);
        } else {
            nativeGamepadButtonUp(id, KIND, androidKey);
        }
    }

    public void axisChanged(int id, int androidAxis, float value) {
        nativeGamepadAxisValueChanged(id, KIND, androidAxis, value);
    }

    private native void nativeGamepadConnected(int id, int kind);
    private native void nativeGamepadDisconnected(int id, int kind);
    private native void nativeGamepadButtonDown(int id, int kind, int androidKey);
    private native void nativeGamepadButtonUp(int id, int kind, int androidKey);
    private native void nativeGamepadAxisValueChanged(int id, int kind, int androidAxis, float value);

    private GameControllerInput() {}
}
