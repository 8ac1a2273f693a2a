"""What stands by the two mountain roads: the red gulch with its mine, and the pass with its tolls, loggers and army."""

from bodies import block, blocks, loose, trunk
from entry import Model, props
from shapes import *

STRATA = "#8f4630", "#b8623c", "#d9a06a", "#a8532f", "#c9784a", "#e0b27c"
CACTUS, GRANITE = "#5f8a4c", "#6f7886"


def layered(rings, seed, colours=STRATA, sides=7):
    return jolted(lathe(rings, list(colours[: len(rings) - 1]), sides), rings[0][0] * 0.06, seed)


def gulch_cliff():
    def butte(seed):
        return layered([(4.6, -1.5), (4.1, 1.2), (4.2, 2.4), (3.6, 3), (3.5, 4.8), (3.7, 5.8), (3.1, 6.4)], seed)

    return plain(butte(1) + butte(2).grown(0.62).at(4, 0, 1.6) + butte(3).grown(0.45).at(-4, 0, 2))


def gulch_hoodoo():
    return plain(layered([(1.5, -0.3), (1.1, 1.1), (0.85, 1.9), (0.55, 3), (1.3, 3.4), (1.4, 4), (0.7, 4.5)], 4))


def gulch_boulder():
    stone = layered([(1.2, -0.2), (1.35, 0.4), (1.1, 0.9), (0.6, 1.25)], 5, sides=6)
    return plain(stone + stone.grown(0.45).turned(y=40).at(1.4, 0, 0.5))


def gulch_pear():
    """A prickly pear in flower, low enough to drive over."""
    pad = lump(0.42, CACTUS, (0, 0.4, 0), 6).scaled(1, 1.15, 0.35)
    arm = pad + pad.grown(0.8).turned(z=-25).at(0.15, 0.7) + lump(0.14, "#e8567a", (0.5, 1.45, 0), 5)
    return plain(arm.turned(z=-18).at(0.25).around(3))


def gulch_ribs():
    """Of something that was old before the miners came."""
    spine = sum(lump(0.42, ENAMEL, (0, 0.2, z * 0.8), 5) for z in range(-6, 5))
    for z, size in enumerate((0.6, 0.85, 1, 1, 0.85)):
        rib = bar((0, 0.2, 0), (1.7, 0.9, 0), 0.32, BONE) + bar((1.7, 0.8, 0), (1.5, 2.8, 0), 0.3, ENAMEL, 0.4)
        spine += rib.grown(size).paired().at(z=z * 1.1 - 2.2)
    return plain(spine + box((1.5, 1, 2.3), (0, 0.5, 4.6), ENAMEL, 0.2, (0.7, 0.8))
                 + patch(0.35, 0.5, (0.3, 1.02, 4.3), INK, "top").paired())


def mine_rails():
    """Six metres along x."""
    sleepers = sum(box((0.35, 0.12, 1.9), (x - 2.5, 0.05, 0), WOOD, 0) for x in range(6))
    return plain(sleepers + sum(box((6, 0.12, 0.12), (0, 0.16, z), GUN, 0) for z in (-0.55, 0.55)))


def mine_cart():
    tub = box((1.7, 1, 1.1), (0, 0.95, 0), RUST, 0.06, (1.25, 1.25))
    wheels = sum(cylinder(0.3, 1.3, INK, (x, 0.4, 0), "z") for x in (-0.5, 0.5))
    return plain(tub + wheels + sum(lump(0.42, colour, (x, 1.5, x / 4), 5)
                                    for x, colour in ((-0.55, GUN), (0, MUSTARD), (0.55, STEEL))))


def mine_headframe():
    legs = sum(bar((2, 0, 2 * z), (0.8, 7, 0.8 * z), 0.36, WOOD) for z in (-1, 1)).paired()
    braces = (bar((-1.9, 0.4, 1.9), (1.4, 3.5, 1.4), 0.2, PLANK).paired()
              + bar((-1.4, 3.5, 1.4), (1.4, 3.5, 1.4), 0.26, PLANK)).around(4)
    shaft = box((3.2, 0.3, 3.2), (0, 0.1, 0), INK)
    deck = box((2.8, 0.3, 2.8), (0, 7, 0), PLANK) + bar((1.4, 0, 0), (1.4, 8.6, 0), 0.07, INK)
    wheel = (bar((0, 0, 0), (1.4, 0, 0), 0.14, BONE)
             + bar((1.4, 0, -0.6), (1.4, 0, 0.6), 0.28, EMBER)).around(8).turned(x=90)
    return {"body": fixed(legs + braces + shaft), "deck_Top": fixed(deck), "wheel_Top": hung(wheel.at(y=8.6))}


