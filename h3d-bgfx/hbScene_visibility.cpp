#include "h3d-bgfx/hbLight.h"
#include "h3d-bgfx/hbScene.h"

namespace h3dBgfx
{

int sFrustumList::add(const Plane* sixPlanes, uint16_t exclusionMask, int parent)
{
    planes.insert(planes.end(), sixPlanes, sixPlanes + 6);
    exclusionMasks.push_back(exclusionMask);
    parents.push_back(parent);
    return size() - 1;
}

void sFrustumList::clear()
{
    planes.clear();
    exclusionMasks.clear();
    parents.clear();
}

/// A plane as the vector unit takes it: every number once per lane, and for each axis which end of a box lies
/// innermost.
struct Scene::PlaneBlock
{
    explicit PlaneBlock(const Plane& plane)
        : x(FloatBlock{} + plane.normal.x), y(FloatBlock{} + plane.normal.y), z(FloatBlock{} + plane.normal.z),
          distance(FloatBlock{} + plane.distance), boundX(plane.normal.x > 0.0f ? 0 : 3),
          boundY(plane.normal.y > 0.0f ? 1 : 4), boundZ(plane.normal.z > 0.0f ? 2 : 5)
    {}

    IntBlock isOutside(const FloatBlock* bounds) const
    {
        return x * bounds[boundX] + y * bounds[boundY] + z * bounds[boundZ] + distance > 0.0f;
    }

    FloatBlock x, y, z, distance;
    int boundX, boundY, boundZ;
};

int Scene::addRenderableNode(SceneNode* node, const SceneNode* owner, uint16_t world, uint16_t flags)
{
    if (_freeRenderables.empty())
    {
        _blocks.emplace_back();
        _renderables.resize(_renderables.size() + blockSize);
        for (int i = 0; i < blockSize; i++)
            _freeRenderables.push_back(int(_renderables.size()) - i);
    }
    const int entry = _freeRenderables.back();
    _freeRenderables.pop_back();
    _renderables[entry - 1] = {node, owner, node->getType()};
    updateRenderableNode(entry, BoundingBox{});
    updateRenderableNode(entry, world, flags);
    return entry;
}

void Scene::updateRenderableNode(int entry, const BoundingBox& box)
{
    FloatBlock* bounds = _blocks[(entry - 1) / blockSize].bounds;
    const int lane = (entry - 1) % blockSize;
    bounds[0][lane] = box.min.x;
    bounds[1][lane] = box.min.y;
    bounds[2][lane] = box.min.z;
    bounds[3][lane] = box.max.x;
    bounds[4][lane] = box.max.y;
    bounds[5][lane] = box.max.z;
}

void Scene::updateRenderableNode(int entry, uint16_t world, uint16_t flags)
{
    RenderableBlock& block = _blocks[(entry - 1) / blockSize];
    block.worlds[(entry - 1) % blockSize] = world;
    block.flags[(entry - 1) % blockSize] = flags;
}

void Scene::removeRenderableNode(int entry)
{
    _renderables[entry - 1] = {};
    _freeRenderables.push_back(entry);
    _visibleRenderables.clear();
}

int Scene::addLightNode(LightNode* light, uint16_t world, uint16_t flags)
{
    if (_freeLights.empty())
    {
        _lights.emplace_back();
        _freeLights.push_back(int(_lights.size()));
    }
    const int entry = _freeLights.back();
    _freeLights.pop_back();
    _lights[entry - 1] = {light, world, flags, {}};
    return entry;
}

void Scene::updateLightNode(int entry, const Frustum& volume)
{
    _lights[entry - 1].corners = volume.corners;
}

void Scene::updateLightNode(int entry, uint16_t world, uint16_t flags)
{
    _lights[entry - 1].world = world;
    _lights[entry - 1].flags = flags;
}

void Scene::removeLightNode(int entry)
{
    _lights[entry - 1] = {};
    _freeLights.push_back(entry);
    _visibleLights.clear();
}

void Scene::collectRenderables(const sFrustumList& frustums, uint16_t world, const NodeSet* owners)
{
    const auto isAnySet = [](IntBlock lanes) {
        uint64_t halves[sizeof(lanes) / 8];
        std::memcpy(halves, &lanes, sizeof(lanes));
        return (halves[0] | halves[1]) != 0;
    };

    _visibleRenderables.clear();
    const std::vector<PlaneBlock> planes(frustums.planes.begin(), frustums.planes.end());
    for (size_t b = 0; b < _blocks.size(); b++)
    {
        const RenderableBlock& block = _blocks[b];
        const IntBlock isHere = block.worlds == int32_t(world);
        if (!isAnySet(isHere))
            continue;
        IntBlock visibility = {};
        for (int j = 0; j < frustums.size(); j++)
        {
            // Lanes that this frustum may see; each plane takes some away.
            IntBlock seen = isHere & ((block.flags & int32_t(frustums.exclusionMasks[j])) == 0);
            if (j > 0 && frustums.parents[j] >= 0)
                seen &= visibility != 0;
            const PlaneBlock* plane = &planes[6 * j];
            for (int i = 0; i < 6 && isAnySet(seen); i += 3)
            {
                seen &= ~(plane[i].isOutside(block.bounds) | plane[i + 1].isOutside(block.bounds) |
                          plane[i + 2].isOutside(block.bounds));
            }
            visibility |= seen & int32_t(1u << (j % 32));
        }
        if (!isAnySet(visibility))
            continue;
        for (int lane = 0; lane < blockSize; lane++)
        {
            const RenderableEntry& entry = _renderables[b * blockSize + lane];
            if (visibility[lane] && entry.node && (!owners || owners->contains(entry.owner)))
                _visibleRenderables.push_back({entry.type, uint32_t(visibility[lane]), entry.node});
        }
    }
}

void Scene::collectLights(const Frustum& frustum, uint16_t world, uint16_t exclusionMask, const NodeSet* owners)
{
    _visibleLights.clear();
    for (const LightEntry& entry : _lights)
        if (entry.light && entry.world == world && !(entry.flags & exclusionMask) &&
            (!owners || owners->contains(entry.light)) && !frustum.cullConvex(entry.corners.data(), 8))
            _visibleLights.push_back({entry.light});
}

} // namespace h3dBgfx
