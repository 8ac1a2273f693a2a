"""Buildings and land, the origin on the ground. Walls are dull, roofs tell what it is: the player sees little else."""

import math

import numpy as np
from shapes import *
from things import HELP, WALKER
from voxels import packed


def house_cells(walls=LIME, roof=CLAY, message=HELP):
    """Voxels of a farmhouse, ridge along x, door towards +Z. Tones change by board and by tile row, never by voxel."""
    random = np.random.default_rng(5)
    cells = np.zeros((32, 24, 32), int)

    def fill(x, y, z, colour):
        cells[slice(*x), slice(*y), slice(*z)] = 0 if colour is None else packed(colour)

    for y in range(24):
        fill((3, 29), (y, y + 1), (5, 26), tint(walls, (0.12, -0.06, 0.04, -0.12)[y // 2 % 4]))
    for x in (3, 28):
        for z in (5, 25):
            fill((x, x + 1), (0, 12), (z, z + 1), BONE)
        fill((x, x + 1), (3, 10), (11, 20), BONE)
        fill((x, x + 1), (4, 9), (12, 19), GLASS)
    fill((4, 28), (2, 11), (6, 25), None)
    fill((4, 28), (11, 24), (6, 25), WOOD)  # a full loft saves a thousand faces that nobody sees
    for x in (6, 21):
        for z, outside in ((25, 26), (5, 4)):
            fill((x - 1, x + 6), (3, 10), (z, z + 1), BONE)
            fill((x, x + 5), (4, 9), (z, z + 1), GLASS)
            if (x > 9) == (z > 9):  # two windows are boarded up
                fill((x - 2, x + 7), (4, 6), (outside, outside + 1), PLANK)
                fill((x - 1, x + 6), (7, 9), (outside, outside + 1), WOOD)
    fill((10, 22), (0, 2), (26, 31), PLANK)
    fill((12, 20), (2, 10), (25, 26), BONE)
    fill((13, 19), (2, 9), (25, 26), INK)
    for x in (10, 21):
        fill((x, x + 1), (2, 10), (30, 31), BONE)

    top = [11 + round((13 - abs(z - 15)) * 0.85) for z in range(32)]
    for z in range(2, 29):
        cells[:, top[z] + 1 :, z] = 0
        written = message and 17 <= z <= 25  # stripes would cut the letters up
        fill((1, 31), (top[z] - 1, top[z] + 1), (z, z + 1), tint(roof, -0.2 if written else (0.16, -0.08, 0.06, -0.14)[z % 4]))
        for x in random.integers(2, 27, 0 if 17 <= z <= 25 else 2):  # slipped tiles
            fill((x, x + 3), (top[z], top[z] + 1), (z, z + 1), tint(roof, random.choice((-0.3, 0.34))))
        for x in (1, 30):
            fill((x, x + 1), (top[z] - 1, top[z] + 1), (z, z + 1), BONE)
    fill((9, 23), (10, 12), (27, 32), tint(roof, -0.1))
    # Somebody painted the front slope; a tarpaulin mends the other.
    for z, line in enumerate(message, 18):
        for x, mark in enumerate(line, 3):
            if mark == "#":
                fill((x, x + 1), (top[z] - 1, top[z] + 1), (z, z + 1), "#fff1d0")
    for z in range(5, 12):
        fill((6, 15), (top[z], top[z] + 2), (z, z + 1), tint("#3f83a6", 0.15 if z % 2 else 0))
    for y in range(12, 24):
        fill((22, 26), (y, y + 1), (9, 12), tint(RUST, 0.15 if y % 2 else -0.1))
    fill((23, 25), (22, 24), (10, 11), INK)
    return cells


def barn():
    """One can drive in: then "Barn_Top" dissolves and shows the hay."""

    def boards(length, count):
        """A wall along x, its foot on the ground, in uneven reds."""
        step = length / count
        tones = (0.06, -0.12, 0.12, -0.04, -0.18)
        return sum(box((step, 3.4, 0.2), (step * (i + 0.5) - length / 2, 1.7, 0), tint(BARN, tones[i % 5]), 0) for i in range(count))

    door = box((1.8, 3.1, 0.14), (0, 1.6, 0), tint(BARN, -0.15), 0)
    for start, end in (((-0.8, 0.2), (0.8, 3.0)), ((0.8, 0.2), (-0.8, 3.0)), ((-0.9, 0.15), (0.9, 0.15)), ((-0.9, 3.05), (0.9, 3.05))):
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
    inside += sum(box((1.5, 0.8, 0.9), (x, y, z), tint("#d9b04a", s), 0.08) for x, y, z, s in hay)

    top = 0
    for (xa, ya), (xb, yb), rusty in (((4.6, 3.1), (2.9, 5.0), (1, 6)), ((3.0, 4.9), (0, 6.2), (4,))):
        slope, length = math.degrees(math.atan2(yb - ya, xa - xb)), math.hypot(xa - xb, yb - ya)
        for i in range(8):  # sheets of tin along the roof
            tin = RUST if i in rusty else tint("#8b9a96", (0.2, 0.02)[i % 2])
            plate = box((length, 0.16, 1.52), colour=tin, bevel=0.04).turned(z=-slope)
            top += plate.at((xa + xb) / 2, (ya + yb) / 2 + 0.1, (i - 3.5) * 1.52)
    gable = convex([([(4, 3.4, z), (2.8, 4.9, z), (0, 6.1, z), (-2.8, 4.9, z), (-4, 3.4, z)], BARN) for z in (-0.1, 0.1)])
    trim = bar((4.1, 3.4, 5.66), (2.85, 4.95, 5.66), 0.22, BONE) + bar((2.85, 4.95, 5.66), (0, 6.15, 5.66), 0.22, BONE)
    ends = trim.paired() + trim.paired().turned(y=180) + gable.at(0, 0, 5.5) + gable.at(0, 0, -5.5)
    ends += (
        box((1.5, 1.4, 0.1), (0, 4.5, 5.64), BONE, 0) + patch(1.2, 1.1, (0, 4.5, 5.7), INK) + bar((0, 5.5, 5.4), (0, 5.5, 6.9), 0.16, WOOD)
    )
    ridge = box((0.5, 0.2, 12.3), (0, 6.34, 0), BONE, 0.06)
    return {"Barn": fixed(side.paired() + boards(8, 9).at(0, 0, -5.5) + inside), "Barn_Top": fixed(top.paired() + ridge + ends)}


def water_tower():
    """A landmark: the only parasol of its size."""
    frame = box((4.0, 0.24, 4.0), (0, 4.66, 0), PLANK, 0.06) + bar((1.95, 5.4, -1.95), (1.95, 5.4, 1.95), 0.1, WOOD).paired()
    for z in (1.9, -1.9):
        frame += bar((1.9, 0, z), (1.25, 4.6, z * 0.66), 0.28, WOOD).paired()
        frame += bar((1.75, 1.4, z * 0.94), (1.45, 3.6, -z * 0.76), 0.12).paired()
        frame += bar((1.95, 4.7, z), (1.95, 5.4, z), 0.12, WOOD).paired()
    frame += sum(bar((-1.62, 2.2, 1.62), (1.62, 2.2, 1.62), 0.18, WOOD).turned(y=angle) for angle in (0, 90, 180, 270))
    staves = (tint(SLATE, 0.12), tint(SLATE, -0.06))
    rings = [(1.6, 4.8), (1.6, 5.3), (1.66, 5.3), (1.66, 5.5), (1.6, 5.5), (1.6, 6.7), (1.66, 6.7), (1.66, 6.9), (1.6, 6.9), (1.6, 7.4)]
    tun = lathe(rings, [staves, RUST, RUST, RUST, staves, RUST, RUST, RUST, staves], 12)
    parasol = lathe([(1.95, 7.3), (1.95, 7.42), (0.3, 8.5), (0.16, 8.5), (0.16, 8.8)], [BONE, (EMBER, "#f6e3b8"), EMBER, BONE], 12)
    ladder = bar((0.25, 0, 2.3), (0.25, 7.2, 1.75), 0.09).paired()
    ladder += sum(bar((-0.25, y, 2.3 - 0.076 * y), (0.25, y, 2.3 - 0.076 * y), 0.08) for y in np.arange(0.6, 7, 0.8))
    return {"body": fixed(frame + tun + parasol + ladder)}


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
    leaf += sum(box((0.7, 0.34, 0.5), (0.7 * (i - 4.5), 2.6, 0), (MUSTARD, INK)[i % 2], 0.04) for i in range(10))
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


def fence():
    """Four metres, the origin in the middle; one board has gone to the stove."""
    posts = box((0.24, 1.5, 0.24), (1.9, 0.75, 0), WOOD, 0.04) + box((0.24, 1.4, 0.24), (-0.1, 0.7, 0), WOOD, 0.04)
    rails = sum(bar((-2, y, 0.08), (2, y + 0.05, 0.08), 0.13, tint(WOOD, 0.1)) for y in (0.45, 1.0))
    boards = 0
    for x, height, lean in (
        (-1.7, 1.3, 2),
        (-1.24, 1.15, -3),
        (-0.76, 1.35, 1),
        (-0.3, 1.2, 4),
        (0.66, 1.3, -2),
        (1.14, 1.05, 3),
        (1.6, 1.3, -1),
    ):
        boards += box((0.34, height, 0.08), (x, height / 2 + 0.1, 0.18), tint(PLANK, 0.05 * lean), 0.05, (0.7, 1)).turned(z=lean)
    return {"body": fixed(posts + rails + boards)}


def wreck():
    """Burnt out, robbed of its wheels, and already a flower pot."""
    rust, soot = "#9a5a34", "#3a302e"
    body = (
        wedge([(-2.1, 0.2), (2.0, 0.2), (2.1, 0.5), (2.0, 0.86), (-2.0, 0.9), (-2.15, 0.6)], 1.7, rust, 0.09)
        + wedge([(-1.3, 0.85), (0.9, 0.85), (0.35, 1.4), (-0.95, 1.42)], 1.42, soot, 0)
        + box((1.34, 0.09, 1.24), (0, 1.43, -0.3), tint(rust, -0.25), 0.04)
        + bar((0.68, 0.88, 0.9), (0.66, 1.42, 0.32), 0.1, rust).paired()
        + bar((0.68, 0.88, -1.3), (0.66, 1.42, -0.92), 0.14, rust).paired()
        + patch(1.2, 0.8, (0, 0.885, 1.4), soot, "top")
        + patch(0.7, 0.5, (0.3, 0.915, -1.65), soot, "top")
        + box((1.4, 0.07, 1.0), (0, 0.5, 0), tint(rust, 0.15), 0.03).turned(x=-62).at(0, 0.74, 0.74)
        + sum(cylinder(0.42, 0.05, soot, (0.855, 0.36, z), "x") for z in (1.3, -1.3)).paired()
        + cylinder(0.3, 0.2, tint(RUST, 0.1), (0.88, 0.32, 1.3), "x")
    )
    for x, z, height, tone in ((0.2, 1.3, 0.7, 0.1), (-0.15, 1.5, 0.9, 0), (0.36, 1.6, 0.5, 0.2), (-0.4, 1.25, 0.5, -0.1)):
        body += box((0.14, height, 0.14), (x, 0.9 + height / 2, z), tint(LEAF, tone), 0.03, (0.3, 0.3))
    return {"body": fixed(body.turned(x=1.5, z=-3))}


def sign():
    """Zombie crossing. The game writes on the small plate."""
    board = box((1.7, 1.7, 0.1), colour=INK, bevel=0.03) + patch(1.56, 1.56, (0, 0, 0.052), MUSTARD)
    board += picture(WALKER, 0.115, [INK]).at(z=0.06)
    board += box((1.7, 0.5, 0.08), (0, -1.2, 0), BONE, 0.03) + bar((0.6, -2.3, -0.1), (0.6, 0.7, -0.1), 0.13, WOOD).paired()
    text = patch(1.6, 0.4, (0, -1.2, 0.045), tint(BONE, 0.3))
    return {"body": fixed(board.turned(x=-14).at(y=2.15)), "text": fixed(text.turned(x=-14).at(y=2.15))}


def rock(seed, width, height):
    """Faceted boulder with a child, bleached on top, earth-coloured at its foot."""
    big = lathe([(0.46, -0.1), (0.56, 0.2), (0.46, 0.62), (0.22, 0.86)], [tint(STONE, -0.25), STONE, tint(STONE, 0.2)], 7)
    small = lathe([(0.26, -0.1), (0.3, 0.16), (0.16, 0.4)], [STONE, tint(STONE, 0.15)], 6)
    return {"body": fixed((jolted(big, 0.09, seed) + jolted(small, 0.06, seed + 1).at(0.52, 0, 0.22)).scaled(width, height, width * 0.85))}


def acacia():
    """Flat crowns: shade to rest in, seen from above as three islands."""
    tree = bar((0, -0.1, 0), (0.15, 1.6, 0.1), 0.42, WOOD)
    crowns = (1.2, 3.2, 0.6, 1.75, LEAF), (-1.15, 3.6, -0.1, 1.9, tint(LEAF, 0.08)), (0.35, 3.7, -1.4, 1.5, DRY)
    for seed, (x, y, z, radius, colour) in enumerate(crowns, 1):
        tree += bar((0.12, 1.5, 0.1), (x, y + 0.1, z), 0.28, tint(WOOD, 0.05), 0.7)
        crown = lathe([(0.5, -0.1), (1.0, 0.12), (0.86, 0.42), (0.4, 0.62)], [tint(colour, -0.35), colour, tint(colour, 0.2)], 9)
        tree += jolted(crown, 0.05, seed).scaled(radius, radius * 0.8, radius).at(x, y, z)
    return {"body": fixed(tree)}


def pine(snowy=False):
    """Stacked skirts, a dark star from above."""
    tree = cylinder(0.24, 1.6, WOOD, (0, 0.7, 0), sides=6)
    for i, (radius, height, y) in enumerate(((1.75, 1.5, 0.7), (1.45, 1.4, 1.8), (1.1, 1.3, 2.9), (0.72, 1.5, 3.9))):
        sides = (tint(PINE, 0.06 * i), tint(PINE, 0.06 * i - 0.16))
        rings = [(0.3, 0.1), (radius, 0), (radius * 0.3, height), (0.05, height * 1.2)]
        skirt = lathe(rings, [tint(PINE, -0.4), sides, tint(PINE, 0.3)], 8)
        if snowy:
            skirt += lathe(
                [(radius * 0.82, height * 0.34), (radius * 0.34, height * 1.04), (0.06, height * 1.26)],
                [(SNOW, tint(SNOW, -0.08)), SNOW],
                8,
            )
        tree += jolted(skirt, 0.08, i).turned(y=i * 25).at(y=y)
    return {"body": fixed(tree)}


def dead_tree():
    """Bleached bones of a tree, with the swing still hanging."""
    bark = "#bfa98a"

    def branch(foot, way, length, thick, forks, seed):
        random = np.random.default_rng(seed)
        way = np.array(way) / np.linalg.norm(way)
        tip = foot + way * length
        limb = bar(foot, tip, thick, tint(bark, random.uniform(-0.15, 0.12)), 0.6)
        for i in range(2 if forks else 0):
            side = rotation(0, random.uniform(0, 90) + 180 * i) @ (0.75, 0.25, 0)
            limb += branch(tip - way * thick * 0.3, way + side, length * random.uniform(0.6, 0.8), thick * 0.58, forks - 1, seed * 2 + i)
        return limb

    tree = bar((0, -0.1, 0), (0, 1.75, 0), 0.56, bark, 0.72)
    for way, seed in (((0.9, 1.1, 0.3), 3), ((-0.9, 0.8, 0.2), 5), ((0.1, 1.0, -0.9), 9)):
        tree += branch(np.array((0, 1.5, 0)), way, 1.5, 0.3, 2, seed)
    rings = [(0.24, -0.13), (0.44, -0.13), (0.46, 0), (0.44, 0.13), (0.24, 0.13), (0.24, -0.13)]
    swing = lathe(rings, [INK, tint(INK, 0.06), tint(INK, 0.12), tint(INK, 0.16), INK], 10, (-1.25, 0.8, 0.25), "z")
    swing += bar((-1.25, 2.5, 0.25), (-1.25, 1.2, 0.25), 0.06, INK)
    return {"body": fixed(tree + swing)}


def tuft():
    """Dry grass: a star of single triangles that all face the sky, so they catch the sun as the ground does."""
    random = np.random.default_rng(1)
    blades = 0
    for i in range(7):
        blade = [(0.13, 0.02, 0.06), (-0.13, 0.02, 0.06), (0, random.uniform(0.3, 0.5), random.uniform(0.4, 0.75))]
        blades += Shape([blade], [tint((LEAF, DRY, "#c9b35e")[i % 3], 0.12)]).turned(y=52 * i + random.uniform(-14, 14))
    return {"body": fixed(blades)}
