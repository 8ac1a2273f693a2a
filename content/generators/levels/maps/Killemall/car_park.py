"""The last day of the sales: five aisles full of shoppers, between rows of cars of which some are rigged."""

from language import *

level = Level(161, "lawn", "garage", mix={"armored": 10, "exploding": 6})
land = level.rim(Box((0, 0), 150, 176), height=4)
level.flatten(land, 0)
AISLES, ROWS = (-52, -26, 0, 26, 52), (-39, -13, 13, 39)
level.yard(Box((0, 76), 146, 22), "concrete")
level.lot(Box((0, -3), 134, 142))
level.start((AISLES[0], -68, 0))

CARS = "saloon_blue", "saloon_cream", "saloon_plum", "wreck", "saloon_olive", "saloon_cream", "mail_van"
BAY = 3.6  # metres


def park(x, heading, bays, seed):
    for bay in bays:
        place, luck = (x, BAY * bay, heading), (bay * 7 + seed * 3) % 11
        level.put("parking_bay", place)
        if luck == 3 and abs(x) < AISLES[-1]:
            level.put("riggedCar", place)
        elif luck % 2 == 0:
            level.put(CARS[(bay + 2 * seed) % len(CARS)], (x, BAY * bay, heading + luck - 5))
        elif luck == 5:
            level.put("trolley", (x + 1, BAY * bay, 50 * bay))


# Each row has a gap in the middle, and an island with a tree and a lamp at every end.
for row, x in enumerate(ROWS):
    park(x, 90 + 180 * (row % 2), [*range(-12, -3), *range(4, 13)], row)
    for side in -1, 1:
        level.each("flower_bed", [(x, 49.5 * side), (x, 10 * side)])
        level.put("cherry_tree", (x, 49.5 * side))
        level.put("town_lamp", (x, 10 * side))
        level.put("barrel", (x + 4 * side, 29 * side))
for side in -1, 1:
    park(63.5 * side, 90 * side, range(-12, 15), 5 + side)
for aisle, x in enumerate(AISLES):
    level.each("ground_arrow", [(x, z, 180 * (aisle % 2)) for z in (-48, -24, 0, 24, 48)])
    level.each("zebra_crossing", [(x, 64, 0), (x, -52, 0)])
    level.each("trolley", [(x + 5 * (-1) ** (aisle + i), z + 3 * aisle, 70 * (aisle + i))
                           for i, z in enumerate((-50, -28, -6, 18, 44))])
    for z in -36, -14, 14, 36:
        level.pack((x, z), 12, radius=6)

for weapon, aisle, z in (MACHINE_GUN, 0, -56), (ROCKETS, 2, -56), (TESLA, 3, 56), (SHOTGUN, 1, 56):
    level.put("weaponCrate", (AISLES[aisle], z), WeaponType=weapon)
level.each("nitro", [(-26, 0), (26, 0)])

# The shops, with what they could not sell on the pavement.
level.put("supermarket", (0, 79, 180))
SHOPS = "town_house", "diner", "shop", "glasshouse", "shop", "depot", "diner", "town_house"
for x, shop in zip((-60, -47, -35, -24, 24, 36, 49, 61), SHOPS):
    level.build(shop, (x, 77, 180))
level.each("bunting", [(x, 69) for x in range(-60, 61, 8) if abs(x) > 20])
level.each("trolley", rows((-11, 69.5, 90), 1, 6, 1.7) + rows((11, 69.5, 90), 1, 5, 1.7))
level.each("washing_machine", rows((36, 70.5), 4, 1, 1.6))
level.each("gnome", rows((-24, 71, 180), 5, 2, 1.2))
level.each("melon_stall", [(-41, 71, 180), (55, 70.5, 180)])
level.put("signboard", (19, 70, 180), Text="ALL MUST GO")

# The way in, which somebody was mending.
level.close(level.road((AISLES[0], -72), (AISLES[0], -125), height=0))
level.put("toll_booth", (-62, -62, 90))
level.put("signboard", (-62, -52, 150), Text="PAY AND DISPLAY")
level.put("fuel_pumps", (58, -66, 90))
level.each("road_cone", ring((-13, -64), 3, 7) + rows((39, -66), 6, 1, 2.2))
level.put("sign", (-13, -64, 270))
level.fence(Route((-44, -76.5), (70, -76.5)), "privet")
level.each("flower_bed", [(x, -80) for x in range(-40, 70, 9)])
for side in -1, 1:
    level.fence(Route((69.5 * side, -72), (69.5 * side, 64)), "privet")
    level.each("cherry_tree", [(73 * side, z) for z in range(-70, 66, 9)])
for i, x in enumerate(range(-38, 70, 13)):
    level.build(("villa_lemon", "villa_mint", "villa_lilac")[i % 3], (x, -92), backdrop=True)
level.scatter(["apple_tree", "cherry_tree", "pine"], land.grown(22) - land, 170, sizes=(1, 1.4), backdrop=True)
level.fence(land.outline, "rim_hedge", on_roads=False, backdrop=True)
