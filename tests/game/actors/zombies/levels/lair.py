"""A boss, and one who stays dead."""

from language import *

level = Level(size=129, soil="sand")
level.start((0, 0))
level.put("zombie_boss", (-6, 24, 180), id=1, Health=1000)
level.put("zombie_armored", (6, 24, 180), id=2, PermaDeath=True)
