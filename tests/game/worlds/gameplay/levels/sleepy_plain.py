"""2,500 sleepers in rows, a free lane through them, and one far box that is linked."""

from language import *

level = Level(size=257, soil="sand")
level.start((0, -100))
places = [(side * (8 + 8 * column), 8 * row - 200) for side in (-1, 1) for column in range(25) for row in range(50)]
for index, place in enumerate(places):
    level.put("zombie_basic" if index % 5 < 3 else "crate", place)
level.put("crate", (0, 220), id=1).always()
