"""Three spawners: one at once, one after five seconds whose pack hikes, and one that the hikers' arrival sets off."""

from language import *

level = Level(size=129, soil="sand")
level.start((0, -100))
level.area(Box((-60, 60), 20, 10), "spawner", id=1, ChildLimit=5, SpawnSeed=7, CircleSpawn=False)
goal = level.area(Box((0, 20), 8, 8), "zombieTrigger", id=4)
late = level.area(Circle((0, 40), 4), "spawner", id=2, ChildLimit=3, FirstSpawnDelay=5,
                  SpawnTemplate="zombie_corrosive")
late.refer("HikingArea", goal)
last = level.area(Circle((60, 60), 4), "spawner", id=3, ChildLimit=2, FirstSpawnDelay=9999,
                  SpawnTemplate="zombie_heavy")
goal.on("Enter", last, "activate", once=False)
late.on("ZombieDeath", level.put("crate", (60, -60), id=6), "remove")
level.area(Box((0, -100), 30, 30), "survivalArea", id=5)
