"""Outside a town that has left."""

from _layby import *

level = Level(65, "sand", "noon")
level.roll(1.2, 25)
enclose(level, 7)
line_with_poles(level, pitch_camp(level, DUST_END))
level.put("water_tower", VIEW.step(30, 13), scale=1.3)
level.build("house", VIEW.step(29, -9, turn=170))
level.build("shed", VIEW.step(24, -26, turn=150))
level.put("wreck", VIEW.step(-6, -24, turn=50))
plant(level, ["acacia", "dead_tree"], 22)
plant(level, ["rock_1", "rock_2"], 30)
