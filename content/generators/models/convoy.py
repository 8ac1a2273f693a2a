"""The trucks of a convoy, all on one chassis, and the gunner who rides on the first."""

import math

from people import soldier
from shapes import *
from things import HEART
from vehicles import WHEEL_ORDER, antenna, tail_lamps
from weapons import RATTLE, in_one_piece, machine_gun, muzzle_at

HALF_TRACK, HALF_BASE, WHEEL_RADIUS = 1.15, 2.3, 0.6
NEST = 0, 3.2, -2.57  # where the game puts the gunner

WHEEL = """        <WHEEL>
            <CONNECTIONPOINT x="{x}" y="0" z="{z}"/>
            <SUSPENSION_RESTLENGTH value="0.5"/>
            <SUSPENSIONTRAVEL value="0.3"/>
            <STIFFNESS value="25"/>
            <DAMPINGCOMPRESSION value="3.5"/>
            <DAMPINGRELAXATION value="3.5"/>
            <RADIUS value="{radius}"/>
            <STEERED value="{steered:d}"/>
            <DRIVERATIO value="1"/>
        </WHEEL>
"""
WHEELS = "".join(WHEEL.format(x=side * HALF_TRACK, z=end * HALF_BASE, radius=WHEEL_RADIUS, steered=end > 0)
                 for side, end in WHEEL_ORDER)
TRUCK = f"""<VEHICLE>
    <CHASSIS>
        <SHAPE type="box" mass="3000">
            <SIZE x="2.6" y="0.9" z="7.4"/>
        </SHAPE>
    </CHASSIS>
    <WHEELS>
{WHEELS}    </WHEELS>
    <FRICTION side="1" forward="1" rolling="0.005"/>
    <ENGINE friction="4">
        <TORQUETABLE>
            <ELEM rpm="700" torque="900"/>
            <ELEM rpm="2000" torque="900"/>
            <ELEM rpm="3400" torque="200"/>
        </TORQUETABLE>
    </ENGINE>
</VEHICLE>
"""


def truck(paint, load):
    cab = (
        box((1.7, 0.9, 1.5), (0, 0.3, 2.8), paint, 0.12)
        + patch(0.4, 1.26, (0, 0.755, 2.8), BONE, "top")
        + box((2.2, 1.0, 1.5), (0, 0.4, 1.4), paint, 0.06)
        + box((2.06, 0.66, 1.4), (0, 1.22, 1.38), GLASS, 0, (0.9, 0.8), -0.08)
        + (bar((1.0, 0.9, 2.06), (0.9, 1.56, 1.84), 0.14, paint)
           + bar((1.0, 0.9, 0.72), (0.9, 1.56, 0.76), 0.2, paint)).paired()
        + box((2.04, 0.16, 1.36), (0, 1.6, 1.3), BONE, 0.06)
        + wedge([(1.5, 0), (3.3, 0), (3.0, 0.42), (1.7, 0.42)], 0.6, tint(paint, -0.15), 0.07, 1.1).paired()
        + box((1.2, 0.6, 0.1), (0, 0.26, 3.56), INK, 0)
        + lathe([(0.22, 0), (0.22, 0.14), (0.14, 0.2)], [BONE, LAMP], 8, (1.05, 0.5, 3.05), "z").paired()
        + sum(box((0.38, 0.4, 0.24), (0.38 * i, -0.25, 3.62), HAZARD[i % 2], 0.04) for i in range(-3, 4))
        + box((1.5, 0.4, 7.2), (0, -0.2, 0), INK, 0)
        + box((2.6, 0.2, 4.2), (0, 0.4, -1.6), WOOD, 0.04)
    )
    glass, brake_light = tail_lamps(1.0, 0.2, -3.7, 0.3, 0.2)
    return {"body": fixed(cab + glass + load), "brake_light": brake_light,
            "antenna": antenna((-0.9, 1.66, 0.8), MUSTARD)}


def turnips(front, back):
    """A heap between boards."""
    load = sum(box((0.1, 0.3, 4.2), (1.26, y, -1.6), tint(PLANK, tone), 0.03)
               for y, tone in ((0.68, -0.1), (1.04, 0.1))).paired()
    load += sum(box((2.5, 0.68, 0.1), (0, 0.85, z), PLANK, 0.03) for z in (0.45, -3.65))
    load += patch(2.4, 4, (0, 0.95, -1.6), "#6a3a5c", "top")
    turnip = lathe([(0.2, -0.3), (0.4, -0.05), (0.38, 0.15), (0.14, 0.32)], [ENAMEL, ENAMEL, "#c2559c"], 6)
    turnip += bar((0, 0.25, 0), (0.1, 0.62, 0.1), 0.08, "#6fb040", 2.6)
    for row in range(round((front - back) / 0.72)):
        for column in (-1, 0, 1):
            turn = 70 * row + 130 * column
            load += turnip.turned(20, turn).at(0.76 * column, 1.4 - 0.25 * abs(column) + 0.1 * math.sin(turn),
                                               front - 0.72 * row)
    return load


def turnip_truck():
    return truck(OLIVE, turnips(0, -3.6))


def gun_truck():
    """A hunter's high seat stands among the turnips."""
    _, top, z = NEST
    tower = bar((1.0, 0.5, 0.9), (0.75, top - 0.1, 0.75), 0.18, WOOD).around(4)
    tower += bar((0.95, 1.3, 0.88), (-0.8, 2.8, 0.8), 0.12, PLANK).around(4)
    tower += lathe([(1.2, top - 0.16), (1.3, top + 0.2), (1.16, top + 0.2), (1.1, top), (0, top)],
                   [HAZARD, BONE, PLANK, PLANK], 12)
    return truck(EMBER, turnips(0, -1.5) + tower.at(z=z))


def ambulance():
    ward = box((2.5, 1.7, 4.1), (0, 1.35, -1.6), ENAMEL, 0.14) + box((2.54, 0.3, 4.14), (0, 1.0, -1.6), EMBER, 0)
    ward += lying(picture(HEART, 0.19, (EMBER, tint(EMBER, 0.5))), 2.21).at(z=-1.7)
    ward += patch(0.7, 0.5, (0.5, 1.65, -3.66), GLASS, "back").paired()
    ward += patch(1.6, 0.5, (1.26, 1.65, -1.2), GLASS, "left").paired()
    return truck(ENAMEL, ward + cylinder(0.2, 0.26, "#2d83e6", (0.6, 1.8, 1.4), bevel=0.06).paired())


def gunner():
    """The game moves "dude" back at each shot, from the origin."""
    limbs = {limb: shape.turned(x=-78 if "arm" in limb else 0).at(*pivot) for limb, (pivot, shape) in soldier().items()}
    mounted = in_one_piece(machine_gun(3)).grown(1.15).at(0, 0.57, 0.4) + cylinder(0.14, 0.6, GUN, (0, 0.3, 0.4))
    return {"gun": fixed(mounted), "dude": fixed(sum(limbs.values()).at(z=-0.75)), **muzzle_at((0, 1.1, 2.0), RATTLE)}
