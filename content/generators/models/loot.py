"""What spills from crates and zombies and flies to the car. It is never turned: its best side faces the sky."""

from shapes import *


def coin():
    """Lies flat, so that its face shows from above."""
    light, dark = "#ffe27a", "#a8701a"
    disc = lathe([(0.36, 0), (0.42, 0.06), (0.42, 0.12), (0.33, 0.15), (0.31, 0.11), (0, 0.11)],
                 [dark, "#d89a20", light, dark, GOLD])
    return {"coin": fixed(disc + box((0.2, 0.05, 0.2), (0, 0.13, 0), light, 0.02).turned(y=45))}


def gem(colour):
    rings = [(0, 0), (0.4, 0.38), (0.4, 0.46), (0.22, 0.62), (0, 0.62)]
    facets = [(colour, tint(colour, -0.25)), tint(colour, 0.5), (tint(colour, 0.35), tint(colour, 0.12)),
              tint(colour, 0.65)]
    return {"gem": fixed(lathe(rings, facets, 8))}


def score(colour, size):
    """A star: points where there is no money."""
    ray = convex(
        [([(0, 0, 0.5), (x, 0, 0.16), (0, y, 0)], tint(colour, 0.2 if x > 0 else -0.05)) for x in (-0.13, 0.13)
         for y in (0.2, -0.05)]
    )
    return plain(ray.around(5).grown(size).at(y=0.1))


def water():
    blue = "#3fa9e0"
    rings = [(0.22, -0.45), (0.26, -0.4), (0.26, -0.15), (0.26, 0.1), (0.26, 0.2), (0.1, 0.38),
             (0.12, 0.38), (0.12, 0.52)]
    return lathe(rings, [blue, blue, ENAMEL, blue, tint(blue, 0.4), BONE, EMBER], 8, axis="z")


def food():
    """A turnip."""
    root = lathe([(0, -0.55), (0.1, -0.3), (0.32, -0.1), (0.34, 0.1), (0.16, 0.26)],
                 [ENAMEL, ENAMEL, "#c2559c", "#a8438c"], 7, axis="z")
    return root + sum(lathe([(0.03, 0), (0.12, 0.26), (0, 0.48)], "#6fb040", 4, axis="z").turned(y=a).at(z=0.2)
                      for a in (-35, 0, 35))


def medicine():
    return lathe([(0.1, -0.48), (0.24, -0.34), (0.24, 0), (0.24, 0.34), (0.1, 0.48)],
                 [ENAMEL, ENAMEL, EMBER, EMBER], 8, axis="z")


def cloth():
    """A shirt, ironed."""
    pink = "#e86f9a"
    sleeves = box((0.3, 0.12, 0.26), colour=pink, bevel=0.03).turned(y=30).at(0.38, 0, 0.2).paired()
    return (
        box((0.56, 0.14, 0.76), colour=pink, bevel=0.04)
        + sleeves
        + sum(patch(0.48, 0.1, (0, 0.075, z), ENAMEL, "top") for z in (-0.2, 0.02))
    )


def metal():
    """A cog."""
    bright = "#b9c6cc"
    ring = lathe([(0.36, -0.08), (0.36, 0.08), (0.16, 0.08), (0.14, 0)], [STEEL, bright, INK], 8)
    return ring + box((0.18, 0.15, 0.2), (0, 0, 0.4), bright, 0.03).around(8)


def wood():
    log = lathe([(0.1, -0.46), (0.17, -0.45), (0.17, 0.45), (0.1, 0.46)],
                [LAMP, (PLANK, tint(PLANK, 0.2)), LAMP], 6, axis="z")
    return log.at(0.16).paired() + log.at(y=0.26) + box((0.68, 0.3, 0.1), (0, 0.06, 0), BONE, 0.03)


def tool():
    """A hammer."""
    head = box((0.5, 0.24, 0.26), (0.06, 0, 0.34), "#b9c6cc", 0.05)
    head += bar((-0.16, 0, 0.36), (-0.44, 0, 0.24), 0.18, STEEL, 0.4)
    return head + box((0.14, 0.14, 0.6), (0, 0, 0), PLANK, 0.03) + box((0.19, 0.18, 0.36), (0, 0, -0.36), EMBER, 0.04)


def wire():
    copper = "#e0803a"
    reel = lathe(
        [(0.3, -0.3), (0.3, -0.22), (0.22, -0.22), (0.22, -0.07), (0.22, 0.07), (0.22, 0.22), (0.3, 0.22), (0.3, 0.3)],
        [TEAL, TEAL, copper, tint(copper, 0.3), copper, TEAL, TEAL],
        8,
        axis="x",
    )
    return reel + bar((0, 0.18, 0), (0.1, 0.1, 0.55), 0.07, copper) + box((0.2, 0.14, 0.2), (0.1, 0.1, 0.6), BONE, 0.03)


def explosive():
    sticks = sum(cylinder(0.13, 0.8, DYNAMITE, (x, y, 0), "z", 6) for x, y in ((-0.13, 0), (0.13, 0), (0, 0.2)))
    return sticks + box((0.54, 0.46, 0.16), (0, 0.1, 0), INK, 0.08) + bar((0, 0.2, 0.4), (0.12, 0.26, 0.64), 0.06, BONE)


RESOURCES = water, food, medicine, cloth, metal, wood, tool, wire, explosive


def resource(draw):
    """Askew, as if it had been dropped."""
    return plain(draw().turned(y=30).grown(1.15).centred().at(y=0.25))
