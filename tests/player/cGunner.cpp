#include "tests/player/cGunner.h"

#include "engine/render/cRenderNodeCamera.h"
#include "game/actors/explosives/cActorTargetable.h"
#include "game/actors/zombies/cActorZombie.h"
#include "tests/support/cRunningGame.h"

using namespace Zelk;

static constexpr int TAPPING_FINGER = 3;

void cGunner::tapBarrels(const cActorDestroyable* condemned)
{
    constexpr float EDGE = 0.02f, PEDALS_HEIGHT = 0.3f; // of the window

    for (const cActorDestroyable* thing : mWorld.mDestroyables)
    {
        const auto* barrel = dynamic_cast<const cActorTargetable*>(thing);
        sGuiVec2 point;
        if (!barrel || !barrel->isTargeted() ||
            !mWorld.mView.getCamera().project(barrel->getPosition(), point.x, point.y))
            continue;
        if (point.x < EDGE || point.x > 1.0f - EDGE || point.y < PEDALS_HEIGHT || point.y > 1.0f - EDGE ||
            !isWorthIt(*barrel, condemned))
            continue;

        point = point * sGuiVec2{float(mGame.engine().getWindowWidth()), float(mGame.engine().getWindowHeight())};
        mGame.touch(TAPPING_FINGER, point);
        return mGame.lift(TAPPING_FINGER, point);
    }
}

bool cGunner::isWorthIt(const cActorTargetable& barrel, const cActorDestroyable* condemned) const
{
    constexpr float BLAST = 10.0f, DEADLY = 7.0f; // metres
    constexpr int CROWD = 4;

    const auto distanceTo = [&](const cActor& actor) {
        return groundDistance(actor.getPosition(), barrel.getPosition());
    };
    if (condemned && distanceTo(*condemned) < BLAST + condemned->getBoundingRadius())
        return true;

    int victims = 0;
    for (const cActorDestroyable* each : mWorld.mHostileDestroyables)
    {
        if (each->getKind() == eActorKind::Zombie && distanceTo(*each) < DEADLY)
            victims += static_cast<const cActorZombie*>(each)->getImBoss() ? CROWD : 1;
    }
    return victims >= CROWD;
}
