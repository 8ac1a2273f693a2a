"""Nell's paddock: room to run rings round a crowd."""

from _floor import floor
from language import *

level = Level(129, "grass", "morning")
level.roll(0.7)
land = floor(level, 3)
level.road(Circle((0, 0), 44).outline, kind="dirt", width=8)
level.cover(Circle((14, 18), 9) | Circle((-20, -14), 7), "mud")
level.fence(Circle((0, 0), 54).outline)

level.each("hay_bale", [bale for stack in ring((0, 0), 27, 5, first=20) for bale in rows(stack, 3, 2, 1.5)])
level.each("barrel", ring((0, 0), 18, 4, first=45))
level.each("nitro", ring((0, 0), 44, 2, first=135))
level.each("apple_tree", ring((0, 0), 51, 9, first=10))
level.put("signboard", (9, -4, 200), Text="PLEASE SHUT THE GATE")

for building, place in zip(("barn", "cottage", "wind_pump", "shed", "barn", "water_tower"), ring((0, 0), 64, 6, first=5)):
    level.build(building, place, backdrop=True)
level.scatter(["apple_tree", "pine"], Circle((0, 0), 100) - land, 150, sizes=(1, 1.4), backdrop=True)
