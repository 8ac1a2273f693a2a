#pragma once

#include "game/actors/zombies/bosses/cActorZombieBossCharger.h"

class cSpawnRecipe;

/// She stands off and calls her children out of the ground, round after round. When she has none left she charges.
class cActorZombieBossMother : public cActorZombieBossCharger
{
    CLASS_DECL2(cActorZombieBossMother, "cActorZombieBossCharger")

public:
    cActorZombieBossMother();

    const std::string& getSpawnTemplate() const { return mSpawnTemplate; }
    void setSpawnTemplate(const std::string& name) { mSpawnTemplate = name; }
    int getChildLimit() const { return mChildLimit; }
    void setChildLimit(int count) { mChildLimit = count; }
    int getNumberOfSpawns() const { return mNumberOfSpawns; }
    void setNumberOfSpawns(int count) { mNumberOfSpawns = count; }

protected:
    void move(float dt) override;
    void attack() override; // a round

private:
    void spawnUnit(const cSpawnRecipe& recipe, const Zelk::vec3& point);

    std::string mSpawnTemplate;
    int mChildLimit = 0;     // of each round
    int mNumberOfSpawns = 0; // rounds left
};
