/*
 * Reads materials from text and lets the host query and change them afterwards. Both load
 * functions end in parse, which fills the shader, flags, samplers and uniforms, and an error on
 * the way empties the material again. Samplers and uniforms live in two vectors, addressed by
 * index in the parameter functions and by name in the set and remove functions. Each new entry
 * gets a bgfx uniform handle, which reset creates anew once the device is back. The shader is told
 * to prepare its variant after parsing and when a flag changes.
 */
#include "h3d-bgfx/hbMaterial.h"

#include "h3d-bgfx/hbModules.h"
#include "h3d-bgfx/hbShader.h"
#include "h3d-bgfx/hbTexture.h"
#include "h3d-bgfx/hbTokenizer.h"

namespace h3dBgfx
{

namespace
{

/// Samplers and uniforms are found by name; the first one counts.
template <class T>
auto findByName(std::vector<T>& items, const std::string& name)
{
    return std::find_if(items.begin(), items.end(), [&](const T& item) { return item.name == name; });
}

// Takes out the first match only, so a second entry of that name is the one found from then on.
// Later entries move down by one, which changes the indices that the host uses.
template <class T>
bool removeByName(std::vector<T>& items, const std::string& name)
{
    const auto found = findByName(items, name);
    if (found == items.end())
        return false;
    items.erase(found);
    return true;
}

// The reference holds until the vector next grows or shrinks. The four values start at 0.
MatUniform& addUniform(std::vector<MatUniform>& uniforms, const std::string& name)
{
    MatUniform& uniform = uniforms.emplace_back();
    uniform.name = name;
    uniform.handle = bgfx::createUniform(name.c_str(), bgfx::UniformType::Vec4);
    return uniform;
}

MatSampler& addSampler(std::vector<MatSampler>& samplers, const std::string& name)
{
    MatSampler& sampler = samplers.emplace_back();
    sampler.name = name;
    sampler.handle = bgfx::createUniform(name.c_str(), bgfx::UniformType::Sampler);
    return sampler;
}

} // namespace

MaterialResource::MaterialResource(const std::string& name, uint32_t flags)
    : Resource(ResourceTypes::Material, name, flags)
{}

MaterialResource::~MaterialResource() = default;

// The copy shares the shader and textures, and takes over the bgfx handles as they are instead of
// creating its own. Values, flags and the lists themselves are separate from then on.
std::unique_ptr<Resource> MaterialResource::clone()
{
    auto copy = std::make_unique<MaterialResource>(getName(), getFlags());
    copy->_shader = _shader;
    copy->_shaderFlags = _shaderFlags;
    copy->_passThroughMask = _passThroughMask;
    copy->_samplers = _samplers;
    copy->_uniforms = _uniforms;
    return copy;
}

void MaterialResource::release()
{
    _shader = nullptr;
    _shaderFlags = 0;
    // All bits set means that no flag has been overridden yet.
    _passThroughMask = ~uint64_t(0);
    _samplers.clear();
    _uniforms.clear();
}

bool MaterialResource::load(const char* data, int size)
{
    if (!Resource::load(data, size))
        return false;
    // The data needn't end with a zero: the text stops at the first one or after size bytes. It is
    // copied because removeComments changes it in place.
    std::string text(data, strnlen(data, size));
    removeComments(text.data());
    Tokenizer tokens(text.c_str());
    return parse(tokens);
}

bool MaterialResource::load(Tokenizer& tokens)
{
    // There are no bytes of its own; a blank stands for them.
    return Resource::load(" ", 1) && parse(tokens);
}

// Drops what was parsed so far, so a broken material is empty rather than half filled. The result
// is false in every case, so that callers can return it directly.
bool MaterialResource::raiseError(const char* message)
{
    release();
    Modules::_engineLog->writeError("Material resource '%s': %s", getName().c_str(), message);
    return false;
}

bool MaterialResource::parse(Tokenizer& tokens)
{
    ResourceManager& resources = *Modules::_resourceManager;
    float reflection = 1.0f;
    // A material file ends with its text, one inside another file at its closing brace, which this
    // check also consumes.
    while (!tokens.atEnd() && !tokens.checkToken("}"))
    {
        if (tokens.checkSetting("Shader"))
        {
            const int handle = resources.addResource(ResourceTypes::Shader, tokens.getToken(), 0, false);
            _shader = resources.resolveHandle<ShaderResource>(handle, ResourceTypes::Shader);
        }
        else if (tokens.checkToken("ShaderFlag"))
        {
            // An unknown name has the mask 0 and changes nothing. Unlike setShaderFlag, this
            // leaves _passThroughMask alone, so a flag from the file doesn't stop the same flag of
            // an overridden material from passing through.
            const uint64_t flag = ShaderResource::getFlagMask(tokens.getToken());
            tokens.checkToken("=");
            if (tokens.getBool())
                _shaderFlags |= flag;
        }
        else if (tokens.checkToken("Sampler"))
        {
            if (!parseSampler(tokens, reflection))
                return false;
        }
        else if (tokens.checkToken("float4"))
        {
            if (!parseUniform(tokens))
                return false;
        }
        else
        {
            return raiseError("Error while parsing material");
        }
    }

    // Done after the loop because the sampler and the uniform can come in either order. It
    // replaces the third value that the file gave; without a minLOD on reflectionMap that becomes
    // 1.
    if (Modules::_engineConfig->reflectionAdjust)
    {
        const auto uniform = findByName(_uniforms, "reflectionParams");
        if (uniform != _uniforms.end())
            uniform->values[2] = reflection;
    }
    // The variant depends on the complete set of flags, so it can't be requested while they are
    // still being read.
    if (_shader)
        _shader->preLoadCombination(_shaderFlags);
    return true;
}

bool MaterialResource::parseSampler(Tokenizer& tokens, float& reflection)
{
    std::string map;
    uint32_t textureFlags = 0;
    if (!Modules::_engineConfig->textureLoading)
        textureFlags |= ResourceFlags::NotQueried;
    // This reference must stay valid to the end of the method, so nothing may be added to
    // _samplers before then.
    MatSampler& sampler = addSampler(_samplers, tokens.getToken());
    tokens.checkToken("=");
    tokens.checkToken("{");
    while (!tokens.checkToken("}"))
    {
        if (tokens.checkSetting("map"))
        {
            map = tokens.getToken();
        }
        else if (tokens.checkSetting("mipmaps"))
        {
            if (!tokens.getBool(true))
                textureFlags |= ResourceFlags::NoTexMipmaps;
        }
        else if (tokens.checkSetting("sRGB"))
        {
            if (tokens.getBool())
                textureFlags |= ResourceFlags::TexSRGB;
        }
        else if (tokens.checkSetting("minLOD"))
        {
            // For reflectionMap a minLOD of 3 gives (6 - 3) / 6 = 0.5. Below 0 the result is
            // capped at 1, and from 6 on it is 0.
            sampler.minLOD = tokens.getInt();
            // A blurred reflection is a weak one.
            if (sampler.name == "reflectionMap")
                reflection = std::clamp((6 - sampler.minLOD) / 6.0f, 0.0f, 1.0f);
        }
        else
        {
            return raiseError("Error while parsing sampler");
        }
    }
    // The texture is requested only now, because mipmaps and sRGB may follow the map and still
    // change its flags. Without a map the sampler keeps a null texture.
    if (!map.empty())
    {
        ResourceManager& resources = *Modules::_resourceManager;
        const int handle = resources.addResource(ResourceTypes::Texture, map, textureFlags, false);
        sampler.texture = resources.resolveHandle<TextureResource>(handle, ResourceTypes::Texture);
    }
    return true;
}

bool MaterialResource::parseUniform(Tokenizer& tokens)
{
    MatUniform& uniform = addUniform(_uniforms, tokens.getToken());
    tokens.checkToken("=");
    tokens.checkToken("[");
    // Fewer than four values are fine: [1, 0.5] leaves the last two at 0. The check in the loop
    // only peeks at the bracket, which the return line then consumes. A fifth value stands where
    // the bracket should be and is an error.
    for (float& value : uniform.values)
    {
        if (tokens.checkToken("]", true))
            break;
        value = tokens.getFloat();
        tokens.checkToken(",");
    }
    return tokens.checkToken("]") || raiseError("Error while parsing float4. expected ']'");
}

void MaterialResource::reset(bool before)
{
    // Only the call after the reset has work to do. Names, values and textures are kept, so new
    // handles under the old names are enough.
    if (before)
        return;
    for (MatUniform& uniform : _uniforms)
        uniform.handle = bgfx::createUniform(uniform.name.c_str(), bgfx::UniformType::Vec4);
    for (MatSampler& sampler : _samplers)
        sampler.handle = bgfx::createUniform(sampler.name.c_str(), bgfx::UniformType::Sampler);
}

int MaterialResource::getElemCount(int elem)
{
    switch (elem)
    {
    case H3DMatRes::MaterialElem: return 1;
    case H3DMatRes::SamplerElem: return int(_samplers.size());
    case H3DMatRes::UniformElem: return int(_uniforms.size());
    }
    return Resource::getElemCount(elem);
}

int MaterialResource::getParamI(int param, int index)
{
    if (param == H3DMatRes::MatLinkI)
        return 0;
    if (param == H3DMatRes::MatShaderI)
        return _shader.getHandle();
    // A negative index turns into a huge one through the cast, so this one comparison covers both
    // ends. What doesn't fit goes to the base class.
    if (param == H3DMatRes::SampTexResI && size_t(index) < _samplers.size())
        return _samplers[index].texture.getHandle();
    return Resource::getParamI(param, index);
}

void MaterialResource::setParamI(int param, int index, int value)
{
    ResourceManager& resources = *Modules::_resourceManager;
    if (param == H3DMatRes::MatLinkI)
    {
        Modules::setError("H3DMatRes::MatLinkI is not supported");
    }
    else if (param == H3DMatRes::MatShaderI)
    {
        auto* shader = resources.resolveHandle<ShaderResource>(value, ResourceTypes::Shader);
        // Only the value 0 removes the shader. Any other value that resolves to no shader is an
        // error and keeps the current one.
        if (shader || value == 0)
            _shader = shader;
        else
            Modules::setError("Invalid handle in h3dSetResParamI for H3DMatRes::MatShaderI");
    }
    else if (param == H3DMatRes::SampTexResI && size_t(index) < _samplers.size())
    {
        // There is no such exception for textures: whatever resolves to none is an error, so a
        // sampler can't be emptied this way.
        auto* texture = resources.resolveHandle<TextureResource>(value, ResourceTypes::Texture);
        if (texture)
            _samplers[index].texture = texture;
        else
            Modules::setError("Invalid handle in h3dSetResParamI for H3DMatRes::SampTexResI");
    }
    else
    {
        Resource::setParamI(param, index, value);
    }
}

float MaterialResource::getParamF(int param, int index, int component)
{
    if (param == H3DMatRes::UnifValueF4 && size_t(index) < _uniforms.size() && uint32_t(component) < 4)
        return _uniforms[index].values[component];
    return Resource::getParamF(param, index, component);
}

void MaterialResource::setParamF(int param, int index, int component, float value)
{
    if (param == H3DMatRes::UnifValueF4 && size_t(index) < _uniforms.size() && uint32_t(component) < 4)
        _uniforms[index].values[component] = value;
    else
        Resource::setParamF(param, index, component, value);
}

// The names belong to the entries, so a returned pointer may dangle once samplers or uniforms are
// added or removed.
const char* MaterialResource::getParamStr(int param, int index)
{
    if (param == H3DMatRes::SampNameStr && size_t(index) < _samplers.size())
        return _samplers[index].name.c_str();
    if (param == H3DMatRes::UnifNameStr && size_t(index) < _uniforms.size())
        return _uniforms[index].name.c_str();
    return Resource::getParamStr(param, index);
}

bool MaterialResource::setUniform(const std::string& name, float a, float b, float c, float d, bool create)
{
    const auto found = findByName(_uniforms, name);
    if (found == _uniforms.end() && !create)
        return false;
    // A new uniform goes to the end, so existing indices stay valid. All four values are
    // overwritten either way.
    MatUniform& uniform = found != _uniforms.end() ? *found : addUniform(_uniforms, name);
    std::ranges::copy(std::array{a, b, c, d}, uniform.values);
    return true;
}

bool MaterialResource::removeUniform(const std::string& name)
{
    return removeByName(_uniforms, name);
}

bool MaterialResource::setSampler(const std::string& name, TextureResource* texture, int minLOD, bool create)
{
    const auto found = findByName(_samplers, name);
    // A null texture is refused before anything is created, so a failed call leaves no empty
    // sampler behind.
    if (!texture || (found == _samplers.end() && !create))
        return false;
    MatSampler& sampler = found != _samplers.end() ? *found : addSampler(_samplers, name);
    sampler.texture = texture;
    sampler.minLOD = minLOD;
    return true;
}

bool MaterialResource::removeSampler(const std::string& name)
{
    return removeByName(_samplers, name);
}

bool MaterialResource::setShaderFlag(const std::string& name, bool on)
{
    const uint64_t flag = ShaderResource::getFlagMask(name);
    if (flag == 0)
        return false;
    const uint64_t flags = on ? _shaderFlags | flag : _shaderFlags & ~flag;
    // exchange stores the new flags and returns the old ones, so this tells whether the call made
    // a difference.
    const bool changed = std::exchange(_shaderFlags, flags) != flags;
    // The bit is cleared even if the flag already had that state. Turning off a flag that is off
    // here thus still turns it off on an overridden material.
    _passThroughMask &= ~flag;
    if (changed && _shader)
        _shader->preLoadCombination(_shaderFlags);
    return true;
}

} // namespace h3dBgfx
