"""Guns that stand on their own, and the toll machines that nobody switched off."""

from figures import centred, figure, wearing
from shapes import *
from weapons import in_one_piece, muzzle_at

SENTRY_NECK = 1.35  # the height of the joint about which a sentry nods


def sentry_base():
    """A ring of sandbags; the gun sinks half a metre into it."""
    bag = box((0.8, 0.3, 0.42), (0, 0.15, 0.95), LIME, 0.1)
    bags = bag.around(8) + box((0.74, 0.28, 0.4), (0, 0.43, 0.9), tint(LIME, -0.12), 0.1).turned(y=22.5).around(8)
    return plain(bags + lathe([(0.55, 0), (0.55, 0.66), (0.36, 0.74)], [GUN, HAZARD], 12))


def sentry(gun, big):
    """A car's weapon on a pole. The origin is that of the base."""
    gun, size = (gun(3), 1.5) if big else (gun(1), 1.3)
    pole = lathe(
        [(0.22, 0.5), (0.22, SENTRY_NECK - 0.2), (0.5, SENTRY_NECK - 0.1), (0.5, SENTRY_NECK)],
        [STEEL, GUN, EMBER if big else TEAL], 8
    )
    (_, y, z), _ = gun["bulletpos"]
    return {
        "pole": fixed(pole),
        "head": ((0, SENTRY_NECK, 0), in_one_piece(gun).grown(size)),
        **muzzle_at((0, SENTRY_NECK + y * size, z * size), gun["muzzle_flash"][1].grown(size)),
    }


def barrier(length, thick, bands):
    """Red and white, along +Z."""
    step = length / bands
    return sum(box((thick, thick, step), (0, 0, step * (i + 0.5)), (EMBER, ENAMEL)[i % 2], 0.03) for i in range(bands))


def toll_tank():
    """A toll booth on tracks. The origin is in the middle, its turret sits 1 above it."""
    track = wedge([(-1.7, -1), (1.7, -1), (2.1, -0.55), (1.8, -0.15), (-1.8, -0.15), (-2.1, -0.55)], 0.6,
                  INK, 0.06, 1.25)
    track += sum(box((0.64, 0.08, 0.2), (1.25, -0.13, 0.5 * i), GUN, 0) for i in range(-3, 4))
    hull = wedge([(-1.9, -0.7), (1.7, -0.7), (2.0, -0.2), (1.3, 0.45), (-1.9, 0.45)], 2.0, BLUE, 0.08)
    hull += box((1.6, 0.5, 1.7), (0, 0.68, 0), GLASS, 0) + box((0.16, 0.5, 0.16), (0.8, 0.68, 0.8), ENAMEL, 0).around(4)
    hull += box((2.0, 0.12, 2.1), (0, 0.94, 0), ENAMEL, 0.05) + box((1.4, 0.1, 0.5), (0, 0.48, -1.5), GUN, 0.03)
    return plain(track.paired() + hull + barrier(3.2, 0.26, 7).turned(y=90).at(-1.6, -0.1, 2.15))


def toll_tank_turret():
    """A till; the barrier is its gun."""
    till = box((1.3, 0.7, 1.3), (0, 0.35, -0.1), BLUE, 0.08, (0.85, 0.85))
    till += cylinder(0.36, 0.08, GOLD, (0, 0.73, -0.15), sides=10, bevel=0.03)
    till += patch(0.1, 0.4, (0, 0.775, -0.15), INK, "top")
    return plain(till + barrier(2.2, 0.3, 5).at(0, 0.4, 0.4) + cylinder(0.26, 0.3, INK, (0, 0.4, 2.7), "z"))


def tin_warden():
    """A parking meter that has learnt to walk, one hand up: exact change, please."""
    tin = "#aab4b8"
    body = figure(tin, BLUE, GUN, None, INK, hunch=0, waist=1, head=(0.66, 0.6, 0.6), alive=True)
    cap = lathe([(0.4, 0.62), (0.4, 0.76), (0.52, 0.86), (0.46, 0.94)], [(ENAMEL, INK), BLUE, ENAMEL], 10, (0, 0, 0.06))
    cap += box((0.56, 0.05, 0.26), (0, 0.64, 0.5), INK, 0) + patch(0.2, 0.2, (0, 0.945, 0.06), BRASS, "top")
    eyes = patch(0.5, 0.16, (0, 0.38, 0.37), HOT)
    key = bar((0, 0.45, -0.2), (0, 0.45, -0.6), 0.1, BRASS)
    key += cylinder(0.18, 0.08, BRASS, (0.18, 0.45, -0.68), sides=6).paired()
    lollipop = cylinder(0.32, 0.06, EMBER, (0, -1.05, 0), "z") + box((0.42, 0.12, 0.08), (0, -1.05, 0), ENAMEL, 0)
    body = wearing(body, head=cap + eyes, body=key + patch(0.3, 0.08, (0, 0.5, 0.26), INK), l_arm=lollipop)
    shoulder, arm = body["l_arm"]
    body["l_arm"] = shoulder, arm.turned(x=-150, z=-12)
    return plain(sum(shape.at(*pivot) for pivot, shape in centred(body).values()))


def tin_warden_turret():
    """His ticket machine, held at the hip: the origin is his own."""
    return plain((box((0.3, 0.34, 0.5), (0, 0, 0.2), MUSTARD) + barrier(0.6, 0.16, 3).at(z=0.45)).at(-0.5, -0.3))
