package com.wreckhaven.shell;

import com.utils.FileHelper;
import com.utils.Phone;
import java.nio.file.Path;

/** Starts the game on a desktop. */
public final class Main {
    public static void main(String[] arguments) {
        Thread.setDefaultUncaughtExceptionHandler((thread, problem) -> end(problem));

        Options options = Options.parse(arguments);
        loadLibrary("libwreckhaven_shell.so");
        loadLibrary("libwreckhaven.so");
        FileHelper.useFolder(options.data());
        Phone.clearJournal();
        if (!options.headless()) {
            Phone.followHost();
        }
        Runtime.getRuntime().addShutdownHook(new Thread(Phone::settle)); // the last save is on its way to the cloud
        GameUtility.nativeSetApkPath(GameActivity.getAsset("").toString());

        String problem = GameWindow.open(GameActivity.TITLE, options.width(), options.height(), !options.headless());
        if (problem != null) {
            throw new Failure("The game's window cannot open", problem);
        }
        new Thread(new GameLoop(options), "game").start();
    }

    private static void loadLibrary(String name) {
        Path file = GameActivity.BUILD.resolve(name);
        try {
            System.load(file.toString());
        } catch (UnsatisfiedLinkError error) {
            throw new Failure("The game's library " + file + " cannot be loaded", error.getMessage());
        }
    }

    /** Whatever went wrong ends the game, with one sentence for what the player can mend. */
    private static void end(Throwable problem) {
        if (problem instanceof Failure) {
            System.err.println(problem.getMessage());
        } else {
            problem.printStackTrace();
        }
        System.exit(1);
    }

    private Main() {}
}
