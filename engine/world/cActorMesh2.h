#pragma once

#include "engine/world/cActorMesh.h"

namespace Zelk
{

namespace eMobility
{
enum Enum
{
    None = 0, // there is no body
    Static = 1,
    Dynamic = 3,
};
}

/// A mesh actor whose body can be made anew as a movable one, whatever its physics file says, and has all of the
/// surface that the file describes. Its class counts as a plain actor, and its angles are in degrees.
class cActorMesh2 : public cActorMesh
{
    CLASS_DECL2(cActorMesh2, "cActor")

public:
    /// Replaces the body. A dynamic one gets a mass if the file gives none.
    void createPhysics(bool dynamic);
    virtual eMobility::Enum getMobility() const;

    void setOrientationYPR(const ypr& degrees);
    ypr getOrientationYPR() const;

    bool hasH3dNode(int node) const override { return mRenderNode && node && node == mRenderNode->getHandle(); }

protected:
    void createPhysics() override { createPhysics(false); }
};

} // namespace Zelk
