/*
 * Finds what lies inside frustums by testing bounding boxes four at a time, and lights one by one.
 * Nodes get an entry handle, one more than their index, and report box, world and flags through
 * it; the collecting methods only read these copies and never ask the nodes. A renderable's box,
 * world and flags lie in a lane of a block, while its node, owner and type lie in a parallel list
 * that is touched only for boxes that passed. Removing an entry empties the matching visible list,
 * because that list holds plain pointers.
 */
#include "h3d-bgfx/hbLight.h"
#include "h3d-bgfx/hbScene.h"

#include <span>

namespace h3dBgfx
{

// The three lists run in parallel: the planes of frustum j start at 6 * j. The size is that of
// `refining`, so the index is right only after all three have grown.
int sFrustumList::add(const std::array<Plane, 6>& sides, uint16_t exclusionMask, bool refines)
{
    planes.insert(planes.end(), sides.begin(), sides.end());
    exclusionMasks.push_back(exclusionMask);
    refining.push_back(refines);
    return size() - 1;
}

void sFrustumList::clear()
{
    planes.clear();
    exclusionMasks.clear();
    refining.clear();
}

/// A plane as the vector unit takes it: every number once per lane, and for each axis which end of a box lies
/// innermost.
struct Scene::PlaneBlock
{
    explicit PlaneBlock(const Plane& plane)
        : x(FloatBlock{} + plane.normal.x), y(FloatBlock{} + plane.normal.y), z(FloatBlock{} + plane.normal.z),
          limit(FloatBlock{} - plane.distance), boundX(plane.normal.x > 0.0f ? 0 : 3),
          boundY(plane.normal.y > 0.0f ? 1 : 4), boundZ(plane.normal.z > 0.0f ? 2 : 5)
    {}

    // Plane normals point out of the frustum. If even the innermost corner lies beyond the plane,
    // the whole box does. For normal (1, 0, 0) and distance -10 the limit is 10 and the minimum x
    // counts: a box from 12 to 15 is outside, one from 8 to 15 is not. Lanes come out as -1 for
    // true and 0 for false, ready for bitwise use.
    IntBlock isOutside(const FloatBlock* bounds) const
    {
        return x * bounds[boundX] + y * bounds[boundY] + z * bounds[boundZ] > limit;
    }

