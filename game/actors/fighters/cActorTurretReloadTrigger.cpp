/*
 * Before the base class's update runs, the trigger switches itself on or off from the ammunition
 * of its linked sentries. In edit mode it stays off.
 */
#include "game/actors/fighters/cActorTurretReloadTrigger.h"

#include "engine/core/cClassInfo.h"
#include "engine/world/cGameWorld.h"
#include "game/actors/fighters/cActorTurret.h"

using namespace Zelk;

void cActorTurretReloadTrigger::registerClass()
{
    addClass();
}

void cActorTurretReloadTrigger::update(float dt)
{
    setActive(!mWorld->mEditMode && isNeeded());
    cActorActivityTrigger::update(dt);
}

bool cActorTurretReloadTrigger::isNeeded()
{
    // `all_of` is true for an empty list, hence the separate test. Links without a sentry don't
    // hold it up.
    std::vector<sActorLink>& links = mStayTimerFinishedEvent.mLinks;
    return !links.empty() && std::ranges::all_of(links, [this](sActorLink& link) {
        const auto* sentry = dynamic_cast<cActorTurret*>(link.target.get(mWorld));
        return !sentry || sentry->isLowOnAmmo();
    });
}
