"""Things to take, hit or shoot. What is good for the player is bright and shows a picture on its lid."""

import math

import numpy as np
from shapes import *
from voxels import packed

# Painted one character a voxel: # first colour, o second colour.
HEART = "  ##  ##  ", " #oo##### ", "#o########", "##########", " ######## ", "  ######  ", "   ####   ", "    ##    "
SHELLS = " ##    ## ", "####  ####", "####  ####", "oooo  oooo", "oooo  oooo", "oooo  oooo", "####  ####"
HELP = (
    "#   #  #####  #      #### ",
    "#   #  #      #      #   #",
    "#   #  #      #      #   #",
    "#####  ####   #      #### ",
    "#   #  #      #      #    ",
    "#   #  #      #      #    ",
    "#   #  #####  #####  #    ",
)
WALKER = (
    "    ###    ",
    "    ###    ",
    "    ###    ",
    "  #########",
    "  #########",
    "   ###     ",
    "   ###     ",
    "   ####    ",
    "   ## ##   ",
    "  ##   ##  ",
    "  ##    ## ",
)


def crate_cells(paint, picture, colours):
    """Voxels of a supply crate; the picture stands upright for someone who drives up from behind (along +Z)."""
    n, top = 16, 11
    cells = np.zeros((n, top + 1, n), int)
    for y in range(top):
        cells[:, y] = packed(tint(paint, 0.08 if y // 2 % 2 else -0.06))
    cells[:, top] = packed(tint(paint, 0.14))
    for edge in (slice(0, 2), slice(n - 2, n)):
        cells[edge, :, :2] = cells[edge, :, -2:] = cells[edge, top - 1 :] = cells[:, top - 1 :, edge] = packed(BONE)
        cells[edge, :3] = cells[:, :3, edge] = packed(tint(BONE, -0.2))
    for row, line in enumerate(picture):
        for column, mark in enumerate(line):
            if mark != " ":
                cells[(n + len(line)) // 2 - 1 - column, top, (n + len(picture)) // 2 - 1 - row] = packed(colours["#o".index(mark)])
    return cells


def supply_crate(*design):
    """The origin is the middle, the half diagonal 1.828: level data counts on it."""
    shape = voxels(crate_cells(*design), 1.828 / math.hypot(8, 5.5, 8))
    return {"body": fixed(shape.at(y=-shape.bounds()[1][1] / 2))}


def container():
    """The crate that is there to be smashed."""
    boards = sum(box((0.34, 1.3, 1.36), (0.347 * (i - 1.5), 0, 0), tint(PLANK, s), 0.03) for i, s in enumerate((0.05, -0.12, 0.1, -0.04)))
    frame = 0
    for y in (-0.58, 0.6):
        frame += box((1.5, 0.2, 0.12), (0, y, 0.7), WOOD, 0.03) + box((1.5, 0.2, 0.12), (0, y, -0.7), WOOD, 0.03)
        frame += box((0.12, 0.2, 1.5), (0.72, y, 0), WOOD, 0.03).paired()
    braces = ((-0.6, -0.5, 0.71), (0.6, 0.5, 0.71)), ((-0.6, 0.5, -0.71), (0.6, -0.5, -0.71)), ((0.62, 0.68, 0.62), (-0.62, 0.68, -0.62))
    return {"body": fixed(boards + frame + sum(bar(start, end, 0.14, WOOD) for start, end in braces))}


def barrel():
    """Red means: shoot me."""
    red = "#d2352a"
    rings = [(0.46, -0.66), (0.5, -0.6), (0.5, -0.26), (0.5, 0.22), (0.5, 0.6), (0.46, 0.66), (0.4, 0.6), (0, 0.6)]
    drum = lathe(rings, [tint(red, -0.3), red, (MUSTARD, INK), red, tint(red, 0.35), tint(red, -0.3), tint(red, -0.05)], 12)
    drum += sum(lathe([(0.5, y - 0.04), (0.54, y), (0.5, y + 0.04)], tint(red, 0.15), 12) for y in (-0.3, 0.26))
    drum += patch(0.5, 0.14, (0, 0.61, 0), INK, "top") + patch(0.14, 0.5, (0, 0.611, 0), INK, "top")
    drum += cylinder(0.08, 0.1, STEEL, (0.24, 0.64, 0.2), sides=6)
    flames = 0
    for radius, height, x, z, colour in (
        (0.26, 1.1, 0, 0, "#ffc02e"),
        (0.24, 0.8, 18, 10, FIRE),
        (0.24, 0.9, -14, 16, FIRE),
        (0.22, 0.7, 4, -22, HOT),
    ):
        tongue = lathe([(radius, 0), (radius * 1.1, height * 0.3), (0, height)], colour, 5)
        flames += tongue.turned(x=x, z=z).at(z * -0.012, 0.62, x * 0.012)
    return {"body": fixed(drum), "Flames": fixed(flames)}


def nitro():
    """A cold bottle for a hot engine."""
    blue = "#2d83e6"
    rings = [(0.3, -0.62), (0.36, -0.54), (0.36, -0.1), (0.36, 0.3), (0.16, 0.52), (0.12, 0.56), (0.12, 0.66), (0.2, 0.68), (0.2, 0.76)]
    bottle = lathe(rings, [tint(blue, -0.3), blue, BONE, tint(blue, 0.45), BRASS, BRASS, EMBER, EMBER])
    bolt = wedge([(-0.02, 0.16), (0.12, 0.16), (-0.02, -0.06)], 0.05, FIRE, 0)
    return {"body": fixed(bottle + (bolt + bolt.turned(x=180).at(y=0.02)).turned(y=90).at(0, 0.09, 0.36))}


def mine():
    plate = lathe([(0.62, 0), (0.56, 0.14), (0.3, 0.22), (0.22, 0.3)], [GUN, (MUSTARD, INK), STEEL], 12)
    prongs = sum(box((0.14, 0.1, 0.24), (0, 0.05, 0.66), INK, 0).turned(y=angle) for angle in range(0, 360, 90))
    return {"body": fixed(plate + prongs), "flare": ((0, 0.28, 0), lathe([(0.17, 0), (0.14, 0.12), (0, 0.18)], HOT, 8))}


def coin():
    """Lies flat, so that its face shows from above."""
    gold, light, dark = "#ffc62e", "#ffe27a", "#a8701a"
    disc = lathe([(0.36, 0), (0.42, 0.06), (0.42, 0.12), (0.33, 0.15), (0.31, 0.11), (0, 0.11)], [dark, "#d89a20", light, dark, gold])
    return {"coin": fixed(disc + box((0.2, 0.05, 0.2), (0, 0.13, 0), light, 0.02).turned(y=45))}


def gem(colour):
    rings = [(0, 0), (0.4, 0.38), (0.4, 0.46), (0.22, 0.62), (0, 0.62)]
    facets = [(colour, tint(colour, -0.25)), tint(colour, 0.5), (tint(colour, 0.35), tint(colour, 0.12)), tint(colour, 0.65)]
    return {"gem": fixed(lathe(rings, facets, 8))}
