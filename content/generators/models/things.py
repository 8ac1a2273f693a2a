"""Things to take, hit or shoot. What is good for the player is bright and shows a picture on its lid."""

import math

import numpy as np
from shapes import *
from voxels import meshed, packed

# Painted one character a voxel: # first colour, o second colour.
HEART = "  ##  ##  ", " #oo##### ", "#o########", "##########", " ######## ", "  ######  ", "   ####   ", "    ##    "
SHELLS = " ##    ## ", "####  ####", "####  ####", "oooo  oooo", "oooo  oooo", "oooo  oooo", "####  ####"


def crate_cells(paint, picture, colours, frame=BONE):
    """Voxels of a supply crate; the picture stands upright for someone who drives up from behind (along +Z)."""
    n, top = 16, 11
    cells = np.zeros((n, top + 1, n), int)
    for y in range(top):
        cells[:, y] = packed(tint(paint, 0.08 if y // 2 % 2 else -0.06))
    cells[:, top] = packed(tint(paint, 0.14))
    for edge in (slice(0, 2), slice(n - 2, n)):
        cells[edge, :, :2] = cells[edge, :, -2:] = cells[edge, top - 1 :] = cells[:, top - 1 :, edge] = packed(frame)
        cells[edge, :3] = cells[:, :3, edge] = packed(tint(frame, -0.2))
    for row, line in enumerate(picture):
        for column, mark in enumerate(line):
            if mark != " ":
                x, z = (n + len(line)) // 2 - 1 - column, (n + len(picture)) // 2 - 1 - row
                cells[x, top, z] = packed(colours["#o".index(mark)])
    return cells


def supply_crate(*design):
    """The origin is the middle, the half diagonal 1.828: level data counts on it."""
    shape = meshed(crate_cells(*design), 1.828 / math.hypot(8, 5.5, 8))
    return plain(shape.at(y=-shape.bounds()[1][1] / 2))


def crate():
    boards = sum(box((0.34, 1.3, 1.36), (0.347 * (i - 1.5), 0, 0), tint(PLANK, s), 0.03)
                 for i, s in enumerate((0.05, -0.12, 0.1, -0.04)))
    frame = 0
    for y in (-0.58, 0.6):
        frame += box((1.5, 0.2, 0.12), (0, y, 0.7), WOOD, 0.03) + box((1.5, 0.2, 0.12), (0, y, -0.7), WOOD, 0.03)
        frame += box((0.12, 0.2, 1.5), (0.72, y, 0), WOOD, 0.03).paired()
    braces = (((-0.6, -0.5, 0.71), (0.6, 0.5, 0.71)), ((-0.6, 0.5, -0.71), (0.6, -0.5, -0.71)),
              ((0.62, 0.68, 0.62), (-0.62, 0.68, -0.62)))
    return boards + frame + sum(bar(start, end, 0.14, WOOD) for start, end in braces)


LARGE = 1.55  # a large container beside a small one


def container(large=False):
    """The crate that is there to be smashed. The large one has brass on its corners."""
    if not large:
        return plain(crate())
    return plain((crate() + box((0.3, 0.26, 0.3), (0.66, 0.63, 0.66), BRASS, 0.04).around(4)).grown(LARGE).centred())


def container_part(number, size):
    """What is left of it: a side, half a side, a corner and a board."""

    def boards(count):
        return sum(box((0.32, 0.09, 1.3 - 0.25 * (i % 2)), (0.34 * i, 0, 0), tint(PLANK, 0.1 - 0.18 * (i % 2)), 0.03)
                   for i in range(count))

    pieces = (
        boards(3) + bar((-0.1, 0.09, -0.5), (0.8, 0.09, 0.45), 0.13, WOOD),
        boards(2) + box((0.8, 0.1, 0.18), (0.2, 0.08, 0.35), WOOD, 0.03),
        box((1.2, 0.18, 0.14), (0.53, 0, 0), WOOD, 0.03) + box((0.14, 0.18, 0.8), (0, 0, 0.4), WOOD, 0.03),
        boards(1),
    )
    return plain(pieces[number - 1].grown(size).centred())


def combo_box():
    """A present, bow and all."""
    wrapped = box((1.5, 1.2, 1.5), colour=TEAL, bevel=0.08)
    wrapped += box((1.56, 1.26, 0.32), colour=MUSTARD, bevel=0.05).around(4)
    loop = box((0.34, 0.26, 0.5), (0, 0.1, 0.3), tint(MUSTARD, 0.3), 0.06).turned(x=-25, y=45).at(y=0.62)
    return plain((wrapped + loop.around(4)).centred())


BULB = " ### ", "#####", "#####", " ### ", " ooo ", " ooo "


def parcel():
    """One lighthouse bulb, fragile."""
    card = box((1.3, 1.0, 1.3), colour="#c99a5c", bevel=0.06)
    card += box((1.33, 1.02, 0.16), colour=EMBER, bevel=0.04).around(4)
    return plain(card + patch(0.8, 0.9, (0, 0.52, 0), TEAL, "top") + lying(picture(BULB, 0.12, (LAMP, BONE)), 0.53))


def hay_bale():
    straw = sum(box((0.5, 0.9, 1.0), (0.48 * i, 0, 0), tint(STRAW, tone), 0.09)
                for i, tone in ((-1, 0.1), (0, -0.04), (1, 0.16)))
    return plain(straw + box((0.08, 0.93, 1.03), (0.25, 0, 0), RUST, 0.03).paired())


def fruit_crate():
    """For throwing. Painted and open, so that nobody hopes for loot in it."""
    slats = sum(box((1.2, 0.26, 0.08), (0, y, 0.56), tint(SLATE, tone), 0.03)
                for y, tone in ((-0.35, -0.1), (0, 0.15), (0.35, 0)))
    cabbages = lump(0.27, tint(LEAF, 0.2), (0.25, 0.36, 0.25), 6).around(4)
    sides = (slats + box((0.16, 1, 0.16), (0.54, 0, 0.54), BONE, 0.03)).around(4)
    return plain((sides + box((1.04, 0.7, 1.04), (0, -0.15, 0), PINE, 0) + cabbages).centred())


def beacon(at):
    """The dark glass of a warning light, and the rays that the game shows while it is on."""
    rays = lathe([(0.26, 0), (0.22, 0.3), (0, 0.4)], HOT, 8)
    rays += lathe([(0, 0.3), (0.16, 0.6), (0, 1.3)], FIRE, 4, (0, 0.16, 0), "z").around(6)
    return lathe([(0.22, 0), (0.18, 0.26), (0, 0.34)], tint(HOT, -0.3), 8, at), (at, rays)


def loudhailer():
    return lathe([(0.08, 0.1), (0.12, 0.4), (0.32, 0.75), (0.24, 0.75), (0.06, 0.4)],
                 [STEEL, BONE, EMBER, INK], 8, axis="z")


def siren():
    """Four horns on a pole: the dead come from all sides to complain."""
    pole = lathe(
        [(0.6, 0), (0.6, 0.3), (0.5, 0.38), (0.12, 0.4), (0.12, 2.2), (0.22, 2.2), (0.22, 2.7)],
        [HAZARD, STEEL, GUN, STEEL, GUN, EMBER],
        8,
    )
    glass, flare = beacon((0, 2.7, 0))
    return {"body": fixed(pole + loudhailer().at(y=2.42).around(4) + glass), "index_flare": flare}


def rigged_car():
    """The mayor's saloon with an alarm on its roof and the boot full of dynamite."""
    paint = "#e9d9b0"
    car = (
        wedge([(-2.1, 0.3), (2.05, 0.3), (2.15, 0.6), (2.0, 0.92), (-2.05, 0.96), (-2.15, 0.6)], 1.76, paint, 0.09)
        + wedge([(-1.0, 0.9), (1.0, 0.9), (0.5, 1.46), (-0.75, 1.46)], 1.46, GLASS, 0)
        + box((1.5, 0.1, 1.36), (0, 1.5, -0.12), EMBER, 0.04)
        + sum(box((1.9, 0.16, 0.16), (0, 0.42, z), STEEL, 0.04) for z in (-2.16, 2.16))
        + sum(cylinder(0.38, 0.3, INK, (0.8, 0.38, z), "x") + cylinder(0.18, 0.34, BONE, (0.8, 0.38, z), "x")
              for z in (1.3, -1.3)).paired()
        + sum(patch(0.26, 0.8, (0.26 * (i - 2.5), 0.94, 1.5), HAZARD[i % 2], "top") for i in range(6))
    )
    sticks = sum(cylinder(0.12, 0.9, DYNAMITE, (0.25 * i, 1.06 + 0.18 * (i % 2 == 0), -1.58), "z", 6)
                 for i in range(-2, 3))
    glass, flare = beacon((0, 1.55, -0.4))
    horns = loudhailer().grown(0.8).turned(y=25).at(0.2, 1.8, 0).paired()
    return {"body": fixed(car + sticks + box((1.3, 0.42, 0.16), (0, 1.17, -1.58), INK, 0) + horns + glass),
            "index_flare": flare}


def barrel():
    """Red means: shoot me."""
    red = DYNAMITE
    rings = [(0.46, -0.66), (0.5, -0.6), (0.5, -0.26), (0.5, 0.22), (0.5, 0.6), (0.46, 0.66), (0.4, 0.6), (0, 0.6)]
    drum = lathe(rings, [tint(red, -0.3), red, HAZARD, red, tint(red, 0.35), tint(red, -0.3), tint(red, -0.05)], 12)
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
    rings = [(0.3, -0.62), (0.36, -0.54), (0.36, -0.1), (0.36, 0.3), (0.16, 0.52), (0.12, 0.56), (0.12, 0.66),
             (0.2, 0.68), (0.2, 0.76)]
    bottle = lathe(rings, [tint(blue, -0.3), blue, BONE, tint(blue, 0.45), BRASS, BRASS, EMBER, EMBER])
    bolt = wedge([(-0.02, 0.16), (0.12, 0.16), (-0.02, -0.06)], 0.05, FIRE, 0)
    return plain((bottle + (bolt + bolt.turned(x=180).at(y=0.02)).turned(y=90).at(0, 0.09, 0.36)).grown(1.5))


def mine():
    plate = lathe([(0.62, 0), (0.56, 0.14), (0.3, 0.22), (0.22, 0.3)], [GUN, HAZARD, STEEL], 12)
    prongs = sum(box((0.14, 0.1, 0.24), (0, 0.05, 0.66), INK, 0).turned(y=angle) for angle in range(0, 360, 90))
    return {"body": fixed(plate + prongs), "flare": ((0, 0.28, 0), lathe([(0.17, 0), (0.14, 0.12), (0, 0.18)], HOT, 8))}
