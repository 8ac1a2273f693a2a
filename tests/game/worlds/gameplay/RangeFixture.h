/*
 * Gives combat tests a firing range: it loads the level, starts the run if wanted, and offers
 * missions, motionless zombies and pixel counting. Positions can be written as plain numbers,
 * because the car is at the origin and the zombies stay where they are put.
 */
#pragma once

#include "engine/core/scalar.h"
#include "game/actors/zombies/cActorZombie.h"
#include "tests/support/GameFixture.h"

/// The car stands in the middle of empty sand and looks along +Z.
class RangeFixture : public GameFixture
{
protected:
    void enterRange()
    {
        map().mVirtualization = false;
        play("firing_range");
        mGame->wait(0.5f);
    }
    // A run begins only here; after enterRange alone the level is loaded but not started.
    void startOnRange()
    {
        enterRange();
        start();
    }

    static sMission mission(int id, eMissionType::Enum type, int target, int count)
    {
        sMission mission;
        mission.id = id;
        mission.type = type;
        mission.target = target;
        mission.count = count;
        return mission;
    }

    /// A zombie that minds its own business.
    cActorZombie* standZombie(float x, float z, int health, const char* kind = "zombie_basic")
    {
        auto* zombie = spawn<cActorZombie>(kind, {x, 0.0f, z});
        // Passive and without speed, so that distances worked out in a test still hold when the
        // shot arrives.
        zombie->setPassive(true);
        zombie->setMaxVelocity(0.0f);
        zombie->setHealth(health);
        return zombie;
    }

    template <class Fits>
    int countPixels(const char* pictureName, Fits fits)
    {
        const sPicture picture = mGame->look(pictureName);
        int count = 0;
        for (int y = 0; y < picture.height; y++)
            for (int x = 0; x < picture.width; x++)
                count += fits(picture.at(x, y));
        // Compare with a count taken earlier if the scenery may have fitting pixels too.
        return count;
    }
};
