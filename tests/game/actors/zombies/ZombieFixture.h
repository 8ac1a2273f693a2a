#pragma once

#include "engine/render/cRenderNodeModel.h"
#include "game/actors/zombies/cActorZombie.h"
#include "game/level/objects/meshes.h"
#include "tests/support/GameFixture.h"

/// A run in which nobody sleeps, the car's gun is empty, and zombies are as their templates say.
class ZombieFixture : public GameFixture
{
protected:
    using eAiState = cActorZombie::eAiState;

    void enter(const char* level = "graveyard")
    {
        map().mVirtualization = false;
        map().mZombieHpMod = map().mZombieDamageMod = 1.0f;
        play(level);
        car().dropAmmo();
        car().setHealth(100000);
        mGame->wait(0.5f); // it settles on its wheels
    }
    void begin()
    {
        enter();
        start();
    }

    /// Facing -Z, where the car is.
    template <class Zombie = cActorZombie>
    Zombie* add(const std::string& kind, float x, float z)
    {
        Zombie* zombie = spawn<Zombie>(("zombie_" + kind).c_str(), {x, 0.0f, z});
        zombie->setOrientation({});
        return zombie;
    }
    void hurt(cActorDestroyable* victim, int damage) { victim->addDamage(damage, {}, nullptr, 0); }
    int carDamage() const { return car().getMaxHealth() - car().getHealth(); }
    /// The cosine of a limb's tilt, or that of the whole: 1 is upright.
    static float upright(const cActorMesh& figure, const char* limb = nullptr)
    {
        auto* model = static_cast<cRenderNodeModel*>(figure.getEditorRenderNode());
        return getWorldMatrix(limb ? model->findMesh(limb) : model->getHandle()).m[5];
    }
    void moveCar(float x, float z) { car().setMatrix({x, car().GetPosition().y, z}, {}); }

    /// Holds it at a speed along +Z for one frame.
    void rollAt(float speed)
    {
        car().wakeUp();
        car().getBone()->setLinearVelocity({0.0f, 0.0f, speed});
        mGame->frame();
    }
};
