package com.wreckhaven.shell;

import com.utils.AudioHelper;
import com.utils.GameControllerInput;
import java.util.Map;

/** Turns what happens on a desktop into what happens on a phone. Called by the window and by scripts. */
public final class Input {
    private static final int ANDROID_BACK = 4;

    /** The game's numbers for the keys it knows, by the keys' places on the keyboard. */
    private static final Map<String, Integer> KEYS = Map.of(
            "Left", 291, "A", 291,
            "Right", 292, "D", 292,
            "Up", 293, "W", 293,
            "Down", 294, "S", 294,
            "Return", 278);

    private static boolean focused = true;
    private static Runnable closeCover; // null while nothing is in front of the game
    private static boolean paused;

    static boolean isPaused() {
        return paused;
    }

    static boolean isCovered() {
        return closeCover != null;
    }

    /** Something comes in front of the game and takes its input; Back runs `close`. With null it goes. */
    static void cover(Runnable close) {
        closeCover = close;
        updatePause();
    }

    static void quit() {
        focusChanged(false); // the game saves
        System.exit(0);
    }

    static void focusChanged(boolean nowFocused) {
        focused = nowFocused;
        updatePause();
    }

    private static void updatePause() {
        if (paused == (!focused || isCovered())) {
            return;
        }
        paused = !paused;
        AudioHelper.getInstance().setInBackground(paused);
        if (paused) {
            GameRenderer.nativeOnPause();
        } else {
            GameRenderer.nativeOnResume();
        }
    }

    static void touchBegan(int finger, float x, float y) {
        if (!isCovered()) {
            GameRenderer.nativeTouchesBegin(finger, x, y);
        }
    }

    static void touchMoved(int finger, float x, float y) {
        GameRenderer.nativeTouchesMove(new int[] {finger}, new float[] {x}, new float[] {y});
    }

    static void touchEnded(int finger, float x, float y) {
        GameRenderer.nativeTouchesEnd(finger, x, y);
    }

    static void touchCancelled(int finger, float x, float y) {
        GameRenderer.nativeTouchesCancel(new int[] {finger}, new float[] {x}, new float[] {y});
    }

    static void keyChanged(String key, boolean down) {
        if (isCovered() && key.equals("Escape")) {
            if (!down) {
                closeCover.run();
            }
        } else if (isCovered() && down) {
            return; // only keys that were held before it still come up
        } else if (key.equals("Escape")) {
            if (down) {
                GameRenderer.nativeKeyDown(ANDROID_BACK);
            } else {
                GameRenderer.nativeKeyUp(ANDROID_BACK);
            }
        } else if (KEYS.containsKey(key)) {
            GameRenderer.nativeKeyboard(KEYS.get(key), down);
        }
    }

    /** The game's number for a key. Scripts may give the number itself, which also reaches the developers' keys. */
    static int getKeyNumber(String key) {
        return KEYS.containsKey(key) ? KEYS.get(key) : Integer.parseUnsignedInt(key);
    }

    static void textTyped(String text) {
        GameRenderer.nativeInsertText(text);
    }

    static void textErased() {
        GameRenderer.nativeDeleteBackward();
    }

    static void controllerConnected(int id) {
        GameControllerInput.getInstance().connected(id);
    }

    static void controllerDisconnected(int id) {
        GameControllerInput.getInstance().disconnected(id);
    }

    static void controllerButton(int id, int androidKey, boolean down) {
        if (!isCovered() || !down) {
            GameControllerInput.getInstance().buttonChanged(id, androidKey, down);
        }
    }

    static void controllerAxis(int id, int androidAxis, float value) {
        GameControllerInput.getInstance().axisChanged(id, androidAxis, value);
    }

    private Input() {}
}
