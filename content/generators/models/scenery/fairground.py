"""Where people used to spend their Saturdays: the skittle alley, the sales, the pony show and the ice."""

import math
from functools import partial

from bodies import ball, block, blocks, drum, loose, trunk
from entry import Model, props
from shapes import *

FLAGS = EMBER, ENAMEL, TEAL, MUSTARD
ARCH_SPAN = 19


def skittle():
    rings = [(0.36, 0), (0.56, 0.6), (0.52, 1.1), (0.27, 1.6), (0.23, 1.8), (0.25, 1.95), (0.36, 2.25), (0.2, 2.55)]
    return plain(lathe(rings, [ENAMEL, ENAMEL, ENAMEL, EMBER, ENAMEL, ENAMEL, EMBER], 8).centred())


def bowling_ball():
    rings = [(1.6 * math.sin(math.radians(angle)), -1.6 * math.cos(math.radians(angle)))
             for angle in range(15, 180, 25)]
    holes = sum(cylinder(0.24, 0.3, INK, (0, 1.46, 0), sides=6).turned(x=x, z=z)
                for x, z in ((10, 14), (10, -14), (42, 0)))
    return plain((lathe(rings, [BLUE, tint(BLUE, 0.1)] * 3, 12) + holes).centred())


def string(span, height, sag, pendant):
    """A line between two posts, with `pendant(i)` on every metre of it."""
    points = [(x - span / 2, height - sag * math.sin(math.pi * x / span), 0) for x in range(span + 1)]
    line = sum(bar(a, b, 0.07, GUN) for a, b in zip(points, points[1:]))
    posts = (bar((span / 2, 0, 0), (span / 2, height + 0.2, 0), 0.2, ENAMEL)
             + lump(0.26, MUSTARD, (span / 2, height + 0.3, 0), 5)).paired()
    return line + posts, sum(pendant(i).at(*point) for i, point in enumerate(points[1:-1]))


def flag(i):
    """It stands out in the wind, or nobody would see it from above."""
    return box((0.8, 1, 0.05), (0, 0.5, 0), FLAGS[i % 4], 0, top=(0.05, 1)).turned(x=115)


def bunting(span, height):
    return plain(sum(string(span, height, span / 14, flag)))


def fairy_lights():
    line, bulbs = string(8, 3.8, 0.7,
                         lambda i: box((0.36, 0.4, 0.36), (0, -0.2, 0), (LAMP, HOT, SPARK, FIRE)[i % 4], 0))
    return {"body": fixed(line), "light": fixed(bulbs)}


def kerb():
    return plain(sum(box((1, 0.4, 1.1), (i - 1.5, -0.05, 0), (EMBER, ENAMEL)[i % 2], 0.08)
                     for i in range(4)).at(y=0.06))


def big_top():
    stripes = EMBER, ENAMEL
    tent = lathe([(7, 0), (7, 2.8), (7.6, 2.7), (7.6, 3.3), (3, 5.2), (0.3, 8)],
                 [stripes, INK, (TEAL, MUSTARD), stripes, stripes], 16)
    return plain(tent + box((2.6, 2.4, 1), (0, 1.2, 6.7), INK, 0, top=(0.4, 1)) + bar((0, 8, 0), (0, 9.6, 0), 0.14, GUN)
                 + flag(3).turned(z=90).at(y=9.2))


def roundabout():
    base = cylinder(4.2, 0.5, BLUE, (0, 0.25, 0), sides=12, bevel=0.1) + cylinder(0.7, 3.6, MUSTARD, (0, 2, 0))
    roof = lathe([(2.6, 3.6), (2.6, 4), (0.2, 5.2)], [EMBER, (TEAL, ENAMEL)], 12)
    pole = bar((0, 0.5, 3.2), (0, 3.7, 2.4), 0.1, BRASS)
    ride = sum((pony(colour).grown(0.6).turned(y=90).at(0, 0.7, 3.2) + pole).turned(y=60 * i)
               for i, colour in enumerate((ENAMEL, EMBER, MUSTARD) * 2))
    return {"body": fixed(base), "ride": hung(roof + ride, (0, 0, 0))}


