"""A minute of the test scene: everything that the game is built on works together."""

import os
import re
import unittest

import numpy as np
from PIL import Image, ImageChops, ImageStat

from play import GameTest

FRAMES_A_SECOND = 10  # few, so that a minute is soon over
HEADER = 20  # samples that the head of a wave file would be


class Scene(GameTest):
    def open_picture(self, name):
        return Image.open(self.folder / name).convert("RGB")

    def read_loudness(self):
        """The loudest sample of each second, from 0 to 1."""
        data = self.sound.read_bytes()
        samples = np.frombuffer(data[: len(data) // 4 * 4], "<f4")[HEADER:]
        return [abs(second).max() for second in np.array_split(samples, len(samples) // 88200)]

    def setUp(self):
        super().setUp()
        self.sound = self.folder / "sound.wav"
        settings = self.folder / "alsoft.conf"
        settings.write_text(f"[general]\nsample-type = float32\n[wave]\nfile = {self.sound}\n")
        os.environ |= {"ALSOFT_DRIVERS": "wave", "ALSOFT_CONF": str(settings)}

    def test_a_minute(self):
        log = self.play(65 * FRAMES_A_SECOND, """
            30 picture first.png
            200 pause
            203 resume
            300 tap 312 5
            310 picture before.png
            311 lose-context
            325 picture after.png
            326 tap 312 5
        """, "--size", "320x180", "--steady", str(FRAMES_A_SECOND))
        last_report = re.findall(r"drive: (\d+) s, (\d+) m, (\d+) targets and (\d+)", log)[-1]
        seconds, metres, targets, zombies = map(int, last_report)
        self.assertEqual(seconds, 60)
        self.assertGreater(metres, 400, "the car follows the road")
        self.assertGreater(targets, 20, "and knocks over what stands on it")
        self.assertGreater(zombies, 5)

        self.assertGreater(min(ImageStat.Stat(self.open_picture("first.png")).stddev), 25, "nothing to see")
        difference = ImageChops.difference(self.open_picture("before.png"), self.open_picture("after.png"))
        self.assertLess(max(ImageStat.Stat(difference).mean), 0.5, "the new context shows something else")
        self.assertGreater(np.median(self.read_loudness()), 0.02, "the engine can't be heard")
        self.assertNotRegex(log, "(?i)error|missing|not found|invalid")


if __name__ == "__main__":
    unittest.main()
