"""The player's settings, read and written as their file format says, without the game's own code."""

import hashlib
import struct

FIXED = {b"FLOT": "<f", b"INTR": "<i"}  # other values stay bytes


def sign(content):
    return hashlib.md5(b"q7Wr3ckV9hav3nT5mZ2kD" + content + b"w7Rq2LxN").hexdigest().encode()


def read(file):
    """The save counter, and the values by their names."""
    content, digest = file.read_bytes()[:-32], file.read_bytes()[-32:]
    magic, counter = struct.unpack_from("<4sI", content)
    if magic != b"2CFG" or digest != sign(content):
        raise ValueError(f"{file} is damaged")

    values = {}
    at = 8
    while at < len(content):
        tag, length = struct.unpack_from("<4sI", content, at)
        name, value = content[at + 8:at + length].split(b"\0", 1)
        values[name.decode()] = struct.unpack(FIXED[tag], value)[0] if tag in FIXED else value
        at += length
    return counter, values


def write(file, **values):
    """The first save of a player with these settings: integers, or the bytes of blobs."""
    content = struct.pack("<4sI", b"2CFG", 1)
    for name, value in values.items():
        is_blob = isinstance(value, bytes)
        record = name.encode() + (struct.pack("<xI", len(value)) + value if is_blob else struct.pack("<xi", value))
        content += struct.pack("<4sI", b"BLOB" if is_blob else b"INTR", len(record) + 8) + record
    file.parent.mkdir(parents=True, exist_ok=True)
    file.write_bytes(content + sign(content))
