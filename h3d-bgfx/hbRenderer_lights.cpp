/*
 * Hands the visible lights to the GPU in two forms. drawForwardLightLoop issues one renderable
 * command per light and limits the view to the screen area they cover together. generateLightData
 * instead puts the nearest lights, except directional ones, into _lightData and builds a grid
 * texture, seen from above, whose bits name them. For each of these, setLightRecord fills the
 * record and markLightCells sets the bit, and both must go by the same index. Positions and grid
 * mapping are relative to the camera, so they hold only for the camera position they were made
 * with.
 */
#include "h3d-bgfx/hbCamera.h"
#include "h3d-bgfx/hbHandle.h"
#include "h3d-bgfx/hbLight.h"
#include "h3d-bgfx/hbRenderer.h"

namespace h3dBgfx
{

void Renderer::drawForwardLightLoop(uint32_t context)
{
    const Matrix4f viewProjection = _camera->getProjMat() * _camera->getViewMat();
    // Starts inside out, so that rectangles on the screen widen it. Without lights left < right
    // fails and no scissor is set.
    float left = 1.0f, right = 0.0f, bottom = 1.0f, top = 0.0f;
    for (const VisibleLight& visible : Modules::_visManager->getVisibleLights())
    {
        const LightNode::ScreenRect rect = visible.light->calcScreenSpaceAABB(viewProjection);
        left = std::min(left, rect.x);
        right = std::max(right, rect.x + rect.width);
        bottom = std::min(bottom, rect.y);
        top = std::max(top, rect.y + rect.height);

        // A context other than 0 replaces the one that each light brings along.
        const uint32_t lightContext = visible.light->getParams().lightingContext;
        addRenderableCommand(context != 0 ? context : lightContext, visible.frustum, visible.light);
        Modules::_statManager->incStat(EngineStats::LightPassCount, 1);
    }

    // The scissor belongs to the view, so all its lights share one. It counts from the top.
    const bool coversAll = left <= 0.0f && bottom <= 0.0f && right >= 1.0f && top >= 1.0f;
    if (left < right && bottom < top && !coversAll)
    {
        const auto toPixels = [](float part, int size) { return int(std::lround(part * float(size))); };
        // The rectangles count from the bottom, hence the flip: in a view 600 high, bottom 0.25
        // and top 0.75 give y = 150 and a height of 450 - 150 = 300. Sizes are differences of
        // rounded edges, so the far edge is rounded only once.
        const int x = toPixels(left, _viewRect.width), y = toPixels(1.0f - top, _viewRect.height);
        bgfx::setViewScissor(_view, uint16_t(_viewRect.x + x), uint16_t(_viewRect.y + y),
                             uint16_t(toPixels(right, _viewRect.width) - x),
                             uint16_t(toPixels(1.0f - bottom, _viewRect.height) - y));
    }
}

namespace
{

/// Seen from above: whether a spot's cone may touch a square cell.
bool spotTouchesCell(const LightNode& light, const Vec3f& cellCenter, float halfCell)
{
    const Vec3f apex = light.getPosition(), axis = light.getDirection();
    const float length = light.getParams().radius.x;
    // Radius of the cone's base: a length of 10 and a fov of 90 degrees give 10.
    const float radius = length * std::tan(0.5f * light.getParams().fov * DEG_TO_RAD);

    // The upright plane that touches the side of the cone which faces the cell, moved until it touches the cell.
    const Vec3f toCell = normalized({cellCenter.x - apex.x, 0.0f, cellCenter.z - apex.z});
    // Lies at right angles to the axis and to the direction of the cell, so cross(side, axis)
    // points from the axis towards the cell.
    const Vec3f side = cross(axis, toCell);
    const Vec3f edge = normalized(axis * length + cross(side, axis) * radius);
    Vec3f normal = cross(side, edge);
    normal.y = 0.0f;
    normal = normalized(normal);
    // How far the square reaches along the normal: a half size of 2 and a normal of (0.6, 0, 0.8)
    // give 2.8. Added to the plane's distance, it moves the plane from the cell's center to its
    // near corner.
    const float cellExtent = halfCell * (std::fabs(normal.x) + std::fabs(normal.z));
    return !cullPlaneCone({normal, cellExtent - dot(normal, cellCenter)}, apex, axis, length, radius);
}

} // namespace

void Renderer::generateLightData(bool debugDraw)
{
    // The grid covers what the camera sees nearby, and moves in whole cells so that the light doesn't flicker.
    constexpr float VIEW_DISTANCE = 200.0f;
    const CameraNode::Extents& e = _camera->getExtents();
    Frustum frustum;
    frustum.buildViewFrustum(_camera->getAbsTrans(), e.left, e.right, e.bottom, e.top, e.near, VIEW_DISTANCE);
    Vec3f center;
    float radius = 0.0f;
    frustum.calcBoundingSphere(center, radius);

    // Two spare cells on each side make the grid exactly GRID_SIZE cells wide. One is the dark
    // border, the other makes up for rounding the center down by less than a cell. If GRID_SIZE
    // were 64, a radius of 120 would give cells of 4 and a width of 256.
    const float cell = 2.0f * radius / float(GRID_SIZE - 4);
    center.x = std::floor(center.x / cell) * cell;
    center.z = std::floor(center.z / cell) * cell;
    const float halfSize = radius + 2.0f * cell;
    const Vec3f extent{halfSize, halfSize, halfSize};
    const BoundingBox grid{center - extent, center + extent};

    const Vec3f eye = _camera->getPosition();
    const float scale = 0.5f / halfSize;
    _lightData.fill({});
    // Maps x and z, relative to the eye, to 0..1 across the grid: grid.min gives 0 and grid.max
    // gives 1. The last entry is reserved for this, so the light records must end before it.
    _lightData.back() = {scale, scale, -(grid.min.x - eye.x) * scale, -(grid.min.z - eye.z) * scale};

    static std::vector<std::pair<float, const LightNode*>> nearest; // by squared distance; kept for its memory
    nearest.clear();
    for (const VisibleLight& visible : Modules::_visManager->getVisibleLights())
    {
        if (visible.light->getParams().type != H3DLight::Directional)
        {
            const Vec3f toLight = visible.light->getPosition() - eye;
            nearest.emplace_back(dot(toLight, toLight), visible.light);
        }
    }
    // Lights beyond the limit are dropped, farthest first. The limit can't exceed 32, as each
    // light needs its own bit in a texel.
    const size_t count = std::min<size_t>(nearest.size(), MAX_GRID_LIGHTS);
    std::partial_sort(nearest.begin(), nearest.begin() + count, nearest.end(),
                      [](const auto& a, const auto& b) { return a.first < b.first; });

    // Each texel has a bit for each light that may touch the cell. The border stays dark: it is what lies outside.
    const bgfx::Memory* cells = bgfx::alloc(GRID_SIZE * GRID_SIZE * sizeof(uint32_t));
    // bgfx::alloc leaves the memory uninitialized, and markLightCells only adds bits.
    std::memset(cells->data, 0, cells->size);
    for (size_t i = 0; i < count; i++)
    {
        const LightNode& light = *nearest[i].second;
        setLightRecord(int(i), light);
        markLightCells(light, 1u << i, grid.min, cell, reinterpret_cast<uint32_t*>(cells->data));
        if (debugDraw)
            drawAABB(light.getVolume().calcAABB());
    }
    if (debugDraw)
        drawAABB(grid);

    // A texture of its own for every render: an update would also change what earlier ones of this frame see.
    destroyHandle(_lightGrid);
    // Takes over the memory in cells. Point sampling is needed because a blend of neighbouring
    // texels would mix up the bits, and clamping makes lookups outside the grid read the dark
    // border.
    _lightGrid = bgfx::createTexture2D(GRID_SIZE, GRID_SIZE, false, 1, bgfx::TextureFormat::RGBA8,
                                       BGFX_SAMPLER_UVW_CLAMP | BGFX_SAMPLER_MIN_POINT | BGFX_SAMPLER_MAG_POINT, cells);
}

void Renderer::setLightRecord(int index, const LightNode& light)
{
    const LightNode::Params& params = light.getParams();
    const Vec3f position = light.getPosition() - _camera->getPosition();
    const Vec3f color = params.color * params.colorMultiplier;
    const Vec3f direction = light.getDirection();

    // Three entries per light: index 2 fills entries 6 to 8.
    Vec4f* record = &_lightData[3 * index];
    record[0] = {position.x, position.y, position.z, 1.0f / params.radius.x};
    record[1] = {color.x, color.y, color.z, 0.0f};
    record[2] = {0.0f, 0.0f, 0.0f, -10.0f}; // no direction is outside of a point light
    if (params.type == H3DLight::Spot)
        record[2] = {direction.x, direction.y, direction.z, light.getConeCosine()};
}

void Renderer::markLightCells(const LightNode& light, uint32_t bit, const Vec3f& origin, float cell, uint32_t* cells)
{
    const BoundingBox box = light.getVolume().calcAABB();
    // Clamps before the conversion to int, so that a far-off box can't overflow it.
    const auto toCell = [cell](float offset) {
        return int(std::clamp(std::floor(offset / cell), 0.0f, float(GRID_SIZE - 1)));
    };
    // The second limit keeps the border free and also drops boxes outside: one wholly to the left
    // gives first 1 and last 0, one wholly to the right gives first GRID_SIZE - 1 and last
    // GRID_SIZE - 2, so the loop doesn't run.
    const int firstX = std::max(toCell(box.min.x - origin.x), 1),
              lastX = std::min(toCell(box.max.x - origin.x), GRID_SIZE - 2);
    const int firstZ = std::max(toCell(box.min.z - origin.z), 1),
              lastZ = std::min(toCell(box.max.z - origin.z), GRID_SIZE - 2);

    const Vec3f position = light.getPosition();
    const float radius = light.getParams().radius.x;
    for (int z = firstZ; z <= lastZ; z++)
    {
        for (int x = firstX; x <= lastX; x++)
        {
            const float left = origin.x + cell * float(x), top = origin.z + cell * float(z);
            // Distance to the nearest point of the cell, 0 if the light is above or below it: for
            // a cell from 4 to 8 and a light at 10 it is 2. Height is ignored, so a cell may be
            // marked though the light ends above the ground.
            const float dx = position.x - std::clamp(position.x, left, left + cell);
            const float dz = position.z - std::clamp(position.z, top, top + cell);
            if (dx * dx + dz * dz > radius * radius)
                continue;
            // The height can be 0, since spotTouchesCell tests with an upright plane.
            const Vec3f center{left + 0.5f * cell, 0.0f, top + 0.5f * cell};
            if (light.getParams().type != H3DLight::Spot || spotTouchesCell(light, center, 0.5f * cell))
                cells[z * GRID_SIZE + x] |= bit;
        }
    }
}

} // namespace h3dBgfx
