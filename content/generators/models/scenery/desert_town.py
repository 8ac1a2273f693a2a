"""What stands along the ring road of Dust End. Most is of voxels, so that a beginner's mistakes end in splinters."""

from bodies import block, loose
from dentable import Site, buildings
from entry import Model
from shapes import *

CACTUS, BLOSSOM = "#5c9450", "#e8748a"
CUP = " #  #    ", "  #  #   ", "         ", "#######  ", "#########", "####### #", "#########", " #####   "
MOTEL = (
    "#   # ### ### ### #  ",
    "## ## # #  #  #   #  ",
    "# # # # #  #  ##  #  ",
    "#   # # #  #  #   #  ",
    "#   # ###  #  ### ###",
)
ENVELOPE = "#########", "#o#####o#", "##oo#oo##", "####o####", "#########"


def saguaro():
    site = Site(13, 18, 5)
    for column in range(5, 8):
        site.fill(column, (0, 17), (1, 4), tint(CACTUS, 0.14 * (column % 2)))
    site.fill((1, 5), (7, 9), (1, 3), CACTUS)
    site.fill((1, 3), (9, 13), (1, 3), tint(CACTUS, 0.14))
    site.fill((8, 12), (9, 11), (2, 4), CACTUS)
    site.fill((10, 12), (11, 15), (2, 4), tint(CACTUS, 0.14))
    site.fill(6, 17, 2, BLOSSOM)
    return site.cells


def caravan():
    site, x, z = Site(28, 14, 18), (2, 24), (2, 12)
    site.walls(x, z, 11, BONE)
    site.paint(x, (2, 5), z, TEAL)
    site.windows(x, z, (6, 9), 7)
    site.fill((3, 23), 11, (3, 11), ENAMEL)
    site.fill((3, 23), 11, (6, 8), TEAL)
    site.fill((6, 10), 12, (5, 9), STEEL)
    site.fill((24, 28), (0, 3), (6, 8), GUN)
    site.fill((10, 14), (0, 3), (1, 13), INK)
    site.awning((5, 20), 10, (12, 17), MUSTARD)
    return site.cells


def motel():
    site, x, z = Site(56, 16, 28), (2, 54), (2, 20)
    site.walls(x, z, 12, "#dba9a0")
    for first in range(5, 50, 12):
        site.opening((first, first + 3), (1, 8), 19, TEAL)
        site.opening((first + 5, first + 9), (4, 8), 19)
    site.flat_roof(x, z, 12, tint(TEAL, -0.15))
    site.awning((2, 53), 11, (20, 26), TEAL)
    site.paint_from_above(7, 6, MOTEL, LAMP, dot=2)
    return site.cells


def diner():
    site, x, z = Site(40, 18, 30), (2, 38), (2, 23)
    site.walls(x, z, 12, STEEL)
    site.paint(x, (1, 4), z, EMBER)
    site.windows(x, z, (5, 9), 6)
    site.flat_roof(x, z, 12, CLAY, ENAMEL)
    site.awning((2, 37), 11, (23, 29), MUSTARD)
    site.paint_from_above(7, 4, CUP, ENAMEL, dot=2)
    site.chimney(30, 6, (12, 17))
    return site.cells


def melon_stall():
    site = Site(18, 13, 14)
    site.fill((1, 17), (0, 4), (2, 13), PLANK)
    for column in range(2, 16, 3):
        site.fill((column, column + 2), (4, 6), (10, 12), (CACTUS, HOT, MUSTARD)[column % 4 % 3])
    for column in 1, 16:
        site.fill(column, (4, 11), 2, WOOD)
        site.fill(column, (4, 9), 8, WOOD)
    site.awning((0, 18), 12, (1, 10), EMBER)
    return site.cells


def fuel_pumps():
    """Dry for years."""
    pump = box((0.9, 1.7, 0.7), (0, 1.05, 0), EMBER, 0.1) + box((0.6, 0.45, 0.74), (0, 1.45, 0), BONE, 0)
    pump += lump(0.36, ENAMEL, (0, 2.2, 0))
    pump += bar((0.5, 1.5, 0), (0.75, 0.4, 0), 0.1, INK)
    return plain(box((4.6, 0.25, 1.4), (0, 0.12, 0), LIME) + pump.at(1.2).paired())


