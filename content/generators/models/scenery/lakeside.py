"""What grows in Lake Regret, floats on it, and was left on its shore when the season ended."""

import numpy as np
from bodies import block, blocks, loose, trunk
from dentable import Building, Site
from entry import Model, props
from shapes import *


def reeds():
    random, clump = np.random.default_rng(4), 0
    for i in range(13):
        foot = random.uniform((-1.1, -0.6, -1.1), (1.1, -0.6, 1.1))
        tip = foot * (1.35, 0, 1.35) + (0, random.uniform(1.3, 2.1), 0)
        clump += bar(foot, tip, 0.2, tint(("#7f9c48", DRY, "#5f8a4a")[i % 3], 0.1), 0.3)
        if i % 2:
            clump += box((0.18, 0.45, 0.18), tip, tint(WOOD, -0.2), 0)
    return plain(clump)


def lily_pads():
    pads = (0, 0, 0.75), (1.5, 0.5, 0.55), (-1.1, 1.1, 0.6), (-0.6, -1.4, 0.5), (1.2, -1.3, 0.4)
    leaves = sum(cylinder(radius, 0.06, tint("#5f9a4a", 0.06 * i), (x, 0.08, z), sides=7)
                 for i, (x, z, radius) in enumerate(pads))
    return plain(leaves + sum(lump(0.24, "#f0b4c4", (x, 0.26, z), 5) for x, z, _ in pads[::2]))


def willow():
    green = "#86a850"
    tree = bar((0, -0.2, 0), (0.2, 3.4, 0), 0.6, WOOD, 0.7)
    tree += jolted(lump(1.8, green, (0, 4, 0), 8).scaled(1.1, 1, 1.1), 0.15, 2)
    for i in range(9):
        tree += box((1.2, 2.2 + 0.4 * (i % 3), 0.7), (0, 3, 2.2), tint(green, 0.1 * (i % 3 - 1)), 0.2,
                    lean=-0.7).turned(y=40 * i)
    return plain(tree)


def lake_jetty():
    """Ten metres along z."""
    deck = sum(box((2.4, 0.14, 0.66), (0, 0.5, 0.72 * i - 4.7), tint(PLANK, (0.1, -0.1, 0)[i % 3]), 0.03)
               for i in range(14) if i != 10)
    piles = sum(bar((1.2, -0.4, z), (1.2, 1, z), 0.28, WOOD).paired() for z in (-4.6, -1.5, 1.5, 4.6))
    return plain(deck + piles + lathe([(0.28, 0.57), (0.55, 0.6), (0.5, 0.78), (0.28, 0.74)], [(EMBER, ENAMEL)] * 3, 8,
                                      (0.4, 0, 3.9)))


def dinghy():
    def rim(y, half, bow, colour):
        return [(half, y, -1.7), (half, y, 0.7), (0, y, bow), (-half, y, 0.7), (-half, y, -1.7)], colour

    hull = convex([rim(-0.1, 0.55, 1.6, BARN), rim(0.5, 0.85, 2.1, BARN)])
    hull += convex([rim(0.5, 0.85, 2.1, BONE), rim(0.6, 0.85, 2.1, BONE)])
    floor = convex([rim(0.6, 0.8, 2, WOOD), rim(0.62, 0.8, 2, WOOD)]).scaled(0.85, 1, 0.9)
    thwarts = sum(box((1.5, 0.08, 0.4), (0, 0.66, z), PLANK, 0.02) for z in (-1.1, 0.2))
    return plain(hull + floor + thwarts + bar((0.3, 0.8, 0), (1.9, 0.1, -0.8), 0.12, STRAW).paired())


def bath_tub():
    """The doctor's ambulance boat."""
    rings = [(0.5, 0), (0.72, 0.7), (0.84, 0.76), (0.68, 0.8), (0.6, 0.5), (0, 0.5)]
    tub = lathe(rings, [ENAMEL] * 4 + ["#6fb3bd"], 10).scaled(1, 1, 1.8)
    return plain(tub + bar((0, 0.7, 1.35), (0, 1.15, 1.2), 0.14, BRASS) + lump(0.2, MUSTARD, (0, 0.66, 0.3), 5))


def swan_pedalo():
    body = box((1.9, 0.7, 2.8), (0, 0.3, 0), ENAMEL, 0.2) + box((1.2, 0.1, 1.3), (0, 0.66, -0.2), TEAL, 0.03)
    wings = wedge([(-1.7, 1.4), (-1.1, 0.4), (0.9, 0.4), (0.3, 1.05)], 0.3, ENAMEL, x=0.9).paired()
    neck = bar((0, 0.5, 1.2), (0, 2.1, 1), 0.45, ENAMEL, 0.8) + box((0.52, 0.5, 0.75), (0, 2.2, 1.2), ENAMEL, 0.12)
    return plain(body + wings + neck + box((0.3, 0.2, 0.5), (0, 2.12, 1.8), FIRE)
                 + box((0.56, 0.12, 0.12), (0, 2.28, 1.35), INK, 0))


