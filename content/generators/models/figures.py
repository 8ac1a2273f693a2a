"""Figures: six stiff limbs, big heads and hands. A zombie is one hue from head to foot."""

import math

import numpy as np
from shapes import *


def figure(
    skin="#8fae62",
    shirt="#d8cba4",
    trousers="#4d5a6b",
    hair="#4a3b33",
    shoe="#3b2d28",
    leg=0.54,
    thigh=0.27,  # thickness
    torso=(0.86, 0.74, 0.5),  # width, height, depth, as for the head
    waist=0.8,  # share of the shoulders' width
    hunch=0.16,  # how far the shoulders hang forward
    head=(0.76, 0.62, 0.7),
    arm=0.8,
    wrist=0.22,
    hand=0.3,
    alive=False,
):
    """The common body, its feet on the ground."""
    dark = tint(skin, -0.22)

    trouser = box((thigh, leg, thigh * 1.1), (0, -leg / 2, 0), trousers, 0)
    left = right = trouser + box((thigh * 1.16, 0.17, thigh * 1.7), (0, 0.085 - leg, thigh * 0.36), shoe, 0.04)
    if not alive:  # the dead have lost a shoe and half a trouser leg
        right = (
            box((thigh, leg * 0.55, thigh * 1.1), (0, -leg * 0.275, 0), trousers, 0)
            + box((thigh * 0.7, leg * 0.5, thigh * 0.74), (0, -leg * 0.7, 0), skin, 0)
            + box((thigh * 1.1, 0.14, thigh * 1.6), (0, 0.07 - leg, thigh * 0.34), dark, 0.03)
        )

    width, height, depth = torso
    body = box((width * waist, height, depth), (0, height / 2 - 0.02, -hunch * 0.3), shirt, 0.08, (1 / waist, 1),
               hunch, full=True)
    body += box((width * waist * 0.97, 0.18, depth * 0.95), (0, 0, -hunch * 0.25), trousers, 0)
    if not alive:  # a torn back, ribs and all, for the camera behind them
        tear = patch(0.4, 0.44, (0, 0, 0), "#5a2b2b", "back")
        tear += sum(patch(0.3 - 0.04 * i, 0.055, (0, 0.11 - 0.11 * i, -0.006), BONE, "back") for i in range(3))
        tear = tear.scaled(width / 0.86, height / 0.74, 1).turned(x=math.degrees(math.atan2(hunch, height)))
        body += tear.at(width * 0.1, height * 0.56, hunch * 0.26 - depth / 2 - 0.012)

    w, h, d = head
    front = 0.06 + d / 2
    skull = box((w, h, d), (0, h / 2 + 0.1, 0.06), skin, 0.145 * w, (0.95, 0.96), full=True)
    if alive:
        skull += sum(patch(w * 0.14, h * 0.2, (x * w, h * 0.62, front + 0.004), INK) for x in (-0.22, 0.22))
        skull += patch(w * 0.36, h * 0.09, (0, h * 0.32, front + 0.004), "#8c3b30")
        skull += box((w * 0.18, h * 0.16, 0.08), (0, h * 0.46, front + 0.02), tint(skin, 0.15), 0)
    else:  # an open mouth with three teeth, one eye larger than the other
        skull += patch(w * 0.62, h * 0.2, (0, h * 0.3, front + 0.004), "#4e1a22")
        skull += sum(patch(w * 0.12, h * 0.11, (x * w, h * 0.345, front + 0.008), BONE) for x in (-0.22, 0.02, 0.2))
        skull += box((w * 0.82, h * 0.16, d * 0.74), (0, h * 0.12, 0.15), dark, 0.03)
        for x, size in ((0.23, 0.3), (-0.24, 0.2)):
            skull += box((w * size, h * size * 1.08, 0.06), (w * x, h * 0.65, front), "#f8f0b4", 0)
            skull += patch(w * size * 0.38, h * size * 0.46, (w * x * 0.88, h * 0.63, front + 0.034), INK)
        skull += box((w * 0.86, h * 0.1, 0.1), (0, h * 0.9, front), dark, 0)
    if hair is not None:
        skull += box((w * 1.06, h * 0.52, d * 0.56), (0, h * 0.92, -d * 0.18), hair, 0.07)

    limb = (
        box((wrist * 1.35, arm * 0.42, wrist * 1.4), (0, -arm * 0.12, 0), shirt)
        + box((wrist, arm * 0.5, wrist), (0, -arm * 0.54, 0), skin, 0)
        + box((hand, hand * 0.95, hand * 0.95), (0, hand * 0.475 - arm, 0), skin if alive else dark)
    )
    if hand > 0.4:  # fists this big need fingers
        finger = box((hand * 0.28, hand * 0.5, hand * 1.06), (0, hand * 0.2 - arm, hand * 0.04), skin, 0)
        limb += sum(finger.at(hand * x) for x in (-0.33, 0, 0.33))

    x, y, z = width / 2 + wrist * 0.55, leg + height * 0.77, hunch * 0.6
    return {
        "body": ((0, leg, 0), body),
        "head": ((0, leg + height, hunch * 0.75), skull),
        "l_arm": ((x, y, z), limb),
        "r_arm": ((-x, y, z), limb.mirrored()),
        "l_leg": ((thigh * 0.76, leg, 0), left),
        "r_leg": ((-thigh * 0.76, leg, 0), right.mirrored()),
    }


