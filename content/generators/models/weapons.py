"""Mounted weapons: much too big for the car, because the player must see from the sky what he carries.

Each comes in the marks 1 to 3, and a better one has plainly more of the same.
"""

import numpy as np
from shapes import *


def foot():
    return cylinder(0.3, 0.12, GUN, (0, 0.06, 0)) + box((0.2, 0.26, 0.3), (0, 0.22, -0.02), INK, 0)


def flash(*tongues):
    """Tongues of flame, each (degrees to both sides, metres long). They fan out flat, for they are seen from above, and
    have a strong rim, or the pale roof below would swallow them."""

    def tongue(length, colour):
        return lathe([(0, 0), (0.12 + 0.09 * length, 0.3 * length), (0, length)], colour, 4, axis="z").scaled(1, 0.3, 1)

    burst = 0
    for angle, length in tongues:
        flame = tongue(length, "#f0500f") + tongue(length, LAMP).grown(0.66).at(y=0.08)
        burst += flame.turned(y=angle).paired() if angle else flame
    return burst


RATTLE = flash((0, 2.4), (38, 1.4), (85, 0.9))
SCATTER = flash((0, 2.8), (17, 3.0), (36, 2.3), (60, 1.3))


def muzzle_at(place, burst):
    return {"muzzle_flash": (place, burst), "bulletpos": (place, box((0.04, 0.04, 0.04), bevel=0))}


def weapon(base, barrel, muzzle, burst=RATTLE):
    """The whole model turns, only "tower_turret" slides back at a shot."""
    return {"base": fixed(base), "tower_turret": hung(barrel, (0, muzzle[1], 0.3)), **muzzle_at(muzzle, burst)}


def abreast(shape, count, gap):
    return sum(shape.at(gap * (i - (count - 1) / 2)) for i in range(count))


def machine_gun(mark):
    count = 2 if mark == 3 else 1
    base = foot() + box((0.34 * count, 0.32, 0.86), (0, 0.44, -0.14), STEEL, 0.06)
    drum = cylinder(0.24, 0.34, MUSTARD, (0.19 + 0.17 * count, 0.42, -0.12), "x")
    base += drum.paired() if mark == 3 else drum
    if mark > 1:
        width = 0.6 + 0.36 * count
        base += box((width, 0.46, 0.07), (0, 0.48, 0.32), EMBER, 0.03)
        base += patch(width, 0.12, (0, 0.56, 0.28), BONE, "back")
    tube = [(0.1, 0), (0.1, 0.82), (0.15, 0.86), (0.15, 1.1), (0.08, 1.1), (0.08, 0.9)]
    barrel = lathe(tube, [STEEL, INK, INK, GUN, INK], 8, (0, 0.46, 0.3), "z")
    barrel += sum(cylinder(0.15, 0.09, BRASS if mark == 3 else INK, (0, 0.46, z), "z")
                  for z in (0.5, 0.74, 0.98) if mark > 1)
    return weapon(base, abreast(barrel, count, 0.34), (0, 0.46, 1.4))


def rocket_launcher(mark):
    columns, rows = ((2, 1), (2, 2), (3, 2))[mark - 1]
    width, height = 0.44 * columns + 0.02, 0.3 * rows + 0.04
    y = 0.24 + height / 2
    base = foot() + box((width, height, 0.9), (0, y, -0.1), OLIVE, 0.07)
    base += box((width + 0.04, height + 0.04, 0.14), (0, y, 0.12), BONE, 0)
    if mark == 3:
        base += sum(patch(0.2, 0.3, (0.2 * (i - 2.5), y + height / 2 + 0.005, -0.28), HAZARD[i % 2], "top")
                    for i in range(6))
    rocket = cylinder(0.17, 0.5, INK, (0, 0, 0.5), "z")
    rocket += lathe([(0.12, 0), (0.12, 0.06), (0, 0.22)], EMBER, 6, (0, 0, 0.72), "z")
    return weapon(base, sum(abreast(rocket, columns, 0.44).at(y=0.41 + 0.3 * row) for row in range(rows)), (0, y, 0.95))


