#pragma once

#include "game/worlds/modes/cGameWorldGuardDuty.h"

class cActorBaseGate;

/// Two chapters are sieges: the gate must stand, and the car last, until the countdown is over. The last siege ends the
/// story, and fades to black instead of showing results.
class cGameWorldBaseDefense : public cGameWorldGuardDuty
{
public:
    static bool isPlayedOn(int map);
    static bool isDueToday();

    explicit cGameWorldBaseDefense(cGameWorldZoduzoruziCallback* callback);

    void setup() override;
    void restart() override;

private:
    void setupUI() override;
    void createGateHpSlider();
    void dayAnnouncement() override;
    void findGateAndTurrets();
    float getGuardedHealth() const override;

    void updateIngame(float dt) override;
    void checkGameOver() override;
    void survive();
    bool endsStory() const; // once it is held
    void updateLabels();
    void fadeOutClock();
    void createBaseResults() override;

    const bool mFinale;
    const float mCountdownStart; // seconds
    float mCountdown;            // seconds

    Zelk::weak_ptr<cActorBaseGate> mGate;
    int mGateHpMax = 100;
    Zelk::cLabel* mTimeLabel = nullptr;
};
