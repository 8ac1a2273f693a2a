/*
 * Keeps the rectangles of soft shadows and decals, and fits the lightmap's window to the ground in
 * view. At the start the atlas's slots are loaded, then the templates that point to them. A new
 * rectangle copies its shape from a template; afterwards its owner moves it by index. Freed
 * entries are marked and reused, never erased, so the other indices stay valid. The window is set
 * apart from this, from the camera or from four points.
 */
#include "game/level/terrain/cLightmapper.h"

#include "engine/core/cLogger.h"
#include "engine/core/scalar.h"
#include "engine/frame/cGameEngine.h"
#include "engine/io/cJsonFile.h"
#include "engine/render/cRenderNodeCamera.h"

using namespace Zelk;

namespace
{

constexpr float DECAL_LIFT = 0.3f;    // metres: a flat decal must clear uneven ground
constexpr float WINDOW_MARGIN = 7.0f; // metres around the ground in view
constexpr vec2 LIGHTMAP_TEXELS = {384.0f, 256.0f};

/// Numbers in quotes count, too.
vec2 readPair(json_node pair)
{
    return {std::strtof(pair.child(0).text(), nullptr), std::strtof(pair.child(1).text(), nullptr)};
}

/// The first free entry, or a new one.
template <class T, class IsFree>
int takeEntry(std::vector<T>& list, IsFree isFree)
{
    // When none is free, the search ends at the list's size, which is the index of the entry added
    // next. That may move the list in memory, so callers keep indices, not references.
    const auto index = size_t(std::ranges::find_if(list, isFree) - list.begin());
    if (index == list.size())
        list.emplace_back();
    return int(index);
}

/// Maps the points into 0 to 1 along an axis. Its start moves by whole texels, or shadows would shimmer.
vec4 fitAxis(const std::array<vec2, 4>& points, vec2 axis, float texels)
{
    const auto [low, high] =
        std::minmax({dot(points[0], axis), dot(points[1], axis), dot(points[2], axis), dot(points[3], axis)});
    // Points from 10.4 to 380.4 give a width of 384; with 384 texels, one texel is 1 metre. The
    // start, 3.4 with its margin, is rounded down to 3, so 3 maps to 0 and 195 to 0.5. The margin
    // also keeps the width above zero when all points fall together.
    const float width = high - low + 2.0f * WINDOW_MARGIN, texel = width / texels;
    const float start = texel * std::floor((low - WINDOW_MARGIN) / texel);
    return {axis.x / width, axis.y / width, -start / width, 0.0f};
}

} // namespace

cLightmapper::cLightmapper()
{
    cSingleton<cLightmapper>::mSingleton = this;
    registerCommands();
    mCasterMaterial.loadFromFile();
    mCasterMaterial.setTexture("castersMap", cRenderResTexture("models/Objects/Soft_Shadows.tga"), 0, true);
    createBgfxResources();
    // Slots come first: templates look up their slot's index by name while loading.
    loadSlots();
    loadTemplates();
    cSingleton<cGameEngine>::mSingleton->mDeviceResetEvent.addHandler({this, &cLightmapper::onDeviceReset}, this);
}

cLightmapper::~cLightmapper()
{
    if (bgfx::isValid(mTransformUniform))
        bgfx::destroy(mTransformUniform);
    cSingleton<cLightmapper>::mSingleton = nullptr;
}

// --- shadows and decals ---------------------------------------------------------------------------------------------

int cLightmapper::createProjectedRect(tRects& list, std::string_view templateName)
{
    // Made before an entry is taken, so an unknown name does not let the list grow.
    const sProjectedRect rect = makeRect(templateName);
    if (rect.isFree())
        return NONE;
    const int index = takeEntry(list, &sProjectedRect::isFree);
    list[index] = rect;
    return index;
}

int cLightmapper::createDecal(std::string_view templateName, uint32_t color)
{
    const int index = createProjectedRect(mDecals, templateName);
    if (index != NONE)
        mDecals[index].value = color;
    return index;
}

void cLightmapper::destroyProjectedRect(tRects& list, int index)
{
    // Only the mark changes. The index may soon go to another owner, so the old one must forget
    // it.
    if (index != NONE)
        list[index].templateIndex = NONE;
}

