#pragma once

#include "game/actors/effects/cDynamicMesh.h"

#include <array>

/// Draws lightning: flat, jagged beams that flicker. A beam lasts for one frame, so its owner adds it again and again,
/// between `beginUpdate` and `endUpdate`.
class cTeslaRenderer
{
public:
    static constexpr int QUADS_PER_BEAM = 4;

    /// Beams stay below `budget` quads; further ones are dropped.
    explicit cTeslaRenderer(int budget);

    void beginUpdate(float dt);
    void addLine(const Zelk::vec3& from, const Zelk::vec3& to);
    void endUpdate();

private:
    void bindTextures();

    const int mBudget;
    int mUsed = 0;                                   // quads, in this frame
    float mTime = 0.0f;                              // seconds
    std::array<float, QUADS_PER_BEAM + 1> mJitter{}; // of each joint to the side, in lengths of its beam

    Zelk::cRenderResMaterial mMaterial;
    Zelk::cRenderResTexture mBolt, mGlow;
    cDynamicMesh mMesh;
    cDynamicMesh::sVertices mVertices; // until `endUpdate`
};
