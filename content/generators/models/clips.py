"""How figures move: a few key poses for each clip.

A pose turns limbs about their joints, {limb: (x, y, z) degrees}; head and arms ride on the body. "hop" lifts the whole
figure by that share of its height.
"""

import math

import numpy as np
from shapes import rotation

RATE = 30  # frames a second

# The dead hold their arms out. Lower hands swing with the step.
STEP = {"l_arm": (-92, 0, 4), "r_arm": (-54, 0, -6), "head": (4, 10, 8), "l_leg": (30, 0, 0), "r_leg": (-30, 0, 0),
        "body": (2, 5, 4)}
STRIDE = {"l_arm": (-68, 0, 4), "r_arm": (-78, 0, -6), "head": (4, -10, -8), "l_leg": (-30, 0, 0), "r_leg": (30, 0, 0),
          "body": (2, -5, -4)}
STAND = {"l_arm": (-80, 0, 4), "r_arm": (-66, 0, -6), "head": (4, 0, 0)}
RAISED = {"l_arm": (-165, 0, 8), "r_arm": (-165, 0, -8)}  # a load rests on head and hands
HANGING = {"l_arm": (0, 0, 8), "r_arm": (0, 0, -8)}  # how the living keep their arms

# A clip is its length in seconds and {time: pose}; unless it says otherwise, it ends in its first pose.
WALK = 1, {0: STEP, 0.5: STRIDE}
STRIKE = 0.7, {
    0: STAND,
    0.2: {"l_arm": (-160, 0, -10), "r_arm": (-160, 0, 10), "head": (-16, 0, 0), "body": (-12, 0, 0)},
    0.33: {"l_arm": (-50, 0, -12), "r_arm": (-50, 0, 12), "head": (14, 0, 0), "body": (24, 0, 0), "l_leg": (-14, 0, 0)},
}
RAM = 0.8, {
    0: STAND,
    0.13: {"l_arm": (40, 0, 20), "r_arm": (40, 0, -20), "head": (30, 0, 0), "body": (34, 0, 0), "l_leg": (-40, 0, 0),
           "r_leg": (30, 0, 0)},
    0.3: {"l_arm": (-120, 0, 30), "r_arm": (-120, 0, -30), "head": (-20, 0, 0), "body": (-14, 0, 0)},
}
SPIT = 0.7, {
    0: STAND,
    0.2: {"l_arm": (20, 0, 30), "r_arm": (20, 0, -30), "head": (-30, 0, 0), "body": (-10, 0, 0)},
    0.3: {"l_arm": (40, 0, 40), "r_arm": (40, 0, -40), "head": (24, 0, 0), "body": (20, 0, 0)},
}
LOB = 0.8, {
    0: STAND,
    0.2: {"l_arm": (-60, 0, 0), "r_arm": (50, 0, -10), "body": (-8, -24, 0)},
    0.36: {"l_arm": (-40, 0, 0), "r_arm": (-150, 0, 0), "body": (18, 20, 0), "head": (8, 0, 0)},
}
PANIC = 0.4, {
    0: {"l_arm": (-170, 0, 30), "r_arm": (-150, 0, -10), "l_leg": (54, 0, 0), "r_leg": (-54, 0, 0), "body": (8, 0, 8)},
    0.1: {"hop": 0.06, "l_arm": (-160, 0, 20), "r_arm": (-160, 0, -20), "body": (8, 0, 0)},
    0.2: {"l_arm": (-150, 0, 10), "r_arm": (-170, 0, -30), "l_leg": (-54, 0, 0), "r_leg": (54, 0, 0),
          "body": (8, 0, -8)},
    0.3: {"hop": 0.06, "l_arm": (-160, 0, 20), "r_arm": (-160, 0, -20), "body": (8, 0, 0)},
}
CARRY = (1, {0: RAISED | {"l_leg": (30, 0, 0), "r_leg": (-30, 0, 0)},
             0.5: RAISED | {"l_leg": (-30, 0, 0), "r_leg": (30, 0, 0)}})
HURL = 0.8, {
    0: RAISED,
    0.13: {"l_arm": (-200, 0, 8), "r_arm": (-200, 0, -8), "body": (-16, 0, 0), "head": (-10, 0, 0)},
    0.27: {"l_arm": (-50, 0, 0), "r_arm": (-50, 0, 0), "body": (30, 0, 0), "head": (10, 0, 0), "l_leg": (-20, 0, 0)},
    0.8: STAND,
}
SUMMON = 1.2, {
    0: STAND,
    0.4: {"l_arm": (-150, 0, 50), "r_arm": (-150, 0, -50), "head": (-24, 0, 0), "hop": 0.06},
    0.6: {"l_arm": (-140, 0, 70), "r_arm": (-140, 0, -70), "head": (-24, 14, 0), "hop": 0.06},
    0.8: {"l_arm": (-150, 0, 50), "r_arm": (-150, 0, -50), "head": (-24, -14, 0), "hop": 0.06},
}

