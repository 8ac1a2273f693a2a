"""An S of road between red walls, with a mine at its waist. Two gullies round the mesas make it an eight."""

from _convoy import ConvoyRoad, arc
from language import *

MINE_CAMP, CHARGERS, WATER, ROCKFALLS, EXPLOSIVES, TRIAL_RUN, DRIVERS, CONVOY = range(8)

level = Level(257, "red_rock", "sunset", mix={"armored": 14, "exploding": 8, "charger": 8, "thrower": 4})


def opposite(places):
    """The gulch is the same from both ends."""
    return [(-x, -z) for x, z in places]


SOUTH_WALL = (-78, 114), (-20, 115), (35, 115), (83, 96), (102, 62), (120, 32), (137, -8), (134, -55), (104, -97)
WEST_MESA = ((-50, 77), (0, 77), (35, 77), (51, 67), (59, 48), (51, 29), (36, 24), (14, 32), (-16, 32), (-38, 21),
             (-64, 15), (-86, 6), (-98, 18), (-97, 44), (-80, 67))
WEST_GULLY = (-40, 96), (-62, 94), (-92, 82), (-117, 50), (-120, 8), (-104, -22), (-83, -48)

level.roll(0.6)
land = level.rim(Area(*SOUTH_WALL, *opposite(SOUTH_WALL)), height=10, slope=10)
mesas = Area(*WEST_MESA), Area(*opposite(WEST_MESA))
for mesa in mesas:
    level.hill(mesa.grown(-8), 8, slope=8)
    level.wall(mesa.outline)
    level.keep_clear(mesa)
floor = land - mesas[0] - mesas[1]

road = Route((-40, 96), (-15, 96), (10, 96), *arc((35, 48), 48, 0, 180), (0, 0), *arc((-35, -48), 48, 0, -180),
             (-10, -96), (15, -96), (40, -96))
at = road.at

# The dry creek crosses the road twice. The trucks have a causeway; everybody else has ramps.
CREEKS = 58, 462
for along in CREEKS:
    bed = Box(at(along), 40, 5)
    level.hill(bed, -0.35, slope=4)
    level.cover(bed.grown(2), "gravel", 2)

level.road(road, kind="dirt", width=9, height=0.3)
west = level.road(*WEST_GULLY, kind="dirt", width=6)
east = level.road(*opposite(WEST_GULLY), kind="dirt", width=6)
trucks = ConvoyRoad(level, CONVOY, road)


def cliffs(region, within):
    """A row of buttes, so many metres inside the region's edge."""
    inwards = 1 if region.holds(region.outline.at(5, right=1)) else -1
    for i, place in enumerate(region.outline.every(10, right=within * inwards)):
        level.put("gulch_cliff", place.step(turn=67 * i), y=0.3, scale=(1, 0.8, 1.2, 0.9, 1.1)[i % 5], backdrop=True)


level.sign(at(14, 8.5), "RATTLE GULCH")
for along in CREEKS:
    trucks.everyday("nitro", [at(along - 24, -2)])
    trucks.everyday("ramp", [at(along - 9, -2.5)])
    level.scatter("gulch_boulder", Box(at(along), 38, 8), 6, sizes=(0.4, 0.6))
level.sign(at(38, 8.5), "RIVER (RETIRED)")
level.put("gulch_ribs", at(63, 15, turn=5))

# The mine camp, halfway: the workings on the right, the miners' quarters on the left.
CAMP, BEND = 260, [at(100), at(165)]
level.flatten(Box(at(CAMP), 54, 56))
level.keep_clear(Box(at(CAMP), 40, 56))
level.cover(Circle(at(CAMP + 8, 16), 12), "gravel")
level.cover(Circle(at(CAMP - 2, -15), 10), "dirt")
level.sign(at(CAMP - 36, 8.5), "LAST CHANCE MINE")
level.put("mine_portal", at(CAMP + 2, 26, turn=90))
level.put("mine_headframe", at(CAMP + 16, 14))
level.fence(Route(at(CAMP + 2, 23), at(CAMP + 2, 5), straight=True), "mine_rails")
level.each("mine_cart", [at(CAMP + 2, 19), at(CAMP + 2, 16), at(CAMP + 25, 10, 50)])
level.stain(at(CAMP + 16, 14), 7, "#3d3937")
level.build("shed", at(CAMP - 19, 15, turn=90))
level.put("water_tower", at(CAMP - 17, -14))
level.each("mine_tent", [at(CAMP + ahead, right, -90) for ahead, right in ((-8, -17), (-2, -19), (4, -17), (22, -12))])
level.put("campfire", at(CAMP - 2, -12))
level.each("tyres", [at(CAMP - 15, 12), at(CAMP + 19, -16)])
level.build("cottage", at(CAMP + 14, -22, turn=-90))
level.put("wreck", at(CAMP - 26, -10, turn=30))
level.each("container_explosive", [at(CAMP + 8, 9), at(CAMP + 9, 11.5, 30), at(CAMP + 7, 13, 60)])
level.each("container_water", [at(CAMP - 11, -9), at(CAMP - 13, -7.5, 40), at(CAMP - 21, -8, 10)])
level.each("crate", [at(CAMP - 12, 19), at(CAMP - 10, 20, 30), at(CAMP + 27, -9)])
wheel = level.celebrate(level.hold(MINE_CAMP, at(CAMP - 8, 9)), "greg", "A spare wheel. Now for the rest of the truck.")
keys = level.celebrate(level.hold(MINE_CAMP, at(CAMP + 12, -9)), "greg", "Keys, under a sandwich. I'll take both.")
level.signposts(MINE_CAMP, BEND, Things([wheel, keys]))

