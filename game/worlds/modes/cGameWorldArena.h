#pragma once

#include "game/worlds/gameplay/cGameWorldZoduzoruzi.h"

class cActorWeaponPickup;

/// What kill-all and survival have in common: a map outside the story, a car at its best, weapons that lie about, and
/// a run that can be begun anew at any time. Missions, loot and the story's difficulty play no part.
class cGameWorldArena : public cGameWorldZoduzoruzi
{
public:
    using cGameWorldZoduzoruzi::cGameWorldZoduzoruzi;

    void setup() override;
    bool remembersActors() const override { return false; }
    void tuneActorForDifficulty(Zelk::cActor* actor) override {}
    void dropLoot(const Zelk::vec3& position, int item, int count) override {}

protected:
    virtual int getVehicleID() const = 0; // as the player has chosen it for this mode

    void mountWeapon(const cActorWeaponPickup& pickup);
    void takeWeapon(const cActorWeaponPickup& pickup); // a tank keeps its own gun, and reloads that

private:
    void createPlayerVehicle() override;
    void createIngameMenu() override;
    void onKilledMission(eZombieType::Enum type) override {}
    void refreshMissionLabels() override {}
    void refreshResults(float dt) override {}
};
