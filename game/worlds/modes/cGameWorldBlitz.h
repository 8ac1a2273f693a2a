#pragma once

#include "game/worlds/gameplay/cGameWorldZoduzoruzi.h"

/// One minute for as many kills as can be had; nothing but the clock ends it. No menu leads here.
class cGameWorldBlitz : public cGameWorldZoduzoruzi
{
public:
    using cGameWorldZoduzoruzi::cGameWorldZoduzoruzi;

    void update(float dt) override;

private:
    void updateIngame(float dt) override;
    void checkGameOver() override;
    void updateLabels();

    float mTimeLeft = 60.0f; // seconds
    Zelk::cLabel* mTimeLabel = nullptr;
    Zelk::cLabel* mKillsLabel = nullptr;
};
