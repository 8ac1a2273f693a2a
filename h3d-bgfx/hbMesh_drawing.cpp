/*
 * Hands the visible meshes to bgfx for several commands in one pass over the visibility list. Each
 * drawable mesh either waits in a Batch with equal meshes of other models or becomes a Draw in the
 * Look that shares its material and state. Full batches go out at once, the remaining ones after
 * the walk, and then each Look draws its list once per command. Matrices are written to bgfx a
 * single time and referred to by index from all commands. Groups, looks and batches keep their
 * memory from render to render, so each must be left empty after use.
 */
#include "h3d-bgfx/hbMesh.h"
#include "h3d-bgfx/hbModules.h"
#include "h3d-bgfx/hbTransientVertices.h"

#include <algorithm>
#include <bit>
#include <span>

namespace h3dBgfx
{

static constexpr uint32_t MAX_SKIN_MATRICES = 100;
static constexpr uint16_t MATRICES_AT_ONCE = 128; // taken from bgfx

namespace
{

using Commands = std::span<const RenderableCommand>;

/// What belongs together in one render, by its key. Only the memory is kept for the next.
template <class Group>
class Groups
{
public:
    /// A new group begins with these commands.
    Group& find(const typename Group::Key& key, Commands commands)
    {
        // The product wraps at 32 bits and the shift leaves its top ten, so the slot is 0 to 1023,
        // the size of _indices.
        uint32_t& index = _indices[key.getHint() * 0x9E3779B9u >> 22]; // ten bits, well mixed
        // The slot is only a guess: it may stem from an earlier render or from another key with
        // the same hint. The range test must come first, because _groups can be shorter than the
        // index.
        if (index >= _used || _groups[index].key != key)
            index = search(key, commands);
        // The reference holds until the next find, which may move the groups.
        return _groups[index];
    }

    /// All of them. The next `find` begins anew.
    std::span<Group> take() { return {_groups.data(), std::exchange(_used, 0)}; }

private:
    uint32_t search(const typename Group::Key& key, Commands commands)
    {
        const auto end = _groups.begin() + _used;
        const auto known = std::find_if(_groups.begin(), end, [&](const Group& group) { return group.key == key; });
        const auto index = uint32_t(known - _groups.begin());
        if (known == end)
        {
            // Grows only when all kept groups are in use: with 5 kept and the third one needed,
            // the size stays 5. A reused group still has its old contents, so begin has to reset
            // whatever matters. The iterators above are invalid from here on.
            _groups.resize(std::max<size_t>(_groups.size(), ++_used));
            _groups[index].key = key;
            _groups[index].begin(commands);
        }
        return index;
    }

    std::vector<Group> _groups;
    uint32_t _used = 0;
    std::array<uint32_t, 1024> _indices = {}; // by a key's hint: which group was found last
};

/// A number that mostly differs where the addresses do.
uint32_t shorten(const void* address)
{
    // The low four bits are mostly equal among heap objects and would tell nothing. Different
    // addresses can still collide, which the key comparison sorts out.
    return uint32_t(reinterpret_cast<uintptr_t>(address) >> 4);
}

bool isBlended(const MaterialBinding& binding)
{
    return binding.state & (BGFX_STATE_BLEND_MASK | BGFX_STATE_BLEND_EQUATION_MASK);
}

} // namespace

/// Meshes that look alike, and what bgfx must be told of their material for each command.
struct MeshNode::Look
{
    struct Key
    {
        MaterialResource* material = nullptr;
        MaterialResource* overrideMaterial = nullptr;
        uint64_t primitiveState = 0;
        uint64_t shaderFlags = 0;

        bool operator==(const Key&) const = default;
        // Looks that differ only in override, state or flags share a slot and push each other out;
        // that costs a search, not a wrong result.
        uint32_t getHint() const { return shorten(material); }
    };
    /// A mesh as every command hands it to bgfx.
    struct Draw
    {
        uint32_t visibility;
        uint32_t transform;
        uint16_t matrixCount;
        bgfx::IndexBufferHandle indices;
        uint32_t firstIndex, indexCount;
        bgfx::VertexBufferHandle vertices;
        bgfx::VertexLayoutHandle layout;
        uint32_t firstVertex;
        uint32_t sortKey;           // where it is blended
        const ModelNode* instances; // null: it is drawn once
    };

    void begin(Commands commands);
    void draw(Commands commands);

