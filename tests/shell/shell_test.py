"""The whole game from outside: a real Java machine, a real graphics context, real files."""

import os
import re
import select
import signal
import subprocess

from PIL import Image, ImageChops, ImageStat

import play
import settings

FIRST_MENU_FRAME = 5
MEASURED_FRAMES = 30  # come before it in a first start

SIGNED_OUT = "--player", "none"    # for counting saves: a first sign-in adds one


class Shell(play.GameTest):
    def read_settings(self):
        return settings.read(self.data / "config.dat"), settings.read(self.data / "config.datB")

    def open_picture(self, name):
        return Image.open(self.folder / name).convert("RGB")

    def assert_something_to_see(self, name):
        self.assertGreater(min(ImageStat.Stat(self.open_picture(name)).stddev), 10, "nothing to see")

    def test_first_start_draws_and_saves(self):
        picture = self.folder / "last.png"
        log = self.play(60, "", "--size", "360x640", "--steady", "20", "--screenshot", picture, *SIGNED_OUT)
        self.assertIn("benchmark: 500.0 fillscreen/sec", log)
        self.assertNotIn("ALSA", log, "a machine without a sound card is worth one line")
        self.assertEqual(self.open_picture("last.png").size, (640, 360), "held upright, it still draws sideways")
        self.assert_something_to_see("last.png")
        self.assertFalse((self.data / "safemode").exists(), "the menu was reached")

        (newer, second), (older, first) = self.read_settings()
        self.assertEqual((older, newer, second["AutoDetail"]), (3, 4, 1))
        defaults = {"ControlMethod": 1, "FxVolume": 1.0, "LevelOfDetail": 0, "MusicVolume": 0.45}
        for copy in first, second:
            self.assertEqual({name: round(copy[name], 6) for name in defaults}, defaults)

        self.play(1)
        self.assertEqual(self.read_settings(), ((5, second), (3, first)), "the second start goes on from there")

    def test_the_background_saves_and_hardly_draws(self):
        settings.write(self.data / "config.dat", LevelOfDetail=250, AutoDetail=1)
        self.play(40, """
            10 pause
            10 picture left.png
            14 resume
        """ + "\n".join(f"{frame} picture {frame}.png" for frame in range(14, 40)), "--size", "160x90", *SIGNED_OUT)
        left, *back = (os.stat(self.folder / f"{name}.png").st_mtime for name in ("left", *range(14, 40)))
        self.assertGreater(back[0] - left, 0.9, "four frames of a quarter of a second")
        self.assertLess(min(b - a for a, b in zip(back, back[1:])), 0.2, "however busy the machine, one frame is quick")
        self.assert_something_to_see("39.png")
        newest, values = max(self.read_settings())
        self.assertEqual((newest, values["LevelOfDetail"]), (4, 100))

    def test_lost_contexts_leave_no_trace(self):
        settings.write(self.data / "config.dat", AutoDetail=1)

        def play_menu(script):
            return self.play(60, script, "--steady", "60", "--seed", "1")

        frames = range(40, 56)  # the scene moves, and stands still while a context is made
        play_menu("\n".join(f"{frame} picture undisturbed{frame}.png" for frame in frames))
        log = play_menu("""
            11 pause
            11 lose-context
            12 resume
            30 lose-context
            31 lose-context
            33 lose-context
            59 picture after.png
        """)
        resets = "".join(phase or " " for phase in re.findall(r"nativeInit|Resetting phase:(\d)", log))
        self.assertRegex(resets, "^  0123+ 0 01 0123+$", "the second one is cut off twice")
        after = self.open_picture("after.png")
        self.assertIn(None, [ImageChops.difference(self.open_picture(f"undisturbed{frame}.png"), after).getbbox()
                             for frame in frames])
        self.assert_something_to_see("after.png")

    def test_a_long_game_with_every_input_ends_well(self):
        settings.write(self.data / "config.dat", AutoDetail=1)
        self.play(1000, "\n".join(f"""
            {frame} tap {frame % 320} {frame % 180}
            {frame + 1} touch 5 10 10
            {frame + 2} move 5 20 20
            {frame + 3} type Ünd 🧟 noch viel mehr
            {frame + 4} press Left
            {frame + 5} connect 1
            {frame + 6} button-down 1 20
            {frame + 7} axis 1 15 -1
            {frame + 8} disconnect 1
            {frame + 9} release Left
            {frame + 10} cancel 5 20 20
        """ for frame in range(10, 980, 20)), "--steady", "60", "--size", "320x180")

    def test_a_phone_that_dies_of_the_menus_first_frame_gets_a_careful_start(self):
        os.mkfifo(self.folder / "drawn.png")
        picture = os.open(self.folder / "drawn.png", os.O_RDONLY | os.O_NONBLOCK)
        self.addCleanup(os.close, picture)
        game = subprocess.Popen(self.command(f"{MEASURED_FRAMES + FIRST_MENU_FRAME} picture drawn.png",
                                             "--steady", "60"), stdout=subprocess.DEVNULL, stderr=subprocess.DEVNULL)
        select.select([picture], [], [], 300)  # most of it doesn't fit into the pipe: there the game waits
        game.kill()
        self.assertEqual(game.wait(), -signal.SIGKILL)

        flag = self.data / "safemode"
        self.assertEqual(flag.read_bytes(), b"\1\0\0\0")
        self.assertEqual(max(self.read_settings())[1]["LevelOfDetail"], 3, "as it was measured")

        self.play(FIRST_MENU_FRAME)
        self.assertTrue(flag.exists(), "nobody knows yet whether the phone survives that frame")
        self.assertNotIn("benchmark", self.play(FIRST_MENU_FRAME + 2, f"{FIRST_MENU_FRAME + 2} quit"))
        self.assertFalse(flag.exists(), "it did")
        self.assertEqual(max(self.read_settings())[1]["LevelOfDetail"], 0)

    def test_every_failure_ends_with_a_sentence(self):
        nowhere = self.folder / "file"
        nowhere.write_text("in the way")
        bad_script = self.folder / "bad.txt"
        bad_script.write_text("10 dance\n")
        bad_key = self.folder / "key.txt"
        bad_key.write_text("10 press 277\n11 press Space\n")
        without_display = {name: value for name, value in os.environ.items()
                           if name not in ("DISPLAY", "WAYLAND_DISPLAY")}
        for options, sentence in [
            (["--data", self.data], "The game's window cannot open: there is no display, but --headless needs none."),
            (["--headless", "--data", nowhere], f"The folder for the saved game, {nowhere}, cannot be made."),
            (["--headless", "--data", self.data, "--script", bad_script],
             "Line 1 of the script is not understood: 10 dance"),
            (["--headless", "--data", self.data, "--script", bad_key],
             "Line 2 of the script is not understood: 11 press Space"),
            (["--headless", "--data", self.data, "--frames", "1", "--screenshot", nowhere / "a.png"],
             f"The picture {nowhere}/a.png cannot be written."),
            (["--headless", "--data", self.data, "--size", "99999x9"],
             "The game's window cannot open: Window is too large."),
            (["--size", "1280"], "The option --size needs a width and a height, like 1280x720."),
            (["--frames", "many"], 'The option --frames needs positive numbers, not "many".'),
            (["--fast"], "There is no option --fast; --help shows them all."),
        ]:
            with self.subTest(options=options):
                run = subprocess.run([*play.COMMAND, *options], capture_output=True, text=True, env=without_display)
                self.assertEqual(run.returncode, 1)
                self.assertEqual(run.stderr.splitlines()[-1], sentence)


if __name__ == "__main__":
    play.main()
