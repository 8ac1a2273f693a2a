#pragma once

#include "tests/support/cRunningGame.h"

#include <stdexcept>

/// The player cannot go on. It says why in one sentence.
struct sGivingUp : std::runtime_error
{
    using runtime_error::runtime_error;
};

/// Finds the way through the game's screens. Every step ends when the screen stands still and whoever had something to
/// say has been heard. What cannot be found throws `sGivingUp`.
class cScreens
{
public:
    explicit cScreens(cRunningGame& game) : mGame(game) {}

    void press(std::string_view caption);
    void pressPicture(int tag); // of a button without words
    void chooseMap(std::string_view name);

    /// From the main menu or any camp, by the caption of a mode's button.
    void enterMode(std::string_view caption);
    void leaveRun(); // from its results or its middle
    void settle();

private:
    void tap(const Zelk::cWidget* widget, std::string_view what);
    void goBack();
    bool dismissSomething();

    cRunningGame& mGame;
};
