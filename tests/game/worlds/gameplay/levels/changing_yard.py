"""A box for each way to depend on mission 1, and a pool to drown in."""

from language import *

level = Level(size=65, soil="sand")
level.start((0, -30))
level.lake(Box((0, 35), 60, 30), depth=5)
box = {id: level.put("crate", (4 * id - 30, -10), id=id) for id in range(1, 13)}

box[1].always()
box[2].before(1)
box[3].during(1)
box[4].except_during(1)
box[5].since(1)
box[6].until(1)
box[7].after(1)
level.goal(1, [box[8], box[9].always()], "Destroyed", id=20)
box[10].set(SpawnChance=0)
box[11].set(SpawnChance=100)
level.put("ammobox", (0, -20), id=13)
level.put("zombie_basic", (20, -20), id=14).before(1)
