"""Places, routes and regions, seen from above.

A place is (x, z) in metres from the middle of the map. On the chart x grows to the right and z downwards. A heading is
in degrees: 0 looks along +z, 90 along +x.
"""

import math
from typing import NamedTuple

import numpy as np
from refusal import Refusal

FAR = 60.0  # metres; greater distances from a line are not told apart


class Spot(NamedTuple):
    """A place with a heading. What is put there looks that way."""

    x: float
    z: float
    heading: float = 0.0

    def step(self, ahead=0.0, right=0.0, turn=0.0):
        """Another spot, as somebody who stands here would describe it."""
        sin, cos = math.sin(math.radians(self.heading)), math.cos(math.radians(self.heading))
        return Spot(self.x + ahead * sin - right * cos, self.z + ahead * cos + right * sin, self.heading + turn)

    def facing(self, other):
        other = spot(other)
        return Spot(self.x, self.z, math.degrees(math.atan2(other.x - self.x, other.z - self.z)))

    def distance(self, other):
        return math.dist(self[:2], spot(other)[:2])


def spot(place):
    """Of (x, z), (x, z, heading), or anything that has a spot: a thing, the middle of a region."""
    if hasattr(place, "spot"):
        return place.spot
    if not hasattr(place, "__len__") or len(place) not in (2, 3):
        raise Refusal(f"{place!r} is no place: write (x, z) or (x, z, heading).")
    return Spot(*map(float, place))


def ring(centre, radius, count, first=0.0):
    """Spots on a circle that look at its middle."""
    centre = spot(centre)
    return [centre.step(turn=first + 360 * i / count).step(radius, turn=180) for i in range(count)]


def rows(centre, across, deep, gap, row_gap=None):
    """Spots in `deep` rows of `across`: an orchard, a car park."""
    centre = spot(centre)
    return [centre.step((j - (deep - 1) / 2) * (row_gap or gap), (i - (across - 1) / 2) * gap) for j in range(deep)
            for i in range(across)]


def _curve(corners, closed):
    """From each corner b to the next c, heading at both as their neighbours a and d want it."""
    padded = np.vstack([corners[-1], corners, corners[:2]] if closed else [corners[0], corners, corners[-1]])
    points = []
    for a, b, c, d in zip(padded, padded[1:], padded[2:], padded[3:]):
        length = np.linalg.norm(c - b)
        out, into = (way * length / np.linalg.norm(way) for way in (c - a, d - b))
        t = np.linspace(0, 1, max(4, round(length / 2.5)), endpoint=False)[:, None]
        points.append(b + t * out + t * t * (3 * (c - b) - 2 * out - into) + t**3 * (2 * (b - c) + out + into))
    return np.vstack([*points, padded[-2]])


class Route:
    """A line through places: a smooth curve unless it is `straight` from one to the next."""

    def __init__(self, *places, closed=False, straight=False):
        corners = np.array([spot(place)[:2] for place in places])
        if len(corners) < 2 or not np.diff(corners, axis=0).any(1).all():
            raise Refusal("A route needs two places or more, each apart from the one before.")
        self.closed = closed
        self.points = np.vstack([corners, corners[:1]] if closed else corners) if straight else _curve(corners, closed)
        self.way = np.concatenate([[0], np.cumsum(np.linalg.norm(np.diff(self.points, axis=0), axis=1))])
        self.length = float(self.way[-1])

    def _point(self, along):
        along = along % self.length if self.closed else along
        return [float(np.interp(along, self.way, self.points[:, axis])) for axis in (0, 1)]

    def at(self, along, right=0.0, turn=0.0):
        """The spot so many metres down the route, and so many to its right; it looks down the route."""
        if not self.closed and not -1e-6 <= along <= self.length + 1e-6:
            raise Refusal(f"The route is {self.length:.0f} m long, so nothing is at {along:.0f} m.")
        heading = Spot(*self._point(along - 0.5)).facing(self._point(along + 0.5)).heading
        return Spot(*self._point(along), heading).step(0, right, turn)

    def every(self, gap, start=0.0, end=None, right=0.0, turn=0.0):
        return [self.at(along, right, turn) for along in np.arange(start, self.length if end is None else end, gap)]

    def part(self, start, end, right=0.0):
        """A stretch of it, or a line beside that stretch."""
        return Route(*(self.at(along, right) for along in np.linspace(start, end, int(abs(end - start) / 3) + 2)),
                     straight=True)

    def along(self, place):
        """How far down the route it comes nearest to a place."""
        x, z, _ = spot(place)
        return float(self.measure(np.array([x]), np.array([z]), math.inf)[1][0])

    def chords(self, longest, stray=1.0):
        """Straight pieces, as pairs of spots, that stay within `stray` metres of the route."""

        def cut(start, end):
            a, b = Spot(*self._point(start)), Spot(*self._point(end))
            between = (self.way > start) & (self.way < end)
            off = np.abs(seen_from(a.facing(b), *self.points[between].T)[1])
            if len(off) and off.max() > stray:
                middle = self.way[between][off.argmax()]
            elif end - start > longest:
                middle = (start + end) / 2
            else:
                return [(a, b)]
            return cut(start, middle) + cut(middle, end)

        return cut(0, self.length)

    def band(self, width):
        return Band(self, width)

    def measure(self, x, z, reach=FAR):
        """How far places lie right of the route, and how far down it. A grid is quickest as row x and column z."""
        shape = np.broadcast(x, z).shape
        across, along = np.full(shape, reach, np.float32), np.zeros(shape, np.float32)
        for (ax, az), (bx, bz), way, length in zip(self.points.tolist(), self.points[1:].tolist(), self.way,
                                                   np.diff(self.way).tolist()):
            near, dx, dz = ..., x, z
            if len(shape) == 2:
                near = _between(z[:, 0], az, bz, reach), _between(x[0], ax, bx, reach)
                dx, dz = x[:, near[1]], z[near[0]]
            dx, dz, ux, uz = dx - ax, dz - az, (bx - ax) / length, (bz - az) / length
            ahead, right = dx * ux + dz * uz, dz * ux - dx * uz
            on = np.clip(ahead, 0, length)
            distance = np.sqrt(right * right + (ahead - on) ** 2)
            nearer = distance < np.abs(across[near])
            np.copyto(across[near], np.copysign(distance, right), where=nearer)
            np.copyto(along[near], on + way, where=nearer)
        return across, along