    FloatBlock x, y, z, limit;
    int boundX, boundY, boundZ;
};

bool Scene::isAnySet(IntBlock lanes)
{
    uint64_t halves[sizeof(lanes) / 8];
    std::memcpy(halves, &lanes, sizeof(lanes));
    return (halves[0] | halves[1]) != 0;
}

int Scene::addRenderableNode(SceneNode* node, const SceneNode* owner, uint16_t world, uint16_t flags)
{
    if (_freeRenderables.empty())
    {
        // Moving the lists would hold up the frame in which most happens. Room that is never used costs nothing.
        constexpr size_t MANY = 16384;
        _blocks.reserve(MANY / BLOCK_SIZE);
        _renderables.reserve(MANY);
        _freeRenderables.reserve(MANY);

        _blocks.emplace_back();
        _renderables.resize(_renderables.size() + BLOCK_SIZE);
        // Pushed in descending order, so that the lowest is handed out first: the first block
        // pushes 4, 3, 2, 1 and the first entry is 1.
        for (int i = 0; i < BLOCK_SIZE; i++)
            _freeRenderables.push_back(int(_renderables.size()) - i);
    }
    const int entry = _freeRenderables.back();
    _freeRenderables.pop_back();
    _renderables[entry - 1] = {node, owner, node->getType()};
    // A reused lane still has the box of its former node. The default box stands in until the node
    // reports its own.
    updateRenderableNode(entry, BoundingBox{});
    updateRenderableNode(entry, world, flags);
    return entry;
}

void Scene::updateRenderableNode(int entry, const BoundingBox& box)
{
    FloatBlock* bounds = _blocks[(entry - 1) / BLOCK_SIZE].bounds;
    // Entry 6 has index 5, which is lane 1 of block 1.
    const int lane = (entry - 1) % BLOCK_SIZE;
    bounds[0][lane] = box.min.x;
    bounds[1][lane] = box.min.y;
    bounds[2][lane] = box.min.z;
    bounds[3][lane] = box.max.x;
    bounds[4][lane] = box.max.y;
    bounds[5][lane] = box.max.z;
}

void Scene::updateRenderableNode(int entry, uint16_t world, uint16_t flags)
{
    RenderableBlock& block = _blocks[(entry - 1) / BLOCK_SIZE];
    // Worlds have 16 bits and are widened here, so none can equal NO_WORLD. Calling this for a
    // removed entry would put its lane back into the searches.
    block.worlds[(entry - 1) % BLOCK_SIZE] = world;
    block.flags[(entry - 1) % BLOCK_SIZE] = flags;
}

void Scene::removeRenderableNode(int entry)
{
    // The world alone takes the entry out of the searches. Its node pointer stays behind in the
    // parallel list, but is not reached without a matching world.
    _blocks[(entry - 1) / BLOCK_SIZE].worlds[(entry - 1) % BLOCK_SIZE] = NO_WORLD;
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
    // Has no volume until updateLightNode brings the corners.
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
    // The null light marks the entry as free, which collectLights checks before anything else.
    _lights[entry - 1] = {};
    _freeLights.push_back(entry);
    _visibleLights.clear();
}

void Scene::collectRenderables(const sFrustumList& frustums, uint16_t world, const NodeSet* owners)
{
    _visibleRenderables.clear();
    const std::vector<PlaneBlock> planes(frustums.planes.begin(), frustums.planes.end());
    for (size_t first = 0; first < _blocks.size(); first += BLOCKS_AT_ONCE)
    {
        const RenderableBlock* blocks = &_blocks[first];
        const size_t count = std::min(_blocks.size() - first, BLOCKS_AT_ONCE);
        std::array<IntBlock, BLOCKS_AT_ONCE> visibility = {}, isSeen;
        for (int j = 0; j < frustums.size(); j++)
        {
            // Three planes at a time stay in registers. Leaving out what is hidden already would cost more than it
            // saves.
            const auto meetsThree = [&](int p) {
                return [a = planes[p], b = planes[p + 1], c = planes[p + 2]](const RenderableBlock& block) {
                    return ~(a.isOutside(block.bounds) | b.isOutside(block.bounds) | c.isOutside(block.bounds));
                };
            };
            // Frustums 32 apart share a bit: 0 and 32 both set bit 0. A node with flags 5 is
            // skipped by mask 4, since one common flag is enough.
            const int32_t excluded = frustums.exclusionMasks[j], bit = int32_t(1u << (j % 32));
            const int32_t standsAlone = !frustums.refining[j];

            const auto meetsFirstHalf = meetsThree(6 * j);
            for (size_t i = 0; i < count; i++)
                isSeen[i] = (blocks[i].worlds == int32_t(world)) & ((blocks[i].flags & excluded) == 0) &
                            meetsFirstHalf(blocks[i]);
            const auto meetsSecondHalf = meetsThree(6 * j + 3);
            // A refining frustum accepts only lanes that already have a bit, so it must come after
            // the frustum it refines; as the first in the list it would see nothing. One that
            // stands alone has a 1 here, which lets every lane through.
            for (size_t i = 0; i < count; i++)
                visibility[i] |= isSeen[i] & ((visibility[i] | standsAlone) != 0) & meetsSecondHalf(blocks[i]) & bit;
        }

        // Without a branch, which nobody could predict.
        std::array<uint16_t, BLOCKS_AT_ONCE * BLOCK_SIZE> seen;
        size_t seenCount = 0;
        for (size_t i = 0; i < count * BLOCK_SIZE; i++)
        {
            // Every index is written, but the position advances only past visible ones, so the
            // next write replaces a hidden one. With lanes 1 and 3 of four visible, the list ends
            // as 1, 3. The position never exceeds i, which keeps it within the array.
            seen[seenCount] = uint16_t(i);
            seenCount += visibility[i / BLOCK_SIZE][i % BLOCK_SIZE] != 0;
        }
        // The indices count from the start of this round, so the entries' own index needs the
        // offset of its first block.
        for (const size_t i : std::span(seen.data(), seenCount))
            if (const RenderableEntry& entry = _renderables[first * BLOCK_SIZE + i];
                !owners || owners->contains(entry.owner))
                _visibleRenderables.push_back(
                    {entry.type, uint32_t(visibility[i / BLOCK_SIZE][i % BLOCK_SIZE]), entry.node});
    }
}

float Scene::findLowestLitMesh(const Frustum& frustum, uint16_t world) const
{
    constexpr int32_t UNLIT = SceneNodeFlags::SkipDraw | SceneNodeFlags::SkipLightPass;
    constexpr int32_t BOUNDLESS = SceneNodeFlags::SkipCulling;
    const std::vector<PlaneBlock> planes(frustum.planes.begin(), frustum.planes.end());
    float lowest = FLT_MAX;
    for (size_t i = 0; i < _blocks.size(); i++)
    {
        const RenderableBlock& block = _blocks[i];
        const FloatBlock& bottoms = block.bounds[1];
        // Starting from what lies below the best so far spares most plane tests once a low mesh is
        // found; a block without such a lane skips them entirely.
        IntBlock isLower =
            (bottoms < lowest) & (block.worlds == int32_t(world)) & ((block.flags & (UNLIT | BOUNDLESS)) == 0);
        for (size_t p = 0; p < planes.size() && isAnySet(isLower); p++)
            isLower &= ~planes[p].isOutside(block.bounds);
        // The type is looked up last, as it lies outside the block. Several lanes can pass at
        // once, hence the minimum: with 5 as the lowest so far, bottoms of 7, 3, 4 and 9 leave
        // lanes 1 and 2, and the answer becomes 3.
        for (int lane = 0; lane < BLOCK_SIZE && isAnySet(isLower); lane++)
            if (isLower[lane] && _renderables[i * BLOCK_SIZE + size_t(lane)].type == SceneNodeTypes::Mesh)
                lowest = std::min(lowest, float(bottoms[lane]));
    }
    return lowest;
}

void Scene::collectLights(const Frustum& frustum, uint16_t world, uint16_t exclusionMask, const NodeSet* owners)
{
    _visibleLights.clear();
    // The frustum test comes last, after the cheap comparisons. A restriction names the lights
    // themselves here, not an owner as for renderables. Both frustum indices of a result stay at
    // -1 for the caller to fill in.
    for (const LightEntry& entry : _lights)
        if (entry.light && entry.world == world && !(entry.flags & exclusionMask) &&
            (!owners || owners->contains(entry.light)) && !frustum.cullConvex(entry.corners.data(), 8))
            _visibleLights.push_back({entry.light});
}

} // namespace h3dBgfx
