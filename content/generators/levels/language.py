"""All that a level file needs: `from language import *`. The README tells how to use it."""

from level import Level
from places import Area, Box, Circle, Route, Spot, ring, rows, spot
from things import Things

__all__ = ["Level", "Area", "Box", "Circle", "Route", "Spot", "Things", "ring", "rows", "spot"]
