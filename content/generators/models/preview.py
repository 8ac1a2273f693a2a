"""Draws the models without the game, to judge them while they are made.

    preview.py          writes sheet.jpg (every model) and scene.jpg (what the player sees) into the current folder
    preview.py WORD...  writes models.png: the models whose path contains one of the words, from the front and above
    preview.py list     names every model with its size and number of triangles
"""

import math
import sys
from functools import partial

import numpy as np
from ground import countryside, noise
from models import MODELS, build
from PIL import Image, ImageDraw, ImageFont
from scene import *
from shapes import *
from vehicles import WHEEL_ORDER


def throw(scene, kind, at, seed):
    """A zombie coming apart in the air."""
    random = np.random.default_rng(seed)
    name = f"models/Enemies/Zombies/zombie_{kind}"
    names = [part.name for part in build(name)]
    for one in names:
        place = at + random.normal(size=3) * 0.35
        scene.add(name, place, random.uniform(0, 360), random.uniform(-70, 70, 2),
                  hide=[other for other in names if other != one])


# What stands around the road: model, x, z, heading.
SCENERY = (
    ("buildings/house", 12.6, 14, 197),
    ("buildings/barn", -18, 25, 158),
    ("buildings/water_tower", 21.5, 3.5, 20),
    ("buildings/house_blue", 27, 31, 190),
    ("scenery/acacia", 19.5, 17.5, 70),
    ("scenery/acacia", 9.5, 24, 0),
    ("scenery/acacia", -13, 13, 200),
    ("scenery/acacia", 15.5, -6.5, 120),
    ("scenery/pine", -26, 12, 0),
    ("scenery/pine", -29, 17, 50),
    ("scenery/pine", 18, 31, 20),
    ("scenery/pine", 8, 33, 80),
    ("scenery/pine", -7.5, 34, 10),
    ("scenery/dead_tree", -10.5, -5.5, 20),
    ("scenery/wreck", -2.0, 14.5, 24),
    ("scenery/sign", 4.6, 7.4, 196),
    ("scenery/rock_1", 11, -0.5, 0),
    ("scenery/rock_2", -12.5, 5, 60),
    ("scenery/rock_1", 25, -1, 100),
    ("scenery/rock_2", -19, 9, 200),
    ("scenery/rock_1", -6.5, -9.5, 30),
    ("Resources/container", 7.6, 3.6, 20),
    ("Resources/container", 8.9, 4.6, 60),
    ("Resources/hpbox", -4.9, -6.4, 30),
    ("gameobjects/barrel", 6.1, 5.0, 0),
)
# How many, around which x and z, how widely strewn, which kinds.
CROWD = (
    (30, 0, 10, 3.4, ("basic",) * 7 + ("armored", "corrosive", "thrower")),
    (13, -8, 2.5, 2.6, ("basic",) * 6 + ("mortar", "thrower")),
    (10, 8, -1, 2.6, ("basic",) * 5 + ("corrosive", "armored")),
    (6, 0, -8.5, 2.8, ("basic",) * 4 + ("exploding",)),
)


