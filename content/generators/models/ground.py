"""What the ground looks like from above: sand, dry meadows, and a road with sand blown over its edges."""

import functools

import numpy as np
from shapes import rgb


@functools.lru_cache(None)
def heights(seed, hills):
    """One row and column more than there are: the first ones again."""
    return np.pad(np.random.default_rng(seed).random((hills, hills)), (0, 1), "wrap").ravel()


def noise(x, z, size, seed, hills=64):
    """Smooth random values from 0 to 1, one hill every `size` metres. They repeat after so many hills. A grid is
    quickest as one row x and one column z."""
    x, z = x / size, z / size
    i, j = np.floor(x), np.floor(z)
    u, v = x - i, z - j
    u, v = u * u * (3 - 2 * u), v * v * (3 - 2 * v)
    at = (i.astype(int) % hills) * (hills + 1) + j.astype(int) % hills
    a, b, c, d = (heights(seed, hills).take(at + step) for step in (0, hills + 1, 1, hills + 2))
    a, c = a + (b - a) * u, c + (d - c) * u
    return a + (c - a) * v


def smooth(low, high, x):
    x = np.clip((x - low) / (high - low), 0, 1)
    return x * x * (3 - 2 * x)


def blend(base, colour, share):
    return base + (rgb(colour) - base) * share[..., None]


def tar(x, z, across, along):
    """Worn, patched and cracked, with what is left of its paint."""
    road = rgb("#5c5451") * (0.92 + 0.16 * noise(x, z, 0.7, 9))[..., None]
    road = blend(road, "#4a4444", smooth(0.66, 0.67, noise(x, z, 5.0, 14)) * 0.7)
    road = blend(road, "#3a3536", (np.abs(noise(x, z, 2.6, 10) - 0.5) < 0.007) * smooth(0.5, 0.6, noise(x, z, 6, 15)))
    paint = (np.abs(across - 2.7) < 0.09) | ((across < 0.1) & (along % 4 < 2.2))
    return blend(road, "#e6d3a4", paint * smooth(0.3, 0.5, noise(x, z, 0.8, 11)) * 0.85)


def countryside(x, z, road=None, stains=(), skid=None):
    """The colours of the ground. The road runs along z, unless `road` says how far each place is from its middle, and
    how far along it. Stains are (x, z, radius, colour), `skid` gives the middle of a car's tracks at z."""
    across, along = road or (x, z)
    across = np.abs(across)
    rough = noise(x, z, 3.1, 1) * 0.5 + noise(x, z, 1.3, 2) * 0.3 + noise(x, z, 0.5, 3) * 0.2
    meadow = noise(x, z, 17, 4) * 0.7 + noise(x, z, 6, 5) * 0.3 + rough * 0.16 - 0.08
    colour = blend(rgb("#c89a5e"), "#dab47a", smooth(0.45, 0.6, noise(x, z, 9, 6) + rough * 0.2 - 0.1))
    colour = blend(colour, "#c2a35c", smooth(0.53, 0.56, meadow))
    colour = blend(colour, "#aa9850", smooth(0.62, 0.65, meadow))
    colour = (blend(colour, "#a67c4f", (1 - smooth(3.2, 5.2, across + rough * 1.6)) * 0.8)
              * (0.93 + 0.14 * rough)[..., None])

    drift = rough * 0.6 + noise(x, z, 4.5, 8) * 0.4 + (across - 3) * 0.22  # sand blown over the edges
    bare = (across < 3) & (drift < 0.54)
    colour[bare] = tar(*(np.broadcast_to(values, bare.shape)[bare] for values in (x, z, across, along)))

    for track in (-0.86, 0.86) if skid else ():
        colour = blend(colour, "#2a2526", (np.abs(x - skid(z) - track) < 0.13) * smooth(-24, -4, z) * (z < 0) * 0.55)
    for sx, sz, radius, stain in stains:
        distance = np.hypot(x - sx, z - sz) / radius + (noise(x, z, radius * 0.45, 12) - 0.5) * 0.9
        colour = blend(colour, stain, (1 - smooth(0.55, 0.72, distance)) * 0.8)
    return colour
