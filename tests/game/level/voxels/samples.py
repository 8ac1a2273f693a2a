"""Voxel files for the tests: samples.py FOLDER"""

import sys
from pathlib import Path

sys.path.insert(0, str(Path(__file__).parents[4] / "content/generators/models"))
from scenery.town import house_cells
from shapes import BONE, CLAY, LIME, PLANK, TEAL
from things import HEART, crate_cells
from voxels import Voxels, voxel_file


def tower_block():
    """Hollow, with two inner floors: more vertices than 16 bits can number. Only the far wall (+Z) is teal."""
    block = Voxels(48, 32, 48)
    block.fill((0, 48), (0, 31), (0, 48), LIME)
    block.fill((1, 47), (1, 31), (1, 47), None)
    for y in (10, 20):
        block.fill((1, 47), y, (1, 47), PLANK)
    block.fill((0, 48), 31, (0, 48), CLAY)
    block.fill((0, 48), (0, 31), 47, TEAL)
    return block.cells


SAMPLES = {
    "crate.qb": voxel_file(crate_cells(PLANK, HEART, (BONE, BONE)), compressed=False),
    "house.qb": voxel_file(house_cells(), compressed=False),
    "house_compressed.qb": voxel_file(house_cells()),
    "big.qb": voxel_file(tower_block()),
}

folder = Path(sys.argv[1])
folder.mkdir(parents=True, exist_ok=True)
for name, data in SAMPLES.items():
    (folder / name).write_bytes(data)
