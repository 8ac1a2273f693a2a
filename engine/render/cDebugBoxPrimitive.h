#pragma once

#include "engine/render/cRenderNodeModel.h"

namespace Zelk
{

/// The edges of a box that stays in the scene, such as one of a body's. Blue until it is given another material. It
/// must go before its world.
class cDebugBoxPrimitive
{
public:
    cDebugBoxPrimitive(const vec3& size, cRenderWorld* world); // around the origin

    void place(const vec3& position, const quat& rotation) { mRenderNode.setTransform(position, rotation, mSize); }
    void setTransformMatrix(const float* matrix) { mRenderNode.setTransformMatrix(matrix); } // of a cube of size 1
    void setMaterial(const cRenderResMaterial& material) { mRenderNode.setMaterial(material); }

    const vec3& getSize() const { return mSize; }

private:
    vec3 mSize;
    cRenderNodeModel mRenderNode;
};

} // namespace Zelk
