"""An empty route for a convoy, with a quarter circle in it, that ends in a ring."""

from math import cos, radians, sin

from language import *

level = Level(size=129)
corners = [(0, -60)] + [(40 - 40 * cos(radians(a)), -40 + 40 * sin(radians(a))) for a in range(0, 91, 15)] + [(100, 0)]
waypoints = [level.put("waypoint", corner) for corner in corners]
level.put("playerStartPos", (0, -80)).refer("FirstWaypoint", waypoints[0])
for before, after in zip(waypoints, waypoints[1:]):
    before.refer("NextWaypoint", after)
waypoints[-1].refer("NextWaypoint", waypoints[-2])
