"""Flat sand with nothing on it, but for a pond far to the side."""

from language import *

level = Level(size=129, soil="sand")
level.start((0, -30))
level.lake(Circle((80, 0), 25))
