"""In the snow, just short of the first toll."""

from _layby import *

level = Level(65, "snow", "frost")
level.roll(1.5, 25)
enclose(level, 13, 38)
line_with_poles(level, pitch_camp(level, TOLL_PASS, ground="gravel"))
level.build("toll_booth", VIEW.step(26, 10, turn=180))
plant(level, "snow_pine", 90)
plant(level, "rock_1", 12)
