#pragma once

#include "engine/render/cRenderNodeModel.h"
#include "game/data/records/eCollactableItem.h"

#include <memory>

class cGameWorldHmap;

/// One piece of loot. It pops up, falls and hovers over the ground until its time is over. Once it has settled, the
/// world may pull it to the car and collect it.
class cLootNode
{
public:
    /// Without a world it is not seen, and meets no ground.
    void create(cGameWorldHmap* world, eCollactableItem::Enum kind, const Zelk::cRenderResModel& model, float lifetime,
                const Zelk::vec3& position, const Zelk::vec3& velocity);
    bool update(float dt); // true when its time is over

    eCollactableItem::Enum getKind() const { return mKind; }
    const Zelk::vec3& getPosition() const { return mPosition; }
    bool isSettled() const { return mSettled; } // a good second after it appeared, wherever it was then

    /// One step along an arc from where it settled to a target that may move.
    void pullTowards(const Zelk::vec3& target, float dt);
    void collect() { mLifetime = 0.0f; }

private:
    void fall(float dt);

    cGameWorldHmap* mWorld = nullptr;
    std::unique_ptr<Zelk::cRenderNodeModel> mRenderNode;
    eCollactableItem::Enum mKind = eCollactableItem::Money;
    float mLifetime = 0.0f; // seconds left
    Zelk::vec3 mPosition, mVelocity;

    float mSettleTimer = 0.0f; // seconds left
    bool mSettled = false;
    Zelk::vec3 mRestPosition;
    float mFlightProgress = 0.0f; // 0 to 1
};
