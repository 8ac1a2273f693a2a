"""The kit that every model is built from: a palette, and a few chunky shapes.

Lengths are metres; +X is left, +Y up, +Z forward.
"""

import math
import re

import numpy as np

# The player's things: hot and saturated, so that the eye finds them in any crowd.
EMBER, MUSTARD, TEAL, BONE = "#d9442a", "#eda522", "#2a9488", "#efdcb4"
# Machinery and what lies about.
INK, GUN, STEEL, RUST, BRASS, OLIVE = "#2c2a2e", "#4c5158", "#8d9599", "#9c4a28", "#c98b35", "#5f7a45"
# Buildings and plants: faded, never brighter than a car.
WOOD, PLANK, CLAY, LIME, SLATE, BARN = "#8a5e3b", "#b27c4b", "#b9603f", "#d8c39a", "#7f9496", "#a8402f"
LEAF, DRY, PINE, STONE = "#74853a", "#a89a42", "#4d6636", "#9d8468"
# Paints of people's things, and what else comes up again and again.
BLUE, PETROL, PLUM, POOL = "#3f6f9c", "#3f7486", "#85597d", "#62b8cc"
DUCK, GOLD, DYNAMITE, PALE_SPARK = "#ffd23c", "#ffc62e", "#d2352a", "#d8fbf4"
# Light and signals.
LAMP, FIRE, HOT, ACID, SPARK = "#ffe7a0", "#ff8a1f", "#ff3a1e", "#b6e23a", "#7fe8ee"
TAIL_LAMP, GLASS, ENAMEL, SNOW, STRAW = "#7c1f17", "#2f4852", "#fff6e2", "#e4edf2", "#d9b04a"
HAZARD = MUSTARD, INK  # the stripes on what hurts

BLEACH, SHADE = "#ffe9bf", "#2a2030"  # what the sun and what dirt pull every colour towards


def rgb(colour):
    if isinstance(colour, str):
        return np.array([int(colour[i : i + 2], 16) for i in (1, 3, 5)]) / 255
    return np.asarray(colour, float)


def tint(colour, share):
    """Bleached by the sun (share above 0) or darkened by dirt (below 0)."""
    return rgb(colour) * (1 - abs(share)) + rgb(BLEACH if share > 0 else SHADE) * abs(share)


class Shape:
    """Flat triangles with a colour at every corner. Operations give a new shape, so pieces can be reused."""

    def __init__(self, corners, colours):
        self.corners = np.asarray(corners, float).reshape(-1, 3, 3)
        colours = np.asarray(colours, float)
        if colours.ndim == 2:
            colours = np.repeat(colours[:, None], 3, 1)
        if colours.shape[2] == 3:
            colours = np.concatenate([colours, np.ones_like(colours[:, :, :1])], 2)
        self.colours = colours

    def __add__(self, other):
        if not other:
            return self
        return Shape(np.concatenate([self.corners, other.corners]), np.concatenate([self.colours, other.colours]))

    __radd__ = __add__  # lets sum() start from 0

    def at(self, x=0.0, y=0.0, z=0.0):
        return Shape(self.corners + (x, y, z), self.colours)

    def turned(self, x=0.0, y=0.0, z=0.0):
        return Shape(self.corners @ rotation(x, y, z).T, self.colours)

    def scaled(self, x, y, z):
        return Shape(self.corners * (x, y, z), self.colours)

    def grown(self, factor):
        return self.scaled(factor, factor, factor)

    def mirrored(self):
        return Shape((self.corners * (-1, 1, 1))[:, ::-1], self.colours[:, ::-1])

    def paired(self):
        """This shape on the left and its mirror image on the right."""
        return self + self.mirrored()

    def around(self, count):
        """So many of it in a circle about the y axis."""
        return sum(self.turned(y=360 * i / count) for i in range(count))

    def centred(self):
        return self.at(*-np.mean(self.bounds(), 0))

    def bounds(self):
        return self.corners.min((0, 1)), self.corners.max((0, 1))


def rotation(x=0.0, y=0.0, z=0.0):
    """Matrix that turns about x, then z, then y; degrees."""
    (a, b, c), (i, j, k) = np.cos(np.radians((x, y, z))), np.sin(np.radians((x, y, z)))
    about_x = np.array([[1, 0, 0], [0, a, -i], [0, i, a]])
    about_y = np.array([[b, 0, j], [0, 1, 0], [-j, 0, b]])
    about_z = np.array([[c, -k, 0], [k, c, 0], [0, 0, 1]])
    return about_y @ about_z @ about_x


