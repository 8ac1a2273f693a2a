"""Three barrels that a mission asks for: one to ram, one to tap, and one that the script sets off with two more behind
it."""

from language import *

level = Level(size=129)
level.start((0, -100))
barrels = [level.put("barrel", place, id=i) for i, place in enumerate([(0, -80), (12, -90), (-8, -10)], 1)]
level.goal(1, barrels, "Destroyed", id=4)

chain = [barrels[2], level.put("barrel", (-8, -4), id=5), level.put("barrel", (-8, 2), id=6)]
for barrel, following in zip(chain, chain[1:]):
    barrel.on("Destroyed", following, "explode", delay=0.2)
level.put("barrel", (-11, -10), id=7)
level.put("container", (8, -20), id=8)
tripwire = level.trigger((0, -25), 12, 2).on("Enter", barrels[2], "explode")
tripwire.on("Enter", level.put("explosion", (5, -22), Radius=8), "activate")
