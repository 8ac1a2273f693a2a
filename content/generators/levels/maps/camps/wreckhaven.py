"""On the beach, in sight of the tower."""

from _layby import *

level = Level(129, "beach", "dusk")
level.roll(1.2, 25)
level.hill(Box(VIEW.step(-60), 220, 30), 6)
level.lake(Box(VIEW.step(150), 400, 240) - Circle(VIEW.step(62, 20), 10) - Box(VIEW.step(42, 20), 6, 40), bank=6)
pitch_camp(level, WRECKHAVEN, ground="sand")
level.put("lighthouse", VIEW.step(62, 20, turn=190), scale=0.85)
level.put("boat", VIEW.step(29, -16, turn=60), scale=1.3)
level.each("boat", [VIEW.step(70, -30, turn=110), VIEW.step(95, -8, turn=80)], y=-0.7)
plant(level, "palm", 26)
plant(level, ["rock_1", "rock_2"], 24)
