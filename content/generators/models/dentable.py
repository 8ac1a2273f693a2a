"""Buildings of voxels: one drawing gives the building, its body, its ruin and the pieces that fly."""

import json

import numpy as np
from bodies import block, blocks
from entry import Model
from ground import noise
from shapes import *
from voxels import EDGE, Voxels, meshed, packed, voxel_file

WALL_HEIGHT = 5  # the layer whose outline stops a car: above porches, below eaves
PIECE, PIECE_MASS, PIECE_SPEED = 6, 10, 9  # voxels along a side; kilograms; metres a second


def sooty(cells, share):
    colours, places = np.unique(cells, return_inverse=True)
    darker = [colour and packed(tint(f"#{colour:06x}", -share)) for colour in colours]
    return np.array(darker)[places].reshape(cells.shape)


def ruin_cells(cells):
    """Stumps of the walls, and the roof in shards on the floor. It is low: cars drive through."""
    width, height, depth = cells.shape
    x, y, z = np.ogrid[:width, :height, :depth]
    stumps = 1 + np.maximum(0, 13 * noise(x // 2 * 2.0, z // 2 * 2.0, 6, 3) - 5)
    ruin = sooty(cells * (y <= stumps) * np.cumprod(cells > 0, 1), 0.3)  # nothing is left hanging in the air
    tops = np.take_along_axis(cells, height - 1 - (cells[:, ::-1] > 0).argmax(1)[:, None], 1)
    heaps = 7 * noise(x // 3 * 3.0, z // 3 * 3.0, 4, 8) - 2.8
    return np.where((ruin == 0) & (y <= np.minimum(heaps, 2)), sooty(tops, 0.2), ruin)


def pieces(cells):
    """A chunk from the top of each quarter: (its place in metres, its shape)."""
    width, _, depth = cells.shape
    for x, z in ((1, 1), (3, 1), (1, 3), (3, 3)):
        x, z = x * width // 4 - PIECE // 2, z * depth // 4 - PIECE // 2
        column = cells[max(x, 0) : x + PIECE, 1:, max(z, 0) : z + PIECE]
        top = np.flatnonzero(column.any((0, 2)))[-1] + 1
        chunk = np.pad(column[:, max(top - 3, 0) : top], ((0, 0), (2, 0), (0, 0)))
        chunk[:2, :, :2] = chunk[-2:, :, -1:] = 0  # broken, not sawn
        place = np.array((x + PIECE / 2 - width / 2, top, z + PIECE / 2 - depth / 2)) * EDGE
        yield place, meshed(chunk if chunk.any() else np.pad(column[:, :top], ((0, 0), (2, 0), (0, 0))), EDGE).centred()


def part_descriptor(parts):
    """The "PartDescriptor" of a building, from {name of a model with a body: its place}. The key "part" repeats."""
    rows = [json.dumps({"render": f"{name}.h3d", "physics": f"{name}.xml", "offset": list(place)})
            for name, place in parts.items()]
    return f'{{\n    "explosionForce": {PIECE_SPEED}' + "".join(f',\n    "part": {row}' for row in rows) + "\n}\n"


class Building(Model):
    """From a function that gives cells: NAME.qb with NAME_body.xml, NAME_ruin.h3d with its .xml, and NAME_parts.json.

    NAME.h3d with NAME.xml is the same building in metres, for where nothing dents it. The ruin and the other two bodies
    are in voxels like the .qb, since the game scales them all by "Scale".
    """

    def __init__(self, cells, material="stone"):
        super().__init__(lambda: plain(meshed(cells(), EDGE)))
        self.cells, self.surface = cells, material

    def body(self, cells, unit=1):
        x, z = np.nonzero(cells[:, min(WALL_HEIGHT, cells.shape[1] // 2)])
        low, high = (np.array(corner) * EDGE for corner in ((x.min(), 0, z.min()), (x.max() + 1, 0, z.max() + 1)))
        middle = np.array(cells.shape) * (EDGE / 2, 0, EDGE / 2)
        return block(0, self.surface)((low - middle) / unit, (high - middle + (0, self.bounds()[1][1], 0)) / unit)

    def files(self, name):
        cells = self.cells()
        width, _, depth = cells.shape
        floor = blocks(((width * 0.8, 0.2 / EDGE, depth * 0.8), (0, -0.08 / EDGE, 0)), material=self.surface,
                       walkable=True)
        files = super().files(name) | {f"{name}.qb": voxel_file(cells)}
        files |= {f"{name}.xml": self.body(cells), f"{name}_body.xml": self.body(cells, EDGE)}
        files |= Model(lambda: plain(meshed(ruin_cells(cells), 1)), floor, shaded=False).files(f"{name}_ruin")
        places = {}
        for number, (place, shape) in enumerate(pieces(cells), 1):
            places[f"{name}_part_{number}"] = place
            piece = Model(lambda: plain(shape), block(PIECE_MASS, self.surface), shaded=False)
            files |= piece.files(f"{name}_part_{number}")
        return files | {f"{name}_parts.json": part_descriptor(places)}


def buildings(*drawings, **alike):
    """Rows for a table of models, each named after the function that gives its cells."""
    return {f"models/buildings/{cells.__name__}": Building(cells, **alike) for cells in drawings}


class Site(Voxels):
    """Voxels with a builder's habits. Spans are (first, beyond the last); the front looks to +Z."""

    def walls(self, x, z, height, colour, corners=BONE):
        """Hollow, boarded in rows, with a floor on top."""
        for y in range(height):
            self.fill(x, y, z, tint(colour, (0.12, -0.06, 0.04, -0.12)[y // 2 % 4]))
        self.fill((x[0] + 1, x[1] - 1), (1, height - 1), (z[0] + 1, z[1] - 1), None)
        for i in (x[0], x[1] - 1):
            for k in (z[0], z[1] - 1):
                self.fill(i, (0, height), k, corners)

    def opening(self, x, y, z, colour=GLASS, frame=BONE):
        """A window or a door. The wall's own coordinate is one cell, the two others are spans."""
        self.paint(*((span[0] - 1, span[1] + 1) if isinstance(span, tuple) else span for span in (x, y, z)), frame)
        self.paint(x, y, z, colour)

    def windows(self, x, z, y, every=8):
        """A row of them round the walls."""

        def places(first, end):
            count = max(1, (end - first - 2) // every)
            start = (first + end - count * every + every - 4) // 2
            return [(start + every * i, start + every * i + 4) for i in range(count)]

        for wall in (0, 1):
            for span in places(*x):
                self.opening(span, y, z[wall] - wall)
            for span in places(*z):
                self.opening(x[wall] - wall, y, span)

    def gable(self, x, z, eaves, colour, ends, slope=0.8):
        """A roof with its ridge along x, overhanging the walls by two; `ends` is the colour of the walls beneath it."""
        for row in range(z[0] - 2, z[1] + 2):
            top = eaves + round(min(row - z[0] + 2, z[1] + 1 - row) * slope)
            if z[0] <= row < z[1]:
                self.fill(x, (eaves, top), row, ends)
            self.fill((x[0] - 2, x[1] + 2), (top - 1, top + 1), row, tint(colour, (0.16, -0.08, 0.06, -0.14)[row % 4]))
            for edge in (x[0] - 2, x[1] + 1):
                self.fill(edge, (top - 1, top + 1), row, BONE)

    def flat_roof(self, x, z, y, colour, rim=BONE):
        self.fill((x[0] - 1, x[1] + 1), (y, y + 2), (z[0] - 1, z[1] + 1), rim)
        self.fill(x, y + 1, z, None)
        for first in range(x[0], x[1], 4):
            self.fill((first, min(first + 4, x[1])), y, z, tint(colour, 0.1 * (first // 4 % 2)))

    def awning(self, x, y, z, colour):
        for column in range(*x):
            for row in range(*z):
                self.fill(column, (y - 1 - (row - z[0]) // 2, y + 1 - (row - z[0]) // 2), row,
                          (colour, BONE)[(column - x[0]) // 3 % 2])

    def chimney(self, x, z, y):
        for layer in range(*y):
            self.fill((x, x + 4), layer, (z, z + 3), tint(RUST, 0.15 if layer % 2 else -0.1))
        self.fill((x + 1, x + 3), y[1] - 1, z + 1, INK)
