"""Makes levels and what they share.

make.py templates FOLDER CATALOGUE MODELS [FILE...]   the templates, with those of more files, and the environments
make.py radii HEADER CATALOGUE                        their sizes, for the compiler
make.py level FOLDER CATALOGUE SOURCE NAME CHART      one level: FOLDER/NAME.lvl, its ground pictures, and its chart
"""

import os

os.environ["OPENBLAS_NUM_THREADS"] = "1"  # levels are made side by side; threads of their own only slow them down

import runpy
import sys
import traceback
from pathlib import Path

import catalogue
import numpy as np
from chart import chart
from land import CELL
from level import Level
from levelfile import THEME, level_file
from lights import LIGHTS, SKY_RADII, environment_name
from modelfiles import ModelFiles
from PIL import Image
from radii import radius_table
from refusal import Refusal
from sky import write_sky
from soils import ground_types

HERE = Path(__file__).resolve().parent


def make_templates(folder, catalogue_file, models, *more):
    folder = Path(folder)
    templates = catalogue.Catalogue(ModelFiles(Path(models), HERE.parents[1]))
    for file in sorted(HERE.glob("templates/*.py")):
        templates.read(file)
    templates.add_unused_scenery()
    for file in more:
        templates.read(Path(file))
    catalogue.save(Path(catalogue_file), templates.templates)
    catalogue.write_for_game(folder, templates.templates)

    for name, light in LIGHTS.items():
        for ending, radius in SKY_RADII.items():
            dome = f"levels/skies/{name}{ending}"
            write_sky(folder, dome, light, radius)
            catalogue.write_json(folder / f"levels/environments/{name}{ending}.env", light.environment(dome + ".h3d"))
    catalogue.write_json(folder / "levels/themes.json", {THEME: {"water": "water.material"}})
    catalogue.write_json(folder / "levels/ground_types.json", ground_types())
    catalogue.write_json(folder / "levels/prefabs.json", {})


def make_radii(header, catalogue_file):
    catalogue.write(Path(header), radius_table(catalogue.load(Path(catalogue_file))))


def read_level(source):
    sys.path.insert(0, str(Path(source).parent))  # for what the levels of a folder share
    level = runpy.run_path(source).get("level")
    if not isinstance(level, Level):
        raise Refusal("The file has to say `level = Level(...)`.")
    return level


def make_level(folder, catalogue_file, source, name, chart_file):
    Level.templates.update(catalogue.load(Path(catalogue_file)))
    level = read_level(source)
    smooth_heights = level.heights
    codes, lowest, highest = level.round_heights()
    level.settle()
    painting = level.painting
    painting.paint(level.grid, smooth_heights, level.water)
    shady, sunny = painting.lit(level.grid, smooth_heights, LIGHTS[level.light])

    file, chart_file = Path(folder, name + ".lvl"), Path(chart_file)
    for each in file, chart_file:
        each.parent.mkdir(parents=True, exist_ok=True)
    tiles, environment = painting.cells(level.size - 1), environment_name(level.light, level.size)
    grid = CELL, codes, lowest, highest, tiles
    file.write_bytes(level_file(level.things, level.links, environment, level.water, *grid))
    for ending, picture in {"tex0": shady, "tex1": sunny, "roads": painting.roads()}.items():
        pixels = np.rint(np.clip(picture, 0, 1) * 255).astype(np.uint8)
        Image.fromarray(pixels).save(file.with_name(f"{file.stem}_{ending}.tga"), rle=ending == "roads")
    chart(level, sunny).save(chart_file, compress_level=1)


def blame(refusal, otherwise):
    """The last line outside these programs on the way to a refusal."""
    frames = [frame for frame in traceback.extract_tb(refusal.__traceback__) if frame.filename.endswith(".py")]
    frames = [frame for frame in frames if Path(frame.filename).resolve().parent != HERE]
    return f"{frames[-1].filename}:{frames[-1].lineno}" if frames else otherwise


if __name__ == "__main__":
    try:
        {"templates": make_templates, "radii": make_radii, "level": make_level}[sys.argv[1]](*sys.argv[2:])
    except Refusal as refusal:
        sys.exit(f"{blame(refusal, ' '.join(sys.argv[4:5]))}: {refusal}")
