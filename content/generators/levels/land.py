"""The part of a level that says what the land is like. Each call works on what the earlier ones have left."""

import numpy as np
from canvas import Canvas, smooth
from lights import LIGHTS
from painting import Painting
from places import Box, Circle, Route, spot
from refusal import Refusal, known
from soils import SOILS

CELL = 2.0  # metres between two heights
HIGHEST = 16  # the physics knows no ground beyond this, up or down
STEPS = 254  # of the heights in a level file
WATER = -0.5
FORD_DEPTH = 0.4
ROAD_KINDS = "asphalt", "dirt", "trail"


class Land:
    def __init__(self, size, soil, light, seed):
        if size < 17 or size % 16 != 1:
            raise Refusal(f"A map has 16 n + 1 heights a side, such as 65, 129 or 257, not {size}.")
        self.size, self.half = size, (size - 1) * CELL / 2
        self.light = known(light, LIGHTS, "light")
        self.water = WATER
        self.everywhere = Box((0, 0), 2 * self.half)
        self.grid = Canvas(np.linspace(-self.half, self.half, size), seed)
        self.heights = np.zeros(self.grid.shape, np.float32)
        self.kept_clear = np.full(self.grid.shape, self.half, np.float32)  # metres to the next road, yard or field
        self.painting = Painting(self.half, SOILS[known(soil, SOILS, "soil")], seed)

    # Heights

    def roll(self, height=1.0, size=45):
        """Gentle swells all over the map, from 0 up to `height`."""
        swells = self.grid.noise(size, 1) * 0.75 + self.grid.noise(size * 0.4, 1) * 0.25
        self.heights += height * smooth(0.15, 0.95, swells)

    def hill(self, region, height, slope=14):
        """Lifts a region; its foot lies `slope` metres further out. A negative height digs."""
        window, outside = self.grid.around(region, slope * 1.5)
        share = smooth(slope, 0, outside + (self.grid.rough(16, 2)[window] - 0.5) * slope * 0.6)
        self.heights[window] += height * share * (0.8 + 0.4 * self.grid.rough(22, 3)[window])

    def flatten(self, region, height=None, slope=6):
        """Makes a region level: at a height, or at the mean of what it was."""
        window, outside = self.grid.around(region, slope)
        if height is None:
            height = self.heights[window][outside < CELL].mean()
        self._pull(window, height, smooth(slope, 0, outside))

    def lake(self, region, depth=2.1, bank=9):
        """Water with its shore at the edge of the region. For islands, take them out of it: `lake - Circle(...)`."""
        window, outside = self.grid.around(region, bank * 1.5)
        outside = outside + (self.grid.rough(14, 4)[window] - 0.5) * bank * 0.5
        self._pull(window, self.water, smooth(bank, -bank * 0.25, outside))
        self.heights[window] -= depth * smooth(bank * 0.1, -bank, outside)

    def ford(self, route, width=10):
        """Raises the bed of the water along a route until a car can wade through."""
        window, outside = self.grid.around(route.band(width), 6)
        self._pull(window, np.maximum(self.heights[window], self.water - FORD_DEPTH), smooth(6, 0, outside))

    def _pull(self, window, height, share):
        self.heights[window] += (height - self.heights[window]) * share

    def _raise_rim(self, region, height, slope):
        outside = region.distance(self.grid.x, self.grid.z)
        foot = outside - self.grid.rough(18, 5) * slope * 0.3
        self.heights += height * smooth(-slope * 0.1, slope, foot) * (0.55 + 0.6 * self.grid.rough(34, 6))

    # What lies on them

    def cover(self, region, soil, ragged=3.0):
        """Another soil. Its border strays by about `ragged` metres."""
        self.painting.add(Painting.cover, region, SOILS[known(soil, SOILS, "soil")], ragged)
        return region

    def yard(self, region, soil="dirt"):
        """Level, bare ground on which nothing is scattered."""
        self.flatten(region)
        self.keep_clear(region)
        return self.cover(region, soil, 0.3 if soil == "concrete" else 2)

    def field(self, region, crop="#6f8f3e", soil="mud"):
        """Ploughed along the heading of the region, with rows of a crop of this colour, or None."""
        self.keep_clear(region)
        self.cover(region, soil, 0.8)
        self.painting.add(Painting.plough, region, crop)
        return region

    def stain(self, place, radius, colour, strength=0.7):
        """Oil, soot, slime."""
        self.painting.add(Painting.stain, Circle(place, radius), colour, strength)

    def paint(self, region, colour, strength=1.0):
        """Markings with a clean edge. They are blurred if narrower than a metre, and hidden by asphalt."""
        self.painting.add(Painting.mark, region, colour, strength)

    def plants(self, region, share):
        """So many of its cells, from 0 to 1, have a tuft."""
        self.painting.add(Painting.plant, region, share)

    def road(self, *places, kind="asphalt", width=7.0, closed=False, straight=False, height=None, wades=False):
        """A road through places, or along one route; the route is the answer. A "trail" is only two ruts.

        It evens out the land, or lies at `height`. It crosses water on a dam, or through a ford if it `wades`."""
        route = places[0] if isinstance(places[0], Route) else Route(*places, closed=closed, straight=straight)
        if known(kind, ROAD_KINDS, "kind of road") != "trail":
            self._grade(route, width, height, self.water + (-FORD_DEPTH if wades else 0.5))
        self.keep_clear(route.band(width))
        self.painting.add(Painting.tar_road if kind == "asphalt" else Painting.dirt_road, route, width, kind)
        return route

    def lot(self, region):
        """Level asphalt without lines."""
        self.flatten(region)
        self.keep_clear(region)
        self.painting.add(Painting.tar_lot, region)
        return region

    def keep_clear(self, region):
        """Nothing is scattered here."""
        window, outside = self.grid.around(region, 20)
        np.minimum(self.kept_clear[window], outside, out=self.kept_clear[window])

    def _grade(self, route, width, height, lowest):
        reach, verge = 12, 8  # metres over which bumps are evened out, along the road and beside it
        way = np.arange(-reach, route.length + reach + 1)
        stations = way % route.length if route.closed else way
        x, z = (np.interp(stations, route.way, route.points[:, axis]) for axis in (0, 1))
        weights = np.hanning(2 * reach + 1)
        profile = np.convolve(np.maximum(self.height_at(x, z), lowest), weights / weights.sum(), "valid")
        across, along = route.measure(self.grid.x, self.grid.z, width / 2 + verge)
        wanted = np.interp(along, way[reach:-reach], profile) if height is None else height
        self._pull(..., wanted, smooth(width / 2 + verge, width / 2 + 1, np.abs(across)))

    # Questions

    def height_at(self, x, z):
        """On the two triangles of a cell, as the game has it."""
        return self._sample(self.heights, x, z)

    def height(self, place):
        return float(self.height_at(*spot(place)[:2]))

    def _sample(self, values, x, z):
        u, v = (np.clip((np.asarray(each) + self.half) / CELL, 0, self.size - 1.0001) for each in (x, z))
        i, j = u.astype(int), v.astype(int)
        u, v = u - i, v - j
        a, b, c, d = values[j, i], values[j, i + 1], values[j + 1, i], values[j + 1, i + 1]
        return np.where(u + v <= 1, a + (b - a) * u + (c - a) * v, d + (c - d) * (1 - u) + (b - d) * (1 - v))

    def round_heights(self):
        """To the steps that the file can hold, one of which is 0. Answers their codes, and what the first and last
        stand for."""
        low, high = min(float(self.heights.min()), 0), max(float(self.heights.max()), 0)
        if max(-low, high) > HIGHEST:
            raise Refusal(f"The land reaches from {low:.1f} to {high:.1f} m; beyond {HIGHEST} m cars fall through it.")
        step = max(high - low, 1) / (STEPS - 1)
        low = np.floor(low / step) * step
        codes = np.rint((self.heights - low) / step)
        self.heights = (low + codes * step).astype(np.float32)
        return codes.astype(np.uint8), low, low + STEPS * step
