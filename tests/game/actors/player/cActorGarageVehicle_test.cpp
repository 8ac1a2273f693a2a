/*
 * Stands cars on show beside the driven buggy and compares them with it, then changes their tuning
 * while they stand there. SetUp takes a buggy with a machine gun out on the plain, and exhibit
 * adds further cars at the same z, set apart by x. The checks read the name of the geometry that a
 * node draws and its height in the world, so a swap of models is seen without looking at pictures.
 */
#include "game/actors/player/cActorGarageVehicle.h"

#include "game/actors/player/vehicleModels.h"
#include "tests/game/actors/player/ProvingGround.h"

class GarageVehicle : public ProvingGround
{
protected:
    void SetUp() override
    {
        boot();
        userData().unlockWeapon(eWeaponID::MachineGun);
        userData().setCurrentWeapon(eVehicleID::Buggy, eWeaponID::MachineGun);
        takeOut(eVehicleID::Buggy);
    }
    cActorGarageVehicle& exhibit(int id, bool fullTuning, float aside)
    {
        auto* shown = new cActorGarageVehicle(fullTuning);
        shown->setVehicleData(gameData().getVehicleByID(id));
        world().addActor(shown);
        shown->setPosition(PLAIN + vec3{aside, -shown->getCarBottom(), 0.0f});
        return *shown;
    }
    static std::string looks(const cRenderNodeModel* model) { return model ? model->getGeometry().getName() : ""; }
    static float heightOf(const cRenderNodeModel* model) { return (getWorldMatrix(model->getHandle()) * vec3()).y; }
};

#define EXPECT_LOOKS(model, name) EXPECT_NE(looks(model).find(name), std::string::npos) << looks(model)

TEST_F(GarageVehicle, StandsAsTheDrivenCarDoesOrFullyTuned)
{
    const cActorGarageVehicle &own = exhibit(eVehicleID::Buggy, false, 4.0f), &pickup = exhibit(PICKUP, true, -4.0f),
                              &tank = exhibit(eVehicleID::Tank, true, -8.0f);
    mGame->snapshot("garage");

    // The driven car rests on its springs and the shown one is placed by its bottom, so their
    // heights agree only within a tolerance.
    EXPECT_NEAR(own.getPosition().y, car().getPosition().y, 0.08f);
    EXPECT_NEAR(heightOf(own.getTurretModel()), heightOf(car().getTurretModel()), 0.08f);
    for (const char* hidden : {"muzzle_flash", "bulletpos"})
        EXPECT_EQ(h3dGetNodeFlags(own.getTurretModel()->findMesh(hidden)), cRenderNode::HIDDEN);
    EXPECT_LOOKS(own.getChassisModModel(), "mod0");
    EXPECT_LOOKS(pickup.getChassisModModel(), "mod4");
    EXPECT_EQ(pickup.getTurretModel(), nullptr);
    EXPECT_LOOKS(tank.getTurretModel(), "tank_turret_mk3");
}

TEST_F(GarageVehicle, NewArmourComesAfterAMomentAndANewWeaponFromAbove)
{
    cActorGarageVehicle& shown = exhibit(eVehicleID::Buggy, false, 4.0f);
    userData().setVehicleUpgradeLevel(eVehicleID::Buggy, eTuningType::Chassis, 3);
    shown.applyTuning(true);
    // The old armour must still be there after 0.4 s and the new one by 0.6 s, so the swap has to
    // fall between the two waits.
    mGame->wait(0.4f);
    EXPECT_LOOKS(shown.getChassisModModel(), "mod0");
    mGame->wait(0.2f);
    EXPECT_LOOKS(shown.getChassisModModel(), "mod2");

    const float mounted = heightOf(shown.getTurretModel());
    // Asks for the turret model on each call, since the model may be exchanged between two frames.
    // Heights count from where the old weapon sat before the upgrade.
    const auto lift = [&] { return heightOf(shown.getTurretModel()) - mounted; };
    userData().setWeaponUpgradeLevel(eWeaponID::MachineGun, 2);
    shown.applyTuning(true);
    ASSERT_TRUE(mGame->waitUntil([&] { return lift() > 8.0f; }, 1.5f));
    // The old weapon is still the one drawn beyond 8 units of lift; the new one is looked for only
    // once the lift is back to nearly nothing.
    EXPECT_LOOKS(shown.getTurretModel(), "mk1");
    ASSERT_TRUE(mGame->waitUntil([&] { return lift() < 0.001f; }, 2.0f));
    EXPECT_LOOKS(shown.getTurretModel(), "mk2");
}
