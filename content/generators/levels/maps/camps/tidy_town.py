"""On somebody's lawn."""

from _layby import *

level = Level(65, "lawn", "evening")
enclose(level, 4, 48)
way = pitch_camp(level, TIDY_TOWN, ground="gravel")
for house, place in zip(("show_home", "town_house", "house_blue", "show_home", "cottage"),
                        way.every(15, 52, 120, right=-13, turn=-90)):
    level.build(house, place)
level.fence(way.part(48, 120, right=-5))
level.each("apple_tree", [place for place in ring((0, 0), 24, 14) if VIEW.step(-16).distance(place) < 30])
plant(level, "apple_tree", 40, AROUND - Circle((0, 0), 38))
