#pragma once

#include "engine/render/cRenderNode.h"
#include "engine/render/cRenderResMaterial.h"

namespace Zelk
{

/// A particle effect that runs in the scene.
class cRenderNodePyro : public cRenderNode
{
public:
    /// Without an emitter's name it is the first of the file.
    cRenderNodePyro(cRenderWorld* world, const cRenderResPyro& effect, const std::string& emitter,
                    const cRenderResMaterial& material);

    void update(float dt);

    void setEmitting(bool on); // particles that fly already live on
    bool getEmitting() const;
    bool hasParticles() const;
    bool hasInfiniteLife() const;              // never ends by itself
    bool hasFinished() const { return false; } // whoever waits for the end looks at the particles

    void setEmitterScale(float scale);
    float getEmitterScale() const;
    void setEmitterDirection(const vec3& direction);
    void setAirVector(const vec3& wind);
    void setEmitterShapeAxis(const vec3& axis);
    void setBoundingBoxSize(const vec3& halfSize); // outside of it the effect may vanish from the picture

private:
    void setVector(int param, const vec3& value);
};

} // namespace Zelk
