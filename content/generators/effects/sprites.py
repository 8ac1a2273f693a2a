"""Pictures of particles, white so that effects can tint them."""
import io

import numpy as np
from PIL import Image, ImageDraw, ImageFilter

SIZE, FINE = 48, 4  # pixels; drawn finer and shrunk
SUN = np.array([-0.45, 0.8, 0.4])  # seen by the player: right, up, towards him
SIDE = np.array([[-1, -1], [1, -1], [1, 1], [-1, 1]])  # the corners of a face


def png(image):
    file = io.BytesIO()
    image.save(file, "PNG", optimize=True)
    return file.getvalue()


def shrink(image, blur):
    """Soft edges, and no dark rim: transparent pixels keep the colour of their neighbours."""
    image = image.filter(ImageFilter.GaussianBlur(blur * FINE)).resize((SIZE, SIZE), Image.LANCZOS)
    pixels = np.asarray(image, np.float32)
    alpha = pixels[..., 3:]
    colour = np.where(alpha > 2, pixels[..., :3] * 255 / np.maximum(alpha, 1), 200)
    return Image.fromarray(np.concatenate([colour, alpha], 2).clip(0, 255).astype(np.uint8))


def rotation(axis, angle):
    x, y, z = axis / np.linalg.norm(axis)
    cross = np.array([[0, -z, y], [z, 0, -x], [-y, x, 0]])
    return np.eye(3) + np.sin(angle) * cross + (1 - np.cos(angle)) * cross @ cross


def cube(turn, darkest):
    """A cube that tumbles about its diagonal; its sides are as dark as this at most."""
    canvas = Image.new("RGBA", (SIZE * FINE,) * 2)
    draw, half = ImageDraw.Draw(canvas), SIZE * FINE / 2
    edge = half * 0.96 / 3 ** 0.5  # fits in any position
    place = rotation(np.array([1, 0.3, 0]), 0.5) @ rotation(np.ones(3), turn)
    for axis in range(3):
        for sign in (-1, 1):
            normal = sign * place[:, axis]
            if normal[2] <= 0:
                continue  # looks away
            corners = np.insert(SIDE, axis, sign, axis=1) @ place.T * edge
            light = darkest + (1 - darkest) * (normal @ SUN + 1) / 2
            draw.polygon([(half + x, half - y) for x, y, _ in corners], (round(255 * light),) * 3 + (255,))
    return shrink(canvas, 0.5)


def tumbling_cube(darkest, frames=16):
    """A third of a turn, after which a cube looks the same."""
    return [png(cube(i / frames * np.pi * 2 / 3, darkest)) for i in range(frames)]


def glow():
    """Light without an edge."""
    x, y = np.meshgrid(*[np.linspace(-1, 1, SIZE)] * 2)
    pixels = np.full((SIZE, SIZE, 4), 255, np.uint8)
    pixels[..., 3] = 255 * np.clip(1 - np.hypot(x, y), 0, 1) ** 2
    return [png(Image.fromarray(pixels))]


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
