"""An open plain with a lane for each trial, all along +z."""
from language import *

level = Level(size=257, soil="sand", light="default")
level.start((0, -150))
level.road((100, -200), (100, 200))
level.put("ramp", (140, -100))
level.put("rock_2", (170, -100), scale=3)
level.put("carCollider", (-140, -100), y=0, ScaleMod=(40, 20, 4))
level.put("privet", (200, -100))
level.lake(Box((-190, 0), 50, 200))
