/*
 * Shows a model above a gun and lets it bob on a sine wave. It has to be created before the first
 * update and can't be updated once destroyed.
 */
#include "game/actors/player/cAmmoSign.h"

#include "engine/core/scalar.h"
#include "engine/render/cRenderNodeModel.h"
#include "engine/world/cGameWorld.h"

using namespace Zelk;

static constexpr float HEIGHT = 3.0f, BOB_HEIGHT = 0.3f; // metres
static constexpr float BOB_RATE = 4.5f;                  // radians a second
static constexpr float SCALE = 1.5f;

cAmmoSign::cAmmoSign(float time) : mTime(time) {}
cAmmoSign::~cAmmoSign() = default;

void cAmmoSign::create(cGameWorld& world)
{
    mModel = std::make_unique<cRenderNodeModel>(world.mRenderWorld.get(), "models/Resources/ammo.h3d", 0);
    mModel->show(false);
}

void cAmmoSign::destroy()
{
    mModel.reset();
}

void cAmmoSign::update(float dt, const vec3& gunPosition, bool shown)
{
    mModel->show(shown);
    if (!shown)
        return;
    // Time stands still while the sign is hidden, so the bobbing resumes where it stopped.
    mTime += dt;
    // The height swings between 2.7 and 3.3 metres, about once in 1.4 seconds.
    mModel->place(gunPosition + Y_AXIS * (HEIGHT + BOB_HEIGHT * std::sin(BOB_RATE * mTime)), {}, SCALE);
}
