#pragma once

#include "game/worlds/cGameWorldBackdrop.h"

/// What is seen behind the main menu: a stretch of coast before a fixed camera. Every so often a file of zombies
/// shuffles across, with one human who flees from them or, now and then, follows them.
class cGameWorldMenu : public cGameWorldBackdrop
{
public:
    cGameWorldMenu();
    ~cGameWorldMenu() override;

    void update(float dt) override;

private:
    void sendWalkers();

    int mWaveCount = 0;      // files sent so far
    float mWaveTimer = 0.0f; // seconds until the next
    float mGroanTimer;       // seconds until the next groan
};
