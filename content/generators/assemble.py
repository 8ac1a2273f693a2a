"""Lays several folders over each other: assemble.py TARGET FOLDER...

Unchanged files keep their time stamps, files that have gone are removed. Two folders may not bring the same file.
"""
import filecmp
import shutil
import sys
from pathlib import Path

target, folders = Path(sys.argv[1]), [Path(folder) for folder in sys.argv[2:]]
wanted = {}
for folder in folders:
    for source in folder.rglob("*"):
        path = source.relative_to(folder)
        if not source.is_file() or path.parts[0] == "generators" or path.name == "CMakeLists.txt":
            continue
        if path in wanted:
            sys.exit(f"{path} comes from {wanted[path]} and from {source}")
        wanted[path] = source

for path, source in wanted.items():
    copy = target / path
    if not copy.is_file() or not filecmp.cmp(source, copy, shallow=False):
        copy.parent.mkdir(parents=True, exist_ok=True)
        shutil.copyfile(source, copy)

for old in list(target.rglob("*")):
    if old.is_file() and old.relative_to(target) not in wanted:
        old.unlink()
