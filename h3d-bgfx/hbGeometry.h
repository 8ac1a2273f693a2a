#pragma once

#include "h3d-bgfx/hbMath.h"
#include "h3d-bgfx/hbResource.h"

#include <bgfx/bgfx.h>

#include <cstdint>
#include <cstring>
#include <string>
#include <vector>

namespace h3dBgfx
{

struct Joint
{
    Matrix4f invBindMat; // from the model's rest pose into the joint's own space
};

/// What a morph target adds to one vertex at full weight.
struct MorphDiff
{
    uint32_t vertex = 0;
    Vec3f position;
    Vec3f normal;
    Vec3f tangent;
};

struct MorphTarget
{
    std::string name;
    std::vector<MorphDiff> diffs;
};

// The decoded vertex data, one array each. The host maps these arrays, so their layout is fixed.
struct VertexTangentSpace
{
    Vec3f normal;
    Vec3f tangent;
    float handedness = 0.0f; // of the bitangent, 1 or -1
};
struct VertexStaticData
{
    float texCoord0[2] = {};
    uint8_t joints[4] = {};
    uint8_t weights[4] = {}; // 255 is 1
    float texCoord1[2] = {};
    uint8_t color[4] = {}; // red, green, blue, alpha
};

/// Indices of 16 bits where those suffice, else of 32.
class IndexArray
{
public:
    IndexArray() = default;
    IndexArray(uint32_t vertexCount, uint32_t indexCount)
        : _size(vertexCount <= 0x10000 ? 2 : 4), _bytes(size_t(indexCount) * _size)
    {}

    bool is16Bit() const { return _size == 2; }
    bool empty() const { return _bytes.empty(); }
    uint32_t operator[](size_t i) const { return is16Bit() ? get<uint16_t>(i) : get<uint32_t>(i); }
    void set(size_t i, uint32_t index)
    {
        if (is16Bit())
            put(i, uint16_t(index));
        else
            put(i, index);
    }

    uint8_t* data() { return _bytes.data(); }
    const std::vector<uint8_t>& getBytes() const { return _bytes; }

private:
    template <class T>
    T get(size_t i) const
    {
        T index;
        std::memcpy(&index, &_bytes[i * sizeof(T)], sizeof(T));
        return index;
    }
    template <class T>
    void put(size_t i, T index)
    {
        std::memcpy(&_bytes[i * sizeof(T)], &index, sizeof(T));
    }

    uint32_t _size = 2; // bytes an index
    std::vector<uint8_t> _bytes;
};

/// The content of a geometry file, decoded. Arrays that were discarded are empty.
struct GeometryData
{
    uint32_t vertexCount = 0;
    uint32_t indexCount = 0;
    IndexArray indices;
    std::vector<Vec3f> positions;
    std::vector<VertexTangentSpace> tangentSpaces;
    std::vector<VertexStaticData> staticData;
    std::vector<Joint> joints;
    BoundingBox skeletonBox; // of the joints at rest, and the origin
    std::vector<MorphTarget> morphTargets;

    void allocate(uint32_t vertices, uint32_t indices, const VertexStaticData& vertex = {});

    /// Null, or what is wrong with the file. The name is for warnings.
    const char* read(const char* data, int size, const char* name);
};

/// A range of the indices: what one mesh draws.
struct MeshInfo
{
    uint32_t firstIndex = 0;
    uint32_t indexCount = 0;

    bool operator==(const MeshInfo&) const = default;
};

/// The vertices and triangles of a model. All its meshes share one geometry and draw ranges of it.
///
/// Data comes from a binary file, or from the host, which makes an empty geometry and fills the mapped streams. The
/// decoded arrays stay in memory for ray tests, for skinning and morphing on the CPU, and to make the GPU buffers anew.
/// Indices have 16 bits as long as those suffice.
class GeometryResource final : public Resource
{
public:
    GeometryResource(const std::string& name, uint32_t flags) : Resource(ResourceTypes::Geometry, name, flags) {}
    ~GeometryResource() override { GeometryResource::release(); }

