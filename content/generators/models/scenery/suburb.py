"""Tidy Town: clipped, painted, and all of it to the committee's pattern."""

from functools import partial

from bodies import block, loose, trunk
from dentable import Building, Site, buildings
from entry import Model, props
from shapes import *

BLOSSOM, PRIVET = "#eba3b8", "#4f8040"


def villa(walls, roof):
    site, x, z = Site(34, 24, 30), (3, 31), (4, 22)
    site.walls(x, z, 12, walls, ENAMEL)
    site.windows(x, z, (4, 8))
    site.opening((15, 19), (1, 9), 21, roof)
    site.gable(x, z, 12, roof, walls)
    site.awning((12, 22), 11, (22, 27), roof)
    site.chimney(6, 8, (14, 24))
    site.fill((21, 27), (13, 19), (16, 21), ENAMEL)  # the dormer
    site.fill((22, 26), (16, 18), 20, GLASS)
    for first in (4, 23):  # window boxes
        site.fill((first, first + 7), (0, 3), (22, 24), PRIVET)
        site.fill((first + 1, first + 6), 3, 23, BLOSSOM)
    return site.cells


def privet():
    """Eight metres, with a ball at each end."""
    site = Site(32, 8, 6)
    for first in range(0, 32, 4):
        site.fill((first, first + 4), (0, 5), (1, 5), tint(PRIVET, 0.08 * (first // 4 % 2)))
    for first in (0, 28):
        site.fill((first, first + 4), (5, 7), (1, 5), tint(PRIVET, 0.2))
        site.fill((first + 1, first + 3), 7, (2, 4), tint(PRIVET, 0.3))
    return site.cells


def hall_turret():
    """A corner of the town hall."""
    site, span = Site(22, 38, 22), (3, 19)
    site.walls(span, span, 26, LIME)
    for floor in (5, 16):
        site.windows(span, span, (floor, floor + 5))
    for layer in range(10):
        site.fill((1 + layer, 21 - layer), 26 + layer, (1 + layer, 21 - layer), tint("#5fa08c", 0.15 * (layer % 2)))
    site.fill((10, 12), (36, 38), (10, 12), BRASS)
    return site.cells


def grandstand():
    """Five rows of seats in the club's colours."""
    site = Site(48, 20, 22)
    for tier in range(5):
        row, top = 18 - 4 * tier, 3 + 3 * tier
        site.fill((0, 48), (0, top), (row, row + 4), tint(LIME, -0.1))
        for seat, column in enumerate(range(3, 45, 3)):
            site.fill((column, column + 2), top, (row, row + 2), (BLUE, ENAMEL)[seat // 2 % 2])
    for first in range(0, 48, 8):
        site.fill((first, first + 8), (0, 20), (0, 2), (BLUE, MUSTARD)[first // 8 % 2])
    return site.cells


def cherry_tree():
    crown = (1.5, 0, 3.3, 0), (1.05, 1.1, 2.7, 0.4), (1, -1, 2.8, -0.5)
    blossom = sum(jolted(lump(radius, tint(BLOSSOM, 0.12 * seed), at, 8), 0.1, seed)
                  for seed, (radius, *at) in enumerate(crown))
    return plain(bar((0, -0.1, 0), (0, 2.4, 0), 0.38, tint(WOOD, -0.2), 0.8) + blossom)


def town_lamp():
    iron = tint(TEAL, -0.45)
    post = cylinder(0.24, 0.7, iron, (0, 0.35, 0), sides=6) + bar((0, 0.6, 0), (0, 3.7, 0), 0.16, iron)
    cap = box((0.5, 0.25, 0.5), (0, 4.4, 0), iron, 0, top=(0.2, 0.2))
    return {"body": fixed(post + cap), "light": fixed(box((0.42, 0.6, 0.42), (0, 4, 0), LAMP, 0, top=(1.5, 1.5)))}


def wheelie_bin():
    tub = box((0.7, 1.1, 0.75), colour=BLUE, top=(1.2, 1.2)) + box((0.92, 0.12, 0.98), (0, 0.6, 0), MUSTARD)
    return plain((tub + cylinder(0.17, 0.9, INK, (0, -0.4, -0.35), "x")).centred())


def gnome():
    figure = lathe([(0.34, 0), (0.38, 0.35), (0.24, 0.6)], BLUE, 6) + lump(0.26, "#e8b48c", (0, 0.74, 0), 6)
    return plain((figure + box((0.36, 0.36, 0.2), (0, 0.52, 0.26), ENAMEL)
                  + lathe([(0.32, 0.88), (0.02, 1.5)], EMBER, 6)).centred())


def flower_bed():
    earth = cylinder(1.7, 0.14, BONE, (0, 0.07, 0), sides=10) + cylinder(1.5, 0.2, PRIVET, (0, 0.1, 0), sides=10)
    rings = (1.15, 10, EMBER), (0.6, 6, ENAMEL), (0, 1, MUSTARD)
    return plain(earth + sum(box((0.36, 0.26, 0.36), (0, 0.33, reach), colour, 0).around(count)
                             for reach, count, colour in rings))


def paddling_pool():
    pool = lathe([(2.4, 0), (2.4, 0.3), (2, 0.3), (2, 0.16), (0, 0.16)], [ENAMEL, (ENAMEL, EMBER), ENAMEL, POOL], 12)
    return plain(pool + lump(0.35, MUSTARD, (0.7, 0.4, 0.3)))


def fountain():
    basin = lathe([(3.6, 0), (3.6, 0.9), (3.1, 0.9), (3.1, 0.6), (0, 0.6)], [LIME, BONE, LIME, POOL], 12)
    bowl = lathe([(0.6, 0.6), (0.4, 1.9), (1.6, 2.4), (1.35, 2.45), (0, 2.4)], [LIME, LIME, BONE, POOL], 10)
    cup = lathe([(0.45, 2.4), (0.14, 2.9), (0.6, 3.5), (0.65, 4), (0, 3.8)], BRASS, 8)  # for the best kept town
    return plain(basin + bowl + cup + bar((0, 2.4, 1.5), (0, 0.6, 2.2), 0.2, tint(POOL, 0.5)).around(6))


def bandstand():
    floor = cylinder(3.6, 0.8, LIME, (0, 0.4, 0), bevel=0.1) + bar((0, 0.8, 3), (0, 3.8, 3), 0.22, ENAMEL).around(8)
    return plain(floor + lathe([(4.1, 3.6), (4.1, 3.9), (1, 5.3), (0.1, 6.4)], [ENAMEL, (TEAL, BONE), BRASS], 8))


def goal_mouth():
    frame = bar((3.6, 0, 0), (3.6, 2.6, 0), 0.24, ENAMEL).paired() + bar((-3.7, 2.6, 0), (3.7, 2.6, 0), 0.24, ENAMEL)
    net = sum(bar((0.9 * i - 3.6, 2.6, 0), (0.9 * i - 3.6, 0, -1.8), 0.07, BONE) for i in range(9))
    return plain(frame + net + sum(bar((-3.6, 0.65 * i, 0.45 * i - 1.8), (3.6, 0.65 * i, 0.45 * i - 1.8), 0.07, BONE)
                                   for i in range(4)))


def pitch_light():
    mast = bar((0, 0, 0), (0, 8, 0), 0.5, STEEL, 0.6) + box((3, 1.8, 0.3), (0, 8.4, 0), GUN)
    return {"body": fixed(mast),
            "light": fixed(sum(box((0.7, 0.6, 0.3), (x, y, 0.2), LAMP, 0) for x in (-0.95, 0, 0.95) for y in (8, 8.8)))}


def fuse_box():
    flash = picture(("   ## ", "  ##  ", " #####", "   ## ", "  ##  ", " #    "), 0.24, [INK])
    cabinet = box((3, 2.2, 1.8), (0, 1.1, 0), OLIVE, 0.08) + box((3.2, 0.2, 2), (0, 2.3, 0), MUSTARD)
    cabinet += lying(flash, 2.41)
    pots = cylinder(0.2, 0.8, ENAMEL, (1.2, 2.8, -0.5), bevel=0.08).paired()
    return plain(cabinet + pots + patch(1.7, 1.7, (0, 1.15, 0.91), MUSTARD) + flash.at(0, 1.15, 0.93))


def saloon(paint):
    """Washed every Sunday."""
    body = box((1.9, 0.65, 4.2), (0, 0.65, 0), paint, 0.12)
    body += box((1.7, 0.55, 2.3), (0, 1.25, -0.3), GLASS, 0, top=(0.88, 0.75))
    body += box((1.56, 0.1, 1.8), (0, 1.55, -0.3), paint) + box((1.96, 0.16, 4.4), (0, 0.42, 0), STEEL)
    return plain(body + sum(cylinder(0.38, 2, INK, (0, 0.38, z), "x") for z in (-1.3, 1.3))
                 + patch(0.4, 0.2, (0.6, 0.72, 2.11), LAMP).paired())


SALOONS = {"blue": "#7fa3c4", "cream": BONE, "plum": PLUM, "olive": OLIVE}

MODELS = {
    "models/buildings/villa_lemon": Building(lambda: villa("#e8d68c", CLAY), "wood"),
    "models/buildings/villa_mint": Building(lambda: villa("#a8d1b4", "#56789c"), "wood"),
    "models/buildings/villa_lilac": Building(lambda: villa("#c7b4d9", PLUM), "wood"),
    "models/buildings/privet": Building(privet, "wood"),
    **buildings(hall_turret, grandstand),
    "models/scenery/cherry_tree": Model(cherry_tree, trunk(0.7)),
    **props(town_lamp, pitch_light, body=trunk(0.4)),
    **props(wheelie_bin, gnome, body=block(8)),
    **props(flower_bed, paddling_pool),
    **props(fountain, bandstand, fuse_box, body=block(0, "stone", 0.8)),
    "models/props/goal_mouth": Model(goal_mouth, loose(60, "metal")),
    **{f"models/props/saloon_{name}": Model(partial(saloon, paint), loose(250, "carmetal"))
       for name, paint in SALOONS.items()},
}
