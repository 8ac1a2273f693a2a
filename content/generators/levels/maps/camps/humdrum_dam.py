"""In the queue for the dam road."""

from _layby import *

level = Level(65, "rock", "storm")
enclose(level, 12, 38)
way = pitch_camp(level, HUMDRUM_DAM, ground="gravel")
line_with_poles(level, way)
level.put("gate_towers", VIEW.step(31, 6, turn=180))
level.put("door", VIEW.step(31, 6, turn=180))
level.each("freight_blue", [VIEW.step(27, -11, turn=95), VIEW.step(23, 24, turn=70)])
level.put("freight_red", VIEW.step(25, -19, turn=110))
plant(level, "pine", 30)
plant(level, ["rock_1", "rock_2"], 30, sizes=(0.8, 2))
