#pragma once

#include "h3d-bgfx/hbResource.h"
#include "h3d-bgfx/hbScene.h"

namespace h3dBgfx
{

class MaterialResource;

/// A directional, point or spot light. A spot shines along its negative Z axis, but a directional light's negative Z
/// axis points to where the light comes from. Only what the light's volume touches is lit: a box for directional and
/// point lights, a pyramid for spots.
class LightNode final : public SceneNode
{
public:
    /// What the host sets. The distances are in world units.
    struct Params
    {
        int type = H3DLight::Directional;
        Vec3f radius = {100.0f, 100.0f, 100.0f};
        float fov = 90.0f; // degrees; the angle of a spot
        Vec3f color = {1.0f, 1.0f, 1.0f};
        float colorMultiplier = 1.0f;
        uint32_t lightingContext = 0; // shader contexts; 0: none
        uint32_t shadowContext = 0;
        int shadowMapCount = 0; // cascades, up to 4
        float shadowBias = 0.005f;
        float splitDistances[4] = {4.0f, 8.0f, 16.0f, 32.0f}; // where each cascade ends
        float depthExtension = 0.0f;  // how far beyond a cascade things still cast shadows into it
        int stabilise = 0;            // shadows don't flicker while the camera moves, but are coarser
        float stabiliseFactor = 0.8f; // half the size of a stable cascade per unit of split distance
        int boxVolume = 0;            // the volume is a box that hangs below the light, sized by the radius
    };

    /// Without a lighting context name the light has no shadow context either.
    LightNode(MaterialResource* material, const std::string& lightingContext, const std::string& shadowContext);
    ~LightNode() override;

    void setFlags(uint16_t flags, bool recursive) override;
    int getParamI(int param) override;
    void setParamI(int param, int value) override;
    float getParamF(int param, int component) override;
    void setParamF(int param, int component, float value) override;
    const char* getParamStr(int param) override;
    void setParamStr(int param, const char* value) override;
    BoundingBox getBBox() override { return _box; }
    void onUpdateTransform() override;
    void onAttach() override;
    void onDetach() override;

    const Params& getParams() const { return _params; }
    MaterialResource* getMaterial() const { return _material.get(); }

    // As of the last update
    const Frustum& getVolume() const { return _volume; }
    const Matrix4f& getViewMat() const { return _viewMat; }
    Vec3f getPosition() const { return _absTrans.getTranslation(); }
    Vec3f getDirection() const { return _direction; }   // the negative Z axis
    float getConeCosine() const { return _coneCosine; } // of the angle between a spot's axis and its edge

    /// The part of the picture that the volume covers; the whole picture is 0 to 1, y grows upwards.
    struct ScreenRect
    {
        float x = 0.0f, y = 0.0f, width = 1.0f, height = 1.0f;
    };
    ScreenRect calcScreenSpaceAABB(const Matrix4f& viewProjection) const;

private:
    int* findParamI(int param);
    float* findParamF(int param, int component);
    uint32_t* findContext(int param);

    SmartResPtr<MaterialResource> _material;
    Params _params;
    int _visibilityEntry = 0;

    Frustum _volume;
    BoundingBox _box; // around the volume
    Matrix4f _viewMat;
    Vec3f _direction;
    float _coneCosine = 0.0f;
};

} // namespace h3dBgfx
