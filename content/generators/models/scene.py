"""Draws placed models on flat ground in the game's own light: for the splash screen, and to judge models by."""

import math

import numpy as np
from baking import face_normals, flat_view, rasterize, view_axes
from clips import WALK, placed, pose_at
from entry import UNLIT
from models import build
from PIL import Image
from shapes import *
from vehicles import WHEEL_ORDER, WHEELS

SUN = np.array([0.587, 0.656, -0.475])  # towards the sun
SUNLIGHT, SKY, EARTH = rgb("#ffedc7") * 1.15, rgb("#6b809e"), rgb("#38332e")
FOG, FOG_DISTANCE = rgb("#adc2cc"), 170.0
UP = np.array([0.0, 1, 0])
HIDDEN = "muzzle_flash", "brake_light", "bulletpos"  # meshes that the game shows only now and then

MACHINE_GUN, SHOTGUN = "vehicles/Weapons/machine_gun_mk2", "vehicles/Weapons/shotgun_mk3"
ROCKETS, TESLA = "vehicles/Weapons/rocket_launcher_mk3", "vehicles/Weapons/tesla_mk3"
TANK_TURRET = "vehicles/Weapons/tank_turret_mk2"
DUST = 0.001  # as a `lamp`: drawn without light, but too weak to bloom


class Scene:
    """Collects placed models, then draws them."""

    def __init__(self):
        self.corners, self.colours, self.lamps = [], [], []

    def add(self, name, at, heading=0.0, tilt=(0, 0), pose=None, hide=HIDDEN, scale=1.0):
        """`pose` turns the limbs of a figure. Heading 0 looks along +Z."""
        turn = rotation(tilt[0], heading, tilt[1])
        places = placed({part.name: part.pivot for part in build(name)}, pose, 1) if pose else {}
        for part in build(name):
            if part.name not in hide:
                limb, joint = places.get(part.name, (np.eye(3), part.pivot))
                points = part.vertices @ limb.T + joint
                self.corners.append((points * scale @ turn.T + at)[part.triangles])
                self.colours.append(part.colours[part.triangles] / 255)
                self.lamps.append(np.full(len(part.triangles), 0.6 * (part.name in UNLIT)))

    def add_shape(self, shape, lamp=0.0):
        """`lamp` above 0 draws without light; it is also the strength of the bloom."""
        self.corners.append(shape.corners)
        self.colours.append(shape.colours)
        self.lamps.append(np.full(len(shape.corners), lamp))

    def draw(self, size, eye, target, ground, view=60.0, smooth=2, fog=True):
        """The picture and its glowing part, as floats. `ground` gives the colours of the plane y = 0 at x and z, `view`
        is the vertical angle in degrees, `smooth` the number of samples along each side of a pixel."""
        corners, colours, lamps = (np.concatenate(rows) for rows in (self.corners, self.colours, self.lamps))
        width, height = size[0] * smooth, size[1] * smooth
        eye, target = np.asarray(eye, float), np.asarray(target, float)
        forward = (target - eye) / np.linalg.norm(target - eye)
        right, up = view_axes(forward)
        focal = height / 2 / math.tan(math.radians(view / 2))
        offset = corners - eye
        far = offset @ forward
        across, down = width / 2 * far + focal * (offset @ right), height / 2 * far - focal * (offset @ up)
        places = np.stack([across, down, far], -1)
        seen, _ = rasterize(places[:, ::-1], np.ones(far.shape), width, height, culled=True)
        normals, light, inverse = face_normals(corners), Light(corners), np.zeros_like(places)
        proper = np.abs(np.linalg.det(places)) > 1e-9
        inverse[proper] = np.linalg.inv(places[proper])

        def surface(triangle, x, y):
            """Where the triangle lies at these pixels, its normal, its colour and how much it glows."""
            weights = np.einsum("ni,nij->nj", np.stack([x, y, np.ones(len(x))], -1), inverse[triangle])
            weights /= weights.sum(1, keepdims=True)
            where, paint = (np.einsum("nj,njk->nk", weights, values[triangle]) for values in (corners, colours))
            return where, normals[triangle], paint, lamps[triangle]

        def shaded(triangle, x, y):
            ray = forward + ((x - width / 2) / focal)[:, None] * right - ((y - height / 2) / focal)[:, None] * up
            where = eye + ray * np.where(ray[:, 1] < -1e-3, -eye[1] / np.minimum(ray[:, 1], -1e-3), 1e4)[:, None]
            colour, lamp, hit = np.zeros(where.shape), np.zeros(len(where)), triangle >= 0
            where[hit], normal, paint, lamp[hit] = surface(triangle[hit], x[hit], y[hit])
            haze = np.clip(np.linalg.norm(where - eye, axis=1) / FOG_DISTANCE, 0, 1) ** 2 * fog
            lit = paint[:, :3] * paint[:, 3:] * light.at(where[hit], normal)
            colour[hit] = np.where(lamp[hit, None] > 0, paint[:, :3] * 1.05, lit)
            bare = ~hit & (haze < 1)
            colour[bare] = ground(*where[bare].T[::2]) * light.on_ground(where[bare])
            colour += (FOG - colour) * haze[:, None]
            return colour, colour * lamp[:, None]

        layers = np.zeros((2, height, width, 3), np.float32)
        for top in range(0, height, 64):  # the arrays for all of it would take gigabytes
            triangle = seen[top : top + 64]
            y, x = np.mgrid[top : top + len(triangle), 0:width] + 0.5
            layers[:, top : top + 64] = np.reshape(shaded(triangle.ravel(), x.ravel(), y.ravel()), (2, -1, width, 3))
        return [layer.reshape(size[1], smooth, size[0], smooth, 3).mean((1, 3)) for layer in layers]


