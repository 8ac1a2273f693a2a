"""Large buildings that are meshes, not voxels: the barn, the water tower, and the gate that is defended."""

import math

import numpy as np
from bodies import blocks, trunk
from entry import Model
from shapes import *


def barn():
    """One can drive in: then "Barn_Top" dissolves and shows the hay."""

    def boards(length, count):
        """A wall along x, its foot on the ground, in uneven reds."""
        step = length / count
        tones = (0.06, -0.12, 0.12, -0.04, -0.18)
        return sum(box((step, 3.4, 0.2), (step * (i + 0.5) - length / 2, 1.7, 0), tint(BARN, tones[i % 5]), 0)
                   for i in range(count))

    door = box((1.8, 3.1, 0.14), (0, 1.6, 0), tint(BARN, -0.15), 0)
    for start, end in (((-0.8, 0.2), (0.8, 3.0)), ((0.8, 0.2), (-0.8, 3.0)), ((-0.9, 0.15), (0.9, 0.15)),
                       ((-0.9, 3.05), (0.9, 3.05))):
        door += bar((*start, 0.1), (*end, 0.1), 0.18, BONE)
    side = (
        boards(11, 11).turned(y=90).at(4)
        + bar((4.06, 0.2, -5.5), (4.06, 0.2, 5.5), 0.3, tint(BARN, -0.4))
        + boards(2.2, 3).at(2.9, 0, 5.5)
        + box((0.3, 3.5, 0.4), (1.85, 1.7, 5.5), BONE, 0.04)
        + box((0.4, 3.5, 0.4), (4, 1.75, 5.5), BONE, 0.04)
        + box((0.4, 3.5, 0.4), (4, 1.75, -5.5), BONE, 0.04)
        + door.turned(y=-62).at(2.3, 0, 6.3)
    )
    hay = ((2.6, 0.4, -4, 0), (0.9, 0.4, -4.2, -0.1), (1.8, 1.2, -4.1, 0.12), (-2.8, 0.4, -2, 0.05))
    inside = patch(7.8, 10.8, (0, 0.03, 0), tint(WOOD, 0.1), "top")
    inside += sum(box((1.5, 0.8, 0.9), (x, y, z), tint(STRAW, s), 0.08) for x, y, z, s in hay)

    top = 0
    for (xa, ya), (xb, yb), rusty in (((4.6, 3.1), (2.9, 5.0), (1, 6)), ((3.0, 4.9), (0, 6.2), (4,))):
        slope, length = math.degrees(math.atan2(yb - ya, xa - xb)), math.hypot(xa - xb, yb - ya)
        for i in range(8):  # sheets of tin along the roof
            tin = RUST if i in rusty else tint("#8b9a96", (0.2, 0.02)[i % 2])
            plate = box((length, 0.16, 1.52), colour=tin, bevel=0.04).turned(z=-slope)
            top += plate.at((xa + xb) / 2, (ya + yb) / 2 + 0.1, (i - 3.5) * 1.52)
    gable = convex([([(4, 3.4, z), (2.8, 4.9, z), (0, 6.1, z), (-2.8, 4.9, z), (-4, 3.4, z)], BARN)
                    for z in (-0.1, 0.1)])
    trim = bar((4.1, 3.4, 5.66), (2.85, 4.95, 5.66), 0.22, BONE) + bar((2.85, 4.95, 5.66), (0, 6.15, 5.66), 0.22, BONE)
    ends = trim.paired() + trim.paired().turned(y=180) + gable.at(0, 0, 5.5) + gable.at(0, 0, -5.5)
    ends += (
        box((1.5, 1.4, 0.1), (0, 4.5, 5.64), BONE, 0) + patch(1.2, 1.1, (0, 4.5, 5.7), INK)
        + bar((0, 5.5, 5.4), (0, 5.5, 6.9), 0.16, WOOD)
    )
    ridge = box((0.5, 0.2, 12.3), (0, 6.34, 0), BONE, 0.06)
    return {"Barn": fixed(side.paired() + boards(8, 9).at(0, 0, -5.5) + inside),
            "Barn_Top": fixed(top.paired() + ridge + ends)}


