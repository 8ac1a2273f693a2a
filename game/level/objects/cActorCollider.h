#pragma once

#include "game/level/objects/cActorDestroyable.h"

/// An invisible wall for those who walk. Its body pushes nothing, so cars pass; it takes no part in fights or scripts.
/// No level has one yet.
class cActorCollider : public cActorDestroyable
{
    CLASS_DECL2(cActorCollider, "cActorDestroyable")

public:
    cActorCollider();

    void create(Zelk::cGameWorld* world) override;
    void update(float dt) override;

    Zelk::vec3 getScaleMod() const { return mScaleMod; }
    void setScaleMod(const Zelk::vec3& factors) { mScaleMod = factors; } // the box follows at the next `create`

private:
    Zelk::vec3 mScaleMod = {1.0f, 1.0f, 1.0f}; // on the scale of box and model, not of the body
};
