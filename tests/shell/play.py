"""Plays the game for a test: without a screen, by a script, in a folder of its own."""

import concurrent.futures
import io
import os
import pathlib
import subprocess
import sys
import tempfile
import unittest

BUILD = pathlib.Path(os.environ.get("WRECKHAVEN_BUILD", pathlib.Path(__file__).parents[2] / "build"))
JAVA = os.environ.get("WRECKHAVEN_JAVA", "java").split()  # with a sanitizer or an emulator, where the game needs one
COMMAND = [*JAVA, "-Xcheck:jni", "-cp", str(BUILD / "java"), "com.wreckhaven.shell.Main"]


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
        self.assertNotRegex(log, "Exception|runtime error|only on main thread")
        return log


def main():
    """Runs the tests of the calling file side by side, since each is mostly one game that waits for itself."""
    unittest.main(testRunner=SideBySide())


class SideBySide:
    def run(self, suite):
        tests = [test for case in suite for test in case]
        total = unittest.TestResult()
        with concurrent.futures.ThreadPoolExecutor(max_workers=len(os.sched_getaffinity(0))) as threads:
            for output, result in threads.map(self.run_one, tests):
                sys.stderr.write(output)
                total.testsRun += result.testsRun
                total.failures += result.failures
                total.errors += result.errors
        return total

    @staticmethod
    def run_one(test):
        output = io.StringIO()
        result = unittest.TextTestRunner(output, verbosity=2).run(test)
        return output.getvalue(), result
