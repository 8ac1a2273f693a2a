"""Draws the pictures that the renderer's own materials name: make.py FOLDER

All of them are calm: the look comes from flat colours, and texture only keeps large areas from looking like plastic.
"""

import json
import sys
from pathlib import Path

import numpy as np
from outdoors import PLANTS, detail, plants, waves, wear
from PIL import Image
from tiling import hills, layered

from ground import blend, smooth
from shapes import rgb

ASPHALT, PAINT = "#5c5451", "#e6d3a4"
GROUNDS = "#c89a5e", "#aa9850", "#e4e8ea", "#9d8468"  # sand, grass, snow, rock


def save(name, pixels):
    Image.fromarray((np.clip(pixels, 0, 1) * 255 + 0.5).astype(np.uint8)).save(name)


def road(seed):
    """Seven cells of worn tar, 32 pixels each, that repeat on all sides."""
    size = 224
    tone = 0.92 + 0.16 * layered(size, 14, seed)
    patch = smooth(0.6, 0.62, hills(size, 4, seed + 5))
    crack = (np.abs(hills(size, 7, seed + 7) - 0.5) < 0.008) * smooth(0.5, 0.6, hills(size, 3, seed + 8))
    return rgb(ASPHALT) * (tone * (1 - 0.16 * patch) * (1 - 0.35 * crack))[..., None]


def marking(kind, x, y):
    """Where the paint of a road is, from 0 to 1 over a cell: a dash in the middle, or a line along an edge."""
    along, across = (y, x) if kind < 3 else (x, y)
    if kind % 3 == 0:
        return (np.abs(across - 0.5) < 0.05) & (np.abs(along - 0.5) < 0.3)
    return np.abs(across - (0.1, 0.9)[kind % 3 - 1]) < 0.045


def tiles():
    """The ground by tile number. Up to 59 there are eight to a row, 256 pixels wide, each showing more than one turn of
    its pattern; from 60 on small ones for one cell with road markings, 16 to a row, in the lower right corner."""
    atlas = np.empty((2048, 2048, 3))
    turn = (np.arange(256) - 16) % 224  # the overlap keeps neighbours out of the smaller mip levels
    for tile in range(60):
        ground = tile // 8
        pattern = (road(100 + tile) if ground > 3
                   else rgb(GROUNDS[ground]) * (0.9 + 0.2 * layered(224, 7, tile))[..., None])
        left, top = tile % 8 * 256, ground * 256
        atlas[top : top + 256, left : left + 256] = pattern[np.ix_(turn, turn)]

    tar = rgb(ASPHALT) * np.tile(0.95 + 0.1 * layered(32, 2, 60), (2, 2))[..., None]
    x, y = np.meshgrid(*[(np.arange(64) - 16 + 0.5) / 32] * 2)
    for tile in range(64):
        left, top = 1024 + tile % 16 * 64, 1792 + tile // 16 * 64
        cell = tar
        if tile < 6:
            wear = smooth(0.15, 0.4, layered(64, 8, 40 + tile)) * 0.85
            cell = blend(cell, PAINT, marking(tile, x, y) * wear)
        atlas[top : top + 64, left : left + 64] = cell
    return atlas


def skid_marks():
    """Four tracks of a tyre, each repeating from left to right. From below: on tar and rock, snow, sand and grass."""
    track = []
    colours = ("#262224", 0.6), ("#8f9aa6", 0.55), ("#7d5c38", 0.6), ("#5f4c2c", 0.65)
    x, y = np.meshgrid((np.arange(256) + 0.5) / 256, (np.arange(64) + 0.5) / 64)
    for row, (colour, strength) in enumerate(colours):
        edge = smooth(0.08, 0.2, y) * smooth(0.92, 0.8, y)
        tread = np.where((x * 16 + np.abs(y - 0.5) * 2) % 1 < 0.62, 1, 0.55 if row else 0.85)
        worn = 0.75 + 0.5 * hills(256, 12, 60 + row)[:64]
        alpha = np.clip(edge * tread * worn * strength, 0, 1)
        track.append(np.concatenate([np.broadcast_to(rgb(colour), (64, 256, 3)), alpha[..., None]], -1))
    return np.concatenate(track[::-1])


def vignette():
    """What is left of the picture towards its corners."""
    at = np.linspace(-1, 1, 256)
    far = (at[:, None] ** 2 + at**2) / 2
    return np.repeat((1 - 0.25 * far**1.5)[..., None], 3, -1)


