"""Flat sand and the car in its middle. Tests bring their own targets."""

from language import *

level = Level(size=129, soil="sand", light="default")
level.start((0, 0))
