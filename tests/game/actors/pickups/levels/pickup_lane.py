"""Nothing but a start: the tests lay their pickups in the car's way."""

from language import *

level = Level(size=129)
level.start((0, -100))
