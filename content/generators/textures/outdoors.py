"""The pictures of the terrain's shaders: grain, tar, waves and plants. Flat and crisp, like the models."""

import numpy as np
from PIL import Image, ImageDraw
from tiling import hills, layered, plates

from ground import smooth
from shapes import rgb

SIZE = 512


def above(level, values, blur=0.012):
    return smooth(level - blur, level + blur, values)


def stones(cells, share, seed):
    """Small polygons here and there: lit on top, with a shadow beside them."""
    value, border = plates(SIZE, cells, seed)
    stone = (value < share) * above(0.3, border, 0.05)
    return stone - 1.2 * np.roll(stone, (-2, -2), (0, 1)) * (1 - stone)


def ripples(count, seed):
    """What the wind leaves: wavy ridges, in some places."""
    at = np.arange(SIZE) / SIZE
    phase = (count * at[:, None] + count // 2 * at + 2.6 * layered(SIZE, 5, seed, 2)) % 1
    width = 0.34 * smooth(0.5, 0.8, hills(SIZE, 4, seed + 3))
    return smooth(0, 0.05, width / 2 - np.abs(phase - 0.5))


def detail():
    """Sixteen metres of sand, grass, snow and rock, one in each channel. A half leaves a colour as it is."""
    sand = -0.04 * ripples(14, 1) + 0.1 * stones(44, 0.018, 2) + 0.03 * above(0.55, layered(SIZE, 7, 3))
    clumps = layered(SIZE, 9, 5)
    grass = 0.05 * above(0.6, clumps) - 0.05 * above(0.6, 1 - clumps) + 0.08 * stones(70, 0.04, 6)
    snow = -0.07 * ripples(6, 9) + 0.025 * above(0.55, layered(SIZE, 6, 10)) + 0.05 * stones(40, 0.015, 11)
    value, border = plates(SIZE, 8, 13)
    cracks = smooth(0, 0.025, 0.08 * smooth(0.55, 0.9, hills(SIZE, 5, 14)) - border)
    rock = 0.09 * value - 0.13 * cracks + 0.12 * stones(36, 0.03, 15)
    return np.stack([0.5 + (grain - grain.mean()) / 2 for grain in (sand, grass, snow, rock)], -1)


def wear():
    """Twenty-four metres. Red: the tone of tar, patched and cracked. Green and blue: by how much borders stray."""
    crack = smooth(0.03, 0.012, plates(SIZE, 7, 30)[1]) * smooth(0.55, 0.65, hills(SIZE, 5, 31))
    tone = ((0.96 + 0.08 * layered(SIZE, 24, 32)) * (1 - 0.13 * above(0.68, hills(SIZE, 6, 33), 0.006))
            * (1 - 0.3 * crack))
    return np.stack([tone / 2, layered(SIZE, 16, 34), layered(SIZE, 20, 38)], -1)


def waves():
    """Height of the waves on still water."""
    return np.repeat(layered(256, 8, 21, 2)[..., None], 3, -1)


# Plants. Each picture has four side by side, with their roots at the bottom.

PLANT = 128  # pixels along a side of one
FINE = 4  # drawn so many times larger, for smooth edges


class Plant:
    """Lengths are shares of the picture's height; angles are degrees from upright."""

    def __init__(self, seed, background):
        self.random = np.random.default_rng(seed)
        # What is transparent has the plant's colour, or its edges would filter dark.
        self.image = Image.new("RGBA", (PLANT * FINE,) * 2, self.ink(background, 1, 0))
        self.draw = ImageDraw.Draw(self.image)

    @staticmethod
    def ink(colour, light, alpha=255):
        return *(int(min(part * light, 1) * 255) for part in rgb(colour)), alpha

    def kite(self, colour, angle, start, end, width, widest=0.3, root=0.0):
        """Along a ray from the root, with a sunny and a shady half."""
        along = np.array([np.sin(np.radians(angle)), -np.cos(np.radians(angle))])
        across, origin = np.array([-along[1], along[0]]) * width / 2, np.array([0.5 + root, 0.96])
        for side, light in (-1, 1.12), (1, 0.84):
            corners = along * start, along * (start + (end - start) * widest) + across * side, along * end
            self.draw.polygon([tuple((origin + corner) * PLANT * FINE) for corner in corners], self.ink(colour, light))

    def tuft(self, colours, blades, height, spread=72, width=0.11):
        for i, side in enumerate(sorted(np.linspace(-1, 1, blades), key=abs)):
            length = height * self.random.uniform(0.8, 1.05) * (1 - 0.25 * abs(side))
            self.kite(colours[i % len(colours)], side * spread + self.random.uniform(-7, 7), 0, length, width,
                      root=side * 0.04)
        return self

    def stalks(self, stem, head, count, height, size, spread=30):
        """Flowers, ears or bulrushes: `size` is the length and width of a head."""
        for angle in np.linspace(-spread, spread, count) + self.random.uniform(-6, 6, count):
            length = height * self.random.uniform(0.8, 1)
            self.kite(stem, angle, 0, length, 0.045)
            self.kite(head, angle, length - size[0], length, size[1], 0.5)
        return self

    def pixels(self):
        return np.stack([np.asarray(band.reduce(FINE)) for band in self.image.split()], -1) / 255


def plants(colours, head, head_size, height=0.5, spread=72, heads=1):
    """Tufts of different sizes, of which so many bear heads."""
    row = []
    for i, (blades, scale) in enumerate([(7, 0.85), (7, 1.05), (5, 0.75), (9, 1)]):
        plant = Plant(i, colours[0])
        if i < heads:
            plant.stalks(colours[0], head, 3, height * 1.25, head_size, spread * 0.35)
        row.append(plant.tuft(colours[i % 2 :] + colours[: i % 2], blades, height * scale, spread).pixels())
    return np.concatenate(row, 1)


PLANTS = {
    "dry": (["#7f8c3c", "#a39a48", "#c9b35e"], "#e0c878", (0.2, 0.08)),
    "green": (["#5c8a3a", "#7ba645", "#a3bd55"], "#f7d960", (0.13, 0.13)),
    "snow": (["#8a7d5c", "#a8996e", "#6f7a62"], "#eef2f5", (0.14, 0.11), 0.42),
    "reeds": (["#4f7d4a", "#6f9952", "#9cb061"], "#7a4f30", (0.24, 0.09), 0.72, 36, 2),
}
