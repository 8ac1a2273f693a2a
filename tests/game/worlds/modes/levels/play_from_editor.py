"""What an editor leaves for a trial run: three zombies and a crate on the way."""

from language import *

level = Level(size=65)
level.start((0, -20))
level.each("zombie_basic", [(0, z) for z in (-8, 0, 8)], MaxVelocity=0)
level.put("container", (6, -6), id=1)