# By the names under which the game plays them.
ZOMBIE_CLIPS = {
    "basic": {"walk": WALK, "attack": STRIKE},
    "armored": {"walk": WALK, "attack": STRIKE},
    "heavy": {"walk": WALK, "attack_special": RAM},
    "exploding": {"walk": WALK, "attack_special": PANIC},
    "corrosive": {"walk": WALK, "attack": SPIT},
    "mortar": {"walk": WALK, "attack": LOB},
    "thrower": {"walk": WALK, "attack": STRIKE, "carry": CARRY, "attack_special": HURL},
    "boss": {"walk": WALK, "attack": STRIKE},
    "boss_corrosive": {"walk": WALK, "attack": SPIT},
    "boss_charger": {"walk": WALK, "attack_special": RAM},
    "boss_thrower": {"walk": WALK, "attack": STRIKE, "carry": CARRY, "attack_special": HURL},
    "mother": {"walk": WALK, "attack_special": RAM, "spawn": SUMMON},
}

SEAT = HANGING | {"l_leg": (-88, 0, 0), "r_leg": (-88, 0, 0), "hop": -0.22}
WAVE = HANGING | {"r_arm": (0, 0, -150), "head": (0, 0, -6)}
SHRUG = {"l_arm": (-40, 0, 40), "r_arm": (-40, 0, -40), "head": (0, 0, 14)}
ASIDE = HANGING | {"head": (0, -60, 0)}
PEOPLE_CLIPS = {
    "walk": (
        0.8,
        {
            0: {"l_arm": (-30, 0, 6), "r_arm": (30, 0, -6), "l_leg": (32, 0, 0), "r_leg": (-32, 0, 0)},
            0.4: {"l_arm": (30, 0, 6), "r_arm": (-30, 0, -6), "l_leg": (-32, 0, 0), "r_leg": (32, 0, 0)},
        },
    ),
    "idle": (2, {0: HANGING, 1: {"l_arm": (-8, 0, 16), "r_arm": (-8, 0, -16), "head": (8, 0, 0), "body": (4, 0, 0)}}),
    "sit": (2, {0: SEAT, 1: SEAT | {"head": (10, 0, 0)}}),
    "waving": (1.4, {0: HANGING, 0.3: WAVE, 0.55: WAVE | {"r_arm": (0, 0, -115)}, 0.8: WAVE,
                     1.05: WAVE | {"r_arm": (0, 0, -115)}}),
    "shrug": (1, {0: HANGING, 0.3: SHRUG, 0.7: SHRUG}),
    "lookright": (1.6, {0: HANGING, 0.4: ASIDE, 1.2: ASIDE}),
}


def pose_at(clip, time):
    """Slow out of one key and slow into the next, as limbs move."""
    length, keys = clip
    keys = sorted(({length: keys[0]} | keys).items())
    after = next((i for i in range(1, len(keys)) if keys[i][0] > time), len(keys) - 1)
    (start, a), (end, b) = keys[after - 1], keys[after]
    share = 0.5 - 0.5 * math.cos(math.pi * (time - start) / (end - start))

    def between(limb):
        rest = 0 if limb == "hop" else (0, 0, 0)
        return (1 - share) * np.asarray(a.get(limb, rest)) + share * np.asarray(b.get(limb, rest))

    return {limb: between(limb) for limb in a.keys() | b.keys()}


def placed(pivots, pose, height):
    """Where each limb's mesh is in a pose: {limb: (rotation matrix, translation)}."""
    x, y, z = pivots["r_arm"]
    joints = {limb: np.asarray(pivot) for limb, pivot in pivots.items()} | {"l_arm": np.array((-x, y, z))}
    trunk, hip = rotation(*pose.get("body", (0, 0, 0))), joints["body"]
    places = {}
    for limb, joint in joints.items():
        turn, at = rotation(*pose.get(limb, (0, 0, 0))), joint
        if limb in ("head", "l_arm", "r_arm"):
            turn, at = trunk @ turn, hip + trunk @ (joint - hip)
        if not np.allclose(joint, pivots[limb]):  # this arm was built raised, see `laden`
            turn = turn @ rotation(*RAISED[limb]).T
            at = at - turn @ joint
        places[limb] = turn, at + (0, pose.get("hop", 0) * height, 0)
    return places


def quaternion(matrix):
    """x, y, z, w of a rotation matrix; exact for half turns, too."""
    (a, b, c), (d, e, f), (g, h, i) = matrix
    candidates = ((1 + a - e - i, b + d, c + g, h - f), (b + d, 1 - a + e - i, f + h, c - g),
                  (c + g, f + h, 1 - a - e + i, d - b))
    longest = max((*candidates, (h - f, c - g, d - b, 1 + a + e + i)), key=np.linalg.norm)
    return np.array(longest) / np.linalg.norm(longest)


def animated(pivots, height, clips):
    """The tracks of a figure's limbs, and the first and last frame of each clip. All clips lie in one file."""
    tracks, ranges, start = {limb: [] for limb in pivots}, {}, 0
    for name, clip in clips.items():
        count = round(clip[0] * RATE)
        for frame in range(count + 1):
            for limb, (turn, at) in placed(pivots, pose_at(clip, frame / RATE), height).items():
                tracks[limb].append((*quaternion(turn), *at, 1, 1, 1))
        ranges[name] = start, start + count
        start += count + 1
    return tracks, ranges
