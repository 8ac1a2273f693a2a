"""Signs that the game puts into the world: on the ground, over heads, and in place of what a level keeps invisible."""

import numpy as np
from shapes import *

LENS = " ####   ", "#oooo#  ", "#oooo#  ", "#oooo#  ", " #####  ", "     ## ", "      ##"
BOLT = "   ###", "  ### ", " ###  ", "######", "  ### ", " ###  ", " #    "
ROUNDS = " #   #   # ", "### ### ###", "### ### ###", "ooo ooo ooo", "ooo ooo ooo", "ooo ooo ooo"


def cross(colour, sign=None):
    """Park here. It is thick, so that uneven ground does not swallow it."""
    arms, rims = box((1.1, 0.3, 2.3), (0, 0, 1.7), colour, 0.08), box((1.4, 0.26, 2.6), (0, -0.04, 1.7), INK, 0)
    body = rims.turned(y=45).around(4) + cylinder(1.25, 0.34, INK if sign else colour, sides=12, bevel=0.06)
    body += sign and lying(picture(sign, 1.8 / max(len(sign), len(sign[0])), (colour, BONE)), 0.18)
    return {"body": fixed(body), "arms": fixed(arms.turned(y=45).around(4))}


def blink_texcoords(part):
    """The middle of the texture's bright half. Every half second the game shifts them to the other."""
    return np.full((len(part.vertices), 2), 0.25)


def blink_texture():
    return np.tile(np.repeat([1.0, 0.45], 4)[:, None], (4, 1, 3))


def rescue_area():
    """Radius 15, white: the game colours it. The dashes reach into the ground, which is seldom level."""
    return plain(box((1.7, 1.0, 0.34), (0, -0.15, 15), "#ffffff", 0).around(36))


def warning():
    """An exclamation mark whose dot still shows from above."""
    mark = box((0.2, 1.2, 0.2), (0, 1.3, 0), HOT, 0, (2, 2)) + box((0.3, 0.26, 0.3), (0, 0.1, 0), LAMP, 0)
    return plain(mark)


def ammunition_sign():
    """Three rounds, struck out."""
    plate = cylinder(0.62, 0.08, INK, sides=12) + lathe([(0.72, -0.05), (0.72, 0.07), (0.6, 0.07), (0.6, 0)], EMBER, 12)
    plate += lying(picture(ROUNDS, 0.085, (LAMP, MUSTARD)), 0.045)
    plate += box((1.25, 0.03, 0.09), (0, 0.06, 0), EMBER, 0).turned(y=35)
    return plain(plate)


TIMER_STEPS, TIMER_EMPTY, TIMER_FULL = 16, 0.08, 0.92


def spawn_timer():
    """A dial of lamps round a weapon that will come back."""
    lamps = box((0.52, 0.14, 0.5), (0, 0.16, 1.7), "#ffffff", 0).around(TIMER_STEPS)
    return {
        "body": fixed(lathe([(2.2, -0.2), (2.1, 0.14), (1.3, 0.14), (1.2, 0.06), (0, 0.06)],
                            [HAZARD, INK, STEEL, GUN], 16)),
        "dial": fixed(lamps),
    }


def timer_texcoords(part):
    """Each lamp has a row of the texture, along which the game moves as the time runs."""
    lamp = np.rint(np.arctan2(-part.vertices[:, 0], part.vertices[:, 2]) / (2 * np.pi) * TIMER_STEPS) % TIMER_STEPS
    return np.stack([np.zeros_like(lamp), (lamp + 0.5) / TIMER_STEPS], 1)


def timer_texture(width=128):
    share = ((np.arange(width) + 0.5) / width - TIMER_EMPTY) / (TIMER_FULL - TIMER_EMPTY)
    lit = share > (np.arange(TIMER_STEPS)[:, None] + 0.5) / TIMER_STEPS
    return np.where(lit[..., None], rgb(SPARK), rgb(GLASS))


def pin(colour):
    """Stands for a node that has no looks of its own; its beak points forward."""
    head = lathe([(0, 0), (0.4, 0.9), (0.3, 1.2), (0, 1.25)], [colour, tint(colour, 0.3), BONE], 6)
    return plain(head + lathe([(0.16, 0.3), (0, 0.8)], BONE, 4, (0, 0.9, 0), "z"))


def cage(colour):
    """The edges of a cube of one metre: stands for a volume, and is stretched to it."""
    edges = box((0.04, 1, 0.04), (0.48, 0, 0.48), colour, 0).around(4)
    return plain(edges + edges.turned(x=90) + edges.turned(z=90))


PINS = {"explosion": FIRE, "group": STEEL, "mission": MUSTARD, "missionDep": BRASS, "npcmessage": ENAMEL}
PINS |= {"player_start": EMBER, "spawner": ACID, "waypoint": TEAL}
CAGES = {"area_cube": TEAL, "trigger": MUSTARD, "zombietrigger": ACID}