def mine_portal():
    """Opens towards +Z."""
    rings = [(5.5, -1), (5, 1.5), (5.1, 2.8), (4.4, 3.6), (4.3, 5.4), (3.4, 6.4)]
    rock = layered(rings, 6).scaled(1.2, 1, 0.7).at(z=-1.5)
    frame = box((0.6, 3.8, 0.7), (2, 1.9, 2.7), PLANK).paired() + box((5.4, 0.7, 0.9), (0, 4, 2.7), PLANK)
    return plain(rock + box((3.6, 3.8, 2), (0, 1.9, 1.6), INK, 0) + frame + lump(0.3, LAMP, (0, 3.3, 3.1), 5))


def tent(canvas):
    roof = wedge([(-1.9, 0), (1.9, 0), (0, 2.4)], 4.4, canvas, 0.08)
    roof += wedge([(-0.7, 0), (0.7, 0), (0, 1.6)], 4.5, INK, 0)
    return plain((roof + bar((-2.5, 2.4, 0), (2.5, 2.4, 0), 0.14, WOOD)).turned(y=90))


def mine_plunger():
    case = box((1, 0.9, 0.8), (0, 0.45, 0), EMBER) + box((1.04, 0.2, 0.84), (0, 0.5, 0), BONE, 0)
    return plain(case + bar((0, 0.9, 0), (0, 1.7, 0), 0.12, STEEL) + bar((-0.55, 1.7, 0), (0.55, 1.7, 0), 0.16, INK))


def toll_gantry():
    """Spans a highway along z, high enough for a gunner on a truck. Its booms are up."""
    boom = sum(box((0.3, 0.8, 0.2), (0, 0.8 * i + 0.4, 0), (EMBER, ENAMEL)[i % 2], 0)
               for i in range(6)).turned(z=10).at(7.2, 0.8, -1)
    post = box((0.7, 7, 0.7), (7.6, 3.5, 0), BLUE) + box((1.1, 1, 2.6), (7.6, 0.5, 0), MUSTARD) + boom
    beam = sum(box((2, 0.7, 0.7), (2 * i - 7, 7.2, 0), (BLUE, ENAMEL)[i % 2]) for i in range(8))
    beam += sum(cylinder(0.7, 0.9, MUSTARD, (x, 7.3, 0), "z") for x in (-4, 0, 4))
    return {"body": fixed(post.paired()), "beam_Top": fixed(beam)}


def toll_switch():
    case = box((1.8, 2, 1), (0, 1, 0), MUSTARD, 0.1) + patch(0.4, 1.3, (0, 1.1, 0.52), INK)
    case += box((1.9, 0.2, 1.1), (0, 2.1, 0), SNOW, 0.08)
    return plain(case + bar((0, 1.1, 0.4), (0, 2.3, 1.4), 0.2, STEEL) + lump(0.36, HOT, (0, 2.4, 1.5)))


def snow_pole():
    return plain(sum(box((0.18, 0.5, 0.18), (0, 0.5 * i + 0.25, 0), (INK, FIRE)[i % 2], 0) for i in range(4)))


def snow_crag():
    crag = layered([(3, -0.8), (2.7, 1.3), (2.2, 2.4), (1.7, 3.1), (0.6, 3.7)], 7,
                   (tint(GRANITE, -0.2), GRANITE, SNOW, SNOW), 6)
    return plain(crag + crag.grown(0.5).turned(y=30).at(2.7, 0, 1))


