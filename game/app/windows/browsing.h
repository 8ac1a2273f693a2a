#pragma once

#include "game/app/widgets/layout.h"

/// How the garage and the hubs let the player leaf through vehicles and weapons: one is on show between two arrows.

/// Where an ID stands in the list that is leafed through.
struct sListPlace
{
    bool has(int step) const { return index >= 0 && index + step >= 0 && index + step < count; }

    int index; // -1: not in the list
    int count;
};
sListPlace findVehicle(int id); // among those that the player can own
sListPlace findWeapon(int id);  // among those that fit any vehicle

Zelk::cLocalizedString getVehicleTitle(int id); // empty without a record

// In a layout as wide as the screen.
float getVehicleHeight(const Zelk::cDockLayout* layout); // at which the vehicle is seen
float getArrowHeight(const Zelk::cDockLayout* layout);

inline constexpr float ARROW_INSET = 80.0f; // from the screen's side

/// It pulses at the side that it points to: the left for a `direction` of -1, the right for 1.
Zelk::cButton* addArrow(Zelk::cDockLayout* layout, int direction, int z, int tag, const sPressHandler& handler);
