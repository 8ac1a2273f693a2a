#include "h3d-bgfx/hbMesh.h"
#include "h3d-bgfx/hbModules.h"

#include <algorithm>
#include <bit>

namespace h3dBgfx
{

static constexpr uint32_t MAX_SKIN_MATRICES = 100;

/// A mesh that may be drawn together with those of the same key.
struct MeshNode::BatchedMesh
{
    struct Key
    {
        const GeometryResource* geometry;
        const MaterialResource* material;
        uint64_t primitiveState;
        uint32_t batchStart, batchCount;

        auto operator<=>(const Key&) const = default;
    };

    Key key;
    const MeshNode* mesh;
    VisibleRenderable visible;
};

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
    Look& look = looks[(materials ^ key.shaderFlags ^ key.primitiveState) * 0x9E3779B97F4A7C15u >> 56];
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
    static std::vector<BatchedMesh> batched; // keeps its memory between frames
    batched.clear();
    for (const VisibleRenderable& visible : Modules::_visManager->getVisibleRenderables())
    {
        if (visible.type != SceneNodeTypes::Mesh)
            continue;
        const auto& mesh = static_cast<const MeshNode&>(*visible.node);
        if (!mesh.isDrawable(cameraPosition))
            continue;
        const GeometryResource* geometry = mesh._model.getGeometry();
        if (mesh._batchable && mesh._model.isBatched() &&
            geometry->getDynamicBatchStart(mesh.getRange()) != GeometryResource::NOT_BATCHED)
        {
            batched.push_back(
                {{geometry, mesh._material.get(), mesh._primitiveState, mesh._batchStart, mesh._batchCount},
                 &mesh,
                 visible});
        }
        else
        {
            mesh.draw(cameraPosition, commands, count, visible);
        }
    }
    drawBatches(batched, commands, count);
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
    const Look& look = Look::find(
        {_material.get(), _model.getOverrideMaterial(), _primitiveState, shaderFlags, Renderer::getBindingRevision()},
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

void MeshNode::drawBatches(std::vector<BatchedMesh>& meshes, const RenderableCommand* commands, int count)
{
    std::ranges::sort(meshes, {}, &BatchedMesh::key);
    for (auto first = meshes.begin(); first != meshes.end();)
    {
        const auto end =
            std::find_if(first, meshes.end(), [&](const BatchedMesh& other) { return other.key != first->key; });
        for (int i = 0; i < count; i++)
        {
            std::array<const MeshNode*, ModelNode::MAX_BATCH_COPIES> batch;
            uint32_t size = 0;
            for (auto member = first; member != end; ++member)
            {
                if (commands[i].draws(member->visible))
                    batch[size++] = member->mesh;
                if (size == batch.size())
                    drawBatch(commands[i], batch.data(), std::exchange(size, 0));
            }
            if (size != 0)
                drawBatch(commands[i], batch.data(), size);
        }
        first = end;
    }
}

void MeshNode::drawBatch(const RenderableCommand& command, const MeshNode* const* meshes, uint32_t count)
{
    const MeshNode& any = *meshes[0];
    if (!Modules::_renderer->setMaterial(command.view, any._material.get(), nullptr, command.context, command.light,
                                         any._primitiveState, SHADER_FLAG_DYNAMIC_BATCHING))
        return;
    Matrix4f transforms[ModelNode::MAX_BATCH_COPIES];
    std::array<float, 4> instances[ModelNode::MAX_BATCH_COPIES];
    for (uint32_t i = 0; i < count; i++)
    {
        transforms[i] = meshes[i]->_absTrans;
        instances[i] = meshes[i]->_model.getInstanceData();
    }
    bgfx::setTransform(transforms, uint16_t(count));
    bgfx::setUniform(_uniInstanceParam, instances, uint16_t(count));

    const GeometryResource& geometry = *any._model.getGeometry();
    const uint32_t indexCount = any._batchCount * count;
    bgfx::setIndexBuffer(geometry.getBatchIndexBuffer(), geometry.getDynamicBatchStart(any.getRange()), indexCount);
    bgfx::setVertexBuffer(0, geometry.getVertexBuffer());
    Modules::_renderer->submit(command.view, 0, indexCount);
}

} // namespace h3dBgfx
