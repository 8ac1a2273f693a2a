#include "h3d-bgfx/hbMesh.h"
#include "h3d-bgfx/hbModules.h"

#include <algorithm>
#include <bit>
#include <span>

namespace h3dBgfx
{

static constexpr uint32_t MAX_SKIN_MATRICES = 100;

/// Numbers that are alike, as addresses are, come out unlike.
static uint32_t scramble(uint64_t number)
{
    return uint32_t(number * 0x9E3779B97F4A7C15u >> 48);
}

/// What bgfx must be told of a mesh's material, for each command of the render. Many meshes share it.
struct MeshNode::Look
{
    struct Key
    {
        MaterialResource* material = nullptr;
        MaterialResource* overrideMaterial = nullptr;
        uint64_t primitiveState = 0;
        uint64_t shaderFlags = 0;
        uint32_t revision = 0; // of the renderer's bindings

        bool operator==(const Key&) const = default;
    };
    static const Look& find(const Key& key, const RenderableCommand* commands, int count);

    Key key;
    std::vector<MaterialBinding> bindings;
};

const MeshNode::Look& MeshNode::Look::find(const Key& key, const RenderableCommand* commands, int count)
{
    static std::array<Look, 256> looks; // where two fall on the same place, they take turns
    const uint64_t materials =
        reinterpret_cast<uintptr_t>(key.material) + 3 * reinterpret_cast<uintptr_t>(key.overrideMaterial);
    Look& look = looks[scramble(materials ^ key.shaderFlags ^ key.primitiveState) % looks.size()];
    if (look.key == key)
        return look;
    look.key = key;
    look.bindings.resize(size_t(count));
    for (int i = 0; i < count; i++)
    {
        Modules::_renderer->bindMaterial(look.bindings[i], commands[i].view, key.material, key.overrideMaterial,
                                         commands[i].context, commands[i].light, key.primitiveState, key.shaderFlags);
    }
    return look;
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
    };
    struct Copies
    {
        uint16_t count = 0;
        const MeshNode* meshes[ModelNode::MAX_BATCH_COPIES];
    };

    void add(const MeshNode& mesh, const VisibleRenderable& visible, std::span<const RenderableCommand> commands);
    void draw(size_t command, std::span<const RenderableCommand> commands);

    Key key;
    uint32_t start = GeometryResource::NOT_BATCHED; // in the geometry's batch index buffer
    std::vector<Copies> copies;                     // for each command
};

/// The batches of one render. Their memory is kept for the next.
class MeshNode::Batches
{
public:
    Batch& find(const Batch::Key& key, size_t commandCount);
    void drawWhatIsLeft(std::span<const RenderableCommand> commands);

private:
    std::vector<Batch> _batches;
    size_t _used = 0;
    std::array<uint32_t, 1024> _hints = {}; // by a key's hash: which batch the last such key had
};

MeshNode::Batch& MeshNode::Batches::find(const Batch::Key& key, size_t commandCount)
{
    uint32_t& index =
        _hints[scramble(reinterpret_cast<uintptr_t>(key.geometry) + key.range.firstIndex) % _hints.size()];
    if (index < _used && _batches[index].key == key)
        return _batches[index];

    const std::span used(_batches.data(), _used);
    index = uint32_t(std::ranges::find(used, key, &Batch::key) - used.begin());
    if (index < _used)
        return _batches[index];

    _batches.resize(std::max(_batches.size(), ++_used));
    Batch& batch = _batches[index];
    batch.key = key;
    batch.start = key.geometry->getDynamicBatchStart(key.range);
    batch.copies.resize(std::max(batch.copies.size(), commandCount));
    return batch;
}

void MeshNode::Batches::drawWhatIsLeft(std::span<const RenderableCommand> commands)
{
    for (Batch& batch : std::span(_batches.data(), std::exchange(_used, 0)))
        for (size_t i = 0; i < commands.size(); i++)
            if (batch.copies[i].count != 0)
                batch.draw(i, commands);
}

