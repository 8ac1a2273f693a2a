"""Our other games: the list and the banners that come with this one, and the picture that shows them all."""
import hashlib
import json
import re
import sys
from pathlib import Path

from PIL import Image, ImageOps

sys.path[:0] = [str(Path(__file__).parent.parent / folder) for folder in ("gui", "models")]
import kit
import scene as world
from ground import countryside
from title import title

LARGE, SMALL = (768, 512), (640, 320)    # pixels, of the first banner and of the others: together as wide as a phone
ADDRESSES = (Path(__file__).parents[3] / "game/app/services/addresses.h").read_text()


def address(name):
    return re.search(name + r'\[\] = "(.*?)"', ADDRESSES)[1]


def tank_ranch(scene):
    world.park(scene, "tank", 0, 0.5, 32, world.TANK_TURRET, aim=-70)
    for name, x, z, heading in (("buildings/barn", -10.5, -11, 35), ("scenery/acacia", 5, -8, 0),
                                ("scenery/fence", 4.5, -3, -25), ("scenery/rock_2", -3.8, 2.4, 0)):
        world.stand(scene, f"models/{name}", x, z, heading)


def dust_rally(scene):
    for kind, x, z, heading in (("buggy", -1.3, 1.6, -10), ("pickup", 1.7, -2.2, 8)):
        world.park(scene, kind, x, z, heading, world.MACHINE_GUN, steer=-heading)
        for i in range(5):
            world.cubes(scene, (x, 0.4, z - 2.6 - 0.7 * i), 7, 1.1, 0.45, ("#b59a76", "#c2a885"), i, world.DUST, 0.4)
    for name, x, z in (("pine", -7, -6), ("rock_1", 5, 0), ("pine", 6, -9)):
        world.stand(scene, f"models/scenery/{name}", x, z)


def last_dance(scene, beat):
    world.walk(scene, "boss", 0, -2.2, 25 - 50 * (beat % 2), beat / 4, scale=0.5)
    for i, kind in enumerate(("basic", "corrosive", "basic_2", "armored", "basic_1")):
        world.walk(scene, kind, 1.5 * i - 2.6, 3.2 - 0.7 * abs(i - 2), 90 * beat + 20 * i, (beat + i) / 4 % 1)


def photo(size, arrange, *details):
    scene = world.Scene()
    arrange(scene, *details)
    return world.developed(*scene.draw(size, (2, 8, 11), (0, 1.9, -0.4), countryside, 42))


def banner(first, second, picture):
    """In a frame, under the game's name."""
    w, h = picture.size
    over = kit.frame(w, h, kit.CLAY)
    kit.place(over, title(first, second, w, 0.31 * h), w / 2, 0.15 * h)
    inside = kit.sheet(w, h)
    kit.fill(inside, kit.box(4, 4, w - 8, h - 12, 14), kit.INK)
    page = Image.new("RGBA", (w, h), kit.TAR)
    page.paste(picture, mask=inside.reduce(kit.S))
    page.alpha_composite(over.reduce(kit.S))
    return page.convert("RGB")


def in_two_rows(frames):
    w, h = frames[0].size
    sheet = Image.new("RGB", (2 * w, 2 * h))
    for i, frame in enumerate(frames):
        sheet.paste(frame, (i % 2 * w, i // 2 * h))
    return sheet


def poster(*games):
    """Square banners, the first one large. Without transparency, so its ground is the ink of the panel's rim."""
    page = Image.new("RGBA", (1150 * kit.S, 850 * kit.S), kit.INK)
    kit.place(page, kit.stretch(kit.panel(), 1150, 850), 575, 427)
    kit.place(page, kit.header(640, 80), 575, 66)
    kit.place(page, kit.label("MORE OF OUR GAMES", kit.BIG, kit.SUN), 575, 65)
    kit.place(page, kit.button(360, 80, mark=kit.label("GET THEM", kit.BIG)), 575, 782)
    page = page.reduce(kit.S).convert("RGB")
    for (first, second, picture), (size, *at) in zip(games, ((610, 115, 120), (300, 735, 120), (300, 735, 430))):
        square = ImageOps.fit(picture, (picture.height, picture.height))
        page.paste(banner(first, second, square).resize((size, size), Image.LANCZOS), at)
    return page


if __name__ == "__main__":
    images = Path(sys.argv[1]) / "images"
    folder = images / "ourgames/inhouseads"
    folder.mkdir(parents=True)

    def entry(name, picture, **animation):
        file = folder / f"{name}.jpg"
        picture.save(file, quality=90)
        return {"url": f"{address('MAKER_PAGE_URL')}/{name}", "img": file.name,
                "md5": hashlib.md5(file.read_bytes()).hexdigest(), **animation}

    ranch, rally = ("TANK", "RANCH", photo(LARGE, tank_ranch)), ("DUST", "RALLY", photo(SMALL, dust_rally))
    steps = [photo(SMALL, last_dance, beat) for beat in (0, 1)]
    dance = [("LAST", "DANCE", step) for step in steps + [ImageOps.mirror(step) for step in steps]]
    games = [entry("tankranch", banner(*ranch)),
             {"url": address("STORE_PAGE_URL"), "img": "wreckhaven.jpg"},    # for the other games: all share the list
             entry("lastdance", in_two_rows([banner(*step) for step in dance]),
                   frames=4, frameWidth=SMALL[0], frameHeight=SMALL[1]),
             entry("dustrally", banner(*rally))]
    (folder / "inhouseads.json").write_text(json.dumps({"games": games}, indent=2) + "\n")
    poster(ranch, dance[0], rally).save(images / "ourgames.jpg", quality=90)
