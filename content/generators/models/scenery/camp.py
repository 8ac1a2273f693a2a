"""What stands in the camps, in Greg's yard and behind the menu. These are seen from the side, and from close by."""

from bodies import block, loose, trunk
from clips import PEOPLE_CLIPS
from entry import Figure, Model, props
from people import mrx, placed_alike
from shapes import *


def armchair():
    plush = "#8f4a5c"
    chair = box((1.3, 0.42, 1.2), (0, 0.37, 0), tint(plush, -0.15), 0.06)
    chair += box((0.86, 0.2, 0.95), (0, 0.66, 0.12), tint(plush, 0.1), 0.08)
    chair += box((1.2, 1.15, 0.32), (0, 1.05, -0.5), plush, 0.12, lean=-0.15)
    chair += box((0.26, 0.5, 1.15), (0.58, 0.78, 0.02), plush, 0.1).paired()
    chair += box((0.55, 0.3, 0.36), (0, 1.5, -0.62), BONE, 0.05)
    chair += sum(box((0.14, 0.16, 0.14), (0.52, 0.08, z), WOOD, 0).paired() for z in (-0.48, 0.48))
    return plain(chair)


def awning():
    """Striped like the water tower's parasol, over a rug."""
    cloth = sum(box((0.7, 0.08, 4.2), (0.7 * i - 2.1, 0, 0), (TEAL, BONE)[i % 2], 0.02)
                for i in range(7)).turned(x=7).at(y=3.1)
    cloth += sum(box((0.7, 0.34, 0.06), (0.7 * i - 2.1, 2.68, 2.08), (TEAL, BONE)[i % 2], 0) for i in range(7))
    poles = bar((2.35, 0, 1.95), (2.3, 2.85, 1.95), 0.12, WOOD).paired()
    poles += bar((2.35, 0, -1.95), (2.3, 3.3, -1.95), 0.12, WOOD).paired()
    rug = box((3.6, 0.05, 2.8), (0, 0.03, 0.1), CLAY, 0)
    rug += box((3.0, 0.05, 2.2), (0, 0.04, 0.1), tint(MUSTARD, -0.15), 0)
    return plain(cloth + poles + rug)


def bulb_box():
    """The parcel, unpacked for the evening."""
    case = sum(box((1.3, 0.3, 1.3), (0, 0.15 + 0.3 * i, 0), tint(PLANK, (0, 0.12, -0.06)[i]), 0.03) for i in range(3))
    case += box((1.1, 0.1, 1.1), (0, 0.92, 0), STRAW, 0.04)
    case += box((1.3, 1.3, 0.08), (0, 0, 0), PLANK, 0.03).turned(x=14).at(0, 0.63, -0.85)
    case += sum(patch(0.8, 0.26, (0, 0.46, 0.655), EMBER).turned(y=side) for side in (0, 90, 270))
    glass = [(0.2, 1.15), (0.24, 1.3), (0.46, 1.6), (0.5, 1.85), (0.38, 2.1), (0.14, 2.22)]
    return plain(case + cylinder(0.22, 0.24, BRASS, (0, 1.05, 0)) + lathe(glass, LAMP, 10))


def campfire():
    stones = sum(box((0.42, 0.26, 0.32), (0, 0.12, 0.72), tint(STONE, 0.1 * (i % 3 - 1)), 0.08).turned(y=40 * i)
                 for i in range(9))
    logs = sum(bar((0, 0.05, 0.52), (0, 0.45, 0.05), 0.17, tint(WOOD, -0.3)).turned(y=72 * i) for i in range(5))
    tripod = sum(bar((0, 0, 0.95), (0, 1.8, 0), 0.07).turned(y=120 * i + 20) for i in range(3))
    kettle = bar((0, 1.3, 0), (0, 1.8, 0), 0.04) + lathe([(0.24, 0.98), (0.28, 1.12), (0.14, 1.32)], TEAL, 8)
    flames = box((0.42, 0.55, 0.42), (0, 0.45, 0), FIRE, 0, top=(0.3, 0.3))
    flames += box((0.2, 0.4, 0.2), (0.18, 0.42, 0.14), LAMP, 0, top=(0.2, 0.2))
    return {"body": fixed(stones + logs + tripod + kettle), "Flames": fixed(flames)}


