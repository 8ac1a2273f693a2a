"""Icons and people: a handful of blocks each, back to front."""
import math

from kit import *

ICONS = {    # the paint, then blocks as for `carve`; None is the paint, a bare outline is a block in it
    "pause": (BONE, [box(0, 0, 11, 30), box(19, 0, 11, 30)]),
    "camera": (BONE, [box(12, 0, 16, 9), box(0, 6, 40, 27, 4), (INK, disc(20, 19, 8), 0)]),
    "close": (BONE, [path("0 5 5 0 15 10 25 0 30 5 20 15 30 25 25 30 15 20 5 30 0 25 10 15")]),
    "back": (BONE, [path("0 14 16 0 16 8 36 8 36 20 16 20 16 28")]),
    "up": (LEAF, [path("0 14 14 0 28 14 20 14 20 28 8 28 8 14")]),
    "tick": (LEAF, [path("0 14 6 8 13 15 28 0 34 6 13 27")]),
    "talk": (BONE, [path("3 0 37 0 40 4 40 22 37 25 21 25 10 35 11 25 3 25 0 22 0 4"),
                    *((INK, disc(x, 12.5, 3, 8), 0) for x in (10, 20, 30))]),
    "like": (BONE, [box(0, 14, 8, 20), path("11 15 18 0 23 0 25 4 23 12 35 12 38 16 35 32 31 34 11 34")]),
    "games": (BONE, [path("8 0 40 0 48 10 48 27 42 30 33 20 15 20 6 30 0 27 0 10"), (INK, box(9, 9, 10, 3), 0),
                     (INK, box(12.5, 5.5, 3, 10), 0), (INK, disc(35, 10, 3.2, 8), 0)]),
    "cup": (SUN, [path("0 4 7 4 7 0 31 0 31 4 38 4 36 15 22 24 22 31 29 34 29 38 9 38 9 34 16 31 16 24 2 15")]),
    "pump": (BONE, [box(0, 0, 20, 28), box(-3, 27, 26, 5), (INK, box(4, 5, 12, 8), 0),
                    path("20 14 25 14 25 24 28 24 28 8 22 3 24 0 32 7 32 28 21 28")]),
    "coin": (SUN, [disc(10, 10, 10), (mix(SUN, RUST, 0.5), disc(10, 10, 6), 0), (None, disc(10.5, 10.7, 5), 0)]),
    "star": (SUN, [[disc(0, 0, (10, 5.4)[i % 2], 10, 0)[i] for i in range(10)]]),
    "lock": (SUN, [(STEEL, path("4 14 4 6 9 0 23 0 28 6 28 14 22 14 22 8 20 6 12 6 10 8 10 14")),
                   (None, box(0, 13, 32, 24, 4), 7), (INK, disc(16, 23, 3.6, 8), 0), (INK, box(14.5, 23, 3, 8), 0)]),
    "arrow": (SUN, [(None, path("0 0 14 0 38 26 14 52 0 52 15 26"), 7)]),
    "steer": (STEEL, [(None, path("0 24 27 0 27 10 56 10 56 38 27 38 27 48"), 9),
                      *((IRON, box(x, 16, 4, 14), 0) for x in (31, 39, 47))]),
    "brake": (STEEL, [(None, path("2 0 56 0 58 20 55 42 3 42 0 20"), 9),
                      *((IRON, box(9, y, 40, 4), 0) for y in (7, 16, 25))]),
    "gas": (RUST, [(None, path("2 0 40 0 42 28 39 56 3 56 0 28"), 9),
                   *((mix(RUST, INK, 0.5), box(8, y, 26, 4), 0) for y in (7, 16, 25, 34))]),
    "machinegun": (OLIVE, [
        (IRON, box(112, 20, 44, 13)), (STEEL, box(150, 15, 20, 23, 4)), (IRON, box(84, 14, 40, 26)),
        *((INK, box(x, 21, 6, 12), 0) for x in (92, 103, 114)), (IRON, path("0 14 16 14 16 42 0 50")),
        (IRON, path("74 44 92 44 86 76 69 76")), box(22, 40, 44, 38, 5), (STEEL, box(12, 8, 80, 38, 6), 6),
        (IRON, box(36, -2, 34, 12)), (SUN, box(30, 56, 26, 7), 0)]),
    "shotgun": (WOOD, [
        (IRON, box(80, 6, 88, 14)), (STEEL, box(80, 18, 88, 15)), box(98, 27, 48, 20, 5),
        (IRON, path("56 38 68 38 64 54 54 54")), (IRON, box(158, -2, 10, 12)),
        (None, path("0 30 46 10 56 42 34 48 10 72 0 70"), 6), (STEEL, box(44, 4, 46, 36, 6), 6)]),
    "rocket": (OLIVE, [
        (RUST, path("126 6 148 -2 174 20 148 42 126 34"), 5), (IRON, path("74 34 92 34 86 64 70 64")),
        (IRON, box(42, 34, 16, 18)), (IRON, path("0 -4 28 4 28 36 0 44")), (None, box(24, 4, 106, 32), 6),
        (SUN, box(104, 7, 12, 23), 0), (STEEL, box(54, -10, 32, 17, 4))]),
    "electric": (OLIVE, [
        (STEEL, box(50, 22, 72, 20)), *((BRASS, box(x, 10, 13, 44, 4)) for x in (62, 82, 102)),
        (mix(POND, BONE, 0.45), disc(142, 32, 24), 5), (BONE, disc(139, 29, 10), 0), box(8, 46, 38, 24, 4),
        (IRON, box(0, 12, 58, 40, 6), 6)]),
    "cannon": (OLIVE, [
        (STEEL, box(80, 18, 74, 20), 4), (IRON, box(146, 12, 22, 32, 4)), (IRON, box(10, 56, 76, 14)),
        (None, path("12 14 30 0 72 0 94 18 94 46 82 60 8 60 0 46"), 8), (IRON, box(30, -10, 28, 14, 3))]),
    "ammo": (OLIVE, [
        *((RUST, [(x + 1, 22), (x + 5, 7), (x + 10, 0), (x + 15, 7), (x + 19, 22)]) for x in (0, 27, 54, 81)),
        *((BRASS, box(x, 20, 20, 44)) for x in (0, 27, 54, 81)), (None, box(-10, 44, 121, 38, 6), 7),
        (SUN, box(0, 55, 101, 7), 0)]),
    "engine": (RUST, [
        *((STEEL, box(x, 0, 22, 22, 3)) for x in (20, 46, 72)), (IRON, box(104, 42, 20, 16)),
        box(12, 16, 90, 24, 4), (STEEL, box(6, 34, 100, 44, 7), 7), (IRON, disc(28, 54, 15)),
        (SUN, disc(28, 54, 6, 8), 0), (IRON, box(54, 46, 42, 7), 0), (IRON, box(54, 58, 42, 7), 0)]),
    "fuel": (RUST, [
        (IRON, box(50, -8, 22, 18, 3)), (None, path("0 14 14 2 46 2 58 12 74 12 74 88 0 88"), 7),
        (mix(RUST, INK, 0.4), box(16, 10, 24, 8), 0),
        (mix(RUST, INK, 0.4), path("10 32 18 25 37 45 56 25 64 32 45 52 64 72 56 79 37 59 18 79 10 72 29 52"), 0)]),
    "durability": (RUST, [
        (STEEL, path("0 8 36 0 72 8 70 48 36 84 2 48"), 7), path("13 18 36 13 59 18 57.6 44 36 66 14.4 44"),
        *((SUN, [(20, y), (36, y + 9), (52, y), (52, y + 8), (36, y + 17), (20, y + 8)], 0) for y in (20, 35))]),
    "ranks": (SUN, [(STEEL, box(0, 18, 18, 24, 3)), (IRON, box(40, 25, 18, 17, 3)), box(18, 6, 24, 36, 3)]),
    "play": (BONE, [path("0 0 6 0 30 16 30 20 6 36 0 36")]),
    "way": (BONE, [path("0 8 18 8 18 0 24 0 44 19 44 23 24 42 18 42 18 34 0 34 8 21")]),
    "hand": (BONE, [
        box(40, 32, 12, 24, 4), box(28, 32, 14, 30, 4), (None, box(8, 20, 18, 68, 6), 5),
        (None, path("8 4 52 4 56 12 56 40 50 46 26 46 8 44"), 5), path("50 8 62 16 66 38 58 42 50 34"),
        (RUST, box(4, -16, 52, 22, 4), 5)]),
    "car": (RUST, [
        *((SOOT, box(x, y, 13, 20, 3)) for x in (-6, 41) for y in (8, 56)), (IRON, box(1, -5, 46, 12, 4)),
        (None, box(0, 0, 48, 86, 8), 6), (POND, path("8 30 40 30 37 40 11 40"), 0), (BONE, box(20, 2, 8, 24), 0),
        (mix(RUST, INK, 0.4), box(8, 60, 32, 18, 3), 0)]),
    "wheel": (SOOT, [
        (None, disc(22, 22, 22), 0), (STEEL, disc(22, 22, 13), 0), (SUN, path("18 10 26 10 25 19 19 19"), 0),
        *((IRON, disc(22 + 8.5 * math.sin(turn), 22 - 8.5 * math.cos(turn), 2.4, 6), 0) for turn in (1.8, 3.1, 4.4)),
        (INK, disc(22, 22, 4, 8), 0)]),
}