# Three rockfalls, each with the charge that the miners never got round to. They are swept up once all are blown.
charges = []
for number, (along, side, line) in enumerate((
    (135, 1, "That was the small one, I'm told."),
    (330, -1, "Is the bulb all right? Don't shake it to see."),
    (405, 1, "I was thinking of a quiet lake. It didn't help."),
)):
    heap = level.put("rockfall", at(along, 2 * side), name=f"rockfall {number}", Health=300, VehicleBreakable=False,
                     NeedsHpSlider=True)
    cross = level.trigger(at(along - 14, -3 * side), 7, template="activityTrigger", ActivityName="FIRING",
                          MarkType=ACTIVATE).during(ROCKFALLS)
    charge = level.put("explosion", at(along - 3, 2 * side), above=1, Radius=12, Damage=3000)
    cross.on("StayTimerFinished", charge, "activate")
    level.spare(ROCKFALLS, heap.during(ROCKFALLS).on("Destroyed", cross, "deactivate"))
    charges.append(level.celebrate(level.goal(ROCKFALLS, heap, "Destroyed", place=cross), "vince", line))
    level.put("mine_plunger", at(along - 14, -7.5 * side))
    level.keep_clear(Circle(at(along, -8 * side), 12))
level.in_turn(charges)
level.sign(at(108, 8.5), "FALLING ROCKS")
level.sign(at(308, -8.5), "FALLEN ROCKS")

# The drivers take their break in the gullies.
for gully, way_in, line in (
    (west, [west.at(50)], "He says he has four minutes left."),
    (east, BEND, "This one has brought his own mug."),
):
    hut = level.build("shed", gully.at(105, -13, turn=-90)).set(VehicleBreakable=False)
    level.signposts(DRIVERS, way_in, level.celebrate(level.rescue(DRIVERS, hut.spot.step(4)), "nell", line))
    level.put("armchair", gully.at(112, -13, turn=-120))
    level.put("campfire", gully.at(115, -11))
    level.put("wind_pump", gully.at(97, -14))
    level.sign(gully.at(84, 7), "BACK IN\n5 MINUTES")
    level.fence(gully.part(125, 165, right=5.5), "mine_rails")
    level.put("mine_cart", gully.at(140, 5.5, turn=90))
    level.put("cottage", gully.at(73, 1, turn=170))
    level.put("nitro", gully.at(48))
    level.put("container_large", gully.at(150, -2))
    trucks.populate(gully, ["explosive", "water"], (52, 158, 172), 13)  # none within earshot of the hut
    trucks.everyday("hpbox", [gully.at(124)])
    for along in 32, 184:
        trucks.pack(gully.at(along), 13)
level.put("gulch_ribs", west.at(160, -9))

level.celebrate(level.race(TRIAL_RUN, road.part(16, 466), 95, gap=32), "vince", "Stop the clock. Then the car.")
level.each("hpbox", [at(179), at(394)]).during(TRIAL_RUN)

# Every day. The first charger stands alone, beyond the creek; the rest keep to the verges, so a fast car gets through.
ROAD_USERS = {"armored": 14, "exploding": 6, "thrower": 4}
trucks.pack(at(24), 10, "basic")
trucks.pack(at(98, 5), 1, "charger")
level.hint(at(74), "greg", "That big one is lowering his head. Be somewhere else.")
level.first_stop(CHARGERS, at(98))
trucks.populate(road, ["water", "explosive"], (146, 172, 198, 224, 282, 300, 344, 368, 416, 474, 498), 14, ROAD_USERS)
for along in range(160, 500, 48):
    trucks.pack(at(along, 11), 15, ROAD_USERS)
    trucks.pack(at(along + 22, -11), 11, {"charger": 15, "armored": 10})
trucks.everyday("container_water", [at(68, 2), at(71, -1, 30), at(78, 1, 50)])
level.first_stop(WATER, at(71))
trucks.everyday("container_explosive", [at(38, 3.5), at(42, 4), at(45, 2.5, 40)])
level.first_stop(EXPLOSIVES, at(42))
trucks.everyday("nitro", [at(194), at(361)])
trucks.everyday("container_large", [at(86, 3), at(384, -3.8)])
level.fence(road.part(150, 216, right=-6.5), "mine_rails")
level.put("gulch_ribs", at(372, -15, turn=-5))
level.sign(at(500, 8.5), "LAKE 2 MILES")

level.spawn(Circle(at(60, -9), 5), 8, "basic").during(CONVOY)  # or nobody comes until the first ambush
trucks.ambushes((80, 125, 172, 216, 305, 352, 400, 448), 24)
trucks.say(20, "nell", "Gently over the bumps. They're sleeping.")
trucks.say(CAMP - 10, "greg", "Halfway. Nothing has fallen off that I liked.")
trucks.arrive("nell", "Not one bruised. The people are fine too.")

verges = floor - road.band(24) - west.band(19) - east.band(19)
for mesa in mesas:  # they look down from there, where nobody runs into one
    level.scatter("gulch_hoodoo", mesa.grown(-5), 14, gap=3, sizes=(0.8, 1.3), on_roads=True, backdrop=True)
level.scatter(["gulch_boulder", "gulch_boulder", "dead_tree"], verges, 60, gap=1.5, sizes=(0.7, 1))
level.scatter("gulch_pear", floor, 220, gap=1.5, sizes=(0.7, 1.2))
cliffs(land, -4.5)
for mesa in mesas:
    cliffs(mesa, 3.5)
level.scatter("crate", verges, 24, gap=1)  # last, or some would be inside the cliffs
