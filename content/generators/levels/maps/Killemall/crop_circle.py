"""Somebody has mown a spiral into the wheat, and the zombies queue all along it: one combo from the gate to the middle."""

import math

from language import *

TURNS, OUTER, INNER = 4, 88, 14

level = Level(129, "grass", "morning")
level.roll(0.8)
land = level.rim(Circle((0, 0), 102), height=6)
level.cover(Circle((0, 0), 97), "wheat")
steps = [i / (TURNS * 12) for i in range(TURNS * 12 + 1)]
spiral = Route(*((r * math.sin(a), r * math.cos(a)) for r, a in ((OUTER + (INNER - OUTER) * t, t * TURNS * math.tau) for t in steps)))
level.plants(Circle((0, 0), 97), 0.7)
level.cover(spiral.band(9) | Circle((0, 0), 12), "lawn", ragged=0.5)
level.road(spiral, kind="trail")
level.start(spiral.at(0))

PAIRS = 220
for pair in range(PAIRS):
    along = 28 + pair * (spiral.length - 28) / PAIRS
    kind = "zombie_exploding" if pair % 17 == 9 else "zombie_armored" if pair % 13 == 6 else "zombie_basic"
    level.put(kind, spiral.at(along, right=-0.9, turn=180))
    level.put("zombie_basic", spiral.at(along + 2, right=0.9, turn=180))

for weapon, along in zip((0, 3, 2, 1), (14, 300, 600, 900)):
    level.put("weaponCrate", spiral.at(along), WeaponType=weapon)
level.each("nitro", spiral.every(220, 120, 700))
level.each("barrel", spiral.every(90, 70, right=5))
level.each("hay_bale", spiral.every(16, 10, spiral.length - 60, right=-7))
level.each("apple_tree", spiral.every(75, 40, spiral.length - 150, right=-9))
level.put("wind_pump", (0, 0))
level.put("signboard", spiral.at(18, right=7, turn=160), Text="THEY CAME FROM BELOW")

level.fence(Circle((0, 0), 100).outline)
for building, place in zip(("barn", "cottage", "shed", "barn"), ring((0, 0), 113, 4, first=25)):
    level.build(building, place, backdrop=True)
level.scatter(["apple_tree", "pine"], Circle((0, 0), 126) - land, 110, sizes=(1, 1.4), backdrop=True)
