"""Pictures of particles: white blocks in the light of the game, to be tinted."""
import io
import math

import numpy as np
from PIL import Image, ImageDraw, ImageFilter

SIZE, FINE = 48, 4  # pixels; drawn finer and shrunk
PITCH = math.radians(48)  # the camera looks down on the game
TOP, LEFT, RIGHT = 1.0, 0.82, 0.64  # brightness of the sides; the sun stands at the upper left


def png(image):
    file = io.BytesIO()
    image.save(file, "PNG", optimize=True)
    return file.getvalue()


def finish(image, blur):
    """Soft edges, and no dark rim: transparent pixels keep the colour of their neighbours."""
    image = image.filter(ImageFilter.GaussianBlur(blur * FINE)).resize((SIZE, SIZE), Image.LANCZOS)
    pixels = np.asarray(image, np.float32)
    alpha = pixels[..., 3:]
    colour = np.where(alpha > 2, pixels[..., :3] * 255 / np.maximum(alpha, 1), 255 * RIGHT)
    return Image.fromarray(np.concatenate([colour, alpha], 2).clip(0, 255).astype(np.uint8))


def block(turn, blur=0.5):
    """A cube seen from above, turned about its vertical axis."""
    canvas = Image.new("RGBA", (SIZE * FINE,) * 2)
    draw, half = ImageDraw.Draw(canvas), SIZE * FINE / 2
    edge = half * 0.96 / (math.cos(PITCH) + math.sqrt(2) * math.sin(PITCH))  # its corners just fit

    def at(x, y, z):
        return half + edge * x, half - edge * (y * math.cos(PITCH) - z * math.sin(PITCH))

    corners = [(math.sqrt(2) * math.cos(turn + math.pi / 4 + i * math.pi / 2),
                math.sqrt(2) * math.sin(turn + math.pi / 4 + i * math.pi / 2)) for i in range(4)]
    for (ax, az), (bx, bz) in zip(corners, corners[1:] + corners[:1]):
        x, z = (ax + bx) / 2, (az + bz) / 2  # which way this side looks
        if z > 1e-6:
            shade = round(255 * (RIGHT + (LEFT - RIGHT) * (1 - x) / 2))
            draw.polygon([at(ax, 1, az), at(bx, 1, bz), at(bx, -1, bz), at(ax, -1, az)], (shade,) * 3 + (255,))
    draw.polygon([at(x, 1, z) for x, z in corners], (round(255 * TOP),) * 3 + (255,))
    return finish(canvas, blur)


def turning_block(frames=16):
    """A quarter turn, after which a cube looks the same."""
    return [png(block(i / frames * math.pi / 2)) for i in range(frames)]


def spark():
    """A bright square with a glow around it."""
    canvas = Image.new("RGBA", (SIZE * FINE,) * 2)
    size = SIZE * FINE
    ImageDraw.Draw(canvas).rectangle([size * 0.3, size * 0.3, size * 0.7, size * 0.7], (255,) * 4)
    glow = np.asarray(canvas.filter(ImageFilter.GaussianBlur(size * 0.1)), np.float32)
    core = np.asarray(canvas.filter(ImageFilter.GaussianBlur(size * 0.01)), np.float32)
    image = np.maximum(core, glow * 0.5)
    image[..., :3] = 255
    return [png(Image.fromarray(image.clip(0, 255).astype(np.uint8)).resize((SIZE, SIZE), Image.LANCZOS))]
