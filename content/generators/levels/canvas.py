"""A map as a square of pixels, with what is needed to paint it quickly. The first row has the lowest z."""

import numpy as np
from PIL import Image


def rgb(colour):
    return np.array(list(bytes.fromhex(colour.lstrip("#"))), np.float32) / 255


def smooth(low, high, x):
    x = np.clip((x - low) / (high - low), 0, 1)
    return x * x * (3 - 2 * x)


def blend(picture, colour, share):
    """Lays a colour, or another picture, over a picture."""
    picture += ((rgb(colour) if isinstance(colour, str) else colour) - picture) * share[..., None]


class Canvas:
    def __init__(self, at, seed):
        """`at` are the places of the pixels along either axis."""
        self.at, self.seed = at.astype(np.float32), seed
        self.x, self.z = self.at[None], self.at[:, None]
        self.shape = len(at), len(at)
        self._noises = {}

    def noise(self, size, variant=0):
        """Smooth random values from about 0 to 1, one hill every `size` metres."""
        if (size, variant) not in self._noises:
            span = (self.at[-1] - self.at[0]) / size
            hills = np.random.default_rng([self.seed, variant, int(size * 10)]).random((int(span) + 4,) * 2, np.float32)
            stretched = Image.fromarray(hills).resize(self.shape, Image.BICUBIC, (1, 1, 1 + span, 1 + span))
            self._noises[size, variant] = np.asarray(stretched)
        return self._noises[size, variant]

    def rough(self, size, variant=0):
        """The same with two layers of smaller hills."""
        return (self.noise(size, variant) * 0.6 + self.noise(size * 0.4, variant) * 0.27
                + self.noise(size * 0.15, variant) * 0.13)

    def around(self, region, margin):
        """The window of pixels near a region, and how far each of them lies outside it."""
        (left, top), (right, bottom) = np.searchsorted(self.at, (region.bounds[0] - margin, region.bounds[1] + margin))
        return (slice(top, bottom), slice(left, right)), region.distance(self.x[:, left:right], self.z[top:bottom])

    def resampled(self, values, source):
        """The values of another canvas, at the pixels of this one."""
        index = np.interp(self.at, source.at, np.arange(len(source.at)))
        first = np.minimum(index.astype(int), len(source.at) - 2)
        share = (index - first).astype(np.float32)
        values = values.astype(np.float32)
        values = values[first] + (values[first + 1] - values[first]) * share[:, None]
        return values[:, first] + (values[:, first + 1] - values[:, first]) * share
