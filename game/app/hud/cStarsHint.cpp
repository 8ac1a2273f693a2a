/*
 * Shows three stars and the time limit of the best result still possible. The caller passes the
 * elapsed time, and each limit that is passed dims the rightmost lit star and puts the next limit
 * on the label. Stars are only ever lost, so a new race needs a new widget.
 */
#include "game/app/hud/cStarsHint.h"

#include "game/app/hud/banners.h"
#include "game/app/widgets/actions.h"

using namespace Zelk;

static constexpr float STAR_SIZE = 32.0f;
static constexpr int LIT_TILE = 0, DIM_TILE = 1;

static cAnimSprite* addStar(cWidget* parent, const sPlace& place)
{
    return addTile(parent, "images/garage/star_rampage.png", {STAR_SIZE, STAR_SIZE}, LIT_TILE, place);
}

cStarsHint::cStarsHint(const tTimes& times) : mTimes(times)
{
    for (int i = 0; i < STARS; i++)
        mStars[i] = addStar(this, {.at = {-95.0f + STAR_SIZE * float(i), 0.0f}});
    addSprite(this, "images/garage/ingame_top_pointer.png", {.at = {-108, 0}, .anchor = ANCHOR_RIGHT});
    mTimeLabel = addLabel(this, clockText(times.back()), FONT_NUMBERS, {.at = {-135, 0}, .anchor = ANCHOR_RIGHT});
}

void cStarsHint::updateStarsHint(float elapsed)
{
    // A loop, since one call may pass several limits. With limits of 90, 60 and 45 seconds, an
    // elapsed 61 drops two stars and leaves 90 on the label. A time equal to the limit keeps the
    // star.
    while (mStarsShown > 0 && elapsed > mTimes[mStarsShown - 1])
        dropStar();
}

void cStarsHint::dropStar()
{
    constexpr float FALL_TIME = 0.5f; // seconds

    cAnimSprite* lost = mStars[--mStarsShown];
    lost->setTileIndexInt(DIM_TILE);
    mTimeLabel->setText(mStarsShown > 0 ? clockText(mTimes[mStarsShown - 1]) : "--:--");

    // The star in the row stays, dimmed; a lit copy falls from its place and removes itself.
    cWidget* falling = addStar(this, {.at = lost->getPosition(), .z = 1, .scale = 0.45f});
    falling->runAction(fadeTo(FALL_TIME, 0.0f));
    falling->runAction(new cGuiSequence({moveTo(FALL_TIME, lost->getPosition() - sGuiVec2{0, 15}), new cGuiRemove}));
}