    Key key;
    std::vector<MaterialBinding> bindings; // for each command
    bool blended = false;                  // by some command
    std::vector<Draw> draws;
};

void MeshNode::Look::begin(Commands commands)
{
    bindings.resize(commands.size());
    blended = false;
    for (size_t i = 0; i < commands.size(); i++)
    {
        Modules::_renderer->bindMaterial(bindings[i], commands[i].view, key.material, key.overrideMaterial,
                                         commands[i].context, commands[i].light, key.primitiveState, key.shaderFlags);
        // Lets Pass::add skip the distance when no command needs it.
        blended |= isBlended(bindings[i]);
    }
}

void MeshNode::Look::draw(Commands commands)
{
    for (size_t i = 0; i < commands.size(); i++)
    {
        // bgfx sorts blended draws by distance, but opaque ones of a program stay in this order. So uniforms need only
        // travel with the first of these.
        const MaterialBinding& binding = bindings[i];
        const bool byDistance = isBlended(binding);
        bool isFirst = true;
        for (const Draw& draw : draws)
        {
            if (!(draw.visibility & commands[i].frustumMask) ||
                (draw.instances && !draw.instances->setInstances())) // no room left in this frame
                continue;
            // Submitting below keeps the texture bindings but drops the state, so a later opaque
            // draw sets just the state again. Blended draws may be reordered, so each brings its
            // whole material. A skipped mesh leaves isFirst alone: the material goes with the
            // first one really drawn.
            if (!isFirst && !byDistance)
                bgfx::setState(binding.state, binding.targetBlending);
            else if (!Modules::_renderer->setMaterial(binding))
                break;
            isFirst = false;
            bgfx::setTransform(draw.transform, draw.matrixCount);
            bgfx::setIndexBuffer(draw.indices, draw.firstIndex, draw.indexCount);
            bgfx::setVertexBuffer(0, draw.vertices, draw.firstVertex, UINT32_MAX, draw.layout);
            Modules::_renderer->submit(commands[i].view, byDistance ? draw.sortKey : 0, draw.indexCount,
                                       BGFX_DISCARD_ALL & ~BGFX_DISCARD_BINDINGS);
        }
        // Clears the bindings that the last submit kept, and whatever a broken-off draw had set,
        // before the next command.
        bgfx::discard();
    }
    draws.clear();
}

/// Equal meshes of different models, collected for each command until there are enough for one draw.
struct MeshNode::Batch
{
    struct Key
    {
        const GeometryResource* geometry = nullptr;
        MaterialResource* material = nullptr;
        uint64_t primitiveState = 0;
        MeshInfo range;

        bool operator==(const Key&) const = default;
        uint32_t getHint() const { return shorten(geometry) + range.firstIndex; }
    };
    struct Copies
    {
        uint16_t count = 0;
        const MeshNode* meshes[ModelNode::MAX_BATCH_COPIES];
    };

    void begin(Commands commands)
    {
        // Asked once per group and render. A refused group stays in the list, so that equal meshes
        // after it are turned away by a quick lookup.
        start = key.geometry->getDynamicBatchStart(key.range);
        // Never shrinks and resets no counts, since drawBatch leaves each count at 0.
        copies.resize(std::max(copies.size(), commands.size()));
    }

    Key key;
    uint32_t start = GeometryResource::NOT_BATCHED; // in the geometry's batch index buffer
    std::vector<Copies> copies;                     // for each command
};

/// The way of the visible meshes to bgfx.
class MeshNode::Pass
{
public:
    void draw(const Vec3f& cameraPosition, Commands commands);

private:
    Look& findLook(const Look::Key& key) { return _looks.find(key, _commands); }
    bool addToBatch(const MeshNode& mesh, const VisibleRenderable& visible); // false: it is drawn alone
    void drawBatch(Batch& batch, size_t command);
    void add(const MeshNode& mesh, const VisibleRenderable& visible);
    Matrix4f* allocMatrices(uint16_t count, uint32_t& transform); // null when there is no room left in this frame

