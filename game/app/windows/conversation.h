#pragma once

#include "game/app/widgets/layout.h"

/// The panel on which somebody in the camp speaks, in a message box or about a mission: his portrait over the OK
/// button, and beside them his words, which type themselves.

inline constexpr Zelk::sGuiVec2 CONVERSATION_OK_POSITION = {78.0f, 60.0f};
inline constexpr float TYPING_SPEED = 30.0f; // characters a second

inline constexpr char MECHANIC_PORTRAIT[] = "images/npc/portrait_mechanic.png";

inline Zelk::cSprite* addPortrait(Zelk::cWidget* panel, const char* image, int tag = sPlace().tag)
{
    return addSprite(panel, image, {.at = {78, 195}, .tag = tag});
}

/// On a shade, and with none of its characters typed yet.
inline Zelk::cMultiLabel* addSpeech(Zelk::cWidget* panel, const Zelk::cLocalizedString& text, int tag = sPlace().tag)
{
    addShade(panel, {476, 230}, {.at = {390, 145}});
    Zelk::cMultiLabel* speech =
        addText(panel, text, FONT_TEXT, 455, {.at = {165, 255}, .anchor = ANCHOR_TOP_LEFT, .z = 100, .tag = tag});
    speech->mVisibleChars = 0;
    return speech;
}