def mail_van():
    """Vince's last one."""
    van = box((2.2, 2, 3.4), (0, 1.5, -0.7), MUSTARD, 0.12) + box((2.1, 0.9, 1.7), (0, 0.95, 1.7), MUSTARD, 0.12)
    van += box((2, 0.8, 1), (0, 1.8, 1.4), GLASS, 0.05, (0.95, 0.6), -0.2)
    van += box((2.26, 0.3, 3.3), (0, 1.2, -0.7), EMBER, 0)
    van += box((2.3, 0.25, 0.25), (0, 0.6, 2.6), STEEL) + patch(0.35, 0.25, (0.7, 1.05, 2.56), LAMP).paired()
    van += sum(cylinder(0.48, 0.35, INK, (1.05, 0.48, z), "x").paired() for z in (-1.4, 1.6))
    return plain(van + lying(picture(ENVELOPE, 0.2, [ENAMEL, EMBER]), 2.51).at(z=-0.7))


def mailbox():
    tin = box((0.55, 0.5, 0.9), (0, 1.25, 0), BLUE, 0.15) + box((0.06, 0.45, 0.25), (0.31, 1.55, 0.2), EMBER, 0)
    return plain((bar((0, 0, 0), (0, 1, 0), 0.2, WOOD) + box((0.6, 0.12, 0.6), (0, 0.06, 0), STONE) + tin).centred())


def road_cone():
    cone = lathe([(0.36, 0.1), (0.27, 0.45), (0.2, 0.72), (0.08, 1.1)], [FIRE, ENAMEL, FIRE], 8)
    return plain((cone + box((0.9, 0.12, 0.9), (0, 0.06, 0), tint(FIRE, -0.25))).centred())


def cow_skull():
    head = box((0.7, 0.4, 0.6), (0, 0.2, 0), ENAMEL, 0.1) + box((0.4, 0.3, 0.6), (0, 0.15, 0.55), ENAMEL, 0.08)
    side = patch(0.16, 0.18, (0.17, 0.41, 0.08), INK, "top") + bar((0.3, 0.3, -0.2), (0.85, 0.45, -0.2), 0.17, BONE)
    side += bar((0.8, 0.42, -0.2), (1, 0.8, 0.1), 0.15, BONE, 0.3)
    side += sum(bar((0, 0.7, z), (0.6, 0, z), 0.13, BONE) for z in (-1, -1.4, -1.8))
    return plain(head + side.paired() + bar((0, 0.7, -0.8), (0, 0.7, -2.1), 0.16, BONE))


def desert_scrub():
    """Low enough to be driven over, and without green: from above, a green lump is a zombie."""
    bushes = sum(jolted(lump(r, tint(PLANK, tone), (x, r * 0.4, z), 6), 0.08, 3)
                 for r, x, z, tone in ((0.6, 0, 0, 0), (0.42, 0.8, 0.4, 0.2)))
    return plain(bushes + lump(0.36, tint(STRAW, -0.1), (-0.9, 0.3, 0.6)) + lump(0.13, BLOSSOM, (-0.9, 0.68, 0.6), 5)
                 + lump(0.25, STONE, (0.2, 0.1, 1.2), 5))


MODELS = {
    **buildings(saguaro, caravan, motel, diner, melon_stall, material="wood"),
    "models/props/fuel_pumps": Model(fuel_pumps, loose(100, "metal")),
    "models/props/mail_van": Model(mail_van, loose(300, "carmetal", 0.94)),
    "models/props/mailbox": Model(mailbox, block(8, "metal")),
    "models/props/road_cone": Model(road_cone, block(4, "wood", 0.8)),
    "models/props/cow_skull": Model(cow_skull),
    "models/props/desert_scrub": Model(desert_scrub),
}
