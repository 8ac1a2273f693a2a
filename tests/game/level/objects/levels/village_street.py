"""Things in a row before the car. The house's end sends the lift up."""

from language import *

level = Level(size=129, soil="sand")
level.start((0, -30))
house = level.build("house", (0, 0, 180), id=1, Health=200)
house.on("Destroyed", level.put("door", (20, 0), id=2, MoveBy=(0, 4, 0), MoveTime=0.5), "startMoving", once=False)
