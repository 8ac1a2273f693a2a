"""Every model, body, effect and sound that the game's code or its data name is there: files_test.py SOURCES ASSETS"""

import re
import sys
from pathlib import Path

NAMED = re.compile(r'"(\w[\w/]*/\w+\.(?:h3d|geo|anim|qb|xml|phy|pyro|wav|ogg))"')
ONLY_WATCHED = {"models/garage/garage.h3d"}  # the garage loads it when such a file is dropped in while it runs

sources, assets = map(Path, sys.argv[1:])
present = {file.relative_to(assets).as_posix().lower() for file in assets.rglob("*")}  # the package ignores case
readers = [*sources.glob("game/**/*.cpp"),
           *(file for ending in ("json", "h3d", "xml") for file in assets.rglob(f"*.{ending}"))]
named = {name: file for file in readers for name in NAMED.findall(file.read_text(errors="replace"))}
missing = [f"{file} names {name}, which is not there."
           for name, file in sorted(named.items()) if name.lower() not in present | ONLY_WATCHED]
sys.exit("\n".join(missing) or (0 if named else "Nothing names a file: are the folders right?"))
