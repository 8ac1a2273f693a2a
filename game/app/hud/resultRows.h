#pragma once

#include "game/app/widgets/layout.h"

/// What the results of all modes are made of. Places count from the middle of the screen.

inline constexpr int RESULTS_GROUND_Z = 1, RESULTS_TEXT_Z = 2;
inline constexpr float RESULTS_HEADER_Y = 235.0f;
inline constexpr float RESULTS_ROW_Y[] = {168.0f, 125.0f, 83.0f}; // below the header
inline constexpr Zelk::sGuiVec2 MISSION_BOX_SIZE = {485.0f, 70.0f};

/// A caption on the left and its value on the right.
struct sResultRow
{
    Zelk::cLabel* caption;
    Zelk::cLabel* value;
};

Zelk::cLabel* addResultTitle(Zelk::cWidget* results, const Zelk::cLocalizedString& title,
                             const Zelk::sGuiColor3f& color = COLOR_GOLD);

/// The texts alone.
sResultRow addResultTexts(Zelk::cWidget* results, float y, const char* font, const Zelk::cLocalizedString& caption,
                          const Zelk::cLocalizedString& value, const Zelk::sGuiColor3f& valueColor);
/// On a strip.
sResultRow addResultRow(Zelk::cWidget* results, float y, const char* font, const Zelk::cLocalizedString& caption,
                        const Zelk::cLocalizedString& value, const Zelk::sGuiColor3f& valueColor);
/// Rows are told one after the other, `turn` 0 first: the captions fade in, then the values pop up.
sResultRow tellResultRow(Zelk::cWidget* results, int turn, float y, const Zelk::cLocalizedString& caption,
                         const Zelk::cLocalizedString& value, const Zelk::sGuiColor3f& valueColor);

/// Out of nothing, with a chime, after so many seconds.
void popUp(Zelk::cWidget* value, float delay);