def wearing(wearer, **pieces):
    """Adds shapes to limbs. A ragdoll knows six meshes, so whatever is worn belongs to one of them."""
    return {name: (pivot, shape + pieces.get(name, 0)) for name, (pivot, shape) in wearer.items()}


def armored():
    """Steel on the head and road signs on chest and back."""
    body = figure("#84a069", "#6a7274", "#444b52", hair=None)
    sign = lathe([(0.43, 0), (0.43, 0.05), (0.33, 0.05), (0, 0.05)], [STEEL, BONE, EMBER], 8, axis="z")
    sign += patch(0.42, 0.1, (0, 0, 0.056), BONE)
    rings = [(0.62, 0.0), (0.62, 0.07), (0.52, 0.1), (0.48, 0.28), (0.26, 0.46)]
    helmet = lathe(rings, [GUN, tint(STEEL, 0.2), STEEL, tint(STEEL, 0.25)], 8, (0, 0.5, 0.04))
    pad = box((0.36, 0.16, 0.4), (0.02, 0.1, 0), STEEL, 0.06)
    signs = sign.turned(x=-8).at(0, 0.42, 0.34) + sign.turned(x=12, y=180).at(0, 0.44, -0.2)
    return wearing(body, head=helmet, body=signs, l_arm=pad, r_arm=pad.mirrored())


def heavy(**look):
    """A wall of meat with a truck tyre round its neck."""
    own = dict(skin="#8a5a38", shirt="#5d4638", trousers="#4a5560", hair=tint("#8a5a38", -0.4), leg=0.42, thigh=0.44)
    own |= dict(torso=(1.4, 1.06, 0.84), waist=0.72, hunch=0.3, head=(0.62, 0.5, 0.56), arm=1.22, wrist=0.4, hand=0.56)
    body = figure(**own | look)
    rings = [(0.4, -0.12), (0.64, -0.16), (0.76, -0.08), (0.76, 0.1), (0.64, 0.18), (0.36, 0.14)]
    tyre = lathe(rings, [INK, INK, (INK, tint(INK, 0.16)), tint(INK, 0.16), tint(INK, 0.06)], 12)
    braces = box((0.16, 0.9, 0.1), (0.36, 0.5, 0.5), MUSTARD, 0).turned(x=10).paired()
    return wearing(body, body=tyre.scaled(1, 1, 0.86).turned(x=14).at(0, 1.06, 0.2) + braces)


def exploding():
    """A boil on legs."""
    red = "#cf3527"
    own = dict(leg=0.4, thigh=0.3, hunch=0.1, head=(0.52, 0.42, 0.48), arm=0.62, wrist=0.2, hand=0.26)
    body = figure(red, red, "#5b2a2c", tint(red, -0.3), **own)
    rings = [(0.4, -0.1), (0.78, 0.2), (0.86, 0.55), (0.66, 0.92), (0.3, 1.04)]
    ball = lathe(rings, [tint(red, -0.3), (red, tint(red, -0.1)), (tint(red, 0.08), red), tint(red, 0.2)])
    for tilt, around in ((52, 0), (48, 70), (60, 150), (46, 205), (58, 290), (84, 35), (80, 110), (82, 250), (86, 325)):
        spot = rotation(tilt, around) @ (0, 0.8, 0) * (1, 0.75, 1) + (0, 0.36, 0)
        ball += lathe([(0.2, 0), (0.15, 0.1), (0, 0.14)], [FIRE, LAMP], 6).turned(tilt, around).at(*spot)
    pivots = {"head": (0, 1.36, 0.14), "l_arm": (0.78, 1.08, 0.1), "r_arm": (-0.78, 1.08, 0.1)}
    return {name: (pivots.get(name, pivot), ball if name == "body" else shape) for name, (pivot, shape) in body.items()}


def corrosive(**look):
    """All head, and that full of acid."""
    own = dict(skin="#d6c52f", shirt="#a99a2a", trousers="#6b6530", hair=ACID, leg=0.62, thigh=0.18)
    own |= dict(torso=(0.52, 0.66, 0.34), hunch=0.2, head=(1.04, 0.74, 0.94), arm=0.86, wrist=0.15, hand=0.24)
    body = figure(**own | look)
    acid = box((0.16, 0.26, 0.05), (0.1, 0.02, 0.56), ACID, 0) + box((0.09, 0.16, 0.05), (-0.16, 0.08, 0.56), ACID, 0)
    for r, x, z in ((0.26, 0.2, -0.1), (0.2, -0.24, -0.24), (0.17, -0.16, 0.1)):
        acid += lathe([(r, 0), (r * 0.8, r * 0.7), (0, r * 0.9)], [ACID, tint(ACID, 0.4)], 7, (x, 0.96, z))
    return wearing(body, head=acid)


