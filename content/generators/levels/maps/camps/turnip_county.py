"""At the edge of Nell's fields."""

from _layby import *

level = Level(65, "grass", "morning")
level.roll(1.2, 25)
enclose(level, 5, 46)
way = pitch_camp(level, TURNIP_COUNTY, road="dirt")
level.field(Box(VIEW.step(32, 16), 26, 16))
level.cover(Box(VIEW.step(-28, 0), 40, 18), "wheat")
level.fence(way.part(55, 115, right=-5))
level.build("barn", VIEW.step(33, -11, turn=160))
level.each("hay_bale", [VIEW.step(11, -14, turn=20), VIEW.step(10, -16, turn=80), VIEW.step(9, 14)])
level.put("wind_pump", VIEW.step(27, 8, turn=200))
plant(level, "apple_tree", 45)
