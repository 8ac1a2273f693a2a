"""Machines that have come to rest: in the breaker's yard, and in the middle of somebody's wheat."""

import numpy as np
from bodies import block, drum, loose, trunk
from entry import Model, props
from shapes import *

OLD_PAINT = RUST, PETROL, BONE, OLIVE, BARN, SLATE, BRASS, PLUM


def junk(seed, count, reach, height):
    """Sheets, pipes and wheels, as they fell on a heap of this size."""
    random, pieces = np.random.default_rng(seed), []
    for i in range(count):
        paint, out = OLD_PAINT[random.integers(len(OLD_PAINT))], reach * ((i + 0.5) / count) ** 0.5
        piece = (
            box((1.4, 0.14, 1), colour=paint, bevel=0),
            cylinder(0.16, 1.8, STEEL, axis="x", sides=5),
            box((0.8, 0.6, 0.7), colour=paint),
            cylinder(0.5, 0.3, INK, sides=7) + cylinder(0.24, 0.34, STEEL, sides=5),
        )[i % 4]
        piece = piece.turned(*random.uniform(-1, 1, 3) * (10 * height, 180, 10 * height))
        pieces.append(piece.at(0, 0.1 + height * (1 - out / reach), out).turned(y=137.5 * i))
    return sum(pieces)


def scrap_pile():
    return plain(jolted(lathe([(4, -0.2), (2.2, 1.4), (0.3, 2.8)], (tint(RUST, -0.35), tint(GUN, -0.1)), 10), 0.2, 1)
                 + junk(1, 38, 3.9, 3))


def scrap_litter():
    """Flat enough to drive over."""
    return plain(junk(4, 5, 2.6, 0.2).scaled(0.8, 0.45, 0.8).at(y=0.04))


def squashed_car(paint):
    body = jolted(box((2, 0.55, 4), (0, 0.3, 0), paint, 0.12) + box((1.7, 0.2, 2), (0, 0.62, -0.2), GLASS, 0), 0.07, 2)
    body += box((1.5, 0.1, 1.4), (0, 0.75, -0.2), paint)
    return body + sum(cylinder(0.3, 2.2, INK, (0, 0.3, z), "x", 6) for z in (-1.2, 1.2))


def car_stack(first, count):
    return plain(sum(squashed_car(OLD_PAINT[(first + i) % 8]).turned(y=i * 37 % 22 - 10).at(y=0.75 * i)
                     for i in range(count)))


def scrap_crane():
    """Nobody has told it to stop."""
    tracks = box((1, 1.1, 5), (1.6, 0.55, 0), INK, 0.3).paired() + cylinder(1.5, 0.8, GUN, (0, 1.1, 0))
    house = box((3.2, 2, 4.2), (0, 2.5, -0.6), MUSTARD, 0.12) + box((1.3, 1.1, 1.4), (0.9, 3, 1), GLASS)
    house += box((3.3, 1.2, 1), (0, 2.2, -2.9), GUN)
    jib = sum(bar((-0.5, 3 + 1.2 * i, 1 + 1.5 * i), (-0.5, 4.2 + 1.2 * i, 2.5 + 1.5 * i), 0.6, HAZARD[i % 2])
              for i in range(5))
    load = bar((-0.5, 9, 8.4), (-0.5, 6, 8.4), 0.1, INK) + cylinder(1.1, 0.5, EMBER, (-0.5, 5.8, 8.4), bevel=0.15)
    load += squashed_car(PETROL).turned(y=60).at(-0.5, 4.75, 8.4)
    return {"body": fixed(tracks), "jib": hung(house + jib + load, (0, 0, 0))}


def tin_fence():
    sheets = sum(box((1, 2.4 + 0.25 * (i * 3 % 4), 0.16), (i - 1.5, 1.2, 0.08 * (i % 2)),
                     (SLATE, RUST, tint(SLATE, 0.3), PETROL)[i]) for i in range(4))
    return plain(sheets + box((4, 0.18, 0.4), (0, 1.7, 0), WOOD, 0))


def washing_machine():
    door = cylinder(0.4, 0.1, STEEL, (0, -0.05, 0.58), "z") + cylinder(0.28, 0.14, GLASS, (0, -0.05, 0.58), "z")
    return plain((box((1.15, 1.3, 1.15), colour="#a9c2bd") + door
                  + patch(0.9, 0.26, (0, 0.66, 0.32), GUN, "top")).centred())


def oil_drum():
    return plain(lathe([(0.5, -0.65), (0.5, -0.2), (0.5, 0.2), (0.5, 0.65), (0.4, 0.6), (0, 0.6)],
                       [PETROL, BONE, PETROL, STEEL, GUN], 8))


def flying_saucer():
    """The driver has gone to look for a telephone."""
    metal = tint(STEEL, 0.45)
    hull = lathe([(2, 0), (5.6, 1.5), (5.6, 1.9), (4, 2.5), (2.4, 2.9)], [GUN, PLUM, (metal, STEEL), metal], 16)
    dome = lathe([(2.3, 2.9), (2, 3.8), (1.2, 4.5), (0.2, 4.7)], [tint(SPARK, -0.3), tint(SPARK, -0.15), SPARK], 10)
    # A learner's plate.
    plate = box((1.3, 0.08, 1.3), (0, 2.85, 3.2), ENAMEL, 0)
    plate += lying(picture(("#  ", "#  ", "###"), 0.3, [EMBER]), 2.9).at(z=3.2)
    lamps = lump(0.36, ACID, (0, 2.3, 4.9), 5).around(12)
    return {"body": fixed((hull + dome + plate).turned(x=9, z=7).at(y=-0.4)),
            "light": fixed(lamps.turned(x=9, z=7).at(y=-0.4))}


def wheat_stand():
    """Five metres of it. A car goes through as if it were not there."""
    random = np.random.default_rng(3)
    ears = []
    for i in range(36):
        x, z = (np.array((i % 6, i // 6)) - 2.5) * 0.85 + random.uniform(-0.3, 0.3, 2)
        height, shade = random.uniform(0.7, 1), tint("#d9a83c", random.uniform(-0.05, 0.25))
        ear = lathe([(0.05, -0.2), (0.33, 0.75 * height), (0, height)], [tint(STRAW, 0.2), shade], 3)
        ears.append(ear.turned(x=10, y=random.uniform(0, 70)).at(x, 0, z))
    return plain(sum(ears))


MODELS = {
    **props(scrap_litter, tin_fence, wheat_stand, shaded=False),
    **props(scrap_pile, flying_saucer, body=block(0, "metal", 0.62)),
    "models/props/car_stack_low": Model(lambda: car_stack(1, 2), loose(400, "carmetal", 0.9)),
    "models/props/car_stack_high": Model(lambda: car_stack(3, 4), block(0, "carmetal", 0.9)),
    "models/props/scrap_crane": Model(scrap_crane, trunk(4.4)),
    "models/props/washing_machine": Model(washing_machine, block(10, "metal")),
    "models/props/oil_drum": Model(oil_drum, drum(8)),
}
