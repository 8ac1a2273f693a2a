#include "game/app/widgets/cProgressBar.h"

#include "game/app/widgets/layout.h"

using namespace Zelk;

static constexpr float VISIBLE_TIME = 2.0f; // seconds

void cProgressBar::create(const sGuiColor3f& background, const sGuiColor3f& fill, const sGuiVec2& size)
{
    cImage* white = guiManager().mWhiteImage.get();
    mBackground = addWidget(this, new cSprite(white), {.anchor = ANCHOR_LEFT, .color = background});
    mFill = addWidget(this, new cSprite(white), {.anchor = ANCHOR_LEFT, .z = 1, .color = fill});
    mSize = size;
    mBackground->setScaleXY(size);
    refresh();
    showParts(false);
}

void cProgressBar::setPercent(float percent)
{
    mChanged = mChanged || percent != mPercent;
    mPercent = percent;
    refresh();
}

void cProgressBar::refresh()
{
    mFill->setScaleXY({mSize.x * mPercent / 100.0f, mSize.y});
}

void cProgressBar::update(float dt)
{
    mVisibleTime = std::exchange(mChanged, false) ? VISIBLE_TIME : std::max(mVisibleTime - dt, 0.0f);
    showParts(mVisibleTime > 0.0f);
}

void cProgressBar::showParts(bool visible)
{
    mBackground->setVisible(visible);
    mFill->setVisible(visible);
}
