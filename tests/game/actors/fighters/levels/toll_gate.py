"""A toll tank that guards an area, and a trigger on the way to it that removes it."""

from language import *

level = Level(size=129, soil="sand", light="default")
level.start((0, 0))
tank = level.put("tollTank", (-6, 17, 180), id=1)
tank.refer("ProtectArea", level.put("area", (-6, 17)))
tank.refer("Waypoint", level.put("waypoint", (-6, 30)))
level.trigger((0, 6), 8, 2).on("Enter", tank, "remove")