def snowman():
    """He has been given a cone and a job."""
    body = lump(0.9, SNOW, (0, 0.7, 0)) + lump(0.66, SNOW, (0, 1.8, 0)) + lump(0.48, SNOW, (0, 2.7, 0))
    body += cylinder(0.55, 0.2, EMBER, (0, 2.3, 0))
    body += lathe([(0.45, 3.05), (0.28, 3.4), (0.2, 3.6), (0.05, 3.95)], [FIRE, ENAMEL, FIRE], 6)
    face = bar((0, 2.7, 0.4), (0, 2.7, 1), 0.16, FIRE, 0.2) + lump(0.08, INK, (0.18, 2.88, 0.42), 4).paired()
    return plain(body + face + bar((0.5, 1.9, 0), (1.5, 2.5, 0.2), 0.1, WOOD).paired())


def log_pile():
    log = cylinder(0.5, 6, WOOD, axis="z", sides=7) + cylinder(0.4, 6.06, STRAW, axis="z", sides=7)
    logs = sum(log.at(i - (3 - row) / 2, 0.45 + 0.85 * row, 0.25 * ((i + row) % 3 - 1)) for row in range(3)
               for i in range(4 - row))
    return plain(logs + box((1.7, 0.3, 4.8), (0, 2.65, 0), SNOW, 0.14))


def log_stump():
    return plain(cylinder(0.5, 0.35, WOOD, (0, 0.15, 0), sides=7) + cylinder(0.4, 0.38, STRAW, (0, 0.16, 0), sides=7))


def log_cabin():
    walls = sum(box((6 + 0.2 * (i % 2), 0.55, 5.2 - 0.2 * (i % 2)), (0, 0.55 * i + 0.27, 0), (WOOD, PLANK)[i % 2], 0.1)
                for i in range(5))
    roof = wedge([(-3.3, 2.6), (3.3, 2.6), (0, 4.7)], 6.8, BARN, 0.05)
    roof += wedge([(-2.7, 3.15), (2.7, 3.15), (0, 4.95)], 6.4, SNOW, 0.15)
    front = patch(1.1, 2, (0, 1, 2.63), TEAL) + patch(1, 0.9, (1.8, 1.6, 2.63), LAMP).paired()
    return plain(walls + roof + front + box((0.9, 2, 0.9), (1.8, 4.6, -0.8), GRANITE))


def army_hangar():
    """Half buried, with its door towards +Z."""
    hoops = sum(wedge([(-4.5, 0), (-3.9, 2.4), (-1.9, 4), (1.9, 4), (3.9, 2.4), (4.5, 0)], 2,
                      tint(OLIVE, -0.12 * (i % 2)), 0.1, 2 * i - 4) for i in range(5))
    door = patch(4, 3, (0, 1.5, 5.03), INK) + patch(4.6, 0.4, (0, 3.2, 5.03), MUSTARD)
    return plain(hoops.turned(y=90) + door + box((3.8, 0.35, 9.4), (0, 4.1, 0), SNOW, 0.16))


GANTRY_POSTS = [((1.1, 7, 2.6), (x, 3.5, 0)) for x in (-7.6, 7.6)]

MODELS = {
    "models/scenery/gulch_cliff": Model(gulch_cliff, block(0, "stone", 0.5)),
    "models/scenery/gulch_hoodoo": Model(gulch_hoodoo, trunk(2, "stone")),
    "models/scenery/gulch_boulder": Model(gulch_boulder, loose(150, "stone", 0.7)),
    "models/scenery/snow_crag": Model(snow_crag, trunk(4.4, "stone")),
    **props(gulch_pear, mine_rails, snow_pole, log_stump),
    **props(mine_portal, mine_headframe, log_cabin, body=block(0, "wood", 0.9)),
    "models/props/gulch_ribs": Model(gulch_ribs, loose(150, "wood", 0.8)),
    "models/props/mine_plunger": Model(mine_plunger, loose(60, "wood", 0.8)),
    **props(toll_switch, army_hangar, body=block(0, "metal")),
    "models/props/log_pile": Model(log_pile, loose(300, "wood", 0.9)),
    "models/props/mine_cart": Model(mine_cart, loose(100, "metal")),
    "models/props/mine_tent": Model(lambda: tent(LIME), loose(40, "wood", 0.8)),
    "models/props/army_tent": Model(lambda: tent(OLIVE), loose(40, "wood", 0.8)),
    "models/props/toll_gantry": Model(toll_gantry, blocks(*GANTRY_POSTS, material="metal")),
    "models/props/snowman": Model(snowman, trunk(1.2)),
}
