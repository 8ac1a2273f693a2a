"""The game's fonts: pages of letters in bone with their rim of ink, and the files that say where each one lies.

A ".fnt" may have a ".fntx" beside it with further characters. Character 1 is the coin.
"""
import functools
import itertools
import shutil
import sys
from pathlib import Path

from PIL import Image, ImageDraw, ImageFont

sys.path.insert(0, str(Path(__file__).parent.parent / "gui"))
import kit
from icons import icon
from kit import S

LETTERS = [chr(code) for code in range(33, 127)]
RIM, GAP = 2, 2
LIFT = 3    # loud letters stand on plates, whose face lies this far above their middle: lip and shadow are below
FONTS = (   # name, typeface, line height, size of the page, characters, whether there is a coin
    ("font", kit.PLAIN, 28, 256, LETTERS, True),
    ("font_small", kit.PLAIN, 22, 256, LETTERS, False),
    ("font_billboard", kit.LOUD, 30, 256, LETTERS, True),
    ("font_big", kit.LOUD, 50, 512, LETTERS, False),
    ("numbers", kit.PLAIN, 40, 256, list("0123456789:.-"), False),
)


def draw(letter, font):
    """The letter's picture, and where its left edge and its baseline lie in it."""
    left, top, right, bottom = font.getbbox(letter, anchor="ls")
    left, top = (edge // S - RIM for edge in (left, top))
    right, bottom = (-(-edge // S) + RIM for edge in (right, bottom))
    image = kit.sheet(right - left, bottom + RIM - top)
    kit.write(image, -left * S, -top * S, letter, font, rim=RIM)
    return image.reduce(S), left, top


def pack(size, pictures, keep):
    """Rows of pictures, the tallest first. The corner `keep` (width, height) at the bottom right stays empty."""
    page, places, x, y, row = Image.new("RGBA", (size, size)), {}, 0, 0, 0
    for key, image in sorted(pictures.items(), key=lambda item: (-item[1].height, item[0])):
        room = size - (keep[0] + GAP if y + image.height > size - keep[1] - GAP else 0)
        if x + image.width > room:
            x, y, row = 0, y + row + GAP, 0
        row = max(row, image.height)
        if y + image.height > size:
            sys.exit("a font does not fit its page")
        page.paste(image, (x, y))
        places[key] = x, y
        x += image.width + GAP
    return page, places


def char(code, place, image, x, y, advance):
    return (f'<char id="{code}" x="{place[0]}" y="{place[1]}" width="{image.width}" height="{image.height}" '
            f'xoffset="{x}" yoffset="{y}" xadvance="{advance}"/>')


@functools.lru_cache(None)
def kernings(file, size=1000):
    """Pairs that stand closer or wider than their letters alone would, by which share of the letters' size."""
    font = ImageFont.truetype(file, size)
    widths = {letter: font.getlength(letter) for letter in LETTERS}
    pairs = {(a, b): font.getlength(a + b) - widths[a] - widths[b] for a, b in itertools.product(LETTERS, repeat=2)}
    return {pair: amount / size for pair, amount in pairs.items() if amount}


def write_font(folder, name, file, line, size, letters, with_coin):
    font = kit.typeface(line, file)
    capital = -font.getbbox("H", anchor="ls")[1] / S
    baseline = round((line + capital) / 2)    # from the line's top: capitals stand in its middle
    if file == kit.LOUD:
        baseline -= LIFT
    coin = icon("coin", line * 3 // 4, rim=RIM, drop=1).reduce(S)

    pictures = {letter: draw(letter, font) for letter in letters}
    page, places = pack(size, {key: picture for key, (picture, *_) in pictures.items()},
                        coin.size if with_coin else (0, 0))
    page.save(folder / f"{name}.png")
    chars = [f'<char id="32" x="0" y="0" width="0" height="0" xoffset="0" yoffset="0" '
             f'xadvance="{round(font.getlength(" ") / S)}"/>']
    for letter, (image, left, top) in pictures.items():
        chars.append(char(ord(letter), places[letter], image, left, baseline + top,
                          round(font.getlength(letter) / S)))
    pairs = [f'<kerning first="{ord(first)}" second="{ord(second)}" amount="{amount}"/>'
             for (first, second), share in kernings(file).items()
             if first in letters and second in letters and (amount := round(share * font.size / S))]
    (folder / f"{name}.fnt").write_text("\n".join((
        "<font>", f'<common lineHeight="{line}" base="{round(line / 2)}" pages="1" packed="0"/>',
        f'<pages><page id="0" file="{name}.png"/></pages>', f'<chars count="{len(chars)}">', *chars, "</chars>",
        f'<kernings count="{len(pairs)}">', *pairs, "</kernings>", "</font>")))

    if with_coin:
        write_coin(folder, name, coin, line - baseline - (coin.height - round(capital)) // 2)


def write_coin(folder, name, coin, bottom):
    """`bottom` is above the line's: the coin's middle stands beside that of the capitals."""
    coin.save(folder / f"{name}_coin.png")
    (folder / f"{name}.fntx").write_text("\n".join((
        "<font_extra>", f'<image file="{name}_coin.png"/>', '<common rowSpacing="0"/>', '<chars count="1">',
        char(1, (0, 0), coin, 0, -(bottom + coin.height), coin.width + 1), "</chars>", "</font_extra>")))


def write_fixed_font(folder, name, line):
    """Letters of one width in cells that hold no pixel of the colour between them."""
    font = ImageFont.truetype("DejaVuSansMono-Bold.ttf", round(line / 1.17))
    letters, across = [" "] + LETTERS, 16
    width = round(font.getlength("M"))
    rows = -(-len(letters) // across)
    between = kit.rgb(kit.INK, 0)    # unseen: scaled letters get some of it
    image = Image.new("RGBA", (across * (width + 1) + 1, rows * (line + 1)), between)
    for i, letter in enumerate(letters):
        cell = Image.new("RGBA", (width, line), kit.rgb(kit.BONE, 0))
        ImageDraw.Draw(cell).text((0, font.getmetrics()[0]), letter, kit.rgb(kit.BONE), font, "ls")
        image.paste(cell, (1 + i % across * (width + 1), i // across * (line + 1)))
    image.save(folder / f"{name}.png")
    (folder / f"{name}.fixfnt").write_text("".join(letters))


if __name__ == "__main__":
    fonts = Path(sys.argv[1]) / "fonts"
    fonts.mkdir()
    for description in FONTS:
        write_font(fonts, *description)
    write_fixed_font(fonts, "rpgfont", 14)
    shutil.copyfile("/usr/share/doc/fonts-bebas-neue/copyright", fonts / "OFL.txt")
