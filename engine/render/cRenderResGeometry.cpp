/*
 * Turns vertex streams made in code into the bytes of a geometry file and loads them as such, and
 * passes questions about a loaded geometry on by its handle. Without a handle the answers are 0 or
 * null. A stream taken with mapStream is given back with unmapStream.
 */
#include "engine/render/cRenderResGeometry.h"

#include "engine/io/bytes.h"

namespace Zelk
{

namespace
{

/// The streams of a geometry file, by their ids there.
enum eStream : uint32_t
{
    Positions = 0,
    Normals = 1,
    TexCoords = 6,
    TexCoords2 = 7,
    Colors = 8,
};

struct sPackedNormal
{
    int16_t x, y, z;
};

// Each component must lie between -1 and 1 to fit into 16 bits. The cast cuts off the fraction, so
// 0.5 becomes 16383.
sPackedNormal pack(const vec3& n)
{
    constexpr float ONE = 32767.0f;
    return {int16_t(n.x * ONE), int16_t(n.y * ONE), int16_t(n.z * ONE)};
}

// Writes the id, the size of one value, then the values. Their number isn't stored here: the one
// vertex count ahead of the streams holds for all, so each stream must be as long as the
// positions.
template <class T>
void appendStream(std::string& image, eStream id, const std::vector<T>& values)
{
    appendValue(image, uint32_t(id));
    appendValue(image, uint32_t(sizeof(T)));
    image.append(reinterpret_cast<const char*>(values.data()), values.size() * sizeof(T));
}

} // namespace

std::string cRenderResGeometryData::makeImage() const
{
    constexpr uint32_t VERSION = 5, JOINT_COUNT = 0, MORPH_TARGET_COUNT = 0;
    std::string image;
    if (positions.empty() || indices.empty())
        return image;

    image = "H3DG";
    appendValue(image, VERSION);
    appendValue(image, JOINT_COUNT);
    // Must match the streams appended below: the positions always count, and each other stream
    // adds 1 when it isn't empty, so positions with normals give 2.
    appendValue(image, uint32_t(1 + !normals.empty() + !texCoords.empty() + !texCoords2.empty() + !colors.empty()));
    appendValue(image, uint32_t(positions.size()));
    appendStream(image, Positions, positions);
    if (!normals.empty())
    {
        std::vector<sPackedNormal> packed(normals.size());
        std::transform(normals.begin(), normals.end(), packed.begin(), pack);
        appendStream(image, Normals, packed);
    }
    if (!texCoords.empty())
        appendStream(image, TexCoords, texCoords);
    if (!texCoords2.empty())
        appendStream(image, TexCoords2, texCoords2);
    if (!colors.empty())
        appendStream(image, Colors, colors);
    appendValue(image, uint32_t(indices.size()));
    image.append(reinterpret_cast<const char*>(indices.data()), indices.size() * sizeof(uint32_t));
    appendValue(image, MORPH_TARGET_COUNT);
    return image;
}

void cRenderResGeometry::load(const cRenderResGeometryData& data)
{
    const std::string image = data.makeImage();
    load(image.data(), int(image.size()));
}

int cRenderResGeometry::getParam(int param) const
{
    return mHandle ? h3dGetResParamI(mHandle, H3DGeoRes::GeometryElem, 0, param) : 0;
}

void* cRenderResGeometry::mapStream(eRenderResGeometryStream stream, bool read, bool write)
{
    return mHandle ? h3dMapResStream(mHandle, H3DGeoRes::GeometryElem, 0, int(stream), read, write) : nullptr;
}

void cRenderResGeometry::unmapStream()
{
    if (mHandle)
        h3dUnmapResStream(mHandle);
}

} // namespace Zelk
