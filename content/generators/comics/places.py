"""The light and ground of each map, and the view by which it is known: on its icon, and behind its comic page."""

import math

import numpy as np
from ground import blend, noise
from props import *
from scene import MACHINE_GUN, SHOTGUN, TANK_TURRET, park
from shot import Shot, Weather

NOON = Weather("#fff0c8", "#9c9aa3", "#f5dca6", "#58a8c4")
MORNING = Weather("#fff6d8", "#929eab", "#e2eed8", "#61b0e0")
SUNSET = Weather("#ffcf8a", "#9c8599", "#ffc070", "#c8666a")
MIST = Weather("#d8e2c8", "#94adad", "#c2ddd2", "#6ba8ab", 85)
STORM = Weather("#e8e4d4", "#8089a0", "#aab2bc", "#414a61")
FROST = Weather("#f0dcb8", "#93a6cc", "#e0ecf5", "#6aa4dc", 420)
EVENING = Weather("#ffdcc0", "#a091b0", "#ffc4b4", "#8a7cc0")
DUSK = Weather("#e8c49c", "#7888b8", "#f0b48c", "#2c4a9c", 420)
NIGHTFALL = Weather("#ffd890", "#7078a8", "#5f7cc0", "#1f2f6b", 420)

SAND, GRASS = ("#d3a566", "#dfb87a"), ("#7fa044", "#91ad4c")
SOIL, RED_ROCK = ("#80583a", "#8c6440"), ("#c87a48", "#d58d54")
MARSH, GRAVEL, DRIFTS, LAWN = ("#6f8c50", "#819a58"), ("#85837e", "#94918a"), (SNOW, "#d3e0ec"), ("#6fa850", "#7cb458")
ASPHALT, DIRT, LAKE, SEA = "#625a58", "#c09860", ("#3f8a8c", "#62a8a4"), ("#2c64a0", "#4c88bc")
CLIFF = "#b85a38"


def land(soil, road=None, paving=ASPHALT, shore=None, water=LAKE):
    """For x and z, `road` gives the distance from its middle and that along it, `shore` how far out in the water."""

    def colours(x, z):
        rough = noise(x, z, 1.7, 2)
        colour = np.array([rgb(tone) for tone in soil])[(noise(x, z, 6, 1) + 0.25 * rough > 0.66) * 1]
        if road:
            across, along = road(x, z)
            colour[np.abs(across) + 0.4 * rough < 3.3] = rgb(paving)
            colour[(np.abs(across) < 0.11) & (along % 4 < 2.2) & (paving == ASPHALT)] = rgb(BONE)
        if shore:
            out = shore(x, z) + 0.8 * rough
            colour[out > 0] = rgb(FOAM)
            wet = out > 0.3
            colour[wet] = blend(rgb(water[0]), water[1], noise(0.3 * x[wet], z[wet], 0.8, 3) > 0.72)
        return colour

    return colours


def ahead(x, z):
    return x, z


def across(x, z):
    return z, x


def winding(x, z):
    return x - 5 * np.sin(z / 9), z


def beyond(line):
    """A shore with the water behind it."""
    return lambda x, z: line - z


def open_water(x, z):
    return np.ones_like(x)


def clouds(shot, colour=ENAMEL, height=16):
    for x, rise, width in (-95, 1.2, 34), (-42, 0.8, 24), (8, 1.4, 30), (56, 0.9, 36), (110, 1.3, 26):
        shot.shape(cloud(width, colour).at(x, height * rise, -170), lamp=1)
    return shot


def hills(shot, colour):
    return shot.shape(*(peak(42, 8 + 3 * (i % 3), i, colour, colour).at(44 * i - 150, 0, -130) for i in range(8)))


def mountains(shot):
    return shot.shape(*(peak(30, 22 + 7 * (i * 2 % 3), i).at(29 * i - 145, 0, -120 - 22 * (i % 2)) for i in range(11)))


def canyon(shot):
    """Walls along the winding road."""
    for i, z in enumerate(range(2, -90, -12)):
        for side in (-1, 1):
            wall = mesa(7, 9 + 2.5 * ((i + side) % 3), CLIFF, 2 * i + side + 2)
            shot.shape(wall.at(5 * math.sin(z / 9) + 15 * side, 0, z))
    return shot


def gate(shot, x, z):
    return shot.put("gate", x, z).put("gate_towers", x, z)


