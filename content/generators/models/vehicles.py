"""Vehicles and their kits.

A model is {mesh name: (pivot, shape relative to the pivot)}; the origin is the middle of the chassis.
"""

import numpy as np
from shapes import *

# Half track, hub height, half wheelbase and wheel radius: the same numbers as in the vehicle's physics description.
WHEELS = {"buggy": (0.80, -0.38, 1.30, 0.40), "pickup": (0.86, -0.40, 1.42, 0.46), "tank": (1.02, -0.44, 1.25, 0.36)}
WHEEL_ORDER = ((1, 1), (-1, 1), (1, -1), (-1, -1))  # left front, right front, left rear, right rear


def wheel(radius, width, rim=BONE):
    """Axle along x, hub at the origin, outer face +X. The lugs alternate, so one sees it roll."""
    w = width / 2
    rings = [(1, -w), (1, w * 0.6), (0.74, w), (0.66, w * 0.8), (0.24, w * 0.84), (0, w * 1.2)]
    colours = [(INK, tint(INK, 0.13)), tint(INK, 0.06), tint(rim, 0.2), tint(rim, -0.12), EMBER]
    return {"wheel": fixed(lathe([(r * radius, x) for r, x in rings], colours, axis="x"))}


def arms(kind):
    """Suspension arms, pivot at the hub."""
    x, y, z, _ = WHEELS[kind]
    arm = bar((0, 0, 0), (-0.5, 0.14, 0), 0.12)
    return {f"arm_{i}": ((side * x, y, end * z), arm if side > 0 else arm.mirrored())
            for i, (side, end) in enumerate(WHEEL_ORDER)}


def antenna(at, colour):
    """A whip with a rag, swinging about its foot."""
    rag = wedge([(0, 0.86), (0, 1.16), (-0.42, 1.06), (-0.36, 0.94)], 0.04, colour, 0)
    return at, bar((0, 0, 0), (0, 1.2, 0), 0.04, INK) + rag


def tail_lamps(x, y, z, width, height):
    """The dark glass, and the light that the game shows over it while braking."""
    glass = box((width, height, 0.08), (x, y, z), TAIL_LAMP, 0).paired()
    return glass, fixed(patch(width, height, (x, y, z - 0.045), HOT, "back").paired())


