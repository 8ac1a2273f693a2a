/*
 * Describes a model as text, from a geometry's name and a list of meshes, and loads that text as
 * if it came from a model file.
 */
#include "engine/render/cRenderResModel.h"

#include "engine/core/cSingleton.h"
#include "engine/render/cRenderRoot.h"

namespace Zelk
{

static std::string quoted(const std::string& text)
{
    return '"' + text + '"';
}

// Names are put in quotes but not escaped, so they must not contain a quote themselves. The
// primitive type is written as its number, such as 2 for Lines.
std::string sRenderResModelMeshDesc::print(const std::string& model, const std::string& geometry,
                                           const std::vector<sRenderResModelMeshDesc>& meshes)
{
    std::string text = "Model " + quoted(model) + " { geometry=" + quoted(geometry) + " ";
    for (const sRenderResModelMeshDesc& mesh : meshes)
    {
        text += "Mesh " + quoted(mesh.name) + " { primType=" + std::to_string(mesh.primitiveType) +
                " material=" + quoted(mesh.material) + " batchStart=" + std::to_string(mesh.batchStart) +
                " batchCount=" + std::to_string(mesh.batchCount) + " vertRStart=" + std::to_string(mesh.vertRStart) +
                " vertREnd=" + std::to_string(mesh.vertREnd) + " }";
    }
    return text + "}";
}

void cRenderResModel::loadWithGeometry()
{
    if (mHandle)
        cSingleton<cRenderRoot>::mSingleton->loadResourceWithGeometry(mHandle);
}

void cRenderResModel::load(const std::string& geometry, const std::vector<sRenderResModelMeshDesc>& meshes)
{
    const std::string text = sRenderResModelMeshDesc::print(getName(), geometry, meshes);
    // The size counts the closing zero too, so that the end of the text can be found within the
    // data.
    load(text.c_str(), int(text.size()) + 1);
}

cRenderResGeometry cRenderResModel::getGeometry() const
{
    return cRenderResGeometry(mHandle ? h3dGetResParamI(mHandle, H3DModelRes::ModelElem, 0, H3DModelRes::GeoResI) : 0);
}

} // namespace Zelk
