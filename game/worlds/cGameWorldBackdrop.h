#pragma once

#include "game/worlds/cGameWorldHmap.h"
#include "game/worlds/cShaderClock.h"

namespace Zelk
{
class cRenderNodeCamera;
class cWidget;
} // namespace Zelk

/// A small scene that fills the screen behind the windows of a state: the camp, or the coast behind the menu.
class cGameWorldBackdrop : public cGameWorldHmap
{
public:
    ~cGameWorldBackdrop() override;

    void update(float dt) override;
    /// A file of the content has changed.
    virtual void reloadResource(const char* file);

    const Zelk::cRenderNodeCamera& getCamera() const { return *mCamera; }

protected:
    cGameWorldBackdrop(const char* levelFile, float fieldOfView, float viewRange); // loads, but creates nothing

    // Shadows reach only as far as the scene needs them. Metres.
    void setSunShadowRange(float range);
    void laySoftShadowsAround(const Zelk::vec3& center, float reach);

    std::unique_ptr<Zelk::cRenderNodeCamera> mCamera;
    Zelk::shared_ptr<Zelk::cWidget> mViewport;

private:
    cShaderClock mShaderClock;
};
