#pragma once

#include "engine/core/cSingleton.h"
#include "engine/core/cSmartPtr.h"
#include "engine/core/vecmath.h"
#include "engine/render/cRenderResMaterial.h"

#include <bgfx/bgfx.h>

#include <array>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace Zelk
{
class cRenderNodeCamera;
}

/// Soft shadows and stains on the ground, without a shadow map. Both are rectangles from one atlas of soft shapes.
/// Shadows are drawn every frame into a small picture of the ground in view, the lightmap, which the terrain's shaders
/// read; decals are drawn into the scene itself. The pipeline asks for both, so this singleton must exist before one is
/// loaded. Main thread only.
///
///     mShadow = lightmapper.createProjectedRect(lightmapper.mShadowCasters, "crate");
///     lightmapper.updateShadowCaster(mShadow, matrix, 1.0f); // when the owner has moved
///     lightmapper.destroyProjectedRect(lightmapper.mShadowCasters, mShadow);
///
/// An index belongs to its list and holds until it is destroyed. An unknown template gives `NONE`, which every call
/// ignores. Points on the ground are `vec2`s of the world's x and z.
class cLightmapper : public Zelk::cWeakPtrBase
{
public:
    static constexpr int NONE = -1;

    struct sProjectedRect
    {
        bool isFree() const { return templateIndex == NONE; }

        Zelk::vec2 position; // the owner's
        Zelk::vec2 firstAxis = {1.0f, 0.0f};
        Zelk::vec2 secondAxis = {0.0f, 1.0f};
        float height = 0.0f; // of a decal
        float strength = 1.0f;
        uint32_t value = 0xffffffff; // a decal's colour: 0xBBGGRR

        // From the template.
        bool useOrientation = true;
        Zelk::vec2 halfSize;
        Zelk::vec2 offset;   // of the centre, along the axes
        float radius = 0.0f; // around the position, before the axes scale it
        std::array<Zelk::vec2, 4> texCoords;
        int templateIndex = NONE;
    };
    using tRects = std::vector<sProjectedRect>;

    /// A round patch that takes shadows away.
    struct sLight
    {
        bool enabled = false;
        Zelk::vec3 position;
        float intensity = 1.0f;
        float radius = 0.0f;
        Zelk::vec3 color;
    };

    cLightmapper();
    ~cLightmapper() override;
    cLightmapper(const cLightmapper&) = delete;
    cLightmapper& operator=(const cLightmapper&) = delete;

    /// "DrawTerrainLightmap" and "DrawTerrainDecal"; the constructor does it. Without a lightmapper they draw nothing.
    static void registerCommands();

    int createProjectedRect(tRects& list, std::string_view templateName);
    int createDecal(std::string_view templateName, uint32_t color); // in `mDecals`; 0xBBGGRR
    void destroyProjectedRect(tRects& list, int index);

    /// The shadow follows the owner's matrix of 16 floats, its scale too.
    void updateShadowCaster(int index, const float* matrix, float strength);
    void updateDecal(int index, const Zelk::vec3& position, const Zelk::vec3& direction, float strength);

    /// Many shadows of one shape that never move.
    int createShadowCasterGroup(std::string_view templateName, std::span<const Zelk::vec2> positions);
    void destroyShadowCasterGroup(int index);

    /// Lays the lightmap over the ground that the camera sees.
    void update(const Zelk::cRenderNodeCamera& camera);
    /// Over the points under the screen's corners: top right, top left, bottom right, bottom left.
    void update(const std::array<Zelk::vec2, 4>& points);

    /// A point's place in the lightmap is the product of (x, z, 1, 0) with each of these.
    const std::array<Zelk::vec4, 2>& getTransform() const { return mTransform; }
    size_t getShadowCasterGroupCount() const { return mGroups.size(); } // with the free ones

    tRects mShadowCasters;
    tRects mDecals;
    std::vector<sLight> mLights;
    /// Of all shadows: they must be darker where no shadow map helps them.
    static inline float mStrengthMultiplier = 1.0f;

private:
    /// A shape in the atlas.
    struct sSlot
    {
        std::string name;
        Zelk::vec2 from, to; // texture coordinates
    };
    struct sCasterTemplate
    {
        std::string name;
        int slot = NONE;
        Zelk::vec2 size;   // metres
        Zelk::vec2 offset; // metres
        int rotation = 0;  // quarter turns of the shape
        bool flipU = false;
        bool useOrientation = true; // turns with its owner
    };
    /// A part of the ground, along the world's axes.
    struct sArea
    {
        static sArea around(std::span<const Zelk::vec2> points);
        bool touches(const sArea& other) const;

        Zelk::vec2 center, halfExtent;
    };
    struct sShadowCasterGroup
    {
        sProjectedRect shape;
        sArea area;
        std::vector<Zelk::vec2> positions; // none: the group is free
    };

    void loadSlots();
    void loadTemplates();
    int getSlotID(std::string_view name) const;
    sProjectedRect makeRect(std::string_view templateName) const; // a free one for an unknown name
    void updateFromTemplate(sProjectedRect& rect) const;

    // In cLightmapper_drawing.cpp.
    void createBgfxResources();
    void onDeviceReset(bool before);
    void drawLightmap(bgfx::ViewId view) const;
    void drawShadowCasters(bgfx::ViewId view) const;
    void drawShadowCasterGroup(bgfx::ViewId view, const sShadowCasterGroup& group) const;
    void drawLights(bgfx::ViewId view) const;
    void drawDecals(bgfx::ViewId view) const;

    std::vector<sSlot> mSlots;
    std::vector<sCasterTemplate> mTemplates;
    std::vector<sShadowCasterGroup> mGroups;

    sArea mWindow; // around the ground in view
    std::array<Zelk::vec4, 2> mTransform;

    Zelk::cRenderResMaterial mCasterMaterial{"lightmapGen.material"};
    Zelk::cRenderResMaterial mDecalMaterial{"levels/materials/decal.material"};
    bgfx::UniformHandle mTransformUniform = BGFX_INVALID_HANDLE;
};
