"""The dome of the sky over a level: a gradient and a few flat clouds."""

import math
import sys
from pathlib import Path
from types import SimpleNamespace

import numpy as np
from canvas import rgb, smooth

sys.path.append(str(Path(__file__).parents[1] / "models"))
import formats

ALTITUDES = -90, 0, 2, 5, 9, 14, 20, 30, 50, 90  # of the rings, degrees
SIDES = 32
CLOUDS = 16


def _direction(bearing, altitude):
    bearing, altitude = math.radians(bearing), math.radians(altitude)
    return np.array((math.cos(altitude) * math.sin(bearing), math.sin(altitude),
                     math.cos(altitude) * math.cos(bearing)))


def _colour(light, altitude):
    """At the horizon it is that of the fog, so that far land melts into it."""
    return rgb(light.fog) + (rgb(light.zenith) - rgb(light.fog)) * smooth(-4, 30, altitude) * (altitude > 0)


def _quads(light):
    """Each with four (place, colour), counter-clockwise from within."""

    def quad(left, right, low, high, distance, colour):
        corners = (left, low), (right, low), (right, high), (left, high)
        return [(_direction(bearing, altitude) * distance, colour(altitude)) for bearing, altitude in corners]

    for bearing in np.arange(SIDES) * 360 / SIDES:
        for low, high in zip(ALTITUDES, ALTITUDES[1:]):
            yield quad(bearing + 360 / SIDES, bearing, low, high, 1, lambda altitude: _colour(light, altitude))

    random = np.random.default_rng(3)
    for cloud in range(CLOUDS):
        bearing, altitude = (cloud + random.random()) * 360 / CLOUDS, random.uniform(4, 17)
        half, thick = random.uniform(3, 6) + altitude * 0.15, 0.35 + altitude * 0.04
        for layer in range(3):
            colour = _colour(light, altitude) + (rgb(light.sun) - _colour(light, altitude)) * (0.35 + 0.15 * layer)
            yield quad(bearing + half, bearing - half, altitude, altitude + thick, 0.96 - 0.002 * cloud,
                       lambda _: colour)
            bearing, altitude, half = bearing + random.uniform(-0.3, 0.3) * half, altitude + thick, half * 0.6


def write_sky(folder, name, light, radius):
    corners = [corner for quad in _quads(light) for corner in quad]
    places, colours = (np.array(values) for values in zip(*corners))
    colours = np.rint(np.pad(colours, ((0, 0), (0, 1)), constant_values=1) * 255)
    triangles = (np.arange(0, len(corners), 4)[:, None] + (0, 1, 2, 0, 2, 3)).reshape(-1, 3)
    mesh = {"vertices": places * radius, "normals": -places, "colours": colours, "texcoords": None,
            "triangles": triangles}
    parts = [SimpleNamespace(name="sky", pivot=(0, 0, 0), **mesh)]
    file = folder / name
    file.parent.mkdir(parents=True, exist_ok=True)
    file.with_suffix(".geo").write_bytes(formats.geometry(parts))
    file.with_suffix(".h3d").write_text(formats.model(file.name, name + ".geo", parts,
                                                      lambda _: "painted_unlit.material"))
