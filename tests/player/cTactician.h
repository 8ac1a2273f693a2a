#pragma once

#include "tests/player/cGarrison.h"
#include "tests/player/cRoadMap.h"
#include "tests/player/sErrand.h"

#include <optional>

class cNode_ScriptLink;

/// Decides what the car does next: supplies when they are needed, then the missions, and otherwise zombies for their
/// coins. What a mission's goal wants he reads from what the level has wired to it.
class cTactician
{
public:
    cTactician(tWorld& world, const cRoadMap& map, bool hasMissions);

    sErrand decide(float elapsed);

    /// The building that a mission wants blown up next, or null.
    const cActorDestroyable* getCondemned() const { return mCondemned.get(); }

private:
    using tChoice = std::optional<sErrand>;

    bool isCovered(const sErrand& errand, float elapsed);
    tChoice takeRunUp(const sErrand& errand);
    tChoice fetchSupplies();
    tChoice defendGate();
    tChoice followScript(bool racing);
    tChoice workOn(const cActorMission& goal, Zelk::cActor& cause);
    sErrand rescue(const Zelk::vec3& centre);
    tChoice blowUp(cActorDestroyable& building);
    tChoice fight(cActorZombie& zombie);
    tChoice gather(float reach, float widestTurn);                    // what kill and collect missions ask for
    tChoice hunt(const Zelk::vec3& centre, float radius, float pull); // `pull` weighs the distance from the centre

    bool isRacing() const;
    std::vector<Zelk::cActor*> findCauses(const cActorMission& goal) const;
    float getEffort(const Zelk::cActor& actor) const;     // metres, with the turn; `UNWANTED` for what is out of reach
    float getCrowdBonus(const Zelk::cActor& actor) const; // metres that the zombies around it are worth
    sErrand goFor(Zelk::cActor& actor, const char* purpose, sErrand::eManner manner = sErrand::Ram);
    void giveUpInTime(float elapsed);

    tWorld& mWorld;
    const cActorVehicle& mCar;
    const cRoadMap& mMap;
    const bool mHasMissions;
    std::vector<const cNode_ScriptLink*> mCountingLinks;
    const cGarrison mGarrison{mWorld};

    std::vector<cActorZombie*> mZombies;   // of this decision
    std::vector<Zelk::vec3> mZombiePlaces; // of this decision
    Zelk::weak_ptr<cActorDestroyable> mCondemned;
    Zelk::weak_ptr<Zelk::cActor> mQuarry; // what he is out to ram
    float mChaseTime = 0.0f;              // seconds spent close to it
    std::vector<Zelk::weak_ptr<Zelk::cActor>> mGivenUp;

    int mAmmo = 0;         // at the last decision
    float mSilence = 0.0f; // seconds for which the gun has not fired at a target in reach

    sErrand mRunUp;
    float mRunUpTime = 0.0f; // seconds left
};
