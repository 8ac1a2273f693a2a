"""Writes level files: little-endian chunks of a tag, a size and values that are padded to four bytes."""

import itertools
import math
import struct

VERSION = 7
THEME = "outdoors"
FIRST_LINK_ID = 1 << 30  # nodes have the ids below


def text_of(value):
    """A value as a property reads it."""
    if isinstance(value, bool):
        return "true" if value else "false"
    if isinstance(value, (tuple, list)):
        return " ".join(map(text_of, value))
    return f"{value:.6g}" if isinstance(value, float) else str(value)


def _padded(data):
    return data + bytes(-len(data) % 4)


def _strings(*texts):
    return b"".join(_padded(text.encode() + b"\0") for text in texts)


def _chunk(tag, *parts):
    payload = b"".join(parts)
    return struct.pack("<4sI", tag, len(payload)) + payload


def _orientation(heading, pitch):
    """The quaternion scaled until its parts add up to 1, so that w can be left out. A positive pitch lifts the nose."""
    yaw, pitch = math.radians(heading) / 2, -math.radians(pitch) / 2
    sy, cy, sp, cp = math.sin(yaw), math.cos(yaw), math.sin(pitch), math.cos(pitch)
    x, y, z, w = cy * sp, sy * cp, -sy * sp, cy * cp
    total = math.copysign(abs(x) + abs(y) + abs(z) + abs(w), w)
    return x / total, y / total, z / total


def _node(thing):
    x, z, heading = thing.spot
    scale = thing.scale * thing.template.unit
    record = struct.pack("<I7fI", thing.id, x, thing.y, z, *_orientation(heading, thing.pitch), scale,
                         len(thing.properties))
    return record + b"".join(_strings(name, text_of(value)) for name, value in thing.properties.items())


def _link(link, number, index):
    ends = struct.pack("<2iI", index[link.source], index[link.target], FIRST_LINK_ID + number)
    return ends + _strings(link.event, link.action, link.parameter) + struct.pack("<fi", link.delay, link.once)


def level_file(things, links, environment, water, cell, codes, lowest, highest, tiles):
    """The nodes keep the order of the things."""
    nodes = [struct.pack("<I", FIRST_LINK_ID + len(links))]
    for name, alike in itertools.groupby(things, lambda thing: thing.template.name):
        records = [_node(thing) for thing in alike]
        nodes += [struct.pack("<i", len(records)), _strings(name), *records]
    index = {thing: i for i, thing in enumerate(things)}
    grid = (struct.pack("<2i3f", len(codes), len(codes), cell, lowest, highest), _padded(codes.tobytes()),
            _padded(tiles.tobytes()))
    terrain = _chunk(b"THME", _strings(THEME)), _chunk(b"WATR", struct.pack("<f", water)), _chunk(b"HMAP", *grid)
    return b"".join(
        [
            _chunk(b"LVLH", struct.pack("<i", VERSION)),
            _chunk(b"NODE", *nodes, struct.pack("<i", 0)),
            _chunk(b"LINK", struct.pack("<I", len(links)), *(_link(link, i, index) for i, link in enumerate(links))),
            _chunk(b"SKYD", struct.pack("<f", 0)),
            _chunk(b"ENVI", _strings(environment)),
            _chunk(b"COMP", _strings("cLevelComponent_Heightmap"), *terrain),
        ]
    )
