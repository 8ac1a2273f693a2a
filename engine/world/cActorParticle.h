#pragma once

#include "engine/render/cRenderNodeModel.h"
#include "engine/render/cRenderNodePyro.h"
#include "engine/world/cActor.h"

#include <memory>
#include <string>

namespace Zelk
{

/// A particle effect at a place in the world. It may leave the world by itself when it has burnt out; where a level is
/// edited it starts anew instead, and a cube shows where it is.
///
/// Rotation and scale of the actor don't touch the effect: it has a direction and a scale of its own.
class cActorParticle : public cActor
{
    CLASS_DECL2(cActorParticle, "cActor")

public:
    void create(cGameWorld* world) override;
    void destroy() override;
    void update(float dt) override;
    void setPosition(const vec3& position) override;
    bool hasH3dNode(int node) const override { return mEditorCube && node && node == mEditorCube->getHandle(); }

    // What is shown. A running effect begins anew.
    void setEffectFilename(const std::string& file);
    const std::string& getEffectFilename() const { return mEffectFilename; }
    void setMaterialFilename(const std::string& file);
    const std::string& getMaterialFilename() const { return mMaterialFilename; }

    // How. The getters of direction and wind answer with what was set before the effect began.
    void setEmitterDirection(const vec3& direction);
    const vec3& getEmitterDirection() const { return mEmitterDirection; }
    void setAirVector(const vec3& wind); // without it the effect has its own
    const vec3& getAirVector() const { return mAirVector; }
    void setEmitterScale(float scale);
    float getEmitterScale() const { return mEffect ? mEffect->getEmitterScale() : 1.0f; }
    void setParticleScale(float scale); // of the running effect alone
    /// Beyond it the effect may vanish from the picture.
    virtual void setLocalBoundingBoxSize(const vec3& size);
    const vec3& getLocalBoundingBoxSize() const { return mBoundingBoxSize; }

    // When.
    void setEmitting(bool emitting);
    bool getEmitting() const { return mEmitting; }
    void setRemoveOnFinish(bool remove) { mRemoveOnFinish = remove; }
    bool getRemoveOnFinish() const { return mRemoveOnFinish; }
    void setPreWarmTime(float seconds) { mPreWarmTime = seconds; } // that the effect has run when it first shows
    float getPreWarmTime() const { return mPreWarmTime; }
    void setSimulationSpeedMul(float factor) { mSimulationSpeedMul = factor; }
    float getSimulationSpeedMul() const { return mSimulationSpeedMul; }

protected:
    bool mSimulating = true; // otherwise the effect stands still

private:
    void createRenderNode();
    void restart(); // if it runs

    std::string mEffectFilename;
    std::string mMaterialFilename = "particle.material";
    vec3 mEmitterDirection = {0.0f, 1.0f, 0.0f};
    vec3 mAirVector = {1.0f, 0.0f, 0.0f};
    bool mAirVectorSet = false;
    float mEmitterScale = 1.0f;
    vec3 mBoundingBoxSize = {5.0f, 5.0f, 5.0f};
    bool mEmitting = true;
    bool mRemoveOnFinish = false;
    float mPreWarmTime = 0.0f; // seconds
    float mSimulationSpeedMul = 1.0f;

    std::unique_ptr<cRenderNodePyro> mEffect;
    std::unique_ptr<cRenderNodeModel> mEditorCube;
    bool mHadParticles = false; // an effect that hasn't begun isn't over
};

} // namespace Zelk
