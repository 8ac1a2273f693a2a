"""The pictures of the ground: its colours with and without the sun, where its tar lies, and the tile of each cell."""

import numpy as np
from canvas import Canvas, blend, rgb, smooth
from places import seen_from
from soils import TILES

PLANT = 128  # the bit of a tile that grows a tuft
TAR_RANGE = 8.0  # metres from black to white in the picture of the roads
DASH = 5.0  # metres from one dash of a middle line to the next
FURROW = 2.4


class Painting:
    """Strokes are collected while a level is described, and painted once its heights are final."""

    def __init__(self, half, soil, seed):
        pixels = 2 ** int(np.log2(min(8 * half, max(512, 4 * half))))  # other sizes have no mipmaps
        self.canvas = Canvas((np.arange(pixels) + 0.5) * 2 * half / pixels - half, seed)
        self.soil, self.strokes = soil, []

    def add(self, stroke, *arguments):
        self.strokes.append((stroke, arguments))

    def paint(self, grid, heights, water):
        shape = self.canvas.shape
        self.fray = self.canvas.noise(3.1) * 0.6 + self.canvas.noise(1.3) * 0.4 - 0.5
        self.drifts = smooth(0.42, 0.62, self.canvas.noise(9, 1) + self.fray * 0.2)
        self.patches = self.canvas.noise(17, 2) * 0.7 + self.canvas.noise(6, 2) * 0.3 + self.fray * 0.14
        self.colour, self.plants = self._soil(self.soil, ...)
        self.tiles = np.full(shape, TILES[self.soil.ground], np.uint8)
        self.off_tar, self.off_middle = np.full((2, *shape), TAR_RANGE, np.float32)
        self.gaps = np.ones(shape, np.float32)

        self._bare_cliffs(grid, heights)
        for stroke, arguments in self.strokes:
            stroke(self, *arguments)
        self._wet_shores(self.canvas.resampled(heights, grid) - water)
        self.colour *= (1 + 0.07 * self.fray + 0.1 * (self.canvas.noise(60, 3) - 0.5))[..., None]
        self.tiles[self.off_tar < 0] = TILES["asphalt"]
        self.plants[self.off_tar < 2] = 0

    def _soil(self, soil, window):
        patches = self.patches[window]
        colour = np.tile(rgb(soil.colour), (*patches.shape, 1))
        blend(colour, soil.drifts, self.drifts[window])
        blend(colour, soil.patches[0], smooth(0.53, 0.56, patches))
        blend(colour, soil.patches[1], smooth(0.63, 0.66, patches))
        return colour, soil.plants[0] + (soil.plants[1] - soil.plants[0]) * smooth(0.5, 0.6, patches)

    def _bare_cliffs(self, grid, heights):
        """Steep ground shows its rock, in layers."""
        slope = self.canvas.resampled(np.hypot(*np.gradient(heights, grid.at, grid.at)), grid)
        bare = smooth(0.42, 0.52, slope + self.fray * 0.25)
        layers = np.sin(self.canvas.resampled(heights, grid) * 3.3 + self.fray * 1.5)
        blend(self.colour, rgb(self.soil.cliff) * (0.94 + 0.14 * smooth(-0.3, 0.3, layers))[..., None], bare)
        self.tiles[bare > 0.5] = TILES["rock"]
        self.plants *= 1 - bare

    def _wet_shores(self, above):
        if above.min() > 0.4:
            return
        above = above + self.fray * 0.12
        shore = smooth(0.3, 0.22, above)
        frozen = self.soil.ground == "snow"
        blend(self.colour, "#9fb0bd" if frozen else "#cdb27c", shore * 0.85)
        blend(self.colour, "#74858f" if frozen else "#8f7a52", smooth(0.12, 0.04, above) * 0.8)
        blend(self.colour, "#3d6663", smooth(-0.1, -1.6, above) * 0.85)
        self.tiles[shore > 0.5] = TILES["snow" if frozen else "sand"]
        self.plants[above < 0.05] = 0

    # Strokes

    def cover(self, region, soil, ragged):
        window, outside = self.canvas.around(region, 2 * ragged + 1)
        stray = self.canvas.noise(8, 4)[window] - 0.5 + self.fray[window] * 0.7
        share = smooth(0.4, -0.4, outside + stray * 1.5 * ragged)
        colour, plants = self._soil(soil, window)
        blend(self.colour[window], colour, share)
        np.copyto(self.plants[window], plants, where=share > 0.5)
        self.tiles[window][share > 0.5] = TILES[soil.ground]

    def plough(self, region, crop):
        window, outside = self.canvas.around(region, 0)
        inside = smooth(-1, -2, outside + self.fray[window])
        _, across = seen_from(region.spot, self.canvas.x[:, window[1]], self.canvas.z[window[0]])
        ridge = np.cos(across * (2 * np.pi / FURROW))
        self.colour[window] *= (1 + 0.16 * ridge * inside)[..., None]
        if crop:
            blend(self.colour[window], crop, inside * smooth(0, 0.6, ridge + self.fray[window] * 1.2) * 0.9)
        self.plants[window][inside > 0] = 0.3 if crop else 0

    def stain(self, circle, colour, strength):
        window, outside = self.canvas.around(circle, circle.radius)
        blend(self.colour[window], colour,
              smooth(0.1, -0.3, outside / circle.radius + self.fray[window] * 0.7) * strength)

    def mark(self, region, colour, strength):
        window, outside = self.canvas.around(region, 1)
        blend(self.colour[window], colour, smooth(0.25, -0.25, outside) * strength)

    def wear(self, region):
        """The trodden ground round a building."""
        window, outside = self.canvas.around(region, 5)
        share = smooth(2.2, 0.6, outside + self.fray[window] * 3)
        blend(self.colour[window], self.soil.worn, share * 0.65)
        self.plants[window][outside < 1.5] = 0

    def plant(self, region, share):
        window, outside = self.canvas.around(region, 0)
        self.plants[window][outside < 0] = share

    def _tint(self, where, colour, share):
        self.colour[where] += (colour - self.colour[where]) * share[:, None]

    def dirt_road(self, route, width, kind):
        across = np.abs(route.measure(self.canvas.x, self.canvas.z, width / 2 + 4)[0])
        near = across < width / 2 + 4
        across, fray, worn = across[near], self.fray[near], rgb(self.soil.worn)
        ruts = smooth(0.75, 0.2, np.abs(across - 1.1) + fray * 0.5)
        if kind == "dirt":
            bed = smooth(0.4, -0.4, across - width / 2 + fray * 2.2)
            self._tint(near, worn, smooth(2.5, 0, across - width / 2 + fray * 3) * 0.3)
            self._tint(near, worn * 1.08, bed * 0.92)
            self._tint(near, worn * 0.84, ruts * 0.7)
            if self.soil.ground == "grass":
                self.tiles[near] = np.where(bed > 0.5, TILES["sand"], self.tiles[near])
        else:
            self._tint(near, worn, ruts * 0.8)
        self.plants[near] *= across > width / 2 + 1

    def tar_road(self, route, width, _):
        across, along = route.measure(self.canvas.x, self.canvas.z, width / 2 + TAR_RANGE)
        near = np.abs(across) < width / 2 + TAR_RANGE
        across, along = across[near], along[near]
        outside = np.abs(across) - width / 2
        dash = route.length / max(round(route.length / DASH), 1)
        nearest = outside < self.off_tar[near]
        junction = np.maximum(outside, self.off_tar[near]) < TAR_RANGE / 2
        self.off_middle[near] = np.where(nearest, across, self.off_middle[near])
        self.gaps[near] = np.where(junction, 1, np.where(nearest, along % dash > dash / 2, self.gaps[near]))
        self._tar(near, outside)

    def tar_lot(self, region):
        window, outside = self.canvas.around(region, TAR_RANGE)
        near = np.zeros(self.canvas.shape, bool)
        near[window] = True
        self.gaps[window][outside < TAR_RANGE / 2] = 1
        self._tar(near, outside.ravel())

    def _tar(self, near, outside):
        """The shader draws the tar itself; below and beside it lies its shoulder."""
        self.off_tar[near] = np.minimum(self.off_tar[near], outside)
        self._tint(near, rgb(self.soil.worn), smooth(2.4, 0.6, outside + self.fray[near] * 2.4) * 0.8)

    # Results

    def lit(self, grid, heights, light):
        """The ground in the shade, and in the sun."""
        along_z, along_x = np.gradient(heights, grid.at, grid.at)
        normal = np.stack([-along_x, np.ones_like(heights), -along_z]) / np.sqrt(1 + along_x**2 + along_z**2)
        sun = light.towards_sun()
        sunny = np.maximum(np.tensordot(sun, normal, 1), 0) * _out_of_shadow(grid, heights, sun)
        open_sky = np.clip(1 + 0.12 * (heights - _blurred(heights, 4)), 0.75, 1.06)
        up, sunny, open_sky = (self.canvas.resampled(each, grid)[..., None]
                               for each in (normal[1] / 2 + 0.5, sunny, open_sky))
        shade = self.colour * (rgb(light.earth) + (rgb(light.sky) - rgb(light.earth)) * up) * open_sky
        return shade, shade + self.colour * (rgb(light.sun) * light.intensity) * sunny

    def roads(self):
        """Red: how far outside the tar. Green: how far right of the middle line. Blue: black on that line's dashes."""
        return np.stack([0.5 + self.off_tar / TAR_RANGE, 0.5 + self.off_middle / TAR_RANGE, self.gaps], -1)

    def cells(self, count):
        """The tile in the middle of each cell, with its tuft."""
        middles = ((np.arange(count) + 0.5) * len(self.tiles) / count).astype(int)
        middles = np.ix_(middles, middles)
        grows = np.random.default_rng(self.canvas.seed).random((count, count)) < self.plants[middles]
        return (self.tiles[middles] + PLANT * grows).astype(np.uint8)


def _blurred(values, reach):
    for _ in range(2):
        padded = np.pad(values, ((reach, reach), (0, 0)), "edge")
        values = np.mean([padded[i : i + len(values)] for i in range(2 * reach + 1)], 0).T
    return values


def _out_of_shadow(grid, heights, sun):
    """0 where a hill stands before the sun."""
    index, cell = np.arange(len(heights)), grid.at[1] - grid.at[0]
    hidden = np.full(heights.shape, -1.0)  # by how much the skyline stands above the sun, as a slope
    for cells in range(2, 24):
        step = sun * cells / np.hypot(sun[0], sun[2])
        row, column = (np.clip(index + round(step[axis]), 0, len(index) - 1) for axis in (2, 0))
        hidden = np.maximum(hidden, (heights[row][:, column] - heights - step[1] * cell) / (cells * cell))
    return smooth(0.06, -0.06, _blurred(hidden, 1))
