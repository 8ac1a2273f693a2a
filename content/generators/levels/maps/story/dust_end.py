"""A desert town on a ring road, with a water tower in its middle. The ring runs clockwise: the inside is to the right."""

from language import *

CUSTOMERS, PARCEL, MECHANIC, BOX, HELMETS, ROADBLOCKS, LANDLORD = range(7)

level = Level(257, "sand", "noon", mix={"armored": 10})
level.roll(1.2)
land = level.rim(Area((-135, 105), (-138, -20), (-125, -125), (0, -140), (120, -120), (145, 0), (150, 135), (20, 142)), height=11)

MAIN_STREET = (-96, 66), (-96, 30), (-96, -20), (-96, -58), (-96, -72)
ring_road = level.road(*MAIN_STREET, (-66, -102), (5, -100), (76, -90), (106, -30), (100, 34), (68, 88), (0, 100), (-70, 106), (-96, 80), closed=True, width=9)
level.flatten(Box((-96, 5), 44, 150), 0.5)
diagonal = level.road(ring_road.at(178), (-38, -48), (-8, -12), (30, 30), ring_road.at(505), kind="dirt", width=8)
way_out = level.road(ring_road.at(505), (108, 100), (150, 142), (190, 175))
at = ring_road.at


def frontage(building, along, side, back=12, route=ring_road):
    """A building that faces the road from its left (-1) or right (1)."""
    return level.build(building, route.at(along, side * back, turn=side * 90))


def sign(place, text):
    level.put("signboard", place.step(turn=180), Text=text)


# Main Street: one straight line teaches ramming, crates, nitro, jumping, and that houses are soft.
level.start(at(0))
level.pointer(CUSTOMERS, at(56))
sign(at(13, 8), "DUST END POP. 2")
for along, building in (8, "shop"), (22, "house_blue"), (36, "shop"), (52, "cottage"), (70, "shed"), (104, "house_blue"):
    frontage(building, along, -1)
for along, building in (26, "cottage"), (40, "shop"), (56, "house_blue"), (92, "shop"), (108, "shed"):
    frontage(building, along, 1)
level.each("pole", ring_road.every(30, 0, ring_road.length - 15, right=-6.8))
level.each("zombie_basic", [at(25 + 1.8 * row, 1.7 * (pin - row / 2)) for row in range(4) for pin in range(row + 1)])
level.each("container_wood", [at(42, -1.6, 20), at(43, 1.5, 50), at(46, 0)])
level.pack(at(56), 9, "basic", radius=5)
level.put("nitro", at(67))
level.put("ramp", at(82))
level.pack(at(108), 9, "basic", radius=6)
level.put("house_blue", at(126, turn=170), name="wide load")
sign(at(116, -8), "WIDE LOAD")

# The depot
depot_yard = level.lot(Box(at(160, -6), 26, 30))
level.build("depot", at(162, -17, turn=-90))
parcel = level.put("parcel", at(160, -8))
level.celebrate(level.hold(PARCEL, at(158, -2), "COLLECTING"), "vince", "Got it. Mind the bumps.").on("Finished", parcel, "startMoving")
sign(at(143, 8), "PARCEL DEPOT")
level.each("freight_red", [at(146, -15, 20)])
level.each("freight_blue", [at(176, -17, 70)])
level.each("container_wood", [at(150, -9), at(170, -9, 30), at(172, -6)])
level.pack(at(146), 7, "basic", radius=5)

# Greg's
yard = at(300, -4)
level.yard(Circle(yard.step(0, -4), 17))
home = level.build("house", yard.step(8, -11, turn=-140)).set(VehicleBreakable=False)
level.celebrate(level.rescue(MECHANIC, home.spot.step(5), "mechanic"), "greg", "About time. Move over.")
level.put("garage", yard.step(-10, -19, turn=-90))
sign(at(276, -8), "GREG'S REPAIRS")

# The council's road works
for number, (along, right) in enumerate(((375, -3), (410, 3), (445, -3))):
    block = level.put("roadblock", at(along, right), name=f"roadblock {number}")
    level.celebrate(level.blast(ROADBLOCKS, block))
    level.pack(at(along - 10, right), 6, radius=5)
sign(at(352, 8), "ROAD CLOSED")

# The way out
exit_lot = level.yard(Circle(way_out.at(26), 24))
level.finale(level.boss(LANDLORD, "boss", exit_lot.spot), "greg", "There goes my deposit. Drive on.")

level.put("water_tower", diagonal.at(105, 11), scale=1.3)
level.populate(ring_road, ["wood"], start=200, end=350, gap=36)
level.populate(ring_road, ["wood"], start=475, end=ring_road.length - 40, gap=36)
level.populate(diagonal, ["wood"], start=30, end=diagonal.length - 20, gap=34)
level.pack(at(218), 6, "armored")
level.pointer(HELMETS, at(218))
level.pointer(BOX, at(172))

level.scatter(["acacia", "dead_tree"], land - ring_road.band(22), 120, gap=4, sizes=(0.9, 1.3))
level.scatter(["rock_1", "rock_2"], land - ring_road.band(22), 100, gap=3, sizes=(0.8, 1.5))
