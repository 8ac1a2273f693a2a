#pragma once

#include "engine/core/vecmath.h"
#include "engine/render/cRenderResource.h"

#include <vector>

namespace Zelk
{

/// A mesh made in code. Each stream holds one value for each vertex; those that stay empty are left out.
struct cRenderResGeometryData
{
    std::vector<vec3> positions;
    std::vector<uint32_t> indices;
    std::vector<vec3> normals; // of length 1
    std::vector<vec2> texCoords;
    std::vector<vec2> texCoords2; // of a lightmap
    std::vector<uint32_t> colors; // the lowest byte is red, then green, blue and alpha

    /// What a geometry file would hold. Empty without vertices or indices.
    std::string makeImage() const;
};

/// The streams of a loaded geometry, as they lie in memory.
enum class eRenderResGeometryStream
{
    Indices = H3DGeoRes::IndexStream,
    Positions = H3DGeoRes::PositionStream,
    TangentSpace = H3DGeoRes::TangentSpaceStream,
    Static = H3DGeoRes::StaticStream,
};

class cRenderResGeometry : public cRenderResource
{
public:
    explicit cRenderResGeometry(int handle = 0) : cRenderResource(handle) {}
    explicit cRenderResGeometry(const std::string& name, int flags = 0)
        : cRenderResource(h3dBgfx::ResourceTypes::Geometry, name, flags)
    {}

    using cRenderResource::load;
    void load(const cRenderResGeometryData& data);

    int getVertexCount() const { return getParam(H3DGeoRes::VertexCountI); }
    int getIndexCount() const { return getParam(H3DGeoRes::IndexCountI); }
    bool isIndices16bit() const { return getParam(H3DGeoRes::Indices16I) != 0; }

    /// Where the stream may be read and written. What was written is drawn after `unmapStream`.
    void* mapStream(eRenderResGeometryStream stream, bool read, bool write);
    void unmapStream();

private:
    int getParam(int param) const;
};

} // namespace Zelk
