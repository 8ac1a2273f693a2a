"""A board on which a level writes what it likes."""

import numpy as np
from bodies import loose
from entry import BRIGHT, Model
from shapes import *

WIDTH, HEIGHT = 5, 2.5


def signboard():
    """It leans far back, to be read from above."""
    board = box((WIDTH + 0.3, HEIGHT + 0.3, 0.16), colour=BONE) + patch(WIDTH, HEIGHT, (0, 0, 0.09), tint(TEAL, -0.35))
    legs = bar((2, 0, -0.6), (2, 2.3, -0.5), 0.2, WOOD).paired() + bar((2, 0, 0.7), (2, 1.1, 0.5), 0.2, WOOD).paired()
    text = patch(WIDTH, HEIGHT, (0, 0, 0.13), "#ffffff")
    return {"body": fixed(board.turned(x=-40).at(y=1.9) + legs), "text": fixed(text.turned(x=-40).at(y=1.9))}


def from_bottom_left(part):
    across, up = part.vertices[:, :2].T
    return np.stack([across > 0, up > up.mean()], 1).astype(float)


LETTERED = {"text": ("lettering.material", from_bottom_left)}
MODELS = {"models/props/signboard": Model(signboard, loose(50, "wood", 0.8), BRIGHT, textured=LETTERED)}