    static void initializationFunc();
    static uint32_t getMemoryUsage(); // bytes of all geometries on the GPU

    std::unique_ptr<Resource> clone() override;
    void initDefault() override;
    void release() override;
    bool load(const char* data, int size) override;
    bool load(uint32_t vertexCount, uint32_t indexCount); // all zero, without GPU buffers until a stream is unmapped
    void reset(bool before) override;

    int getElemCount(int elem) override;
    int getParamI(int param, int index) override;
    void* mapStream(int stream, int index, bool read, bool write) override;
    void unmapStream() override;

    /// Hands changed positions and tangent spaces to the GPU.
    void updateDynamicVertData();

    /// Prepares the geometry for drawing up to `copies` of each listed mesh at once: the GPU gets that many copies of
    /// the vertices, each marked with its number. False when the vertices are too many, or their data was discarded.
    bool enableDynamicBatching(uint32_t copies, const std::vector<MeshInfo>& meshes);

    uint32_t getBatchCount() const { return _batchCount; } // the copies that it is prepared for

    /// Where the repeated indices of a mesh begin; `NOT_BATCHED` for one that was not listed.
    uint32_t getDynamicBatchStart(const MeshInfo& mesh) const;
    static constexpr uint32_t NOT_BATCHED = 0xFFFFFFFF;

    /// Whether any vertex in [first, end) follows another joint than the first.
    bool hasSkinningInfo(uint32_t first, uint32_t end);

    /// Around the vertices in [first, end), which must be at least one.
    BoundingBox getBox(uint32_t first, uint32_t end);

    /// Writes vertices as the GPU reads them, `decl.getStride()` bytes each.
    void packVertices(uint32_t first, uint32_t count, uint8_t* destination) const;

    bool isDynamic() const { return (getFlags() & ResourceFlags::GeoDynamic) != 0; } // drawn from the CPU arrays
    const GeometryData& getData() const { return _data; }
    uint32_t getRevision() const { return _revision; } // changes with every loading and unloading

    /// For whoever moves the vertices on the CPU; `updateDynamicVertData` shows the result.
    std::vector<Vec3f>& getPositions();
    std::vector<VertexTangentSpace>& getTangentSpaces() { return _data.tangentSpaces; }

    bgfx::IndexBufferHandle getIndexBuffer() const { return _indexBuffer; }
    bgfx::IndexBufferHandle getBatchIndexBuffer() const { return _batchIndexBuffer; }
    bgfx::VertexBufferHandle getVertexBuffer() const { return _vertexBuffer; }

    static inline bgfx::VertexLayout decl; // of all model geometry

private:
    struct DynamicBatchIndexInfo
    {
        MeshInfo mesh;
        uint32_t start = 0; // in the batch index buffer
    };
    struct SkinInfo
    {
        uint32_t first = 0, end = 0;
        bool skinned = false;
    };
    struct BoxInfo
    {
        uint32_t first = 0, end = 0;
        BoundingBox box;
    };

    bool raiseError(const char* message);
    bool isComplete() const { return _data.staticData.size() == _data.vertexCount; } // nothing was discarded
    void createIndexBuffers();
    void createVertexBuffer();

    GeometryData _data;
    uint32_t _revision = 0;
    int _writtenStream = 0; // the one that is mapped for writing

    bgfx::IndexBufferHandle _indexBuffer = BGFX_INVALID_HANDLE;
    bgfx::VertexBufferHandle _vertexBuffer = BGFX_INVALID_HANDLE; // none for dynamic geometry

    uint32_t _batchCount = 1; // copies of the vertices on the GPU
    std::vector<DynamicBatchIndexInfo> _batches;
    bgfx::IndexBufferHandle _batchIndexBuffer = BGFX_INVALID_HANDLE;

    std::vector<SkinInfo> _skinInfos; // answers of hasSkinningInfo
    std::vector<BoxInfo> _boxInfos;   // answers of getBox
};

} // namespace h3dBgfx
