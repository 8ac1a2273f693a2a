#pragma once

#include "game/level/objects/cActorDestroyable.h"

/// A door or a lift: it slides from where the level put it by an offset, and at the next call back. While the player's
/// car touches it, it holds still.
class cActorMovingMesh : public cActorDestroyable
{
    CLASS_DECL2(cActorMovingMesh, "cActorDestroyable")

public:
    void create(Zelk::cGameWorld* world) override;
    void destroy() override;
    void update(float dt) override;
    void handleHit(cCollisionInfo& info, Zelk::cActor* other) override;
    void setPosition(const Zelk::vec3& position) override; // in the editor the path goes along

    void startMoving(); // the script's action: the other way than last time, from where it is

    Zelk::vec3 getMoveBy() const { return mMoveBy; }
    void setMoveBy(const Zelk::vec3& offset) { mMoveBy = offset; } // before the first `create`
    float getMoveTime() const { return mMoveTime; }
    void setMoveTime(float seconds) { mMoveTime = seconds; }

private:
    void beginPathHere();
    void slide(float dt);

    void createDebugRender();
    void updateDebugRender();

    Zelk::vec3 mMoveBy = {1.0f, 0.0f, 0.0f};
    float mMoveTime = 2.0f; // seconds, one way

    Zelk::vec3 mStartPoint, mEndPoint;
    float mElapsed = 0.0f; // seconds from the start point
    bool mMoving = false;
    bool mForward = false;
    bool mBlocked = false; // since the last update

    std::unique_ptr<Zelk::cRenderNodeModel> mPathIcon; // for the editor
};