def supermarket():
    """Its name is on the roof, for customers who come by balloon."""
    sale = (
        "####  ##  #    ####",
        "#    #  # #    #   ",
        "#### #### #    ### ",
        "   # #  # #    #   ",
        "#### #  # #### ####",
    )
    hall = box((30, 5, 12), (0, 2.5, 0), LIME, 0.1) + box((30.6, 0.9, 12.6), (0, 5.2, 0), TEAL, 0.12)
    hall += patch(29, 11, (0, 5.66, 0), SLATE, "top")
    hall += picture(sale, 0.9, [EMBER]).turned(x=-90).at(0, 5.7, 1.6)
    hall += sum(box((2.2, 0.9, 1.6), (x, 6, -3.4), STEEL) + cylinder(0.55, 0.1, INK, (x, 6.46, -3.4))
                for x in (-11, -7, 9))
    hall += sum(patch(3.2, 2.4, (x, 1.7, 6.02), GLASS) + patch(1.3, 1.3, (x, 1.7, 6.04), (MUSTARD, ENAMEL)[x % 8 > 0])
                for x in range(-12, 13, 4))
    strips = (box((2, 0.16, 2.4), (0, 0, 0), (EMBER, ENAMEL)[i % 2], 0).turned(x=16) for i in range(15))
    return plain(hall + sum(strip.at(2 * i - 14, 3.6, 7.1) for i, strip in enumerate(strips)))


def trolley():
    wire = tint(STEEL, 0.45)
    basket = box((0.9, 0.7, 1.3), (0, 0.9, 0), wire, 0, top=(1.2, 1.2)) + patch(0.9, 1.36, (0, 1.26, 0), GUN, "top")
    shopping = box((0.4, 0.4, 0.5), (0.18, 1.35, 0.3), MUSTARD, 0) + box((0.4, 0.3, 0.4), (-0.2, 1.3, -0.25), TEAL, 0)
    frame = bar((-0.55, 1.4, -0.95), (0.55, 1.4, -0.95), 0.16, EMBER)
    frame += bar((0.42, 0.2, -0.5), (0.5, 1.4, -0.95), 0.09, wire).paired()
    return plain((basket + shopping + frame
                  + sum(cylinder(0.16, 1, INK, (0, 0.16, z), "x", 6) for z in (-0.5, 0.5))).centred())


def parking_bay():
    """One line of it, and the stone that stops the wheels."""
    return plain(patch(0.22, 5.6, (1.8, 0.05, 0), BONE, "top") + box((1.8, 0.16, 0.3), (0, 0.08, 2.6), MUSTARD, 0))


def zebra_crossing():
    return plain(sum(patch(0.8, 3.4, (1.6 * i - 5.6, 0.06, 0), BONE, "top") for i in range(8)))


def ground_arrow():
    return plain(patch(0.9, 2.4, (0, 0.07, -1.2), BONE, "top")
                 + Shape([((-1.3, 0.07, 0), (0, 0.07, 2), (1.3, 0.07, 0))], [rgb(BONE)]))


def pony(coat):
    hair = tint(coat, -0.6)
    body = box((0.9, 0.9, 2), (0, 1.35, 0), coat, 0.12)
    body += sum(box((0.22, 1, 0.24), (0.3, 0.5, z), coat, 0).paired() for z in (-0.75, 0.75))
    head = bar((0, 1.5, 0.7), (0, 2.4, 1.2), 0.5, coat, 0.8) + bar((0, 2.4, 1.05), (0, 2.05, 1.9), 0.46, coat, 0.75)
    mane = bar((0, 1.85, 0.5), (0, 2.7, 1), 0.2, hair) + bar((0, 1.7, -1), (0, 0.8, -1.4), 0.26, hair, 0.6)
    return body + head + mane + box((0.98, 0.5, 0.8), (0, 1.62, -0.1), BLUE)


def show_jump(colour):
    poles = sum(cylinder(0.13, 0.8, (colour, ENAMEL)[i % 2], (0.8 * i - 1.6, y, z), "x", 6) for i in range(5)
                for y, z in ((0.6, 0.3), (1.2, -0.2)))
    wing = box((0.5, 1.7, 1), (2.2, 0.85, 0), ENAMEL, top=(1, 0.5)) + lump(0.3, colour, (2.2, 1.85, 0), 5)
    return plain((poles + wing.paired()).centred())


def trough():
    return plain(box((3, 0.7, 1.1), (0, 0.35, 0), SLATE, top=(1.06, 1.2)) + patch(2.8, 0.9, (0, 0.71, 0), POOL, "top")
                 + lump(0.22, MUSTARD, (0.7, 0.85, 0), 5))


def daisies():
    places = [(math.sin(2.4 * i) * 0.55 * i**0.5, math.cos(2.4 * i) * 0.55 * i**0.5) for i in range(11)]
    return plain(sum(patch(0.34, 0.34, (x, 0.25, z), (ENAMEL, ENAMEL, EMBER)[i % 3], "top")
                     + patch(0.13, 0.13, (x, 0.27, z), MUSTARD, "top") for i, (x, z) in enumerate(places)))