def mortar():
    """Carries his bombs like potatoes."""
    body = figure("#7fa6bd", "#2f62b0", "#27406b", "#1f3050", torso=(0.9, 0.76, 0.5), hunch=0.26, hand=0.34)
    sack = lathe([(0.3, -0.3), (0.48, -0.1), (0.46, 0.3), (0.4, 0.42)], [WOOD, PLANK, tint(PLANK, 0.2)], 8)
    for x, z in ((0.2, 0.1), (-0.2, 0.06), (0.02, -0.2)):
        sack += lathe([(0.1, -0.16), (0.2, -0.02), (0.13, 0.14)], [INK, tint(INK, 0.12)], 7, (x, 0.5, z))
        sack += box((0.07, 0.14, 0.07), (x, 0.7, z), HOT, 0)
    straps = box((0.12, 0.8, 0.56), (0.22, 0.42, 0.06), WOOD, 0).paired()
    return wearing(body, body=sack.turned(x=-14).at(0, 0.5, -0.48) + straps)


def thrower(**look):
    """Arms like cranes."""
    own = dict(skin="#e08a36", shirt="#8f4a22", trousers="#5a4632", hair="#7a2f1c", leg=0.5)
    own |= dict(torso=(0.96, 0.78, 0.52), hunch=0.3, head=(0.66, 0.54, 0.6), arm=1.26, wrist=0.3, hand=0.52)
    return figure(**own | look)


def mother():
    """Keeps her brood under the skirt and her hair in curlers."""
    purple = "#6a3788"
    own = dict(leg=0.3, thigh=0.3, torso=(0.84, 0.8, 0.52), head=(0.84, 0.64, 0.74), arm=0.9, hand=0.36)
    body = figure("#9a62b4", purple, purple, "#c9b7a0", **own)
    body = {name: ((x, y if "leg" in name else y + 0.66, z), shape) for name, ((x, y, z), shape) in body.items()}
    rings = [(1.12, -0.86), (1.16, -0.76), (0.86, -0.34), (0.4, 0.12)]
    skirt = lathe(rings, ["#e8a3b4", ("#7d45a0", purple), ("#8d55b0", "#7a4598")], 12)
    curlers = sum(cylinder(0.13, 0.36, "#ee7f9d", (x, 0.86 - 0.1 * abs(z), z), "x", 6) for x in (-0.22, 0.2)
                  for z in (-0.3, -0.02, 0.24))
    return wearing(body, head=curlers, body=skirt)


def boss(kind):
    """Purple and horned; otherwise what it is the boss of."""
    body = kind(skin="#9a62b4", shirt="#4c2a66", trousers="#37284a", hair="#2c1d38")
    _, (width, height, _) = body["head"][1].bounds()
    foot, tip = width * 0.32, width * 1.4
    horn = lathe([(foot, 0), (foot * 0.85, tip * 0.36)], BONE, 6).turned(z=-58)
    horn += lathe([(foot * 0.85, 0), (0, tip * 0.7)], tint(BONE, 0.3), 6).turned(z=-16).at(tip * 0.3, tip * 0.18)
    return wearing(body, head=horn.at(width * 0.8, height * 0.62, 0.04).paired())


def centred(body, fit=1.0):
    """Moves the origin from the ground to the middle of the whole figure. `fit` is a factor, or a box to fill: size is
    baked in, because ragdolls drop the scale of an actor."""
    low, high = bounds_of(body)
    scale = np.array(fit) / (high - low) if isinstance(fit, tuple) else np.full(3, fit)
    return {name: (tuple((pivot - (low + high) / 2) * scale), shape.scaled(*scale))
            for name, (pivot, shape) in body.items()}


# Kind: its figure, and the factor or box for `centred`. The four basic ones share a shape and differ in dress.
# Every boss is taller than the heavy one.
ZOMBIES = {
    "basic": (figure, 1.0),
    "basic_1": (lambda: figure(shirt="#b5412f", trousers="#6b5a45", hair="#8f8a7c"), 1.0),
    "basic_2": (lambda: figure(shirt="#4b86a8", trousers="#3f4650", hair="#b9622c"), 1.0),
    "basic_3": (lambda: figure(shirt="#dba338", trousers="#56684b", hair="#2f2b2e"), 1.0),
    "armored": (armored, 1.0),
    "heavy": (heavy, (4.0, 5.4, 2.947)),
    "exploding": (exploding, 1.0),
    "corrosive": (corrosive, 1.0),
    "mortar": (mortar, 1.0),
    "thrower": (thrower, 1.0),
    "boss": (lambda: boss(figure), 3.0),
    "boss_corrosive": (lambda: boss(corrosive), 2.4),
    "boss_charger": (lambda: boss(heavy), (6.0, 8.1, 4.42)),
    "boss_thrower": (lambda: boss(thrower), 2.4),
    "mother": (mother, 2.4),
}
