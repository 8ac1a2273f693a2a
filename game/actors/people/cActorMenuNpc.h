#pragma once

#include "game/level/objects/cActorDestroyable.h"

/// A figure that crosses the menu's backdrop on a straight line, and is gone at its end. Its maker turns it that way.
class cActorMenuNpc : public cActorDestroyable
{
    CLASS_DECL2(cActorMenuNpc, "cActorDestroyable")

public:
    // Before `create`.
    void setWanderParams(const Zelk::vec3& start, const Zelk::vec3& destination, float speed, float heightOffset);
    void setTextureVarianceOffset(float offset) { mTextureVarianceOffset = offset; }

    void create(Zelk::cGameWorld* world) override;
    void update(float dt) override;

private:
    Zelk::vec3 mWalkPosition; // on the line, whatever the ground does
    Zelk::vec3 mWalkDestination = {1.0f, 0.0f, 0.0f};
    float mWalkSpeed = 1.0f;             // metres a second
    float mHeightOffset = 0.0f;          // of its feet above the ground
    float mFootOffset = 0.0f;            // of its feet above its origin
    float mTextureVarianceOffset = 0.0f; // where its skin begins
};