def buggy():
    """Light and quick: narrow tub, open wheels, a cage."""
    tub = (
        wedge([(-0.85, -0.42), (0.75, -0.42), (0.75, -0.02), (0.55, 0.14), (-0.85, 0.14)], 1.5, EMBER, 0.07)
        + wedge([(0.5, -0.4), (1.7, -0.36), (1.86, -0.22), (1.86, -0.08), (0.5, 0.18)], 0.94, tint(EMBER, -0.45), 0)
        + wedge([(-1.78, -0.34), (-0.8, -0.42), (-0.8, 0.2), (-1.6, 0.14), (-1.78, 0)], 0.94, EMBER, 0.06)
        + patch(1.1, 1.05, (0, 0.15, -0.12), "#7a5a44", "top")
        + wedge([(0.34, 0.1), (0.72, 0.1), (0.62, 0.3), (0.42, 0.34)], 1.12, BONE, 0.04)
        + box((0.13, 0.16, 1.45), (0.7, 0.2, -0.1), EMBER, 0.04).paired()
    )
    deck = (
        wedge([(-1.74, 0.02), (-0.84, 0.14), (-0.84, 0.5), (-1.2, 0.46), (-1.7, 0.2)], 0.8, EMBER, 0.06)
        + wedge([(-1.7, 0.1), (-0.84, 0.14), (-0.84, 0.512), (-1.2, 0.472), (-1.71, 0.214)], 0.24, BONE, 0)
        + bar((0.36, 0.2, -1.3), (0.54, 0.34, -1.66), 0.14, STEEL).paired()
        + bar((0.54, 0.28, -1.66), (0.54, 0.78, -1.84), 0.16, STEEL).paired()
    )
    cage = (
        bar((0.6, 0.2, 0.52), (0.5, 0.98, 0.12), 0.1, BONE).paired()
        + bar((0.5, 0.98, 0.16), (0.5, 0.98, -0.9), 0.1, BONE).paired()
        + bar((0.5, 0.98, -0.86), (0.56, 0.12, -1.5), 0.1, BONE).paired()
        + bar((-0.5, 0.98, 0.12), (0.5, 0.98, 0.12), 0.1, BONE)
        + box((0.98, 0.07, 0.8), (0, 1.0, -0.48), EMBER, 0.03)
    )
    # All lamps look up a little: at the camera.
    lamp = (box((0.21, 0.21, 0.12), colour=INK, bevel=0) + patch(0.17, 0.17, (0, 0, 0.061), LAMP)).turned(x=-40)
    lamps = sum(lamp.at(x, 1.12, 0.12) for x in (-0.36, -0.12, 0.12, 0.36))
    headlamp = cylinder(0.18, 0.18, GUN, (0.3, 0.13, 1.66), "z")
    headlamp += lathe([(0.15, 0), (0.1, 0.05)], LAMP, 8, (0.3, 0.13, 1.75), "z")
    bumpers = (
        bar((-0.64, -0.2, 2.0), (0.64, -0.2, 2.0), 0.16)
        + bar((-0.42, 0.08, 1.96), (0.42, 0.08, 1.96), 0.11)
        + bar((0.34, -0.2, 1.98), (0.34, 0.08, 1.95), 0.1).paired()
        + bar((-0.56, -0.12, -1.9), (0.56, -0.12, -1.9), 0.14)
    )
    mudguards = (
        wedge([(0.92, 0.04), (1.74, 0.04), (1.56, 0.17), (1.1, 0.17)], 0.36, EMBER, 0.03, 0.8)
        + wedge([(-1.74, 0.04), (-0.9, 0.04), (-1.08, 0.19), (-1.56, 0.19)], 0.36, EMBER, 0.03, 0.8)
    ).paired()
    # From above a car must look driven.
    driver = (
        box((0.46, 0.36, 0.28), (0, 0.32, -0.3), "#3f6f8c", 0.06)
        + box((0.36, 0.32, 0.36), (0, 0.66, -0.28), BONE, 0.08, full=True)
        + patch(0.28, 0.1, (0, 0.64, -0.095), INK)
        + bar((0.2, 0.42, -0.26), (0.14, 0.32, 0.1), 0.11, "#3f6f8c").paired()
    )
    hood = wedge([(0.72, 0.14), (1.76, -0.08), (1.8, 0.03), (0.74, 0.28)], 0.92, EMBER, 0.04)
    hood += wedge([(0.76, 0.2), (1.76, 0.0), (1.785, 0.052), (0.76, 0.296)], 0.26, BONE, 0)
    # A bath duck rides up front. Somebody has to keep the spirits up.
    hood += box((0.2, 0.14, 0.28), (0, 0.23, 1.32), DUCK, 0.04) + box((0.14, 0.13, 0.14), (0, 0.36, 1.4), DUCK, 0.03)
    hood += box((0.08, 0.04, 0.08), (0, 0.35, 1.5), FIRE, 0)
    door = box((0.08, 0.42, 1.1), (0.78, -0.12, -0.06), EMBER, 0.04)
    door += patch(0.36, 0.2, (0.823, -0.12, -0.06), BONE, "left")
    fan = cylinder(0.06, 0.08, EMBER, axis="z", sides=6)
    fan += sum(box((0.07, 0.37, 0.03), colour=BONE, bevel=0).turned(z=angle) for angle in (0, 60, 120))
    glass, brake_light = tail_lamps(0.36, 0.04, -1.8, 0.2, 0.14)
    return {
        "body": fixed(tub + deck + cage + lamps + headlamp.paired() + bumpers + mudguards + driver + glass),
        "brake_light": brake_light,
        "spinner_z": ((0, 0.14, -1.8), fan),
        "antenna": antenna((0.46, 1.0, -0.86), MUSTARD),
        "fallpart_hood": hung(hood),
        "fallpart_door_nodeform": hung(door),
        "fallpart_door_right_nodeform": hung(door.mirrored()),
        "turret_mount": ((0, 1.03, -0.5), cylinder(0.42, 0.06, BONE, (0, 0.03, 0))),
        **arms("buggy"),
    }


