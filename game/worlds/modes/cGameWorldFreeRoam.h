#pragma once

#include "game/worlds/gameplay/cGameWorldZoduzoruzi.h"

class cNodeTemplate_Actor;

/// A map of the story once that is over: no missions and no fuel, but harder blows. What is killed or picked up leaves
/// an echo and returns after a while, so the map never runs empty. The most kills of one run are remembered.
class cGameWorldFreeRoam : public cGameWorldZoduzoruzi
{
public:
    using cGameWorldZoduzoruzi::cGameWorldZoduzoruzi;

    void setup() override;
    void zombieDied(cActorZombie* zombie, bool squishedByVehicle, bool squished) override;
    bool ammoPickup(float amount, cActorAmmoCrate* crate) override;
    void tuneActorForDifficulty(Zelk::cActor* actor) override;

private:
    struct sZombieEcho
    {
        Zelk::vec3 position; // where it was first created
        float delay;         // seconds of play
        const cNodeTemplate_Actor* kind;
    };
    struct sNodeEcho
    {
        float delay;
        Zelk::weak_ptr<cActorAmmoCrate> crate; // it knows its place
        bool floats;
    };

    void updateIngame(float dt) override;
    bool keepRecord() override;
    void createBaseResults() override;
    void onKilledMission(eZombieType::Enum type) override {}
    void refreshMissionLabels() override {}

    void addZombieEcho(cActorZombie* zombie, float delay);
    void handleNodeEchoes(float dt);
    void handleZombieEchoes(float dt);
    void spawnZombieFromEcho(const cNodeTemplate_Actor* kind, const Zelk::vec3& position);

    std::vector<sNodeEcho> mNodeEchoes;
    std::vector<sZombieEcho> mZombieEchoes;
    Zelk::cLabel* mKillCountLabel = nullptr;
};
