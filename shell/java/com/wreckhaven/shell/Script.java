package com.wreckhaven.shell;

import com.utils.Phone;
import java.io.IOException;
import java.nio.file.Files;
import java.nio.file.Path;
import java.util.ArrayList;
import java.util.List;
import java.util.Map;
import java.util.TreeMap;

/** A player made of text: what happens before which frame. */
final class Script {
    static final String HELP = """
            A script has one command a line, each beginning with the number of the frame before which it happens:

              60 tap 640 360             touch the picture there, from its top left corner
              60 touch 0 640 360         finger 0 goes down, several may
              61 move 0 700 360          and moves
              62 lift 0 700 360          and leaves (cancel: is taken away by the system)
              80 press Left              a key goes down: Left Right Up Down A D W S Return, or the game's number
              95 release Left              for any key, like 120 for "x"; and up again
              96 back                    the phone's Back key
              97 type Some text          (erase: deletes its last character)
              100 pause                  another application comes to the front
              120 resume                 and goes again
              200 lose-context           the system takes the graphics context away and gives a new one
              210 connect 1              a game controller appears (disconnect: goes)
              211 button-down 1 96       its button goes down, in Android's numbers: 96 A, 97 B, 99 X, 100 Y, 19 up,
              212 button-up 1 96           20 down, 21 left, 22 right, 102 and 103 shoulders, 108 start
              213 axis 1 0 -0.5          its stick moves: axis 0 and 1 left, 11 and 14 right, 17 and 18 triggers
              250 set network off        the phone's surroundings change, as by the options above
              300 picture menu.png       write this frame as PNG
              900 quit                   close the window
            """;

    private static final int TAP_FRAMES = 3;

    private interface Command {
        void run(GameLoop game);
    }

    private final Map<Integer, List<Command>> commands = new TreeMap<>(); // by frame

    static Script read(Path file) {
        List<String> lines;
        try {
            lines = Files.readAllLines(file);
        } catch (IOException problem) {
            throw new Failure("The script " + file + " cannot be read.");
        }
        Script script = new Script();
        for (int i = 0; i < lines.size(); i++) {
            try {
                script.readLine(lines.get(i).strip());
            } catch (RuntimeException wrong) {
                throw new Failure("Line " + (i + 1) + " of the script is not understood: " + lines.get(i));
            }
        }
        return script;
    }

    /** Does what is due before this frame. */
    void play(int frame, GameLoop game) {
        for (Command command : commands.getOrDefault(frame, List.of())) {
            command.run(game);
        }
    }

    private void readLine(String line) {
        if (line.isEmpty() || line.startsWith("#")) {
            return;
        }
        String[] words = line.split("\\s+", 3);
        int frame = Integer.parseInt(words[0]);
        String rest = words.length > 2 ? words[2] : "";
        if (words[1].equals("tap")) {
            add(frame, parse("touch", "0 " + rest));
            add(frame + TAP_FRAMES, parse("lift", "0 " + rest));
        } else {
            add(frame, parse(words[1], rest));
        }
    }

    private void add(int frame, Command command) {
        commands.computeIfAbsent(frame, none -> new ArrayList<>()).add(command);
    }

    private static Command parse(String name, String text) {
        return switch (name) {
            case "touch", "move", "lift", "cancel" -> parseTouch(name, text);
            case "press", "release" -> parseKey(text, name.equals("press"));
            case "back" -> game -> {
                Input.keyChanged("Escape", true);
                Input.keyChanged("Escape", false);
            };
            case "type" -> game -> Input.textTyped(text);
            case "erase" -> game -> Input.textErased();
            case "pause" -> game -> Input.focusChanged(false);
            case "resume" -> game -> Input.focusChanged(true);
            case "lose-context" -> GameLoop::loseContext;
            case "connect", "disconnect", "button-down", "button-up", "axis" -> parseController(name, text);
            case "set" -> parseSetting(text);
            case "picture" -> game -> game.takePicture(Path.of(text));
            case "quit" -> game -> Input.quit();
            default -> throw new IllegalArgumentException(name);
        };
    }

    private static Command parseKey(String key, boolean down) {
        int number = Input.getKeyNumber(key);
        return game -> GameRenderer.nativeKeyboard(number, down);
    }

    private static Command parseSetting(String text) {
        String[] words = text.split("\\s+", 2);
        String value = words[1];
        return game -> Phone.set(words[0], value);
    }

    private static Command parseTouch(String name, String text) {
        String[] words = text.split("\\s+");
        int finger = Integer.parseInt(words[0]);
        float x = Float.parseFloat(words[1]);
        float y = Float.parseFloat(words[2]);
        return switch (name) {
            case "touch" -> game -> Input.touchBegan(finger, x, y);
            case "move" -> game -> Input.touchMoved(finger, x, y);
            case "lift" -> game -> Input.touchEnded(finger, x, y);
            default -> game -> Input.touchCancelled(finger, x, y);
        };
    }

    private static Command parseController(String name, String text) {
        String[] words = text.split("\\s+");
        int id = Integer.parseInt(words[0]);
        int control = words.length > 1 ? Integer.parseInt(words[1]) : 0;
        float value = words.length > 2 ? Float.parseFloat(words[2]) : 0;
        return switch (name) {
            case "connect" -> game -> Input.controllerConnected(id);
            case "disconnect" -> game -> Input.controllerDisconnected(id);
            case "axis" -> game -> Input.controllerAxis(id, control, value);
            default -> game -> Input.controllerButton(id, control, name.equals("button-down"));
        };
    }
}
