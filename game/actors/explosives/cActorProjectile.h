#pragma once

#include "engine/world/cActorMesh.h"

/// Carries a shot to where it takes effect.
class cActorProjectile : public Zelk::cActorMesh
{
public:
    /// Its flight ends on this actor.
    void finishAt(Zelk::cActor* hit) { mActorHit = hit, mFinished = true; }
    Zelk::cActor* getActorHit() const { return mActorHit.get(); }
    bool isFinished() const { return mFinished; }

private:
    Zelk::weak_ptr<Zelk::cActor> mActorHit;
    bool mFinished = false;
};
