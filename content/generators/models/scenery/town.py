"""Buildings that can be dented. Each is told from the others by its roof."""

import numpy as np
from dentable import Building, Site, buildings
from ground import noise
from shapes import *
from things import BULB, HEART

FISH = "  #####   #", " ####### ##", "## ########", " ####### ##", "  #####   #"
LETTER = "############", "##        ##", "# ##    ## #", "#   ####   #", "#          #", "############"
COIN = " #### ", "##  ##", "## ###", "## ###", "##  ##", " #### "
HELP = (
    "#   #  #####  #      #### ",
    "#   #  #      #      #   #",
    "#   #  #      #      #   #",
    "#####  ####   #      #### ",
    "#   #  #      #      #    ",
    "#   #  #      #      #    ",
    "#   #  #####  #####  #    ",
)


def house_cells(walls=LIME, roof=CLAY, message=HELP):
    """Voxels of a farmhouse, ridge along x, door towards +Z. Tones change by board and by tile row, never by voxel."""
    random = np.random.default_rng(5)
    site = Site(32, 24, 32)
    cells, fill = site.cells, site.fill

    for y in range(24):
        fill((3, 29), y, (5, 26), tint(walls, (0.12, -0.06, 0.04, -0.12)[y // 2 % 4]))
    for x in (3, 28):
        for z in (5, 25):
            fill(x, (0, 12), z, BONE)
        fill(x, (3, 10), (11, 20), BONE)
        fill(x, (4, 9), (12, 19), GLASS)
    fill((4, 28), (2, 11), (6, 25), None)
    fill((4, 28), (11, 24), (6, 25), WOOD)  # a full loft saves a thousand faces that nobody sees
    for x in (6, 21):
        for z, outside in ((25, 26), (5, 4)):
            fill((x - 1, x + 6), (3, 10), z, BONE)
            fill((x, x + 5), (4, 9), z, GLASS)
            if (x > 9) == (z > 9):  # two windows are boarded up
                fill((x - 2, x + 7), (4, 6), outside, PLANK)
                fill((x - 1, x + 6), (7, 9), outside, WOOD)
    fill((10, 22), (0, 2), (26, 31), PLANK)
    fill((12, 20), (2, 10), (25, 26), BONE)
    fill((13, 19), (2, 9), (25, 26), INK)
    for x in (10, 21):
        fill(x, (2, 10), (30, 31), BONE)

    top = [11 + round((13 - abs(z - 15)) * 0.85) for z in range(32)]
    for z in range(2, 29):
        cells[:, top[z] + 1 :, z] = 0
        written = message and 17 <= z <= 25  # stripes would cut the letters up
        fill((1, 31), (top[z] - 1, top[z] + 1), z, tint(roof, -0.2 if written else (0.16, -0.08, 0.06, -0.14)[z % 4]))
        for x in random.integers(2, 27, 0 if 17 <= z <= 25 else 2):  # slipped tiles
            fill((x, x + 3), top[z], z, tint(roof, random.choice((-0.3, 0.34))))
        for x in (1, 30):
            fill(x, (top[z] - 1, top[z] + 1), z, BONE)
    fill((9, 23), (10, 12), (27, 32), tint(roof, -0.1))
    # Somebody painted the front slope; a tarpaulin mends the other.
    for z, line in enumerate(message, 18):
        for x, mark in enumerate(line, 3):
            if mark == "#":
                fill(x, (top[z] - 1, top[z] + 1), z, "#fff1d0")
    for z in range(5, 12):
        fill((6, 15), (top[z], top[z] + 2), z, tint("#3f83a6", 0.15 if z % 2 else 0))
    for y in range(12, 24):
        fill((22, 26), y, (9, 12), tint(RUST, 0.15 if y % 2 else -0.1))
    fill((23, 25), (22, 24), (10, 11), INK)
    return cells


def cottage():
    site, x, z = Site(28, 22, 24), (3, 25), (4, 20)
    site.walls(x, z, 10, BONE, WOOD)
    site.windows(x, z, (4, 8), 10)
    site.opening((12, 16), (1, 8), 19, TEAL, WOOD)
    site.gable(x, z, 10, tint(STRAW, -0.1), BONE, 0.9)
    site.chimney(5, 8, (12, 22))
    return site.cells


def shed():
    site, x, z = Site(20, 16, 18), (3, 17), (3, 15)
    site.walls(x, z, 10, PLANK, WOOD)
    site.opening((7, 13), (1, 8), 14, BARN)
    site.opening(16, (5, 8), (7, 11))
    site.gable(x, z, 10, SLATE, PLANK, 0.45)
    site.paint((5, 9), (9, 16), (9, 17), RUST)
    return site.cells


def depot():
    """Where the parcel waits: loading doors, and a letter on the roof."""
    site, x, z = Site(48, 20, 34), (2, 46), (2, 28)
    site.walls(x, z, 15, CLAY)
    site.windows(x, z, (9, 12))
    for first in (6, 20, 34):
        site.opening((first, first + 8), (3, 12), 27, SLATE, MUSTARD)
    site.fill((3, 45), (0, 3), (28, 33), STONE)
    site.flat_roof(x, z, 15, SLATE)
    site.paint_from_above(6, 8, LETTER, MUSTARD, dot=2)
    for row in (7, 17):
        site.fill((35, 42), (16, 18), (row, row + 6), BONE)
        site.fill((36, 41), 17, (row + 1, row + 5), GLASS)
    return site.cells


def shop():
    site, x, z = Site(32, 20, 32), (2, 30), (2, 25)
    site.walls(x, z, 13, "#9db3ad")
    site.windows(x, z, (5, 9))
    site.opening((4, 19), (3, 9), 24)
    site.opening((22, 27), (1, 9), 24, BARN)
    site.flat_roof(x, z, 13, STONE)
    site.awning((2, 29), 11, (25, 31), EMBER)
    site.fill((6, 26), (14, 19), (23, 25), TEAL)
    site.fill((8, 24), (16, 18), 24, BONE)
    site.fill((5, 12), (14, 17), (6, 12), STEEL)
    site.fill((7, 10), 16, (8, 11), INK)
    site.paint_from_above(19, 9, BULB, LAMP)
    return site.cells


def boathouse():
    site, x, z = Site(36, 22, 28), (3, 33), (4, 24)
    site.walls(x, z, 11, "#5f8590")
    site.windows(x, z, (5, 8), 10)
    site.opening(32, (1, 9), (8, 20), INK)
    site.gable(x, z, 11, "#4e7f70", "#5f8590", 0.6)
    site.paint_from_above(12, 17, FISH, BONE)
    return site.cells


def clinic():
    """On stilts, with a heart on its roof."""
    site, x, z = Site(40, 24, 36), (4, 36), (3, 27)
    site.walls(x, z, 19, tint(BONE, 0.3), TEAL)
    site.fill((0, 40), (0, 6), (0, 36), None)
    site.fill((2, 38), (6, 8), (1, 32), PLANK)
    for column in (3, 14, 24, 35):
        for row in (2, 15, 29):
            site.fill((column, column + 2), (0, 6), (row, row + 2), WOOD)
    for step in range(4):
        site.fill((16, 24), (0, 6 - step - step // 2), 32 + step, PLANK)
    site.windows(x, z, (12, 16))
    site.opening((18, 22), (8, 16), 26, TEAL)
    site.flat_roof(x, z, 19, LIME, TEAL)
    site.paint_from_above(10, 7, [line.replace("o", "#") for line in HEART], EMBER, dot=2)
    return site.cells


def toll_booth():
    site, x, z = Site(16, 16, 20), (3, 13), (4, 16)
    site.fill((1, 15), (0, 2), (0, 20), STONE)
    site.walls(x, z, 12, BLUE)
    site.windows(x, z, (6, 10))
    for row in range(1, 19):
        site.fill((0, 16), (12, 14), row, (EMBER, BONE)[(row - 1) // 3 % 2])
    site.fill((3, 13), 14, (5, 15), BLUE)
    site.paint_from_above(5, 7, COIN, MUSTARD)
    return site.cells


def town_house():
    site, x, z = Site(32, 34, 30), (3, 29), (4, 24)
    site.walls(x, z, 21, "#b98470")
    for floor in (4, 14):
        site.windows(x, z, (floor, floor + 4))
    site.opening((14, 18), (1, 9), 23, TEAL)
    site.awning((11, 20), 11, (24, 28), TEAL)
    site.gable(x, z, 21, "#66707f", "#b98470", 0.7)
    for column in (7, 20):  # dormers
        site.fill((column, column + 5), (23, 28), (17, 23), BONE)
        site.fill((column + 1, column + 4), (25, 27), 22, GLASS)
    site.chimney(22, 9, (24, 33))
    return site.cells


def show_home():
    """Pink, with a garage, a hedge and a clear conscience."""
    site, x, z, pink = Site(44, 22, 32), (3, 28), (4, 22), "#dba9a0"
    site.walls((27, 42), (6, 22), 10, pink)
    site.flat_roof((27, 42), (6, 22), 10, SLATE)
    site.opening((30, 39), (1, 8), 21, tint(BONE, 0.4))
    site.walls(x, z, 11, pink)
    site.windows(x, z, (4, 8))
    site.opening((14, 18), (1, 8), 21, MUSTARD)
    site.gable(x, z, 11, "#6fa596", pink)
    site.fill((8, 22), (0, 2), (22, 26), LIME)
    for span in ((2, 12), (20, 28)):
        site.fill(span, (0, 4), (28, 31), LEAF)
    return site.cells


def town_hall():
    site, x, z, copper = Site(56, 46, 40), (3, 53), (4, 30), "#5fa08c"
    site.walls(x, z, 20, LIME)
    for floor in (4, 13):
        site.windows(x, z, (floor, floor + 5))
    site.opening((24, 32), (3, 12), 29, BARN)
    site.gable(x, z, 20, copper, LIME, 0.55)
    for step in range(2):
        site.fill((14 + step, 42 - step), (0, 2 + step), (30, 40 - 2 * step), STONE)
    for column in (16, 22, 32, 38):
        site.fill((column, column + 2), (3, 17), (34, 36), BONE)
    for layer in range(4):
        site.fill((14 + 3 * layer, 42 - 3 * layer), 17 + layer, (30, 37), tint(BONE, -0.08 * (layer % 2)))
    site.fill((22, 34), (24, 39), (11, 23), LIME)
    for wall in (11, 22):  # the clock has stopped at three
        site.opening((25, 31), (31, 37), wall, ENAMEL, BRASS)
        site.paint(27, (33, 37), wall, INK)
        site.paint((27, 30), 33, wall, INK)
    for layer in range(7):
        site.fill((21 + layer, 35 - layer), 39 + layer, (10 + layer, 24 - layer),
                  tint(copper, 0.15 * (layer % 2)) if layer < 6 else BRASS)
    return site.cells


def roadblock():
    """Twelve metres of council property."""
    site = Site(48, 12, 12)
    for first in range(0, 48, 12):
        site.fill((first, first + 12), (0, 3), (1, 11), tint(STONE, 0.25))
        site.fill((first + 1, first + 11), (3, 7), (3, 9), tint(LIME, -0.1 * (first // 12 % 2)))
        site.fill((first + 5, first + 7), (7, 12), (5, 7), MUSTARD)
    for column in range(48):
        site.fill(column, (7, 10), (4, 8), (EMBER, ENAMEL)[column // 4 % 2])
    return site.cells


def rockfall():
    site = Site(48, 18, 24)
    x, y, z = np.ogrid[:48, :18, :24]
    heap = (17 * (1 - ((x // 3 - 7.5) / 9) ** 2 - ((z // 3 - 3.5) / 4.6) ** 2)
            * (0.45 + 0.7 * noise(x // 4 * 4.0, z // 4 * 4.0, 5, 2)))
    for layer in range(18):
        site.fill((0, 48), layer, (0, 24), tint("#a8643f", (0.16, -0.1, 0.05)[layer // 2 % 3]))
    return site.cells * (y < heap // 2 * 2)


MODELS = {
    "models/buildings/house": Building(house_cells, "wood"),
    "models/buildings/house_blue": Building(lambda: house_cells("#9db3ad", "#4e7f8c", message=()), "wood"),
    **buildings(cottage, shed, boathouse, clinic, show_home, material="wood"),
    **buildings(depot, shop, toll_booth, town_house, town_hall, roadblock, rockfall),
}
