/*
 * Keeps a model's decoded vertex arrays in memory and makes its GPU buffers from them. Data
 * arrives through one of the two load methods or through mapped streams; createIndexBuffers and
 * createVertexBuffer then replace the buffers as a whole. Drawing in batches uses repeated
 * vertices and a second index buffer, both derived from _batches and _batchCount, so these must be
 * set before the buffers are made. Once the arrays are discarded, isComplete answers false and the
 * vertex buffer can't be made again. Skinning answers and boxes are remembered by vertex range and
 * must be dropped when the vertices change.
 */
#include "h3d-bgfx/hbGeometry.h"

#include "h3d-bgfx/hbHandle.h"
#include "h3d-bgfx/hbModules.h"
#include "h3d-bgfx/hbScene.h"

#include <algorithm>
#include <array>
#include <bit>

namespace h3dBgfx
{

namespace
{

/// A vertex as the GPU reads it; `GeometryResource::decl` describes it.
struct PackedVertex
{
    Vec3f position;
    std::array<int16_t, 4> normal; // 32767 is 1
    std::array<int16_t, 4> tangent;
    VertexStaticData staticData;
};
// 12 + 8 + 8 + 28 bytes. The layout in `decl` adds up to the same, and vertices are copied as raw
// bytes, so a field added here must be added there in the same place.
static_assert(sizeof(PackedVertex) == 56);

std::array<int16_t, 4> pack(const Vec3f& v, float w)
{
    using Floats = float __attribute__((vector_size(16)));
    using Integers = int32_t __attribute__((vector_size(16)));
    using Shorts = int16_t __attribute__((vector_size(8)));
    Floats all = {v.x, v.y, v.z, w};
    all = all < -1.0f ? -1.0f : all; // skinning with scale may stretch a unit vector: it must not wrap around
    all = all > 1.0f ? 1.0f : all;
    // The conversion cuts off the fraction: 0.5 becomes 16383.
    const Integers whole = __builtin_convertvector(all * 32767.0f, Integers);
    return std::bit_cast<std::array<int16_t, 4>>(__builtin_convertvector(whole, Shorts));
}

bgfx::IndexBufferHandle createBuffer(const IndexArray& indices)
{
    // bgfx gets its own copy, so the array may change or go away right after the call.
    return bgfx::createIndexBuffer(bgfx::copy(indices.getBytes().data(), uint32_t(indices.getBytes().size())),
                                   indices.is16Bit() ? BGFX_BUFFER_NONE : BGFX_BUFFER_INDEX32);
}

} // namespace

void GeometryResource::initializationFunc()
{
    // Must run before the first vertex buffer is made. The order and types follow PackedVertex
    // field by field.
    decl.begin()
        .add(bgfx::Attrib::Position, 3, bgfx::AttribType::Float)
        .add(bgfx::Attrib::Normal, 4, bgfx::AttribType::Int16, true)
        .add(bgfx::Attrib::Tangent, 4, bgfx::AttribType::Int16, true)
        .add(bgfx::Attrib::TexCoord0, 2, bgfx::AttribType::Float)
        .add(bgfx::Attrib::Indices, 4, bgfx::AttribType::Uint8, true) // else GLES 3 would feed integers to the shader
        .add(bgfx::Attrib::Weight, 4, bgfx::AttribType::Uint8, true)
        .add(bgfx::Attrib::TexCoord1, 2, bgfx::AttribType::Float)
        .add(bgfx::Attrib::Color0, 4, bgfx::AttribType::Uint8, true)
        .end();
}

uint32_t GeometryResource::getMemoryUsage()
{
    uint32_t sum = 0;
    const ResourceManager& manager = *Modules::_resourceManager;
    for (Resource* resource = manager.getNextResource(ResourceTypes::Geometry, 0); resource;
         resource = manager.getNextResource(ResourceTypes::Geometry, resource->getHandle()))
    {
        const GeometryData& data = static_cast<GeometryResource*>(resource)->_data;
        // 1000 vertices and 3000 indices count as 56000 + 6000 bytes. The limit for 16-bit indices
        // is that of IndexArray.
        sum += data.vertexCount * sizeof(PackedVertex) + data.indexCount * (data.vertexCount > 0x10000 ? 4 : 2);
    }
    return sum;
}

std::unique_ptr<Resource> GeometryResource::clone()
{
    if (!isComplete())
        return Resource::clone();
    // The copy gets buffers of its own, since both resources destroy theirs on release. The
    // batches are copied first because the buffers are built from them; remembered boxes and
    // skinning answers are found anew on demand.
    auto copy = std::make_unique<GeometryResource>(getName(), getFlags());
    copy->setFlag(ResourceFlags::Loaded, isLoaded());
    copy->_data = _data;
    copy->_batchCount = _batchCount;
    copy->_batches = _batches;
    copy->createIndexBuffers();
    copy->createVertexBuffer();
    return copy;
}

void GeometryResource::initDefault()
{
    // Leaves the buffer handles alone, so release destroys those before it comes here.
    _data = {};
    _revision++;
    _writtenStream = 0;
    _batchCount = 1;
    _batches.clear();
    _skinInfos.clear();
    _boxInfos.clear();
}

void GeometryResource::release()
{
    destroyHandle(_indexBuffer);
    destroyHandle(_vertexBuffer);
    destroyHandle(_batchIndexBuffer);
    initDefault();
}

bool GeometryResource::raiseError(const char* message)
{
    // Drops whatever was read before the error, so that no half-filled geometry remains.
    release();
    Modules::_engineLog->writeError("Geometry resource '%s': %s", getName().c_str(), message);
    return false;
}

bool GeometryResource::load(const char* data, int size)
{
    if (!Resource::load(data, size))
        return false;
    if (const char* error = _data.read(data, size, getName().c_str()))
        return raiseError(error);
    _revision++;
    createIndexBuffers();
    createVertexBuffer();
    // Must come after the buffers are made, as they are built from these arrays. Dynamic geometry
    // is drawn from the arrays and keeps them. Positions, joints and morph targets stay in either
    // case.
    if ((getFlags() & ResourceFlags::GeoDiscardData) && !isDynamic())
    {
        _data.indices = {};
        _data.tangentSpaces = {};
        _data.staticData = {};
    }
    Modules::_sceneManager->onGeometryLoaded(*this);
    return true;
}

bool GeometryResource::load(uint32_t vertexCount, uint32_t indexCount)
{
    if (isLoaded())
        return false;
    // No file passes through Resource::load here, so the flag is set by hand.
    setFlag(ResourceFlags::Loaded, true);
    _data.allocate(vertexCount, indexCount);
    _data.joints.resize(1); // as a file without any has: all vertices follow the first, which does nothing
    _revision++;
    return true;
}

void GeometryResource::reset(bool before)
{
    if (before)
    {
        // The data stays in memory and needs no file, except where it was discarded.
        if (!isComplete())
            unload();
        destroyHandle(_indexBuffer);
        destroyHandle(_vertexBuffer);
        destroyHandle(_batchIndexBuffer);
    }
    else
    {
        // Does nothing for discarded geometry, whose index array is empty.
        createIndexBuffers();
        createVertexBuffer();
    }
}

int GeometryResource::getElemCount(int elem)
{
    return elem == H3DGeoRes::GeometryElem ? 1 : Resource::getElemCount(elem);
}

int GeometryResource::getParamI(int param, int index)
{
    switch (param)
    {
    case H3DGeoRes::IndexCountI: return int(_data.indexCount);
    case H3DGeoRes::VertexCountI: return int(_data.vertexCount);
    // With 65536 vertices the highest index is 65535, which still fits.
    case H3DGeoRes::Indices16I: return _data.vertexCount <= 0x10000;
    default: return Resource::getParamI(param, index);
    }
}

void* GeometryResource::mapStream(int stream, int index, bool read, bool write)
{
    if (!read && !write)
        return Resource::mapStream(stream, index, read, write);
    // Tells unmapStream what to rebuild; 0 means nothing. Only one stream is remembered, so unmap
    // a written stream before mapping the next.
    _writtenStream = write ? stream : 0;
    switch (stream)
    {
    case H3DGeoRes::IndexStream: return _data.indices.data();
    case H3DGeoRes::PositionStream: return getPositions().data();
    case H3DGeoRes::TangentSpaceStream: return _data.tangentSpaces.data();
    case H3DGeoRes::StaticStream: return _data.staticData.data();
    default:
        _writtenStream = 0;
        Modules::_engineLog->writeWarning("Geometry resource '%s': Unsupported stream:%d", getName().c_str(), stream);
        return Resource::mapStream(stream, index, read, write);
    }
}

void GeometryResource::unmapStream()
{
    reportStubbed("need to have dynamic geometry for morphing/software skinng/deforming");
    if (_writtenStream == H3DGeoRes::IndexStream)
    {
        createIndexBuffers();
    }
    else if (_writtenStream != 0)
    {
        // The weights or positions may be different now. Mapping already cleared the boxes, but
        // one asked for in the meantime would hold half-written positions.
        _skinInfos.clear();
        _boxInfos.clear();
        createVertexBuffer();
    }
    _writtenStream = 0;
}

void GeometryResource::updateDynamicVertData()
{
    reportStubbed("it now updates all data as there is no separate buffer for different vertex data");
    // Dynamic geometry has no vertex buffer, so nothing happens for it.
    if (bgfx::isValid(_vertexBuffer))
        createVertexBuffer();
}

bool GeometryResource::enableDynamicBatching(uint32_t copies, const std::vector<MeshInfo>& meshes)
{
    // Keeps the indices of the last copy within 16 bits: 32 copies allow 2048 vertices, and 32 *
    // 2048 = 65536. The copies must be at least 1, being a divisor.
    if (isDynamic() || !isComplete() || _data.vertexCount > 0x10000 / copies)
        return false;
    // The mesh list isn't looked at here. A mesh that was left out the first time stays
    // NOT_BATCHED until more copies are asked for or the geometry is loaded again.
    if (_batchCount >= copies || _data.vertexCount == 0)
        return true; // prepared, or not loaded yet
    _batchCount = copies;
    _batches.clear();
    uint32_t start = 0;
    for (const MeshInfo& mesh : meshes)
    {
        // Added in 64 bits, so that a huge range can't wrap around and pass. Meshes beyond the
        // index array are left out. With 4 copies, meshes of 300 and 60 indices start at 0 and
        // 1200.
        if (uint64_t(mesh.firstIndex) + mesh.indexCount <= _data.indexCount)
        {
            _batches.push_back({mesh, start});
            start += mesh.indexCount * copies;
        }
    }
    createIndexBuffers();
    createVertexBuffer();
    return true;
}

uint32_t GeometryResource::getDynamicBatchStart(const MeshInfo& mesh) const
{
    for (const DynamicBatchIndexInfo& batch : _batches)
        if (batch.mesh == mesh)
            return batch.start;
    return NOT_BATCHED;
}

bool GeometryResource::hasSkinningInfo(uint32_t first, uint32_t end)
{
    for (const SkinInfo& info : _skinInfos)
        if (info.first == first && info.end == end)
            return info.skinned;
    // A vertex is rigid when its first joint is 0 and has the full weight of 255; that is also
    // what a file without joint and weight streams gets.
    const auto isSkinned = [](const VertexStaticData& vertex) {
        const uint8_t* weights = vertex.weights;
        return vertex.joints[0] != 0 || weights[0] != 255 || weights[1] != 0 || weights[2] != 0 || weights[3] != 0;
    };
    const auto& vertices = _data.staticData; // empty when it was discarded
    const size_t last = std::min<size_t>(end, vertices.size());
    const bool skinned = first < last && std::any_of(vertices.begin() + first, vertices.begin() + last, isSkinned);
    _skinInfos.push_back({first, end, skinned});
    return skinned;
}

BoundingBox GeometryResource::getBox(uint32_t first, uint32_t end)
{
    for (const BoxInfo& known : _boxInfos)
        if (known.first == first && known.end == end)
            return known.box;

    // Positions are read without a check: first must be below end, and end at most the vertex
    // count.
    const Vec3f* positions = _data.positions.data();
    BoundingBox box = {positions[first], positions[first]};
    for (uint32_t i = first + 1; i < end; i++)
        box = {min(box.min, positions[i]), max(box.max, positions[i])};
    _boxInfos.push_back({first, end, box});
    return box;
}

std::vector<Vec3f>& GeometryResource::getPositions()
{
    // The caller may write through the reference, so the boxes are dropped in advance. Fetch it
    // anew for each round of changes: a getBox in between would remember the old positions.
    _boxInfos.clear();
    return _data.positions;
}

void GeometryResource::packVertices(uint32_t first, uint32_t count, uint8_t* destination) const
{
    const Vec3f* positions = _data.positions.data();
    const VertexTangentSpace* spaces = _data.tangentSpaces.data();
    const VertexStaticData* staticData = _data.staticData.data();

    auto* vertex = reinterpret_cast<PackedVertex*>(destination);
    std::array<int16_t, 4> normal = {}, tangent = {};
    for (uint32_t i = first; i < first + count; i++, vertex++)
    {
        // The first vertex of the range has nothing before it to compare with, and index -1 would
        // be read when the range starts at 0.
        if (i == first || std::memcmp(&spaces[i], &spaces[i - 1], sizeof *spaces) != 0) // a face's corners share them
        {
            normal = pack(spaces[i].normal, 0.0f);
            tangent = pack(spaces[i].tangent, spaces[i].handedness);
        }
        vertex->position = positions[i];
        vertex->normal = normal;
        vertex->tangent = tangent;
        vertex->staticData = staticData[i];
    }
}

void GeometryResource::createIndexBuffers()
{
    if (_data.indices.empty() || _data.vertexCount == 0)
        return;
    destroyHandle(_indexBuffer);
    _indexBuffer = createBuffer(_data.indices);

    destroyHandle(_batchIndexBuffer);
    if (_batches.empty())
        return;
    const DynamicBatchIndexInfo& last = _batches.back();
    // The last batch ends where the buffer ends. 16 bits suffice for the raised indices too,
    // because enableDynamicBatching limits copies times vertices to 65536.
    IndexArray repeated(_data.vertexCount, last.start + last.mesh.indexCount * _batchCount);
    uint32_t written = 0;
    for (const DynamicBatchIndexInfo& batch : _batches)
    {
        // Copies of one mesh lie one after another, so drawing fewer is drawing a shorter range: 3
        // copies of a 300-index mesh are the first 900 indices from its start. In a geometry of
        // 100 vertices, index 7 becomes 207 in copy 2.
        for (uint32_t copy = 0; copy < _batchCount; copy++)
            for (uint32_t i = 0; i < batch.mesh.indexCount; i++)
                repeated.set(written++, _data.indices[batch.mesh.firstIndex + i] + copy * _data.vertexCount);
    }
    _batchIndexBuffer = createBuffer(repeated);
}

void GeometryResource::createVertexBuffer()
{
    if (isDynamic() || !isComplete() || _data.vertexCount == 0 || _data.indexCount == 0)
        return;
    const uint32_t copySize = _data.vertexCount * sizeof(PackedVertex);
    // bgfx frees this memory itself once the buffer has been made from it.
    const bgfx::Memory* memory = bgfx::alloc(copySize * _batchCount);
    packVertices(0, _data.vertexCount, memory->data);
    // Starts at 1: the first copy keeps its own joints, so drawing through the plain index buffer
    // still skins correctly. The mark is a single byte, which tells 256 copies apart.
    for (uint32_t copy = 1; copy < _batchCount; copy++)
    {
        uint8_t* vertices = memory->data + copy * copySize;
        std::memcpy(vertices, memory->data, copySize);
        for (uint32_t i = 0; i < _data.vertexCount; i++)
        {
            // The shader finds a copy's matrix by the first joint index.
            vertices[i * sizeof(PackedVertex) + offsetof(PackedVertex, staticData.joints)] = uint8_t(copy);
        }
    }
    destroyHandle(_vertexBuffer);
    _vertexBuffer = bgfx::createVertexBuffer(memory, decl);
}

} // namespace h3dBgfx
