#pragma once

#include "engine/core/vecmath.h"

#include <memory>

namespace Zelk
{
class cGameWorld;
class cRenderNodeModel;
} // namespace Zelk

/// The sign that bobs above a gun which needs ammunition.
class cAmmoSign
{
public:
    /// Signs that are seen together begin at different times of their bobbing. Seconds.
    explicit cAmmoSign(float time = 0.0f);
    ~cAmmoSign();

    void create(Zelk::cGameWorld& world); // hidden
    void destroy();
    void update(float dt, const Zelk::vec3& gunPosition, bool shown); // only between those two

private:
    std::unique_ptr<Zelk::cRenderNodeModel> mModel;
    float mTime;
};
