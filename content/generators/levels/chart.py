"""A level from above, with everything that is placed on it and a count of it all."""

from collections import Counter

import numpy as np
from canvas import blend, smooth
from classes import members
from PIL import Image, ImageDraw
from places import Box

SIDE, LEGEND, LINE = 1280, 220, 13  # pixels
COLOURS = {  # by the first of these words in the name of a thing's class
    "Spawner": "#ff40c0",
    "Trigger": "#ffe030",
    "Area": "#ffffff",
    "Zombie": "#b01070",
    "Mission": "#30e0ff",
    "Waypoint": "#30e0ff",
    "Start": "#ffffff",
    "Collider": "#202020",
    "Tree": "#1f5c2a",
    "Container": "#7a4a18",
    "Crate": "#20e060",
    "Nitro": "#2060ff",
    "Explo": "#ff2010",
    "Mine": "#ff2010",
    "Building": "#c8553a",
    "": "#5a5a66",
}


def _colour(template):
    return next(colour for word, colour in COLOURS.items() if word in template.actor)


def _footprint(thing):
    if "ScaleMod" in thing.properties:
        width, _, depth = thing.properties["ScaleMod"]
        actor = thing.template.actor
        share = 0.5 if actor == "cActorCarCollider" or "OneHit" in members(actor, "properties") else 1
        return Box(thing.spot if "Collider" in actor else thing.spot[:2], width * share, depth * share)
    width, _, depth = (max(edge * thing.scale, 1) for edge in thing.template.size)
    return Box(thing.spot, width, depth)


def _ground(level, sunny):
    painting, picture = level.painting, sunny.copy()
    blend(picture, "#5c5451", smooth(0.3, -0.3, painting.off_tar))
    blend(picture, "#3a8fb0", smooth(0, 0.1, level.water - painting.canvas.resampled(level.heights, level.grid)) * 0.6)
    return Image.fromarray((np.clip(picture, 0, 1) * 255).astype(np.uint8)).resize((SIDE, SIDE), Image.BILINEAR)


def chart(level, sunny):
    image = Image.new("RGB", (SIDE + LEGEND, SIDE), "#e8e4da")
    image.paste(_ground(level, sunny))
    pen = ImageDraw.Draw(image, "RGBA")

    def pixel(place):
        return tuple((value + level.half) * SIDE / (2 * level.half) for value in place[:2])

    step = 50 if level.half > 100 else 10
    for metres in range(-int(level.half // step) * step, int(level.half), step):
        at = pixel((metres, metres))[0]
        pen.line((at, 0, at, SIDE), "#00000028")
        pen.line((0, at, SIDE, at), "#00000028")
        pen.text((at + 3, 2), f"x {metres}", "black")
        pen.text((2, at + 2), f"z {metres}", "black")
    placed = [thing for thing in level.things if thing.placed]
    for thing in placed:
        colour = _colour(thing.template)
        pen.polygon([pixel(corner) for corner in _footprint(thing).outline.points],
                    colour + ("ff" if thing.radius else "20"), colour)
    for link in level.links:
        if link.source.placed and link.target.placed:
            pen.line((pixel(link.source.spot), pixel(link.target.spot)), "#ffffffa0")
    for thing in placed:
        if thing.template.name == "playerStartPos":
            pen.line((pixel(thing.spot), pixel(thing.spot.step(10))), "white", 3)
        label = f"mission {thing.value('MissionId')}" if thing.template.name == "mission" else thing.name
        if label:
            pen.text(pixel(thing.spot), "  " + label, "black")
    for row, (name, count) in enumerate(sorted(Counter(thing.template.name for thing in level.things).items())):
        pen.rectangle((SIDE + 8, 8 + row * LINE, SIDE + 16, 16 + row * LINE), _colour(level.templates[name]))
        pen.text((SIDE + 22, 7 + row * LINE), f"{count:4} {name}", "black")
    return image