    Vec3f _cameraPosition;
    Commands _commands;
    Groups<Look> _looks;
    Groups<Batch> _batches;
    bgfx::Transform _matrices = {}; // those that are not given away yet
    uint32_t _transform = 0;        // the first of them
};

void MeshNode::rendererInit()
{
    reportStubbed("support morph/software skinning with transient buffer");
    _uniInstanceParam = bgfx::createUniform("u_inst0", bgfx::UniformType::Vec4, ModelNode::MAX_BATCH_COPIES);
}

void MeshNode::rendererRelease()
{
    bgfx::destroy(_uniInstanceParam);
}

void MeshNode::rendererDraw(const Vec3f& cameraPosition, const RenderableCommand* commands, int count)
{
    static Pass pass;
    pass.draw(cameraPosition, {commands, size_t(count)});
}

void MeshNode::Pass::draw(const Vec3f& cameraPosition, Commands commands)
{
    _cameraPosition = cameraPosition;
    _commands = commands;
    // Matrices left from the last render may belong to a frame that bgfx has already finished.
    // With 0 left, allocMatrices asks for new ones.
    _matrices.num = 0;
    const std::vector<VisibleRenderable>& visibles = Modules::_visManager->getVisibleRenderables();
    const auto findMesh = [&](size_t i) {
        const bool isMesh = i < visibles.size() && visibles[i].type == SceneNodeTypes::Mesh;
        return isMesh ? static_cast<const MeshNode*>(visibles[i].node) : nullptr;
    };
    // The walk looks ahead in two stages: the mesh is fetched first, and its model only half the
    // way later, because finding the model means reading the mesh. findMesh gives null past the
    // end.
    for (size_t i = 0; i < visibles.size(); i++)
    {
        if (const MeshNode* later = findMesh(i + 4 * PREFETCH_STEP))
            later->prefetchForDrawing();
        if (const MeshNode* sooner = findMesh(i + 2 * PREFETCH_STEP))
            sooner->_model.prefetchForDrawing();
        const MeshNode* mesh = findMesh(i);
        if (mesh && mesh->isDrawable(cameraPosition) && !addToBatch(*mesh, visibles[i]))
            add(*mesh, visibles[i]);
    }

    // The batches must go first, because drawBatch still looks up looks, and taking those ends
    // their round. It doesn't touch _batches, so this span stays valid meanwhile.
    for (Batch& batch : _batches.take())
        for (size_t i = 0; i < commands.size(); i++)
            if (batch.copies[i].count != 0)
                drawBatch(batch, i);
    for (Look& look : _looks.take())
        look.draw(commands);
}

inline bool MeshNode::Pass::addToBatch(const MeshNode& mesh, const VisibleRenderable& visible)
{
    if (!mesh._batchable || !mesh._model.isBatched())
        return false;
    Batch& batch = _batches.find(
        {mesh._model.getGeometry(), mesh._material.get(), mesh._primitiveState, mesh.getRange()}, _commands);
    if (batch.start == GeometryResource::NOT_BATCHED)
        return false;
    for (size_t i = 0; i < _commands.size(); i++)
    {
        if (!_commands[i].draws(visible))
            continue;
        Batch::Copies& waiting = batch.copies[i];
        waiting.meshes[waiting.count] = &mesh;
        // Drawing a full batch at once sets the count back to 0, so the next mesh can't be written
        // past the end of the array.
        if (++waiting.count == ModelNode::MAX_BATCH_COPIES)
            drawBatch(batch, i);
    }
    return true;
}

void MeshNode::Pass::drawBatch(Batch& batch, size_t command)
{
    Batch::Copies& waiting = batch.copies[command];
    // Emptied before anything can fail: without room or material these copies are dropped for this
    // frame instead of turning up in the next render.
    const uint16_t count = std::exchange(waiting.count, 0);
    const Batch::Key& key = batch.key;
    const Look& look = findLook({key.material, nullptr, key.primitiveState, SHADER_FLAG_DYNAMIC_BATCHING});
    uint32_t transform;
    Matrix4f* const matrices = allocMatrices(count, transform);
    if (!matrices || !Modules::_renderer->setMaterial(look.bindings[command]))
        return;

    std::array<float, 4> instances[ModelNode::MAX_BATCH_COPIES];
    for (uint16_t i = 0; i < count; i++)
    {
        matrices[i] = waiting.meshes[i]->_absTrans;
        instances[i] = waiting.meshes[i]->_model.getInstanceData();
    }
    bgfx::setTransform(transform, count);
    bgfx::setUniform(_uniInstanceParam, instances, count);

    // The batch index buffer holds the range repeated for each copy, so 5 copies of 36 indices
    // draw the first 180 from the batch's start.
    const uint32_t indexCount = key.range.indexCount * count;
    bgfx::setIndexBuffer(key.geometry->getBatchIndexBuffer(), batch.start, indexCount);
    bgfx::setVertexBuffer(0, key.geometry->getVertexBuffer());
    Modules::_renderer->submit(_commands[command].view, 0, indexCount);
}

inline void MeshNode::Pass::add(const MeshNode& mesh, const VisibleRenderable& visible)
{
    const ModelNode& model = mesh._model;
    GeometryResource& geometry = *model.getGeometry();
    const bool skinned = model.isSkinnedOnGpu() && geometry.hasSkinningInfo(mesh._vertRStart, mesh._vertREnd + 1);
    const bool instanced = model.getInstanceCount() > 1;

    bgfx::TransientVertexBuffer vertices;
    vertices.handle = geometry.getVertexBuffer();
    vertices.layoutHandle = BGFX_INVALID_HANDLE;
    vertices.startVertex = 0;
    // The vertices start out as the geometry's own buffer; for dynamic geometry they are replaced
    // by a copy packed for this frame.
    if (geometry.isDynamic() && !mesh.fillVertices(vertices))
        return; // no room left in this frame
    // A model with 120 joints hands over the first 100 matrices; a mesh without skinning needs
    // only its own.
    const auto matrixCount = uint16_t(skinned ? std::min(model.getJointCount(), MAX_SKIN_MATRICES) : 1);
    uint32_t transform;
    Matrix4f* const matrices = allocMatrices(matrixCount, transform);
    if (!matrices)
        return;
    for (uint16_t i = 0; i < matrixCount; i++)
        matrices[i] = skinned ? mesh._absTrans * model.getSkinningMatrices()[i] : mesh._absTrans;

    MaterialResource* overrideMaterial = model.getOverrideMaterial();
    if (overrideMaterial && !overrideMaterial->overridesAnything())
        overrideMaterial = nullptr; // many models keep an empty one ready, and can still share their look
    Look& look = findLook({mesh._material.get(), overrideMaterial, mesh._primitiveState,
                           skinned     ? SHADER_FLAG_SKINNING
                           : instanced ? SHADER_FLAG_INSTANCING
                                       : 0});
    // Holds plain values, so drawing for each command needn't read the mesh again.
    look.draws.push_back({.visibility = visible.visibility,
                          .transform = transform,
                          .matrixCount = matrixCount,
                          .indices = geometry.getIndexBuffer(),
                          .firstIndex = mesh._batchStart,
                          .indexCount = mesh._batchCount,
                          .vertices = vertices.handle,
                          .layout = vertices.layoutHandle,
                          .firstVertex = vertices.startVertex,
                          .sortKey = look.blended ? mesh.getSortKey(_cameraPosition) : 0,
                          .instances = instanced ? &model : nullptr});
}

inline Matrix4f* MeshNode::Pass::allocMatrices(uint16_t count, uint32_t& transform)
{
    // Takes matrices in blocks to call bgfx less often. With 3 left and 100 wanted, the 3 are
    // given up and a block of 128 leaves 28. The second test catches a block that came out too
    // small.
    if (_matrices.num < count)
        _transform = bgfx::allocTransform(&_matrices, std::max(count, MATRICES_AT_ONCE));
    if (_matrices.num < count)
        return nullptr;
    transform = std::exchange(_transform, _transform + count);
    _matrices.num -= count;
    // The data are floats, 16 to a matrix. Pointer and index must advance together, or draws would
    // refer to other meshes' matrices.
    return reinterpret_cast<Matrix4f*>(std::exchange(_matrices.data, _matrices.data + 16 * count));
}

inline void MeshNode::prefetchForDrawing() const
{
    prefetchFields(_absTrans, _parent);
    prefetchFields(_material, _batchable);
}

inline bool MeshNode::isDrawable(const Vec3f& cameraPosition) const
{
    const GeometryResource* geometry = _model.getGeometry();
    // The sum needs 64 bits: a start of 0xFFFFFFFF and a count of 2 would wrap to 1 in 32 bits and
    // pass.
    if (!geometry || !bgfx::isValid(geometry->getIndexBuffer()) || _batchCount == 0 ||
        uint64_t(_batchStart) + _batchCount > geometry->getData().indexCount)
        return false;
    // All commands of a pass share one camera position, so they agree on the level of detail.
    return !_model.hasLod() || _model.calcLodLevel(cameraPosition) == _lodLevel;
}

bool MeshNode::fillVertices(bgfx::TransientVertexBuffer& vertices) const
{
    const GeometryResource& geometry = *_model.getGeometry();
    if (_vertRStart > _vertREnd || _vertREnd >= geometry.getData().vertexCount)
        return false;
    // For vertices 100 to 149 this takes room for 150 and fills the last 50. The gap in front
    // stays unwritten, but the indices can be used as they are.
    const uint32_t count = _vertREnd + 1; // indices count from the geometry's first vertex
    if (!allocTransientVertices(vertices, count, GeometryResource::decl))
        return false;
    geometry.packVertices(_vertRStart, count - _vertRStart,
                          vertices.data + _vertRStart * GeometryResource::decl.getStride());
    return true;
}

uint32_t MeshNode::getSortKey(const Vec3f& cameraPosition) const
{
    const float distance = length(cameraPosition - (_box.min + _box.max) * 0.5f) + _model.getSortOffset();
    // The bits of floats that aren't negative sort like their values, and inverting them turns the
    // order round: distance 1 gives 0xC07FFFFF, distance 2 the smaller 0xBFFFFFFF. A negative sum,
    // possible through the sort offset, would break this order and is raised to 0.
    return ~std::bit_cast<uint32_t>(std::max(0.0f, distance)); // the farthest first
}

} // namespace h3dBgfx