def shotgun(mark):
    width = 0.24 + 0.14 * mark
    base = foot() + box((width, 0.3, 0.7), (0, 0.44, -0.2), WOOD, 0.07)
    base += box((width + 0.06, 0.34, 0.14), (0, 0.44, 0.12), BRASS, 0)
    base += abreast(cylinder(0.07, 0.3, EMBER, (0, 0.62, -0.25), "z", 6), mark + 1, 0.14)
    trumpet = lathe([(0.1, 0), (0.12, 0.6), (0.24, 0.95), (0.16, 0.95), (0.06, 0.6)],
                    [STEEL, BRASS, INK, INK], 8, axis="z")
    places = 0.22 * (np.arange(mark) - (mark - 1) / 2)
    return weapon(base, sum(trumpet.turned(y=55 * x).at(x, 0.46, 0.16) for x in places), (0, 0.46, 1.1), SCATTER)


def tesla(mark):
    base = foot() + box((0.5, 0.36, 0.6), (0, 0.42, -0.3), TEAL, 0.06) + cylinder(0.14, 0.5, GUN, (0, 0.55, 0.1), "z")
    jar = lathe([(0.15, 0.3), (0.15, 0.62), (0.16, 0.62), (0.1, 0.74)], [SPARK, BONE, BONE], 6)
    base += sum(jar.at(0.4, 0, z).paired() for z in (-0.16, -0.48)[: mark - 1])
    barrel = lathe([(0.1, 0), (0.1, 1.0)], STEEL, 6, (0, 0.62, 0), "z")
    for r, z in ((0.38, 0.2), (0.31, 0.42), (0.24, 0.64))[-mark:]:
        barrel += lathe([(r * 0.7, -0.05), (r, 0), (r * 0.7, 0.05)], [BRASS, tint(BRASS, 0.3)], 10, (0, 0.62, z), "z")
    barrel += lathe([(0.02, -0.2), (0.17, -0.1), (0.17, 0.1), (0.02, 0.2)], [SPARK, PALE_SPARK, SPARK], 8,
                    (0, 0.62, 0.98), "z")
    return weapon(base, barrel, (0, 0.62, 1.15))


def tank_turret(mark):
    count, length = ((1, 0.7), (1, 1.2), (2, 1.3))[mark - 1]
    base = lathe([(0.72, 0), (0.86, 0.2), (0.78, 0.5), (0.5, 0.66)], [tint(RUST, -0.2), RUST, tint(RUST, 0.22)], 8)
    base = base.scaled(1, 1, 1.12) + box((0.2 + 0.4 * count, 0.4, 0.4), (0, 0.4, 0.72), GUN, 0.06)
    base += cylinder(0.26, 0.12, BONE, (0.2, 0.7, -0.25), bevel=0.03)
    if mark > 1:
        base += box((0.7, 0.3, 0.3), (0, 0.38, -0.95), GUN) + box((0.3, 0.34, 0.26), (-0.5, 0.62, -0.3), MUSTARD, 0.04)
    if mark > 2:
        base += box((0.16, 0.5, 1.1), colour=BONE).turned(z=18, y=-10).at(0.84, 0.36, 0.1).paired()
    tube = [(0.15, 0), (0.13, length), (0.22, length + 0.02), (0.22, length + 0.4), (0.12, length + 0.4),
            (0.12, length + 0.1)]
    barrel = lathe(tube, [STEEL, INK, MUSTARD, GUN, INK], 8, (0, 0.42, 0.88), "z")
    return weapon(base, abreast(barrel, count, 0.48), (0, 0.42, length + 1.3))


SMALL_ARMS = machine_gun, shotgun, rocket_launcher, tesla


def in_one_piece(gun):
    """What one always sees of a weapon."""
    return sum(shape.at(*pivot) for pivot, shape in (gun["base"], gun["tower_turret"]))


def ghost(gun):
    """The pale promise of a weapon that is not to be had yet."""
    shape = in_one_piece(gun)
    pale = 0.55 + 0.45 * shape.colours[:, :, :3].mean(2, keepdims=True)
    return plain(Shape(shape.corners, np.concatenate([pale * rgb(PALE_SPARK), np.full_like(pale, 0.3)], 2)))
