#pragma once

#include "engine/render/cRenderNode.h"
#include "engine/render/cRenderResMaterial.h"

namespace Zelk
{

/// A particle effect that plays in the scene.
class cRenderNodePyro : public cRenderNode
{
public:
    /// Without an emitter's name it is the first of the file.
    cRenderNodePyro(cRenderWorld* world, const cRenderResPyro& effect, const std::string& emitter,
                    const cRenderResMaterial& material);

    void update(float dt) { h3dextUpdatePyro(getHandle(), dt); }

    void setEmitting(bool on) { h3dSetNodeParamI(getHandle(), H3DEXTPyro::EmittingI, on); } // what flies already stays
    bool getEmitting() const { return is(H3DEXTPyro::EmittingI); }
    bool hasParticles() const { return is(H3DEXTPyro::HasParticlesI); }
    bool hasInfiniteLife() const { return is(H3DEXTPyro::HasInfiniteLifeI); } // never ends by itself
    bool hasFinished() const { return false; } // whoever waits for the end looks at the particles

    void setEmitterScale(float scale) { h3dSetNodeParamF(getHandle(), H3DEXTPyro::ScaleF, 0, scale); }
    float getEmitterScale() const { return h3dGetNodeParamF(getHandle(), H3DEXTPyro::ScaleF, 0); }
    void setEmitterDirection(const vec3& direction) { setVector(H3DEXTPyro::DirectionF3, direction); }
    void setAirVector(const vec3& wind) { setVector(H3DEXTPyro::AirVectorF3, wind); }
    void setEmitterShapeAxis(const vec3& axis) { setVector(H3DEXTPyro::ShapeAxisF3, axis); }
    void setBoundingBoxSize(const vec3& halfSize) { setVector(H3DEXTPyro::BoxHalfSizeF3, halfSize); }

private:
    bool is(int param) const { return getHandle() && h3dGetNodeParamI(getHandle(), param) != 0; }
    void setVector(int param, const vec3& value);
};

} // namespace Zelk
