#pragma once

#include "engine/render/cRenderNodeModel.h"
#include "engine/world/cActor.h"
#include "engine/world/cActorEvent.h"

class cActorRescueNpc;
class cActorVehicle;
class cGameWorldZoduzoruzi;

/// A hiding place with a circle on the ground: red while a zombie is in it, green when it is clear. A car in the green
/// circle calls the survivor out. He is rescued when he reaches it, and runs back if zombies come or the car leaves.
class cActorRescue : public Zelk::cActor
{
    CLASS_DECL2(cActorRescue, "cActor")

public:
    void create(Zelk::cGameWorld* world) override;
    void destroy() override;
    void update(float dt) override;

    void setPosition(const Zelk::vec3& position) override; // where he comes out
    void setOrientation(const Zelk::quat& orientation) override {}
    void setScale(float scale) override; // of the circle's picture only
    bool hasRenderNode(const Zelk::cRenderNode* node) const override { return node && node == mAreaNode.get(); }

    Zelk::cActorEvent mRescuedEvent;

private:
    Zelk::vec3 getCircleCenter() const { return mPosition + mCircleOffset; }
    void placeCircle();
    void tintCircle(bool danger, float dt);

    bool areZombiesNear(const cGameWorldZoduzoruzi& run) const;
    void callOut(cGameWorldZoduzoruzi& run, cActorVehicle* car);
    void sendHome();
    void checkArrival();

    std::string mNpcTemplate = "rescue_npc";
    Zelk::vec3 mCircleOffset;

    Zelk::weak_ptr<cActorRescueNpc> mNpc; // while he is out
    bool mDone = false;

    std::unique_ptr<Zelk::cRenderNodeModel> mAreaNode;
    Zelk::cRenderResMaterial mAreaMaterial;
    float mRed = 1.0f, mGreen = 0.0f;
};
