"""Humdrum Dam, and what the army has put at its foot. Its pieces face +Z, the origin at the foot of the face."""

from bodies import block, blocks, loose, trunk
from entry import Model, props
from shapes import *

CONCRETE, RESERVOIR, FOAM, KHAKI = "#b4b0a4", "#3f7f94", "#dff2f2", "#b5a274"
LENGTH, HEIGHT, BATTER, CREST = 16, 7, 4.5, 4  # of a piece; its face leans back by BATTER
LAKE_REACH = 26
SOLID = blocks(((LENGTH, HEIGHT, BATTER + CREST), (0, HEIGHT / 2, -(BATTER + CREST) / 2)), material="stone")


def face(width, colour, proud=0.0, x=0.0):
    outline = ((proud, -1.5), (proud, 0.6), (proud - BATTER, HEIGHT + proud / 3), (-BATTER - 1, HEIGHT + proud / 3),
               (-BATTER - 1, -1.5))
    return wedge(outline, width, colour, 0.08, x)


def crest():
    """The road on top, and the lake behind it, which stands higher than the level's own water."""
    middle = -BATTER - CREST / 2
    top = box((LENGTH, HEIGHT, CREST), (0, HEIGHT / 2, middle), CONCRETE, 0)
    top += patch(LENGTH, 2.6, (0, HEIGHT + 0.03, middle), GUN, "top")
    top += sum(patch(2, 0.2, (x, HEIGHT + 0.06, middle), BONE, "top") for x in (-6, -2, 2, 6))
    for z in -BATTER - 0.3, -BATTER - CREST + 0.3:
        top += sum(box((2, 0.7, 0.4), (2 * i - 7, HEIGHT + 0.35, z), (EMBER, BONE)[i % 2], 0.05) for i in range(8))
    return top + box((LENGTH, HEIGHT - 0.8, LAKE_REACH),
                     (0, HEIGHT / 2 - 0.4, -BATTER - CREST - LAKE_REACH / 2), RESERVOIR, 0)


def buttresses():
    return face(1.2, tint(CONCRETE, 0.2), 0.7, LENGTH / 2 - 0.6).paired()


def dam_wall():
    slabs = sum(face(2, tint(CONCRETE, (-0.05, -0.16, 0, -0.1)[i % 4]), x=2 * i - 7) for i in range(8))
    pipe = bar((0, 0, 0.6), (0, HEIGHT - 0.4, 0.4 - BATTER), 1.1, TEAL)
    pipe += box((1.7, 1.4, 1.6), (0, 0.6, 0.2), MUSTARD, 0.1)
    return plain(slabs + buttresses() + crest() + pipe.at(2.5).paired())


def dam_spillway():
    water = sum(face(1, (FOAM, "#6fb9cc", "#a8dce3", "#58a3bd")[i * 3 % 4], 0.1 * (i % 2), i - 6.5) for i in range(14))
    foam = sum(lump(0.8 + 0.2 * (i % 3), FOAM, (1.3 * i - 6.5, -0.3, 0.5 + 0.5 * (i % 2))) for i in range(11))
    sluices = sum(box((3.6, 1.6, 0.5), (x, HEIGHT + 0.5, 0.3 - BATTER), RUST, 0.08) for x in (-4.6, 0, 4.6))
    return plain(water + foam + sluices + buttresses() + face(0.7, CONCRETE, 0.6, 2.3).paired() + crest())


def dam_portal():
    """The tunnel up to the dam road."""
    house = box((12, 5.6, 5), (0, 2.8, -2.5), CONCRETE, 0.15) + patch(7.4, 4.2, (0, 2.1, 0.02), SHADE)
    house += sum(box((1, 0.8, 0.5), (i - 5.5, 4.9, 0.1), HAZARD[i % 2], 0.04) for i in range(12))
    stop = cylinder(1.9, 0.16, BONE, (0, 5.7, -2.3)) + cylinder(1.7, 0.2, EMBER, (0, 5.72, -2.3))
    stop += box((2.4, 0.1, 0.6), (0, 5.85, -2.3), BONE, 0)
    return plain(face(2, CONCRETE, x=7).paired() + house + stop + buttresses() + crest())


