/*
 * Fades, slides, spins and pops widgets by giving them several actions that run side by side.
 * FadeInHier() and FadeOutHier() go down the tree and give each widget its own fade, while the
 * slide is applied at the top alone. The icon effects end in squashAway(), which removes the
 * widget, so they suit widgets made for one showing. A widget that must stay hidden during the
 * delay has to be transparent beforehand.
 */
#include "game/app/widgets/animations.h"

#include "game/app/widgets/layout.h"

using namespace Zelk;

static constexpr sGuiVec2 SLIDE = {0.0f, 60.0f}; // layout units
static constexpr float SLIDE_EASE = 2.0f;

static constexpr float SPIN_ANGLE = -5.0f * PI / 6.0f;
static constexpr float SPIN_TIME = 0.25f, SPIN_FADE_TIME = 0.325f; // seconds
static constexpr float SHAKE_TIME = 0.5f;                          // seconds
static constexpr float SHAKE_REACH = 8.0f;                         // layout units
static constexpr int SHAKE_ACTION_TAG = 5;

static constexpr float POP_STEP_TIME = 0.2f; // seconds
static constexpr sGuiVec2 NO_SIZE = {0.0f, 0.0f}, OWN_SIZE = {1.0f, 1.0f};
static constexpr sGuiVec2 POPPED_SIZE = {1.7f, 1.7f}, STRETCHED_SIZE = {2.0f, 1.0f};

/// A dock layout's own position belongs to the screen's shape, so its children move for it.
static std::vector<cWidget*> getSlidingWidgets(cWidget* widget)
{
    // The class must match exactly: a class that derives from the dock but has its own class info
    // slides as a whole.
    if (widget->getClass() != cDockLayout::mClassInfo)
        return {widget};
    std::vector<cWidget*> children;
    for (size_t i = 0; i < widget->getChildCount(); i++)
        children.push_back(widget->getChild(i));
    return children;
}

static void slideUp(cWidget* widget, float delay, float duration, eGuiEaseFunction::Enum ease)
{
    widget->runAction(
        after(delay, new cGuiLinearBy(duration, cWidget::getPropertyPosition(), SLIDE, ease, SLIDE_EASE)));
}

void FadeInHier(cWidget* widget, float delay, float duration, bool slide, float target)
{
    // A widget whose target is 0 gets no fade and keeps its opacity, but its children are still
    // visited.
    if (const float opacity = target < 0.0f ? widget->getOpacity() : target; opacity > 0.0f)
    {
        widget->setOpacity(0.0f);
        widget->runAction(after(delay, fadeTo(duration, opacity)));
    }
    if (slide)
    {
        for (cWidget* sliding : getSlidingWidgets(widget))
        {
            // Lowered at once and raised by the same amount later: from y = 300 down to 240, then
            // back to 300.
            sliding->setPosition(sliding->getPosition() - SLIDE);
            slideUp(sliding, delay, duration, eGuiEaseFunction::EaseOut);
        }
    }
    // Children move with their parent, so a slide here would shift them twice.
    for (size_t i = 0; i < widget->getChildCount(); i++)
        FadeInHier(widget->getChild(i), delay, duration, false, target);
}

void FadeOutHier(cWidget* widget, float delay, float duration, bool remove, bool slide)
{
    cGuiSequence* fade = after(delay, fadeTo(duration, 0.0f));
    if (remove)
    {
        widget->setActive(false);
        // Appended behind the fade, so the widget leaves once it is invisible. Its children go
        // with it and need no removal of their own.
        fade->addAction(new cGuiRemove);
    }
    widget->runAction(fade);
    if (slide)
        for (cWidget* sliding : getSlidingWidgets(widget))
            slideUp(sliding, delay, duration, eGuiEaseFunction::EaseIn);
    for (size_t i = 0; i < widget->getChildCount(); i++)
        FadeOutHier(widget->getChild(i), delay, duration, false, false);
}

void fadeIn(cWidget* widget, float delay, float duration)
{
    widget->setOpacity(0.0f);
    widget->runAction(after(delay, fadeTo(duration, 1.0f)));
}

static cGuiFiniteTimeAction* resize(const sGuiVec2& from, const sGuiVec2& to)
{
    return new cGuiLinearFromTo(POP_STEP_TIME, cWidget::getPropertyScaleXY(), from, to);
}

static cGuiAction* squashAway(cWidget* widget, float delay)
{
    return widget->runAction(new cGuiSequence(
        {new cGuiDelay(delay), resize(OWN_SIZE, STRETCHED_SIZE), resize(STRETCHED_SIZE, NO_SIZE), new cGuiRemove}));
}

cGuiAction* animateSpriteSpinEffect(cWidget* widget, float delay, float hold, bool shake)
{
    // With a delay of 1 and a hold of 2 it has turned by 150 degrees at 1.25, is opaque at 1.325,
    // shakes until 1.75, and is squashed from 3.0 to 3.4.
    widget->runAction(after(delay, new cGuiLinearFromTo(SPIN_TIME, cWidget::getPropertyRotation(), SPIN_ANGLE, 0.0f)));
    widget->runAction(after(delay, new cGuiLinearFromTo(SPIN_FADE_TIME, cWidget::getPropertyOpacity(), 0.0f, 1.0f)));
    if (shake)
    {
        auto* shaking = new cGuiRandomBy(SHAKE_TIME, cWidget::getPropertyPosition(), SHAKE_REACH);
        widget->runAction(after(delay + SPIN_TIME, shaking))->mTag = SHAKE_ACTION_TAG;
    }
    return squashAway(widget, delay + hold);
}

void AnimateSpriteBurnout(cWidget* parent, const sGuiVec2& position, float delay, float hold, const char* image,
                          int zOrder, bool shake)
{
    cWidget* sprite = addSprite(parent, image, {.at = position, .z = zOrder, .opacity = 0.0f});
    animateSpriteSpinEffect(sprite, delay, hold, shake);
}

void AnimateSpriteBurnout(cWidget* parent, const sGuiVec2& position, const sGuiVec2& tileSize, int tile, float delay,
                          float hold, const char* image, int zOrder, bool shake)
{
    cWidget* sprite = addTile(parent, image, tileSize, tile, {.at = position, .z = zOrder, .opacity = 0.0f});
    animateSpriteSpinEffect(sprite, delay, hold, shake);
}

void AnimateInOutSprite(cWidget* widget, float delay, float hold)
{
    // A hold below 0.4 s would let the squashing start while these two steps still set the same
    // scale.
    widget->runAction(new cGuiSequence({new cGuiDelay(delay), new cGuiSet(cWidget::getPropertyOpacity(), 1.0f),
                                        resize(NO_SIZE, POPPED_SIZE), resize(POPPED_SIZE, OWN_SIZE)}));
    squashAway(widget, delay + hold);
}

sGuiRectangle GetGuiRect(const cImage* image, const sGuiVec2& tileSize, int tile)
{
    if (!image)
        return {0.0f, 0.0f, tileSize.x, tileSize.y};
    // Rounded, so that a tile width with a fraction does not lose a column. In a sheet 256 wide,
    // tile 6 of 64 x 64 lies in column 2 of row 1, at (128, 64).
    const int columns = int(std::lround(float(image->getWidth()) / tileSize.x));
    // An image narrower than half a tile has no column, and the remainder below would divide by 0.
    if (columns < 1)
        return {0.0f, 0.0f, float(image->getWidth()), float(image->getHeight())};
    return {tileSize.x * float(tile % columns), tileSize.y * float(tile / columns), tileSize.x, tileSize.y};
}
