"""The whole game from outside: a real Java machine, a real graphics context, real files."""

import os
import signal
import struct
import subprocess
import time
import unittest

from PIL import Image, ImageChops, ImageStat

from play import COMMAND, GameTest


class Shell(GameTest):
    def read_save_counter(self, name):
        magic, counter = struct.unpack("<4sI", (self.data / name).read_bytes()[:8])
        self.assertEqual(magic, b"2CFG")
        return counter

    def open_picture(self, name):
        return Image.open(self.folder / name).convert("RGB")

    def test_first_start_draws_and_saves(self):
        picture = self.folder / "last.png"
        self.play(60, "", "--size", "360x640", "--screenshot", picture)

        image = self.open_picture("last.png")
        self.assertEqual(image.size, (640, 360), "a phone that is held upright still draws sideways")
        self.assertGreater(min(ImageStat.Stat(image).stddev), 10, "nothing to see")
        self.assertEqual((self.read_save_counter("config.dat"), self.read_save_counter("config.datB")), (2, 3))
        self.assertFalse((self.data / "safemode").exists(), "the menu was reached")

    def test_pause_saves_and_the_game_goes_on(self):
        self.play(60, """
            40 pause
            42 resume
            58 picture after.png
        """)
        self.assertEqual(self.read_save_counter("config.dat"), 4)
        self.assertGreater(min(ImageStat.Stat(self.open_picture("after.png")).stddev), 10)

    def test_lost_contexts_leave_no_trace(self):
        log = self.play(120, """
            50 picture before.png
            51 lose-context
            53 lose-context
            118 picture after.png
        """)
        self.assertEqual(log.count("nativeInit"), 3)
        difference = ImageChops.difference(self.open_picture("before.png"), self.open_picture("after.png"))
        self.assertLess(max(ImageStat.Stat(difference).mean), 1)

    def test_a_long_game_with_every_input_ends_well(self):
        self.play(1000, "\n".join(f"""
            {frame} tap {frame % 640} {frame % 360}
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
        """ for frame in range(10, 980, 20)))

    def test_a_killed_start_is_remembered(self):
        game = subprocess.Popen(self.command("1 pause"), stdout=subprocess.DEVNULL, stderr=subprocess.DEVNULL)
        self.addCleanup(game.wait)
        flag = self.data / "safemode"
        while game.poll() is None and not flag.exists():
            time.sleep(0.01)
        game.send_signal(signal.SIGKILL)
        game.wait()
        self.assertTrue(flag.exists())

        self.play(60)
        self.assertFalse(flag.exists(), "the next start came through")

    def test_every_failure_ends_with_a_sentence(self):
        nowhere = self.folder / "file"
        nowhere.write_text("in the way")
        bad_script = self.folder / "bad.txt"
        bad_script.write_text("10 dance\n")
        without_display = {name: value for name, value in os.environ.items()
                           if name not in ("DISPLAY", "WAYLAND_DISPLAY")}
        for options, sentence in [
            (["--data", self.data], "The game's window cannot open: there is no display."),
            (["--headless", "--data", nowhere], f"The folder for the saved game, {nowhere}, cannot be made."),
            (["--headless", "--data", self.data, "--script", bad_script],
             "Line 1 of the script is not understood: 10 dance"),
            (["--headless", "--data", self.data, "--frames", "1", "--screenshot", nowhere / "a.png"],
             f"The picture {nowhere}/a.png cannot be written."),
            (["--frames", "many"], 'The option --frames needs positive numbers, not "many".'),
            (["--fast"], "There is no option --fast; --help shows them all."),
        ]:
            with self.subTest(options=options):
                run = subprocess.run([*COMMAND, *options], capture_output=True, text=True, env=without_display)
                self.assertEqual(run.returncode, 1)
                self.assertEqual(run.stderr.splitlines()[-1], sentence)


if __name__ == "__main__":
    unittest.main()
