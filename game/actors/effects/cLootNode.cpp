/*
 * Takes a piece of loot from its throw to its end. `update` lets it fall, shows it, and runs down
 * two timers: one marks it as settled, the other tells the owner to drop it. `pullTowards` starts
 * from the rest position stored on settling, so it needs a settled piece.
 */
#include "game/actors/effects/cLootNode.h"

#include "game/actors/effects/scatter.h"
#include "game/worlds/cGameWorldHmap.h"

using namespace Zelk;

static constexpr float HOVER_HEIGHT = 0.5f, ARC_HEIGHT = 4.0f;            // metres
static constexpr float SHORTEST_SETTLING = 1.0f, LONGEST_SETTLING = 1.3f; // seconds
static constexpr float FLIGHT_TIME = 0.4f;                                // seconds

void cLootNode::create(cGameWorldHmap* world, eCollactableItem::Enum kind, const cRenderResModel& model, float lifetime,
                       const vec3& position, const vec3& velocity)
{
    mWorld = world;
    mKind = kind;
    mLifetime = lifetime;
    mPosition = position;
    mVelocity = velocity;
    mSettled = false;
    mSettleTimer = randomFloat(SHORTEST_SETTLING, LONGEST_SETTLING);

    // Without a node the piece still falls, settles and can be collected, only unseen.
    if (!world || !model.isLoaded())
        return;
    mRenderNode = std::make_unique<cRenderNodeModel>(world->mRenderWorld.get(), model);
    mRenderNode->setDynamicBatching(true);
}

bool cLootNode::update(float dt)
{
    if (mWorld && mWorld->mEditMode)
        return false;

    fall(dt);
    if (mRenderNode)
        mRenderNode->place(mPosition);

    mSettleTimer -= dt;
    // The exchange answers the old flag, so the rest position is stored once and later frames
    // leave it alone.
    if (mSettleTimer <= 0.0f && !std::exchange(mSettled, true))
        mRestPosition = mPosition;

    mLifetime -= dt;
    return mLifetime <= 0.0f;
}

void cLootNode::pullTowards(const vec3& target, float dt)
{
    // Computed from the rest position each time, so whatever `fall` did in between is overwritten.
    // At progress 0.5 the piece is 4 metres above the midpoint.
    mPosition = mix(mRestPosition, target, mFlightProgress) + Y_AXIS * (ARC_HEIGHT * std::sin(PI * mFlightProgress));
    // A slow frame must not take it past the car.
    mFlightProgress = moveTowards(mFlightProgress, 1.0f, dt / FLIGHT_TIME);
}

void cLootNode::fall(float dt)
{
    stepLootFlight(mPosition, mVelocity, dt);
    if (mWorld)
        landOnFloor(mPosition, mVelocity,
                    mWorld->getGroundHeight(mPosition.x, mPosition.y, mPosition.z) + HOVER_HEIGHT);
}
