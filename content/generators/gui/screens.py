#!/usr/bin/python3
"""Shows the GUI without the game, to judge it while it is drawn: `screens.py OUT [WORLD ...]`.

OUT/images.jpg gets every picture the game loads, at its size, OUT/kit.jpg every piece, OUT/look.jpg three screens made
of them: main menu, garage and play. WORLD are screenshots to put behind the screens, one for each or one for all.
"""
import sys
from pathlib import Path

from icons import *
from images import IMAGES, drawn, picture
from kit import *
from PIL import Image, ImageOps
from title import title

# --- three screens ----------------------------------------------------------------------------------------------

class Screen:
    """A window of 1280 x 800 in layout units, as the game counts them: y grows upwards."""

    def __init__(self, world, width=1200):
        self.top = width * 800 / 1280
        self.image = ImageOps.fit(world.convert("RGBA"), (round(width * S), round(self.top * S)), Image.BICUBIC)

    def put(self, piece, x, y, anchor=(0.5, 0.5)):
        place(self.image, piece, x, self.top - y, (anchor[0], 1 - anchor[1]))

    def text(self, text, x, y, size=TEXT, colour=BONE, side=0):
        self.put(label(text, size, colour), x, y, (side, 0.5))

    def money(self, amount, x, y, size=TEXT, colour=BONE, side=0):
        """The coin is a letter of the fonts."""
        number = label(str(amount), size, colour)
        x -= side * (number.width / S + size)
        self.put(icon("coin", size), x, y + size / 15, (0, 0.5))
        self.put(number, x + size + 1, y, (0, 0.5))

    def upgrade(self, name, x, y, price, level, colour=BONE):
        self.put(tile(), x, y, (0, 0))
        self.put(icon(name, 190, 106), x + 115, y + 110)
        self.money(price, x + 22, y + 197, colour=colour)
        self.put(filled(row(12, notch()), row(12, notch(face=SOOT)), level / 12), x + 115, y + 24)

    def picture(self):
        return self.image.convert("RGB").resize((1280, 800), Image.LANCZOS)


def menu(world):
    s = Screen(world, 1280)
    s.put(title(), 640, s.top + 50, (0.5, 1))
    s.put(tint(button(228, mark=label("PLAY")), 1, 1.25), 640, 440)
    s.put(button(228, mark=label("SETTINGS")), 640, 350)
    s.put(button(228, mark=label("STATISTICS")), 640, 260)
    s.put(drawn("button_ourgames.png"), 26, s.top - 21, (0, 1))
    s.put(button(112, mark=icon("cup", 44)), 1254, s.top - 21, (1, 1))
    s.put(drawn("button_facebook.png"), 1254, 22, (1, 0))
    s.put(drawn("button_twitter.png"), 1130, 22, (1, 0))
    return s.picture()


def garage(world):
    s = Screen(world)
    s.put(drawn("Button_112_back.png"), 70, s.top - 45)
    s.text("DUST DEVIL", 600, s.top - 45, BIG, side=0.5)
    s.put(drawn("money_header.png"), 890, s.top - 47, (0, 0.5))
    s.money(1250, 1010, s.top - 46, BUTTON, side=1)
    s.put(button(112, mark=label("GO")), 1130, s.top - 45)
    for i, (name, price, level) in enumerate((("machinegun", 450, 5), ("ammo", 300, 3), ("engine", 650, 7),
                                              ("fuel", 1400, 9), ("durability", 500, 4))):
        s.upgrade(name, 10 + 240 * i, 10, price, level, BONE if price < 1250 else "#FF1A1A")
    s.put(Image.new("RGBA", s.image.size, rgb("#000000", 76)), 600, s.top / 2)
    x, y = 426, (200 + s.top) / 2 - 170
    s.put(stretch(panel(), 730, 340), x, y, (0, 0))
    s.put(header(), x + 240, y + 300)
    s.text("MACHINE GUN", x + 240, y + 300, BUTTON, SUN, 0.5)
    s.put(stretch(shade(alpha=100), 440, 170), x + 240, y + 265, (0.5, 1))
    for line, text in enumerate(("TALKS A LOT, NEVER LISTENS.", "", "SPITS LEAD AS LONG AS YOU FEED IT.",
                                 "BEST SERVED TO A CROWD.")):
        s.text(text, x + 30, y + 237 - 28 * line)
    s.put(stretch(shade(alpha=100), 440, 65), x + 240, y + 18, (0.5, 0))
    for text, now, then, line in (("DAMAGE", "24", "31", 64), ("RPM", "420", "460", 34)):
        s.text(text, x + 30, y + line)
        s.text(now, x + 316, y + line, side=0.5)
        s.put(icon("up", 24).rotate(-90), x + 365, y + line)
        s.text(then, x + 404, y + line, side=0.5)
    s.upgrade("machinegun", x + 485, y + 90, 450, 5)
    s.put(button(mark=label("UPGRADE")), x + 595, y + 50)
    s.put(drawn("button_x.png"), x + 730, y + 340)
    return s.picture()


