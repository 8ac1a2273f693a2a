#pragma once

#include "engine/core/FastDelegate.h"

#include <cstdint>

/// Plain message windows and short notifications, for code that has no windows of its own. They lie over everything
/// else and need nothing but the fixed font. The game, which has windows of its own, opens none. Main thread only.

namespace Zelk
{
class cWidget;
}

namespace eWindowType
{
enum Enum
{
    Panel = 0,
    TapPanel = 1, // a tap anywhere closes it
    BottomBar = 2,
    TopBar = 3,
};
}

/// Gets the tag of the button that was pressed, or 0 for a tap. It is that of the newest window: those that are still
/// open report to it, too.
inline fastdelegate::FastDelegate1<int> gButtonHandler;

/// Opens a window. It stays until one of its buttons is pressed, or `destroyWindow`.
Zelk::cWidget* newWindow(const char* text, eWindowType::Enum type, const fastdelegate::FastDelegate1<int>& handler);
void addButton(Zelk::cWidget* window, int tag, const char* text); // below those it has
void destroyWindow(Zelk::cWidget* window);

/// Shows a line at the top of the screen for a moment. Several wait for each other.
void addNotification(const char* format, ...) __attribute__((format(printf, 1, 2)));
