#pragma once

#include "h3d-bgfx/hbCode.h"
#include "h3d-bgfx/hbShaderCombination.h"

#include <deque>
#include <string_view>
#include <unordered_set>

namespace h3dBgfx
{

class TextureResource;
class Tokenizer;

/// What a material may bind to a shader.
struct ShaderSampler
{
    std::string name;
    bgfx::UniformHandle handle = BGFX_INVALID_HANDLE;
    SmartResPtr<TextureResource> defaultTexture;
    int texUnit = -1;
    uint32_t samplerState = BGFX_SAMPLER_MIN_ANISOTROPIC | BGFX_SAMPLER_MAG_ANISOTROPIC;
};

struct ShaderUniform
{
    std::string name;
    bgfx::UniformHandle handle = BGFX_INVALID_HANDLE;
    int size = 4; // "float" has 1, but also lives in a vector
    float defaultValue[4] = {};
};

/// Two code sections that work together, compiled once for every set of the shader flags that they mention.
struct ShaderProgram
{
    const CodeResource* vertexCode = nullptr;
    const CodeResource* fragmentCode = nullptr;
    uint64_t flagMask = 0;
    bool linked = false; // all code is there
    std::deque<ShaderCombination> combinations;
};

/// A named render pass: GPU state and a program.
struct ShaderContext
{
    /// Names become numbers that never change while the process runs, the same for all shaders. An empty name is 0.
    static uint32_t getID(const std::string& name);
    static const char* getName(uint32_t id);

    static constexpr uint64_t DEFAULT_STATE = BGFX_STATE_WRITE_RGB | BGFX_STATE_WRITE_A | BGFX_STATE_WRITE_Z |
                                              BGFX_STATE_DEPTH_TEST_LEQUAL | BGFX_STATE_CULL_CW | BGFX_STATE_MSAA;

    uint32_t id = 0;
    uint64_t renderState = DEFAULT_STATE;
    uint32_t targetBlending = 0; // of render targets 1 to 3; goes to `bgfx::setState` beside the state
    ShaderProgram* program = nullptr;
};

/// A shader file: PARAMETERS lists the uniforms and samplers that materials set, CONTEXTS the render passes, and the
/// other sections hold GLSL code for them.
///
///     [[PARAMETERS]]
///     float4 diffuseColor = {1, 1, 1, 1}
///     sampler2D albedoMap { Address = Clamp }
///
///     [[CONTEXTS]]
///     context GEOMETRY { VertexShader = VS  PixelShader = FS  CullMode = None }
///
///     [[VS]]
///     ...
///
/// One shader has many variants. Code and contexts may test 64 numbered flags ("#ifdef _F07_Tinted"); what a material
/// or a draw switches on selects a program of its own, compiled when it is first asked for.
class ShaderResource : public Resource
{
public:
    ShaderResource(const std::string& name, uint32_t flags);
    ~ShaderResource() override;

    /// Texts put in front of all vertex programs, fragment programs and CONTEXTS sections. For shaders loaded later.
    static void setPreambles(const std::string& vertex, const std::string& fragment, const std::string& contexts);

    /// The bit of a flag name ("_F07_Tinted": bit 6), or 0 when the text begins with none.
    static uint64_t getFlagMask(std::string_view name);

    /// When the text begins with a flag name, cuts it off, appends its short form ("_F07_") and returns its bit.
    static uint64_t takeFlag(std::string_view& text, std::string& shortened);

    void release() override;
    bool load(const char* data, int size) override;
    void reset(bool before) override;

    int getElemCount(int elem) override;
    int getParamI(int param, int index) override;
    float getParamF(int param, int index, int component) override;
    void setParamF(int param, int index, int component, float value) override;
    const char* getParamStr(int param, int index) override;

    // What a draw needs. Null when the shader has no such pass, or not all of its code yet. Both stay where they are
    // until the shader is released.
    const ShaderContext* getContext(uint32_t id, uint64_t flags);
    const ShaderCombination* getCombination(const ShaderContext& context, uint64_t flags);

    /// Compiles all passes for these flags as soon as that is possible, and again whenever the shader is loaded anew,
    /// so that no draw has to wait for it.
    void preLoadCombination(uint64_t flags);

    /// Some code has been loaded: compiles what contains it anew.
    void updateCode(const CodeResource& code);

    const std::vector<ShaderSampler>& getSamplers() const { return _samplers; }
    const std::vector<ShaderUniform>& getUniforms() const { return _uniforms; }

private:
    /// The contexts as they are for one set of the flags that the CONTEXTS section mentions.
    struct ContextList
    {
        uint64_t key;
        std::vector<ShaderContext> contexts;
    };

    bool raiseError(const std::string& message, int line = -1);

    bool parseParametersSection(std::string text);
    bool parseUniform(Tokenizer& tokens, int size);
    bool parseSampler(Tokenizer& tokens, const char* defaultTexture);
    bool assignTexUnits();
    void createUniforms();
    bool parseContextsSection(std::string text);

    // In hbShader_contexts.cpp.
    const ContextList* getContextList(uint64_t flags);
    bool compileContexts(ContextList& list);
    bool parseContext(Tokenizer& tokens, ShaderContext& context);
    bool parseBlendMode(Tokenizer& tokens, ShaderContext& context);
    const CodeResource* findCodeSection(const std::string& name) const;
    ShaderProgram& getProgram(const CodeResource& vertexCode, const CodeResource& fragmentCode);

    bool link(ShaderProgram& program); // false while code is missing
    void compileCombination(const ShaderProgram& program, ShaderCombination& combination);
    void compileAll(uint64_t flags); // passes

    static std::string getFlagDefinitions(uint64_t flags); // a #define line for each

    static inline std::string _vertPreamble, _fragPreamble, _ctxPreamble;

    std::vector<ShaderSampler> _samplers;
    std::vector<ShaderUniform> _uniforms;
    std::deque<CodeResource> _codeSections;
    std::string _contextsText;
    uint64_t _contextsFlagMask = 0; // the flags that the text mentions
    std::deque<ContextList> _contextLists;
    std::deque<ShaderProgram> _programs;
    std::unordered_set<uint64_t> _preloadFlags; // wait for this text and its includes, also when they are loaded again
};

} // namespace h3dBgfx
