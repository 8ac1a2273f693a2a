/*
 * Drains the vehicle's oxygen under water and shows what is left on a bar, which is made on first
 * use. Surfacing refills it at once, and mOxygenShown keeps the fades from starting again on each
 * update.
 */
#include "game/worlds/gameplay/cGameWorldZoduzoruzi.h"

#include "game/actors/player/cActorVehicle.h"
#include "game/app/hud/banners.h"
#include "game/app/widgets/animations.h"
#include "game/app/widgets/layout.h"

using namespace Zelk;

static constexpr float LOW_OXYGEN = 2.0f; // seconds, as the next two
static constexpr float BAR_FADE_TIME = 0.25f;
static constexpr float BLINK_TIME = 0.1f;

void cGameWorldZoduzoruzi::createOxygenBar()
{
    const sGuiVec2 place = {DESIGN_CENTER.x, mHudRoot->mSafeMax.y - 50};
    mOxygenBar = addBar(mHudRoot.get(), "images/o2_bar.png", {134, 30}, {.at = place + sGuiVec2{15, 0}, .z = HUD_Z});
    addSprite(mOxygenBar.get(), "images/o2.png", {.at = {-14, 15}});
    FadeOutHier(mOxygenBar.get(), 0.0f, 0.0f, false, false);
    mOxygenGlow = addSprite(mHudRoot.get(), "images/o2_glow.png", {.at = place, .z = HUD_Z, .opacity = 0.0f});
}

void cGameWorldZoduzoruzi::updateVehicleOxygen(float dt)
{
    if (!mOxygenBar)
        createOxygenBar();

    if (!mPlayerVehicle->isUnderWater())
    {
        mOxygen = FULL_OXYGEN;
        if (mOxygenShown)
        {
            mOxygenShown = false;
            FadeOutHier(mOxygenBar.get(), 0.0f, BAR_FADE_TIME, false, false);
            // The blink repeats forever and would go on changing the opacity set below.
            mOxygenGlow->stopAllActions();
            mOxygenGlow->setOpacity(0.0f);
        }
        return;
    }

    if (!mOxygenShown)
    {
        mOxygenShown = true;
        FadeInHier(mOxygenBar.get(), 0.0f, BAR_FADE_TIME, false, 1.0f);
    }

    // Comparing before and after the drain starts the blink once, on the update that crosses the
    // limit, as from 2.01 to 1.99. Starting it on each low update would pile up actions.
    const bool hadPlenty = mOxygen >= LOW_OXYGEN;
    mOxygen = std::max(mOxygen - dt, 0.0f);
    if (hadPlenty && mOxygen < LOW_OXYGEN)
        mOxygenGlow->runAction(
            new cGuiRepeatForever(new cGuiSequence({fadeTo(BLINK_TIME, 1.0f), fadeTo(BLINK_TIME, 0.0f)})));
    mOxygenBar->setValue(mOxygen / FULL_OXYGEN);
}
