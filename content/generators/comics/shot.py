"""One picture of a comic: the game's models on flat ground, in hard light and with ink around them.

The camera stands towards +Z, so +X is to the right. Heading 0 faces it, heading 90 faces right.
"""

import math
from typing import NamedTuple

import convoy
import numpy as np
from baking import face_normals, flat_view, rasterize, view_axes
from clips import HANGING
from models import MODELS
from PIL import Image
from scene import HIDDEN, Scene, walk
from shapes import rgb, rotation
from vehicles import WHEEL_ORDER

PATHS = {path.rpartition("/")[2]: path for path in MODELS}
CROWD = "basic", "basic_1", "basic_2", "armored", "basic_3", "basic_1", "basic", "basic_2"

SUN = np.array([-0.52, 0.64, 0.565])  # towards it: above left, as in the GUI
BOUNCE = rgb("#6b5c52")  # the light from below
INK = rgb("#2a1a16")
SHADOW_TEXELS = 1280
OUTLINE = 0.035  # what stands out from its neighbour by this share of its distance gets a line
ROWS = 48  # shaded at once, so that they stay in the cache


class Weather(NamedTuple):
    sun: str
    shade: str  # the light from the sky
    horizon: str  # also the colour of the haze
    zenith: str
    sight: float = 260  # metres to full haze


class Camera:
    """Sees `span` metres from left to right at its target."""

    def __init__(self, size, eye, target, span):
        self.size, self.eye, self.target, self.span = size, np.array(eye, float), np.array(target, float), span
        self.distance = math.dist(eye, target)
        self.forward = (self.target - self.eye) / self.distance
        self.right, self.up = view_axes(self.forward)
        self.focal = size[0] * self.distance / span

    def project(self, points):
        """Homogeneous pixel positions."""
        offset = np.asarray(points) - self.eye
        far = offset @ self.forward
        x, y = self.focal * (offset @ self.right), self.focal * (offset @ self.up)
        return np.stack([self.size[0] / 2 * far + x, self.size[1] / 2 * far - y, far], -1)

    def rays(self, x, y):
        """Each reaches one metre ahead."""
        across, down = (x - self.size[0] / 2) / self.focal, (y - self.size[1] / 2) / self.focal
        return self.forward + np.outer(across, self.right) - np.outer(down, self.up)


class Shot(Scene):
    """`ground` gives the colours of the plane y = 0 at x and z. Models go by the last word of their path."""

    def __init__(self, weather, ground):
        super().__init__()
        self.weather, self.ground = weather, ground
        self.captions, self.balloons = [], []
        self.random = np.random.default_rng(7)

    def put(self, name, x, z, heading=0, scale=1, y=0, pose=None):
        """Stands it at the height y. Returns the shot, as all that follow do."""
        low, high = MODELS[PATHS[name]].bounds()
        centred = -low[1] > 0.6 * high[1]
        hidden = HIDDEN + ("Flames",) * (name != "campfire")
        self.add(PATHS[name], (x, y - centred * low[1] * scale, z), heading, pose=pose, hide=hidden, scale=scale)
        return self

    def row(self, name, start, end, count, heading=0, scale=1):
        for x, z in np.linspace(start, end, count):
            self.put(name, x, z, heading, scale)
        return self

    def strew(self, name, xs, zs, count, scale=1):
        for _ in range(count):
            self.put(name,
                     *(self.random.uniform(*limits) for limits in (xs, zs, (0, 360), (0.8 * scale, 1.25 * scale))))
        return self

    def shape(self, *shapes, lamp=0.0):
        for shape in shapes:
            self.add_shape(shape, lamp)
        return self

    def person(self, name, x, z, heading=0, y=0, **limbs):
        return self.put(name, x, z, heading, y=y, pose=HANGING | limbs)

    def zombie(self, kind, x, z, heading=0, scale=1.0):
        walk(self, kind, x, z, heading, self.random.random(), scale)
        return self

    def horde(self, xs, zs, count, heading=0, kinds=CROWD):
        """As many of them as find room."""
        taken = []
        for _ in range(8 * count):
            place = self.random.uniform(*xs), self.random.uniform(*zs)
            if len(taken) < count and all(math.dist(place, other) > 1.3 for other in taken):
                taken.append(place)
                self.zombie(kinds[len(taken) % len(kinds)], *place, heading + 14 * self.random.normal())
        return self

    def truck(self, name, x, z, heading):
        self.put(name, x, z, heading, y=1.1)
        for side, end in WHEEL_ORDER:
            hub = rotation(0, heading) @ (side * convoy.HALF_TRACK, convoy.WHEEL_RADIUS, end * convoy.HALF_BASE)
            self.add("vehicles/Convoy/wheel", hub + (x, 0, z), heading + 90 - 90 * side)
        return self

    def look(self, eye, target, span):
        self.view = eye, target, span
        return self

    def caption(self, text, corner=(0, 0)):
        """The narrator's voice; 0 0 is the upper left corner, 1 1 the lower right."""
        self.captions.append((text, corner))
        return self

    def say(self, text, at, mouth):
        """A balloon, its middle `at` these shares of width and height. It points to `mouth`, a place in the world."""
        self.balloons.append((text, at, mouth))
        return self

    def pixel_of(self, point, size):
        x, y, far = Camera(size, *self.view).project(point)
        return x / far, y / far

    def picture(self, size, smooth=2):
        """`smooth` is the number of samples along each side of a pixel."""
        exposure = Exposure(self, Camera((size[0] * smooth, size[1] * smooth), *self.view))
        return Image.fromarray(exposure.pixels(line=smooth)).reduce(smooth)


