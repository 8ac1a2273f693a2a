#pragma once

#include "game/level/objects/cActorDestroyable.h"

/// A box of loot. Any bump near the player breaks it, and so does any blast; the world then spills what it holds.
/// Scripts never hear of its end.
class cActorDestroyableContainer : public cActorDestroyable
{
    CLASS_DECL2(cActorDestroyableContainer, "cActorDestroyable")

public:
    static constexpr int ANY = -1; // what the missions ask for, or else what chance gives

    cActorDestroyableContainer();

    void create(Zelk::cGameWorld* world) override;
    void handleHit(cCollisionInfo& info, Zelk::cActor* other) override;
    void inExplosionArea(const Zelk::vec3& center, float radius, float distance, float force, int damage,
                         bool spin) override;
    void imDestroyed() override;

    int getResourceType() const { return mResourceType; }
    void setResourceType(int type) { mResourceType = type; }
    int getResourceCount() const { return mResourceCount; }
    void setResourceCount(int count) { mResourceCount = count; }
    int getContainerSize() const { return mContainerSize; }
    void setContainerSize(int size) { mContainerSize = size; }

private:
    void burst();

    int mResourceType = ANY; // or an `eCollactableItem`
    int mResourceCount = 3;
    int mContainerSize = 0; // small; all else is large
};