def convex(faces):
    """Closed convex body from (corner loop, colour) pairs; the loops may wind either way."""
    loops = [np.asarray(loop, float) for loop, _ in faces]
    centre = np.concatenate(loops).mean(0)
    corners, colours = [], []
    for loop, (_, colour) in zip(loops, faces):
        if np.cross(loop[1] - loop[0], loop[2] - loop[0]) @ (loop.mean(0) - centre) < 0:
            loop = loop[::-1]
        for i in range(1, len(loop) - 1):
            corners.append((loop[0], loop[i], loop[i + 1]))
            colours.append(rgb(colour))
    return Shape(corners, colours)


def box(size, at=(0, 0, 0), colour=STEEL, bevel=0.05, top=(1, 1), lean=0.0, full=False):
    """A block centred on `at`. Its upper rim is chamfered and bleached (20 triangles); `full` does every edge (44).
    `top` narrows the upper end in x and z, `lean` pushes it forward."""
    half = np.asarray(size, float) / 2
    b = min(bevel, 0.9 * half.min())
    rim, low = tint(colour, 0.28), tint(colour, -0.12)
    square = ((-1, -1), (1, -1), (1, 1), (-1, 1))
    if full:

        def corner(signs, axis):  # each corner is cut into three points, one for each face that meets there
            point = signs * (half - b)
            point[axis] = signs[axis] * half[axis]
            return point

        faces = []
        unit = np.eye(3, dtype=int)
        for signs in np.ndindex(2, 2, 2):
            s = np.array(signs) * 2 - 1
            faces.append(([corner(s, 0), corner(s, 1), corner(s, 2)], rim if s[1] > 0 else low))
        for axis in range(3):
            i, j = (axis + 1) % 3, (axis + 2) % 3
            for a, c in square:
                start, end = a * unit[i] + c * unit[j] - unit[axis], a * unit[i] + c * unit[j] + unit[axis]
                loop = [corner(start, i), corner(end, i), corner(end, j), corner(start, j)]
                faces.append((loop, low if axis != 1 and start[1] < 0 else rim))
            for side in (-1, 1):
                faces.append(([corner(a * unit[i] + c * unit[j] + side * unit[axis], axis) for a, c in square], colour))
    else:
        rings = [(-half[1], 0), (half[1] - b, 0), (half[1], b)][: 3 if b > 0 else 2]
        rings = [[(x * (half[0] - cut), y, z * (half[2] - cut)) for x, z in square] for y, cut in rings]
        faces = [(rings[0], colour), (rings[-1], colour)]
        for k, (below, above) in enumerate(zip(rings, rings[1:])):
            faces += [([below[i], below[i - 1], above[i - 1], above[i]], rim if k else colour) for i in range(4)]
    shape = convex(faces)
    rise = shape.corners[:, :, 1:2] / size[1] + 0.5
    stretch = 1 + rise * (top[0] - 1, 0, top[1] - 1)
    return Shape(shape.corners * stretch + rise * (0, 0, lean) + at, shape.colours)


def wedge(outline, width, colour=STEEL, bevel=0.05, x=0.0):
    """A convex side view, corners (z, y), drawn out along x; the rims of both sides are chamfered."""
    outer, half = np.asarray(outline, float), width / 2
    inner = outer
    if bevel:
        along = np.roll(outer, -1, 0) - outer
        along /= np.linalg.norm(along, axis=1, keepdims=True)
        inward = np.stack([-along[:, 1], along[:, 0]], 1)
        inward *= np.sign(((outer.mean(0) - outer) * inward).sum())
        before = np.roll(inward, 1, 0)
        inner = outer + bevel * (inward + before) / (1 + (inward * before).sum(1, keepdims=True))

    def point(corner, at):
        return (at, corner[1], corner[0])

    faces = [([point(c, side) for c in inner], colour) for side in (half, -half)]
    for i in range(len(outer)):
        a, b, c, d = outer[i - 1], outer[i], inner[i], inner[i - 1]
        edge = half - bevel
        faces.append(([point(a, edge), point(b, edge), point(b, -edge), point(a, -edge)], colour))
        for side in (1, -1) if bevel else ():
            faces.append(([point(a, side * edge), point(b, side * edge), point(c, side * half), point(d, side * half)],
                          tint(colour, 0.28)))
    return convex(faces).at(x)


