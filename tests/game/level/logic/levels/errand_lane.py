"""The recipes of the campaign's missions, along x = 0."""

from language import *

level = Level(size=129)
level.start((0, -110))
level.hint((0, -100), "vince", "Off you go.")
level.celebrate(level.hold(1, (0, -85), seconds=1))
level.race(2, level.road((0, -60), (0, 60)), seconds=30, gap=40)
level.signposts(4, [(0, -20), (0, 20)], level.hold(4, (0, 80)))
level.finale(level.blast(3, level.build("roadblock", (0, 100))), "nell", "The road is open.")
