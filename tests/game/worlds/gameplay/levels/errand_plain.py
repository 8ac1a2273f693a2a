"""Mission 0 has two places, far to the left and the right of the car's way."""

from language import *

level = Level(size=129)
level.start((0, -100))
level.pointer(0, (70, -60), id=1)
level.pointer(0, (-110, 100), id=2)