void MeshNode::Batch::add(const MeshNode& mesh, const VisibleRenderable& visible,
                          std::span<const RenderableCommand> commands)
{
    for (size_t i = 0; i < commands.size(); i++)
    {
        if (!commands[i].draws(visible))
            continue;
        Copies& waiting = copies[i];
        waiting.meshes[waiting.count] = &mesh;
        if (++waiting.count == ModelNode::MAX_BATCH_COPIES)
            draw(i, commands);
    }
}

void MeshNode::Batch::draw(size_t command, std::span<const RenderableCommand> commands)
{
    Copies& waiting = copies[command];
    const uint16_t count = std::exchange(waiting.count, 0);
    const Look& look = Look::find(
        {key.material, nullptr, key.primitiveState, SHADER_FLAG_DYNAMIC_BATCHING, Renderer::getBindingRevision()},
        commands.data(), int(commands.size()));
    if (!Modules::_renderer->setMaterial(look.bindings[command]))
        return;

    bgfx::Transform matrices;
    const uint32_t transform = bgfx::allocTransform(&matrices, count);
    std::array<float, 4> instances[ModelNode::MAX_BATCH_COPIES];
    for (uint16_t i = 0; i < matrices.num; i++)
    {
        std::memcpy(matrices.data + i * 16, waiting.meshes[i]->_absTrans.x, sizeof(Matrix4f));
        instances[i] = waiting.meshes[i]->_model.getInstanceData();
    }
    bgfx::setTransform(transform, matrices.num);
    bgfx::setUniform(_uniInstanceParam, instances, matrices.num);

    const uint32_t indexCount = key.range.indexCount * matrices.num; // fewer when the frame has no more room
    bgfx::setIndexBuffer(key.geometry->getBatchIndexBuffer(), start, indexCount);
    bgfx::setVertexBuffer(0, key.geometry->getVertexBuffer());
    Modules::_renderer->submit(commands[command].view, 0, indexCount);
}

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
    static Batches batches;
    const std::span allCommands(commands, size_t(count));
    const std::vector<VisibleRenderable>& visibles = Modules::_visManager->getVisibleRenderables();
    const auto findMesh = [&](size_t i) {
        const bool isMesh = i < visibles.size() && visibles[i].type == SceneNodeTypes::Mesh;
        return isMesh ? static_cast<const MeshNode*>(visibles[i].node) : nullptr;
    };
    for (size_t i = 0; i < visibles.size(); i++)
    {
        if (const MeshNode* later = findMesh(i + 4 * PREFETCH_STEP))
            later->prefetchForDrawing();
        if (const MeshNode* sooner = findMesh(i + 2 * PREFETCH_STEP))
            sooner->_model.prefetchForDrawing();
        const MeshNode* found = findMesh(i);
        if (!found || !found->isDrawable(cameraPosition))
            continue;
        const MeshNode& mesh = *found;
        if (mesh._batchable && mesh._model.isBatched())
        {
            Batch& batch =
                batches.find({mesh._model.getGeometry(), mesh._material.get(), mesh._primitiveState, mesh.getRange()},
                             size_t(count));
            if (batch.start != GeometryResource::NOT_BATCHED)
            {
                batch.add(mesh, visibles[i], allCommands);
                continue;
            }
        }
        mesh.draw(cameraPosition, commands, count, visibles[i]);
    }
    batches.drawWhatIsLeft(allCommands);
}

inline void MeshNode::prefetchForDrawing() const
{
    prefetchFields(_absTrans, _parent);
    prefetchFields(_material, _batchable);
}

bool MeshNode::isDrawable(const Vec3f& cameraPosition) const
{
    const GeometryResource* geometry = _model.getGeometry();
    if (!geometry || !bgfx::isValid(geometry->getIndexBuffer()) || _batchCount == 0 ||
        uint64_t(_batchStart) + _batchCount > geometry->getData().indexCount)
        return false;
    return !_model.hasLod() || _model.calcLodLevel(cameraPosition) == _lodLevel;
}

