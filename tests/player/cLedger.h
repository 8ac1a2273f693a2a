#pragma once

#include "engine/core/cSmartPtr.h"

#include <string>

/// Prints how the story stands whenever that changes, and when the game is about to save, for whoever kills the player
/// and wants to know what he had:
///
///     ledger MOMENT DAY CHAPTER DONE COINS REWARDS
///
/// DONE counts the missions of the whole story, and REWARDS the coins that those which are retired have brought.
class cLedger : public Zelk::cWeakPtrBase
{
public:
    cLedger();

    bool update(); // between frames; true when there was something new

private:
    void onSave();
    bool write(const std::string& moment);

    std::string mLastLine;
};
