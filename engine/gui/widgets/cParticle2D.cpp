/*
 * Advances a particle emitter in the scheduled update() and renders it in draw(). The other
 * constructors delegate to the default one, so the update is scheduled once. Without an emitter,
 * updating, drawing and scaling do nothing.
 */
#include "engine/gui/widgets/cParticle2D.h"

#include "engine/gui/cGuiManager.h"

namespace Zelk
{

void cParticle2D::registerClass()
{
    cClassInfo& info = addClass();
    info.property("RemoveOnFinish", &cParticle2D::getRemoveOnFinish, &cParticle2D::setRemoveOnFinish);
    info.property("Paused", &cParticle2D::getPaused, &cParticle2D::setPaused);
}

cParticle2D::cParticle2D()
{
    setActive(false);
    setMaterial("particle.gmt");
    cSingleton<cGuiManager>::mSingleton->mActionQueue.schedule({this, &cParticle2D::update}, this, 0.0f, false);
}

cParticle2D::cParticle2D(const char* file, const char* emitter)
    : cParticle2D(cSingleton<cGuiManager>::mSingleton->load<cParticle2DFile>(eGuiResourceType::Particle2D, file).get(),
                  emitter)
{}

cParticle2D::cParticle2D(cParticle2DFile* file, const char* emitter) : cParticle2D()
{
    mFile = file;
    if (file)
        mEmitter = file->createEmitter(emitter);
}

void cParticle2D::setEmitterScale(float scale)
{
    if (mEmitter)
        mEmitter->SetScale(scale);
}

void cParticle2D::update(float dt)
{
    // A paused effect is still drawn, so its last picture stays in place, and it is not removed
    // meanwhile.
    if (!mEmitter || mPaused)
        return;
    mEmitter->Move(dt);
    mEmitter->Prepare(dt, {}, true);
    // An effect may begin without particles, so an empty emitter counts as over only after some
    // have been seen. One with infinite life stays, even when it is empty for a moment.
    if (mEmitter->HasParticles())
        mHadParticles = true;
    else if (mHadParticles && mRemoveOnFinish && !mEmitter->HasInfiniteLife())
        removeFromParent();
}

void cParticle2D::draw(cGuiRenderer* renderer)
{
    if (mEmitter)
        renderer->draw(*mEmitter, getColor(), getOpacity(), _getMaterialToUse());
}

} // namespace Zelk