def car(shot, kind, x, z, heading, aim=0):
    park(shot, kind, x, z, heading, {"buggy": MACHINE_GUN, "pickup": SHOTGUN, "tank": TANK_TURRET}[kind], aim=aim)
    return shot


def dust_end():
    shot = clouds(Shot(NOON, land(SAND, ahead))).put("water_tower", -6.5, -9, 20).put("house", 8.5, -10, -30)
    shot.put("acacia", -14, -18)
    shot.row("pole", (4.5, -22), (4.5, -70), 4).put("barrel", 4.6, 0).strew("tuft", (-16, -4), (-8, 8), 12)
    shot.horde((-3, 3), (-12, -4), 9)
    return car(shot, "buggy", -0.6, 2, -28).look((1, 7, 22), (0, 2.4, -2), 17)


def turnip_county():
    shot = hills(clouds(Shot(MORNING, land(GRASS, winding, DIRT))), LEAF).put("barn", 6, -14, -28)
    shot.put("wind_pump", -8, -13, 20)
    shot.shape(*turnips(np.arange(-9, -2, 1.5), np.arange(0, 8, 1.6))).row("apple_tree", (-14, -20), (-2, -32), 3)
    shot.put("hay_bale", 6, -2, 20)
    return car(shot, "buggy", 2, 2, 30).look((1, 7, 22), (0, 2.4, -2), 18)


def rattle_gulch():
    shot = canyon(Shot(SUNSET, land(RED_ROCK, winding, DIRT))).truck("turnip_truck", -0.5, -1, 30)
    shot.truck("gun_truck", -5, -13, 0)
    return shot.put("dead_tree", 6, -8).put("rock_1", -6, 3).look((1, 8, 24), (0, 3, -2), 20)


def lake_regret():
    shot = Shot(MIST, land(MARSH, shore=beyond(4))).put("clinic", 3, -9, -22).put("boathouse", -11, -22, 25)
    shot.put("dead_tree", -7, -5).shape(*(reeds().at(x, 0, 4 + math.sin(3 * x)) for x in (-7, -6, -5.2, 4.5, 5.5, 7)))
    for x, z in (-2.5, 0.5), (1, 2):
        shot.put("zombie_corrosive", x, z, y=-0.7).shape(ripple(1.1).at(x, 0, z))
    return shot.look((1, 6, 22), (0, 2, -2), 16)


def humdrum_dam():
    shot = gate(clouds(Shot(STORM, land(GRAVEL, ahead)), "#6b7488", 24), 0, -5).shape(dam(70, 9).at(z=-20))
    return shot.horde((-6, 6), (0, 6), 12, 180).look((3, 6, 22), (0, 3, -2), 18)


def toll_pass():
    shot = mountains(Shot(FROST, land(DRIFTS, ahead))).put("toll_booth", 5.5, -3, -10).shape(barrier(6).at(3, 0, 0))
    shot.strew("snow_pine", (-22, -6), (-30, -2), 12).strew("snow_pine", (8, 24), (-34, -9), 9)
    shot.put("tin_warden", -1.5, 4, 10, 1.4).put("toll_tank", -0.5, -7).put("toll_tank_turret", -0.5, -7, 25, y=2)
    return shot.look((1, 5, 22), (0, 3, -2), 16)


def tidy_town():
    shot = clouds(Shot(EVENING, land(LAWN, ahead)), "#ffe0d4").put("town_hall", 0, -42)
    for i, z in enumerate((-4, -16, -28)):
        shot.put(("show_home", "town_house")[i % 2], -10, z, 60)
        shot.put(("town_house", "show_home")[i % 2], 10.5, z - 1, -60)
    shot.row("apple_tree", (-5, -10), (-5, -34), 3, scale=0.7).row("apple_tree", (5, -10), (5, -34), 3, scale=0.7)
    return shot.horde((-3, 3), (-16, -1), 12).zombie("mother", 0, -22).look((0, 7, 22), (0, 2.4, -2), 20)


def headland(weather):
    shot = Shot(weather, land(SAND, shore=lambda x, z: -z - 9 - 22 * np.exp(-((x / 10) ** 2)), water=SEA))
    return shot.put("lighthouse", 0, -22, scale=0.55)


