#pragma once

#include "engine/world/cActorMesh.h"

/// Plays its sound once whenever the script says so. Only the editor shows its model.
class cActorSoundSource : public Zelk::cActorMesh
{
    CLASS_DECL2(cActorSoundSource, "cActorMesh")

public:
    void create(Zelk::cGameWorld* world) override;

    void activate(); // the script's action

private:
    bool m2D = true; // in the player's ear; otherwise at the actor's place
    std::string mSoundFile;
    float mVolume = 1.0f;
};
