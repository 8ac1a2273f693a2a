package com.wreckhaven.shell;

import com.utils.Advertisement;
import com.utils.Phone;
import java.nio.file.Path;
import java.util.concurrent.locks.LockSupport;

/** The thread that owns the graphics context: it calls the game for every frame. */
final class GameLoop implements Runnable {
    /** Shorter waits are left to the display, which paces the frames itself. */
    private static final long SHORTEST_WAIT = 2_000_000; // nanoseconds

    private final Options options;
    private final Script script;
    private final AdCard adCard = new AdCard();
    private int frame; // the one being drawn, from 1
    private long frameStart = System.nanoTime();
    private boolean contextLost;
    private Path picture; // where this frame goes, too

    GameLoop(Options options) {
        this.options = options;
        this.script = options.script() == null ? new Script() : Script.read(options.script());
        Advertisement.useScreen(adCard);
    }

    /** Runs as long as one graphics context. The next one gets a thread of its own, as on a phone. */
    @Override
    public void run() {
        String problem = GameWindow.createContext();
        if (problem != null) {
            throw new Failure("This computer cannot draw the game", problem);
        }
        contextLost = false;
        if (options.steady() > 0) {
            GameRenderer.nativeSetSteadyFrameTime(1f / options.steady());
        }
        if (options.seed() > 0) {
            GameRenderer.nativeSetSeed(options.seed());
        }
        GameRenderer.nativeInit(GameWindow.getWidth(), GameWindow.getHeight());
        while (!contextLost) {
            drawFrame();
        }
        GameWindow.destroyContext();
        new Thread(this, "game").start();
    }

    private void drawFrame() {
        adCard.update(options.steady() == 0 ? waitForFrame() : 1.0 / options.steady());
        frame++;
        GameWindow.pollInput();
        script.play(frame, this);
        if (options.steady() > 0) {
            Phone.settle(); // answers come in the same frame of every run
        }

        GameRenderer.nativeRender();
        if (Input.isCovered()) {
            adCard.draw();
        }
        boolean last = frame == options.frames();
        if (last && options.screenshot() != null) {
            savePicture(options.screenshot());
        }
        if (picture != null) {
            savePicture(picture);
            picture = null;
        }
        if (!Input.isPaused() || Input.isCovered()) {
            GameWindow.swap(); // while paused the game draws black; the window keeps its last picture
        }
        if (last) {
            System.exit(0);
        }
    }

    /** The seconds since the last frame began. */
    private double waitForFrame() {
        long last = frameStart;
        long next = last + GameRenderer.getInterval();
        if (next - System.nanoTime() <= SHORTEST_WAIT) {
            frameStart = System.nanoTime();
        } else {
            while (next - System.nanoTime() > 0) {
                LockSupport.parkNanos(next - System.nanoTime());
            }
            frameStart = next; // waking up late must not add up
        }
        return (frameStart - last) / 1e9;
    }

    private static void savePicture(Path file) {
        if (!GameWindow.savePicture(file.toString())) {
            throw new Failure("The picture " + file + " cannot be written.");
        }
    }

    void loseContext() {
        contextLost = true;
    }

    void takePicture(Path file) {
        picture = file;
    }
}
