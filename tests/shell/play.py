"""Plays the game for a test: without a screen, by a script, in a folder of its own."""

import os
import pathlib
import subprocess
import tempfile
import unittest

BUILD = pathlib.Path(os.environ.get("WRECKHAVEN_BUILD", pathlib.Path(__file__).parents[2] / "build"))
COMMAND = ["java", "-Xcheck:jni", "-cp", str(BUILD / "java"), "com.wreckhaven.shell.Main"]


class GameTest(unittest.TestCase):
    """Every test has a new player, whose saved game lies in `self.data`. Pictures go to `self.folder`."""

    def setUp(self):
        folder = tempfile.TemporaryDirectory()
        self.addCleanup(folder.cleanup)
        self.folder = pathlib.Path(folder.name)
        self.data = self.folder / "data"

    def command(self, script="", *options):
        """The whole command line. The lines of the script may name their pictures without a folder."""
        file = self.folder / "script.txt"
        file.write_text(script.replace(" picture ", f" picture {self.folder}/"), encoding="utf-8")
        return [*COMMAND, "--headless", "--size", "640x360", "--data", self.data, "--script", file, *options]

    def play(self, frames, script="", *options):
        """Runs the game to its end, which must be a good one, and returns what it wrote to its log."""
        run = subprocess.run(self.command(script, "--frames", str(frames), *options), capture_output=True, text=True)
        log = run.stdout + run.stderr
        self.assertEqual(run.returncode, 0, log)
        self.assertNotRegex(log, "(WARNING|ERROR).*(JNI|native)", "the virtual machine found fault with native code")
        self.assertNotIn("Exception", log)
        return log
