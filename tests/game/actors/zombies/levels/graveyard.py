"""Flat sand before the car, hills behind it and a pond far to the side."""

from language import *

level = Level(size=129, soil="sand")
level.start((0, 0))
level.hill(Circle((-20, -60), 8), 6)
level.hill(Circle((25, -50), 5), 4)
level.lake(Circle((85, 0), 25))
