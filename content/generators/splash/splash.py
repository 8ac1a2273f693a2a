"""The splash pictures: a car on the run, a horde behind it, the title above. The loading window shows the same
scene from the roadside, with its middle kept calm for the title and the lines below it."""
import math
import sys
from pathlib import Path

import numpy as np
from PIL import Image, ImageOps

sys.path[:0] = [str(Path(__file__).parent.parent / folder) for folder in ("gui", "models")]
import scene as world
from ground import countryside
from title import title

LAND = (
    ("buildings/barn", 15.5, -17, 40), ("buildings/house", -14, -15, 0), ("buildings/water_tower", -13, -3.5, 20),
    ("scenery/acacia", 10, -7, 0), ("scenery/acacia", -8.5, -24, 60), ("scenery/acacia", 12.5, 4.5, 120),
    ("scenery/pine", -20, -8, 0), ("scenery/pine", 9, -31, 40), ("scenery/rock_1", 6.8, 0.5, 0),
    ("scenery/rock_2", -6.6, 4.2, 60), ("scenery/dead_tree", -9.5, 2.5, 10), ("scenery/sign", 4.9, -2.4, 10),
    ("gameobjects/barrel", -5.4, -1.8, 0),
)
FAR_SIDE = (
    ("buildings/water_tower", -7.5, 12.2, 20), ("scenery/acacia", -22, 16, 60), ("scenery/rock_2", -6, 7.5, 60),
    ("scenery/rock_1", -24, 0, 0), ("buildings/barn", -30, -33, 60), ("scenery/pine", -12, -23.5, 0),
)
HORDE = ("basic", "basic_1", "armored", "basic_2", "basic_3", "corrosive", "basic", "exploding", "basic_1", "thrower")

FROM_AHEAD = (3.4, 8.2, 15.5), (0, 2.6, -3.6)    # the eye, and where it looks
FROM_THE_SIDE = (13.5, 2.6, 0.5), (0, 4.5, -1.6)


def chase(size, view, land):
    scene, random = world.Scene(), np.random.default_rng(5)
    world.park(scene, "buggy", -0.3, 2.4, -14, world.MACHINE_GUN, "mod0", aim=158, steer=10)
    for name, x, z, heading in land:
        world.stand(scene, f"models/{name}", x, z, heading, hide=("Flames",))
    for i in range(7):
        scene.add("models/scenery/fence", (-6.2, 0, -8 - 4 * i), 90)
    for _ in range(260):
        x, z = random.uniform(-26, 26), random.uniform(-34, 9)
        if abs(x) > 3.8:
            scene.add("models/scenery/tuft", (x, 0, z), random.uniform(0, 360), scale=random.uniform(0.6, 1.3))

    taken = []
    while len(taken) < 46:
        z = -4.5 - abs(random.normal()) * 7
        x = random.normal() * (1.6 + 0.14 * abs(z))
        if all(math.hypot(x - a, z - b) > 1.25 for a, b in taken):
            taken.append((x, z))
            world.walk(scene, HORDE[len(taken) % len(HORDE)], x, z, random.normal() * 14, random.random())
    world.walk(scene, "heavy", 4.6, -16.5, -10, 0.2)

    for i in range(7):    # dust behind the wheels
        for side in (-0.9, 0.9):
            world.cubes(scene, (side + 0.12 * i, 0.25 + 0.07 * i, 0.2 - 0.55 * i), 4, 0.3 + 0.07 * i, 0.42 - 0.03 * i,
                         ("#b59a76", "#c2a885"), 40 + i, world.DUST, 0.6)

    def ground(x, z):
        return countryside(x, z, skid=lambda z: -0.3 - 0.24 * z)

    picture, glow = scene.draw(size, *view, ground, 50, smooth=2)
    return world.developed(dusk(picture), glow)


def dusk(picture):
    """Above the horizon the scene is bare fog: an evening sky takes its place and fades into it."""
    bare = np.clip(1 - np.abs(picture - world.FOG).max(-1) / 0.02, 0, 1)
    rows = np.flatnonzero(bare.mean(1) > 0.2)
    height = (rows.max() - np.arange(len(picture))) / rows.max()
    stops = (0, 0.45, 1), np.array([world.FOG, world.rgb("#f2c27c"), world.rgb("#6fa3a3")])
    sky = np.stack([np.interp(height, stops[0], stops[1][:, c]) for c in range(3)], -1)
    return picture + (sky[:, None] - picture) * bare[..., None]


def titled(picture):
    """With the title in its sky."""
    name, width = title(w=960, h=300), int(0.62 * picture.width)
    name = name.resize((width, int(width * 300 / 960)), Image.LANCZOS)
    picture = picture.convert("RGBA")
    picture.alpha_composite(name, ((picture.width - name.width) // 2, 0))
    return picture.convert("RGB")


if __name__ == "__main__":
    images = Path(sys.argv[1]) / "images"
    (images / "splash").mkdir(parents=True)
    picture = chase((1280, 720), FROM_AHEAD, LAND)
    titled(picture).save(images / "splash/splash_wide.jpg", quality=90)
    titled(ImageOps.fit(picture, (960, 640), Image.LANCZOS)).save(images / "splash/splash.jpg", quality=90)
    chase((1200, 675), FROM_THE_SIDE, FAR_SIDE).save(images / "main_bg.jpg", quality=90)
