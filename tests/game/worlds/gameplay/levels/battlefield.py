"""A rolling field with room for a crowd, and houses and trees along its edge. The measurements fight here."""

from language import *

level = Level(size=129, soil="lawn")
level.roll(0.5)
level.start((0, 0))
level.each("house", ring((0, 0), 38, 6))
level.each("cherry_tree", ring((0, 0), 34, 12, first=15))