def water_tower():
    """A landmark: the only parasol of its size."""
    deck = box((4.0, 0.24, 4.0), (0, 4.66, 0), PLANK, 0.06)
    deck += bar((1.95, 5.4, -1.95), (1.95, 5.4, 1.95), 0.1, WOOD).paired()
    legs = 0
    for z in (1.9, -1.9):
        legs += bar((1.9, 0, z), (1.25, 4.6, z * 0.66), 0.28, WOOD).paired()
        legs += bar((1.75, 1.4, z * 0.94), (1.45, 3.6, -z * 0.76), 0.12).paired()
        deck += bar((1.95, 4.7, z), (1.95, 5.4, z), 0.12, WOOD).paired()
    legs += sum(bar((-1.62, 2.2, 1.62), (1.62, 2.2, 1.62), 0.18, WOOD).turned(y=angle) for angle in (0, 90, 180, 270))
    staves = (tint(SLATE, 0.12), tint(SLATE, -0.06))
    rings = [(1.6, 4.8), (1.6, 5.3), (1.66, 5.3), (1.66, 5.5), (1.6, 5.5), (1.6, 6.7), (1.66, 6.7), (1.66, 6.9),
             (1.6, 6.9), (1.6, 7.4)]
    tun = lathe(rings, [staves, RUST, RUST, RUST, staves, RUST, RUST, RUST, staves], 12)
    parasol = lathe([(1.95, 7.3), (1.95, 7.42), (0.3, 8.5), (0.16, 8.5), (0.16, 8.8)],
                    [BONE, (EMBER, "#f6e3b8"), EMBER, BONE], 12)
    ladder = bar((0.25, 0, 2.3), (0.25, 7.2, 1.75), 0.09).paired()
    ladder += sum(bar((-0.25, y, 2.3 - 0.076 * y), (0.25, y, 2.3 - 0.076 * y), 0.08) for y in np.arange(0.6, 7, 0.8))
    return {"body": fixed(legs), "tun_Top": fixed(deck + tun + parasol + ladder)}


def gate():
    """The leaf, which slides. Everything that was metal is welded to it."""
    scrap = (
        (-2.9, 0.75, 1.1, 1.3, RUST),
        (-1.7, 0.8, 1.2, 1.4, TEAL),
        (-0.35, 0.7, 1.4, 1.2, STEEL),
        (1.1, 0.8, 1.4, 1.4, tint(MUSTARD, -0.1)),
        (2.6, 0.75, 1.4, 1.3, RUST),
        (-2.6, 1.95, 1.7, 1.0, STEEL),
        (-0.9, 2.0, 1.6, 1.0, tint(EMBER, -0.1)),
        (0.8, 1.95, 1.7, 1.0, SLATE),
        (2.5, 2.0, 1.6, 1.05, TEAL),
    )
    leaf = sum(
        box((w, h, 0.22), colour=colour, bevel=0.04).turned(z=(i % 3 - 1) * 1.5).at(x, y, 0.04 * (i % 3))
        for i, (x, y, w, h, colour) in enumerate(scrap)
    )
    leaf += sum(box((0.7, 0.34, 0.5), (0.7 * (i - 4.5), 2.6, 0), HAZARD[i % 2], 0.04) for i in range(10))
    leaf += sum(box((0.2, 0.55, 0.2), (0.7 * (i - 4), 3.0, 0), BONE, 0, (0.1, 0.1)) for i in range(9))
    leaf += bar((-3.4, 0.3, 0.16), (3.4, 2.4, 0.16), 0.2) + bar((-3.4, 0.18, 0), (3.4, 0.18, 0), 0.3)
    return plain(leaf)


def gate_towers():
    tower = (
        box((1.5, 3.4, 1.5), (0, 1.7, 0), "#a99678", 0.1)
        + box((1.56, 0.3, 1.56), (0, 0.2, 0), MUSTARD, 0)
        + box((1.56, 0.3, 1.56), (0, 0.5, 0), INK, 0)
        + box((1.9, 0.22, 1.9), (0, 3.5, 0), PLANK)
        + sum(bar((x, 3.5, z), (x, 4.9, z), 0.13, WOOD) for x in (-0.8, 0.8) for z in (-0.8, 0.8))
        + lathe([(1.55, 4.85), (1.55, 4.95), (0.1, 5.6)], [BONE, (EMBER, tint(EMBER, -0.15))], 4)
        + box((0.44, 0.4, 0.3), (-0.4, 4.1, 0.95), GUN, 0.04)
        + patch(0.34, 0.3, (-0.4, 4.1, 1.105), LAMP)
    )
    return plain(tower.at(4.4).paired())


BARN_WALLS = [((0.4, 3.4, 11), (x, 1.7, 0)) for x in (-4, 4)] + [((8, 3.4, 0.4), (0, 1.7, -5.5))]
BARN_WALLS += [((2.3, 3.4, 0.4), (x, 1.7, 5.5)) for x in (-2.9, 2.9)]
TOWERS = [((1.5, 5, 1.5), (x, 2.5, 0)) for x in (-4.4, 4.4)]

MODELS = {
    "models/buildings/barn": Model(barn, blocks(*BARN_WALLS, material="wood")),
    "models/buildings/water_tower": Model(water_tower, trunk(3.6)),
    "models/buildings/gate": Model(gate, blocks(((7.2, 3.2, 1), (0, 1.6, 0)), material="metal")),
    "models/buildings/gate_towers": Model(gate_towers, blocks(*TOWERS, material="stone")),
}
