#pragma once

#include "engine/render/cRenderResTexture.h"

namespace Zelk
{

/// A shader with its textures, values and switches.
class cRenderResMaterial : public cRenderResource
{
public:
    explicit cRenderResMaterial(int handle = 0) : cRenderResource(handle) {}
    explicit cRenderResMaterial(const std::string& name, int flags = 0)
        : cRenderResource(h3dBgfx::ResourceTypes::Material, name, flags)
    {}

    void setTexture(int samplerIndex, const cRenderResTexture& texture);
    /// `create` adds the sampler when the material has none of that name.
    void setTexture(const std::string& sampler, const cRenderResTexture& texture, int minLOD, bool create);
    int getTexture(const std::string& sampler) const; // its handle

    /// `create` adds the value when the material has none of that name.
    void setUniform(const std::string& name, float a, float b, float c, float d, bool create);
    bool getUniform(const std::string& name, float* a, float* b, float* c, float* d) const;

    bool setShaderFlag(const std::string& flag, bool on);
};

} // namespace Zelk
