"""Full throttle leads through a pack and barrels into a house."""

from language import *

level = Level(size=65, soil="sand")
level.start((0, -30))
level.build("house", (0, 0, 180))
level.each("barrel", [(-4, -18), (4, -14)])
level.each("zombie_basic", [(x, z) for x in (-1, 1) for z in (-23, -20, -17)])
level.each("zombie_corrosive", [(-9, -22), (9, -22)])
level.put("zombie_exploding", (5, -24))
level.put("container", (0, -12))