def buggy_armour(level):
    """Kits for the buggy in chassis coordinates: 0 travel gear, 2 scrap plates and teeth, 4 a plough and full cover."""
    if level < 2:
        can = box((0.16, 0.36, 0.3), (0.9, -0.12, -0.5), MUSTARD, 0.04)
        can += patch(0.2, 0.08, (0.985, -0.1, -0.5), INK, "left")
        return {"mod": fixed(can + cylinder(0.13, 0.8, "#5f8a4e", (0, 1.12, -0.98), "x", 6))}
    plates = (
        box((0.07, 0.5, 1.3), (0.87, 0.0, -0.08), STEEL, 0.03)
        + box((0.08, 0.34, 0.5), (0.9, 0.1, 0.26), TEAL, 0.03)
        + box((0.05, 0.34, 0.9), (0.6, 0.62, -0.42), RUST, 0.03).turned(z=-6)
    ).paired()
    if level < 4:
        teeth = sum(wedge([(1.98, -0.36), (2.1, 0.02), (2.5, -0.3)], 0.2, (STEEL, BONE)[i % 2], 0, 0.33 * (i - 2))
                    for i in range(5))
        return {"mod": fixed(plates + teeth + box((1.7, 0.42, 0.12), (0, -0.16, 2.06), RUST, 0.04))}
    covers, spikes = 0, 0
    for z in (1.32, -1.32):
        covers += wedge([(z - 0.46, 0.08), (z + 0.46, 0.08), (z + 0.3, 0.3), (z - 0.3, 0.3)], 0.5, MUSTARD, 0.05, 0.86)
        spikes += sum(box((0.12, 0.26, 0.12), (0.98, 0.4, z + dz), BONE, 0, (0.1, 0.1)) for dz in (-0.22, 0, 0.22))
    screen = box((1.06, 0.3, 0.06), (0, 0.5, 0.62), STEEL, 0.03) + patch(0.7, 0.07, (0, 0.53, 0.655), INK)
    plough = wedge([(2.08, -0.5), (2.5, -0.5), (2.24, 0.2), (2.08, 0.2)], 2.1, MUSTARD, 0.05)
    plough += sum(wedge([(2.1, -0.5), (2.515, -0.505), (2.255, 0.21), (2.1, 0.21)], 0.2, INK, 0, 0.42 * i)
                  for i in range(-2, 3))
    return {"mod": fixed(plates + (covers + spikes).paired() + screen + plough),
            "antenna": antenna((-0.46, 1.0, -0.86), EMBER)}