def play(world):
    s = Screen(world)
    s.put(icon("pause", 32), 1194, s.top - 19, (1, 0.5))
    s.put(icon("camera", 36), 1146, s.top - 19, (1, 0.5))
    s.money(1250, 1197, s.top - 50, side=1)
    for line, text in enumerate(("KILL 12 ZOMBIES", "COLLECT 5 WOOD", "SMASH 3 CRATES")):
        s.put(mission_row(MISSIONS[line]), 5, s.top - 20 - 35 * line, (0, 0.5))
        s.text(text, 42, s.top - 20 - 36 * line)
    s.text("COMBO", 1120, s.top - 120, side=0.5)
    s.text("14", 1120, s.top - 155, BIG, "#FF6A00", 0.5)
    s.put(icon("steer", 122, 110), 94, 163)
    s.put(icon("steer", 122, 110, mirrored=True), 232, 93)
    s.put(icon("gas", 96, 124), 1100, 152)
    s.put(icon("brake", 124, 96), 960, 86)
    s.put(filled(bar(face=EMBER, mark=icon("pump", 24)), bar(mark=icon("pump", 24)), 0.62), 600, 20)
    s.put(row(11, cartridge()), 480, 56, (0, 0.5))
    s.put(filled(bar(96, 14, LEAF, rim=2), bar(96, 14, rim=2), 0.7), 600, 462)
    return s.picture()


# --- the sheets -------------------------------------------------------------------------------------------------

def kit(width=1600):
    """What pictures are made of."""
    upgrade = button(mark=label("UPGRADE"))
    rows = {
        "PAINTS": [button(78, 64, colour, label(name, SMALL), 0)
                   for name, colour in globals().items() if str(colour).startswith("#")],
        "NORMAL, PRESSED, DISABLED; REWARD, QUIET": [
            upgrade, tint(upgrade, 0.8, 0.95), tint(upgrade, 0.5), button(face=LEAF, mark=label("GET COINS")),
            button(112, face=TAR, mark=icon("back", 44))],
        "PANEL AND SHADE, BOTH NINE-PATCH; HEADER, TILE, FRAME": [
            panel(), stretch(panel(), 260, 200), shade(), stretch(shade(), 160, 100), header(), tile(), frame()],
        "BARS": [filled(bar(face=EMBER, mark=icon("pump", 24)), bar(mark=icon("pump", 24)), 0.62),
                 filled(bar(128, 16, LEAF, rim=2), bar(128, 16, rim=2), 0.7),
                 row(16, cartridge()), filled(row(12, notch()), row(12, notch(face=SOOT)), 7 / 12)],
        "ICONS": [icon(name, 96, 64) for name in ICONS],
        "PEOPLE": [portrait(name) for name in PEOPLE],
        "LETTERS": [label(f"LINE {size}", size) for size in (SMALL, TEXT, BUTTON, BIG)],
    }
    return laid_out({name: [piece.reduce(S) for piece in pieces] for name, pieces in rows.items()}, width)


def images(width=1600):
    """What the game loads, folder by folder."""
    folders = {}
    for name in IMAGES:
        folders.setdefault(name.rpartition("/")[0].upper() or "IMAGES", []).append(picture(name))
    return laid_out(folders, width)


def laid_out(groups, width, gap=20):
    """Rows of pictures on the world's ground, a name above each group."""
    image, y = Image.new("RGB", (width, 8000), SAND), gap
    for name, pieces in groups.items():
        lines, x = [[label(name, SMALL).reduce(S)], []], gap
        for piece in pieces:
            if x + piece.width > width - gap:
                lines.append([])
                x = gap
            lines[-1].append(piece)
            x += piece.width + gap
        for line in lines:
            x, high = gap, max(piece.height for piece in line)
            for piece in line:
                image.paste(piece, (x, y + (high - piece.height) // 2), piece)
                x += piece.width + gap
            y += high + gap // 3
        y += gap
    return image.crop((0, 0, width, y))


def main(out, *worlds):
    worlds = [Image.open(world) for world in worlds] or [Image.new("RGB", (1280, 800), SAND)]
    look = Image.new("RGB", (1280, 3 * 816 - 16), INK)
    for i, screen in enumerate((menu, garage, play)):
        look.paste(screen(worlds[i % len(worlds)]), (0, 816 * i))
    images().save(out + "/images.jpg", quality=88, optimize=True)
    look.save(out + "/look.jpg", quality=83, optimize=True)
    kit().save(out + "/kit.jpg", quality=88, optimize=True)


if __name__ == "__main__":
    if not sys.argv[1:] or not Path(sys.argv[1]).is_dir():
        sys.exit("The first word has to name a folder for the pictures.")
    for world in sys.argv[2:]:
        if not Path(world).is_file():
            sys.exit(f"There is no picture {world}.")
    main(*sys.argv[1:])