def lake_pump():
    """Its pipe goes into the water behind it."""
    engine = box((3.4, 0.5, 3), (0, 0.2, 0), STONE, 0.08) + cylinder(0.95, 2.6, EMBER, (0, 1.4, -0.2), "x", 10)
    engine += cylinder(0.3, 1.8, GUN, (0.7, 3, -0.2)) + cylinder(0.4, 0.3, BRASS, (-0.5, 2.4, -0.2), bevel=0.08)
    pipe = bar((0, 1.3, -1), (0, 1.3, -2.6), 0.6, TEAL) + bar((0, 1.55, -2.4), (0, -0.6, -3.2), 0.6, TEAL)
    wheel = sum((box((0.9, 0.22, 0.22), (0, 1, 0), MUSTARD, 0) + bar((0, 0, 0), (0, 1, 0), 0.12)).turned(z=45 * i)
                for i in range(8))
    return {"body": fixed(engine + pipe), "wheel": hung(wheel.at(0, 1.7, 1.1), (0, 1.7, 1.1))}


def sluice_frame():
    piers = box((1.2, 2.2, 3.4), (2.9, 0.3, 0), tint(SLATE, 0.2), 0.1) + bar((2.5, 1, 0), (2.5, 5, 0), 0.4)
    return plain(piers.paired() + box((6, 0.45, 0.6), (0, 5, 0), TEAL) + cylinder(0.5, 0.7, BRASS, (0, 5.4, 0), "z"))


def sluice_gate():
    return plain(sum(box((0.65, 2.3, 0.4), (0.65 * i - 1.95, 1, 0), HAZARD[i % 2]) for i in range(7)))


def hospital_bed():
    """Slept in."""
    frame = sum(box((1.3, height, 0.1), (0, height / 2, z), STEEL, 0.03) for height, z in ((1.2, -1.2), (0.9, 1.2)))
    bedding = box((1.2, 0.3, 2.3), (0, 0.55, 0), ENAMEL, 0.08) + box((1.3, 0.34, 1.3), (0, 0.6, 0.45), "#6fb3bd", 0.08)
    drip = bar((0.9, 0, -1), (0.9, 2, -1), 0.07, STEEL) + box((0.26, 0.4, 0.14), (0.9, 1.9, -0.9), ACID)
    return plain(frame + bedding + drip + box((0.8, 0.18, 0.45), (0, 0.78, -0.8), BONE, 0.07))


def tent(colour):
    site = Site(16, 11, 16)
    for column in range(16):
        top = 3 + min(column, 15 - column)
        site.fill(column, (0, top), (1, 15), tint(colour, 0.15 * (column // 2 % 2)))
        site.paint(column, top - 1, (7, 9), BONE)
    for layer in range(1, 7):
        site.paint((5 + layer // 3, 11 - layer // 3), layer, 14, INK)
    return site.cells


def bathing_hut(colour):
    site, x, z = Site(16, 18, 16), (3, 13), (3, 13)
    site.walls(x, z, 10, ENAMEL)
    for column in (4, 7, 10):
        site.paint((column, column + 2), (0, 10), z, colour)
    site.opening((6, 10), (1, 8), 12, MUSTARD)
    site.gable(x, z, 10, colour, ENAMEL)
    return site.cells


MODELS = {
    **props(reeds, lily_pads, sluice_gate),
    **props(dinghy, bath_tub, swan_pedalo, hospital_bed, body=loose(50, "wood", 0.7)),
    "models/props/lake_jetty": Model(lake_jetty, block(0, "wood", 0.7)),
    "models/scenery/willow": Model(willow, trunk(0.8)),
    "models/props/lake_pump": Model(lake_pump, blocks(((3.4, 2.4, 3), (0, 1.2, 0)), material="metal")),
    "models/props/sluice_frame": Model(sluice_frame, block(0, "stone")),
    "models/buildings/tent_orange": Building(lambda: tent("#e08a3c"), "wood"),
    "models/buildings/tent_blue": Building(lambda: tent("#4f86b0"), "wood"),
    "models/buildings/bathing_hut_red": Building(lambda: bathing_hut("#c4574a"), "wood"),
    "models/buildings/bathing_hut_teal": Building(lambda: bathing_hut("#4a9c96"), "wood"),
}
