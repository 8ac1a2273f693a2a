#pragma once

#include "game/level/objects/cActorCubicMesh.h"

#include <vector>

class cVehicleData;

/// A car on the garage's stand: the models of the one that is driven, without its physics. It wears what the player has
/// bought, and makes a little show of what is new.
class cActorGarageVehicle : public cActorCubicMesh
{
    CLASS_DECL2(cActorGarageVehicle, "cActorCubicMesh")

public:
    /// Fully tuned it wears the best armour, and no weapon unless it is a tank.
    explicit cActorGarageVehicle(bool fullTuning = false) : mFullTuning(fullTuning) {}

    // Before `create`.
    void setVehicleData(const cVehicleData* record);
    void setVehicleID(int id); // for levels: as the player has tuned it
    int getVehicleID() const { return mVehicleID; }

    void create(Zelk::cGameWorld* world) override;
    void destroy() override;
    void update(float dt) override;
    void setRenderNodeTransform() override;

    /// Catches up with the save game. Animated, armour comes after a moment, and the old weapon rises out of sight
    /// before the new one comes down.
    void applyTuning(bool animate);

    float getCarBottom() const; // of its tyres, against its origin
    // Null without one.
    const Zelk::cRenderNodeModel* getChassisModModel() const { return mChassisMod.get(); }
    const Zelk::cRenderNodeModel* getTurretModel() const { return mTurret.get(); }

private:
    void parseVehicleXml(const std::string& file);
    void refreshWheels();
    void refreshChassisMod();
    void createTurret();
    void refreshTurret();
    void raiseOldWeapon(float dt);
    void lowerNewWeapon(float dt);

    const cVehicleData* mRecord = nullptr;
    int mVehicleID = 0;
    bool mFullTuning;

    std::vector<Zelk::vec3> mConnectionPoints; // the upper ends of the springs
    std::vector<std::unique_ptr<Zelk::cRenderNodeModel>> mWheels;
    float mWheelRadius = 1.0f;
    float mSuspensionRestLength = 1.0f;

    std::unique_ptr<Zelk::cRenderNodeModel> mChassisMod;
    int mShownChassisLevel = -1;
    float mChassisDelay = -1.0f; // seconds until it changes

    std::unique_ptr<Zelk::cRenderNodeModel> mTurret;
    int mShownWeaponID = -1;
    int mShownWeaponLevel = -1;
    float mSwapTime = -1.0f;  // runs from 1 to 0
    float mTurretLift = 0.0f; // metres above its place
};
