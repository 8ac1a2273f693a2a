#pragma once

#include "game/app/widgets/layout.h"

/// Words over the scene: clocks and counters that stay, and banners that come and go by themselves. Times are seconds.

inline constexpr int HUD_Z = 1; // of whatever in the HUD has no reason to lie higher

/// The middle of the HUD, that far below its upper edge.
Zelk::sGuiVec2 belowTop(const Zelk::cDockLayout& hud, float distance);

Zelk::cLabel* addClock(Zelk::cDockLayout* hud, const char* font);
Zelk::cLocalizedString clockText(float time);
/// In the top-left corner, at 0. Returns the number's label, which the anchor lines up with the caption above it.
Zelk::cLabel* addZombieCounter(Zelk::cDockLayout* hud, const Zelk::cLocalizedString& caption,
                               const Zelk::sGuiVec2& anchor);

/// "DAY 3", underlined.
void announceDay(Zelk::cDockLayout* hud, int day);
/// What today is about, once the day has faded.
void announceOrder(Zelk::cDockLayout* hud, const Zelk::cLocalizedString& order);
void announceVictory(Zelk::cDockLayout* hud);
/// With a fanfare. The text may have colour codes.
void announce(Zelk::cDockLayout* hud, const Zelk::cLocalizedString& text, float delay);

/// Smaller news spin in that far above the lower edge.
void flashNews(Zelk::cDockLayout* hud, const Zelk::cLocalizedString& text, float height);

/// The line through a mission that is done. It lies on the label, as wide as the text is now.
Zelk::cSprite* strikeThrough(Zelk::cLabel* label);