def tyres():
    profile = [(0.3, 0), (0.52, 0), (0.58, 0.08), (0.58, 0.28), (0.52, 0.36), (0.32, 0.36), (0.3, 0.2), (0, 0.2)]
    tyre = lathe(profile, [INK, INK, tint(INK, 0.08), tint(INK, 0.22), tint(INK, 0.14), SHADE, SHADE], 10)
    return plain(sum(tyre.at(*at) for at in ((0.5, 0, 0), (0.56, 0.36, 0.05), (0.45, 0.72, -0.03), (-0.62, 0, 0.2))))


def pole():
    """The wires are long gone."""
    wood = bar((0, -0.3, 0), (0.1, 8, 0), 0.3, WOOD, 0.7)
    for y, reach in (7.3, 1.2), (6.4, 0.85):
        wood += box((2 * reach, 0.16, 0.16), (0.09, y, 0.16), PLANK, 0.03)
        wood += box((0.14, 0.24, 0.14), (reach - 0.15, y + 0.2, 0.16), BONE, 0.03).paired().at(0.09)
    return plain(wood)


def wind_pump():
    legs = sum(bar((1.1, 0, 1.1), (0.15, 7.6, 0.15), 0.18, WOOD).turned(y=90 * i) for i in range(4))
    legs += sum(bar((-0.7, 3.2, 0.7), (0.7, 3.2, 0.7), 0.14, WOOD).turned(y=90 * i) for i in range(4))
    head = bar((0, 7.7, 0.8), (0, 7.7, -1.6), 0.22) + box((0.08, 1.1, 1.3), (0, 7.7, -2), EMBER, 0.03)
    blades = sum(box((0.3, 1.5, 0.06), (0, 1.1, 0), (BONE, SLATE)[i % 2], 0, top=(2.4, 1)).turned(z=36 * i)
                 for i in range(10))
    return {"body": fixed(legs + head),
            "wheel": hung((blades + cylinder(0.4, 0.2, RUST, axis="z")).at(0, 7.7, 0.8), (0, 7.7, 0.8))}


def freight(colour):
    """A shipping container."""
    hull = box((2.6, 2.7, 6.4), (0, 1.35, 0), colour, 0.07)
    hull += sum(box((2.74, 2.3, 0.26), (0, 1.35, 0.6 * i - 2.7), tint(colour, -0.3 if i == 7 else 0.1), 0.04)
                for i in range(10))
    locks = sum(bar((x, 0.15, 3.24), (x, 2.55, 3.24), 0.08, STEEL).paired() for x in (0.25, 0.8))
    return plain(hull + locks)


def garage():
    """Greg's. One door is stuck half open, and the spanner on the roof says what he does."""
    house = box((15, 5, 8), (0, 2.5, 0), LIME, 0.08) + box((15.1, 1.1, 8.1), (0, 0.55, 0), tint(TEAL, -0.2), 0.04)
    house += sum(box((1.6, 0.22, 9.2), (1.6 * i - 7.2, 5.15, 0.2), RUST if i in (2, 7) else tint(SLATE, 0.15 * (i % 2)),
                     0.05) for i in range(10))
    for x, slats in (-4.6, 8), (0.6, 3):
        house += box((4.6, 4.2, 0.2), (x, 2.1, 4.05), BONE, 0.04) + patch(4.1, 3.9, (x, 1.95, 4.16), SHADE)
        house += sum(box((4.1, 0.47, 0.1), (x, 3.66 - 0.485 * i, 4.2), tint(EMBER, -0.1 - 0.1 * (i % 2)), 0.04)
                     for i in range(slats))
    house += box((2.9, 1.8, 0.2), (5.3, 2.6, 4.05), BONE, 0.04)
    house += patch(1.2, 1.4, (0.65, 2.6, 4.16), GLASS).paired().at(5.3)
    board = box((7, 2, 0.2), (0, 0, 0), INK, 0.05) + patch(6.7, 1.7, (0, 0, 0.11), MUSTARD)
    board += box((3.8, 0.42, 0.14), (0, 0, 0.16), INK, 0)
    jaw = box((0.5, 1.2, 0.14), (2.05, 0, 0.16), INK, 0)
    jaw += sum(box((0.7, 0.36, 0.14), (2.6, y, 0.16), INK, 0) for y in (-0.42, 0.42))
    legs = bar((2.6, -1.6, -0.2), (2.6, 0.6, -0.2), 0.18).paired()
    return plain(house + (board + jaw.paired() + legs).turned(z=3).at(-1.5, 6.6, 3.6))


