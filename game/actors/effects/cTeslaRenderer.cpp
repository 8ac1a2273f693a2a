/*
 * Builds each beam as a chain of four quads, written anew into a mapped mesh every frame.
 * `beginUpdate` empties the count and works out one set of sideways shifts, which all beams of the
 * frame share in proportion to their span. `addLine` appends quads, and `endUpdate` unmaps the
 * mesh and limits drawing to what was written.
 */
#include "game/actors/effects/cTeslaRenderer.h"

#include "engine/core/scalar.h"

using namespace Zelk;

static constexpr const char* MATERIAL = "levels/materials/tesla.material";
static constexpr float HALF_WIDTH = 1.0f, TEXTURE_LENGTH = 8.0f; // metres
static constexpr float FLICKER_RATE = 12.0f;                     // radians a second
static constexpr float JITTER = 0.125f;
static constexpr float SORT_OFFSET = -1e6f; // metres: it lies over all else that is blended
static constexpr int VERTICES_PER_QUAD = 4, INDICES_PER_QUAD = 6;

static std::vector<uint32_t> makeQuads(int count)
{
    std::vector<uint32_t> indices;
    // Quads share no vertices, so a beam can start at any quad without being joined to the one
    // before.
    for (int quad = 0; quad < count; quad++)
        cDynamicMesh::addQuad(indices, VERTICES_PER_QUAD * quad, VERTICES_PER_QUAD * quad + 2);
    return indices;
}

cTeslaRenderer::cTeslaRenderer(int budget)
    : mBudget(budget), mMaterial(MATERIAL),
      mBolt("vehicles/Weapons/lightning_blend.png", h3dBgfx::ResourceFlags::NoTexMipmaps),
      mGlow("vehicles/Weapons/lightning_glow.png", h3dBgfx::ResourceFlags::NoTexMipmaps),
      mMesh("Tesla_%p", MATERIAL, VERTICES_PER_QUAD * budget, makeQuads(budget))
{
    mMesh.getNode().setTransparentZOrderOffset(SORT_OFFSET);
    mMaterial.loadFromFile();
    bindTextures();
}

void cTeslaRenderer::beginUpdate(float dt)
{
    mUsed = 0;
    mVertices = mMesh.map();

    // Waves that never fall into step.
    mTime += dt;
    const float phase = FLICKER_RATE * mTime;
    // Joints 0, 1 and 4 keep their 0, so a beam stays fixed at both ends and only its middle whips
    // about. The two waves add up to at most 0.125 * 1.25 = 0.156 of the span, or 1.56 m for 10 m.
    mJitter[2] = JITTER * (std::sin(phase) + 0.25f * std::sin(4.1f * phase + 1.2f));
    mJitter[3] = JITTER * (std::sin(1.2f * phase + 1.5f) + 0.25f * std::sin(4.7f * phase + 3.2f));
}

void cTeslaRenderer::addLine(const vec3& from, const vec3& to)
{
    // A beam is dropped whole, never cut short. A budget of 8 quads holds one beam, a budget of 9
    // two.
    if (mUsed + QUADS_PER_BEAM >= mBudget)
        return;

    const float span = length(flat(to - from));
    const vec3 across = normalizedOr(cross(Y_AXIS, to - from), {}); // an upright beam has no width
    for (int quad = 0; quad < QUADS_PER_BEAM; quad++, mUsed++)
    {
        for (int corner = 0; corner < VERTICES_PER_QUAD; corner++)
        {
            // Corners 0 and 1 lie on the quad's first joint, 2 and 3 on its second. Neighbouring
            // quads compute the same points for the joint they share, so no gap opens between
            // them.
            const int joint = quad + corner / 2, edge = corner % 2;
            const float progress = float(joint) / QUADS_PER_BEAM;
            const float offset = span * mJitter[joint] + (edge == 0 ? HALF_WIDTH : -HALF_WIDTH);

            const int vertex = VERTICES_PER_QUAD * mUsed + corner;
            mVertices.positions[vertex] = mix(from, to, progress) + across * offset;
            mVertices.looks[vertex].texCoord0[0] = float(edge);
            // The texture repeats every 8 m instead of stretching: halfway along a span of 16 m, v
            // is 0.5 * 16 / 8 = 1.
            mVertices.looks[vertex].texCoord0[1] = progress * span / TEXTURE_LENGTH;
        }
    }
}

void cTeslaRenderer::endUpdate()
{
    mMesh.unmap();
    // Vertices of earlier frames remain behind the used ones and must not be drawn. One beam draws
    // 24 indices and 16 vertices, none draws nothing.
    mMesh.drawOnly(INDICES_PER_QUAD * mUsed, VERTICES_PER_QUAD * mUsed);
    bindTextures();
}

void cTeslaRenderer::bindTextures()
{
    // The material forgets them when it is read anew, after the graphics device was lost.
    if (!mMaterial.isLoaded() || mMaterial.getTexture("albedoMap") == mBolt.getHandle())
        return;
    // Both are set together, which is why the test above needs to look at only one of them.
    mMaterial.setTexture("albedoMap", mBolt, 0, false);
    mMaterial.setTexture("albedo2Map", mGlow, 0, false);
}
