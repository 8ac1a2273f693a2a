"""Writes the files of all models: make.py FOLDER"""

import functools
import sys
from multiprocessing import Pool
from pathlib import Path

import baking
from models import MODELS


def write(folder, name):
    for path, content in MODELS[name].files(name).items():
        (folder / path).parent.mkdir(parents=True, exist_ok=True)
        (folder / path).write_bytes(content.encode() if isinstance(content, str) else content)


if __name__ == "__main__":
    folder = Path(sys.argv[1])
    baking.remember_in(folder.with_suffix(".baked"))
    with Pool(4) as pool:
        pool.map(functools.partial(write, folder), MODELS, chunksize=2)
