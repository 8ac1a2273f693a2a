#pragma once

#include "engine/render/cRenderResGeometry.h"

#include <memory>

namespace Zelk
{
class cRenderNodeModel;
class cRenderWorld;
} // namespace Zelk

/// How a brush's weight falls towards its rim.
namespace eHeightmapBrush
{
enum Enum
{
    Smooth = 0,
    Linear = 1,
    Round = 2,
    Sharp = 3,
};
}

/// The round brush of the terrain's editor, with a disc that shows its size.
class cHeightmapBrush
{
public:
    explicit cHeightmapBrush(Zelk::cRenderWorld* world);
    ~cHeightmapBrush();

    void setType(eHeightmapBrush::Enum profile) { mProfile = profile; }
    void setFalloff(float falloff);
    void setRadius(float radius);
    float getRadius() const { return mRadius; }
    Zelk::cRenderNodeModel& getPreview() const { return *mPreview; }

    /// The weight, from 0 to 1, so many metres to either side of the middle.
    float get(float distance) const;

private:
    void createRenderModel(Zelk::cRenderWorld* world);
    void refreshRenderModel();

    eHeightmapBrush::Enum mProfile = eHeightmapBrush::Smooth;
    float mFalloff = 0.8f; // the outer share of the radius, over which the weight falls
    float mRadius = 16.0f; // metres
    Zelk::cRenderResGeometry mDisc{"brush_geom"};
    std::unique_ptr<Zelk::cRenderNodeModel> mPreview;
};
