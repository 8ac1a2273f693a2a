"""A breaker's yard. Here they spit and throw: the wrecks are cover, and the crates their ammunition."""

from _floor import floor
from language import *

level = Level(129, "rock", "sunset")
land = floor(level, 7)
level.cover(Circle((0, 0), 48), "gravel")
level.cover(Circle((4, 10), 14), "ash")

for number, heap in enumerate(ring((0, 0), 46, 6, first=30)):
    level.put(("freight_red", "freight_blue")[number % 2], heap.step(0, 0, turn=80))
    level.each("tyres", [heap.step(1, 5), heap.step(2, -5, turn=40)])
for wreck in ring((0, 0), 24, 5, first=36):
    level.stain(wreck, 4, "#3b3232", 0.5)
    level.each("wreck", [wreck.step(0, -2, turn=75), wreck.step(1, 2.5, turn=110)])
    level.put("barrel", wreck.step(4))
level.each("riggedCar", [(-14, 34, 60), (20, -36, 150)])
level.scatter("crate", Circle((0, 0), 46), 26, gap=5)
level.put("signboard", (9, -4, 200), Text="WE BUY ANY CAR")

for number, place in enumerate(ring((0, 0), 59, 44)):
    level.put(("freight_blue", "wreck", "freight_red", "wreck", "wreck")[number % 5], place.step(turn=90 + number * 37 % 30), backdrop=True)
for building, place in zip(("garage", "water_tower", "depot"), ring((0, 0), 70, 3)):
    level.build(building, place, backdrop=True)
level.scatter(["wreck", "tyres", "dead_tree", "rock_1"], Circle((0, 0), 96) - land, 150, backdrop=True)
