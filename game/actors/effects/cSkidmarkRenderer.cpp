/*
 * Turns wheel positions into textured strips in one mesh, whose indices are made once and join
 * each wheel's slots into a closed ring. A call to `updateWheelPos` maps the mesh, moves the
 * wheel's state on and rewrites just the few slots around its cursor, so older marks stay as they
 * were written. Breaks and the seam between young and old end are hidden by slots whose two
 * vertices coincide. `endUpdate` has to follow the last wheel of the frame.
 */
#include "game/actors/effects/cSkidmarkRenderer.h"

#include "engine/core/cLogger.h"
#include "engine/core/scalar.h"

using namespace Zelk;

static constexpr const char* MATERIAL = "levels/materials/skidmark.material";
static constexpr float SORT_OFFSET = 100.0f; // metres: marks lie under everything else that is blended
// The young slots and the fading ones reach from 0 to 19 past the cursor, so in a ring of 32 the
// fade can't run round into the head.
static constexpr int MIN_SEGMENTS = 32;
static constexpr int FADING_SEGMENTS = 16, ALPHA_PER_SEGMENT = 15;
static constexpr int SLOTS_PER_BREAK = 4;
static constexpr float SHARPEST_BEND = 0.5f; // the cosine of 60 degrees
static constexpr float SHORTEST_WAY = 0.01f; // metres; a shorter one has no direction

// The texture's v: where the row of each kind of ground begins, and the mark's edges within a row.
static constexpr float GROUND_ROWS[] = {0.25f, 0.25f, 0.5f, 0.75f, 0.0f};
// The margins keep filtering off the neighbouring rows: a row that begins at 0.25 is used from
// 0.27 to 0.48.
static constexpr float ROW_EDGES[] = {0.02f, 0.23f};

static std::vector<uint32_t> makeRings(int wheelCount, int segments)
{
    std::vector<uint32_t> indices;
    // The remainder closes the ring: with 32 segments, the last quad of the first wheel joins
    // vertices 62 and 0. The second wheel starts at vertex 64.
    for (int first = 0; first < wheelCount * segments; first += segments)
        for (int slot = 0; slot < segments; slot++)
            cDynamicMesh::addQuad(indices, 2 * (first + slot), 2 * (first + (slot + 1) % segments));
    return indices;
}

cSkidmarkRenderer::cSkidmarkRenderer(int wheelCount, int segments, float width, float segmentLength)
    : mSegments(std::max(segments, MIN_SEGMENTS)), mWidth(width), mSegmentLength(segmentLength), mWheels(wheelCount),
      mMesh("Skidmark_%p", MATERIAL, 2 * wheelCount * mSegments, makeRings(wheelCount, mSegments))
{
    for (int i = 0; i < wheelCount; i++)
        mWheels[i].firstSlot = i * mSegments;
    mMesh.getNode().setTransparentZOrderOffset(SORT_OFFSET);
}

void cSkidmarkRenderer::updateWheelPos(int index, const vec3& position, eGroundType::Enum ground)
{
    // A negative index becomes a huge `size_t`, so one comparison rejects both ends.
    if (size_t(index) >= mWheels.size())
        return cLogger::logInternal(eLogSeverity::CodeError, "Invalid wheel index:%d", index);
    mVertices = mMesh.map();

    sWheel& wheel = mWheels[index];
    const bool newSegment = advance(wheel, position, ground);
    // Between the two on purpose: `advance` compares with the old ground, `spread` takes its
    // texture row from the new one.
    wheel.ground = ground;

    spread(wheel, Joint, wheel.joint, wheel.head - wheel.previousJoint, wheel.counter); // mitred between its segments
    // When the segment is full, this head becomes the joint and the counter grows by one, so its u
    // stays the same and the texture runs on without a jump.
    spread(wheel, Head, wheel.head, wheel.head - wheel.joint, wheel.counter + 1.0f);
    collapse(wheel, Gap, wheel.head);
    limitAlpha(wheel, Gap, 0);
    if (newSegment)
        fadeOldEnd(wheel);
}

