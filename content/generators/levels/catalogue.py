"""Node templates as levels see them, and the two files from which the game reads them."""

import json
import math
import re
import runpy
from typing import NamedTuple

from classes import CLASSES, members
from levelfile import text_of
from modelfiles import VOXEL_EDGE
from refusal import Refusal, known

# Shadows and decals that the game asks for by name.
SHADOWS = {
    "Grass_A_Sprite": ("tuft", 1.6, 1.6),
    "zombie": ("blob", 2.2, 2.2),
    "decal_explosion": ("scorch", 9, 9),
    "decal_champion": ("ring", 9, 9),
    "decal_basiczombie": ("ring", 2.6, 2.6),
    "decal_scorch": ("scorch", 5, 5),
    "decal_ring": ("ring", 8, 8),
    "buggy": ("car", 3.4, 5.6),
    "pickup": ("car", 3.6, 6.6),
    "tank": ("car", 4.4, 6.4),
    "truck": ("car", 4, 8.4),
}
SCENERY_FOLDERS = "models/buildings", "models/scenery", "models/props"  # whose models need no template to be written
COMPANIONS = {  # the files that belong to a building's model, by their endings
    "DestroyedRenderModelFilename": "_ruin.h3d",
    "DestroyedPhysicsFilename": "_ruin.xml",
    "PartDescriptor": "_parts.json",
    "WalkMapFilename": "_walk.xml",
}
SHADOW_MARGIN = 0.6  # metres beyond the footprint, and
SHADOW_SPREAD = 1.3  # so much wider, since its edge fades


class Template(NamedTuple):
    name: str
    group: str
    actor: str  # its class
    properties: dict
    low: tuple = (0, 0, 0)  # the box of its model
    high: tuple = (0, 0, 0)
    shadow: str = None  # a slot of the soft shadows

    @property
    def size(self):
        return [high - low for low, high in zip(self.low, self.high)]

    @property
    def unit(self):
        """Metres for one unit of its model: the scale of a node that has the usual size."""
        return self.properties.get("Scale", 1)

    @property
    def radius(self):
        """Of its footprint."""
        return math.hypot(self.size[0], self.size[2]) / 2

    @property
    def lift(self):
        """How high its origin is when it stands on the ground. Roots and foundations stay below."""
        return -self.low[1] if -self.low[1] > 0.3 * self.size[1] else 0

    def check(self, properties):
        names = members(known(self.actor, CLASSES, "class"), "properties")
        for name in properties:
            known(name, names, f"{self.actor} property")
        return self

    def entry(self):
        return {"class": self.actor} | {name: text_of(value) for name, value in self.properties.items()}

    def soft_shadow(self):
        unit = self.unit  # shadows grow with the model
        size = [round((self.size[axis] * SHADOW_SPREAD + SHADOW_MARGIN) / unit, 2) for axis in (0, 2)]
        middle = [round((self.low[axis] + self.high[axis]) / 2 / unit, 2) for axis in (0, 2)]
        return {"Slot": self.shadow, "Size": size, "Offset": middle}


class Catalogue:
    """Collects the templates of the files in which they are written."""

    def __init__(self, models):
        self.models = models
        self.templates, self.group = {}, None

    def read(self, file):
        self.group = file.stem
        runpy.run_path(str(file), {"template": self.template, "scenery": self.scenery, "like": self.like})

    def template(self, name, actor, model=None, shadow="blob", body=True, **properties):
        """`model` is a path without ending. `body` is True for the file beside it, another file, or False for none."""
        if not model:
            return self._add(Template(name, self.group, actor, properties))
        file = self.models.first(model + ".qb") or known(model + ".h3d", self.models.files, "model")
        low, high = self.models.box(file)
        given = {"RenderModelFilename": file}
        if file.endswith(".qb"):
            # Not "VoxelScale": by that, blasts and zombies would take it for four times its size.
            given["Scale"] = VOXEL_EDGE
        if body is True:
            body = self.models.first(model + "_body.xml", model + ".xml")
        if body:
            given["PhysicsFilename"] = body
        if actor == "cActorDestroyableBuilding":
            given |= {key: model + ending for key, ending in COMPANIONS.items() if self.models.first(model + ending)}
        self._add(Template(name, self.group, actor, given | properties, low, high, shadow))

    def scenery(self, model, **properties):
        """What a model becomes unless somebody says more: it stands in the way, and can be wrecked if of voxels.
        What is loose stands in nobody's way: the dead shove it aside."""
        usual = {"actor": "cActorDestroyable", "shadow": "box", "NonWalkableArea": not self.models.is_loose(model)}
        if self.models.first(model + ".qb"):
            usual |= {"actor": "cActorDestroyableBuilding", "Deformable": True, "VehicleBreakable": True,
                      "BulletStopper": True}
        elif self.models.first(model + "_walk.xml"):
            usual |= {"actor": "cActorDestroyableBuilding", "NonWalkableArea": False}
        self.template(**{"name": model.rpartition("/")[2], "model": model} | usual | properties)

    def like(self, other, name, **properties):
        """Another template with some properties changed."""
        other = self.templates[known(other, self.templates, "template")]
        self._add(other._replace(name=name, group=self.group, properties=other.properties | properties))

    def add_unused_scenery(self):
        self.group = "scenery"
        named = {value.rpartition(".")[0] for each in self.templates.values()
                 for value in map(str, each.properties.values())}
        for folder in SCENERY_FOLDERS:
            for model in self.models.within(folder):
                if model not in named and not re.search(r"_(ruin|part)", model):
                    self.scenery(model)

    def _add(self, template):
        if template.name in self.templates:
            raise Refusal(f'The template "{template.name}" is already in {self.templates[template.name].group}.py.')
        self.templates[template.name] = template.check(template.properties)


def write(file, text):
    """A file that would not change keeps its time stamp, and what is made from it is not made again."""
    if not file.is_file() or file.read_text() != text:
        file.parent.mkdir(parents=True, exist_ok=True)
        file.write_text(text)


def write_json(file, value):
    write(file, json.dumps(value, indent=1) + "\n")


def save(file, templates):
    write_json(file, list(templates.values()))


def load(file):
    return {row[0]: Template(*row) for row in json.loads(file.read_text())}


def write_for_game(folder, templates):
    groups = {}
    for template in templates.values():
        groups.setdefault(template.group, {})[template.name] = template.entry()
    write_json(folder / "levels/nodes.json", groups)
    shadows = {name: template.soft_shadow() for name, template in templates.items() if template.shadow}
    shadows |= {name: {"Slot": slot, "Size": size} for name, (slot, *size) in SHADOWS.items()}
    write_json(folder / "models/Objects/Soft_Shadows_Templates.json", shadows)