def pickup():
    """The all-rounder: a farm truck with a bath tub for a gun nest."""
    front = (
        box((1.5, 0.62, 1.5), (0, -0.02, 1.5), TEAL, 0.08)
        + box((1.1, 0.36, 0.1), (0, -0.04, 2.26), INK, 0)
        + sum(patch(1.0, 0.05, (0, y, 2.315), BONE) for y in (-0.14, -0.04, 0.06))
        + lathe([(0.2, 0), (0.2, 0.1), (0.13, 0.16)], [BONE, LAMP], 8, (0.6, 0.02, 2.22), "z").paired()
        + box((2.0, 0.2, 0.2), (0, -0.38, 2.32), BONE, 0.05)
        + box((0.14, 0.34, 0.12), (0.5, -0.3, 2.42), GUN, 0.03).paired()
    )
    arches = (
        wedge([(0.8, -0.3), (2.16, -0.3), (2.16, 0.0), (1.86, 0.2), (1.1, 0.2), (0.8, 0.02)], 0.42, TEAL, 0.06, 0.8)
        + wedge([(-2.1, -0.2), (-0.76, -0.2), (-0.96, 0.14), (-1.86, 0.14)], 0.3, TEAL, 0.05, 0.92)
    ).paired()
    cab = (
        box((1.72, 0.7, 1.2), (0, 0.02, 0.14), TEAL)
        + box((1.6, 0.5, 1.14), (0, 0.6, 0.12), GLASS, 0, (0.84, 0.74), -0.05)
        + bar((0.76, 0.36, 0.67), (0.64, 0.86, 0.46), 0.1, TEAL).paired()
        + bar((0.76, 0.36, -0.42), (0.64, 0.86, -0.36), 0.14, TEAL).paired()
        + box((1.46, 0.12, 1.0), (0, 0.9, 0.05), BONE)
        + patch(0.34, 0.9, (0, 0.965, 0.05), EMBER, "top")
    )
    bed = (
        box((1.6, 0.12, 1.84), (0, 0.0, -1.4), PLANK, 0)
        + sum(patch(0.04, 1.8, (x, 0.063, -1.4), WOOD, "top") for x in (-0.48, -0.16, 0.16, 0.48))
        + box((0.1, 0.4, 1.86), (0.82, 0.18, -1.4), TEAL, 0.03).paired()
        + box((1.74, 0.4, 0.1), (0, 0.18, -0.5), TEAL, 0.03)
    )
    rings = [(0.52, 0.06), (0.66, 0.42), (0.72, 0.5), (0.6, 0.5), (0.5, 0.2), (0, 0.2)]
    tub = lathe(rings, [BONE, ENAMEL, ENAMEL, tint(BONE, -0.15), tint(BONE, -0.25)], 8)
    tub = tub.scaled(0.95, 1, 1.2).at(0, 0.02, -1.38)
    stack = cylinder(0.09, 1.1, STEEL, (0.72, 0.6, -0.62), sides=6)
    stack += cylinder(0.12, 0.5, RUST, (0.72, 0.5, -0.62), sides=6)
    under = box((1.3, 0.3, 4.3), (0, -0.42, 0), INK, 0) + box((1.96, 0.16, 0.16), (0, -0.3, -2.36), GUN, 0.04)
    hood = box((1.3, 0.09, 1.34), (0, 0.32, 1.48), TEAL, 0.04, (0.96, 0.97))
    hood += box((0.26, 0.1, 0.5), (0, 0.38, 1.5), GUN, 0.04) + box((0.3, 0.02, 1.3), (0, 0.365, 1.48), BONE, 0)
    gate = box((1.62, 0.38, 0.09), (0, 0.17, -2.34), TEAL, 0.03) + patch(0.9, 0.16, (0, 0.17, -2.39), BONE, "back")
    door = box((0.07, 0.5, 0.9), (0.87, 0.02, 0.2), TEAL, 0.03) + patch(0.44, 0.3, (0.907, 0.02, 0.2), BONE, "left")
    glass, brake_light = tail_lamps(0.9, 0.06, -2.32, 0.16, 0.2)
    return {
        "body": fixed(front + arches + cab + bed + tub + stack + under + glass),
        "brake_light": brake_light,
        "antenna": antenna((-0.72, 0.9, -0.3), EMBER),
        "fallpart_hood": hung(hood),
        "fallpart_tailgate": hung(gate),
        "fallpart_door_nodeform": hung(door),
        "fallpart_door_right_nodeform": hung(door.mirrored()),
        "turret_mount": ((0, 0.22, -1.38), cylinder(0.3, 0.5, GUN, (0, 0.25, 0))),
        **arms("pickup"),
    }