def lathe(rings, colours=STEEL, sides=10, at=(0, 0, 0), axis="y"):
    """Rings (radius, height along the axis), from the bottom up or from outside in, joined by flat facets and closed at
    both ends. One colour, or a list with one for each band; a band given as a pair of colours alternates."""
    angle = 2 * math.pi * (np.arange(sides + 1) + 0.5) / sides
    around = np.stack([np.sin(angle), np.zeros(sides + 1), np.cos(angle)], 1)
    points = [radius * around + (0, y, 0) for radius, y in rings]
    bands = colours if isinstance(colours, list) else [colours] * (len(rings) - 1)
    bands = [[rgb(c) for c in (band if isinstance(band, tuple) else (band, band))] for band in bands]
    corners, shades = [], []
    for band, below, above in zip(bands, points, points[1:]):
        for i in range(sides):
            corners += [(below[i], below[i + 1], above[i + 1]), (below[i], above[i + 1], above[i])]
            shades += [band[i % 2]] * 2
    for ring, band, order in ((points[0], bands[0], -1), (points[-1], bands[-1], 1)):
        for i in range(1, sides - 1):
            corners.append((ring[0], ring[i], ring[i + 1])[::order])
            shades.append(band[0])
    corners, shades = np.array(corners), np.array(shades)
    kept = np.linalg.norm(np.cross(corners[:, 1] - corners[:, 0], corners[:, 2] - corners[:, 0]), axis=1) > 1e-9
    turn = {"x": (0, 0, -90), "y": (0, 0, 0), "z": (90, 0, 0)}[axis]
    return Shape(corners[kept], shades[kept]).turned(*turn).at(*at)


def cylinder(radius, length, colour=STEEL, at=(0, 0, 0), axis="y", sides=8, bevel=0.0):
    """A drum centred on `at`; `bevel` chamfers its upper rim."""
    h = length / 2
    if not bevel:
        return lathe([(radius, -h), (radius, h)], colour, sides, at, axis)
    return lathe([(radius, -h), (radius, h - bevel), (radius - bevel, h), (0, h)], [colour, tint(colour, 0.28), colour],
                 sides, at, axis)


def bar(start, end, thick, colour=GUN, taper=1.0):
    """A square rod between two points, thinner at its end if `taper` is below 1."""
    start, end = np.asarray(start, float), np.asarray(end, float)
    length = np.linalg.norm(end - start)
    y = (end - start) / length
    x = np.cross(y, (0, 0, 1) if abs(y[2]) < 0.95 else (0, 1, 0))
    x /= np.linalg.norm(x)
    rod = box((thick, length, thick), colour=colour, bevel=0, top=(taper, taper))
    return Shape(rod.corners @ np.array([x, y, np.cross(x, y)]) + (start + end) / 2, rod.colours)


def patch(width, height, at, colour, side="front"):
    """A flat rectangle laid on a surface: two triangles for eyes, teeth, panels and paint."""
    x, y = width / 2, height / 2
    a, b, c, d = (-x, -y, 0), (x, -y, 0), (x, y, 0), (-x, y, 0)
    turn = {"front": (0, 0), "back": (0, 180), "top": (-90, 0), "left": (0, 90), "right": (0, -90)}[side]
    return Shape([(a, b, c), (a, c, d)], [rgb(colour)] * 2).turned(*turn).at(*at)


def picture(lines, dot, colours):
    """Lines of text as patches that face +Z, centred: each # is a dot of the first colour, each o one of the second."""
    runs = [(row, run) for row, line in enumerate(lines) for run in re.finditer("#+|o+", line)]
    return sum(
        patch(
            dot * len(run[0]),
            dot,
            (dot * (sum(run.span()) - len(lines[0])) / 2, dot * ((len(lines) - 1) / 2 - row), 0),
            colours["#o".index(run[0][0])],
        )
        for row, run in runs
    )


def lying(shape, y):
    """What faced +Z faces the sky from this height, upright for someone who drives up along +Z."""
    return shape.turned(x=-90, y=180).at(y=y)


def lump(radius, colour, at=(0, 0, 0), sides=7):
    """As round as things get here."""
    rings = [(0.45, -0.9), (1, -0.35), (1, 0.35), (0.45, 0.9)]
    return lathe([(r * radius, y * radius) for r, y in rings],
                 [tint(colour, -0.2), colour, tint(colour, 0.25)], sides, at)


def jolted(shape, amount, seed):
    """Shifts every point a little, so that what has grown looks grown."""
    points, index = np.unique(np.round(shape.corners.reshape(-1, 3), 4), axis=0, return_inverse=True)
    points = points + np.random.default_rng(seed).uniform(-amount, amount, points.shape)
    return Shape(points[index].reshape(-1, 3, 3), shape.colours)


def fixed(shape):
    return (0, 0, 0), shape


def plain(shape):
    """A model of one mesh."""
    return {"body": fixed(shape)}


def bounds_of(model):
    corners = np.concatenate([shape.corners + pivot for pivot, shape in model.values()])
    return corners.min((0, 1)), corners.max((0, 1))


def hung(shape, pivot=None):
    """A mesh that moves on its own: about `pivot`, or about its own centre, where the body of a lost part sits."""
    pivot = np.mean(shape.bounds(), 0) if pivot is None else np.asarray(pivot, float)
    return tuple(pivot), shape.at(*-pivot)
