"""Five by five blocks of the best kept town. A park runs from the south-west corner to the town hall, and the market
lies behind that.

Hedges and houses are all of voxels: the streets are a suggestion. North is up the chart."""

from itertools import product

from language import *

SHOW_HOMES, RESIDENTS, WIRE, FUSE_BOXES, TOOLS, STADIUM, LATE_BINS, TOWN_HALL, COMMITTEE = range(9)
STREETS = -150, -90, -30, 30, 90, 150
MIDDLES = -120, -60, 0, 60, 120  # of the blocks
VILLAS = "villa_lemon", "villa_mint", "town_house", "villa_lilac", "villa_mint", "villa_lemon", "villa_lilac"

# The blocks that are more than houses
PARK = (-120, 120), (-60, 60), (0, 0)
BYPASS = (-60, 120), (0, 120), (60, 120), (120, 120)
GROUND = (-60, -60), (0, -60)
HALL, MARKET = (60, -60), (120, -120)
SUBSTATIONS = (-120, 0), (0, 60), (120, 0)

MIX = {"armored": 15} | dict.fromkeys(("exploding", "thrower", "charger", "corrosive", "grenadier"), 7)
level = Level(257, "lawn", "evening", mix=MIX)
land = level.rim(Box((0, 0), 356), height=5)

# Every street runs from edge to edge, but for the one that the stadium lies across.
streets = [((-150, z), (150, z)) for z in STREETS] + [((x, -150), (x, 150)) for x in STREETS if x != -30]
streets += [((-30, -150), (-30, -90)), ((-30, -30), (-30, 150)), ((-230, 90), (-150, 90)), ((150, -150), (215, -215))]
for a, b in streets:
    start = spot(a).facing(b)
    level.cover(Box(start.step(start.distance(b) / 2), 13, start.distance(b) + 13), "concrete", ragged=0)
for ends in streets:
    level.road(*ends, width=9, height=0)


def sides(block):
    """The middle of a block, looking at each of its four streets."""
    return [Spot(*block, heading) for heading in (0, 90, 180, 270)]


def number_of(place):
    """A house number: it decides what is different about a plot."""
    return int(abs(place.x * 7 + place.z * 13 + place.heading)) // 3


def home(place):
    """A house, and the garden between it and the street that it faces."""
    number = number_of(place)
    level.put(VILLAS[number % len(VILLAS)], place)
    level.cover(Box(place.step(5.5), 1.6, 5), "gravel", ragged=0)
    level.put(("flower_bed", "gnome", "flower_bed")[number % 3], place.step(5.2, 3.4))
    level.put("privet", place.step(7, -5))
    if number % 2:
        level.put("wheelie_bin", place.step(8.6, 1.8))


def terrace(side):
    for right in -16, 0, 16:
        home(side.step(15.5, right))


def back_gardens(block):
    middle = Spot(*block, 90 * (number_of(Spot(*block)) % 4))
    level.put("shed", middle.step(5, 6, turn=180))
    level.each("container_tool", [middle.step(1, 6), middle.step(0.5, 4, 30)])
    level.put("paddling_pool", middle.step(-5, -6))
    level.put("cherry_tree", middle.step(6, -7))
    level.pack(middle, 8, radius=9)


def residential(block):
    south, east, north, west = sides(block)
    terrace(south)
    terrace(north)
    home(west.step(15.5))
    if block in SUBSTATIONS:
        level.yard(Box(east.step(18), 16, 14), "gravel")
        level.put("fuse_box", east.step(14))
        level.celebrate(level.hold(FUSE_BOXES, east.step(22), "UNSCREWING"), "greg", "Got one. Is my hair all right?")
        level.each("container_wire", [east.step(15, -5), east.step(15, 5)])
    else:
        home(east.step(15.5))
        level.put(("saloon_blue", "saloon_cream")[number_of(east) % 2], east.step(19, 7.5))
    back_gardens(block)


for block in product(MIDDLES, MIDDLES):
    if block not in (*PARK, *BYPASS, *GROUND, HALL, MARKET):
        residential(block)
    if block not in GROUND:
        level.each("town_lamp", [side.step(24, 23.5) for side in sides(block)[::2]])