def tank():
    """A bulldozer that has had enough. The tracks are a mesh of their own, because their material scrolls."""
    outline = [(-1.75, -0.8), (1.55, -0.8), (2.0, -0.5), (2.05, -0.2), (1.75, 0.05), (-1.75, 0.05), (-2.1, -0.2),
               (-2.05, -0.52)]
    band = wedge(outline, 0.6, tint(GUN, 0.15), 0, 1.06)
    running = np.ptp(band.corners[:, :, 0], axis=1) > 0
    track = Shape(band.corners[running], band.colours[running])
    rollers = sum(cylinder(0.26, 0.06, STEEL, (1.37, -0.38, z), "x") for z in (-0.42, 0.42))
    frames = (wedge(outline, 0.6, INK, 0).scaled(0.99, 0.97, 0.99).at(1.06, -0.01) + rollers).paired()
    hull = (
        wedge([(-1.95, -0.45), (1.4, -0.45), (1.75, -0.2), (1.1, 0.3), (-1.95, 0.3)], 1.54, MUSTARD, 0.07)
        + wedge([(-1.9, 0.02), (1.8, 0.02), (1.66, 0.2), (-1.8, 0.2)], 0.36, MUSTARD, 0.05, 0.92).paired()
        + box((1.2, 0.14, 0.7), (0, 0.34, -1.5), GUN, 0.04)
        + sum(patch(1.0, 0.06, (0, 0.413, z), INK, "top") for z in (-1.72, -1.57, -1.42, -1.27))
        + cylinder(0.1, 0.7, RUST, (0.48, 0.7, -1.86), sides=6, bevel=0.03).paired()
        + (box((0.24, 0.22, 0.2), (0.58, 0.3, 1.2), GUN, 0.03) + patch(0.17, 0.15, (0.58, 0.3, 1.305), LAMP)).paired()
    )
    luggage = (
        cylinder(0.17, 0.7, EMBER, (0.94, 0.36, -0.7), "z")
        + box((0.32, 0.2, 0.6), (-0.94, 0.3, -0.8), OLIVE, 0.04)
        + box((0.3, 0.16, 0.5), (-0.94, 0.28, 0.1), WOOD, 0.04)
    )
    plush = "#b5354a"
    armchair = (
        box((0.6, 0.16, 0.5), (0, 0.48, -1.5), plush)
        + box((0.62, 0.5, 0.16), (0, 0.62, -1.76), plush, 0.06)
        + box((0.14, 0.26, 0.5), (0.32, 0.54, -1.5), tint(plush, -0.15)).paired()
    )
    blade = (bar((0.72, -0.3, 1.5), (0.72, -0.35, 2.4), 0.18)
             + box((0.1, 0.98, 0.5), (1.7, -0.32, 2.46), STEEL, 0.04)).paired()
    for i in range(12):  # hazard stripes, tall enough to be read from the sky
        blade += wedge([(2.3, -0.78), (2.64, -0.78), (2.46, 0.12), (2.3, 0.12)], 0.28, HAZARD[i % 2], 0,
                       0.28 * (i - 5.5))
    glass, brake_light = tail_lamps(0.6, 0.1, -1.98, 0.2, 0.12)
    return {
        "body": fixed(hull + frames + luggage + armchair + glass),
        "track": fixed(track.paired()),
        "brake_light": brake_light,
        "antenna": antenna((-0.6, 0.3, -1.0), TEAL),
        "fallpart_blade": hung(blade),
        "turret_mount": ((0, 0.3, 0.1), cylinder(0.66, 0.08, BONE, (0, 0.04, 0), sides=10)),
        **arms("tank"),
    }


TRACK_PERIODS = 0.504  # of the texture in a metre: what the game shifts it by
TRACK_TEXTURE = np.tile(np.repeat([[1.0] * 3, [0.45] * 3], 8, 0), (4, 4, 1))  # four lugs


def track_texcoords(part):
    """u runs backwards along the top, and so on all the way round."""
    along = part.vertices[:, 1] * part.normals[:, 2] - part.vertices[:, 2] * part.normals[:, 1]
    return np.stack([along * TRACK_PERIODS, np.zeros_like(along)], 1)


