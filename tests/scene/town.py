"""The small town in which the test scene drives: town.py FOLDER

Writes `scene/town.json` with the road and everything that stands about, the picture of the ground with its soft
shadows, the plants as one model, and the bodies of what a car can meet.
"""

import json
import math
import sys
from multiprocessing import Pool
from pathlib import Path

import numpy as np
from PIL import Image

sys.path.append(str(Path(__file__).parents[2] / "content/generators/models"))
from baking import Part, face_normals
from entry import UNLIT
from formats import geometry, model
from ground import countryside, noise
from models import build
from scene import Scene, soft_shadows, stand

SIZE, PIXELS = 236, 4096  # the ground: metres and pixels along each side
HALF, SQUARE = SIZE / 2, 30
EDGE = HALF - 40  # no car comes further: its driver would see where the world ends

# The road's bends, and where the car starts: x and z, which point east and north.
ROAD = (-44, -22), (-26, -36), (2, -33), (22, -38), (42, -28), (46, -4), (34, 12)
ROAD += (40, 32), (20, 41), (0, 30), (-22, 36), (-42, 28), (-36, 4)

# Model, x, z, heading.
BUILDINGS = (
    ("buildings/house", -7, -21, 180),
    ("buildings/house_blue", 14, -25, 170),
    ("buildings/house", 22, 24, -20),
    ("buildings/barn", 30, -14, -60),
    ("buildings/barn", -24, 22, 155),
    ("buildings/water_tower", -18, -47, 20),
    ("buildings/water_tower", 53, 16, 0),
    ("buildings/house_blue", -54, 8, 95),
    ("buildings/house", 2, 44, 185),
    ("scenery/wreck", -33, -24, 40),
    ("scenery/wreck", 34, 46, 110),
    ("scenery/wreck", 8, 22, -35),
    ("scenery/sign", -15, -29.5, 250),
    ("scenery/sign", 43, 10, 190),
    ("scenery/sign", -27, 39.5, 80),
)
# How many of each plant and rock are strewn about, and how much room each needs.
STREWN = {"acacia": (36, 4.5), "pine": (40, 3), "dead_tree": (12, 3.5), "rock_1": (34, 2.5), "rock_2": (40, 2)}
TRUNKS = {"acacia": 0.5, "pine": 0.4, "dead_tree": 0.5}  # half the width of what stops a car

# What falls over when it is hit, and its mass.
CRATE, BARREL, FENCE = "Resources/container", "gameobjects/barrel", "scenery/fence"
LOOSE = {CRATE: 12, BARREL: 20, FENCE: 15, "scenery/sign": 10}
ZOMBIES = "basic", "armored", "corrosive", "mortar", "thrower"
ZOMBIE_MASS = 40

GROUND = """Shader = model.shader
ShaderFlag _F01_Textured = true
Sampler albedoMap { map = scene/ground.jpg }
"""


def bent(corners, step=1.0):
    """A closed, smooth road through these corners, as points at equal distances."""
    corners = np.array(corners, float)
    # A curve from b to c that heads at both ends as their neighbours a and d want it.
    a, b, c, d = (np.roll(corners, shift, 0)[:, None] for shift in (1, 0, -1, -2))
    t = np.linspace(0, 1, 64, endpoint=False)[:, None]
    fine = (b + 0.5 * t * (c - a + t * (2 * a - 5 * b + 4 * c - d + t * (3 * (b - c) + d - a)))).reshape(-1, 2)
    fine = np.vstack([fine, fine[:1]])
    way = np.concatenate([[0], np.cumsum(np.linalg.norm(np.diff(fine, axis=0), axis=1))])
    at = np.arange(0, way[-1], way[-1] / round(way[-1] / step))
    return np.stack([np.interp(at, way, fine[:, i]) for i in (0, 1)], -1)


ROUTE = bent(ROAD)


def beside(along, aside=0.0):
    """A place on the road, or beside it to the left, and the heading there."""
    here, ahead = ROUTE[int(along) % len(ROUTE)], ROUTE[(int(along) + 1) % len(ROUTE)]
    way = (ahead - here) / np.linalg.norm(ahead - here)
    return here[0] + way[1] * aside, here[1] - way[0] * aside, math.degrees(math.atan2(*way))


