#pragma once

#include "game/worlds/modes/cGameWorldArena.h"

class cStarsHint;

/// A race against the clock: kill half of the map's zombies, in a car that nothing can hurt. The time earns up to three
/// stars, and one star opens the next map.
class cGameWorldKillemall : public cGameWorldArena
{
public:
    using cGameWorldArena::cGameWorldArena;

    void setup() override;
    void restart() override;
    void zombieDied(cActorZombie* zombie, bool squishedByVehicle, bool squished) override;
    void weaponCrateDestroyed(cActorWeaponCrate* crate) override;
    void dropMoney(const Zelk::vec3& position, int amount, float spread) override {}

private:
    static constexpr int NO_MAP = -1;

    int getVehicleID() const override;
    void loadMap() override;
    void beginRace();
    void calculateZombieNum();
    void dayAnnouncement() override;

    void updateIngame(float dt) override;
    void checkGameOver() override;
    void updateLabels();

    void initZombieIndicator();
    void updateZombieIndicator();
    const Zelk::cActor* findNearestUnseenPrey() const; // null while a zombie is in view
    void createStarsHint();

    bool recordRace(int stars); // true for more stars or a better time than ever
    void createResultsTitle() override;
    void createBaseResults() override;
    void addTimes(float previousBest, bool newBest);
    void onRampageButtonPressed(Zelk::cButton* button);

    float mElapsedTime = 0.0f; // seconds
    int mZombiesLeft = 1;
    int mNextKillMap = NO_MAP; // that the results lead to

    // The HUD owns these.
    Zelk::cLabel* mTimeLabel = nullptr;
    Zelk::cLabel* mZombiesLeftLabel = nullptr;
    Zelk::cSprite* mZombieIndicator = nullptr; // shows the way to the last few
    cStarsHint* mStarsHint = nullptr;
};
