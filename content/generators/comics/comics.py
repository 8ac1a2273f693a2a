"""Writes the pages of the comic and the icons of the maps: comics.py FOLDER"""

import math
import os
import sys
from multiprocessing import Pool
from pathlib import Path

os.environ["OPENBLAS_NUM_THREADS"] = "1"  # the pictures are drawn side by side already
sys.path += [str(Path(__file__).parent.parent / folder) for folder in ("gui", "models")]
import baking
import kit
from PIL import Image, ImageDraw, ImageFilter, ImageOps
from places import CHAPTERS, KILL_MAPS, SURVIVAL_MAPS
from story import PAGES, SHARP_BACKGROUNDS

PAGE_WIDTH = 1200
BACKGROUND = (1920, 900)  # reaches beyond the page, to the edges of every screen from 4:3 to 21:9
ICON = (256, 232)
BORDER = 5  # between a picture and the rim of its frame
LINE = 28  # of captions and balloons
ICON_STRIPS = (8, 34), (184, 36)  # top and height of what lies under a map's name, and under its stars or records


def framed(picture, paint):
    """As a piece of the GUI kit."""
    (w, h), rim, inset = picture.size, kit.RIM, kit.RIM + BORDER
    piece = kit.carve(w, h, (paint, kit.box(rim, rim, w - 2 * rim, h - 2 * rim - kit.DROP, 14)), lip=3)
    for margin, alpha in (inset, 255), (inset + 2, 0):
        kit.fill(piece, kit.box(margin, margin, w - 2 * margin, h - 2 * margin - kit.DROP, 10), kit.INK, alpha)
    window = Image.new("L", picture.size)
    ImageDraw.Draw(window).polygon(kit.box(inset, inset, w - 2 * inset, h - 2 * inset - kit.DROP, 8), 255)
    picture = picture.convert("RGBA")
    picture.putalpha(window)
    return over(picture, piece)


def over(picture, piece):
    return Image.alpha_composite(picture, piece.reduce(kit.S))


def plate_size(text):
    font, lines = kit.typeface(LINE), text.split("\n")
    return max(map(font.getlength, lines)) / kit.S + 26, LINE * len(lines) + 12


def write(piece, text, x, y):
    """Centred."""
    lines = text.split("\n")
    for i, line in enumerate(lines):
        middle = y + LINE * (i - (len(lines) - 1) / 2)
        ImageDraw.Draw(piece).text((x * kit.S, middle * kit.S), line, kit.INK, kit.typeface(LINE), "mm")


def caption(size, text, corner):
    (w, h), margin = plate_size(text), 6
    x, y = margin + corner[0] * (size[0] - w - 2 * margin), margin + corner[1] * (size[1] - h - 2 * margin - kit.DROP)
    piece = kit.carve(*size, (kit.SUN, kit.box(x, y, w, h, 8)), lip=3)
    write(piece, text, x + w / 2, y + h / 2)
    return piece


def balloon(size, text, at, mouth):
    (w, h), x, y = plate_size(text), at[0] * size[0], at[1] * size[1]
    way = math.atan2(mouth[1] - y, mouth[0] - x)
    dx, dy = -16 * math.sin(way), 16 * math.cos(way)
    tail, body = [(x + dx, y + dy), mouth, (x - dx, y - dy)], kit.box(x - w / 2 - 4, y - h / 2 - 4, w + 8, h + 8, 16)
    piece = kit.carve(*size, (kit.BONE, tail, 0), (kit.BONE, body, 0))
    write(piece, text, x, y)
    return piece


def panel(file, stage, *size):
    shot = stage()
    picture = framed(shot.picture(size), kit.BONE)
    for text, corner in shot.captions:
        picture = over(picture, caption(size, text, corner))
    for text, at, mouth in shot.balloons:
        picture = over(picture, balloon(size, text, at, shot.pixel_of(mouth, size)))
    picture.save(file)


def background(file, stage):
    """Mostly out of focus, so that the panels stand before it."""
    shot, (width, height) = stage(), BACKGROUND
    eye, target, span = shot.view
    shot.look(eye, target, span * width / PAGE_WIDTH)
    if stage in SHARP_BACKGROUNDS:
        return shot.picture(BACKGROUND).save(file, quality=85)
    picture = shot.picture((width * 2 // 3, height * 2 // 3), smooth=1)
    picture.resize(BACKGROUND, Image.BICUBIC).filter(ImageFilter.GaussianBlur(2)).save(file, quality=85)


def map_icon(file, stage):
    picture = stage().picture(ICON)
    for top, height in ICON_STRIPS:
        ImageDraw.Draw(picture, "RGBA").rectangle((0, top, ICON[0], top + height), kit.rgb(kit.INK, 175))
    framed(picture, kit.CLAY).save(file)
    if stage in KILL_MAPS:
        faded = ImageOps.colorize(picture.convert("L"), kit.INK, kit.STEEL)
        framed(faded, kit.TAR).save(file.with_stem(f"{file.stem}_inactive"))


def jobs(intro, maps):
    for page, (view, *panels) in PAGES.items():
        yield background, intro / f"{page}_background.jpg", view
        for number, recipe in enumerate(panels, 1):
            yield panel, intro / f"{page}_{number:02}.png", *recipe
    for view in CHAPTERS + KILL_MAPS + SURVIVAL_MAPS:
        yield map_icon, maps / f"{view.__name__}.png", view


def run(draw, *arguments):
    draw(*arguments)


if __name__ == "__main__":
    folder = Path(sys.argv[1])
    intro, maps = folder / "images/intro", folder / "images/maps"
    for made in intro, maps:
        made.mkdir(parents=True, exist_ok=True)
    baking.remember_in(folder.with_suffix(".baked"))
    with Pool(4) as pool:
        pool.starmap(run, jobs(intro, maps), chunksize=1)