void MeshNode::draw(const Vec3f& cameraPosition, const RenderableCommand* commands, int count,
                    const VisibleRenderable& self) const
{
    GeometryResource& geometry = *_model.getGeometry();
    const bool skinned = _model.isSkinnedOnGpu() && geometry.hasSkinningInfo(_vertRStart, _vertREnd + 1);
    const uint32_t instanceCount = _model.getInstanceCount();

    // What all commands share is handed over once.
    bgfx::TransientVertexBuffer vertices;
    bgfx::InstanceDataBuffer instances;
    if ((geometry.isDynamic() && !fillVertices(vertices)) || (instanceCount > 1 && !_model.fillInstances(instances)))
        return; // no room left in this frame
    bgfx::Transform matrices;
    const uint32_t transform =
        bgfx::allocTransform(&matrices, uint16_t(skinned ? std::min(_model.getJointCount(), MAX_SKIN_MATRICES) : 1));
    for (uint16_t i = 0; i < matrices.num; i++)
    {
        const Matrix4f matrix = skinned ? _absTrans * _model.getSkinningMatrices()[i] : _absTrans;
        std::memcpy(matrices.data + i * 16, matrix.x, sizeof(matrix.x));
    }

    const uint64_t shaderFlags = skinned ? SHADER_FLAG_SKINNING : instanceCount > 1 ? SHADER_FLAG_INSTANCING : 0;
    MaterialResource* overrideMaterial = _model.getOverrideMaterial();
    if (overrideMaterial && !overrideMaterial->overridesAnything())
        overrideMaterial = nullptr; // many models keep an empty one ready, and can still share their look
    const Look& look =
        Look::find({_material.get(), overrideMaterial, _primitiveState, shaderFlags, Renderer::getBindingRevision()},
                   commands, count);
    for (int i = 0; i < count; i++)
    {
        const MaterialBinding& binding = look.bindings[i];
        if (!commands[i].draws(self) || !Modules::_renderer->setMaterial(binding))
            continue;
        bgfx::setTransform(transform, matrices.num);
        bgfx::setIndexBuffer(geometry.getIndexBuffer(), _batchStart, _batchCount);
        if (geometry.isDynamic())
            bgfx::setVertexBuffer(0, &vertices);
        else
            bgfx::setVertexBuffer(0, geometry.getVertexBuffer());
        if (instanceCount > 1)
            bgfx::setInstanceDataBuffer(&instances);
        Modules::_renderer->submit(commands[i].view, getSortKey(binding.state, cameraPosition), _batchCount);
    }
}

bool MeshNode::fillVertices(bgfx::TransientVertexBuffer& vertices) const
{
    const GeometryResource& geometry = *_model.getGeometry();
    if (_vertRStart > _vertREnd || _vertREnd >= geometry.getData().vertexCount)
        return false;
    const uint32_t count = _vertREnd + 1; // indices count from the geometry's first vertex
    if (bgfx::getAvailTransientVertexBuffer(count, GeometryResource::decl) < count)
        return false;
    bgfx::allocTransientVertexBuffer(&vertices, count, GeometryResource::decl);
    geometry.packVertices(_vertRStart, count - _vertRStart,
                          vertices.data + _vertRStart * GeometryResource::decl.getStride());
    return true;
}

uint32_t MeshNode::getSortKey(uint64_t state, const Vec3f& cameraPosition) const
{
    if (!(state & (BGFX_STATE_BLEND_MASK | BGFX_STATE_BLEND_EQUATION_MASK)))
        return 0;
    const float distance = length(cameraPosition - (_box.min + _box.max) * 0.5f) + _model.getSortOffset();
    return ~std::bit_cast<uint32_t>(std::max(0.0f, distance)); // the farthest first
}

} // namespace h3dBgfx
