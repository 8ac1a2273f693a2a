/*
 * Turns the text of a shader into uniforms, samplers and GPU programs, and rebuilds the programs
 * when code they contain is loaded. Loading splits the text into sections: parameters are parsed
 * at once, the contexts text is stored with its flag names shortened, and code sections wait until
 * a program links them. A draw's flags then pick a combination, compiled on first request.
 * Contexts point to programs and programs to code sections, so programs and sections live in
 * deques, where appending moves nothing. Uniform handles must exist before a combination compiles,
 * because its bindings are found by comparing handles.
 */
#include "h3d-bgfx/hbShader.h"

#include "h3d-bgfx/hbModules.h"
#include "h3d-bgfx/hbRenderer.h"
#include "h3d-bgfx/hbTexture.h"
#include "h3d-bgfx/hbTokenizer.h"

#include <bit>
#include <cinttypes>

namespace h3dBgfx
{

namespace
{

// Valid units are 0 to 10. `assignTexUnits` keeps one bit per unit in a `uint32_t`, so this must
// not exceed 32.
constexpr int TEX_UNIT_COUNT = 11;

// The sampler state bits that each setting may change; "Address" covers all three axes at once.
constexpr std::pair<const char*, uint32_t> ADDRESS_AXES[] = {
    {"Address", BGFX_SAMPLER_U_MASK | BGFX_SAMPLER_V_MASK | BGFX_SAMPLER_W_MASK},
    {"AddressU", BGFX_SAMPLER_U_MASK},
    {"AddressV", BGFX_SAMPLER_V_MASK},
    {"AddressW", BGFX_SAMPLER_W_MASK},
};

// Each mode carries its bits for all three axes, and `parseSampler` masks out the axes it was
// asked for. Wrap is 0 because bgfx repeats a texture when no address bit is set.
constexpr std::pair<const char*, uint32_t> ADDRESS_MODES[] = {
    {"Wrap", 0},
    {"Clamp", BGFX_SAMPLER_UVW_CLAMP},
    {"Mirror", BGFX_SAMPLER_UVW_MIRROR},
};

// Linear filtering is what bgfx does when the bits are clear, hence the zeros. They work only
// because `parseSampler` clears the old filter bits first.
constexpr std::pair<const char*, uint32_t> FILTERS[] = {
    {"MinPoint", BGFX_SAMPLER_MIN_POINT}, {"MinLinear", 0}, {"MinAnisotropic", BGFX_SAMPLER_MIN_ANISOTROPIC},
    {"MagPoint", BGFX_SAMPLER_MAG_POINT}, {"MagLinear", 0}, {"MagAnisotropic", BGFX_SAMPLER_MAG_ANISOTROPIC},
    {"MipPoint", BGFX_SAMPLER_MIP_POINT}, {"MipLinear", 0},
};

bool isDigit(char c)
{
    // Unlike `std::isdigit`, this is defined for negative `char` values and ignores the locale.
    return c >= '0' && c <= '9';
}

} // namespace

ShaderResource::ShaderResource(const std::string& name, uint32_t flags) : Resource(ResourceTypes::Shader, name, flags)
{}

ShaderResource::~ShaderResource()
{
    // The renderer must still exist here if any combination was compiled, because `release` hands
    // each one back to it.
    release();
}

// The vertex and fragment texts are read at every compilation, so a shader that is already loaded
// also picks them up with the next variant it compiles.
void ShaderResource::setPreambles(const std::string& vertex, const std::string& fragment, const std::string& contexts)
{
    _vertPreamble = vertex;
    _fragPreamble = fragment;
    _ctxPreamble = contexts;
}

uint64_t ShaderResource::getFlagMask(std::string_view name)
{
    if (name.size() < 5 || !name.starts_with("_F") || !isDigit(name[2]) || !isDigit(name[3]) || name[4] != '_')
        return 0;
    const int number = (name[2] - '0') * 10 + (name[3] - '0');
    // Flags count from 1 and bits from 0: "_F01_" gives bit 0 and "_F64_" bit 63. The mask keeps
    // the shift below 64 for any two digits, since a wider shift would be undefined.
    return uint64_t(1) << ((number - 1) & 63);
}

// Code and contexts can thus spell a flag with any descriptive tail, while only the five
// characters that `getFlagDefinitions` writes remain to be compared.
uint64_t ShaderResource::takeFlag(std::string_view& text, std::string& shortened)
{
    const uint64_t flag = getFlagMask(text);
    if (flag != 0)
    {
        shortened += text.substr(0, 5);
        // The tail runs to the next blank, line break or ')'. From "_F07_Tinted) x" the text keeps
        // ") x"; a name that ends the text leaves it empty.
        text.remove_prefix(std::min(text.find_first_of("\t\n\r )", 5), text.size()));
    }
    return flag;
}

// `_preloadFlags` is kept on purpose, so that the next `load` compiles the same variants again.
void ShaderResource::release()
{
    for (ShaderProgram& program : _programs)
        for (ShaderCombination& combination : program.combinations)
            Modules::_renderer->destroyShaderComb(combination);
    // Contexts hold pointers to programs, and programs to code sections, so all of them have to go
    // together.
    _contextLists.clear();
    _contextsText.clear();
    _contextsFlagMask = 0;
    _programs.clear();
    _samplers.clear();
    _uniforms.clear();
    _codeSections.clear();
}

// Leaves the shader empty rather than half parsed. The result is always false, so a parser can
// report and fail in one statement; a negative line leaves the number out of the message.
bool ShaderResource::raiseError(const std::string& message, int line)
{
    release();
    if (line < 0)
        Modules::_engineLog->writeError("Shader resource '%s': %s", getName().c_str(), message.c_str());
    else
        Modules::_engineLog->writeError("Shader resource '%s': %s (line %i)", getName().c_str(), message.c_str(), line);
    return false;
}

bool ShaderResource::load(const char* data, int size)
{
    if (!Resource::load(data, size))
        return false;

    // The data need not end with a zero, but text after the first zero is ignored.
    const std::string_view text(data, strnlen(data, size));
    bool hasParameters = false;
    bool hasContexts = false;
    // Each pass takes one section, whose body reaches to the next "[[" or the end of the text.
    // Anything before the first "[[" is skipped.
    for (size_t marker = text.find("[["); marker != text.npos;)
    {
        // A name must close on its own line: "[[VS]" or a line break before "]]" is an error, not
        // a longer name.
        const size_t nameEnd = std::min(text.find_first_of("]\r\n", marker + 2), text.size());
        if (!text.substr(nameEnd).starts_with("]]"))
            return raiseError("Error in section name");
        const std::string name(text.substr(marker + 2, nameEnd - marker - 2));
        // After the last section this is `npos`. The length computed from it below is then huge,
        // `substr` cuts it at the end of the text, and the loop stops.
        marker = text.find("[[", nameEnd + 2);
        const std::string body(text.substr(nameEnd + 2, marker - nameEnd - 2));

        if (name == "CONTEXTS")
        {
            if (std::exchange(hasContexts, true))
                return raiseError("More than one CONTEXTS section");
            if (!parseContextsSection(body))
                return false;
        }
        else if (name == "PARAMETERS")
        {
            if (std::exchange(hasParameters, true))
                return raiseError("More than one PARAMETERS section");
            if (!parseParametersSection(body))
                return false;
        }
        else
        {
            // A broken section has said so in the log; programs that use it never link.
            _codeSections.emplace_back(name, 0).load(body.data(), int(body.size()));
        }
    }
    if (!hasParameters)
        return raiseError("Missing PARAMETERS section");
    if (!hasContexts)
        return raiseError("Missing CONTEXTS section");

    // Has to precede any compilation: `compileCombination` matches the handles made here against
    // those the program uses.
    createUniforms();
    for (const uint64_t flags : _preloadFlags)
        compileAll(flags);
    return true;
}

// Works on its own copy, because comments are removed in place. The helpers have already logged
// and released when they return false, so that result is only passed on.
bool ShaderResource::parseParametersSection(std::string text)
{
    if (!removeComments(text.data()))
        return raiseError("PARAMETERS: expected */");

    Tokenizer tokens(text.c_str());
    while (!tokens.atEnd())
    {
        bool valid;
        if (tokens.checkToken("float"))
            valid = parseUniform(tokens, 1);
        else if (tokens.checkToken("float4"))
            valid = parseUniform(tokens, 4);
        else if (tokens.checkToken("sampler2D"))
            valid = parseSampler(tokens, "$Tex2D");
        else if (tokens.checkToken("samplerCube"))
            valid = parseSampler(tokens, "$TexCube");
        else if (tokens.checkToken("sampler3D"))
            valid = parseSampler(tokens, "$Tex3D");
        else
            valid = raiseError("PARAMETERS: unexpected token");
        if (!valid)
            return false;
    }
    // Waits for the last sampler, since units chosen in the text must be known before free ones
    // are handed out.
    return assignTexUnits();
}

// Defaults are optional and stay 0 without "=". A single float is written bare, as in "= 0.5", and
// fills only the first component; four need braces, as in "= {1, 0.5, 0, 1}".
bool ShaderResource::parseUniform(Tokenizer& tokens, int size)
{
    ShaderUniform uniform;
    uniform.size = size;
    const int line = tokens.line();
    uniform.name = tokens.getIdentifier();
    if (uniform.name.empty())
        return raiseError("PARAMETERS: Invalid identifier", line);

    if (tokens.checkToken("="))
    {
        if (size > 1 && !tokens.checkToken("{"))
            return raiseError("PARAMETERS: expected '{'", tokens.line());
        // The result of the comma check is ignored, so commas between the values are optional.
        for (int i = 0; i < size; ++i)
        {
            uniform.defaultValue[i] = tokens.getFloat();
            if (size > 1)
                tokens.checkToken(",");
        }
        if (size > 1 && !tokens.checkToken("}"))
            return raiseError("PARAMETERS: expected '}'", tokens.line());
    }
    _uniforms.push_back(uniform);
    return true;
}

// The braces are required even when no setting is given. Settings apply in the order they are
// written, so a later one overrides an earlier one; `defaultTexture` stays in place unless
// "Texture" replaces it.
bool ShaderResource::parseSampler(Tokenizer& tokens, const char* defaultTexture)
{
    ResourceManager& resources = *Modules::_resourceManager;
    ShaderSampler sampler;
    const int line = tokens.line();
    sampler.name = tokens.getIdentifier();
    sampler.defaultTexture =
        static_cast<TextureResource*>(resources.findResource(ResourceTypes::Texture, defaultTexture));
    if (sampler.name.empty())
        return raiseError("PARAMETERS: Invalid identifier", line);
    if (!tokens.checkToken("{"))
        return raiseError("PARAMETERS: expected '{'", tokens.line());

    while (!tokens.checkToken("}"))
    {
        if (tokens.atEnd())
            return raiseError("PARAMETERS: expected '}'", tokens.line());

        uint32_t axes, mode, filter;
        if (tokens.checkWord(ADDRESS_AXES, axes))
        {
            tokens.checkToken("=");
            if (!tokens.checkWord(ADDRESS_MODES, mode))
                return raiseError("PARAMETERS: Address invalid enum value");
            // Only the chosen axes change: "Address = Clamp" followed by "AddressV = Wrap" clears
            // the V bits and leaves U and W clamped.
            sampler.samplerState = (sampler.samplerState & ~axes) | (mode & axes);
        }
        else if (tokens.checkSetting("Filter"))
        {
            // Naming any filter drops all earlier ones, including the anisotropic default. "Filter
            // = MinPoint" alone therefore makes magnification linear.
            sampler.samplerState &= ~(BGFX_SAMPLER_MIN_MASK | BGFX_SAMPLER_MAG_MASK | BGFX_SAMPLER_MIP_MASK);
            do
            {
                if (!tokens.checkWord(FILTERS, filter))
                    return raiseError("PARAMETERS: Filter invalid enum value");
                sampler.samplerState |= filter;
            } while (tokens.checkToken("|"));
        }
        else if (tokens.checkSetting("TexUnit"))
        {
            // Any negative number becomes -1, which leaves the choice to `assignTexUnits`.
            sampler.texUnit = std::max(tokens.getInt(), -1);
            if (sampler.texUnit >= TEX_UNIT_COUNT)
                return raiseError("PARAMETERS: texUnit exceeds limit");
            if (sampler.texUnit == LIGHT_MASK_UNIT)
                return raiseError("PARAMETERS: texUnit 11 is reserved for LIGHTMASKMAP_SAMPLER");
            if (sampler.texUnit == SHADOW_MAP_UNIT)
                return raiseError("PARAMETERS: texUnit 7 is reserved for SHADOWMAP_SAMPLER");
        }
        else if (tokens.checkSetting("Texture"))
        {
            const int handle = resources.addResource(ResourceTypes::Texture, tokens.getToken(), 0, false);
            sampler.defaultTexture = resources.resolveHandle<TextureResource>(handle, ResourceTypes::Texture);
        }
        else
        {
            return raiseError("PARAMETERS: unexpected/invalid token");
        }
    }
    _samplers.push_back(sampler);
    return true;
}

// Two passes: the first marks the units chosen in the text, the second gives the remaining
// samplers the lowest free ones in order of declaration. The shadow map's unit counts as used from
// the start.
bool ShaderResource::assignTexUnits()
{
    uint32_t used = 1u << SHADOW_MAP_UNIT;
    for (const ShaderSampler& sampler : _samplers)
        if (sampler.texUnit >= 0)
            used |= 1u << sampler.texUnit;

    for (ShaderSampler& sampler : _samplers)
    {
        if (sampler.texUnit >= 0)
            continue;
        // The number of ones at the low end is the index of the first free bit. With units 0, 1
        // and 7 in use the mask is 10000011 in binary, which gives 2. A result of 11 means that 0
        // to 10 are all taken.
        sampler.texUnit = std::countr_one(used);
        if (sampler.texUnit >= TEX_UNIT_COUNT)
            return raiseError("PARAMETERS: Too many samplers (not enough texture units available)");
        used |= 1u << sampler.texUnit;
    }
    return true;
}

// bgfx returns the same handle for the same name, so shaders can share a uniform. It has no scalar
// type, so a "float" is created as a vector too.
void ShaderResource::createUniforms()
{
    for (ShaderSampler& sampler : _samplers)
        sampler.handle = bgfx::createUniform(sampler.name.c_str(), bgfx::UniformType::Sampler);
    for (ShaderUniform& uniform : _uniforms)
        uniform.handle = bgfx::createUniform(uniform.name.c_str(), bgfx::UniformType::Vec4);
}

// Does not parse the contexts yet, because their content depends on the flags of a draw. It only
// shortens flag names and records which flags occur, so that `_contextsFlagMask` can tell which
// ones matter.
bool ShaderResource::parseContextsSection(std::string text)
{
    if (!removeComments(text.data()))
        return raiseError("CONTEXTS: Expected */");

    for (std::string_view rest = text; !rest.empty();)
    {
        if (const uint64_t flag = takeFlag(rest, _contextsText))
        {
            _contextsFlagMask |= flag;
            // The flag may have been the last thing in the text, so the loop condition must run
            // again before `front` is called.
            continue;
        }
        _contextsText += rest.front();
        rest.remove_prefix(1);
    }
    return true;
}

// Combinations are recompiled in place rather than removed, so pointers from `getCombination`
// survive the reset.
void ShaderResource::reset(bool before)
{
    if (before)
        return;
    createUniforms();
    for (ShaderProgram& program : _programs)
    {
        // Recompiling first destroys the old program. Clearing the handles keeps it from passing
        // on one that the new device does not know.
        for (ShaderCombination& combination : program.combinations)
            combination.program = BGFX_INVALID_HANDLE; // gone with the device
        // Otherwise `link` would return at once and compile nothing.
        program.linked = false;
        link(program);
    }
}

int ShaderResource::getElemCount(int elem)
{
    switch (elem)
    {
    case H3DShaderRes::SamplerElem: return int(_samplers.size());
    case H3DShaderRes::UniformElem: return int(_uniforms.size());
    }
    return Resource::getElemCount(elem);
}

// In this and the following accessors the cast to an unsigned type turns a negative index into a
// huge one, so one comparison rejects both ends. Whatever is not handled here goes to the base
// class.
int ShaderResource::getParamI(int param, int index)
{
    if (param == H3DShaderRes::SampDefTexResI && size_t(index) < _samplers.size())
        return _samplers[index].defaultTexture.getHandle();
    if (param == H3DShaderRes::UnifSizeI && size_t(index) < _uniforms.size())
        return _uniforms[index].size;
    return Resource::getParamI(param, index);
}

float ShaderResource::getParamF(int param, int index, int component)
{
    if (param == H3DShaderRes::UnifDefValueF4 && size_t(index) < _uniforms.size() && uint32_t(component) < 4)
        return _uniforms[index].defaultValue[component];
    return Resource::getParamF(param, index, component);
}

void ShaderResource::setParamF(int param, int index, int component, float value)
{
    if (param == H3DShaderRes::UnifDefValueF4 && size_t(index) < _uniforms.size() && uint32_t(component) < 4)
        _uniforms[index].defaultValue[component] = value;
    else
        Resource::setParamF(param, index, component, value);
}

const char* ShaderResource::getParamStr(int param, int index)
{
    if (param == H3DShaderRes::SampNameStr && size_t(index) < _samplers.size())
        return _samplers[index].name.c_str();
    if (param == H3DShaderRes::UnifNameStr && size_t(index) < _uniforms.size())
        return _uniforms[index].name.c_str();
    return Resource::getParamStr(param, index);
}

// The context must have its program set. The first request for a variant compiles it on the spot;
// later ones only search the list.
const ShaderCombination* ShaderResource::getCombination(const ShaderContext& context, uint64_t flags)
{
    ShaderProgram& program = *context.program;
    // Must come first, because linking is what fills `flagMask`.
    if (!link(program))
        return nullptr;
    // Drops flags that the code never mentions, so draws that differ only in those share a
    // program. If the code mentions just bit 6, flags 0x41 and 0x40 both give 0x40.
    const uint64_t mask = flags & program.flagMask;
    for (const ShaderCombination& combination : program.combinations)
        if (combination.mask == mask)
            return &combination;

    ShaderCombination& combination = program.combinations.emplace_back();
    combination.mask = mask;
    compileCombination(program, combination);
    return &combination;
}

// The flags are remembered even if nothing can be compiled yet; `load` and `updateCode` try again.
void ShaderResource::preLoadCombination(uint64_t flags)
{
    _preloadFlags.insert(flags);
    compileAll(flags);
}

// The result of `getCombination` is ignored, as null only means that a program still lacks code.
void ShaderResource::compileAll(uint64_t flags)
{
    if (const ContextList* list = getContextList(flags))
        for (const ShaderContext& context : list->contexts)
            getCombination(context, flags);
}

// While a program cannot be linked again, its combinations keep their old GPU programs, but
// `getCombination` returns null for it.
void ShaderResource::updateCode(const CodeResource& code)
{
    for (ShaderProgram& program : _programs)
    {
        if (!program.vertexCode->hasDependency(code) && !program.fragmentCode->hasDependency(code))
            continue;
        program.linked = false;
        link(program);
    }
    // The loop above only renews combinations that exist. Programs that have just become complete
    // may have none yet, and get their preloaded ones here.
    for (const uint64_t flags : _preloadFlags)
        compileAll(flags);
}

// Does nothing for a linked program, so whoever needs a rebuild clears `linked` first.
bool ShaderResource::link(ShaderProgram& program)
{
    if (program.linked)
        return true;
    // Both code sections report their flags into this one mask, so flags from an earlier link must
    // not remain. If the second is not reached the mask is incomplete, but nobody reads it while
    // `linked` is false.
    program.flagMask = 0;
    program.linked =
        program.vertexCode->tryLinking(program.flagMask) && program.fragmentCode->tryLinking(program.flagMask);
    // Empty on the first link; after a reset or a code change this renews every variant already in
    // use.
    if (program.linked)
        for (ShaderCombination& combination : program.combinations)
            compileCombination(program, combination);
    return program.linked;
}

// The reverse of `getFlagMask`: 0x41 has bits 0 and 6 and gives lines for "_F01_" and "_F07_".
std::string ShaderResource::getFlagDefinitions(uint64_t flags)
{
    std::string text;
    char line[32];
    for (int i = 0; i < 64; ++i)
    {
        if (flags >> i & 1)
        {
            std::snprintf(line, sizeof line, "#define _F%02d_\n", i + 1);
            text += line;
        }
    }
    return text;
}

// Serves new combinations and existing ones alike, replacing the GPU program and the bindings but
// not the object. The definitions stand in front of the code, so that its "#ifdef" lines see them.
void ShaderResource::compileCombination(const ShaderProgram& program, ShaderCombination& combination)
{
    char mask[32];
    std::snprintf(mask, sizeof mask, "%" PRIx64, combination.mask);
    const auto assemble = [&](const CodeResource& code, const std::string& preamble, const char* definitions) {
        // The first line tells whoever reads the program in a debugger what it is.
        return "//" + getName() + "  " + code.getName() + "  " + mask + "\n" + preamble + "\n" +
               getFlagDefinitions(combination.mask) + definitions + code.assembleCode();
    };
    // The mask holds only flags that the program mentions, so a skinned draw whose code ignores
    // skinning still gets the single bone.
    const bool hasBones = combination.mask & (SHADER_FLAG_SKINNING | SHADER_FLAG_DYNAMIC_BATCHING);
    const std::string vertexText =
        assemble(*program.vertexCode, _vertPreamble,
                 hasBones ? "#define BGFX_CONFIG_MAX_BONES (15)\n" : "#define BGFX_CONFIG_MAX_BONES (1)\n");
    const std::string fragmentText = assemble(*program.fragmentCode, _fragPreamble, "");

    Modules::_engineLog->writeInfo("---- COMPILING SHADER %s@%s+%s[%x%x] ----", getName().c_str(),
                                   program.vertexCode->getName().c_str(), program.fragmentCode->getName().c_str(),
                                   uint32_t(combination.mask >> 32), uint32_t(combination.mask));
    // Frees the program of an earlier compilation before its handle is overwritten.
    Modules::_renderer->destroyShaderComb(combination);
    std::vector<bgfx::UniformHandle> used;
    Modules::_renderer->createShaderComb(vertexText, fragmentText, combination, used);

    // Records the position of each sampler or uniform that the program really uses, so that a draw
    // can skip the rest. The list is cleared first, or recompiling would add every entry a second
    // time.
    const auto bind = [&](const auto& parameters, std::vector<ShaderCombination::UniformIndexPair>& bindings) {
        bindings.clear();
        for (uint32_t i = 0; i < parameters.size(); ++i)
            if (std::any_of(used.begin(), used.end(),
                            [&](bgfx::UniformHandle handle) { return handle.idx == parameters[i].handle.idx; }))
                bindings.push_back({parameters[i].handle, i});
    };
    bind(_samplers, combination.samplers);
    bind(_uniforms, combination.uniforms);
}

} // namespace h3dBgfx
