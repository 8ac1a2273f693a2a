"""Eight zombies hike to a gate, and need less than a minute for it."""

from language import *

level = Level(size=129)
level.start((0, -100))
level.put("gate", (-6, -45), Health=200, id=1)
goal = level.area(Box((-6, -45), 2, 2), "zombieTrigger")
level.area(Box((0, -75), 1, 12), "spawner", ChildLimit=8, SpawnSeed=7, CircleSpawn=False).refer("HikingArea", goal)
