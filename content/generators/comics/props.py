"""What only the comics show. Each stands on the origin and faces +Z."""

import kit
import numpy as np
from PIL import Image, ImageDraw, ImageFont
from shapes import *

TURNIP, FOAM = "#a85c9c", "#d5ece4"


def lettering(text, width, colour):
    font = ImageFont.truetype(kit.LOUD, 44)
    pen = ImageDraw.Draw(Image.new("1", (1, 1)))
    left, top, right, bottom = pen.multiline_textbbox((0, 0), text, font, align="center")
    dots = Image.new("1", (int(right - left) + 1, int(bottom - top) + 1))
    ImageDraw.Draw(dots).multiline_text((-left, -top), text, 1, font, align="center")
    return picture(["".join(" #"[int(dot)] for dot in row) for row in np.array(dots)], width / dots.width, [colour])


def board(text, width, height, paint=BONE, letters=INK):
    """Centred, to hang on a wall or stand on posts."""
    plate = box((width, height, 0.12), colour=letters, bevel=0)
    plate += patch(width - 0.14, height - 0.14, (0, 0, 0.065), paint)
    return plate + lettering(text, 0.82 * width, letters).at(z=0.075)


def notice(text, width, height, above, *colours):
    posts = bar((0.36 * width, -0.5, -0.14), (0.36 * width, above + height, -0.14), 0.16, WOOD).paired()
    return posts + board(text, width, height, *colours).at(y=above + height / 2)


def stop_sign():
    disc = cylinder(0.5, 0.05, ENAMEL, axis="z") + cylinder(0.45, 0.07, EMBER, axis="z")
    disc += lettering("STOP", 0.68, ENAMEL).at(z=0.045)
    return disc.at(y=1.85) + bar((0, 0, -0.06), (0, 1.7, -0.06), 0.07, STEEL)


def bulb():
    screw = sum(cylinder(0.2 + 0.03 * (i % 2), 0.07, tint(BRASS, -0.2 * (i % 2)), (0, 0.035 + 0.07 * i, 0), sides=10)
                for i in range(4))
    glass = lathe([(0.2, 0.28), (0.24, 0.43), (0.46, 0.73), (0.5, 0.98), (0.38, 1.23), (0.14, 1.35)], LAMP, 10)
    wire = (-0.06, 0.5, 0.3), (-0.17, 0.95, 0.48), (-0.08, 0.84, 0.48), (0, 0.95, 0.48)
    return screw + glass + sum(bar(a, b, 0.025, FIRE) for a, b in zip(wire, wire[1:])).paired()


def rays(inner, outer, count, colour=LAMP):
    """A glory about the origin."""
    return sum(bar((0, outer, 0), (0, inner, 0), 0.16 * (outer - inner), colour, 0.3).turned(z=360 * (i + 0.5) / count)
               for i in range(count))


def beam(length, width, colour):
    """Shines along +X."""
    return Shape([((0, 0, 0), (length, -width / 2, 0), (length, width / 2, 0))], [rgb(colour)])


def car_seat():
    """With the belt fastened."""
    seat = box((1.5, 0.3, 1.3), (0, 0.45, 0), TEAL, 0.1) + box((1.45, 1.5, 0.3), (0, 1.25, -0.7), TEAL, 0.1, full=True)
    seat += box((0.8, 0.42, 0.26), (0, 2.25, -0.7), TEAL, 0.08, full=True) + box((2.6, 0.3, 2.2), (0, 0.15, 0), EMBER)
    cage = bar((1.15, 0.2, -0.9), (1.0, 2.7, -0.9), 0.14, BONE).paired()
    cage += bar((-1.05, 2.7, -0.9), (1.05, 2.7, -0.9), 0.14, BONE)
    way = (0.62, 2.0, -0.55), (0.46, 1.42, 0.3), (0.05, 1.02, 0.4), (-0.62, 0.62, 0.3), (0.7, 0.66, 0.36)
    belt = sum(bar(a, b, 0.13, INK) for a, b in zip(way, way[1:]))
    return seat + cage + belt + box((0.22, 0.2, 0.16), (-0.55, 0.68, 0.38), HOT)


def keys():
    """They hang from the origin."""
    ring = sum(bar((-0.045, 0.1, 0), (0.045, 0.1, 0), 0.025, STEEL).turned(z=45 * i) for i in range(8)).at(y=-0.1)
    key = cylinder(0.085, 0.03, MUSTARD, (0, -0.06, 0), "z") + box((0.05, 0.3, 0.03), (0, -0.26, 0), MUSTARD, 0)
    key += sum(box((0.08, 0.04, 0.03), (0.05, y, 0), MUSTARD, 0) for y in (-0.31, -0.385))
    return ring + key.turned(z=20).at(0.03, -0.18, 0.02) + key.turned(z=-22).at(-0.03, -0.18, -0.02)


def suitcase():
    case = box((0.7, 0.5, 0.26), (0, 0.25, 0), EMBER, 0.04) + box((0.06, 0.52, 0.28), (0.2, 0.25, 0), BONE, 0).paired()
    return case + box((0.24, 0.08, 0.06), (0, 0.54, 0), INK, 0)


def turnips(xs, zs):
    leaves = bar((0, 0.3, 0), (0.2, 0.75, 0), 0.06, "#5f9a3a", 2.6).around(3)
    turnip = lump(0.26, TURNIP, (0, 0.14, 0), 6) + leaves
    return [turnip.turned(y=47 * x + 31 * z).at(x, 0, z) for x in xs for z in zs]


