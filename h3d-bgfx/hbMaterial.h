#pragma once

#include "h3d-bgfx/hbResource.h"

#include <bgfx/bgfx.h>

namespace h3dBgfx
{

class ShaderResource;
class TextureResource;
class Tokenizer;

struct MatSampler
{
    std::string name;
    bgfx::UniformHandle handle = BGFX_INVALID_HANDLE;
    SmartResPtr<TextureResource> texture;
    int minLOD = -1; // from 1 on: draw with the texture's copy that starts at this mip level
};

struct MatUniform
{
    std::string name;
    bgfx::UniformHandle handle = BGFX_INVALID_HANDLE;
    float values[4] = {};
};

/// Says how a surface looks: the shader, the shader flags that select its variant, textures and values.
///
///     Shader = engine/h3d-bgfx/shaders/model.shader
///     ShaderFlag _F25_VoxelColoring = true
///     Sampler albedoMap { map = vehicles/palette.png  mipmaps = false }
///     float4 diffuseColor = [1, 0.5, 0.5, 1]
///
/// When a material overrides that of a drawn node, the node's shader flags remain, except those that were set or
/// cleared on the overriding one with `setShaderFlag`.
class MaterialResource : public Resource
{
public:
    MaterialResource(const std::string& name, uint32_t flags);
    ~MaterialResource() override;

    std::unique_ptr<Resource> clone() override;
    void release() override;
    bool load(const char* data, int size) override;
    bool load(Tokenizer& tokens); // a material inside another file; ends behind its "}"
    void reset(bool before) override;

    int getElemCount(int elem) override;
    int getParamI(int param, int index) override;
    void setParamI(int param, int index, int value) override;
    float getParamF(int param, int index, int component) override;
    void setParamF(int param, int index, int component, float value) override;
    const char* getParamStr(int param, int index) override;

    // False when there is nothing of that name and `create` doesn't ask for it.
    bool setUniform(const std::string& name, float a, float b, float c, float d, bool create);
    bool removeUniform(const std::string& name);
    bool setSampler(const std::string& name, TextureResource* texture, int minLOD, bool create);
    bool removeSampler(const std::string& name);
    bool setShaderFlag(const std::string& name, bool on); // false for what is no flag name

    ShaderResource* getShader() const { return _shader.get(); }
    uint64_t getShaderFlags() const { return _shaderFlags; }
    uint64_t getPassThroughMask() const { return _passThroughMask; } // the flags that an overridden material keeps
    const std::vector<MatSampler>& getSamplers() const { return _samplers; }
    const std::vector<MatUniform>& getUniforms() const { return _uniforms; }

    /// Whether what it overrides looks any different for it.
    bool overridesAnything() const
    {
        return _shaderFlags != 0 || _passThroughMask != ~uint64_t(0) || !_samplers.empty() || !_uniforms.empty();
    }

private:
    bool raiseError(const char* message);
    bool parse(Tokenizer& tokens);
    bool parseSampler(Tokenizer& tokens, float& reflection);
    bool parseUniform(Tokenizer& tokens);

    SmartResPtr<ShaderResource> _shader;
    uint64_t _shaderFlags = 0;
    uint64_t _passThroughMask = ~uint64_t(0);
    std::vector<MatSampler> _samplers;
    std::vector<MatUniform> _uniforms;
};

} // namespace h3dBgfx
