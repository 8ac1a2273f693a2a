"""Writes the files of all models: make.py FOLDER"""

import functools
import json
import sys
from multiprocessing import Pool
from pathlib import Path

from clips import PEOPLE_CLIPS, RATE, ZOMBIE_CLIPS, animated
from formats import animation, geometry, model
from land import house_cells
from models import MODELS, UNLIT, build
from voxels import voxel_file

PAINTED, GLOW = "painted.material", "painted_glow.material"
FIGURES = {f"models/Enemies/Zombies/zombie_{kind}": clips for kind, clips in ZOMBIE_CLIPS.items()}
FIGURES["models/Npc/survivor"] = PEOPLE_CLIPS


def write(folder, name):
    file = folder / name
    file.parent.mkdir(parents=True, exist_ok=True)
    parts = build(name)
    file.with_suffix(".geo").write_bytes(geometry(parts))
    file.with_suffix(".h3d").write_text(model(file.name, f"{name}.geo", parts, lambda part: GLOW if part in UNLIT else PAINTED))
    if name in FIGURES:
        height = 2 * max((part.vertices[:, 1] + part.pivot[1]).max() for part in parts)  # the origin is in the middle
        tracks, clips = animated({part.name: part.pivot for part in parts}, height, FIGURES[name])
        file.with_suffix(".anim").write_bytes(animation(tracks))
        kind = file.name.partition("_")[2] or "npc"
        clips = {clip: {"file": f"{name}.anim", "start": start, "end": end, "speed": RATE} for clip, (start, end) in clips.items()}
        file.with_name("anim.json" if kind == "basic" else f"anim_{kind}.json").write_text(json.dumps(clips, indent=4) + "\n")


if __name__ == "__main__":
    with Pool(4) as pool:
        pool.map(functools.partial(write, Path(sys.argv[1])), MODELS)
    Path(sys.argv[1], "models/buildings/house.qb").write_bytes(voxel_file(house_cells()))
