#!/usr/bin/env python3
"""Writes the collision meshes of what stands out of the cars' bodies: hulls.py FOLDER

Each mesh is one hull of eight corners: a side view, drawn out to both sides. It keeps a car that rolls over from sinking
into the ground up to its seats. Lengths are metres; +X is left, +Y up, +Z forward, the origin the middle of the chassis.
"""
import struct
import sys
from pathlib import Path

# Four corners (z, y), from the lower front over the top to the lower back, and half the width at each of them.
HULLS = {
    "Buggy/buggy": ([(0.55, 0.15), (0.15, 1.02), (-0.9, 1.02), (-1.5, 0.15)], [0.62, 0.5, 0.5, 0.56]),  # cage
    "Pickup/pickup": ([(0.75, 0.3), (0.5, 0.96), (-0.46, 0.96), (-0.5, 0.3)], [0.84, 0.7, 0.7, 0.84]),  # cab
    "Tank/tank": ([(1.75, 0.05), (1.1, 0.32), (-1.95, 0.42), (-1.98, 0.05)], [0.78] * 4),  # deck
}

SIDES = [(0, 2, 1), (0, 3, 2), (4, 5, 6), (4, 6, 7)]
RIM = [triangle for i, j in ((0, 1), (1, 2), (2, 3), (3, 0)) for triangle in ((i, j, i + 4), (j, j + 4, i + 4))]

for name, (view, widths) in HULLS.items():
    vertices = [(side * x, y, z) for side in (1, -1) for (z, y), x in zip(view, widths)]
    indices = [corner for triangle in SIDES + RIM for corner in triangle]
    data = bytes(8) + struct.pack(f"<i{len(indices)}i", len(indices), *indices)
    data += struct.pack("<i", len(vertices)) + b"".join(struct.pack("<3f", *vertex) for vertex in vertices)
    path = Path(sys.argv[1], "vehicles", name + ".phy")
    path.parent.mkdir(parents=True, exist_ok=True)
    path.write_bytes(data)
