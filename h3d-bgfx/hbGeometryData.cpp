/*
 * Decodes the bytes of a geometry file into the arrays of GeometryData. The parts are read
 * strictly in file order: header, joints, vertex streams, indices, morph targets. Each part relies
 * on the earlier ones, as the vertex count sizes the streams and the index format and bounds the
 * morph vertices. Two kinds of failure exist: wrong content returns a message at once, while a
 * file that ends too early only makes the DataReader invalid, which GeometryData::read checks at
 * its end. On failure the arrays may be partly filled, and the caller has to drop them.
 */
#include "h3d-bgfx/hbDataReader.h"
#include "h3d-bgfx/hbGeometry.h"
#include "h3d-bgfx/hbModules.h"

#include <algorithm>
#include <cmath>

/// The reader of geometry files.

namespace h3dBgfx
{

namespace
{

constexpr uint32_t OLD_VERSION = 5; // always with 32-bit indices
constexpr uint32_t NEW_VERSION = 6;
constexpr uint32_t FORMAT_16_BIT = 2; // of indices
constexpr uint32_t NAME_LENGTH = 256;
constexpr uint32_t MAX_PLAIN_VERTICES = 0x10000; // a file without vertex data may still claim that many
constexpr uint32_t MANY_JOINTS = 75;

// Undoes the scaling of packed normals: 32767 becomes 1. The lowest value, -32768, comes out
// slightly below -1.
constexpr float SNORM = 1.0f / 32767.0f;

template <class T>
T at(const char* data)
{
    T value;
    // Values in the file may lie at any address, so they are copied out instead of read through a
    // cast pointer.
    std::memcpy(&value, data, sizeof(T));
    return value;
}

void decodePosition(GeometryData& geometry, uint32_t i, const char* data, uint32_t)
{
    geometry.positions[i] = at<Vec3f>(data);
}

void decodeNormal(GeometryData& geometry, uint32_t i, const char* data, uint32_t)
{
    geometry.tangentSpaces[i].normal = {at<int16_t>(data) * SNORM, at<int16_t>(data + 2) * SNORM,
                                        at<int16_t>(data + 4) * SNORM};
}

/// Two numbers hold a unit vector; their lowest bits hold the signs of its z and of the bitangent.
void decodeTangent(GeometryData& geometry, uint32_t i, const char* data, uint32_t)
{
    const int16_t a = at<int16_t>(data), b = at<int16_t>(data + 2);
    // Rounding can push x * x + y * y above 1; without the max the root would be NaN. The sign
    // bits stay part of the numbers, an error of at most 1/32767. With a = 19661 and b = 0, x is
    // about 0.6, z about +0.8 since a is odd, and the handedness 1 since b is even.
    const float x = a * SNORM, y = b * SNORM, z = std::sqrt(std::max(0.0f, 1.0f - x * x - y * y));
    geometry.tangentSpaces[i].tangent = {x, y, (a & 1) ? z : -z};
    geometry.tangentSpaces[i].handedness = (b & 1) ? -1.0f : 1.0f;
}

void decodeJoints(GeometryData& geometry, uint32_t i, const char* data, uint32_t)
{
    std::memcpy(geometry.staticData[i].joints, data, 4);
}

void decodeWeights(GeometryData& geometry, uint32_t i, const char* data, uint32_t)
{
    std::memcpy(geometry.staticData[i].weights, data, 4);
}

void decodeTexCoord(float* coordinates, const char* data, uint32_t size)
{
    // Eight bytes are two floats. Four bytes are two 16-bit numbers that cover 0 to 1 only: 13107
    // becomes 0.2.
    for (int axis = 0; axis < 2; axis++)
        coordinates[axis] = size == 8 ? at<float>(data + axis * 4) : float(at<uint16_t>(data + axis * 2)) / 65535.0f;
}

void decodeTexCoord0(GeometryData& geometry, uint32_t i, const char* data, uint32_t size)
{
    decodeTexCoord(geometry.staticData[i].texCoord0, data, size);
}

void decodeTexCoord1(GeometryData& geometry, uint32_t i, const char* data, uint32_t size)
{
    decodeTexCoord(geometry.staticData[i].texCoord1, data, size);
}

void decodeColor(GeometryData& geometry, uint32_t i, const char* data, uint32_t size)
{
    std::memcpy(geometry.staticData[i].color, data, 3);
    // Colours of three bytes have no alpha and become opaque.
    geometry.staticData[i].color[3] = size == 4 ? uint8_t(data[3]) : 255;
}

// Runs one vertex decoder over a whole stream. The decoder is a template argument, so the table
// needs a single function pointer for each stream, called once.
template <void (*decodeVertex)(GeometryData& geometry, uint32_t vertex, const char* data, uint32_t size)>
void decode(GeometryData& geometry, const char* data, uint32_t size)
{
    for (uint32_t i = 0; i < geometry.vertexCount; i++, data += size)
        decodeVertex(geometry, i, data, size);
}

// What readStream knows about one kind of vertex stream. The decoders trust the size they are
// given, so it must match one of the two sizes before they run.
struct StreamFormat
{
    uint32_t id;
    uint32_t size, otherSize; // of one element; both are read
    void (*decode)(GeometryData& geometry, const char* data, uint32_t size);
    const char* error;
};

// Streams are found by id, not by position, so gaps are fine: a stream with id 3 is skipped with a
// warning.
constexpr StreamFormat STREAM_FORMATS[] = {
    {0, 12, 12, decode<decodePosition>, "Invalid position base stream"},
    {1, 6, 6, decode<decodeNormal>, "Invalid normal base stream"},
    {2, 4, 4, decode<decodeTangent>, "Invalid tangent base stream"},
    {4, 4, 4, decode<decodeJoints>, "Invalid joint stream"},
    {5, 4, 4, decode<decodeWeights>, "Invalid weight stream"},
    {6, 8, 4, decode<decodeTexCoord0>, "Invalid texCoord1 stream"},
    {7, 8, 4, decode<decodeTexCoord1>, "Invalid texCoord2 stream"},
    {8, 4, 3, decode<decodeColor>, "Invalid color stream"},
};

struct MorphStreamFormat
{
    Vec3f MorphDiff::*target;
    const char* error;
};

// Here the position in the table is the id, so the order matters.
constexpr MorphStreamFormat MORPH_STREAM_FORMATS[] = {
    {&MorphDiff::position, "Invalid position morph stream"},
    {&MorphDiff::normal, "Invalid normal morph stream"},
    {&MorphDiff::tangent, "Invalid tangent morph stream"},
};

void readJoints(DataReader& file, const char* name, GeometryData& geometry)
{
    const uint32_t count = file.read<uint32_t>();
    // Proves that the file holds that many matrices before room is made for them. A count that is
    // too large leaves the reader invalid, which ends the reading later.
    const char* data = file.take(count, sizeof(Matrix4f));
    if (!data)
        return;
    if (count > MANY_JOINTS)
    {
        Modules::_engineLog->writeWarning(
            "Geometry resource '%s': Model has more than 75 joints; this may cause defective behavior", name);
    }
    geometry.joints.resize(std::max(count, 1u)); // without any: one that does nothing
    for (uint32_t i = 0; i < count; i++)
    {
        geometry.joints[i].invBindMat = at<Matrix4f>(data + uint64_t(i) * sizeof(Matrix4f));
        // The inverse leads from the joint's space back to the model's, so its translation is
        // where the joint rests.
        const Vec3f position = geometry.joints[i].invBindMat.inverted().getTranslation();
        geometry.skeletonBox = {min(geometry.skeletonBox.min, position), max(geometry.skeletonBox.max, position)};
    }
}

const char* readStream(DataReader& file, const char* name, GeometryData& geometry)
{
    const uint32_t id = file.read<uint32_t>();
    const uint32_t size = file.read<uint32_t>();
    // Moves past the stream before its id is looked at, so that an unknown one is skipped and the
    // next starts at the right place.
    const char* data = file.take(geometry.vertexCount, size);
    if (!data)
        return nullptr;
    const StreamFormat* format = std::find_if(std::begin(STREAM_FORMATS), std::end(STREAM_FORMATS),
                                              [id](const StreamFormat& known) { return known.id == id; });
    if (format == std::end(STREAM_FORMATS))
    {
        Modules::_engineLog->writeWarning("Geometry resource '%s': Ignoring unsupported vertex base stream", name);
        return nullptr;
    }
    if (size != format->size && size != format->otherSize)
        return format->error;
    format->decode(geometry, data, size);
    return nullptr;
}

void readIndices(DataReader& file, uint32_t version, GeometryData& geometry)
{
    const uint32_t count = file.read<uint32_t>();
    // The old version has no format field, and the short circuit keeps it from being read there;
    // reading it would shift everything that follows.
    const uint32_t size = version == NEW_VERSION && file.read<uint32_t>() == FORMAT_16_BIT ? 2 : 4;
    const char* data = file.take(count, size);
    if (!data)
        return;
    geometry.indexCount = count;
    // The width in memory follows the vertex count, not the file: 32-bit indices of a model with
    // 1000 vertices are stored in 16 bits. The vertex count must therefore be known by now.
    geometry.indices = IndexArray(geometry.vertexCount, count);
    for (uint32_t i = 0; i < count; i++)
    {
        const char* index = data + uint64_t(i) * size;
        geometry.indices.set(i, size == 2 ? at<uint16_t>(index) : at<uint32_t>(index));
    }
}

const char* readMorphStream(DataReader& file, const char* name, MorphTarget& target)
{
    const uint32_t id = file.read<uint32_t>();
    const uint32_t size = file.read<uint32_t>();
    // One element for each changed vertex, so the target's list must have its size before its
    // streams are read.
    const char* data = file.take(target.diffs.size(), size);
    if (!data)
        return nullptr;
    if (id >= std::size(MORPH_STREAM_FORMATS))
    {
        Modules::_engineLog->writeWarning("Geometry resource '%s': Ignoring unsupported vertex morph stream", name);
        return nullptr;
    }
    if (size != sizeof(Vec3f))
        return MORPH_STREAM_FORMATS[id].error;
    for (MorphDiff& diff : target.diffs)
    {
        diff.*MORPH_STREAM_FORMATS[id].target = at<Vec3f>(data);
        data += sizeof(Vec3f);
    }
    return nullptr;
}

const char* readMorphTarget(DataReader& file, const char* name, GeometryData& geometry)
{
    MorphTarget& target = geometry.morphTargets.emplace_back();
    target.name = file.readName(NAME_LENGTH);
    const uint32_t count = file.read<uint32_t>();
    const char* vertices = file.take(count, sizeof(uint32_t));
    if (!vertices)
        return nullptr;
    target.diffs.resize(count);
    for (uint32_t i = 0; i < count; i++)
    {
        target.diffs[i].vertex = at<uint32_t>(vertices + uint64_t(i) * sizeof(uint32_t));
        // Checked once here, so that users of the target can index the vertex arrays with it
        // directly.
        if (target.diffs[i].vertex >= geometry.vertexCount)
            return "Morph target with an invalid vertex";
    }
    const uint32_t streamCount = file.read<uint32_t>();
    for (uint32_t i = 0; i < streamCount && file.isValid(); i++)
        if (const char* error = readMorphStream(file, name, target))
            return error;
    return nullptr;
}

} // namespace

/// As `assign`, but in blocks: one by one, vertices of odd sizes take several times as long.
template <class Vertex>
static void fill(std::vector<Vertex>& stream, size_t count, const Vertex& vertex)
{
    std::array<Vertex, 128> block;
    block.fill(vertex);
    stream.clear();
    stream.reserve(count);
    // 300 vertices go in as 128, 128 and 44. The room was reserved, so no block makes the array
    // move.
    while (stream.size() < count)
        stream.insert(stream.end(), block.begin(), block.begin() + std::min(block.size(), count - stream.size()));
}

void GeometryData::allocate(uint32_t vertices, uint32_t indexTotal, const VertexStaticData& vertex)
{
    // Joints, skeleton box and morph targets stay untouched, which lets `read` load the joints
    // first.
    vertexCount = vertices;
    indexCount = indexTotal;
    indices = IndexArray(vertices, indexTotal);
    fill(positions, vertices, {});
    fill(tangentSpaces, vertices, {});
    fill(staticData, vertices, vertex);
}

const char* GeometryData::read(const char* data, int size, const char* name)
{
    static constexpr const char* INVALID = "Invalid geometry resource";

    DataReader file(data, size);
    const uint32_t magic = file.read<uint32_t>();
    const uint32_t version = file.read<uint32_t>();
    if (!file.isValid() || std::memcmp(&magic, "H3DG", 4) != 0)
        return INVALID;
    if (version != OLD_VERSION && version != NEW_VERSION)
        return "Unsupported version of geometry file";

    readJoints(file, name, *this);
    const uint32_t streamCount = file.read<uint32_t>();
    const uint32_t vertices = file.read<uint32_t>();
    // The arrays take 68 bytes a vertex and are made before the streams are read. So a count above
    // 65536 is believed only if at least one byte a vertex is left: 200000 vertices need 200000
    // more bytes.
    if (!file.isValid() || vertices > std::max<uint64_t>(MAX_PLAIN_VERTICES, file.getLeft()))
        return INVALID;
    allocate(vertices, 0, {.weights = {255}}); // without other weights a vertex follows its first joint
    // A huge stream count does no harm: each round reads at least 8 bytes, so the loop ends with
    // the file.
    for (uint32_t i = 0; i < streamCount && file.isValid(); i++)
        if (const char* error = readStream(file, name, *this))
            return error;
    readIndices(file, version, *this);
    const uint32_t morphCount = file.read<uint32_t>();
    for (uint32_t i = 0; i < morphCount && file.isValid(); i++)
        if (const char* error = readMorphTarget(file, name, *this))
            return error;
    // Catches a file that ended early in one of the parts above, whose readers return without a
    // message then.
    return file.isValid() ? nullptr : INVALID;
}

} // namespace h3dBgfx
