#pragma once

#include "game/actors/zombies/cActorZombie.h"

/// A bystander. He walks like a zombie but hunts nobody: he stands about, and strolls within a box around the spot
/// where he was put.
class cActorNpc : public cActorZombie
{
    CLASS_DECL2(cActorNpc, "cActorZombie")

public:
    cActorNpc();

    void setPosition(const Zelk::vec3& position) override; // before he is in a world it moves the box, too
    void showWanderArea();                                 // for debugging; until he leaves the world

protected:
    void updateIdle(float dt) override;
    void updateWander(float dt) override;

private:
    Zelk::vec3 mWanderAreaScale = {1.0f, 1.0f, 1.0f}; // the box's size in metres
    Zelk::vec3 mWanderCentre;
    Zelk::vec3 mWanderTarget;
};
