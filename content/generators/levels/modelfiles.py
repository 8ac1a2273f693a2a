"""What templates need to know of the finished models: which files there are, and how large each model is."""

import re
import struct

import numpy as np

VOXEL_EDGE = 0.25  # metres


class ModelFiles:
    def __init__(self, *folders):
        self.files = {file.relative_to(folder).as_posix(): file for folder in folders
                      for file in sorted(folder.rglob("*"))}

    def first(self, *names):
        """The first of these files that exists, or None."""
        return next((name for name in names if name in self.files), None)

    def within(self, folder):
        """The models of a folder, without their endings."""
        found = (re.fullmatch(rf"({folder}/.+)\.(h3d|qb)", name) for name in self.files)
        return sorted({match[1] for match in found if match})

    def is_loose(self, model):
        """Whether a car pushes it away."""
        body = self.first(model + ".xml")
        return bool(body) and 'mass="0"' not in self.files[body].read_text()

    def box(self, name):
        """The lowest and the highest corner of a model."""
        corners = self._voxel_corners(name) if name.endswith(".qb") else self._mesh_corners(name)
        return [[round(float(value), 5) for value in corner] for corner in (corners.min(0), corners.max(0))]

    def _voxel_corners(self, name):
        """Buildings are centred, and their lowest layer lies in the ground."""
        data = self.files[name].read_bytes()
        width, height, depth = struct.unpack_from("<3I", data, data.index(b"\4Body") + 5)
        return np.array([(-width / 2, 0, -depth / 2), (width / 2, height - 1, depth / 2)]) * VOXEL_EDGE

    def _mesh_corners(self, name):
        head, *meshes = self.files[name].read_text().split("Mesh ")
        data = self.files[re.search('geometry="(.*?)"', head)[1]].read_bytes()
        count, first_position = struct.unpack_from("<I", data, 16)[0], 28
        positions = np.frombuffer(data, "<f4", 3 * count, first_position).reshape(-1, 3)
        corners = []
        # Flames and flashes take no room.
        for mesh in [mesh for mesh in meshes if "painted_glow" not in mesh] or meshes:
            values = {key: float(value) for key, value in re.findall(r"(\w+)=([-+.\de]+)", mesh)}
            pivot = [values.get("t" + axis, 0) for axis in "xyz"]
            corners.append(positions[int(values["vertRStart"]) : int(values["vertREnd"]) + 1] + pivot)
        return np.vstack(corners)