# The edge of town looks inwards.
for side in sides((0, 0)):
    for right in range(-135, 136, 18):
        place = side.step(165, right, turn=180)
        if place.distance((-165, 90)) > 16:
            home(place)

# The way in
level.start((-170, 90, 90))
level.sign((-160, 97.5, 90), "BEST KEPT TOWN")
level.sign((-160, 82.5, 90), "NO TANKS")
level.each("flower_bed", [(x, z) for x in (-170, -165) for z in (81, 99)])
level.pack((-141, 90), 10, "basic", radius=5)
level.first_stop(RESIDENTS, (-120, 90))
level.first_stop(WIRE, (-104, 90))
level.first_stop(TOOLS, (-76, 90))

# The bypass is pegged out, and eight show homes stand on it.
bypass = level.road((-90, 120), (150, 120), kind="dirt", width=12)
level.sign((-102, 98, 90), "SHOW HOMES TURN RIGHT")
level.sign((-83, 111, 90), "VIEWING TODAY")
viewings = []
for block in BYPASS:
    for ahead, right in (-12, 5), (14, -5):
        place = Spot(*block, 90).step(ahead, right)
        show_home = level.put("show_home", place, name=f"show home {len(viewings)}")
        viewings.append(level.celebrate(level.blast(SHOW_HOMES, show_home)))
        level.put("flower_bed", place.step(0, 1.9 * right))
        level.pack(place.step(-7, -1.6 * right), 6, radius=6)
    for side in sides(block)[::2]:
        level.each("privet", [side.step(22.5, right) for right in (-16, -8, 8, 16)])
        level.each("cherry_tree", [side.step(18, right) for right in (-14, 14)])
    level.put("freight_blue", Spot(*block, 90).step(0, 16))
    level.each("road_cone", [Spot(*block, 90).step(ahead, right) for ahead in (-22, 0, 22) for right in (-11, 11)])
    level.put("ammobox", block)
level.in_turn(viewings)

# The park: one gravel walk, past the pond and the bandstand to the fountain
walk = level.road((-150, 150), (30, -30), kind="dirt", width=8)
for block, centrepiece in zip(PARK, ("bandstand", "fountain", "bandstand")):
    middle = Spot(*block, 135)
    level.cover(Circle(middle, 10), "gravel", ragged=0)
    level.put(centrepiece, middle.step(0, -12))
    level.lake(Circle(middle.step(0, 19), 6), depth=0.4, bank=3)
    level.put("lily_pads", middle.step(1, 18), y=level.water)
    for ahead, right in product((-20, -12, 12, 20), (-1, 1)):
        level.put("flower_bed", middle.step(ahead, 6.5 * right))
        level.put("cherry_tree" if abs(ahead) > 12 else "bench", middle.step(ahead, 10 * right, turn=90 * right))
    level.each("cherry_tree", [middle.step(ahead, -21) for ahead in (-7, 0, 7)])
    level.put("container_large", middle.step(6, 3))
    level.put("nitro", middle.step(-26))
    level.put("hpbox", middle.step(24))
    level.pack(middle, 20)
level.sign(walk.at(72, 7), "KEEP OFF\nTHE GRASS")

# The stadium. The pitch lies east and west, and is open at both ends.
pitch = Box((-30, -60, 90), 32, 68)
level.yard(Box(pitch.spot, 47, 106), "concrete")
level.paint(Box(pitch.spot, 47, 106) - Box(pitch.spot, 35, 72), "#b4583c", 0.8)  # the running track
level.cover(Box(pitch.spot, 35, 72), "lawn", ragged=0)
for ahead in range(-30, 31, 12):
    level.cover(Box(pitch.spot.step(ahead), 32, 6), "grass", ragged=0)
level.plants(pitch, 0)
markings = [pitch, Circle(pitch.spot, 6), Box(pitch.spot.step(17), 32, 34),
            *(Box(pitch.spot.step(end * 29), 16, 10) for end in (-1, 1))]
for marking in markings:
    level.cover(marking.grown(0.3) - marking.grown(-0.3), "snow", ragged=0)
