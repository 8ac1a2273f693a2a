#pragma once

#include "game/worlds/gameplay/cGameWorldZoduzoruzi.h"

/// A day of the story: it lasts as long as the fuel does, even when its missions are done. Once, on the second day or
/// later, the car is stopped for a hint about the arrows that lead to missions.
class cGameWorldStoryMode : public cGameWorldZoduzoruzi
{
public:
    using cGameWorldZoduzoruzi::cGameWorldZoduzoruzi;

    void setup() override;
    void update(float dt) override;

private:
    void updateIngame(float dt) override;
    void updateFuel(float dt);
    void createStopTutorial();
    static bool isListDone();
    void sayListDone();

    float mFuelConsumptionRate = 1.0f; // a second, while the engine pulls
    float mPlayTime = 0.0f;            // seconds
    bool mStopTutorialShown = false;   // on this device
    bool mListDoneSaid = false;
};
