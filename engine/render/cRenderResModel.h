#pragma once

#include "engine/render/cRenderResGeometry.h"

namespace Zelk
{

namespace eRenderPrimitiveType
{
enum Enum
{
    Triangles = 0,
    Lines = 2,
};
}

/// One mesh of a model made in code: a range of the geometry's indices, drawn with one material.
struct sRenderResModelMeshDesc
{
    std::string name;
    std::string material; // resource name
    int batchStart = 0;   // first index
    int batchCount = 0;   // indices
    int vertRStart = 0;   // first vertex
    int vertREnd = 0;     // last vertex
    eRenderPrimitiveType::Enum primitiveType = eRenderPrimitiveType::Triangles;

    /// The text of a model with these meshes, as a model file would hold it.
    static std::string print(const std::string& model, const std::string& geometry,
                             const std::vector<sRenderResModelMeshDesc>& meshes);
};

/// The blueprint of model nodes: names a geometry and says with which materials its parts are drawn.
class cRenderResModel : public cRenderResource
{
public:
    explicit cRenderResModel(int handle = 0) : cRenderResource(handle) {}
    explicit cRenderResModel(const std::string& name, int flags = 0)
        : cRenderResource(h3dBgfx::ResourceTypes::Model, name, flags)
    {}

    void loadWithGeometry(); // from their files, at once, unless they are loaded

    using cRenderResource::load;
    void load(const std::string& geometry, const std::vector<sRenderResModelMeshDesc>& meshes);

    cRenderResGeometry getGeometry() const;
};

} // namespace Zelk