def wreckhaven():
    shot = clouds(headland(DUSK), "#e8b4a8").put("boat", -8, -6, 60).put("boat", 11, -17, -50).put("rock_1", 4, -17)
    shot.put("palm", 7, -4)
    return shot.look((0, 5, 24), (0, 4, -2), 22)


def harbour_lit():
    shot = lit(headland(NIGHTFALL), 0, -22, 0.55).put("boat", -14, -24, 70).put("boat", 15, -28, -70)
    return shot.look((0, 5, 24), (0, 4, -2), 30)


def lit(shot, x, z, scale):
    """The lamp of a lighthouse that stands there."""
    light = beam(260, 34, "#d9cf9c").at(z=-0.2) + beam(260, 15, LAMP)
    light = light.paired() + cylinder(1.56, 2.6, "#fffbe0", sides=10)
    return shot.shape(light.at(y=19.65).grown(scale).at(x, 0, z), lamp=1)


def skittle_alley():
    shot = Shot(NOON, land(SAND, ahead, "#e8c890"))
    for rank in range(4):
        for i in range(rank + 1):
            shot.zombie(("basic", "basic_1", "basic_2")[(rank + i) % 3], 1.6 * i - 0.8 * rank, -1.5 * rank)
    car(shot.row("tyres", (-4.6, 6), (-4.6, -12), 7, 90), "buggy", 0.6, 5, 186)
    return shot.look((11, 10, 12), (0, 0.8, 0.8), 12.5)


def car_park():
    def bays(x, z):
        return blend(rgb(ASPHALT), BONE, (np.abs(x % 3.2 - 1.6) < 0.09) & (np.abs(z % 12 - 7) < 2.8))

    shot = Shot(EVENING, bays).row("wreck", (-6.4, -5), (6.4, -5), 3).row("rigged_car", (-3.2, -5), (3.2, -5), 2)
    shot.put("barrel", 4.5, 0).put("barrel", 3.6, 1).horde((-5, 2), (-1, 3), 7, 20)
    return shot.look((5, 10, 15), (0, 0.8, -2), 13)


def crop_circle():
    def spiral(x, z):
        return blend(rgb("#6f9a3c"), "#e8c860", (np.hypot(x, z) / 3.4 - np.arctan2(z, x) / (2 * math.pi)) % 1 < 0.5)

    shot = Shot(MORNING, spiral)
    for turn in np.arange(0.4, 2.4, 0.17):
        angle, radius = 2 * math.pi * turn, 3.4 * (turn + 0.25)
        shot.zombie("basic", radius * math.cos(angle), radius * math.sin(angle), -math.degrees(angle))
    return shot.look((0, 22, 20), (0, 0.5, 0), 20)


def the_paddock():
    shot = Shot(MORNING, land(GRASS)).row("fence", (-12, -7), (12, -7), 7).put("hay_bale", 5, 2, 30)
    shot.horde((-7, 7), (-6, -2), 20)
    return car(shot, "buggy", -0.5, 2, -60, -120).look((0, 9, 17), (0, 1, -1), 13)


def ice_rink():
    shot = Shot(FROST, land(DRIFTS, shore=lambda x, z: 7 - np.hypot(x, z), water=("#8cc8e4", "#c0e4f2")))
    shot.row("snow_pine", (-10, -9), (10, -9), 6)
    shot.zombie("exploding", -4, 0, 60).zombie("exploding", 4.5, -1, -50).zombie("heavy", -1.5, -4.5, 20)
    return car(shot, "pickup", 1, 2.5, 65).look((0, 9, 17), (0, 1, -1), 14)


def scrap_heap():
    shot = Shot(SUNSET, land(GRAVEL)).put("freight_blue", -5, -8, 70).put("freight_red", 6, -8, -60)
    shot.put("tyres", -4.5, 2).put("wreck", -2, -3, 80).put("wreck", 2, -3.5, 110).put("wreck", 0, -3.2, 60, y=1.3)
    shot.zombie("boss", 3.6, 0.5, -20, scale=0.6).zombie("corrosive", -2, 2, 10).zombie("mortar", 0.3, 2.5)
    return shot.look((0, 8, 17), (0, 1.3, -1), 13)


CHAPTERS = dust_end, turnip_county, rattle_gulch, lake_regret, humdrum_dam, toll_pass, tidy_town, wreckhaven
KILL_MAPS = skittle_alley, car_park, crop_circle
SURVIVAL_MAPS = the_paddock, ice_rink, scrap_heap
