"""What flies about in a fight."""

import numpy as np
from shapes import *


def cube():
    """White, for the game tints each one."""
    return plain(box((1, 1, 1), colour="#ffffff", bevel=0))


def puff():
    """A cube without its corners: hundreds of them make a cloud, not a heap of bricks."""
    shape = box((1, 1, 1), bevel=0.16, full=True)
    return plain(Shape(shape.corners, np.ones(shape.corners.shape)))


def shockwave():
    """Radius 1, sharp at its front and fading behind it."""
    ring = lathe([(1, 0.02), (0.95, 0.02), (0.72, 0.02)], LAMP, 24)
    radius = np.hypot(ring.corners[:, :, 0], ring.corners[:, :, 2])
    ring.colours[:, :, 3] = np.interp(radius, (0.73, 0.95, 0.99), (0, 0.5, 0))
    bands = np.ptp(radius, axis=1) > 0.01
    return plain(Shape(ring.corners[bands], ring.colours[bands]))


def shell():
    return plain(lathe([(0.06, -0.14), (0.06, 0.08), (0.04, 0.14)], ["#f0b840", LAMP], 5, axis="x"))


def shotgun_shell():
    return plain(lathe([(0.09, -0.17), (0.09, -0.07), (0.085, 0.17)], ["#f0b840", EMBER], 5, axis="x"))


def rocket():
    """Flies along -X."""
    body = lathe([(0.12, -0.5), (0.17, -0.4), (0.17, 0.25), (0, 0.62)], [GUN, BONE, EMBER], 6)
    body += wedge([(0.1, -0.5), (0.38, -0.6), (0.36, -0.35), (0.1, -0.1)], 0.05, EMBER, 0).around(4)
    flame = lathe([(0, -1.4), (0.2, -0.72), (0.1, -0.5)], [FIRE, LAMP], 5)
    return {"body": fixed(body.turned(z=90)), "Flames": fixed(flame.turned(z=90))}


def tesla_orb():
    spike = lathe([(0.1, 0.2), (0, 0.7)], SPARK, 4)
    return plain(lump(0.34, PALE_SPARK) + sum(spike.turned(x=tilt, y=tilt).around(3) for tilt in (45, 90, 135)))


def vomit():
    """A gob with drops behind it, flying along +Z. Acid is as bright as sand, so it only bubbles on dark slime."""
    drops = (0.52, 0, 0, 0), (0.32, 0.18, 0.06, -0.66), (0.23, -0.16, 0.12, -1.12), (0.16, 0.07, 0.02, -1.52)
    bubbles = (0.24, 0.1, 0.4, 0.1), (0.15, -0.26, 0.34, -0.16), (0.13, 0.18, 0.32, -0.66)
    slime = sum(lump(radius, "#17752c", at, 6) for radius, *at in drops)
    return plain(slime + sum(lump(radius, ACID, at, 5) for radius, *at in bubbles))


def bomb():
    ball = (
        lump(0.36, tint(INK, 0.05), sides=8)
        + cylinder(0.12, 0.14, BRASS, (0, 0.36, 0), sides=6)
        + bar((0, 0.4, 0), (0.1, 0.6, 0), 0.06, BONE)
    )
    return {"body": fixed(ball), "Flames": fixed(lump(0.14, FIRE, (0.12, 0.66, 0), 5))}


def masonry(number):
    """Pieces of any building: a corner of a wall, a sheet of the roof, a window, a rafter."""
    bricks = sum(
        box((0.6, 0.28, 0.34), (0.62 * i + 0.3 * (row % 2), 0.29 * row, 0), tint(CLAY, 0.14 * (i - row % 2)), 0.04)
        for row in range(3)
        for i in range(3 - row)
    )
    sheet = sum(
        box((0.3, 0.08, 1.7), (0.3 * i, 0.05 * (i % 2), 0), RUST if i == 3 else tint(SLATE, 0.15 * (i % 2)), 0.03)
        for i in range(5)
    )
    window = box((1.2, 0.12, 0.14), (0, 0, 0.53), BONE, 0.03).around(4) + box((0.5, 0.04, 0.9), (0.25, 0, 0), GLASS, 0)
    rafter = bar((0, 0, 0), (2, 0, 0), 0.24, WOOD) + bar((0.5, 0, 0), (1.1, 0, 0.7), 0.18, PLANK)
    return plain((bricks, sheet, window, rafter)[number - 1].centred())


def bridge_part(number):
    """Planks of the deck, and lengths of the red railing."""
    if number < 3:
        planks = (box((3.0 - 0.7 * i, 0.16, 0.5), (0, 0, 0.54 * i), tint(PLANK, -0.1 * i), 0.04)
                  for i in range(number + 1))
        return plain(sum(planks).centred())
    length = 0.7 * number
    rail = (
        bar((0, 0, 0), (length, 0, 0), 0.22, BARN)
        + bar((0.2, 0, 0), (0.2, 0, 1), 0.24, BARN)
        + bar((0.2, 0, 0.9), (length / 2, 0, 0), 0.14, BONE)
    )
    return plain(rail.centred())
