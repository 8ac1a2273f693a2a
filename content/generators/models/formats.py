"""Writes the renderer's model files. Everything is little-endian and lies without gaps."""

import struct

import numpy as np

STREAMS = {"position": 0, "normal": 1, "texcoord": 6, "colour": 8}
INDICES_16_BIT, INDICES_32_BIT = 2, 4


def geometry(parts):
    """The vertices and triangles of all parts, one after the other."""
    positions = np.concatenate([part.vertices for part in parts]).astype("<f4")
    normals = np.rint(np.concatenate([part.normals for part in parts]) * 32767).astype("<i2")
    colours = np.concatenate([part.colours for part in parts]).astype("u1")
    first = np.cumsum([0] + [len(part.vertices) for part in parts])
    indices = np.concatenate([part.triangles.ravel() + start for part, start in zip(parts, first)])
    small = len(positions) <= 65536

    def stream(name, values):
        return struct.pack("<2I", STREAMS[name], values[0].nbytes) + values.tobytes()

    streams = [stream("position", positions), stream("normal", normals), stream("colour", colours)]
    if any(part.texcoords is not None for part in parts):
        texcoords = [np.zeros((len(part.vertices), 2)) if part.texcoords is None else part.texcoords for part in parts]
        streams.append(stream("texcoord", np.concatenate(texcoords).astype("<f4")))
    return b"".join(
        [
            struct.pack("<4s2I", b"H3DG", 6, 0),  # version; no joints
            struct.pack("<2I", len(streams), len(positions)),
            *streams,
            struct.pack("<2I", len(indices), INDICES_16_BIT if small else INDICES_32_BIT),
            indices.astype("<u2" if small else "<u4").tobytes(),
            struct.pack("<I", 0),  # morph targets
        ]
    )


def model(name, geometry_file, parts, material_of):
    """The tree of nodes: each part is a mesh with its range of the geometry, placed at its pivot."""
    lines = [f'Model "{name}"', "{", f'    geometry="{geometry_file}"']
    index = vertex = 0
    for part in parts:
        count, last = part.triangles.size, vertex + len(part.vertices) - 1
        lines += [
            f'    Mesh "{part.name}"',
            "    {",
            f'        material="{material_of(part.name)}"',
            f"        batchStart={index} batchCount={count} vertRStart={vertex} vertREnd={last}",
            *(["        " + " ".join(f"t{axis}={at:.6g}" for axis, at in zip("xyz", part.pivot))]
              if any(part.pivot) else []),
            "    }",
        ]
        index, vertex = index + count, last + 1
    return "\n".join([*lines, "}", ""])


def animation(tracks):
    """`tracks` are {node name: frames}; a frame is a rotation quaternion x, y, z, w, a translation and a scale, and
    replaces the node's whole transformation. A track may have a single frame; all others are equally long."""
    data = [struct.pack("<4s3I", b"H3DA", 3, len(tracks), max(len(frames) for frames in tracks.values()))]
    for name, frames in tracks.items():
        data += [struct.pack("<256sB", name.encode(), len(frames) == 1), np.asarray(frames, "<f4").tobytes()]
    return b"".join(data)
