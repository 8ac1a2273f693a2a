package com.wreckhaven.shell;

import com.utils.Phone;
import java.nio.file.Path;
import java.util.ArrayDeque;
import java.util.List;
import java.util.Queue;

/** What the command line asks for. Phones lie on their side, so the width is always the longer one. */
record Options(
        boolean headless, int steady, int seed, int frames, int width, int height,
        Path screenshot, Path data, Path script) {
    private static final String HELP = """
            Starts the game.

              --headless          draw without a screen
              --frames N          end after N frames
              --steady N          N frames are a second of the game, however long they take; nothing waits (for tests)
              --seed N            the dice fall as in every run with this number; with --steady a run repeats itself
              --size WxH          size of the picture (1280x720)
              --screenshot FILE   write the last frame as PNG (with --frames)
              --data DIR          folder of the saved game (~/.local/share/wreckhaven)
              --script FILE       play what FILE says, see below
              --help              show this

            Mouse or touch screen play as fingers do on a phone. Arrow keys or WASD drive, Escape is Back.
            Game controllers work the menus.

            """;

    static Options parse(String[] arguments) {
        boolean headless = false;
        int steady = 0;
        int seed = 0;
        int frames = 0;
        int width = 1280;
        int height = 720;
        Path screenshot = null;
        Path data = getDefaultFolder();
        Path script = null;

        Queue<String> rest = new ArrayDeque<>(List.of(arguments));
        while (!rest.isEmpty()) {
            String option = rest.remove();
            switch (option) {
                case "--headless" -> headless = true;
                case "--steady" -> steady = parseNumber(option, takeValue(option, rest));
                case "--seed" -> seed = parseNumber(option, takeValue(option, rest));
                case "--frames" -> frames = parseNumber(option, takeValue(option, rest));
                case "--size" -> {
                    String[] sides = takeValue(option, rest).split("x", -1);
                    if (sides.length != 2) {
                        throw new Failure("The option --size needs a width and a height, like 1280x720.");
                    }
                    int first = parseNumber(option, sides[0]);
                    int second = parseNumber(option, sides[1]);
                    width = Math.max(first, second);
                    height = Math.min(first, second);
                }
                case "--screenshot" -> screenshot = Path.of(takeValue(option, rest));
                case "--data" -> data = Path.of(takeValue(option, rest));
                case "--script" -> script = Path.of(takeValue(option, rest));
                case "--help" -> {
                    System.out.print(HELP + Phone.HELP + Script.HELP);
                    System.exit(0);
                }
                default -> setPhone(option, rest);
            }
        }
        if (screenshot != null && frames == 0) {
            throw new Failure("--screenshot needs --frames, which says what the last frame is.");
        }
        return new Options(headless, steady, seed, frames, width, height, screenshot, data.toAbsolutePath(), script);
    }

    private static void setPhone(String option, Queue<String> rest) {
        if (!option.startsWith("--") || !Phone.hasSetting(option.substring(2))) {
            throw new Failure("There is no option " + option + "; --help shows them all.");
        }
        String value = takeValue(option, rest);
        Phone.set(option.substring(2), option.equals("--cloud") ? Path.of(value).toAbsolutePath().toString() : value);
    }

    private static String takeValue(String option, Queue<String> rest) {
        if (rest.isEmpty()) {
            throw new Failure("The option " + option + " needs a value.");
        }
        return rest.remove();
    }

    private static int parseNumber(String option, String text) {
        if (!text.matches("[1-9][0-9]{0,8}")) {
            throw new Failure("The option " + option + " needs positive numbers, not \"" + text + "\".");
        }
        return Integer.parseInt(text);
    }

    private static Path getDefaultFolder() {
        String folder = System.getenv("XDG_DATA_HOME");
        Path shared = folder != null && !folder.isEmpty()
                ? Path.of(folder)
                : Path.of(System.getProperty("user.home"), ".local", "share");
        return shared.resolve("wreckhaven");
    }
}
