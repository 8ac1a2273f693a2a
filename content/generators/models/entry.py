"""What the table of models holds for each name, and which files come of it."""

import functools
import io
import json

import numpy as np
from baking import finished
from clips import RATE, animated
from formats import animation, geometry, model
from PIL import Image
from shapes import Shape, bounds_of

PAINTED, TINTED, GLOWING = "painted.material", "painted_tint.material", "painted_glow.material"
BRIGHT, FLAT, BURNING = "painted_bright.material", "painted_unlit.material", "painted_fire.material"
GHOST, SHOCKWAVE = "painted_ghost.material", "shockwave.material"
# Meshes drawn without light; they bloom.
UNLIT = "muzzle_flash", "brake_light", "flare", "index_flare", "Flames", "light"


def png(pixels):
    """Rows of colours from 0 to 1."""
    file = io.BytesIO()
    Image.fromarray((np.asarray(pixels) * 255 + 0.5).astype(np.uint8)).save(file, "PNG")
    return file.getvalue()


class Model:
    """NAME.h3d and NAME.geo, from what `draw` gives: {mesh name: (pivot, shape)}.

    `body`, a recipe of bodies.py, makes NAME.xml. `beside` are further files, {end of the name: recipe, text or bytes}.
    `textured` gives meshes a material of their own: {mesh name: (material, function from the part to u and v)}.
    """

    def __init__(self, draw, body=None, material=PAINTED, beside=(), textured=(), shaded=True):
        self.draw, self.material, self.textured = draw, material, dict(textured)
        self.shaded = shaded and material in (PAINTED, BRIGHT)
        self.beside = dict(beside) | ({".xml": body} if body else {})

    @functools.cached_property
    def meshes(self):
        return self.draw()

    @functools.cached_property
    def parts(self):
        return finished(self.meshes, self.shaded)

    def bounds(self):
        """The lowest and the highest corner, without flames and flashes."""
        return bounds_of({name: mesh for name, mesh in self.meshes.items() if name not in UNLIT} or self.meshes)

    def material_of(self, mesh):
        if mesh in self.textured:
            return self.textured[mesh][0]
        if mesh.endswith("_Top"):
            return "painted_top.material"
        return GLOWING if mesh in UNLIT else self.material

    def stored_parts(self):
        return [part._replace(texcoords=self.textured[part.name][1](part)) if part.name in self.textured else part
                for part in self.parts]

    def files(self, name):
        """{path: text or bytes}"""
        parts = self.stored_parts()
        files = {name + end: made(*self.bounds()) if callable(made) else made for end, made in self.beside.items()}
        return files | {
            f"{name}.geo": geometry(parts),
            f"{name}.h3d": model(name.rpartition("/")[2], f"{name}.geo", parts, self.material_of),
        }


def props(*draws, prefix="", **alike):
    """Rows for a table of models, each named after the function that draws it. `alike` is as for `Model`."""
    return {f"models/props/{prefix}{draw.__name__}": Model(draw, **alike) for draw in draws}


class Illustration(Model):
    """Is only seen in pictures, such as the comic's. The game gets no files of it."""

    def files(self, name):
        return {}


class Figure(Model):
    """Moves: NAME.anim has its clips, and the file `clip_list` in the same folder tells where each lies."""

    def __init__(self, draw, clips, clip_list, **more):
        super().__init__(draw, material=BRIGHT, **more)
        self.clips, self.clip_list = clips, clip_list

    def files(self, name):
        height = 2 * self.bounds()[1][1]  # the origin is in the middle
        tracks, ranges = animated({limb: pivot for limb, (pivot, _) in self.meshes.items()}, height, self.clips)
        clips = {clip: {"file": f"{name}.anim", "start": start, "end": end, "speed": RATE}
                 for clip, (start, end) in ranges.items()}
        clip_list = f"{name.rpartition('/')[0]}/{self.clip_list}"
        return super().files(name) | {f"{name}.anim": animation(tracks), clip_list: json.dumps(clips, indent=4) + "\n"}


class Crowd(Figure):
    """One figure in several dresses, so that a crowd is still drawn at once. Its colours lie in NAME.png, a strip for
    each dress side by side; the game shifts u by whole strips. `dresses` draw the same shapes in other colours."""

    STRIP = 64  # texels

    def __init__(self, dresses, material, *arguments, **more):
        super().__init__(dresses[0], *arguments, **more)
        self.dresses, self.strip_material = dresses, material

    @functools.cached_property
    def palette(self):
        """Every colour as it is in each dress, and for each corner the number of its own."""
        colours = np.concatenate([np.concatenate([shape.colours[:, :, :3] for _, shape in dress().values()])
                                  for dress in self.dresses], 2)
        palette, numbers = np.unique(colours.reshape(-1, colours.shape[2]).round(4), axis=0, return_inverse=True)
        return palette.reshape(len(palette), -1, 3), numbers.reshape(-1, 3, 1)

    def material_of(self, mesh):
        return self.strip_material

    def stored_parts(self):
        numbered, numbers = {}, self.palette[1]
        for limb, (pivot, shape) in self.meshes.items():  # the numbers go through the finishing as greys
            own, numbers = np.split(numbers, [len(shape.corners)])
            numbered[limb] = pivot, Shape(shape.corners, np.repeat(own / 255, 3, 2))
        step = 1 / (self.STRIP * len(self.dresses)), 0
        return [
            part._replace(texcoords=(part.colours[:, :2] + 0.5) * step,
                          colours=part.colours | np.uint8((255, 255, 255, 0)))
            for part in finished(numbered)
        ]

    def files(self, name):
        strips = np.pad(self.palette[0], ((0, self.STRIP - len(self.palette[0])), (0, 0), (0, 0)), "edge")
        return super().files(name) | {f"{name}.png": png([strips.transpose(1, 0, 2).reshape(-1, 3)] * 4)}