for end in pitch.spot, pitch.spot.step(turn=180):
    level.put("goal_mouth", end.step(34, turn=180))
    level.each("grandstand", [end.step(ahead, 20.5, turn=90) for ahead in (-31, -19, -7, 7, 19, 31)])
    level.each("pitch_light", [end.step(41, right).facing(pitch) for right in (-20, 20)])
    level.each("ammobox", [end.step(40, -9), end.step(12, 13)])
    level.each("barrel", [end.step(20, -8), end.step(8, 6)])
    level.put("hpbox", end.step(40, 9))
    level.sign(end.step(51, 12, turn=180), "TIDY TOWN ROVERS")
level.pack(pitch.spot, 22, radius=15).except_during(STADIUM)
crowd = level.clear(STADIUM, Box(pitch.spot, 28, 56), 200, waves=6, halfway=("nell", "Half time. A hundred to go."))
level.celebrate(crowd, "nell", "And that's full time.")

# Three who stayed in
for door in Spot(-120, -60, 0), Spot(0, -120, 0), Spot(120, 60, 180):
    level.celebrate(level.rescue(LATE_BINS, door.step(21)))
    level.each("wheelie_bin", [door.step(24, right) for right in (-4, -5.2, 4.5)])

# The town hall, with a turret on each corner
square = level.yard(Box(HALL, 47), "concrete")
level.put("town_hall", HALL, name="town hall").set(VehicleBreakable=False).until(TOWN_HALL)
level.put("town_hall", HALL, name="town hall without corners").after(TOWN_HALL)
for number, (x, z) in enumerate(product((-9.5, 9.5), (-6.5, 6.5))):
    turret = level.put("hall_turret", (HALL[0] + x, HALL[1] + z, 180 * (z > 0)), name=f"corner {number}")
    level.celebrate(level.blast(TOWN_HALL, turret, spared=True))
level.each("flower_bed", ring(HALL, 21, 12, first=15))
level.each("ammobox", [(HALL[0] + x, HALL[1]) for x in (-17, 17)])
level.sign((HALL[0] - 6, HALL[1] + 22, 180), "TOWN HALL CLOSED")
for z in -17, 17:
    level.pack((HALL[0], HALL[1] + z), 10)

# The market, where the committee meets, and the coast road behind it
level.cover(Box(MARKET, 47), "gravel", ragged=0)
level.cover(Circle(MARKET, 16) - Circle(MARKET, 13), "red_rock", ragged=0)
level.each("bench", ring(MARKET, 27, 4, first=45)[::2])
level.each("ammobox", ring(MARKET, 20, 4))
level.each("hpbox", ring(MARKET, 24, 2, first=135))
level.pack(MARKET, 20).before(COMMITTEE)
level.finale(level.boss(COMMITTEE, "mother", MARKET), "vince", "No other business. Next stop, Wreckhaven.")
level.sign((162, -152, 135), "COAST ROAD")

# The residents are out, on every stretch of street between two crossings.
stretches = [Spot(middle, street, 90) for street, middle in product(STREETS, MIDDLES)]
stretches += [Spot(street, middle) for street, middle in product(STREETS, MIDDLES) if not pitch.holds((street, middle))]
for number, stretch in enumerate(stretches):
    level.put("container_wire", stretch.step(16, 2, 20))
    level.put("container_tool", stretch.step(-16, -2, 50))
    level.pack(stretch, 8 + number % 4, radius=7)
    if number % 3 == 0:
        level.put("ammobox", stretch.step(23))
    elif number % 7 == 0:
        level.put("hpbox", stretch.step(-23))
    elif number % 5 == 0:
        level.put("riggedCar", stretch.step(9, -5.5))
    elif number % 8 == 2:
        level.put("nitro", stretch.step(-23))

level.scatter(["cherry_tree", "apple_tree"], land.grown(16) - land.grown(-5), 260, gap=2, sizes=(1, 1.4), backdrop=True)
level.fence(land.outline, "rim_hedge", on_roads=False, backdrop=True)
level.close(Route((-150, 90), (-230, 90)))
level.close(Route((150, -150), (215, -215)))
