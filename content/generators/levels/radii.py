"""The table from which the game knows how large a sleeping thing is. It is compiled in."""

import math
import struct

HEAD = """#pragma once
//this file is generated. do not modify.
struct sLevelTemplateInfo
{
\tunsigned int mNameHash;
\tfloat mRadius; // sphere around (0,0,0)
} sTemplateInfos[] =
{
"""
WORD = 0xFFFFFFFF


def murmur2a(data):
    factor, code = 0x5BD1E995, 0
    padded = data + bytes(4 - len(data) % 4)
    for word in *struct.unpack(f"<{len(padded) // 4}I", padded), len(data):
        word = word * factor & WORD
        code = (code * factor ^ (word ^ word >> 24) * factor) & WORD
    code = (code ^ code >> 13) * factor & WORD
    return code ^ code >> 15


def radius(template):
    """From the origin to the farthest corner, before the node's scale. Without a model, that of a one-metre cube."""
    if template.actor == "cActorPlayerStart":
        return 0
    corner = (max(-low, high) for low, high in zip(template.low, template.high))
    return math.hypot(*corner) / template.unit or math.sqrt(3) / 2


def radius_table(templates):
    rows = (f"\t{{ 0x{murmur2a(name.encode()):08x}, {radius(each):.3f}f}}, // {name}\n"
            for name, each in templates.items())
    return HEAD + "".join(rows) + "};\n"
