"""The game's name in standing letters."""
from kit import *
from PIL import Image, ImageChops, ImageDraw, ImageFont


def lowered(mask, depth):
    """The mask together with its way down. Each step doubles what is covered."""
    covered = 1
    while covered < depth:
        step = min(covered, depth - covered)
        mask = ImageChops.lighter(mask, ImageChops.offset(mask, 0, step))
        covered += step
    return mask


def letter(char, h, face, dusk, side, depth=11, rim=5):
    """A letter as a standing block: ink, thickness, face, the lower half in the dusk, two dents."""
    font = ImageFont.truetype(LOUD, round(h * S / 0.7))
    w, m = font.getlength(char) / S, 2 * rim
    image, a, b = sheet(w + 2 * m, h + depth + 2 * m), 1.1 * m, m + h
    front = Image.new("L", image.size)
    for colour, stroke in ((INK, rim), (side, 0)):
        front.paste(0, (0, 0, *front.size))
        ImageDraw.Draw(front).text((m * S, b * S), char, 255, font, "ls", stroke_width=stroke * S)
        image.paste(rgb(colour), (0, 0), lowered(front, depth * S))
    for colour, points in ((face, box(0, 0, w + 2 * m, b + m)),
                           (dusk, [(0, 0.66 * b), (w + 2 * m, 0.55 * b), (w + 2 * m, b), (0, b)]),
                           (side, [(a + 4, m), (a + 21, m), (a + 16, m + 6), (a + 9, m + 4)]),
                           (side, [(w - 4, b), (w + 2, b - 9), (w + 9, b - 5), (w + 16, b)])):
        part = Image.new("L", image.size)
        ImageDraw.Draw(part).polygon([(x * S, y * S) for x, y in points], 255)
        image.paste(rgb(colour), (0, 0), ImageChops.multiply(front, part))
    return image


def title(first="WRECK", second="HAVEN", w=800, h=256):
    """Every letter was bolted up on its own, and the last one has lost a bolt."""
    image, gap = sheet(w, h), 0.02 * h
    looks = [(SUN, EMBER, RUST)] * len(first) + [(BONE, "#E8CDA2", "#A4805E")] * len(second)
    letters = [letter(char, 0.445 * h, *look) for char, look in zip(first + second, looks)]
    x = (w - sum(piece.width / S - 20 + gap for piece in letters) - 2 * gap) / 2
    for i, piece in enumerate(letters):
        width, last = piece.width / S - 20, i == len(letters) - 1
        if last:
            bolt(piece, 0.88 * width + 10, 22, 5)
        x += 3 * gap if i == len(first) else 0
        place(image, piece.rotate(-11 if last else (3, -2, 2, -3)[i % 4], Image.BICUBIC, expand=True),
              x + width / 2, h / 2 + (7 if last else (-4, 1, -2, 3, -1)[i % 5]))
        x += width + gap
    return image
