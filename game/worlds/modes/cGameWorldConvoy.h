#pragma once

#include "game/worlds/modes/cGameWorldGuardDuty.h"

class cActorConvoyTurret;
class cActorPuller;

/// Two trucks and the player's car between them roll along the level's waypoints by themselves, while the player aims
/// the leader's gun with the stick. All three share one health. The level's script says when they are through; a convoy
/// that is lost comes back stronger.
class cGameWorldConvoy : public cGameWorldGuardDuty
{
public:
    static bool isDueToday(); // a convoy mission is active

    explicit cGameWorldConvoy(cGameWorldZoduzoruziCallback* callback);
    ~cGameWorldConvoy() override;

    void setup() override;
    void restart() override;
    void update(float dt) override;
    void physicsUpdate(float dt) override;

    void vehicleDamaged(int damage) override;
    void dropLoot(const Zelk::vec3& position, int item, int count) override {}
    void dropMoney(const Zelk::vec3& position, int amount, float spread) override {}

    /// Aims the gun at the ground under a point of the window.
    void targetPicking(Zelk::sGuiVec2 point);

private:
    /// The point of the route, some way ahead, that a vehicle makes for.
    struct sNavigationInfo
    {
        size_t waypoint = 0;   // at which its stretch begins
        float progress = 0.0f; // along that, 0 to 1
        Zelk::vec3 target;
    };
    struct sConvoyVehicleInfo
    {
        void keepGap(float distance, float dt);

        cActorVehicle* vehicle;
        float gap;          // metres to keep from the middle of the one ahead
        float speed = 0.0f; // of its puller's lead, metres a second
        sNavigationInfo navigation = {};
    };

    void createConvoyHpSlider();
    void formUp();
    void initConvoyNavigation();
    void createConvoy();
    cActorVehicle* addTruck(int id);
    void mountTurret(cActorVehicle* truck);
    void createPullers();
    void destroyPullers();
    void dayAnnouncement() override;

    void convoyNavigate() {} // the convoy as a whole has no way of its own: each vehicle finds one
    void convoyNavigate(sNavigationInfo& navigation, const Zelk::vec3& position);

    void createControls() override;
    void touchBegan(int id, float x, float y) override;
    void updateControls(bool pressed, Zelk::sGuiVec2 position, int id) override;
    void updateControls(float dt) override {}
    void aimTurret();

    float getGuardedHealth() const override { return float(mConvoyHp) / float(mConvoyHpMax); }
    void updateIngame(float dt) override;
    void complete();
    void checkGameOver() override;
    void blowUpConvoy();

    std::vector<Zelk::vec3> mRoutePoints;
    std::vector<sConvoyVehicleInfo> mConvoyVehicles;     // the leader first
    std::vector<std::unique_ptr<cActorPuller>> mPullers; // one for each, until they blow up
    cActorConvoyTurret* mTurret = nullptr;               // the actors' list owns it
    float mConvoyTime = 0.0f;                            // seconds under way
    bool mArrived = false;                               // at the end of the route, which wins nothing

    int mConvoyHp = 600;
    int mConvoyHpMax = 600;
    bool mCompleted = false;
};
