"""Between the red walls."""

from _layby import *

level = Level(65, "red_rock", "sunset")
enclose(level, 13, 34)
pitch_camp(level, RATTLE_GULCH, road="dirt", ground="dirt")
level.build("shed", VIEW.step(27, 10, turn=190))
level.put("wreck", VIEW.step(25, -12, turn=70))
level.each("barrel", [VIEW.step(11, 11), VIEW.step(11.5, 12.3)])
plant(level, "dead_tree", 14)
plant(level, ["rock_1", "rock_2"], 45, sizes=(0.8, 2.2))
