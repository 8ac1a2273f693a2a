/*
 * Runs a countdown that ends the run as failed once it reaches zero, while the clock and the kill
 * count are refreshed with each update.
 */
#include "game/worlds/modes/cGameWorldBlitz.h"

#include "game/app/hud/banners.h"

using namespace Zelk;

void cGameWorldBlitz::update(float dt)
{
    cGameWorldZoduzoruzi::update(dt);
    updateLabels();
}

void cGameWorldBlitz::updateIngame(float dt)
{
    cGameWorldZoduzoruzi::updateIngame(dt);
    mTimeLeft = std::max(mTimeLeft - dt, 0.0f);
}

void cGameWorldBlitz::checkGameOver()
{
    if (isPlaying() && mTimeLeft <= 0.0f)
        endRun(ePhase::Failed, "");
}

void cGameWorldBlitz::updateLabels()
{
    // Both labels are made on the first update. The clock comes first because the kill count takes
    // its x from it.
    if (!mTimeLabel)
    {
        mTimeLabel = addClock(mHudRoot.get(), FONT_BIG);
        mKillsLabel =
            addLabel(mHudRoot.get(), NO_TEXT, FONT_BIG,
                     {.at = {mTimeLabel->getPosition().x, mHudRoot->mSafeMin.y + 50.0f}, .z = HUD_Z, .scale = 1.5f});
    }
    mTimeLabel->setTextIfChanged(formatText("%d", int(mTimeLeft)));
    mKillsLabel->setTextIfChanged(formatText("%d", mKillCounter));
}