def icon(name, w, h=None, paint=None, mirrored=False, **edges):
    """`edges` may give another rim and drop than fit the size."""
    own, blocks = ICONS[name]
    blocks = [block if isinstance(block, tuple) else (None, block) for block in blocks]
    if mirrored:    # the blocks, not the picture: the light still comes from the left
        blocks = [(colour, [(-x, y) for x, y in points], *lip) for colour, points, *lip in blocks]
    rim = min(RIM, 1 + (h or w) / 40)
    return figure(w, h or w, *((colour or paint or own, *rest) for colour, *rest in blocks), **{"rim": rim, "drop": rim} | edges)


# --- people -----------------------------------------------------------------------------------------------------

SKIN = "#E0A274"    # that of the people in the world
PEOPLE = {    # shirt, hair, hat, whether there is a beard
    "mechanic": (POND, WOOD, RUST, False),
    "farmer": (OLIVE, IRON, SUN, True),
    "guard": (RUST, INK, None, False),
    "driver": (EMBER, BRASS, OLIVE, False),
    "cook": (BONE, SOOT, BONE, True),
    "scout": (LEAF, RUST, None, True),
}


def person(name, w, h=None):
    """Head and shoulders, built like the people in the world: a large head, a hat that tells who it is."""
    shirt, hair, hat, beard = PEOPLE[name]
    blocks = [
        (hair, box(19, 12, 62, 48, 8)), (shirt, path("0 116 5 92 24 80 76 80 95 92 100 116"), 6),
        (mix(SKIN, INK, 0.3), box(38, 66, 24, 18), 0), (SKIN, box(24, 20, 52, 56, 8), 6),
        (INK, box(35, 44, 7, 9), 0), (INK, box(58, 44, 7, 9), 0)]
    if beard:
        blocks += (hair, path("24 56 34 60 66 60 76 56 76 74 66 86 34 86 24 74"), 5), (INK, box(41, 67, 18, 4), 0)
    else:
        blocks += (hair, box(36, 60, 28, 6, 2), 0),
    if hat:
        blocks += (hat, path("24 4 34 -8 66 -8 76 4 78 24 22 24"), 5), (hat, box(12, 22, 76, 10, 3), 4)
    else:
        blocks += (hair, path("20 12 34 0 70 0 80 14 80 30 66 26 50 30 34 25 20 32"), 4),
    return figure(w, h or w, *blocks, drop=0, lip=4)


def portrait(name, size=128, face=CLAY):
    """Someone in a frame, cut off by its lower edge."""
    image, someone = plate(size, size, face, cut=14, dents=False), person(name, size - 24, size)
    place(image, someone.crop((0, 0, someone.width, round((size - 23) * S))), size / 2, 10, (0.5, 0))
    return image