class Light:
    """Sun and sky over these triangles, and the shadows that they cast."""

    TEXELS, COVER = 4096, 1024  # along the sides of the pictures in which the shadows are looked up

    def __init__(self, corners):
        low, high = corners.min((0, 1)), corners.max((0, 1))
        self.centre, self.extent = (low + high) / 2, np.linalg.norm(high - low) * 1.05
        view = flat_view(corners, -SUN, self.centre, self.extent, self.TEXELS)
        self.lit = rasterize(*view, self.TEXELS, self.TEXELS)[1]
        self.under = soft_shadows(corners, self.centre, self.extent, self.COVER)

    def at(self, where, normal):
        facing = normal @ SUN
        sun = np.zeros(len(where))
        sun[facing > 0] = facing[facing > 0] * self.sunshine((where + normal * 0.05)[facing > 0])
        return EARTH + (SKY - EARTH) * (normal[:, 1:2] * 0.5 + 0.5) + SUNLIGHT * sun[:, None]

    def on_ground(self, where):
        place, _ = flat_view(where, UP, self.centre, self.extent, self.COVER)
        u, v = np.clip(place[:, :2], 0, self.COVER - 1).astype(int).T
        return self.at(where, np.broadcast_to(UP, where.shape)) * (1 - 0.55 * self.under[v, u])[:, None]

    def sunshine(self, points, samples=16):
        """The share of the sun that reaches a point: shadows have soft edges."""
        place, depth = flat_view(points, -SUN, self.centre, self.extent, self.TEXELS)
        reach, sun = 0.09 * self.TEXELS / self.extent, np.zeros(len(points))
        for i in range(samples):
            radius = reach * math.sqrt((i + 0.5) / samples)
            u, v = place[:, 0] + radius * math.cos(2.4 * i), place[:, 1] + radius * math.sin(2.4 * i)
            outside = (u < 0) | (v < 0) | (u >= self.TEXELS) | (v >= self.TEXELS)
            u, v = (np.clip(w, 0, self.TEXELS - 1).astype(int) for w in (u, v))
            sun += (outside | (self.lit[v, u] < depth + 0.03)) / samples
        return sun


def soft_shadows(corners, centre, extent, pixels):
    """How much of the sky the ground loses, for a square region of it. Seen from below: the lower a thing hangs over
    the ground, the darker the ground under it."""
    height = -rasterize(*flat_view(corners, UP, centre * (1, 0, 1), extent, pixels), pixels, pixels)[1]
    under = np.where(np.isfinite(height), np.exp(-np.maximum(height, 0) / 0.9), 0)
    return 0.6 * blurred(under, 0.16 * pixels / extent) + 0.4 * blurred(under, 0.6 * pixels / extent)


