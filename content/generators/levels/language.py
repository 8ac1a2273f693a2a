"""All that a level file needs: `from language import *`. The README tells how to use it."""

from classes import ACTIVATE, MACHINE_GUN, ROCKETS, SHOTGUN, TESLA
from level import Level
from places import Area, Box, Circle, Route, Spot, ring, rows, spot
from things import Things
