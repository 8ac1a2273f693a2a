/*
 * Turns the text of a material into a bgfx program and blend bits. `load` parses the text, reads
 * the blend function and compiles both shaders; `unload` destroys the program, after which `load`
 * may run again. A text that lacks one of the shaders still counts as loaded, but leaves the
 * program invalid.
 */
#include "engine/gui/drawing/cGuiMaterialBgfx.h"

#include "engine/io/json.h"
#include "h3d-bgfx/hbShaderCompiler.h"

#include <strings.h>

namespace Zelk
{

namespace
{

uint64_t parseBlendFactor(const json_node& node, uint64_t fallback)
{
    static constexpr std::pair<const char*, uint64_t> FACTORS[] = {
        {"zero", BGFX_STATE_BLEND_ZERO},           {"one", BGFX_STATE_BLEND_ONE},
        {"src_color", BGFX_STATE_BLEND_SRC_COLOR}, {"one_minus_src_color", BGFX_STATE_BLEND_INV_SRC_COLOR},
        {"src_alpha", BGFX_STATE_BLEND_SRC_ALPHA}, {"one_minus_src_alpha", BGFX_STATE_BLEND_INV_SRC_ALPHA},
        {"dst_color", BGFX_STATE_BLEND_DST_COLOR}, {"one_minus_dst_color", BGFX_STATE_BLEND_INV_DST_COLOR},
    };
    // A factor that was left out takes the fallback, while one with an unknown name ends up as
    // zero below.
    if (!node)
        return fallback;
    for (const auto& [name, factor] : FACTORS)
        if (strcasecmp(node.text(), name) == 0)
            return factor;
    return BGFX_STATE_BLEND_ZERO;
}

uint64_t parseBlendState(const json_node& blend)
{
    if (!blend.child("enabled").toBool())
        return 0;
    // Colour comes first because the alpha factors fall back to it. With only `dst = "one"` the
    // result is source alpha and one, for colour and alpha alike.
    const uint64_t src = parseBlendFactor(blend.child("src"), BGFX_STATE_BLEND_SRC_ALPHA);
    const uint64_t dst = parseBlendFactor(blend.child("dst"), BGFX_STATE_BLEND_INV_SRC_ALPHA);
    return BGFX_STATE_BLEND_FUNC_SEPARATE(src, dst, parseBlendFactor(blend.child("srcAlpha"), src),
                                          parseBlendFactor(blend.child("dstAlpha"), dst));
}

bgfx::ShaderHandle createShader(const json_node& source, h3dBgfx::ShaderType::Enum kind)
{
    const char* text = source.text();
    // The size includes the terminating zero.
    return bgfx::createShader(h3dBgfx::compileShader(text, uint32_t(std::strlen(text)) + 1, kind));
}

} // namespace

bool cGuiMaterialBgfx::load(const void* data, uint32_t size)
{
    if (mLoaded)
    {
        cLogger::logInternal(eLogSeverity::CodeError, "Already loaded");
        return false;
    }
    // A copy, as the parser writes into its input. It has to outlive the nodes, like the arena.
    std::string text(static_cast<const char*>(data), size);
    text += '\n'; // the parser needs a last character that it may overwrite
    block_allocator arena(1024);
    const json_node root = json_parse(text.data(), uint32_t(text.size()), nullptr, nullptr, nullptr, arena);
    if (!root)
    {
        cLogger::logInternal(eLogSeverity::CodeError, "error parsing gui material sjson file");
        return false;
    }

    mBlendState = parseBlendState(root.child("AlphaBlend"));
    const json_node vertexShader = root.child("VertexShader");
    const json_node fragmentShader = root.child("FragmentShader");
    // The last argument hands both shaders to the program, so they need no destroying here.
    if (vertexShader && fragmentShader)
        mProgram = bgfx::createProgram(createShader(vertexShader, h3dBgfx::ShaderType::Vertex),
                                       createShader(fragmentShader, h3dBgfx::ShaderType::Fragment), true);
    mLoaded = true;
    return true;
}

bool cGuiMaterialBgfx::unload()
{
    destroyProgram();
    mLoaded = false;
    return true;
}

bool cGuiMaterialBgfx::reuploadDeviceResources()
{
    mProgram = BGFX_INVALID_HANDLE; // it went with the device
    return false;
}

void cGuiMaterialBgfx::destroyProgram()
{
    if (bgfx::isValid(mProgram))
        bgfx::destroy(mProgram);
    mProgram = BGFX_INVALID_HANDLE;
}

} // namespace Zelk