def bath_tub():
    """Along x, afloat, with oars and a duck."""
    rings = [(0.6, -0.1), (0.8, 0.55), (0.9, 0.58), (0.9, 0.68), (0.76, 0.68), (0.7, 0.4), (0, 0.4)]
    tub = lathe(rings, ENAMEL, 12).scaled(1.8, 1, 1)
    tap = bar((-1.5, 0.6, 0), (-1.5, 1.25, 0), 0.1, BRASS) + bar((-1.55, 1.22, 0), (-1.15, 1.16, 0), 0.11, BRASS)
    duck = lump(0.2, DUCK, (1.42, 0.84, 0)) + lump(0.13, DUCK, (1.52, 1.08, 0))
    duck += box((0.14, 0.05, 0.1), (1.68, 1.07, 0), FIRE, 0)
    oar = bar((0.3, 1.1, 0.4), (-0.4, 0.25, 1.6), 0.09, PLANK)
    oar += bar((-0.35, 0.3, 1.5), (-0.7, -0.12, 2.1), 0.14, PLANK, 2.4)
    return tub + tap + duck + oar + oar.turned(y=180).mirrored()


def ripple(radius, colour=FOAM):
    return bar((-0.2 * radius, 0, radius), (0.2 * radius, 0, radius), 0.05, colour).around(11)


def reeds():
    stalks = (0, 1.7, 0), (0.35, 1.3, 0.1), (-0.3, 1.45, -0.1)
    return sum(bar((x / 3, 0, z), (x, y, z), 0.05, LEAF) + box((0.11, 0.34, 0.11), (x, y, z), WOOD, 0)
               for x, y, z in stalks)


def mesa(radius, height, colour, seed):
    steps = (1.2, -0.1), (1, 0.3), (0.97, 0.52), (0.88, 0.56), (0.85, 0.8), (0.8, 1), (0, 1)
    strata = [tint(colour, share) for share in (-0.08, 0.06, 0.3, -0.1, 0.1, 0.25)]
    rock = lathe([(r * radius, y * height) for r, y in steps], strata, 7)
    return jolted(rock, 0.05 * min(radius, height), seed).turned(y=53 * seed)


def peak(radius, height, seed, rock="#74839c", cap=SNOW):
    rings = [(radius, -0.1 * height), (0.5 * radius, 0.5 * height), (0, height)]
    return jolted(lathe(rings, [rock, cap], 6), 0.09 * height, seed).turned(y=37 * seed)


def cloud(width, colour):
    tiers = (1, 0, 0), (0.6, -0.08, 1), (0.28, 0.04, 2)
    return sum(patch(share * width, 0.07 * width, (x * width, 0.07 * width * tier, 0), colour)
               for share, x, tier in tiers)


def dam(width, height):
    concrete = "#a9a59c"
    wall = box((width, height, 3), (0, height / 2, 0), concrete)
    wall += box((width, 0.7, 3.8), (0, height, 0), tint(concrete, 0.2))
    for x in np.arange(3.5, width / 2, 7):
        wall += wedge([(1.5, 0), (4.5, 0), (2, height), (1.5, height)], 1.2, tint(concrete, -0.12), x=x).paired()
        wall += patch(2.6, 0.75 * height, (x + 3.5, 0.375 * height, 1.56), "#8fd0dc").paired()
        wall += patch(3.2, 1, (x + 3.5, 0.78 * height, 1.6), INK).paired()
    return wall


def barrier(length):
    """Reaches along -X."""
    pole = sum(box((0.6, 0.22, 0.14), (-0.3 - 0.6 * i, 1.05, 0), (EMBER, ENAMEL)[i % 2], 0)
               for i in range(int(length / 0.6)))
    return pole + box((0.45, 1.3, 0.45), (0, 0.65, 0), MUSTARD)


def breach():
    """What a tank leaves of a wall."""
    rows = (
        "    ####    ",
        "   ######   ",
        " ######### #",
        "########### ",
        " ###########",
        "############",
        "########### ",
        "############",
    )
    return picture(rows, 0.4, [SHADE]).at(y=1.6)


def table(length):
    """Laid with turnips."""
    top = box((length, 0.1, 1.2), (0, 0.75, 0), BONE, 0.03)
    top += box((0.14, 0.7, 1), (0.44 * length, 0.35, 0), WOOD, 0).paired()
    dish = cylinder(0.3, 0.04, TEAL, (0, 0.82, 0)) + turnips([0], [0])[0].grown(0.55).at(y=0.88)
    return top + sum(dish.at(x, 0, 0.1) for x in np.linspace(-0.4 * length, 0.4 * length, 5))


def receipt():
    """On a clipboard, centred, and signed."""
    sheet = box((0.62, 0.8, 0.04), colour=WOOD, bevel=0) + patch(0.52, 0.68, (0, -0.02, 0.025), ENAMEL)
    sheet += patch(0.22, 0.1, (0, 0.34, 0.03), STEEL)
    lines = sum(patch(0.4, 0.02, (0, y, 0.03), GUN) for y in (0.22, 0.15, -0.3))
    return sheet + lines + bar((-0.13, -0.24, 0.03), (0.13, 0.06, 0.03), 0.055, EMBER).paired()
