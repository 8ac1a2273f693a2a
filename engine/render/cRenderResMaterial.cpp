/*
 * Changes and reads a material's samplers, values and shader flags through its handle. Without a
 * handle the setters change nothing and the getters return 0 or false.
 */
#include "engine/render/cRenderResMaterial.h"

namespace Zelk
{

void cRenderResMaterial::setTexture(int samplerIndex, const cRenderResTexture& texture)
{
    if (mHandle)
        h3dSetResParamI(mHandle, H3DMatRes::SamplerElem, samplerIndex, H3DMatRes::SampTexResI, texture.getHandle());
}

void cRenderResMaterial::setTexture(const std::string& sampler, const cRenderResTexture& texture, int minLOD,
                                    bool create)
{
    if (mHandle)
        h3dSetMaterialSampler(mHandle, sampler.c_str(), texture.getHandle(), minLOD, create);
}

// Compares the names one by one and returns the first match. The bare handle carries no reference
// of its own; a wrapper made from it adds one.
int cRenderResMaterial::getTexture(const std::string& sampler) const
{
    const int count = mHandle ? h3dGetResElemCount(mHandle, H3DMatRes::SamplerElem) : 0;
    for (int i = 0; i < count; i++)
        if (sampler == h3dGetResParamStr(mHandle, H3DMatRes::SamplerElem, i, H3DMatRes::SampNameStr))
            return h3dGetResParamI(mHandle, H3DMatRes::SamplerElem, i, H3DMatRes::SampTexResI);
    return 0;
}

void cRenderResMaterial::setUniform(const std::string& name, float a, float b, float c, float d, bool create)
{
    if (mHandle)
        h3dSetMaterialUniform(mHandle, name.c_str(), a, b, c, d, create);
}

// The four targets are written only when the name is found, so on false they keep what they held.
// None of the pointers may be null.
bool cRenderResMaterial::getUniform(const std::string& name, float* a, float* b, float* c, float* d) const
{
    constexpr int ELEM = H3DMatRes::UniformElem;
    const int index = mHandle ? h3dFindResElem(mHandle, ELEM, H3DMatRes::UnifNameStr, name.c_str()) : -1;
    if (index < 0)
        return false;
    float* const out[] = {a, b, c, d};
    for (int component = 0; component < 4; component++)
        *out[component] = h3dGetResParamF(mHandle, ELEM, index, H3DMatRes::UnifValueF4, component);
    return true;
}

bool cRenderResMaterial::setShaderFlag(const std::string& flag, bool on)
{
    return mHandle && h3dSetMaterialShaderFlag(mHandle, flag.c_str(), on);
}

} // namespace Zelk
