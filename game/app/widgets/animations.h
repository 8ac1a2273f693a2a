#pragma once

#include "game/app/widgets/actions.h"

namespace Zelk
{
class cImage;
}

/// How windows, texts and icons come and go. Times are seconds.

inline constexpr float OWN_OPACITY = -1.0f; // as a target: each widget comes back to what it has now

/// Lets a widget and all below it appear. With `slide` it also rises into its place; of a dock layout the children do.
/// Something that is still fading needs a real target, or it stays as faint as it is just then.
void FadeInHier(Zelk::cWidget* widget, float delay, float duration, bool slide, float target = OWN_OPACITY);

/// The opposite, sliding on upward. With `remove` the widget is deaf at once and leaves its parent in the end.
void FadeOutHier(Zelk::cWidget* widget, float delay, float duration, bool remove, bool slide);

/// The widget alone goes from nothing to opaque.
void fadeIn(Zelk::cWidget* widget, float delay, float duration);

// These show a widget after `delay`, and `hold` later squash it away within 0.4 s, which removes it.

/// Spins in. Returns the action that ends it.
Zelk::cGuiAction* animateSpriteSpinEffect(Zelk::cWidget* widget, float delay, float hold, bool shake);
/// The same with a new sprite of an image, or of one of its tiles.
void AnimateSpriteBurnout(Zelk::cWidget* parent, const Zelk::sGuiVec2& position, float delay, float hold,
                          const char* image, int zOrder, bool shake);
void AnimateSpriteBurnout(Zelk::cWidget* parent, const Zelk::sGuiVec2& position, const Zelk::sGuiVec2& tileSize,
                          int tile, float delay, float hold, const char* image, int zOrder, bool shake);
/// Pops up.
void AnimateInOutSprite(Zelk::cWidget* widget, float delay, float hold);

/// The pixels of a sheet's tile, counted row by row. The image may be null.
Zelk::sGuiRectangle GetGuiRect(const Zelk::cImage* image, const Zelk::sGuiVec2& tileSize, int tile);
