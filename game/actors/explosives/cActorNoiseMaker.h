#pragma once

#include "game/actors/explosives/cActorTargetable.h"

namespace Zelk
{
class cSoundSource;
}

/// A siren. Tapped or rammed hard, it howls for five seconds and draws the zombies around to itself; a rigged one then
/// explodes among them. It works once.
class cActorNoiseMaker : public cActorTargetable
{
    CLASS_DECL2(cActorNoiseMaker, "cActorTargetable")

public:
    cActorNoiseMaker();
    ~cActorNoiseMaker() override;

    void create(Zelk::cGameWorld* world) override;
    void destroy() override;
    void update(float dt) override;
    /// Also on the physics' thread: it only takes note, for the next `update`.
    void handleHit(cCollisionInfo& info, Zelk::cActor* other) override;
    void setTargeted(bool targeted) override;
    void picked() override;

    bool isActivated() const { return mActivated; }

    bool getExploding() const { return mExploding; }
    void setExploding(bool exploding) { mExploding = exploding; }
    float getExplodeRadius() const { return mExplodeRadius; }
    void setExplodeRadius(float radius) { mExplodeRadius = radius; }
    int getDamage() const { return mDamage; }
    void setDamage(int damage) { mDamage = damage; }

    Zelk::cActorEvent mActivatedEvent;

protected:
    void checkVirtuality() override;

private:
    void howl(float dt);
    void lureZombiesTo(cActorDestroyable* target) const; // null lets them go
    void stopSiren();
    void blowUp();

    bool mExploding = false;
    float mExplodeRadius = 12.0f; // metres
    int mDamage = 1000;

    bool mRammed = false; // since the last update
    bool mActivated = false;
    float mSirenTime = 5.0f; // seconds left
    Zelk::weak_ptr<Zelk::cSoundSource> mSiren;
    int mFlare = 0; // the mesh; 0: none
};