class Exposure:
    """Draws a shot. Faces are flat and shadows hard, so most of the light is found once for each triangle."""

    def __init__(self, shot, camera):
        self.camera, self.weather, self.ground = camera, shot.weather, shot.ground
        corners, colours, lamps = (np.concatenate(rows) for rows in (shot.corners, shot.colours, shot.lamps))
        places = camera.project(corners)
        self.seen, self.nearness = rasterize(places[:, ::-1], np.ones(places.shape[:2]), *camera.size, culled=True)

        self.normals, self.glows = face_normals(corners), lamps > 0
        paint = colours[:, 0, :3]
        self.sky_light, self.sunlight = rgb(self.weather.shade), rgb(self.weather.sun) * 0.72
        ambient = BOUNCE + (self.sky_light - BOUNCE) * np.clip(self.normals[:, 1:2] * 0.3 + 0.75, 0, 1)
        self.in_shade = paint * np.where(self.glows[:, None], 1, ambient)
        self.from_sun = paint * self.sunlight * (np.clip(self.normals @ SUN, 0, 1) * ~self.glows)[:, None]

        # Baked openness, as a plane over the picture that is still to be divided by the nearness.
        self.openness = np.zeros((len(corners), 3))
        proper = np.abs(np.linalg.det(places)) > 1e-9
        self.openness[proper] = np.linalg.solve(places[proper], 0.4 + 0.6 * colours[proper, :, 3:])[..., 0]

        self.shadow_view = -SUN, camera.target, max(2.6 * camera.span, 1.5 * camera.distance), SHADOW_TEXELS
        self.shadows = rasterize(*flat_view(corners[~self.glows], *self.shadow_view), SHADOW_TEXELS, SHADOW_TEXELS)[1]

    def pixels(self, line):
        """`line` is the width of the ink."""
        width, height = self.camera.size
        pixels, ink = np.empty((height, width, 3), np.uint8), self.outlines(line)
        for top in range(0, height, ROWS):
            rows = slice(top, min(top + ROWS, height))
            y, x = np.mgrid[rows, 0:width].reshape(2, -1) + 0.5
            colour = self.shaded(x, y, self.seen[rows].ravel(), self.nearness[rows].ravel(), ink[rows].ravel())
            pixels[rows] = np.clip(colour * 255, 0, 255).reshape(-1, width, 3)
        return pixels

    def outlines(self, line):
        near = np.maximum(self.nearness, 0).astype(np.float32)
        around = np.pad(near, line, "edge")
        # Across a flat face the nearness is the mean of its neighbours', however steeply the face is seen.
        across = around[line:-line, : -2 * line] + around[line:-line, 2 * line :]
        down = around[: -2 * line, line:-line] + around[2 * line :, line:-line]
        return np.minimum(across, down) < (2 - OUTLINE) * near

    def shaded(self, x, y, triangle, nearness, ink):
        rays, eye = self.camera.rays(x, y), self.camera.eye
        to_ground = eye[1] / np.maximum(-rays[:, 1], 1e-6)
        solid = np.flatnonzero(nearness * to_ground > 1)
        bare = np.flatnonzero((nearness * to_ground <= 1) & (to_ground < self.weather.sight))

        horizon = rgb(self.weather.horizon)
        colour = horizon + np.outer(self.height_in_sky(rays), rgb(self.weather.zenith) - horizon)

        where = eye + rays[bare] * to_ground[bare, None]
        light = self.sky_light + np.outer(self.sunshine(where), self.sunlight * SUN[1])
        colour[bare] = self.hazy(self.ground(where[:, 0], where[:, 2]) * light, to_ground[bare])

        face, far = triangle[solid], 1 / nearness[solid]
        sun = self.sunshine(eye + rays[solid] * far[:, None], self.normals[face])
        across, down, rest = self.openness[face].T
        lit = ((self.in_shade[face] + self.from_sun[face] * sun[:, None])
               * ((across * x[solid] + down * y[solid] + rest) * far)[:, None])
        inked = ink[solid] & ~self.glows[face]
        lit[inked] = 0.25 * lit[inked] + 0.75 * INK
        colour[solid] = self.hazy(lit, far * ~self.glows[face])
        return colour

    def height_in_sky(self, rays):
        """0 at the horizon and 1 at the picture's upper edge, unless that lies very low."""
        top = self.camera.rays(np.zeros(1), np.zeros(1))[0, 1]
        return np.clip(rays[:, 1] / max(top, 0.1), 0, 1)

    def sunshine(self, points, normals=0):
        texel = self.shadow_view[2] / SHADOW_TEXELS
        place, depth = flat_view(points + normals * 1.5 * texel, *self.shadow_view)
        u, v = place[:, 0].astype(int), place[:, 1].astype(int)
        outside = (np.minimum(u, v) < 0) | (np.maximum(u, v) >= SHADOW_TEXELS)
        return outside | (self.shadows.take(v * SHADOW_TEXELS + u, mode="clip") < depth + texel)

    def hazy(self, colour, far):
        return colour + (rgb(self.weather.horizon) - colour) * (np.minimum(far / self.weather.sight, 1) ** 1.5)[:, None]
