#pragma once

#include "game/actors/effects/cDynamicMesh.h"
#include "game/level/terrain/eGroundType.h"

/// The tyre marks of one vehicle. Each wheel draws a ribbon on the ground, with a row of the texture for each kind of
/// ground. The ribbon breaks where the wheel jumps, turns sharply or meets other ground, and fades out at its old end.
///
/// A wheel has a ring of slots, each a pair of vertices across the ribbon; new marks overwrite the oldest.
class cSkidmarkRenderer
{
public:
    /// `width` is half that of a mark; metres, as `segmentLength`. A ring has at least 32 segments.
    cSkidmarkRenderer(int wheelCount, int segments, float width, float segmentLength);

    // In each frame: the wheels that leave a mark, then the end.
    void updateWheelPos(int wheel, const Zelk::vec3& position, eGroundType::Enum ground);
    void endUpdate() { mMesh.unmap(); }

private:
    /// The slots at the young end of a ring, in their order.
    enum eSlot
    {
        PreviousJoint,
        Joint,
        Head,
        Gap, // transparent, and of no width
        Oldest,
    };

    struct sWheel
    {
        int firstSlot = 0;    // of its ring, in the mesh
        int cursor = 0;       // where in the ring `PreviousJoint` is
        float counter = 0.0f; // segments since the ribbon began: the texture's u
        Zelk::vec3 previousJoint, joint, head;
        eGroundType::Enum ground = eGroundType::None;
        bool active = false; // has left a mark
    };

    bool advance(sWheel& wheel, const Zelk::vec3& position, eGroundType::Enum ground); // true: a segment has begun
    bool breaks(const sWheel& wheel, const Zelk::vec3& position, eGroundType::Enum ground) const;
    void beginRibbon(sWheel& wheel, const Zelk::vec3& position);
    void fadeOldEnd(const sWheel& wheel);

    int getVertex(const sWheel& wheel, int slot) const; // the first of the pair
    void spread(const sWheel& wheel, int slot, const Zelk::vec3& center, const Zelk::vec3& along, float u);
    void collapse(const sWheel& wheel, int slot, const Zelk::vec3& point);
    void limitAlpha(const sWheel& wheel, int slot, uint8_t alpha);

    const int mSegments;
    const float mWidth, mSegmentLength;
    std::vector<sWheel> mWheels;
    cDynamicMesh mMesh;
    cDynamicMesh::sVertices mVertices; // until `endUpdate`
};
