"""Random patterns in squares that repeat on all sides."""

import sys
from pathlib import Path

import numpy as np

sys.path.append(str(Path(__file__).parents[1] / "models"))
from ground import noise


def hills(size, cells, seed):
    """Values from 0 to 1 in a square of `size` pixels, with `cells` hills a side."""
    at = np.arange(size) + 0.5
    return noise(at[:, None], at, size / cells, seed, cells)


def layered(size, cells, seed, layers=3):
    """The same with finer and finer hills on top."""
    shares = 0.5 ** np.arange(layers)
    return sum(share * hills(size, cells * 2**i, seed + i) for i, share in enumerate(shares)) / shares.sum()


def plates(size, cells, seed):
    """Flat polygons, `cells` a side. For each pixel: its polygon's random value, and how many cells to its border."""
    random = np.random.default_rng(seed).random((cells, cells, 3))
    at = (np.arange(size) + 0.5) * cells / size
    x, y = np.meshgrid(at, at)
    distances, values = [], []
    for step_x, step_y in np.ndindex(3, 3):
        i, j = x.astype(int) + step_x - 1, y.astype(int) + step_y - 1
        point = random[j % cells, i % cells]
        distances.append(np.hypot(i + point[..., 0] - x, j + point[..., 1] - y))
        values.append(point[..., 2])
    nearest, second = np.sort(distances, 0)[:2]
    return np.choose(np.argmin(distances, 0), values), second - nearest
