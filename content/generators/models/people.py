"""The living. All share one body, and so one set of clips; each is told by the hat."""

import numpy as np
from figures import figure, wearing
from shapes import *

BUILD = dict(leg=0.62, thigh=0.25, torso=(0.74, 0.7, 0.44), waist=0.9, hunch=0, head=(0.66, 0.6, 0.6), arm=0.74,
             wrist=0.19, hand=0.24)
SKIN, DARK_SKIN, NAVY = "#e0a274", "#a8704a", "#2c3e5c"


def person(shirt, trousers, hair, skin=SKIN):
    return figure(skin, shirt, trousers, hair, "#7a4a2c", **BUILD, alive=True)


def dungarees(colour):
    straps = box((0.11, 0.4, 0.48), (0.2, 0.52, 0), colour, 0.02).paired()
    return box((0.7, 0.36, 0.48), (0, 0.2, 0), colour, 0.03) + straps


def moustache(colour):
    return box((0.36, 0.08, 0.06), (0, 0.23, 0.38), colour, 0)


def survivor():
    """Vince. Straw hat, orange vest, rucksack: nothing dead looks like this."""
    straw = tint(MUSTARD, 0.35)
    rings = [(0.62, 0), (0.64, 0.05), (0.38, 0.08), (0.36, 0.15), (0.33, 0.3)]
    hat = lathe(rings, [tint(MUSTARD, -0.1), (tint(MUSTARD, 0.45), straw), EMBER, straw])
    vest = box((0.72, 0.56, 0.5), (0, 0.36, 0), "#ff9d1c", 0.05, (1.08, 1)) + patch(0.74, 0.1, (0, 0.3, 0.256), BONE)
    rucksack = box((0.5, 0.52, 0.26), (0, 0.4, -0.36), "#3e8f5a", 0.07)
    rucksack += cylinder(0.1, 0.6, EMBER, (0, 0.74, -0.36), "x", 6)
    return wearing(person("#f2f0e4", "#3d6fa5", "#6b4026"), head=hat.turned(x=-6).at(0, 0.58, 0.04),
                   body=vest + rucksack)


def mechanic():
    """Greg never puts the spanner down."""
    cap = box((0.76, 0.26, 0.72), (0, 0.74, 0.04), "#c4562c", 0.1)
    cap += box((0.6, 0.06, 0.34), (0, 0.64, 0.52), "#c4562c", 0.02)
    cap += patch(0.22, 0.4, (0, 0.875, 0.08), BONE, "top")
    spanner = bar((0, -0.62, -0.1), (0, -0.62, 0.34), 0.09, STEEL)
    spanner += box((0.08, 0.1, 0.2), (0.09, -0.62, 0.4), STEEL, 0).paired()
    return wearing(person("#3f8fa0", NAVY, WOOD), head=cap + moustache(WOOD), body=dungarees(NAVY), r_arm=spanner)


def stranded_mechanic():
    """Both arms in the air, and a duster on a pole: a few pixels of a man alone are lost among the tiles of a roof."""
    body = mechanic()
    raised = {"l_arm": 140, "r_arm": -150}
    man = sum(shape.turned(z=raised.get(limb, 0)).at(*pivot) for limb, (pivot, shape) in body.items())
    cloth = sum(box((0.42, 0.9, 0.06), (0.21 + 0.4 * i, 0, 0.08 * (i % 2)), (MUSTARD, ENAMEL)[i % 2], 0)
                for i in range(3))
    flag = bar((0, -1.5, 0), (0, 0.5, 0), 0.1, BONE) + cloth
    return plain((man + flag.turned(x=-35, z=-15).at(1.25, 2.9, -0.7)).grown(1.3))


