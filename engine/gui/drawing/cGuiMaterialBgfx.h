#pragma once

#include "engine/gui/drawing/cGuiMaterial.h"

#include <bgfx/bgfx.h>

namespace Zelk
{

/// Material on the graphics device: a program and a blend function.
///
///     { AlphaBlend = { enabled = true, src = "src_alpha", dst = "one", srcAlpha = "zero", dstAlpha = "one" }
///       VertexShader = @" ... "@
///       FragmentShader = @" ... "@ }
///
/// Without "AlphaBlend" it covers what lies below. Each factor may be left out; those for alpha follow those for
/// colour.
class cGuiMaterialBgfx : public cGuiMaterial
{
public:
    explicit cGuiMaterialBgfx(const char* name) : cGuiMaterial(name) {}
    ~cGuiMaterialBgfx() override { destroyProgram(); }

    bool load(const void* data, uint32_t size) override;
    bool unload() override;
    bool reuploadDeviceResources() override;

    bool isValid() const { return bgfx::isValid(mProgram); } // without a program nothing is drawn
    bgfx::ProgramHandle getProgram() const { return mProgram; }
    uint64_t getBlendState() const { return mBlendState; }

private:
    void destroyProgram();

    uint64_t mBlendState = BGFX_STATE_BLEND_ALPHA; // bgfx state bits; 0: no blending
    bgfx::ProgramHandle mProgram = BGFX_INVALID_HANDLE;
};

} // namespace Zelk
