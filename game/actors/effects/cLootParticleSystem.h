#pragma once

#include "game/actors/effects/cLootNode.h"

#include <span>
#include <vector>

/// One drop of loot: throws pieces of one kind up from a point, one after another, and keeps them until they are
/// collected or their time is over. The gameplay world updates it, and deletes it when it has finished.
class cLootParticleSystem
{
public:
    cLootParticleSystem(const std::string& modelName, cGameWorldHmap* world, eCollactableItem::Enum kind);

    /// The first comes with the next update, and never more than one with each. `velocityScale` is the most that a
    /// piece gets along each axis.
    void startEmitting(int count, const Zelk::vec3& origin, float interval, const Zelk::vec3& velocityScale);
    void update(float dt);
    bool finished() const { return mRemaining <= 0 && mNodes.empty(); }
    void cleanup();

    std::span<cLootNode> getNodes() { return mNodes; } // oldest first, until the next update

private:
    void emit();

    Zelk::cRenderResModel mModel;
    cGameWorldHmap* const mWorld;
    const eCollactableItem::Enum mKind;
    std::vector<cLootNode> mNodes;

    int mRemaining = 0;     // yet to be thrown
    float mInterval = 0.5f; // seconds
    float mTimer = 0.5f;    // seconds until the next
    Zelk::vec3 mOrigin;
    Zelk::vec3 mVelocityScale = {1.0f, 1.0f, 1.0f};
};
