"""What stands by, on and under every road."""

import math

import land
from bodies import block, blocks, trunk
from dentable import part_descriptor
from entry import Model
from shapes import *


def apple_tree():
    tree = bar((0, -0.1, 0), (0, 1.9, 0), 0.42, WOOD, 0.8)
    for seed, (radius, x, y, z) in enumerate(((1.45, 0, 2.9, 0), (1.0, 0.95, 2.3, 0.45), (0.95, -0.9, 2.4, -0.5))):
        tree += jolted(lump(radius, tint("#6c9440", 0.06 * seed), (x, y, z), 8), 0.1, seed)
    apples = (
        (0.5, 4.15, 0.2),
        (-0.6, 3.95, 0.75),
        (0.3, 3.75, -1.1),
        (1.5, 2.95, 0.7),
        (-1.4, 3.05, -0.7),
        (-0.3, 3.2, 1.35),
        (1.2, 3.5, -0.4),
    )
    return plain(tree + sum(lump(0.19, EMBER, at, 5) for at in apples))


def palm():
    joints = [(0.05 * i * i, 1.1 * i - 0.1, 0) for i in range(5)]
    stem = sum(bar(start, end, 0.34, tint(PLANK, -0.12 * (i % 2)), 1.25) for i, (start, end) in enumerate(zip(joints, joints[1:])))
    frond = box((0.3, 1.3, 0.07), (0, 0.65, 0), LEAF, 0, (2.6, 1)).turned(x=68)
    frond += box((0.78, 1.3, 0.07), (0, 0.65, 0), tint(LEAF, 0.15), 0, (0.1, 1)).turned(x=116).at(0, 0.49, 1.2)
    return plain(stem + (frond.around(7) + lump(0.2, WOOD, (0.3, -0.15, 0), 5).around(3)).at(*joints[-1]))


def bench():
    """Whoever sits on it looks along +Z."""
    seat = sum(box((2.4, 0.08, 0.26), (0, 0.46, z), tint(TEAL, tone), 0.03) for z, tone in ((-0.14, 0), (0.15, 0.15)))
    back = sum(box((2.4, 0.22, 0.08), (0, y, -0.34), tint(TEAL, 0.1), 0.03) for y in (0.72, 1.0))
    return plain(seat + back + (box((0.12, 0.42, 0.56), (1, 0.21, 0), GUN, 0) + bar((1, 0, -0.4), (1, 1.1, -0.42), 0.1)).paired())


def slope(width, length, rise, start=0.0):
    """The box whose top climbs from the ground at z = `start` to `rise`, `length` further along z (or back, if negative)."""
    angle, thick = math.atan(rise / length), 0.4
    middle = 0, rise / 2 - thick / 2 * math.cos(angle), start + length / 2 + thick / 2 * math.sin(angle)
    return (width, thick, math.hypot(length, rise)), middle, math.degrees(angle)


def planks(size, middle, pitch=0, paint=lambda row: tint(PLANK, (0.08, -0.1, 0, -0.16)[row % 4])):
    """Boards across such a box."""
    width, thick, length = size
    count = round(length / 0.7)
    rows = (box((width, thick, length / count), (0, 0, length * ((i + 0.5) / count - 0.5)), paint(i), 0.04) for i in range(count))
    return sum(rows).turned(x=-pitch).at(*middle)


RAMP = slope(6, 8, 1.6, -4)


def ramp():
    """Jumps along +Z."""
    deck = planks(*RAMP, lambda row: (MUSTARD, INK)[row % 2] if row > 8 else tint(PLANK, 0.1 - 0.18 * (row % 2)))
    arrow = picture(("  #  ", " ### ", "## ##", "#   #"), 0.6, [BONE])
    arrows = sum(lying(arrow, 0.01).at(z=z) for z in (-2.4, 0.4)).turned(x=-RAMP[2]).at(y=0.8)
    drums = sum(cylinder(0.45, 1.1, colour, (x, 0.55, 3.3)) for x, colour in ((-2.4, TEAL), (0, RUST), (2.4, SLATE)))
    return plain(deck + arrows + drums)


