"""A full-sized map with every kind of ground and nothing on it."""

from language import *

level = Level(257, "sand")
level.roll(1.0)
level.rim(Circle((0, 0), 200))
level.hill(Circle((-100, -30), 10), 8)
level.cover(Circle((100, 0), 45), "grass")
level.cover(Circle((-100, 0), 45), "red_rock")
level.cover(Circle((0, 100), 40), "snow")
level.cover(Circle((0, -100), 40), "rock")
level.lake(Circle((22, 0), 14))
level.road((0, -150), (0, 40), straight=True)
level.road((60, -40), (90, -10), (105, 20), (100, 60), (0, 100), (-60, 90))
level.start((0, 0))