def battle(size=(1920, 1080), smooth=3):
    """What the player has in front of him all day, through the game's chase camera."""
    scene, random = Scene(), np.random.default_rng(12)
    car = np.array((0.6, 0.0))

    def skid(z):
        return car[0] + 0.21 * z + 0.0105 * z * z

    muzzle = park(scene, "pickup", *car, 12, MACHINE_GUN, aim=-30, steer=-16, hide=("bulletpos", "brake_light"))
    for name, x, z, heading in SCENERY:
        stand(scene, f"models/{name}", x, z, heading, hide=("Flames",))
    for i in range(5):
        scene.add("models/scenery/fence", (6.0, 0, 13 + 4 * i), 90)
        if i != 1:
            scene.add("models/scenery/fence", (-6.4, 0, 19 + 4 * i), -90)
    # On the ridge of the roof that he painted.
    scene.add("models/Npc/survivor", (13.4, 6.6, 14.0), 200, pose={"l_arm": (0, 0, 150), "r_arm": (0, 0, -165)})
    for x, z in ((1.9, 5.2), (-0.5, 5.9), (0.4, 7.6), (2.7, 3.7), (-1.9, 4.4), (-1.2, 7.3), (-3.3, 5.6)):
        scene.add("models/Resources/coin", (x, 0.05, z))
    for _ in range(420):
        x, z = random.uniform(-42, 42), random.uniform(-14, 40)
        if abs(x) > 3.6 and noise(np.array(x), np.array(z), 17, 4) > 0.42:
            scene.add("models/scenery/tuft", (x, 0, z), random.uniform(0, 360), scale=random.uniform(0.6, 1.25))

    taken = [(x, z) for _, x, z, _ in SCENERY]
    for count, x0, z0, spread, kinds in CROWD:
        while count:
            x, z = (x0, z0) + random.normal(size=2) * spread
            if math.hypot(x - car[0], z - car[1]) < 3.6 or min(math.hypot(x - a, z - b) for a, b in taken) < 1.6:
                continue
            taken.append((x, z))
            kind = kinds[count % len(kinds)]
            skin = ("", "_1", "_2", "_3")[random.integers(4)] if kind == "basic" else ""
            walk(scene, kind + skin, x, z, math.degrees(math.atan2(car[0] - x, car[1] - z)) + random.normal() * 14,
                 random.random())
            count -= 1
    walk(scene, "heavy", -5.4, 16.5, 162, 0.2)

    # The bumper has just met two of them, the gun a third, and a barrel the rest.
    throw(scene, "basic_1", (1.9, 1.9, 3.4), 1)
    throw(scene, "basic_3", (0.2, 2.6, 3.9), 2)
    slime = ("#8fd03a", ACID, "#6fa32c")
    cubes(scene, (1.4, 0.8, 2.9), 26, 1.1, 0.22, slime, 3)
    target = np.array((-3.4, 1.2, 5.8))
    cubes(scene, target, 16, 0.8, 0.2, slime, 4)
    for share in (0.2, 0.5, 0.82):
        scene.add_shape(bar(muzzle + (target - muzzle) * share, muzzle + (target - muzzle) * (share + 0.13),
                            0.07, LAMP), 1.0)
    blast = np.array((-8.2, 0.9, 8.8))
    cubes(scene, blast, 26, 4.8, 0.24, (INK, "#8a3a26", FIRE), 11)
    throw(scene, "basic", blast + (2.8, 2.6, -1.6), 5)
    throw(scene, "basic_2", blast + (-3.0, 3.0, 0.4), 6)
    haze = Scene()
    cubes(haze, blast + (0, 0.6, 0), 60, 2.5, 1.1, (FIRE, "#ffa52e", "#ffc44d", HOT), 8, 1.0)
    cubes(haze, blast, 26, 1.5, 1.0, (LAMP, "#fff3c4", "#ffd25e"), 9, 1.0)
    cubes(haze, blast + (-0.8, 2.6, 0.8), 34, 2.3, 1.1, ("#8d7566", "#9c8471", "#7b655a"), 10, DUST)
    for i in range(8):  # tyres smoke on the tar
        z = -2.2 - 0.62 * i
        for side in (-0.86, 0.86):
            cubes(haze, (skid(z) + side, 0.3, z), 5, 0.22 + 0.06 * i, 0.52 - 0.05 * i, ("#8f857b", "#998e82"),
                  20 + i, DUST, 0.5)

    stains = (*blast[[0, 2]], 4.2, "#3b302b"), (1.4, 3.2, 1.1, "#5f7d33"), (-3.6, 6.0, 0.9, "#5f7d33")
    angle = math.radians(16)
    eye = (car[0] - 15 * math.sin(angle), 23, car[1] - 15 * math.cos(angle))

    def drawn():
        ground = partial(countryside, stains=stains, skid=skid)
        return scene.draw(size, eye, (car[0], 2, car[1]), ground, smooth=smooth)

    # Smoke is half transparent: the scene is drawn without it and with it.
    clear = drawn()
    for field in ("corners", "colours", "lamps"):
        getattr(scene, field).extend(getattr(haze, field))
    full = drawn()
    return developed(*(0.35 * a + 0.65 * b for a, b in zip(clear, full)))


def exploded(scene, x, heading):
    """The buggy with its loose parts pulled away from the body."""
    away = {"fallpart_hood": (0, 0.9, 0.5), "fallpart_door_nodeform": (0.8, 0.1, 0),
            "fallpart_door_right_nodeform": (-0.8, 0.1, 0)}
    away |= {
        "spinner_z": (0, 0.3, -0.7),
        "turret_mount": (0, 0.4, 0),
        "arm_0": (0.4, 0, 0),
        "arm_1": (-0.4, 0, 0),
        "arm_2": (0.4, 0, 0),
        "arm_3": (-0.4, 0, 0),
    }
    names = [part.name for part in build("vehicles/Buggy/buggy")]
    for name in names:
        place = rotation(0, heading) @ away.get(name, (0, 0, 0)) + (x, 0.9, 0)
        scene.add("vehicles/Buggy/buggy", place, heading, hide=[other for other in names if other != name])
    for side, end in WHEEL_ORDER:
        scene.add("vehicles/Buggy/wheel", rotation(0, heading) @ (side * 1.6, -0.38, end * 1.3) + (x, 0.9, 0),
                  heading + 90 - 90 * side)