DECK = (8, 0.4, 20), (0, -0.1, 0)


def bridge():
    """Twenty metres along z, the deck a hand above its origin."""
    side = bar((3.9, 1.1, -10), (3.9, 1.1, 10), 0.24, BARN)
    side += sum(bar((3.9, -3, z), (3.9, 1.35, z), 0.36, BARN) for z in range(-10, 11, 4))
    side += sum(bar((3.9, 0.1, z), (3.9, 1.1, z + step), 0.14, BONE) for z in range(-8, 9, 4) for step in (-2, 2))
    return plain(planks(*DECK) + side.paired())


RAILINGS = [((0.3, 1.2, 20), (x, 0.7, 0)) for x in (-3.9, 3.9)]
BRIDGE_PARTS = {f"models/Green/Bridge_Red_exp_part_{i}": (2.0 * (-1) ** i, 2.0, 3.0 * (i - 3)) for i in range(1, 6)}
MASONRY = {f"models/Objects/gas_station_exp_part_{i}": (1.5 * (-1) ** i, 4.0, 1.5 * (-1) ** (i // 2)) for i in range(1, 5)}
BARN_WALLS = [((0.4, 3.4, 11), (x, 1.7, 0)) for x in (-4, 4)] + [((8, 3.4, 0.4), (0, 1.7, -5.5))]
BARN_WALLS += [((2.3, 3.4, 0.4), (x, 1.7, 5.5)) for x in (-2.9, 2.9)]

MODELS = {
    "models/buildings/barn": Model(land.barn, blocks(*BARN_WALLS, material="wood"), beside={"_parts.json": part_descriptor(MASONRY)}),
    "models/buildings/water_tower": Model(land.water_tower, block(0, "wood", 0.9), beside={"_parts.json": part_descriptor(MASONRY)}),
    "models/buildings/gate": Model(land.gate, blocks(((7.2, 3.2, 1), (0, 1.6, 0)), material="metal")),
    "models/buildings/gate_towers": Model(land.gate_towers, blocks(*(((1.5, 5, 1.5), (x, 2.5, 0)) for x in (-4.4, 4.4)), material="stone")),
    "models/scenery/fence": Model(land.fence, block(0, "wood")),
    "models/scenery/wreck": Model(land.wreck, block(0, "carmetal", 0.94)),
    "models/scenery/sign": Model(land.sign, block(0, "wood", 0.8)),
    "models/scenery/rock_1": Model(lambda: land.rock(1, 2.2, 1.5), block(0, "stone", 0.8)),
    "models/scenery/rock_2": Model(lambda: land.rock(7, 1.6, 1.0), block(0, "stone", 0.8)),
    "models/scenery/acacia": Model(land.acacia, trunk(0.8)),
    "models/scenery/pine": Model(land.pine, trunk(0.8)),
    "models/scenery/snow_pine": Model(lambda: land.pine(snowy=True), trunk(0.8)),
    "models/scenery/dead_tree": Model(land.dead_tree, trunk(0.8)),
    "models/scenery/apple_tree": Model(apple_tree, trunk(0.8)),
    "models/scenery/palm": Model(palm, trunk(0.7)),
    "models/scenery/tuft": Model(land.tuft),
    "models/scenery/bench": Model(bench, block(0, "wood")),
    "models/scenery/ramp": Model(ramp, blocks(RAMP, material="wood", walkable=True), beside={"_walk.xml": blocks(RAMP)}),
    "models/scenery/bridge": Model(
        bridge,
        blocks(DECK, *RAILINGS, material="wood", walkable=True),
        beside={"_walk.xml": blocks(DECK), "_parts.json": part_descriptor(BRIDGE_PARTS)},
    ),
}
