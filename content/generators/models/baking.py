"""Finishing: baked occlusion and shared corners."""

import hashlib
import math
import os
from pathlib import Path
from typing import NamedTuple

import numpy as np


class Part(NamedTuple):
    """One mesh of a model. Corners are shared only within a flat face, so every edge stays hard."""

    name: str
    pivot: tuple  # translation of the mesh's node; the vertices are relative to it
    vertices: np.ndarray  # (n, 3) float
    normals: np.ndarray  # (n, 3) float
    colours: np.ndarray  # (n, 4) uint8; alpha is the share of the sky that reaches the corner
    triangles: np.ndarray  # (m, 3) int, counter-clockwise from outside
    texcoords: np.ndarray = None  # (n, 2) float; only under a material with a texture


def spread(counts):
    """Numbers the items of several rows, each as long as `counts` says: the row of every item, and its place there."""
    row = np.repeat(np.arange(len(counts)), counts)
    return row, np.arange(len(row)) - np.repeat(np.cumsum(counts) - counts, counts)


def rasterize(corners, depths, width, height, culled=False):
    """Draws triangles given as homogeneous pixel positions. Returns for every pixel the index of the nearest triangle
    (-1 for none) and its depth value, which grows towards the viewer."""
    area = np.linalg.det(corners)
    drawn = np.flatnonzero(((area if culled else np.abs(area)) > 1e-9) & (corners[:, :, 2] > 0.05).all(1))
    drawn = drawn[np.argsort(depths[drawn].sum(1))]
    corners = corners[drawn]
    # The weight of each corner at a pixel is across * x + down * y + rest. Inside the triangle none is below zero.
    weights = np.ascontiguousarray(np.linalg.inv(corners).transpose(1, 2, 0))
    slopes = np.einsum("kct,tc->kt", weights, depths[drawn])  # the same for the depth
    y = np.ceil(corners[:, :, 1] / corners[:, :, 2] - 0.5).T.copy()
    first, last = np.clip((y.min(0), y.max(0)), 0, height).astype(int)
    triangle, y = spread(last - first)
    y += first[triangle]
    # Every line of pixels in a triangle begins and ends where a weight crosses zero.
    across, down, rest = weights.take(triangle, 2)
    with np.errstate(divide="ignore", invalid="ignore"):
        zero = np.ceil(-(down * (y + 0.5) + rest) / across - 0.5)
    left = np.clip(np.where(across > 0, zero, 0).max(0), 0, width).astype(int)
    right = np.clip(np.where(across < 0, zero, width).min(0), left, width).astype(int)
    line, x = spread(right - left)
    x += left[line]
    across, down, rest = slopes.take(triangle, 1)
    depth = across[line] * (x + 0.5) + (down * (y + 0.5) + rest)[line]
    pixel, owner = (y * width)[line] + x, drawn[triangle][line]

    seen, near = np.full(width * height, -1), np.full(width * height, -np.inf)
    while len(pixel):  # the last one written stays, mostly the nearest; those before it that are nearer try again
        near[pixel], seen[pixel] = depth, owner
        nearer = depth > near[pixel]
        pixel, depth, owner = pixel[nearer], depth[nearer], owner[nearer]
    return seen.reshape(height, width), near.reshape(height, width)


def view_axes(forward):
    right = np.cross(forward, (0, 1, 0) if abs(forward[1]) < 0.99 else (0, 0, 1))
    right /= np.linalg.norm(right)
    return right, np.cross(right, forward)


def flat_view(points, forward, centre, size, pixels):
    """Parallel projection of a square region: homogeneous pixel positions and depths."""
    right, up = view_axes(forward)
    offset = points - centre
    x, y = (offset @ right / size + 0.5) * pixels, (0.5 - offset @ up / size) * pixels
    return np.stack([x, y, np.ones_like(x)], -1), -(offset @ forward)


def face_normals(corners):
    normals = np.cross(corners[:, 1] - corners[:, 0], corners[:, 2] - corners[:, 0])
    return normals / (np.linalg.norm(normals, axis=1, keepdims=True) + 1e-12)


def openness(corners, views=40, pixels=160):
    """How much of the sky each corner sees past its own model, from depth pictures taken all around it."""
    low, high = corners.min((0, 1)), corners.max((0, 1))
    centre, size = (low + high) / 2, np.linalg.norm(high - low) * 1.02
    normals = face_normals(corners)
    # Tested a little inside the face and above it: a corner that touches a neighbour would be black.
    points = corners * 0.86 + corners.mean(1, keepdims=True) * 0.14 + normals[:, None] * size * 0.012
    free, total = np.zeros(corners.shape[:2]), 1e-6
    for i in range(views):
        y, angle = 1 - (2 * i + 1) / views, i * math.pi * (3 - math.sqrt(5))
        towards = np.array([math.sqrt(1 - y * y) * math.cos(angle), y, math.sqrt(1 - y * y) * math.sin(angle)])
        (shown, place), (depths, depth) = flat_view(np.stack([corners, points]), -towards, centre, size, pixels)
        near = rasterize(shown, depths, pixels, pixels)[1]
        column, row = np.clip(place[..., :2].astype(int), 0, pixels - 1).transpose(2, 0, 1)
        weight = np.maximum(normals @ towards, 0)[:, None]
        free += weight * (near[row, column] < depth + size * 0.012)
        total = total + weight
    return free / total


memory = None


def remember_in(folder):
    """Baking takes most of the time. From now on its results are kept there, for shapes that don't change."""
    global memory
    memory = folder
    folder.mkdir(parents=True, exist_ok=True)


def remembered_openness(corners):
    if not memory:
        return openness(corners)
    file = memory / (hashlib.sha1(Path(__file__).read_bytes() + corners.tobytes()).hexdigest() + ".npy")
    if not file.exists():
        draft = memory / f"{os.getpid()}.npy"  # nobody ever reads half a file
        np.save(draft, openness(corners))
        draft.replace(file)
    return np.load(file)


def finished(model, shaded=True):
    """The parts of a model. If it is shaded, all of them darken each other as they stand at rest."""
    corners = np.concatenate([shape.corners + pivot for pivot, shape in model.values()])
    sky = 0.45 + 0.55 * remembered_openness(corners) if shaded else np.ones(corners.shape[:2])
    parts = []
    for name, (pivot, shape) in model.items():
        own, sky = sky[: len(shape.corners)], sky[len(shape.corners) :]
        normals = np.repeat(face_normals(shape.corners)[:, None], 3, 1)
        rows = np.concatenate([shape.corners, normals, shape.colours[:, :, :3]], 2).reshape(-1, 9)
        _, first, index = np.unique(np.round(rows, 4), axis=0, return_index=True, return_inverse=True)
        alpha = np.bincount(index, (shape.colours[:, :, 3] * own).ravel()) / np.bincount(index)
        colours = np.clip(np.concatenate([rows[first, 6:], alpha[:, None]], 1), 0, 1) * 255 + 0.5
        parts.append(Part(name, tuple(pivot), rows[first, :3], rows[first, 3:6], colours.astype(np.uint8),
                          index.reshape(-1, 3)))
    return parts
