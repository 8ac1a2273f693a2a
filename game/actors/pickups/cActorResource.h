#pragma once

#include "engine/world/cActorMesh.h"
#include "game/data/records/eCollactableItem.h"

class cGameWorldHmap;

/// A coin or a ration as an actor of its own: it is tossed, falls to the ground, and after a second tells whoever made
/// it that its time is over. Levels don't know this class, and a run's loot is made of the lighter `cLootNode`s.
class cActorResource : public Zelk::cActorMesh
{
public:
    /// Before `create`. Only money, water, food and medicine have a model.
    void setResourceKind(eCollactableItem::Enum kind) { mResourceKind = kind; }
    void setVelocity(const Zelk::vec3& velocity) { mVelocity = velocity; }

    void create(Zelk::cGameWorld* world) override;
    void update(float dt) override;

    bool isExpired() const { return mLife <= 0.0f; }

private:
    eCollactableItem::Enum mResourceKind = eCollactableItem::Food;
    const cGameWorldHmap* mLand = nullptr; // null: it falls for ever
    Zelk::vec3 mVelocity;
    float mLife = 1.0f; // seconds left
};
