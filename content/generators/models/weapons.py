"""Mounted weapons: much too big for the car, because the player must see from the sky what he carries."""

from shapes import *


def foot():
    return cylinder(0.3, 0.12, GUN, (0, 0.06, 0)) + box((0.2, 0.26, 0.3), (0, 0.22, -0.02), INK, 0)


def weapon(base, barrel, muzzle, flash=0.7):
    """The whole model turns, only "tower_turret" slides back at a shot. The flash fans out flat, for it is seen from above."""
    burst = 0
    for angle, length, colour in ((0, 1.0, LAMP), (-34, 0.62, FIRE), (34, 0.62, FIRE), (-75, 0.42, LAMP), (75, 0.42, LAMP)):
        burst += lathe([(0, 0), (flash * 0.2, flash * length * 0.35), (0, flash * length * 2)], colour, 4, axis="z").turned(y=angle)
    return {
        "base": fixed(base),
        "tower_turret": hung(barrel, (0, muzzle[1], 0.3)),
        "muzzle_flash": (muzzle, burst),
        "bulletpos": (muzzle, box((0.04, 0.04, 0.04), bevel=0)),
    }


def machine_gun():
    base = (
        foot()
        + box((0.34, 0.32, 0.86), (0, 0.44, -0.14), STEEL, 0.06)
        + cylinder(0.24, 0.34, MUSTARD, (0.36, 0.42, -0.12), "x")
        + box((0.96, 0.46, 0.07), (0, 0.48, 0.32), EMBER, 0.03)
        + patch(0.96, 0.12, (0, 0.56, 0.28), BONE, "back")
    )
    tube = [(0.1, 0), (0.1, 0.82), (0.15, 0.86), (0.15, 1.1), (0.08, 1.1), (0.08, 0.9)]
    barrel = lathe(tube, [STEEL, INK, INK, GUN, INK], 8, (0, 0.46, 0.3), "z")
    barrel += sum(cylinder(0.15, 0.09, INK, (0, 0.46, z), "z") for z in (0.5, 0.74, 0.98))
    return weapon(base, barrel, (0, 0.46, 1.4))


def rocket_launcher():
    base = foot() + box((0.9, 0.6, 0.9), (0, 0.56, -0.1), OLIVE, 0.07) + box((0.94, 0.64, 0.14), (0, 0.56, 0.12), BONE, 0)
    rocket = cylinder(0.17, 0.5, INK, (0, 0, 0.5), "z") + lathe([(0.12, 0), (0.12, 0.06), (0, 0.22)], EMBER, 6, (0, 0, 0.72), "z")
    return weapon(base, sum(rocket.at(x, y) for x in (-0.22, 0.22) for y in (0.41, 0.71)), (0, 0.56, 0.95))


def shotgun():
    base = foot() + box((0.6, 0.3, 0.7), (0, 0.44, -0.2), WOOD, 0.07) + box((0.66, 0.34, 0.14), (0, 0.44, 0.12), BRASS, 0)
    trumpet = lathe([(0.09, 0), (0.11, 0.6), (0.2, 0.92), (0.13, 0.92), (0.06, 0.6)], [STEEL, BRASS, INK, INK], 8, axis="z")
    return weapon(base, sum(trumpet.turned(y=45 * x).at(x, 0.46, 0.16) for x in (-0.2, 0, 0.2)), (0, 0.46, 1.1))


def tesla():
    base = foot() + box((0.5, 0.36, 0.6), (0, 0.42, -0.3), TEAL, 0.06) + cylinder(0.14, 0.5, GUN, (0, 0.55, 0.1), "z")
    barrel = lathe([(0.1, 0), (0.1, 1.0)], STEEL, 6, (0, 0.62, 0), "z")
    for r, z in ((0.36, 0.2), (0.3, 0.42), (0.24, 0.64)):
        barrel += lathe([(r * 0.7, -0.05), (r, 0), (r * 0.7, 0.05)], [BRASS, tint(BRASS, 0.3)], 10, (0, 0.62, z), "z")
    barrel += lathe([(0.02, -0.2), (0.17, -0.1), (0.17, 0.1), (0.02, 0.2)], [SPARK, "#d8fbf4", SPARK], 8, (0, 0.62, 0.98), "z")
    return weapon(base, barrel, (0, 0.62, 1.15))


def tank_turret():
    base = (
        lathe([(0.72, 0), (0.86, 0.2), (0.78, 0.5), (0.5, 0.66)], [tint(RUST, -0.2), RUST, tint(RUST, 0.22)], 8).scaled(1, 1, 1.12)
        + box((0.6, 0.4, 0.4), (0, 0.4, 0.72), GUN, 0.06)
        + cylinder(0.26, 0.12, BONE, (0.2, 0.7, -0.25), bevel=0.03)
        + box((0.7, 0.3, 0.3), (0, 0.38, -0.95), GUN)
        + box((0.3, 0.34, 0.26), (-0.5, 0.62, -0.3), MUSTARD, 0.04)
    )
    tube = [(0.15, 0), (0.13, 1.2), (0.22, 1.22), (0.22, 1.6), (0.12, 1.6), (0.12, 1.3)]
    return weapon(base, lathe(tube, [STEEL, INK, MUSTARD, GUN, INK], 8, (0, 0.42, 0.88), "z"), (0, 0.42, 2.5), 1.1)
