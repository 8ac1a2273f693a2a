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
    "games": (BONE, [*(box(x, y, 15, 15, 3) for x, y in ((0, 0), (19, 0), (0, 19))),
                     path("24 19 29 19 29 24 34 24 34 29 29 29 29 34 24 34 24 29 19 29 19 24 24 24")]),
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


def icon(name, w, h=None, paint=None, mirrored=False, turn=0, **edges):
    """`turn` is degrees, clockwise. `edges` may give another rim and drop than fit the size."""
    own, blocks = ICONS[name]
    blocks = [block if isinstance(block, tuple) else (None, block) for block in blocks]
    if mirrored:    # the blocks, not the picture: the light still comes from the left
        blocks = [(colour, [(-x, y) for x, y in points], *lip) for colour, points, *lip in blocks]
    if turn:
        cos, sin = math.cos(math.radians(turn)), math.sin(math.radians(turn))
        blocks = [(colour, [(x * cos - y * sin, x * sin + y * cos) for x, y in points], *lip)
                  for colour, points, *lip in blocks]
    rim = min(RIM, 1 + (h or w) / 40)
    return figure(w, h or w, *((colour or paint or own, *rest) for colour, *rest in blocks),
                  **{"rim": rim, "drop": rim} | edges)


# --- people -----------------------------------------------------------------------------------------------------

SKIN = "#E0A274"    # that of the people in the world
DARK_SKIN = mix(SKIN, WOOD, 0.9)
GREY = mix(STEEL, BONE, 0.5)
NAVY = mix(POND, INK, 0.5)


def both(colour, points, *lip):
    """A block on the left of the face, and its twin on the right."""
    return (colour, points, *lip), (colour, [(100 - x, y) for x, y in points], *lip)


def mouth(corners="40 63 60 63 56 69 44 69"):
    return mix(RUST, INK, 0.6), path(corners), 0


PEOPLE = {    # skin, shirt, hair, then the blocks that tell who it is
    "survivor": (SKIN, BONE, mix(WOOD, INK, 0.4), [    # Vince, the courier
        *both(EMBER, path("2 116 6 91 26 80 36 80 42 116"), 4), *both(BONE, box(7, 98, 31, 5), 0), mouth(),
        (mix(SUN, BONE, 0.3), path("26 2 34 -6 66 -6 74 2 77 26 23 26"), 5), (EMBER, box(24, 15, 52, 8), 0),
        (mix(SUN, BONE, 0.3), box(3, 23, 94, 10, 4), 4)]),
    "mechanic": (SKIN, POND, WOOD, [    # Greg
        *both(NAVY, box(24, 80, 10, 36), 0),
        (STEEL, path("68 92 72 87 72 93 78 93 78 87 82 92 78 100 78 116 72 116 72 100"), 2),
        (WOOD, path("33 69 37 59 63 59 67 69 58 66 42 66"), 0), (mix(SKIN, INK, 0.3), box(27, 54, 9, 4), 0),
        (RUST, path("24 4 34 -6 66 -6 76 4 78 26 22 26"), 5), (BONE, box(42, 5, 16, 11, 3), 0),
        (RUST, box(20, 24, 72, 10, 3), 4)]),
    "farmer": (SKIN, RUST, BRASS, [    # Nell
        *both(OLIVE, box(31, 80, 8, 20), 0), (OLIVE, box(29, 94, 42, 22), 3), *both(BRASS, box(11, 52, 14, 40, 6), 4),
        *both(mix(SKIN, RUST, 0.4), box(28, 56, 9, 6, 2), 0), mouth("41 61 59 61 55 69 45 69"),
        (BRASS, path("22 22 78 22 78 40 60 34 50 28 40 34 22 40"), 3),
        (LEAF, path("68 6 76 -6 86 -2 80 8 92 10 88 20 76 16"), 3),
        (LEAF, path("17 30 20 12 34 2 66 2 80 12 83 30 66 23 34 23"), 5),
        *((BONE, disc(x, y, 2.6, 6), 0) for x, y in ((32, 13), (50, 9), (67, 14)))]),
    "doctor": (DARK_SKIN, BONE, GREY, [    # Doc Ida
        (POND, path("38 82 62 82 50 104"), 0), (IRON, path("28 80 33 80 33 100 28 100"), 0),
        (STEEL, disc(30.5, 100, 6, 8), 2),
        *both(BONE, box(29, 40, 19, 16, 4), 0), *both(INK, box(36, 44, 7, 9), 0), (BONE, box(47, 45, 6, 3), 0),
        mouth("42 64 58 64 56 68 44 68"),
        (GREY, disc(50, 3, 13, 8), 4), (GREY, path("19 38 20 18 34 8 66 8 80 18 81 38 66 31 34 31"), 4),
        (IRON, box(20, 20, 60, 6), 0), (STEEL, disc(62, 21, 10), 3), (BONE, disc(62, 20, 4, 8), 0)]),
    "soldier": (DARK_SKIN, OLIVE, INK, [    # Sergeant Boon
        *((SUN, [(66, y), (76, y + 5), (86, y), (86, y + 4), (76, y + 9), (66, y + 4)], 0) for y in (89, 96)),
        *both(INK, path("31 39 46 42 46 45 31 43"), 0), (INK, path("32 66 36 58 64 58 68 66"), 0),
        (OLIVE, path("14 30 18 10 34 -4 66 -4 82 10 86 30"), 6), (mix(OLIVE, INK, 0.25), box(9, 27, 82, 9, 3), 3),
        (BONE, [disc(50, 13, (9, 4.4)[i % 2], 10, 0)[i] for i in range(10)], 0)]),
    "mrx": (SKIN, SUN, GREY, [    # the keeper of the lighthouse
        (BONE, path("22 52 33 58 67 58 78 52 78 78 64 96 50 102 36 96 22 78"), 5), (INK, box(42, 67, 16, 4), 0),
        *both(BONE, box(30, 37, 16, 6, 2), 0), (mix(SKIN, RUST, 0.35), box(44, 51, 12, 10, 3), 0),
        (NAVY, path("14 6 28 -4 72 -4 86 6 78 26 22 26"), 5), (SOOT, box(19, 24, 62, 10, 4), 3),
        (SUN, path("41 6 44 3 50 9 56 3 59 6 53 12 59 18 56 21 50 15 44 21 41 18 47 12"), 0)]),
}


def person(name, w, h=None):
    """Head and shoulders, built like the people in the world: a large head, a hat that tells who it is."""
    skin, shirt, hair, own = PEOPLE[name]
    return figure(w, h or w, (hair, box(19, 12, 62, 48, 8)), (shirt, path("0 116 5 92 24 80 76 80 95 92 100 116"), 6),
                  (mix(skin, INK, 0.3), box(38, 66, 24, 18), 0), (skin, box(24, 20, 52, 56, 8), 6),
                  *both(INK, box(35, 44, 7, 9), 0), *own, drop=0, lip=4)


def portrait(name, size=128, face=CLAY):
    """Someone in a frame, cut off by its lower edge."""
    image, someone = plate(size, size, face, cut=14, dents=False), person(name, size - 24, size)
    place(image, someone.crop((0, 0, someone.width, round((size - 23) * S))), size / 2, 10, (0.5, 0))
    return image
