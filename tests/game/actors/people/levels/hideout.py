"""A survivor hides before the car; a farmer strolls further off."""

from language import *

level = Level(size=129, soil="sand")
level.start((0, 0))
level.put("rescue", (0, 18), id=1, CircleOffset=(0, 0.1, -6))
level.put("npc_farmer", (-25, 20, 180), id=2, WanderAreaScale=(8, 1, 4))
