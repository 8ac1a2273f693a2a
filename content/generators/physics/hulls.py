#!/usr/bin/python3
"""Writes the points of the cars' hulls: hulls.py FOLDER

Each hull is a side view, drawn out to both sides. A car has two:
- The belly rises towards both ends, so that the car slides over a crest and out of a hollow. A square nose digs in.
- The top ends in a narrow ridge, where the gun stands. A car can't balance on it: it leans on an edge of the belly,
  from where the driving aids turn it over.
The box in the cars' descriptions lies within the belly. It carries the weight, and is all that a simple vehicle has.

Lengths are metres; +X is left, +Y up, +Z forward, the origin the middle of the chassis.
"""
import struct
import sys
from pathlib import Path


def belly(half_width, front, back, top, nose, bottom, flat):
    """Flat below from -`flat` to `flat`, and from there up to `nose` at both ends."""
    view = [(front, nose), (front, top), (back, top), (back, nose), (-flat, bottom), (flat, bottom)]
    return [(half_width, y, z) for z, y in view]


def top(half_width, front, back, base, ridge, ridge_front, ridge_back):
    low = [(half_width, base, z) for z in (front, back)]
    return low + [(0.05, ridge, z) for z in (ridge_front, ridge_back)]


HULLS = {
    "Buggy/buggy": [belly(0.85, 1.95, -1.9, 0.2, -0.04, -0.3, 1.0), top(0.6, 0.55, -1.5, 0.15, 1.25, 0.25, -1.0)],
    "Pickup/pickup": [belly(0.95, 2.35, -2.35, 0.3, -0.05, -0.32, 1.1), top(0.84, 0.9, -1.6, 0.3, 1.2, 0.6, -0.7)],
    "Tank/tank": [belly(1.3, 2.4, -2.05, 0.15, -0.03, -0.34, 1.2), top(0.9, 1.4, -1.9, 0.15, 1.1, 0.6, -0.6)],
}

for name, hulls in HULLS.items():
    points = [(side * x, y, z) for hull in hulls for side in (1, -1) for x, y, z in hull]
    data = bytes(8) + struct.pack("<2i", 0, len(points))  # hulls need no triangles
    data += b"".join(struct.pack("<3f", *point) for point in points)
    path = Path(sys.argv[1], "vehicles", name + ".phy")
    path.parent.mkdir(parents=True, exist_ok=True)
    path.write_bytes(data)
