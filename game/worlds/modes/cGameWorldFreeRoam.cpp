/*
 * Keeps a map populated by remembering what was killed or picked up and bringing it back after a
 * delay. zombieDied() and ammoPickup() add echoes to two lists; updateIngame() lets their time run
 * and hands those that are due to a respawn. Crates come back as the same object, zombies are made
 * afresh from their template. The kill count goes into the record when the results are built.
 */
#include "game/worlds/modes/cGameWorldFreeRoam.h"

#include "engine/core/scalar.h"
#include "game/actors/pickups/cActorAmmoCrate.h"
#include "game/actors/zombies/cActorZombie.h"
#include "game/actors/zombies/cSpawnRecipe.h"
#include "game/app/hud/banners.h"
#include "game/app/hud/resultRows.h"
#include "game/app/widgets/animations.h"
#include "game/data/records/cGameData.h"
#include "game/data/save/cUserData.h"

using namespace Zelk;

static constexpr float ECHO_DELAY = 120.0f; // seconds

/// Lets time pass for the echoes, and takes out those that are due, the oldest first.
template <class Echo>
static std::vector<Echo> takeDue(std::vector<Echo>& echoes, float dt)
{
    std::vector<Echo> due;
    for (Echo& echo : echoes)
    {
        echo.delay -= dt;
        if (echo.delay < 0.0f)
            due.push_back(echo);
    }
    // The same test as above, so exactly the echoes that were copied are dropped. As the caller
    // walks a copy, whatever it spawns may add new echoes to the list without upsetting the loop.
    std::erase_if(echoes, [](const Echo& echo) { return echo.delay < 0.0f; });
    return due;
}

void cGameWorldFreeRoam::setup()
{
    cGameWorldZoduzoruzi::setup();
    createGauge(eGauge::AmmoOnly);
    mKillCountLabel = addZombieCounter(mHudRoot.get(), "ZOMBIE KILLS", ANCHOR_LEFT);
}

void cGameWorldFreeRoam::zombieDied(cActorZombie* zombie, bool squishedByVehicle, bool squished)
{
    cGameWorldZoduzoruzi::zombieDied(zombie, squishedByVehicle, squished);
    mKillCountLabel->setText(formatText("%d", mKillCounter));
    addZombieEcho(zombie, ECHO_DELAY);
}

bool cGameWorldFreeRoam::ammoPickup(float amount, cActorAmmoCrate* crate)
{
    cGameWorldZoduzoruzi::ammoPickup(amount, crate);
    if (crate)
    {
        // The floating state must be read before the next line clears it, or the crate would come
        // back unable to float.
        mNodeEchoes.push_back({ECHO_DELAY, crate, crate->getFloats()});
        crate->setFloats(false); // or water would lift it while it waits
    }
    return false;
}

void cGameWorldFreeRoam::tuneActorForDifficulty(cActor* actor)
{
    const cMapData* map = userData().getCurrentMapData();
    if (!map)
        return;
    // A factor of 1.5 becomes 1.5 + 0.5 = 2, while 1 stays 1.
    const float damage =
        map->mZombieDamageMod + (map->mZombieDamageMod - 1.0f); // what the map adds to a blow counts twice
    scaleZombie(actor, map->mZombieHpMod, damage, map->getZombieCoinsWorthMul());
}

void cGameWorldFreeRoam::updateIngame(float dt)
{
    cGameWorldZoduzoruzi::updateIngame(dt);
    handleNodeEchoes(dt);
    handleZombieEchoes(dt);
    updateGauge(dt);
}

bool cGameWorldFreeRoam::keepRecord()
{
    return userData().setFreeroamResults(userData().getCurrentMap(), mKillCounter);
}

void cGameWorldFreeRoam::createBaseResults()
{
    constexpr float DELAY = 2.0f, FADE_TIME = 0.2f, PULSE_TIME = 0.25f; // seconds

    const bool newBest = keepRecord();
    cGameWorldZoduzoruzi::createBaseResults(); // saves the record, too
    if (!newBest)
        return;

    cLabel* label = addLabel(mResultsRoot.get(), "NEW BEST!", FONT_TEXT,
                             {.at = {70.0f, RESULTS_ROW_Y[0]}, .z = RESULTS_TEXT_Z, .color = {1.0f, 0.95f, 0.0f}});
    fadeIn(label, DELAY, FADE_TIME);
    label->runAction(new cGuiRepeatForever(new cGuiSequence({scaleTo(PULSE_TIME, 1.0f), scaleTo(PULSE_TIME, 0.8f)})));
}

// --- echoes ---------------------------------------------------------------------------------------------------------

void cGameWorldFreeRoam::addZombieEcho(cActorZombie* zombie, float delay)
{
    // The home is stored, not the place of death, so a zombie lured far away does not come back
    // where it fell.
    if (zombie)
        mZombieEchoes.push_back({zombie->getHomePosition(), delay, zombie->getNodeTemplate()});
}

void cGameWorldFreeRoam::handleNodeEchoes(float dt)
{
    for (const sNodeEcho& echo : takeDue(mNodeEchoes, dt))
        if (echo.crate)
        {
            // The crate is held weakly: if it has been destroyed in the meantime, its echo lapses
            // without effect.
            echo.crate->respawn();
            echo.crate->setFloats(echo.floats);
        }
}

void cGameWorldFreeRoam::handleZombieEchoes(float dt)
{
    for (const sZombieEcho& echo : takeDue(mZombieEchoes, dt))
        spawnZombieFromEcho(echo.kind, echo.position);
}

void cGameWorldFreeRoam::spawnZombieFromEcho(const cNodeTemplate_Actor* kind, const vec3& position)
{
    const cSpawnRecipe recipe(kind);
    // Lifted by half the radius, so a radius of 1 m puts it 0.5 m above the stored point.
    const shared_ptr<cActor> actor = recipe.make(position + Y_AXIS * (0.5f * recipe.getRadius()));
    if (auto* zombie = dynamic_cast<cActorZombie*>(actor.get()))
    {
        zombie->setNodeTemplate(kind);    // for its next echo
        zombie->riseFromGroundAtCreate(); // the player may be looking
    }
    // Comes last, so that the zombie has its template and its way of appearing before the world
    // gets it.
    recipe.release(actor.get(), this);
}