bool cSkidmarkRenderer::advance(sWheel& wheel, const vec3& position, eGroundType::Enum ground)
{
    if (!wheel.active)
    {
        beginRibbon(wheel, position);
        return true;
    }
    if (breaks(wheel, position, ground)) // the old ribbon ends in the gap that follows its head
    {
        // The old ribbon keeps its four young slots, gap included, and the new one starts in what
        // was `Oldest`.
        wheel.cursor = (wheel.cursor + SLOTS_PER_BREAK) % mSegments;
        beginRibbon(wheel, position);
        return true;
    }

    const bool segmentFull = length(position - wheel.joint) > mSegmentLength;
    if (segmentFull)
    {
        // The old head becomes the fixed joint and the new position the head. Until then the head
        // just slides along, and its slot is rewritten at each call.
        wheel.previousJoint = std::exchange(wheel.joint, wheel.head);
        wheel.cursor = (wheel.cursor + 1) % mSegments;
        wheel.counter++;
    }
    wheel.head = position;
    return segmentFull;
}

bool cSkidmarkRenderer::breaks(const sWheel& wheel, const vec3& position, eGroundType::Enum ground) const
{
    if (ground != wheel.ground || length(position - wheel.joint) > 2.0f * mSegmentLength)
        return true;
    // The bend is judged by the points already stored, not by the new position. At 45 degrees the
    // cosine is 0.71 and the ribbon goes on; at 90 it is 0 and breaks. A ribbon just begun has no
    // way before its joint, so it can't bend.
    const vec3 before = wheel.joint - wheel.previousJoint, after = wheel.head - wheel.joint;
    return length(before) >= SHORTEST_WAY && length(after) >= SHORTEST_WAY &&
           dot(normalized(before), normalized(after)) < SHARPEST_BEND;
}

void cSkidmarkRenderer::beginRibbon(sWheel& wheel, const vec3& position)
{
    wheel.active = true;
    wheel.counter = 0.0f;
    wheel.previousJoint = wheel.joint = wheel.head = position;
    // The quad from the old gap to here joins two points and has no area, so nothing is drawn
    // across the jump.
    collapse(wheel, PreviousJoint, position);
}

void cSkidmarkRenderer::fadeOldEnd(const sWheel& wheel)
{
    const vec3* oldest = &mVertices.positions[getVertex(wheel, Oldest)];
    // Drawn to its own middle, so that the quad between the gap at the head and the oldest mark
    // has no area either.
    collapse(wheel, Oldest, mix(oldest[0], oldest[1], 0.5f));
    // Alpha limits rise from 0 to 225. With each new segment a slot comes one nearer to the end
    // and loses 15 more.
    for (int i = 0; i < FADING_SEGMENTS; i++)
        limitAlpha(wheel, Oldest + i, uint8_t(i * ALPHA_PER_SEGMENT));
}

int cSkidmarkRenderer::getVertex(const sWheel& wheel, int slot) const
{
    // With 32 segments, the second wheel at cursor 30 finds `Oldest` in slot (30 + 4) % 32 = 2 of
    // its ring, which is vertex 2 * (32 + 2) = 68.
    return 2 * (wheel.firstSlot + (wheel.cursor + slot) % mSegments);
}

void cSkidmarkRenderer::spread(const sWheel& wheel, int slot, const vec3& center, const vec3& along, float u)
{
    const vec3 side = cross(normalizedOr(along, {}), Y_AXIS) * mWidth;
    const float row = GROUND_ROWS[std::clamp<int>(wheel.ground, eGroundType::None, eGroundType::Rock)];
    const int vertex = getVertex(wheel, slot);
    for (const int edge : {0, 1})
    {
        mVertices.positions[vertex + edge] = edge == 0 ? center + side : center - side;
        h3dBgfx::VertexStaticData& look = mVertices.looks[vertex + edge];
        look.texCoord0[0] = u;
        look.texCoord0[1] = row + ROW_EDGES[edge];
        // Full again, because the slot may have faded in its last round and `limitAlpha` can only
        // lower it.
        look.color[3] = UINT8_MAX;
    }
}

void cSkidmarkRenderer::collapse(const sWheel& wheel, int slot, const vec3& point)
{
    std::ranges::fill(mVertices.positions.subspan(getVertex(wheel, slot), 2), point);
}

void cSkidmarkRenderer::limitAlpha(const sWheel& wheel, int slot, uint8_t alpha)
{
    for (h3dBgfx::VertexStaticData& look : mVertices.looks.subspan(getVertex(wheel, slot), 2))
        look.color[3] = std::min(look.color[3], alpha);
}