void cLightmapper::updateShadowCaster(int index, const float* matrix, float strength)
{
    if (index == NONE)
        return;
    sProjectedRect& rect = mShadowCasters[index];
    // Elements 12 and 14 are the x and z of the matrix's translation; height plays no part.
    rect.position = {matrix[12], matrix[14]};
    rect.strength = strength;
    if (rect.useOrientation)
    {
        // The axes are not normalized, so they carry the owner's scale: at twice the size, an
        // unturned owner gives (2, 0) and (0, 2). Without orientation they keep the world's axes
        // at length 1.
        rect.firstAxis = {matrix[0], matrix[2]};
        rect.secondAxis = {matrix[8], matrix[10]};
    }
}

void cLightmapper::updateDecal(int index, const vec3& position, const vec3& direction, float strength)
{
    if (index == NONE)
        return;
    // A direction without a level part, such as straight down, falls back to the x axis, so the
    // axes keep length 1.
    const vec3 ahead = normalizedOr(flat(direction), X_AXIS);
    sProjectedRect& rect = mDecals[index];
    rect.position = {position.x, position.z};
    rect.height = position.y + DECAL_LIFT;
    rect.firstAxis = {ahead.x, ahead.z};
    rect.secondAxis = {ahead.z, -ahead.x};
    rect.strength = strength;
}

int cLightmapper::createShadowCasterGroup(std::string_view templateName, std::span<const vec2> positions)
{
    const sProjectedRect shape = makeRect(templateName);
    // An empty group would look free to the next caller, and `sArea::around` needs at least one
    // point.
    if (positions.empty() || shape.isFree())
        return NONE;
    const int index = takeEntry(mGroups, [](const sShadowCasterGroup& group) { return group.positions.empty(); });
    mGroups[index] = {shape, sArea::around(positions), {positions.begin(), positions.end()}};
    return index;
}

void cLightmapper::destroyShadowCasterGroup(int index)
{
    // Empty positions are the mark by which `createShadowCasterGroup` finds a free group.
    if (index >= 0)
        mGroups[index].positions.clear();
}

// --- the window -----------------------------------------------------------------------------------------------------

void cLightmapper::update(const cRenderNodeCamera& camera)
{
    const auto groundUnder = [&](float x, float y) {
        vec3 eye, ray;
        camera.unproject(x, y, eye, ray);
        // The ground is taken as the plane at height 0. From an eye 10 metres up, a ray with y of
        // -0.5 is followed for 20 times its length. A level ray gives no finite point, which the
        // other `update` catches.
        const vec3 point = eye + ray * (eye.y / std::abs(ray.y)); // a ray into the sky is mirrored down
        return vec2{point.x, point.z};
    };
    update({groundUnder(1.0f, 1.0f), groundUnder(0.0f, 1.0f), groundUnder(1.0f, 0.0f), groundUnder(0.0f, 0.0f)});
}

void cLightmapper::update(const std::array<vec2, 4>& points)
{
    // Opposite edges are added so that the window's direction follows the whole view. Looking
    // along -z, leftwards may be (-40, 0) and upwards (0, -10); the latter, turned by a quarter,
    // is (-10, 0), and the sum gives (-1, 0) for `across`. The second axis is then (0, -1), up the
    // screen.
    const vec2 leftwards = points[1] - points[0] + points[3] - points[2];
    const vec2 upwards = points[1] - points[3] + points[0] - points[2];
    const vec2 direction = leftwards + vec2{upwards.y, -upwards.x};
    if (!std::isnormal(length(direction)))
        return; // a corner lies on the horizon, or all in one place: the last window stays

    const vec2 across = direction * (1.0f / length(direction));
    // Both are set only after the check above, so the area and the transform always belong to the
    // same view.
    mWindow = sArea::around(points);
    mTransform = {fitAxis(points, across, LIGHTMAP_TEXELS.x),
                  fitAxis(points, {-across.y, across.x}, LIGHTMAP_TEXELS.y)};
}

cLightmapper::sArea cLightmapper::sArea::around(std::span<const vec2> points)
{
    const auto [left, right] = std::ranges::minmax(points, {}, &vec2::x);
    const auto [near, far] = std::ranges::minmax(points, {}, &vec2::y);
    const vec2 low = {left.x, near.y}, high = {right.x, far.y};
    // Points (0, 2) and (4, 8) give the centre (2, 5) and half extents (2, 3).
    return {(low + high) * 0.5f, (high - low) * 0.5f};
}

