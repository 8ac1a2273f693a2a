"""No include points upwards: a room includes only from itself and from the rooms it stands on.

The linker refuses a call in the wrong direction, but never learns of inline functions, constants and types.
Arguments: the sources' folder, and a file with a line for each folder: its room, the folder, the rooms that
the room needs.
"""

import pathlib
import re
import sys

ROOT = pathlib.Path(sys.argv[1])
PLAN = [line.split() for line in pathlib.Path(sys.argv[2]).read_text().splitlines()]
ROOMS = {folder: name for name, folder, *_ in PLAN}
NEEDS = {name: needs for name, _, *needs in PLAN}


def room_of(path):
    """The first room named claims a file, as in the build."""
    return next((name for folder, name in ROOMS.items() if path.startswith(folder + "/")), None)


def stands_on(room):
    return {room}.union(*map(stands_on, NEEDS.get(room, [])))


def find_wrong_includes(folder, room):
    allowed = stands_on(room)
    for file in sorted((ROOT / folder).rglob("*")):
        path = file.relative_to(ROOT).as_posix()
        if file.suffix in (".h", ".cpp") and room_of(path) == room:
            for included in re.findall(r'^#include "(.+?)"', file.read_text(encoding="utf-8"), re.MULTILINE):
                if "/" in included and room_of(included) not in allowed:  # a bare name lies beside the file
                    yield f"{path} includes {included}, on which the room {room} does not stand"


sys.exit("\n".join(line for place in ROOMS.items() for line in find_wrong_includes(*place)) or None)