def blurred(values, radius):
    """Three box filters, nearly a Gaussian."""
    n = max(1, int(radius))
    for _ in range(3):
        for axis in (0, 1):
            sums = np.cumsum(np.pad(values, [(n + 1, n) if k == axis else (0, 0) for k in (0, 1)], mode="edge"), axis)
            size = sums.shape[axis] - 2 * n - 1
            values = ((np.take(sums, range(2 * n + 1, 2 * n + 1 + size), axis)
                       - np.take(sums, range(size), axis)) / (2 * n + 1))
    return values


def developed(picture, glow, vignette=0.25):
    """Bloom, a soft shoulder for the brightest faces, a little more colour, a warm cast and a vignette."""
    height, width = picture.shape[:2]
    bright = np.maximum(picture - 0.95, 0) * 0.4 + glow
    halo = [blurred(bright[..., c], height / 120) + blurred(bright[..., c], height / 30) for c in range(3)]
    picture = picture + 0.6 * np.stack(halo, -1)
    picture = np.where(picture > 0.8, 0.8 + 0.2 * np.tanh((picture - 0.8) / 0.22), picture)
    grey = picture.mean(-1, keepdims=True)
    picture = (grey + (picture - grey) * 1.12) * (1.03, 1.0, 0.95)
    y, x = np.mgrid[-1 : 1 : height * 1j, -1 : 1 : width * 1j]
    picture = picture * (1 - vignette * ((x * x + y * y) / 2) ** 1.5)[..., None]
    return Image.fromarray((np.clip(picture, 0, 1) * 255 + 0.5).astype(np.uint8))


def stand(scene, name, x, z, heading=0.0, **options):
    """Puts a model on the ground, wherever its origin is."""
    lowest = min((part.vertices[:, 1] + part.pivot[1]).min() for part in build(name) if part.name not in UNLIT)
    scene.add(name, (x, -lowest * options.get("scale", 1.0), z), heading, **options)


def walk(scene, kind, x, z, heading, stride, scale=1.0):
    """A zombie on its way, `stride` from 0 to 1."""
    stand(scene, f"models/Enemies/Zombies/zombie_{kind}", x, z, heading, pose=pose_at(WALK, stride), scale=scale)


def park(scene, kind, x, z, heading, weapon, kit=None, aim=0.0, steer=0.0, hide=HIDDEN):
    """A car on its wheels with its gun mounted. Returns the muzzle's position."""
    folder = f"vehicles/{kind.title()}"
    track, hub, base, radius = WHEELS[kind]
    turn, at = rotation(0, heading), np.array([x, radius - hub, z])
    for name in (kind, kit) if kit else (kind,):
        scene.add(f"{folder}/{name}", at, heading, hide=hide)
    for side, end in WHEEL_ORDER:
        facing = heading + (0 if side > 0 else 180) + (steer if end > 0 else 0)
        scene.add(f"{folder}/wheel", at + turn @ (side * track, hub, end * base), facing)
    mount = next(part for part in build(f"{folder}/{kind}") if part.name == "turret_mount")
    top = at + turn @ np.add(mount.pivot, (0, mount.vertices[:, 1].max(), 0))
    scene.add(weapon, top, heading + aim, hide=hide)
    muzzle = next(part for part in build(weapon) if part.name == "bulletpos")
    return top + rotation(0, heading + aim) @ muzzle.pivot


def cubes(scene, at, count, reach, size, colours, seed, lamp=0.0, flat=1.0):
    """Fire, smoke, dust and splashes are all the same little cube."""
    random = np.random.default_rng(seed)
    for _ in range(count):
        way = random.normal(size=3)
        x, y, z = at + way * random.uniform(0.1, 1) ** 0.5 * reach / np.linalg.norm(way) * (1, flat, 1)
        edge = size * random.uniform(0.35, 1)
        cube = box((edge, edge, edge), colour=colours[random.integers(len(colours))], bevel=0)
        scene.add_shape(cube.turned(*random.uniform(0, 90, 3)).at(x, max(y, edge / 2), z), lamp)
