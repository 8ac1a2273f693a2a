#include "tests/player/cConvoyGunner.h"

#include "engine/gui/widgets/cDockLayout.h"
#include "tests/support/cRunningGame.h"

using namespace Zelk;

static constexpr int THUMB = 4;

cConvoyGunner::~cConvoyGunner()
{
    if (mHoldsStick)
        mGame.lift(THUMB);
}

void cConvoyGunner::aim(float dt)
{
    constexpr float GLANCE = 0.3f;                     // seconds
    constexpr float SWING = 4.0f, TREMBLE_RATE = 5.0f; // radians a second
    constexpr float TREMBLE = 0.2f;                    // radians

    if ((mTime += dt) > mNextGlance)
    {
        mNextGlance += GLANCE;
        glance();
    }
    mAngle += std::clamp(wrapAngle(mWanted - mAngle), -SWING * dt, SWING * dt);
    pushStick(mAngle + TREMBLE * std::sin(TREMBLE_RATE * mTime));
}

void cConvoyGunner::glance()
{
    constexpr int LEADER = 1;
    constexpr float STICK_NORTH = 0.51f; // radians, as the camera looks

    mWanted = mNoticed;
    if (const cActorDestroyable* threat = findWorstThreat())
    {
        const vec3 way = threat->getPosition() - mWorld.getPlayerVehicle(LEADER)->getPosition();
        mNoticed = STICK_NORTH - std::atan2(way.z, way.x);
    }
}

const cActorDestroyable* cConvoyGunner::findWorstThreat() const
{
    return findCheapest(mWorld.mHostileDestroyables, [this](const cActorDestroyable& each) {
        const vec3 place = each.getPosition();
        float distance = UNWANTED;
        if (each.getKind() == eActorKind::Zombie && each.isAlive() && mWorld.mView.isInCameraFrustum(place, 0.0f, 0.0f))
            for (const cActorVehicle* vehicle : mWorld.getPlayerVehicles())
                distance = std::min(distance, groundDistance(place, vehicle->getPosition()));
        return distance;
    });
}

void cConvoyGunner::pushStick(float angle)
{
    constexpr int STICK_TAG = 256;
    constexpr float PUSH = 30.0f; // pixels

    const sGuiVec2 point = mGame.middleOf(*mWorld.getHudRoot()->getChildByTagRec(STICK_TAG)) +
                           sGuiVec2{std::cos(angle), std::sin(angle)} * PUSH;
    if (std::exchange(mHoldsStick, true))
        mGame.slide(THUMB, point);
    else
        mGame.touch(THUMB, point);
}