def places(random):
    """Everything that stands in the town, as (model, x, z, heading, height of its foot)."""
    things = [(name, x, z, heading, 0) for name, x, z, heading in BUILDINGS]
    taken = [(x, z, 3 if "scenery" in name else 7.5) for name, x, z, _ in BUILDINGS]

    for along in (22, 62, 118, 176, 232):  # pyramids of crates in the way, barrels beside them
        for aside, row in ((-1.7, 0), (0, 0), (1.7, 0), (-0.85, 1), (0.85, 1), (0, 2)):
            x, z, heading = beside(along, aside + 0.7 * math.sin(along))
            things.append((CRATE, x, z, heading + random.uniform(-6, 6), row * 1.42))
        for aside in (-3.6, 3.9):
            things.append((BARREL, *beside(along + 3, aside), 0))
    for first, count, aside in ((30, 6, 5.6), (78, 7, -5.6), (140, 6, 5.8), (196, 8, -5.8), (250, 5, 5.8)):
        for i in range(count):
            x, z, heading = beside(first + 4.3 * i, aside)
            things.append((FENCE, x, z, heading + 90, 0))
    for along in (40, 46, 92, 98, 104, 150, 156, 206, 212, 262, 268):  # they gather where there is something to eat
        for _ in range(5):
            x, z, _ = beside(along + random.uniform(-3, 3), random.normal() * 4)
            if all(math.hypot(x - a, z - b) > room for a, b, room in taken):
                taken.append((x, z, 1.3))
                things.append((f"Enemies/Zombies/zombie_{random.choice(ZOMBIES, p=[0.72] + [0.07] * 4)}", x, z,
                               random.uniform(0, 360), 0))

    for kind, (count, room) in STREWN.items():
        while count:
            x, z = random.uniform(-HALF, HALF, 2)
            if np.linalg.norm(ROUTE - (x, z), axis=1).min() > room + 4.5 and all(
                math.hypot(x - a, z - b) > room + other for a, b, other in taken
            ):
                taken.append((x, z, room))
                things.append((f"scenery/{kind}", x, z, random.uniform(0, 360), 0))
                count -= 1
    return things


