#pragma once

#include "engine/core/cSmartPtr.h"
#include "engine/gui/guimath.h"

#include <cstdint>

namespace PyroParticles
{
class CPyroParticleEmitter;
namespace PyroGraphics
{
class IDevice;
}
} // namespace PyroParticles

namespace Zelk
{

class cGuiMaterial;
class cImage;

namespace eGuiTransform
{
enum Enum
{
    Model = 0,
    Projection = 1,
};
}

namespace eGuiPrimitive
{
enum Enum
{
    Points = 0,
    Lines = 1,
    LineStrip = 2,
    Triangles = 3,
    Quads = 4, // corners bottom-left, bottom-right, top-left, top-right
};
}

/// What a vertex of a primitive holds, in this order.
namespace eGuiVertexFormat
{
enum Enum
{
    Position = 2,   // two floats
    Color = 4,      // four bytes: red, green, blue, alpha; white when left out
    Texcoord0 = 8,  // two floats
    Texcoord1 = 16, // two floats
};
}

namespace eGuiRendererFlag
{
enum Enum
{
    DrawNothing = 1,
    Hide3D = 2, // 3D viewports only clear the screen
};
}

/// A rectangle of an image: two opposite corners with their texture coordinates. Positions grow upward, images
/// downward.
struct sGuiRenderQuad
{
    float x0 = 0.0f, y0 = 0.0f, s0 = 0.0f, t0 = 0.0f;
    float x1 = 0.0f, y1 = 0.0f, s1 = 0.0f, t1 = 0.0f;
};

/// Vertex of a coloured part of an image, for primitives.
struct sGuiVertex
{
    static constexpr uint32_t FORMAT =
        eGuiVertexFormat::Position | eGuiVertexFormat::Color | eGuiVertexFormat::Texcoord0;

    float x = 0.0f, y = 0.0f;
    uint32_t color = 0; // red in the low byte, alpha in the high one
    float s = 0.0f, t = 0.0f;
};

struct sGuiRendererStat
{
    uint32_t mDrawCount = 0; // submissions since the frame began
};

/// Draws the GUI. Widgets hand it quads of images, coloured primitives, transforms, opacity and a clipping rectangle.
///
/// Quads that follow each other with the same material and texture become one submission.
class cGuiRenderer
{
public:
    virtual ~cGuiRenderer() = default;

    // Not loaded yet.
    virtual cImage* createImage(const char* name) = 0;
    virtual cGuiMaterial* createMaterial(const char* name) = 0;

    /// Starts a frame: its place in the window in pixels, and its size in GUI units.
    virtual void begin(const sGuiRectanglei& viewport, const sGuiVec2& size) = 0;
    virtual void end() = 0;

    /// Sets the view up again after something else was drawn through it.
    virtual void reset() = 0;
    virtual void clearScreen(float r, float g, float b, float a) = 0;

    // Two stacks of transforms. Pushes and pops must balance.
    virtual void setTransform(eGuiTransform::Enum stack, const sGuiTransform& transform) = 0;
    virtual void mulTransform(eGuiTransform::Enum stack, const sGuiTransform& transform) = 0; // applied before the rest
    virtual void pushTransform(eGuiTransform::Enum stack) = 0;
    virtual void popTransform(eGuiTransform::Enum stack) = 0;

    /// Adds a matrix of 16 floats after all others and turns the depth test on. Null ends that.
    virtual void set3DTransform(const float* matrix, uint32_t depth) = 0;

    /// Both transforms as a matrix of 16 floats, column by column.
    virtual void getTransform(float* matrix) const = 0;

    /// Multiplies the alpha of everything drawn until the matching pop.
    virtual void pushColorAlphaMultiplier(float alpha) = 0;
    virtual void popColorAlphaMultiplier() = 0;

    /// Clips everything to a rectangle in GUI units of the window. Null ends that.
    virtual void setScissor(const sGuiRectanglei* rectangle) = 0;

    /// Quads of one image. Draws nothing while image or material are not ready.
    virtual void draw(const sGuiRenderQuad* quads, uint32_t count, cImage* image, const sGuiColor3f& color, float alpha,
                      cGuiMaterial* material) = 0;

    // Primitives take their look from these.
    virtual void setMaterial(cGuiMaterial* material) = 0;
    virtual void setLayerImage(int layer, cImage* image) = 0; // layer 0 or 1
    virtual void setColor(float r, float g, float b, float a) = 0;
    virtual void setColor2(float r, float g, float b, float a) = 0;
    virtual void draw(eGuiPrimitive::Enum primitive, const void* vertices, uint32_t count, uint32_t vertexFormat) = 0;

    // Particle effects.
    virtual PyroParticles::PyroGraphics::IDevice& getParticleDevice() = 0;
    virtual void draw(PyroParticles::CPyroParticleEmitter& emitter, const sGuiColor3f& color, float alpha,
                      cGuiMaterial* material) = 0;

    /// Brightens or darkens what materials with "u_rgb_output_multiplier" draw, until the frame ends.
    virtual void setRGBOutputMultiplier(float multiplier) = 0;

    virtual void setFlags(uint32_t flags) = 0; // eGuiRendererFlag
    virtual uint32_t getFlags() const = 0;
    virtual void setView(uint8_t view) = 0;
    virtual uint8_t getView() const = 0;

    /// Rebuilds its own objects after the graphics device was lost.
    virtual void onDeviceReset() = 0;
};

} // namespace Zelk
