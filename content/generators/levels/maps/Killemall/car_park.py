"""The last day of the sales: five aisles full of shoppers, between rows of cars of which some are rigged."""

from language import *

level = Level(129, "lawn", "evening", mix={"armored": 10, "exploding": 6})
land = level.rim(Box((0, 0), 150, 176), height=4)
AISLES = -52, -26, 0, 26, 52
level.yard(Box((0, -4), 136, 152), "concrete")
for x in AISLES:
    level.road((x, -66), (x, 64), width=17, height=0)
for z in -66, 0, 64:
    level.road((-60, z), (60, z), width=11, height=0)
level.start((AISLES[0], -68, 0))

for row, x in enumerate((-39, -13, 13, 39)):
    for bay, z in enumerate(range(-48, 49, 4)):
        if -8 < z < 8:
            continue  # the cross aisle
        level.cover(Box((x, z + 2), 6, 0.5), "snow", ragged=0)  # white paint
        if (bay + 5 * row) % 11 == 3:
            level.put("riggedCar", (x, z, 90))
        elif (bay * 7 + row * 3) % 5 < 2:
            level.put("wreck", (x, z, 90 + 180 * (bay % 2)))
    level.each("barrel", [(x + side, z) for z in (-53, 53) for side in (-1, 1)])
    level.each("apple_tree", [(x, -58), (x, 58)])

for weapon, place in enumerate([(AISLES[0], -56), (AISLES[2], -56), (AISLES[3], 56), (AISLES[1], 56)]):
    level.put("weaponCrate", place, WeaponType=weapon)
level.each("nitro", [(-26, 0), (26, 0)])

for x, shop in zip((-52, -30, 0, 30, 52), ("shop", "depot", "town_hall", "depot", "shop")):
    level.build(shop, (x, 79, 180))
level.each("toll_booth", [(-62, -62), (62, -62)])
level.put("signboard", (-62, -46, 150), Text="PAY AND DISPLAY")
level.put("signboard", (14, 68, 180), Text="ALL MUST GO")
level.each("crate", rows((-16, 70), 4, 2, 2) + rows((42, 69), 3, 2, 2))

for x in AISLES:
    for z in (-36, -12, 12, 36):
        level.pack((x, z), 12, radius=8)

level.each("pole", [(x, z, 90) for x in (-66, 66) for z in range(-40, 61, 25)])
level.fence(Route((-73, 70), (-73, -86), (73, -86), (73, 70), straight=True))
level.scatter(["apple_tree", "pine"], land.grown(24) - land, 150, sizes=(1, 1.4), backdrop=True)
