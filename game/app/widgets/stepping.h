#pragma once

#include "engine/gui/text/cLabel.h"

#include <optional>

/// What the widgets have in common whose value goes up and down in steps.

/// Turns taps on a widget's left and right end, and the left and right keys while it has the focus, into steps.
class cStepInput
{
public:
    /// -1 or 1 for a step, 0 for an event that is the widget's but no step, nothing for one that is not.
    std::optional<int> read(const Zelk::cWidget& widget, const Zelk::sGuiEvent& event, float endZoneWidth);

private:
    std::optional<int> readTouch(const Zelk::cWidget& widget, const Zelk::sGuiEvent& event, float endZoneWidth);

    bool mBeganInEndZone = false;
};

/// The strip with a name that stands on such a widget. It appears with its first text.
class cHeaderStrip
{
public:
    void setText(Zelk::cWidget* widget, const Zelk::cLocalizedString& text);

private:
    Zelk::cLabel* mLabel = nullptr;
};