def paper(x, z):
    return np.broadcast_to(rgb("#c2a685"), x.shape + (3,)).copy()


def row(items, width, height, pitch, foot, smooth):
    """One row of the sheet: items are (caption, metres, function that adds the thing to a scene at x)."""
    scene, total, x, captions = Scene(), sum(item[1] for item in items), 0.0, []
    for caption, metres, add in items:
        x -= metres / 2
        add(scene, x, 152)
        captions.append((caption, -x / total * width))
        x -= metres / 2
    # From far away with a long lens, so that all stand in the same light and at the same scale.
    tall, angle = height * total / width, math.radians(pitch)
    up, back = np.array([0, math.cos(angle), math.sin(angle)]), np.array([0, math.sin(angle), -math.cos(angle)])
    target = np.array([-total / 2, 0, 0]) + (foot - 0.5) * tall * up
    view = 2 * math.degrees(math.atan(0.5 / 40))
    return scene.draw((width, height), target + 40 * tall * back, target, paper, view, smooth, fog=False), captions


def sheet(width=1800, smooth=3):
    """Every model, row by row."""

    def one(name, turn=0, **options):
        return lambda scene, x, heading: stand(scene, name, x, 0, heading + turn,
                                               **{"hide": (*HIDDEN, "Flames"), **options})

    def car(kind, weapon, kit=None, turn=0):
        return lambda scene, x, heading: park(scene, kind, x, 0, heading + turn, weapon, kit)

    def dead(kind, turn=0):
        return lambda scene, x, heading: walk(scene, kind, x, 0, heading + turn, 0.15)

    vehicles = [
        ("buggy", 4.6, car("buggy", MACHINE_GUN, "mod0")),
        ("its back", 4.4, car("buggy", SHOTGUN, "mod0", 190)),
        ("armour 2", 4.6, car("buggy", SHOTGUN, "mod2")),
        ("armour 4", 4.8, car("buggy", ROCKETS, "mod4")),
        ("pick-up", 4.8, car("pickup", MACHINE_GUN)),
        ("its back", 4.8, car("pickup", TESLA, None, 190)),
        ("tank", 5.4, car("tank", TANK_TURRET)),
    ]
    pieces = [
        ("parts", 6.2, exploded),
        ("", 1.3, one("vehicles/Buggy/wheel", -38)),
        ("wheels", 1.3, one("vehicles/Pickup/wheel", -38)),
        ("", 1.3, one("vehicles/Tank/wheel", -38)),
        ("machine gun", 2.6, one(MACHINE_GUN)),
        ("rockets", 2.1, one(ROCKETS)),
        ("shotgun", 2.1, one(SHOTGUN)),
        ("tesla", 2.2, one(TESLA)),
        ("tank turret", 3.8, one(TANK_TURRET)),
    ]
    zombies = [
        ("basic", 2.1, dead("basic")),
        ("skin 2", 2, dead("basic_1")),
        ("skin 3", 2, dead("basic_2")),
        ("skin 4", 2, dead("basic_3", 190)),
        ("armored", 2.1, dead("armored")),
        ("exploding", 2.3, dead("exploding")),
        ("corrosive", 2.1, dead("corrosive")),
        ("mortar", 2.1, dead("mortar")),
        ("its back", 2.3, dead("mortar", 200)),
        ("thrower", 2.3, dead("thrower")),
        ("survivor", 2.2, one("models/Npc/survivor", pose={"l_arm": (0, 0, 150)})),
    ]
    giants = [
        ("heavy", 6.6, dead("heavy")),
        ("boss", 7, dead("boss")),
        ("boss corrosive", 6.4, dead("boss_corrosive")),
        ("boss thrower", 7, dead("boss_thrower")),
        ("mother", 7.6, dead("mother")),
        ("boss charger", 9.4, dead("boss_charger")),
    ]
    things = [
        ("health", 3.2, one("models/Resources/hpbox", 190)),
        ("ammunition", 3.2, one("models/Resources/ammobox", 190)),
        ("container", 2.3, one("models/Resources/container")),
        ("barrel", 1.8, one("models/gameobjects/barrel")),
        ("on fire", 1.8, one("models/gameobjects/barrel", hide=())),
        ("nitro", 1.5, one("models/Resources/nitro")),
        ("mine", 2, one("models/gameobjects/landmine")),
        ("coin", 1.4, one("models/Resources/coin")),
        ("gems", 1.2, one("models/Resources/gem_1")),
        ("", 1.2, one("models/Resources/gem_2")),
    ]
    buildings = [
        ("house", 10, one("models/buildings/house")),
        ("its back", 10.5, one("models/buildings/house_blue", 190)),
        ("barn", 13.5, one("models/buildings/barn")),
        ("water tower", 6.5, one("models/buildings/water_tower")),
        ("gate", 13, one("models/buildings/gate", -10)),
    ]
    land = [
        ("acacia", 6.7, one("models/scenery/acacia")),
        ("pine", 4.4, one("models/scenery/pine")),
        ("dead tree", 5.5, one("models/scenery/dead_tree")),
        ("fence", 4.8, one("models/scenery/fence")),
        ("wreck", 4.6, one("models/scenery/wreck")),
        ("sign", 2.8, one("models/scenery/sign", -5)),
        ("rocks", 3, one("models/scenery/rock_1")),
        ("", 2.4, one("models/scenery/rock_2")),
        ("grass", 1.6, one("models/scenery/tuft")),
    ]
    # The test that counts: everything at the angle and scale of the chase camera on a screen of 720 lines.
    phone = [
        ("", 4, car("buggy", MACHINE_GUN, "mod4", 190)),
        ("", 4, car("pickup", ROCKETS, None, 190)),
        ("", 5, car("tank", TANK_TURRET, None, 190)),
    ]
    phone += [("", 2.7, dead(kind))
              for kind in ("basic", "basic_1", "armored", "exploding", "corrosive", "mortar", "thrower")]
    phone += [("as large as on a phone", 2.7, one("models/Npc/survivor"))]
    phone += [("", metres, dead(kind))
              for kind, metres in (("heavy", 6), ("boss", 6), ("boss_corrosive", 6), ("mother", 7))]
    phone += [("", 3.8, one(f"models/Resources/{name}", 190)) for name in ("hpbox", "ammobox")]
    phone += [
        ("", 2.2, one(f"models/{name}"))
        for name in ("Resources/container", "gameobjects/barrel", "Resources/nitro", "gameobjects/landmine",
                     "Resources/coin")
    ]

    # Height for a width of 2000, where the ground line lies, how steeply the camera looks down.
    rows = (
        (vehicles, 370, 0.6, 32),
        (pieces, 430, 0.66, 32),
        (zombies, 340, 0.74, 32),
        (giants, 600, 0.8, 32),
        (things, 360, 0.62, 32),
        (buildings, 560, 0.67, 32),
        (land, 430, 0.74, 32),
        (phone, 230, 0.6, 54),
    )
    heights = [height * width // 2000 for _, height, _, _ in rows]
    page = Image.new("RGB", (width, sum(heights)))
    pen, top = ImageDraw.Draw(page), 0
    try:
        font = ImageFont.truetype("DejaVuSans-Bold.ttf", width // 100)
    except OSError:
        font = ImageFont.load_default()
    for (items, _, foot, pitch), height in zip(rows, heights):
        picture, captions = row(items, width, height, pitch, foot, smooth)
        page.paste(developed(*picture, vignette=0), (0, top))
        top += height
        for caption, x in captions:
            pen.text((x, top - width // 100), caption, "#6b4a2c", font, "ms")
    return page


def contact_sheet(names, columns=8, cell=240):
    """Each model as large as its cell allows, from the front and above, with its name and its longest side."""
    page = Image.new("RGB", (cell * min(columns, len(names)), cell * math.ceil(len(names) / columns)))
    for i, name in enumerate(names):
        low, high = MODELS[name].bounds()
        scene, reach = Scene(), np.linalg.norm(high - low)
        stand(scene, name, 0, 0, 150, hide=(*HIDDEN, "index_flare"))
        target = rotation(0, 150) @ ((low + high) / 2 * (1, 0, 1)) + (0, (high - low)[1] / 2, 0)
        tile = developed(*scene.draw((cell, cell), target + reach * np.array((0, 4, -4.4)), target, paper, 9.5,
                                     fog=False), vignette=0)
        ImageDraw.Draw(tile).text((4, 2), f"{name.rpartition('/')[2]} {max(high - low):.1f} m", INK)
        page.paste(tile, (i % columns * cell, i // columns * cell))
    return page


if __name__ == "__main__":
    if sys.argv[1:] == ["list"]:
        for name in MODELS:
            points = np.concatenate([part.vertices + part.pivot for part in build(name)])
            size = " x ".join(f"{length:.2f}" for length in points.max(0) - points.min(0))
            print(f"{name:45} {size:20} {sum(len(part.triangles) for part in build(name)):5} triangles")
    elif sys.argv[1:]:
        for word in sys.argv[1:]:
            if not any(word in name for name in MODELS):
                sys.exit(f'No model has "{word}" in its path. `preview.py list` names them all.')
        contact_sheet([name for name in MODELS if any(word in name for word in sys.argv[1:])]).save("models.png")
    else:
        sheet().save("sheet.jpg", quality=74, optimize=True)
        battle().save("scene.jpg", quality=90, optimize=True)
