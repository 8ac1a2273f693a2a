"""On the shore, with the mist coming in."""

from _layby import *

level = Level(65, "marsh", "mist")
level.roll(0.8, 25)
enclose(level, 4, 52)
level.lake(Circle(VIEW.step(42, 6), 19) | Circle(VIEW.step(36, -22), 12) | Circle(VIEW.step(-30, 12), 12), bank=5)
pitch_camp(level, LAKE_REGRET, road="dirt", ground="mud")
level.put("boathouse", VIEW.step(31, -14, turn=180), y=-0.4)
level.put("boat", VIEW.step(36, 12, turn=70), y=-0.7)
plant(level, ["pine", "dead_tree", "pine"], 50)
plant(level, "rock_2", 14)