def farmer():
    """Nell: plaits under a dotted headscarf."""
    green = "#6fa040"
    scarf = box((0.8, 0.36, 0.76), (0, 0.68, 0.02), green, 0.12)
    scarf += sum(bar((0.2, 0.76, -0.3), (x, 0.86, -0.62), 0.16, green, 0.4) for x in (0, 0.44))
    scarf += sum(patch(0.11, 0.11, (x, 0.865, z), BONE, "top") for x, z in ((-0.16, 0.18), (0.16, 0.14), (0, -0.12)))
    plaits = (box((0.15, 0.56, 0.16), (0.39, 0.24, 0.08), BRASS, 0.04)
              + box((0.18, 0.08, 0.19), (0.39, 0.02, 0.08), EMBER, 0)).paired()
    return wearing(person("#b5532f", OLIVE, BRASS), head=scarf + plaits, body=dungarees(OLIVE))


def doctor():
    """Ida: white coat, a mirror on her brow, and her bag."""
    grey = "#b8b4ae"
    hair = (
        box((0.72, 0.16, 0.66), (0, 0.72, 0.05), grey, 0.06)
        + lump(0.2, grey, (0, 0.8, -0.24))
        + box((0.75, 0.07, 0.69), (0, 0.62, 0.05), GUN, 0)
    )
    mirror = lathe([(0.17, 0), (0.17, 0.05), (0.08, 0.05), (0, 0.05)], [STEEL, SPARK, ENAMEL], 8, axis="z")
    mirror = mirror.turned(x=-35).at(0.12, 0.72, 0.39)
    glasses = sum(patch(0.22, 0.2, (x, 0.37, 0.362), ENAMEL) for x in (-0.145, 0.145))
    coat = box((0.76, 0.4, 0.5), (0, -0.06, 0), ENAMEL, 0, (0.9, 0.92)) + patch(0.16, 0.5, (0, 0.42, 0.225), TEAL)
    bag = box((0.2, 0.28, 0.42), (0, -0.84, 0), EMBER, 0.05)
    return wearing(person(ENAMEL, TEAL, grey, DARK_SKIN), head=hair + mirror + glasses, body=coat, l_arm=bag)


def soldier():
    """Boon is armed with a clipboard."""
    helmet = lathe(
        [(0.52, 0.52), (0.52, 0.58), (0.46, 0.6), (0.42, 0.76), (0.22, 0.87)],
        [GUN, OLIVE, tint(OLIVE, 0.1), tint(OLIVE, 0.25)],
        8,
        (0, 0, 0.04),
    )
    helmet += patch(0.18, 0.18, (0, 0.875, 0.04), BONE, "top")
    belt = box((0.72, 0.1, 0.48), (0, 0.1, 0), WOOD, 0) + patch(0.14, 0.14, (0.18, 0.5, 0.225), MUSTARD)
    board = box((0.06, 0.46, 0.36), (0.14, -0.58, 0.1), WOOD, 0)
    board += patch(0.28, 0.36, (0.175, -0.58, 0.1), ENAMEL, "left")
    return wearing(person(OLIVE, tint(OLIVE, -0.25), None, DARK_SKIN), head=helmet + moustache(INK),
                   body=belt, l_arm=board)


def mrx():
    """The keeper of the lighthouse, mostly beard."""
    cap = lathe([(0.42, 0.6), (0.42, 0.72), (0.52, 0.8), (0.46, 0.87)], [INK, NAVY, NAVY], 10, (0, 0, 0.04))
    cap += box((0.56, 0.05, 0.26), (0, 0.62, 0.5), INK, 0)
    cap += lying(picture(("# #", " # ", "# #"), 0.12, [MUSTARD]), 0.875)
    beard = box((0.4, 0.42, 0.2), (0, 0.04, 0.34), ENAMEL, 0.05, (1.6, 1))
    buttons = sum(patch(0.08, 0.08, (0.14, y, 0.225), INK) for y in (0.16, 0.34)).paired()
    return wearing(person(MUSTARD, NAVY, ENAMEL), head=cap + beard, body=buttons)


PEOPLE = survivor, mechanic, farmer, doctor, soldier, mrx


def placed_alike(body):
    """Everyone's origin lies in the middle of Vince, whatever the hat: clips tell where each limb is."""
    middle = (0, bounds_of(survivor())[1][1] / 2, 0)
    return {limb: (tuple(np.subtract(pivot, middle)), shape) for limb, (pivot, shape) in body.items()}