// --- templates ------------------------------------------------------------------------------------------------------

void cLightmapper::loadSlots()
{
    const cJsonFile file("models/Objects/Soft_Shadows.json", cJsonFile::Quiet);
    if (!file)
        cLogger::logInternal(eLogSeverity::AssetError, "Cannot parse Soft_Shadows.json");

    const json_node image = file.root().child("Image");
    // At least 1, so that a missing size does not divide by zero.
    const vec2 atlas = {std::max(image.child("width").toFloat(), 1.0f),
                        std::max(image.child("height").toFloat(), 1.0f)};
    const auto toTexCoords = [&](vec2 pixels) { return vec2{pixels.x / atlas.x, pixels.y / atlas.y}; };
    for (const json_node layer : file.root().child("Layers"))
    {
        // The second slot is added all the same, but a search by name finds the first.
        if (getSlotID(layer.name()) != NONE)
            cLogger::logInternal(eLogSeverity::AssetError, "Soft_Shadows.json Name already used '%s'", layer.name());
        const vec2 from = toTexCoords(readPair(layer.child("posLeftBottom")));
        mSlots.push_back({layer.name(), from, from + toTexCoords(readPair(layer.child("size")))});
    }
}

void cLightmapper::loadTemplates()
{
    const cJsonFile file("models/Objects/Soft_Shadows_Templates.json", cJsonFile::Quiet);
    for (const json_node entry : file.root())
    {
        const char* slot = entry.child("Slot").text();
        if (getSlotID(slot) == NONE)
            cLogger::logInternal(eLogSeverity::AssetError, "Soft_Shadows_Templates.json: invalid slot '%s'", slot);
        // A template that does not mention this turns with its owner.
        const json_node turns = entry.child("UseOrientation");
        mTemplates.push_back({.name = entry.name(),
                              .slot = getSlotID(slot),
                              .size = readPair(entry.child("Size")),
                              .offset = readPair(entry.child("Offset")),
                              .rotation = entry.child("Rotation").toInt(),
                              .flipU = entry.child("FlipU").toBool(),
                              .useOrientation = !turns || turns.toBool()});
    }
}

int cLightmapper::getSlotID(std::string_view name) const
{
    const auto slot = std::ranges::find(mSlots, name, &sSlot::name);
    return slot == mSlots.end() ? NONE : int(slot - mSlots.begin());
}

cLightmapper::sProjectedRect cLightmapper::makeRect(std::string_view templateName) const
{
    sProjectedRect rect;
    if (const auto found = std::ranges::find(mTemplates, templateName, &sCasterTemplate::name);
        found != mTemplates.end())
        rect.templateIndex = int(found - mTemplates.begin());
    // For an unknown name this changes nothing, and the rectangle is returned still marked free.
    updateFromTemplate(rect);
    return rect;
}

void cLightmapper::updateFromTemplate(sProjectedRect& rect) const
{
    if (rect.isFree())
        return;
    const sCasterTemplate& shape = mTemplates[rect.templateIndex];
    rect.halfSize = shape.size * 0.5f;
    rect.offset = shape.offset;
    // The distance to the farthest corner, whichever way the offset points: a size of (2, 4) with
    // offset (2, -2) gives (3, 4) and so 5.
    rect.radius = length(rect.halfSize + vec2{std::abs(shape.offset.x), std::abs(shape.offset.y)});
    rect.useOrientation = shape.useOrientation;
    if (shape.slot == NONE)
        return; // it shows the atlas's corner, which is empty

    const sSlot& slot = mSlots[shape.slot];
    // The index is unsigned, so a step below zero wraps and the remainder by 4 is still right:
    // with one quarter turn, corner 0 takes entry 3, and corner 1 takes entry 0.
    const vec2 corners[] = {slot.from, {slot.from.x, slot.to.y}, slot.to, {slot.to.x, slot.from.y}};
    // Mirroring runs round the corners the other way, a quarter turn begins one earlier.
    for (unsigned i = 0; i < 4; i++)
        rect.texCoords[i] = corners[((shape.flipU ? 3 - i : i) - unsigned(shape.rotation)) % 4];
}
