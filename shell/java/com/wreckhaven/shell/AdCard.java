package com.wreckhaven.shell;

import com.utils.Advertisement;
import java.util.function.Consumer;

/**
 * The plain card that stands for an advertisement. As on a phone the game is paused behind it and gets no input; Back
 * closes it early. It comes and goes between frames, on the thread that draws them.
 */
final class AdCard implements Advertisement.Screen {
    private static final int BACKGROUND = 0x23262e;
    private static final int PAPER = 0xf4ead2;
    private static final int TIME = 0xffc21a;
    private static final int ROWS = 27; // of blocks, from the top of the screen to its bottom
    private static final String[] LETTERS = {
        " ##  ### ",
        "#  # #  #",
        "#### #  #",
        "#  # #  #",
        "#  # ### ",
    };

    private Consumer<Boolean> end; // null without an advertisement
    private double seconds;
    private double shown; // seconds

    @Override
    public void show(double seconds, Consumer<Boolean> end) {
        if (this.end != null) {
            end.accept(false); // the screen is taken
            return;
        }
        this.end = end;
        this.seconds = seconds;
        shown = 0;
    }

    /** Before each frame, with the seconds since the last. */
    void update(double elapsed) {
        if (end == null) {
            return;
        }
        if (!Input.isCovered()) {
            Input.cover(() -> close(false));
            return;
        }
        shown += elapsed;
        if (shown >= seconds) {
            close(true);
        }
    }

    /** Over the frame that the game has drawn. */
    void draw() {
        int width = GameWindow.getWidth();
        int height = GameWindow.getHeight();
        int block = height / ROWS;
        int columns = LETTERS[0].length();
        int left = (width - columns * block) / 2;
        int top = (height + LETTERS.length * block) / 2;

        GameWindow.fill(0, 0, width, height, BACKGROUND);
        for (int row = 0; row < LETTERS.length; row++) {
            for (int column = 0; column < columns; column++) {
                if (LETTERS[row].charAt(column) == '#') {
                    GameWindow.fill(left + column * block, top - row * block, block, block, PAPER);
                }
            }
        }
        int remaining = (int) (columns * block * (1 - shown / seconds));
        GameWindow.fill(left, top - (LETTERS.length + 1) * block, remaining, block / 2, TIME);
    }

    private void close(boolean stayed) {
        Input.cover(null);
        end.accept(stayed);
        end = null;
    }
}