def _between(values, a, b, reach):
    return slice(*np.searchsorted(values, (min(a, b) - reach, max(a, b) + reach)))


class Region:
    """A piece of land. `a | b` is both, `a - b` one without the other.

    `distance(x, z)` is how far places lie outside it, negative within; `bounds` are its lowest and highest place."""

    def __or__(self, other):
        bounds = np.minimum(self.bounds[0], other.bounds[0]), np.maximum(self.bounds[1], other.bounds[1])
        return Derived(lambda x, z: np.minimum(self.distance(x, z), other.distance(x, z)), bounds)

    def __sub__(self, other):
        return Derived(lambda x, z: np.maximum(self.distance(x, z), -other.distance(x, z)), self.bounds)

    def grown(self, metres):
        return Derived(lambda x, z: self.distance(x, z) - metres, (self.bounds[0] - metres, self.bounds[1] + metres))

    def holds(self, place):
        x, z, _ = spot(place)
        return self.distance(np.array([x]), np.array([z]))[0] <= 0

    @property
    def spot(self):
        return Spot(*map(float, sum(self.bounds) / 2))


class Derived(Region):
    def __init__(self, distance, bounds):
        self.distance, self.bounds = distance, bounds


class Circle(Region):
    def __init__(self, centre, radius):
        self.centre, self.radius = spot(centre), radius
        self.bounds = np.array(self.centre[:2]) - radius, np.array(self.centre[:2]) + radius
        self.outline = Route(*ring(centre, radius, max(12, int(radius / 3))), closed=True, straight=True)

    def distance(self, x, z):
        return np.hypot(x - self.centre.x, z - self.centre.z) - self.radius


class Box(Region):
    """`width` across the heading of its centre, `depth` along it."""

    def __init__(self, centre, width, depth=None):
        self.centre, self.width, self.depth = spot(centre), width, depth or width
        corners = (self.centre.step(a * self.depth / 2, b * width / 2) for a, b in ((-1, -1), (1, -1), (1, 1), (-1, 1)))
        self.outline = Route(*corners, closed=True, straight=True)
        self.bounds = self.outline.points.min(0), self.outline.points.max(0)

    @property
    def spot(self):
        return self.centre

    def distance(self, x, z):
        ahead, right = seen_from(self.centre, x, z)
        a, b = np.abs(ahead) - self.depth / 2, np.abs(right) - self.width / 2
        return np.hypot(np.maximum(a, 0), np.maximum(b, 0)) + np.minimum(np.maximum(a, b), 0)


def seen_from(here, x, z):
    """How far places lie ahead of a spot, and to its right."""
    sin, cos = math.sin(math.radians(here.heading)), math.cos(math.radians(here.heading))
    return (x - here.x) * sin + (z - here.z) * cos, (z - here.z) * sin - (x - here.x) * cos


class Area(Region):
    """What a closed route through these places goes round."""

    def __init__(self, *places, straight=False):
        self.outline = Route(*places, closed=True, straight=straight)
        if not straight:  # edges of a few metres are round enough
            self.outline = Route(*self.outline.every(self.outline.length / (6 * len(places)) + 1e-6), closed=True,
                                 straight=True)
        self.bounds = self.outline.points.min(0), self.outline.points.max(0)

    def distance(self, x, z):
        inside = np.zeros(np.broadcast(x, z).shape, bool)
        for (ax, az), (bx, bz) in zip(self.outline.points, self.outline.points[1:]):
            if az != bz:  # from within, a ray crosses an odd number of edges
                inside ^= ((az > z) != (bz > z)) & (x < ax + (z - az) * (bx - ax) / (bz - az))
        return np.abs(self.outline.measure(x, z)[0]) * np.where(inside, -1, 1).astype(np.float32)


class Band(Region):
    """The land along a route."""

    def __init__(self, route, width):
        self.route, self.width = route, width
        self.bounds = route.points.min(0) - width / 2, route.points.max(0) + width / 2

    def distance(self, x, z):
        return np.abs(self.route.measure(x, z, self.width / 2 + FAR)[0]) - self.width / 2
