#pragma once

#include "tests/player/sErrand.h"
#include "tests/player/sight.h"

#include <optional>

/// What the player minds in a siege besides his car: the gate, and the sentries that must be reloaded.
class cGarrison
{
public:
    explicit cGarrison(tWorld& world);

    bool isBesieged() const { return mGate.get(); }
    Zelk::vec3 getGatePosition() const { return mGate->getPosition(); }

    /// The cross of a sentry that has run low, if the gate can spare the car for so long.
    std::optional<sErrand> reloadSentry(const std::vector<Zelk::vec3>& zombies) const;

private:
    tWorld& mWorld;
    Zelk::weak_ptr<cActorDestroyable> mGate;
};