def pickup_armour(level):
    """0 the farm's luggage, 2 a bull bar and tin sheets, 4 a cow catcher, horns and full cover."""
    churn = lathe([(0.17, 0), (0.17, 0.36), (0.1, 0.46), (0.13, 0.54)], [STEEL, tint(STEEL, 0.3), BONE], 6)
    if level < 2:
        return {"mod": fixed(churn.at(0.58, 0.06, -2.1) + box((0.4, 0.36, 0.34), (-0.55, 0.24, -2.08), STRAW, 0.05))}
    sheets = sum(box((0.07, 0.56, 0.6), (0.93, 0.3, z), colour, 0.03)
                 for z, colour in ((-0.8, STEEL), (-1.4, RUST), (-2.0, STEEL)))
    bars = sum(bar((x, 0.38, 0.74), (x * 0.86, 0.9, 0.52), 0.07, STEEL) for x in (-0.5, -0.17, 0.17, 0.5))
    lamps = sum(
        (box((0.26, 0.2, 0.14), colour=INK, bevel=0)
         + patch(0.2, 0.15, (0, 0, 0.071), LAMP)).turned(x=-40).at(x, 1.06, 0.42)
        for x in (-0.45, 0.45)
    )
    kit = sheets.paired() + bars + lamps
    if level < 4:
        guard = sum(bar((-0.95, y, 2.56), (0.95, y, 2.56), 0.15, EMBER) for y in (-0.25, 0.2))
        guard += (bar((0.45, -0.4, 2.54), (0.45, 0.42, 2.6), 0.16, EMBER)
                  + bar((0.95, 0.2, 2.56), (1.02, 0.1, 2.0), 0.14, EMBER)).paired()
        return {"mod": fixed(kit + guard)}
    catcher = bar((-1.05, 0.2, 2.42), (1.05, 0.2, 2.42), 0.2, MUSTARD)
    catcher += sum(bar((0.27 * i, 0.2, 2.42), (0.31 * i, -0.48, 3.1 - 0.13 * abs(i)), 0.2, HAZARD[i % 2])
                   for i in range(-4, 5))
    horn = bar((0, 0.46, 2.0), (0.55, 0.5, 2.0), 0.17, ENAMEL, 0.8)
    horn += bar((0.52, 0.5, 1.98), (0.78, 0.72, 2.36), 0.14, ENAMEL, 0.15)
    cover = wedge([(0.9, 0.1), (2.1, 0.1), (1.86, 0.3), (1.1, 0.3)], 0.44, MUSTARD, 0.05, 0.9)
    spikes = sum(bar((0.95, 0.4, z), (1.4, 0.56, z), 0.15, BONE, 0.1) for z in (-0.8, -1.4, -2.0))
    return {"mod": fixed(kit + catcher + (horn + cover + spikes).paired()),
            "antenna": antenna((0.72, 0.9, -0.3), MUSTARD)}


def tank_armour(level):
    """0 a standard lamp for the armchair, 2 sandbags and skirts, 4 teeth on the blade and a fence of spikes."""
    kit = bar((0.72, 0.2, -1.45), (0.72, 1.1, -1.45), 0.06, BRASS)
    kit += lathe([(0.26, 1.05), (0.14, 1.36)], [(BONE, LAMP)], 8, (0.72, 0, -1.45))
    if level >= 2:
        skirts = (1.0, TEAL), (0.05, STEEL), (-0.9, TEAL)
        kit += sum(box((0.09, 0.5, 0.86), (1.42, -0.1, z), colour, 0.03) for z, colour in skirts).paired()
        kit += sum(box((0.44, 0.2, 0.3), (x, 0.1, 1.52), tint(LIME, 0.2 * x), 0.07) for x in (-0.46, 0, 0.46))
    if level < 4:
        return {"mod": fixed(kit)}
    kit += sum(wedge([(2.4, -0.5), (2.4, 0.16), (3.1, -0.4)], 0.2, BONE, 0, 0.56 * i) for i in range(-3, 4))
    roof = box((0.5, 0.1, 3.3), (1.22, 0.2, -0.05), EMBER, 0.04)
    spikes = sum(bar((1.4, 0.16, z), (1.9, 0.36, z), 0.18, BONE, 0.1) for z in (-1.4, -0.5, 0.4, 1.3))
    return {"mod": fixed(kit + (roof + spikes).paired()), "antenna": antenna((0.6, 0.3, -1.0), EMBER)}
