"""Models made of voxels, which can be dented, and their files (.qb).

Layer 0 is the foundation: the game neither draws nor carves it, and what stands on it is held up.
Layer 1 stands on the ground.
"""

import struct

import numpy as np
from shapes import Shape, rgb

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

    def paint_from_above(self, x, z, picture, colour, dot=1):
        """Lays lines of text on the roof, upright for someone who looks from +Z; each # is `dot` voxels wide."""
        picture = ["".join(mark * dot for mark in line) for line in picture for _ in range(dot)]
        for row, line in enumerate(picture, z):
            for column, mark in enumerate(line, x):
                if mark == "#":
                    top = np.flatnonzero(self.cells[column, :, row])[-1]
                    self.paint(column, (top - 1, top + 1), row, colour)


def region(*spans):
    return tuple(slice(*span) if isinstance(span, tuple) else slice(span, span + 1) for span in spans)


def meshed(cells, edge):
    """The cells as a shape, centred in x and z."""
    solid = np.pad(cells > 0, 1)
    solid[:, 1, :] |= solid[:, 2, :]
    corners, colours = [], []
    # The axes i and j span the face; runs go along j, as boards and tiles do.
    for axis, i, j in ((0, 1, 2), (1, 2, 0), (2, 1, 0)):
        for side in (-1, 1):
            step = np.zeros(3, int)
            step[axis] = side
            beyond = solid[tuple(slice(1 + s, 1 + s + n) for s, n in zip(step, cells.shape))]
            faces = np.argwhere((cells > 0) & ~beyond)
            faces = faces[faces[:, 1] > (1 if axis == 1 and side < 0 else 0)]
            if not len(faces):
                continue
            faces = faces[np.lexsort((faces[:, j], faces[:, i], faces[:, axis]))]

            def shading(u, v):  # the three cells that touch this corner in front of the face darken it
                a, b, c = (solid[tuple((faces + step + p * unit_i + q * unit_j + 1).T)]
                           for p, q in ((u, 0), (0, v), (u, v)))
                return 1 - 0.2 * (a * 1.0 + b + (c | (a & b)))

            unit_i, unit_j = np.eye(3, dtype=int)[[i, j]]
            light = np.stack([shading(u, v) for u, v in ((-1, -1), (-1, 1), (1, 1), (1, -1))], 1)
            colour = cells[tuple(faces.T)]
            # Neighbours of one colour become one long face if their shading doesn't change along it.
            even = (light[:, 0] == light[:, 1]) & (light[:, 2] == light[:, 3])
            joined = np.zeros(len(faces), bool)
            joined[1:] = (np.diff(faces, axis=0) == unit_j).all(1) & (np.diff(colour) == 0) & even[1:] & even[:-1]
            joined[1:] &= (np.diff(light, axis=0) == 0).all(1)
            first = np.nonzero(~joined)[0]
            last = np.append(first[1:], len(faces)) - 1
            quad = np.repeat(faces[first][:, None].astype(float), 4, 1)
            quad[:, :, axis] += side > 0
            quad[:, 2:, i] += 1
            quad[:, 1:3, j] = faces[last][:, None, j] + 1
            paint = np.stack([colour[first] >> shift & 255 for shift in (16, 8, 0)], 1) / 255
            shade = np.concatenate([np.repeat(paint[:, None], 4, 1), light[first][:, :, None]], 2)
            # Cut along the brighter diagonal: a dark corner must not pull its shade across the face.
            dark = (light[first][:, ::2].sum(1) < light[first][:, 1::2].sum(1))[:, None, None]
            quad, shade = (np.where(dark, np.roll(a, -1, 1), a) for a in (quad, shade))
            order = (0, 1, 2, 3) if (side > 0) == (axis == 2) else (3, 2, 1, 0)
            for triangle in ((0, 1, 2), (0, 2, 3)):
                corners.append(quad[:, [order[k] for k in triangle]])
                colours.append(shade[:, [order[k] for k in triangle]])
    return Shape((np.concatenate(corners) - (cells.shape[0] / 2, 1, cells.shape[2] / 2)) * edge,
                 np.concatenate(colours))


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
    """The model is centred in x and z, as `meshed` draws it; sizes along both must be even for that."""
    width, _, depth = cells.shape
    matrices = ("pivot", np.ones((1, 1, 1), int), (width // 2, -1, depth // 2)), ("Body", cells, (0, 0, 0))
    data = [struct.pack("<6I", 257, 0, 0, compressed, 1, len(matrices))]  # version, RGBA, left-handed, ..., with masks
    for name, matrix, position in matrices:
        data += [bytes([len(name)]), name.encode(), struct.pack("<3I3i", *matrix.shape, *position)]
        data += [(run_lengths(slice_) if compressed else slice_).tobytes() for slice_ in words(matrix)]
    return b"".join(data)
