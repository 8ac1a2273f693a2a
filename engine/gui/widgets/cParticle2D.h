#pragma once

#include "engine/gui/cWidget.h"
#include "engine/gui/drawing/cParticle2DFile.h"

namespace Zelk
{

/// Plays a particle effect at its place. The effect takes the widget's transform, colour and opacity, and no input.
/// Without file or emitter the widget stays empty.
class cParticle2D : public cWidget
{
    CLASS_DECL2(cParticle2D, "cWidget")

public:
    cParticle2D();
    explicit cParticle2D(const char* file, const char* emitter = nullptr); // without a name the first one
    explicit cParticle2D(cParticle2DFile* file, const char* emitter = nullptr);

    void setEmitterScale(float scale);

    /// Takes the widget from its parent once the effect has shown something and is over.
    void setRemoveOnFinish(bool on) { mRemoveOnFinish = on; }
    bool getRemoveOnFinish() const { return mRemoveOnFinish; }
    void setPaused(bool paused) { mPaused = paused; }
    bool getPaused() const { return mPaused; }

    void draw(cGuiRenderer* renderer) override;

private:
    void update(float dt);

    shared_ptr<cParticle2DFile> mFile; // whose pictures the emitter shows
    std::unique_ptr<PyroParticles::CPyroParticleEmitter> mEmitter;
    bool mRemoveOnFinish = false;
    bool mPaused = false;
    bool mHadParticles = false;
};

} // namespace Zelk