def rink_board(colour):
    board = box((4, 1.2, 0.3), (0, 0.6, 0), ENAMEL, 0) + box((4.05, 0.2, 0.6), (0, 1.3, 0), EMBER)
    return plain(board + box((2.6, 0.6, 0.34), (0, 0.7, 0), colour, 0) + box((4, 0.22, 0.36), (0, 0.11, 0), MUSTARD, 0))


def curling_stone(colour):
    stone = lathe([(0.5, 0), (0.7, 0.2), (0.7, 0.42), (0.5, 0.6), (0, 0.62)],
                  [GUN, STEEL, tint(STEEL, 0.2), colour], 10)
    return plain((stone + bar((0, 0.6, 0.25), (0, 0.9, 0.25), 0.16, colour)
                  + bar((0, 0.9, 0.33), (0, 0.9, -0.35), 0.16, colour)).centred())


def penguin():
    """For beginners to hold on to."""
    body = lathe([(0.5, 0), (0.6, 0.6), (0.4, 1.2), (0.42, 1.5), (0.2, 1.75)], [INK, INK, EMBER, INK], 8)
    body += box((0.6, 0.9, 0.3), (0, 0.65, 0.42), ENAMEL)
    limbs = box((0.3, 0.12, 0.6), (0.25, 0.06, 0.5), FIRE, 0) + bar((0.45, 1.1, 0), (0.9, 0.6, 0), 0.2, INK, 0.5)
    limbs += patch(0.12, 0.12, (0.15, 1.55, 0.4), ENAMEL)
    return plain((body + limbs.paired() + bar((0, 1.42, 0.3), (0, 1.38, 0.8), 0.22, FIRE, 0.2)).centred())


def winter_tree():
    tiers = [(3.4 - 0.75 * i, 1 + 1.7 * i) for i in range(4)]
    tree = sum(lathe([(radius, y), (0.55 * radius, y + 1.2), (0.1, y + 2.6)], [PINE, SNOW], 9) for radius, y in tiers)
    parcels = sum(box((1, 0.8, 1), (0, 0.4, 3.2), FLAGS[i % 4]).turned(y=77 * i) for i in range(5))
    baubles = sum(lump(0.26, (HOT, LAMP, SPARK, FIRE)[i], (0, y + 0.4, 0.88 * radius), 4).around(8 - i)
                  for i, (radius, y) in enumerate(tiers))
    return {"body": fixed(tree + parcels + cylinder(0.5, 1.2, WOOD, (0, 0.6, 0))),
            "light": fixed(baubles + lump(0.5, LAMP, (0, 8.9, 0), 5))}


ARCH_POSTS = [((0.3, 5, 0.3), (side * ARCH_SPAN / 2, 2.5, 0)) for side in (-1, 1)]
PAINTS = {"red": EMBER, "blue": BLUE}

MODELS = {
    **props(kerb, parking_bay, zebra_crossing, ground_arrow, daisies, fairy_lights),
    **props(big_top, roundabout, body=block(0, "wood", 0.8)),
    **props(skittle, penguin, body=block(6, "wood", 0.8)),
    **{f"models/props/show_jump_{name}": Model(partial(show_jump, colour), block(8, "wood"))
       for name, colour in PAINTS.items()},
    **{f"models/props/curling_stone_{name}": Model(partial(curling_stone, colour), drum(10, "stone"))
       for name, colour in PAINTS.items()},
    "models/props/rink_board_teal": Model(lambda: rink_board(TEAL)),
    "models/props/rink_board_blue": Model(lambda: rink_board(BLUE)),
    "models/props/trough": Model(trough, loose(60, "wood", 0.8)),
    "models/props/bowling_ball": Model(bowling_ball, ball(150, "stone")),
    "models/props/pony_bay": Model(lambda: plain(pony(CLAY)), loose(60, "wood")),
    "models/props/pony_grey": Model(lambda: plain(pony(BONE)), loose(60, "wood")),
    "models/props/giant_skittle": Model(lambda: plain(skittle()["body"][1].grown(3.6)), drum(100, "wood")),
    "models/props/bunting": Model(lambda: bunting(8, 3.2)),
    "models/props/bunting_arch": Model(lambda: bunting(ARCH_SPAN, 6), blocks(*ARCH_POSTS, material="wood")),
    "models/props/supermarket": Model(supermarket, blocks(((30, 5.6, 12), (0, 2.8, 0)), material="stone")),
    "models/props/trolley": Model(trolley, block(6, "metal")),
    "models/props/winter_tree": Model(winter_tree, trunk(4)),
}