SHADOW = 128  # pixels along a side of a soft shadow


def soft_shadows():
    """How dark the ground lies under things, seen from above: by name, 1 for black."""
    x, y = np.meshgrid(*[np.linspace(-1, 1, SHADOW)] * 2)
    far = np.hypot(x, y)
    rough = layered(SHADOW, 6, 80)
    beyond = np.hypot(np.maximum(np.abs(x) - 0.45, 0), np.maximum(np.abs(y) - 0.45, 0))  # outside a square
    return {
        "car": 0.85 * smooth(0.52, 0, beyond),
        "box": 0.8 * smooth(0.4, 0, beyond),
        "blob": 0.75 * smooth(0.95, 0.1, far),
        "tuft": 0.36 * smooth(0.95, 0.1, far),
        "ring": 0.7 * smooth(0.3, 0, np.abs(far - 0.62)),
        "scorch": 0.5 * smooth(0.95, 0.25, far + (rough - 0.5) * 0.7) * smooth(0.98, 0.8, far),
    }


def save_soft_shadows(folder):
    """One picture of all, and a list of where each lies in it."""
    shadows = soft_shadows()
    atlas, layers = np.ones((2 * SHADOW, 4 * SHADOW, 4)), {}
    atlas[..., 3] = 0
    for i, (name, darkness) in enumerate(shadows.items()):
        left, top = i % 4 * SHADOW, i // 4 * SHADOW
        atlas[top : top + SHADOW, left : left + SHADOW, 3] = darkness
        layers[name] = {"posLeftBottom": [left, SHADOW - top], "size": [SHADOW, SHADOW]}
    save(folder / "Soft_Shadows.tga", atlas)
    image = {"width": atlas.shape[1], "height": atlas.shape[0]}
    (folder / "Soft_Shadows.json").write_text(json.dumps({"Image": image, "Layers": layers}, indent=1))


def lightning():
    """A bolt that runs upwards and repeats, and the glow around it."""
    way = 0.5 + 0.3 * (hills(256, 10, 90)[:, :1] - 0.5) + 0.12 * (hills(256, 40, 91)[:, :1] - 0.5)
    across = np.abs((np.arange(64) + 0.5) / 64 - way)
    edge = smooth(0.5, 0.3, np.abs((np.arange(64) + 0.5) / 64 - 0.5))
    core, halo = smooth(0.07, 0.03, across), np.exp(-across / 0.14) * edge
    blue = rgb("#7fe8ee")
    bolt = np.concatenate([blue + (1 - blue) * core[..., None], smooth(0.13, 0.07, across)[..., None]], -1)
    return bolt, 0.7 * halo[..., None] * blue


def paintwork(size=32):
    """Lies over the colours of voxels: nearly white, with a breath of wear."""
    return np.repeat((0.94 + 0.06 * layered(size, 4, 21))[..., None], 3, 2)


def pane(size=32):
    """Voxels of glass: all is cut out but two glints."""
    slant = np.add.outer(np.arange(size), np.arange(size)) % size / size
    return np.dstack([np.ones((size, size, 3)), (slant < 0.2) | (abs(slant - 0.35) < 0.05)])


if __name__ == "__main__":
    root = Path(sys.argv[1])
    folder, objects = root / "engine/textures", root / "models/Objects"
    weapons, common = root / "vehicles/Weapons", root / "vehicles/Common"
    for each in (folder, objects, weapons, common):
        each.mkdir(parents=True, exist_ok=True)
    save_soft_shadows(objects)
    bolt, glow = lightning()
    save(weapons / "lightning_blend.png", bolt)
    save(weapons / "lightning_glow.png", glow)
    save(common / "palette.png", np.ones((8, 1024, 4)))  # the game fills in the colours of what it builds of voxels
    save(common / "noise.png", paintwork())
    save(common / "glass.png", pane())
    save(folder / "terrain_detail.png", detail())
    save(folder / "terrain_wear.png", wear())
    for name, recipe in PLANTS.items():
        save(folder / f"plants_{name}.png", plants(*recipe))
    save(folder / "terrain_tiles.png", tiles())
    save(folder / "water.png", waves())
    save(folder / "skidmarks.png", skid_marks())
    save(folder / "vignette.png", vignette())
