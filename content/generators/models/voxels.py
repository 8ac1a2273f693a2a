"""Models made of voxels, which can be dented, and their files (.qb).

Layer 0 is the foundation: the game neither draws nor carves it, and what stands on it is held up. Layer 1 stands on the ground.
"""

import struct

import numpy as np
from shapes import rgb

EDGE = 0.25  # metres; the "Scale" of all voxel buildings

PRESENT = 1
FACES = (0, 1, 2), (0, -1, 4), (1, 1, 8), (1, -1, 16), (2, 1, 32), (2, -1, 64)  # axis, side, bit in a voxel's mask
RUN, END_OF_SLICE = 2, 6  # codes of run-length data


def packed(colour):
    """The colour of a voxel, 0xRRGGBB."""
    r, g, b = (int(value) for value in rgb(colour) * 255 + 0.5)
    return r << 16 | g << 8 | b


class Voxels:
    """A block of air to build in. `cells[x, y, z]` holds a packed colour, 0 is air."""

    def __init__(self, *size):
        self.cells = np.zeros(size, int)

    def fill(self, x, y, z, colour):
        """Each coordinate is one cell, or a pair (first, beyond the last). The colour None carves."""
        self.cells[region(x, y, z)] = 0 if colour is None else packed(colour)

    def paint(self, x, y, z, colour):
        """Like `fill`, but air stays air."""
        cells = self.cells[region(x, y, z)]
        cells[cells > 0] = packed(colour)

    def paint_from_above(self, x, z, picture, colour):
        """Lays lines of text on the roof, upright for someone who looks from +Z; each # is one voxel."""
        for row, line in enumerate(picture, z):
            for column, mark in enumerate(line, x):
                if mark == "#":
                    top = np.flatnonzero(self.cells[column, :, row])[-1]
                    self.paint(column, (top - 1, top + 1), row, colour)


def region(*spans):
    return tuple(slice(*span) if isinstance(span, tuple) else slice(span, span + 1) for span in spans)


def words(cells):
    """Red, green, blue and the mask of the faces that touch air, indexed [z, y, x]."""
    solid = cells > 0
    around, mask = np.pad(solid, 1), np.full(cells.shape, PRESENT)
    for axis, side, bit in FACES:
        mask |= bit * ~np.roll(around, -side, axis)[1:-1, 1:-1, 1:-1]
    red, green, blue = (cells >> shift & 255 for shift in (16, 8, 0))
    return (solid * (red | green << 8 | blue << 16 | mask << 24)).astype("<u4").T


def run_lengths(slice_):
    values, codes = slice_.ravel(), []
    starts = np.flatnonzero(np.append(True, values[1:] != values[:-1]))
    for value, count in zip(values[starts], np.diff(starts, append=len(values))):
        codes += [RUN, count, value] if count > 3 else [value] * count
    return np.array([*codes, END_OF_SLICE], "<u4")


def voxel_file(cells, compressed=True):
    """The model is centred in x and z, as `shapes.voxels` draws it; sizes along both must be even for that."""
    width, _, depth = cells.shape
    matrices = ("pivot", np.ones((1, 1, 1), int), (width // 2, -1, depth // 2)), ("Body", cells, (0, 0, 0))
    data = [struct.pack("<6I", 257, 0, 0, compressed, 1, len(matrices))]  # version, RGBA, left-handed, ..., with masks
    for name, matrix, position in matrices:
        data += [bytes([len(name)]), name.encode(), struct.pack("<3I3i", *matrix.shape, *position)]
        data += [(run_lengths(slice_) if compressed else slice_).tobytes() for slice_ in words(matrix)]
    return b"".join(data)
