"""blobs.py FOLDER: saved games, written as their format says and without the game's own code."""

import pathlib
import struct
import sys


def ints(*values):
    return struct.pack(f"<{len(values)}i", *values)


def rows(layout, *entries):
    return ints(len(entries)) + b"".join(struct.pack("<" + layout, *entry) for entry in entries)


def blob(**chunks):
    return ints(0) + b"".join(tag.encode() + ints(len(payload)) + payload for tag, payload in chunks.items())


def buttons(scheme, *entries):
    return ints(scheme) + b"".join(struct.pack("<iiff", *entry) for entry in entries) + ints(-1)


def progress(day, current_map, unlocked_map, finished, slots, convoy_level, start_time):
    """A slot is its counter, its active and its last active mission."""
    return ints(day, current_map, unlocked_map, finished, *sum(slots, ()), convoy_level) + struct.pack("<q", start_time)


# No two neighbours are equal, so that fields in the wrong order show.
VETERAN = blob(
    CLOU=ints(0, 0, 1),
    ADSC=ints(1),
    CURR=ints(4321),
    PROG=progress(17, 3, 3, 0b101, [(7, 1, 4), (0, 3, 5), (-1, -1, 2)], 2, 5_000_000_000),
    ACTR=rows("I", (11,), (12,)) + rows("Ii", (21, 250), (22, -3)),
    VHCI=ints(1) + rows("5i", (0, 4, 3, 2, 1), (1, 0, 1, 2, 3)),
    WEPN=ints(6) + rows("2i", (0, 4), (6, 2)),
    STAT=ints(101, 102, 103, 104, 105, 106, 0),
    KILL=ints(1, 0b11, 0b1000001, 2) + rows("iif", (0, 3, 27.5), (2, 0, -1.0)),
    SURV=ints(3, 0b1011, 1) + rows("3i", (1, 12, 3400)),
    ROAM=ints(2),
    GSTA=ints(201, 202, 203, 204, 205, 206, 58),
    CTRL=buttons(1, *((scheme, button, 100 * button + 10, 50 + scheme) for scheme in (0, 1) for button in range(4))),
    FRER=rows("2i", (0, 77), (2, 31)),
    RSET=ints(*[0] * 16),
)

# What other versions of the game write: another order, an unknown chunk, no start time, buttons that don't exist.
FOREIGN = blob(
    NEWS=ints(1, 2, 3),
    CTRL=buttons(9, (2, 0, 1, 1), (0, 4, 1, 1), (0, 2, 700, 80)),
    PROG=progress(5, 1, 6, 0, [(-1, -1, -1)] * 3, 0, 0)[:-8],
    WEPN=ints(0, 2**31 - 1, 0, 3) + b"\1\1\1\1",
    CURR=ints(60),
)

if __name__ == "__main__":
    folder = pathlib.Path(sys.argv[1])
    folder.mkdir(exist_ok=True)
    (folder / "veteran").write_bytes(VETERAN)
    (folder / "foreign").write_bytes(FOREIGN)