def lighthouse():
    """Dark, until the parcel comes."""
    heights = 1.6, 5, 8.4, 11.8, 15.2, 18
    shaft = lathe([(3.1 - 0.065 * y, y) for y in heights], [BONE, EMBER, BONE, EMBER, BONE], 10)
    foot = lathe([(4.4, -2), (4.1, 1.3), (3.8, 1.6), (0, 1.6)], [STONE, tint(STONE, 0.28), STONE], 10)
    gallery = lathe([(1.9, 17.3), (2.9, 18), (2.9, 18.3), (0, 18.3)], GUN, 10)
    for i in range(10):
        gallery += (bar((0.85, 18.3, 2.6), (0.85, 19.3, 2.6), 0.12)
                    + bar((-0.85, 19.3, 2.6), (0.85, 19.3, 2.6), 0.12)).turned(y=36 * i)
        gallery += bar((0.48, 18.3, 1.48), (0.48, 21, 1.48), 0.14, BONE).turned(y=36 * i)
    lantern = cylinder(1.5, 2.7, GLASS, (0, 19.65, 0), sides=10)
    lantern += lathe([(2.1, 21), (2.1, 21.2), (0.25, 22.8), (0.1, 23.8)], EMBER, 10)
    openings = box((1.3, 2.2, 0.5), (0, 2.7, 2.7), tint(TEAL, -0.2), 0.06)
    openings += sum(box((0.7, 1.1, 0.4), (0, y, 2.85 - 0.065 * y), GLASS, 0.04) for y in (6.7, 10.1, 13.5))
    return plain(foot + shaft + gallery + lantern + openings)


def boat():
    """It lists, afloat or stranded."""

    def deck(y, half, bow):
        return [(half, y, -3.4), (half, y, 1.4), (0, y, bow), (-half, y, 1.4), (-half, y, -3.4)]

    def planked(below, above, colour):
        sides = [[below[i - 1], below[i], above[i], above[i - 1]] for i in range(len(below))]
        return convex([(loop, colour) for loop in (below, above, *sides)])

    hull = planked(deck(-0.5, 0.8, 3.2), deck(0.5, 1.35, 3.9), RUST)
    hull += planked(deck(0.5, 1.35, 3.9), deck(1.3, 1.55, 4.4), TEAL)
    cabin = box((1.9, 1.5, 2), (0, 2.05, -1.4), BONE, 0.06) + box((1.96, 0.5, 1.6), (0, 2.3, -1.16), GLASS, 0)
    cabin += box((2.2, 0.16, 2.4), (0, 2.86, -1.35), CLAY, 0.05) + box((2.5, 0.08, 4.6), (0, 1.32, -0.9), PLANK, 0)
    mast = bar((0, 1.3, 1.2), (0, 5.4, 1.1), 0.16, WOOD) + bar((-0.9, 4.4, 1.1), (0.9, 4.4, 1.1), 0.1, WOOD)
    return plain((hull + cabin + mast).turned(z=9))


def seated(clip):
    """The same gesture, on a bench."""
    seconds, poses = clip
    legs = {"l_leg": (-80, 0, 0), "r_leg": (-80, 0, 0), "hop": 0}
    return seconds, {time: pose | legs for time, pose in poses.items()}


MODELS = {
    "models/Npc/mrx_seated": Figure(
        lambda: placed_alike(mrx()), {name: seated(clip) for name, clip in PEOPLE_CLIPS.items()}, "anim_seated.json"
    ),
    **props(armchair, bulb_box, campfire, tyres, body=loose(40)),
    "models/props/boat": Model(boat, loose(300, "wood")),
    "models/props/garage": Model(garage, block()),
    "models/props/awning": Model(awning),
    "models/props/pole": Model(pole, trunk(0.4)),
    "models/props/wind_pump": Model(wind_pump, trunk(2)),
    "models/props/lighthouse": Model(lighthouse, block(0, "stone", 0.8)),
    "models/props/freight_red": Model(lambda: freight(RUST), block(0, "metal")),
    "models/props/freight_blue": Model(lambda: freight(PETROL), block(0, "metal")),
}
