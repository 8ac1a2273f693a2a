#pragma once

#include "game/app/widgets/layout.h"

namespace Zelk
{
class cScrollArea;
}

/// What the screens of menu, camp and hubs have in common.

/// An empty layout as wide as the screen, in the GUI root.
Zelk::cDockLayout* addDock(eLayer::Enum layer);

/// The back key presses it, too.
cButtonNormal* addBackButton(Zelk::cWidget* dock, const Zelk::sGuiVec2& at, int tag, const sPressHandler& handler);

// Maps are chosen from tiles along the bottom edge.

inline constexpr float MAP_TILE_FOOT = 32.0f; // the height of the line for stars and records

/// Stands on that point.
Zelk::cWidget* addMapTile(Zelk::cWidget* parent, const std::string& icon, const std::string& name, float x, int tag,
                          const sPressHandler& handler);
/// A record in the tile's lower left or right corner.
void addRecord(Zelk::cWidget* tile, const Zelk::cLocalizedString& text, const Zelk::sGuiVec2& anchor);

/// Scrolls so many tiles sideways, and opens at the chosen one. A row that fits the screen stands in its middle.
Zelk::cScrollArea* addMapRow(Zelk::cWidget* dock, int count, int chosen);
float getMapRowX(int index);