def tufts(random):
    """Dry grass. Each part has all of a square of land: hundreds of models would be a waste, a single one always in
    view."""
    squares = {}
    for x, z in random.uniform(-HALF, HALF, (4600, 2)):
        if np.linalg.norm(ROUTE - (x, z), axis=1).min() > 3.8 and noise(np.array(x), np.array(z), 17, 4) > 0.44:
            scene = squares.setdefault((x // SQUARE, z // SQUARE), Scene())
            scene.add("models/scenery/tuft", (x, 0, z), random.uniform(0, 360), scale=random.uniform(0.6, 1.25))
    parts = []
    for place, scene in squares.items():
        corners, colours = np.concatenate(scene.corners), np.concatenate(scene.colours)
        normals = np.repeat(face_normals(corners), 3, 0)
        triangles = np.arange(len(normals)).reshape(-1, 3)
        parts.append(Part(f"tufts{place}", (0, 0, 0), corners.reshape(-1, 3), normals,
                          colours.reshape(-1, 4) * 255, triangles))
    return parts


def paint(strip):
    """Some rows of the ground's picture, whose first one lies in the north."""
    rows, shadow = strip
    x, z = (np.arange(PIXELS)[None] + 0.5) * SIZE / PIXELS - HALF, HALF - (rows[:, None] + 0.5) * SIZE / PIXELS
    across, along = np.full(shadow.shape, 1e3), np.zeros(shadow.shape)
    for i, (start, end) in enumerate(zip(ROUTE, np.roll(ROUTE, -1, 0))):
        if not z.min() - 9 < start[1] < z.max() + 9:
            continue
        near = slice(*np.clip((start[0] + HALF + np.array((-9, 9))) * PIXELS / SIZE, 0, PIXELS).astype(int))
        way = end - start
        dx, dz = x[:, near] - start[0], z - start[1]
        on = np.clip((dx * way[0] + dz * way[1]) / (way @ way), 0, 1)
        distance = np.hypot(dx - on * way[0], dz - on * way[1])
        nearer = distance < across[:, near]
        across[:, near][nearer] = distance[nearer]
        along[:, near][nearer] = (i + on[nearer]) * np.linalg.norm(way)
    colour = countryside(x, z, (across, along))
    return np.clip(colour * (1 - 0.55 * shadow[..., None]) * 255 + 0.5, 0, 255).astype(np.uint8)


def ground(things):
    scene = Scene()
    for name, x, z, heading, _ in things:
        if not mass_of(name):
            stand(scene, f"models/{name}", x, z, heading)
    shadow = soft_shadows(np.concatenate(scene.corners), np.zeros(3), SIZE, PIXELS // 4)
    shadow = np.asarray(Image.fromarray(shadow.astype(np.float32)).resize((PIXELS, PIXELS), Image.BILINEAR))
    with Pool(4) as pool:
        strips = pool.map(paint, [(rows, shadow[rows]) for rows in np.array_split(np.arange(PIXELS), 64)])
    return Image.fromarray(np.concatenate(strips))


def is_zombie(name):
    return "zombie" in name


def mass_of(name):
    return ZOMBIE_MASS if is_zombie(name) else LOOSE.get(name, 0)


def bounds(name):
    points = np.concatenate([part.vertices + part.pivot for part in build(f"models/{name}") if part.name not in UNLIT])
    return points.min(0), points.max(0)


def body(name):
    """The box that stands for a thing in the physics."""
    low, high = bounds(name)
    size, middle = (high - low) * (0.94, 1, 0.94), (low + high) / 2
    if trunk := TRUNKS.get(name.rpartition("/")[2]):
        size[[0, 2]], middle[[0, 2]] = 2 * trunk, 0
    if mass := mass_of(name):
        middle = np.zeros(3)  # bodies turn about their origin
    (a, b, c), (x, y, z) = size, middle
    return f"""<Body friction="0.6">
    <Shape type="box" mass="{mass}" a="{a:.3f}" b="{b:.3f}" c="{c:.3f}">
        <Pos x="{x:.3f}" y="{y:.3f}" z="{z:.3f}"/>
    </Shape>
</Body>
"""


def actor(name, x, z, heading, foot):
    """A thing as the properties of its actor."""
    low, high = bounds(name)
    y = foot + 0.01 + ((high - low)[1] / 2 if mass_of(name) else -low[1])
    half = math.radians(heading) / 2
    short = name.rpartition("/")[2]
    properties = {
        "class": "cActorTarget" if name in LOOSE else "cActorMesh",
        "RenderModelFilename": f"scene/{short}.h3d" if name in LOOSE else f"models/{name}.h3d",
        "PhysicsFilename": f"scene/{short}.xml",
        "Position": f"{x:.2f} {y:.3f} {z:.2f}",
        "Orientation": f"0 {math.sin(half):.4f} 0 {math.cos(half):.4f}",
    }
    if name == BARREL:
        properties["EffectFilename"] = "particles/carexplode.pyro"
    if is_zombie(name):  # those that only differ in dress move alike
        properties |= {"class": "cActorWalker", "AnimationFilename": f"models/{name.rstrip('_123')}.anim"}
    return properties


def write_model(folder, name, parts):
    (folder / f"{name}.geo").write_bytes(geometry(parts))
    (folder / f"{name}.h3d").write_text(model(name, f"scene/{name}.geo", parts, lambda part: "painted.material"))


def main(folder):
    folder.mkdir(parents=True, exist_ok=True)
    random = np.random.default_rng(4)
    things = places(random)
    actors = [actor(*thing) for thing in things]
    for x, z in ((EDGE, 0), (-EDGE, 0), (0, EDGE), (0, -EDGE)):
        actors.append({"class": "cActorMesh", "PhysicsFilename": f"scene/edge_{'x' if z else 'z'}.xml",
                       "Position": f"{x} 0 {z}"})
    town = {"road": [{"x": round(x, 2), "z": round(z, 2)} for x, z in ROUTE], "actors": actors}
    (folder / "town.json").write_text(json.dumps(town, indent=1) + "\n")
    for name in {name for name, *_ in things}:
        (folder / f"{name.rpartition('/')[2]}.xml").write_text(body(name))
    for name, a, c in (("edge_x", 2 * EDGE, 1), ("edge_z", 1, 2 * EDGE)):
        (folder / f"{name}.xml").write_text(f'<Body><Shape type="box" a="{a}" b="20" c="{c}"/></Body>\n')
    for name in LOOSE:  # with the origin in the middle, about which they tumble
        middle = sum(bounds(name)) / 2
        parts = [part._replace(pivot=part.pivot - middle) for part in build(f"models/{name}") if part.name not in UNLIT]
        write_model(folder, name.rpartition("/")[2], parts)
    write_model(folder, "tufts", tufts(random))
    ground(things).save(folder / "ground.jpg", quality=90)
    (folder / "ground.material").write_text(GROUND)


if __name__ == "__main__":
    main(Path(sys.argv[1]) / "scene")
