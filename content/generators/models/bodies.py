"""Bodies for the physics. Each function gives a recipe: it is told the box of a model, and writes the description.

A body of mass 0 never moves. One with a mass turns about its origin, so its model is built around its middle.
"""

import math

import numpy as np


def attributes(names, values):
    return " ".join(f'{name}="{value:.4g}"' for name, value in zip(names, np.round(values, 3) + 0.0))


def shape(kind, mass, size, at=(0, 0, 0), pitch=0):
    """`pitch` in degrees lifts the end towards +Z."""
    size = attributes("abc" if kind == "box" else ("radius", "height"), size)
    half = math.radians(-pitch) / 2
    return (
        f'    <Shape type="{kind}" mass="{mass}" {size}>\n'
        f'        <Pos {attributes("xyz", at)}/>\n'
        f'        <QuatOri {attributes("xyzw", (math.sin(half), 0, 0, math.cos(half)))}/>\n'
        "    </Shape>\n"
    )


def description(shapes, material="", walkable=False):
    return f'<Body friction="0.6" material="{material}" walkable="{walkable:d}">\n{"".join(shapes)}</Body>\n'


def block(mass=0, material="", slim=1.0):
    """The box of the model; `slim` narrows it, where eaves or arms stick out."""

    def recipe(low, high):
        middle = (0, 0, 0) if mass else (low + high) / 2
        return description([shape("box", mass, (high - low) * (slim, 1, slim), middle)], material)

    return recipe


def blocks(*boxes, material="", walkable=False):
    """Boxes that never move, each (size, middle) or (size, middle, pitch). Cars can drive on what is walkable."""
    return lambda low, high: description([shape("box", 0, *box) for box in boxes], material, walkable)


def drum(mass, material="metal"):
    return lambda low, high: description([shape("cylinder", mass, (high[0], high[1] - low[1]))], material)


def capsule(mass, reach=1.0):
    """As tall as the figure and as wide as its shoulders. A box would share a car's blow among its corners, and none of
    them would feel enough of it. One without mass may end lower, at the share `reach` of the height."""

    def recipe(low, high):
        width, height, _ = high - low
        tall = reach * height
        radius = min(0.36 * width, 0.45 * tall)
        return description([shape("capsule", mass, (radius, tall - 2 * radius), (0, (tall - height) / 2, 0))])

    return recipe


def trunk(width):
    """Only the trunk of a tree stops a car."""
    return lambda low, high: description([shape("box", 0, (width, high[1], width), (0, high[1] / 2, 0))], "wood")
