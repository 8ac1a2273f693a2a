"""Holding the gas is a whole game here: eight zombies stand in a row, four beside it, and a pool ends the way."""

from language import *

level = Level(size=129)
start = level.start((0, -100))
first, last = level.put("waypoint", (-2, -40)), level.put("waypoint", (-2, 20))
start.refer("FirstWaypoint", first)
first.refer("NextWaypoint", last)
level.goal(10, level.trigger((-2, -60), 16, 4, OneHit=True), "Enter")

level.each("zombie_basic", [(0, z) for z in range(-88, -24, 8)], MaxVelocity=0)
level.each("zombie_basic", [(x, z) for x in (-15, 15) for z in (-70, -67)])
level.area(Box((0, -100), 60, 40), "survivalArea")
level.put("ammobox", (6, -20), id=1)
level.lake(Box((0, 90), 240, 60), depth=4)
level.put("house", (22, -42), id=2)
level.put("signboard", (-14, -42, 180), Text="POOL")