def dam_sandbags():
    rows = (4, 0.22), (3, 0.62)
    bags = (box((1, 0.44, 0.8), (i - (n - 1) / 2, y, 0), tint(KHAKI, 0.12 * ((i + n) % 3 - 1)), 0.15, full=True)
            for n, y in rows for i in range(n))
    return plain(sum(bags))


def dam_floodlight():
    mast = box((1.1, 0.5, 1.1), (0, 0.25, 0), MUSTARD) + bar((0, 0, 0), (0, 5.6, 0), 0.24)
    mast += bar((-1, 5.6, 0), (1, 5.6, 0), 0.18)
    hoods = box((0.9, 0.6, 0.5), (0.6, 5.8, 0.1), GUN).paired()
    return {"body": fixed(mast + hoods), "light": fixed(box((0.74, 0.5, 0.3), (0.6, 5.8, 0.45), LAMP, 0).paired())}


def dam_transformer():
    tank = box((4, 0.3, 3.4), (0, 0.15, 0), CONCRETE) + box((2.8, 2, 2), (0, 1.3, 0), "#5f8590", 0.1)
    tank += sum(box((0.16, 1.5, 2.7), (0.45 * i - 1.1, 1.2, 0), SLATE, 0.03) for i in range(6))
    insulator = lathe([(0.16 + 0.18 * (i % 2), 2.3 + 0.18 * i) for i in range(7)], CLAY, 6)
    sparks = sum(lump(0.2, SPARK, (x, 3.55, 0), 5) for x in (-0.9, 0, 0.9))
    return {"body": fixed(tank + sum(insulator.at(x) for x in (-0.9, 0, 0.9))), "light": fixed(sparks)}


def dam_pylon():
    side = bar((1.5, 0, 1.5), (0.25, 9.5, 0.25), 0.22, STEEL) + bar((-1.5, 0, 1.5), (1.05, 3.4, 1.05), 0.13, STEEL)
    side += bar((1.05, 3.4, 1.05), (-0.65, 6.4, 0.65), 0.13, EMBER)
    side += bar((-1.05, 3.4, 1.05), (1.05, 3.4, 1.05), 0.13, STEEL)
    arms = sum(bar((0, y, 0), (x, y, 0), 0.4, EMBER, 0.4) + cylinder(0.16, 0.7, BONE, (x, y - 0.4, 0))
               for x, y in ((3, 7), (2.2, 8.8)))
    return plain(side.around(4) + arms.paired())


def dam_tent():
    outline = (-2.2, 0), (2.2, 0), (2, 1.4), (0, 2.8), (-2, 1.4)
    canvas = sum(wedge(outline, 1.5, tint(OLIVE, 0.12 * (i % 2)), 0.06, 1.5 * i - 2.25) for i in range(4)).turned(y=90)
    return plain(canvas + patch(1.3, 1.8, (0, 0.9, 3.02), SHADE))


def dam_desk():
    """Where the form is to be stamped."""
    desk = box((2.6, 0.16, 1.3), (0, 1, 0), PLANK) + box((0.7, 0.95, 1.1), (0.85, 0.48, 0), WOOD).paired()
    forms = sum(box((0.55, height, 0.7), (x, 1.08 + height / 2, 0), ENAMEL, 0.02)
                for x, height in ((-0.9, 0.9), (-0.25, 0.5), (0.9, 0.06)))
    return plain(desk + forms + cylinder(0.14, 0.35, EMBER, (0.35, 1.25, 0.2)))


MODELS = {
    **props(dam_wall, dam_spillway, dam_portal, body=SOLID),
    **props(dam_sandbags, dam_tent, dam_desk, body=loose(60)),
    "models/props/dam_transformer": Model(dam_transformer, block()),
    "models/props/dam_floodlight": Model(dam_floodlight, trunk(0.6)),
    "models/props/dam_pylon": Model(dam_pylon, trunk(2.6)),
}
