/*
 * Keeps a table of short colour sequences and copies it into a texture that all palettes share.
 * Sequences are stored and looked up in the one form that makeEntry builds, so equal colours
 * compare equal word for word. An index stays put once given: removal leaves a hole, and addColor
 * fills the first one. Edits reach the texture only when updateTexture runs.
 */
#include "game/level/voxels/sVoxelAnimPalette.h"

#include "engine/core/cLogger.h"
#include "engine/render/cRenderResTexture.h"
#include "game/level/voxels/sVoxelData.h"

#include <algorithm>

using namespace Zelk;
using tEntry = sVoxelAnimPalette::tEntry;

static constexpr int COUNT_SHIFT = 24;

static tEntry makeEntry(const uint32_t* colors, int count)
{
    const int kept = std::clamp(count, 1, sVoxelAnimPalette::MAX_COLORS);
    if (kept != count)
        cLogger::logInternal(eLogSeverity::CodeError, "Invalid count");

    // The count is at least 1, so even black differs from a free entry. Two colours 0xff0000ff and
    // 0xff00ff00 become 0x020000ff and 0x0000ff00 with zeros behind; a count of 0 reads nothing
    // and gives 0x01000000.
    tEntry entry = {uint32_t(kept) << COUNT_SHIFT};
    for (int i = 0; i < std::min(kept, count); i++)
        entry[i] |= colors[i] & VOXEL_COLOR_BITS;
    return entry;
}

static int getColorCount(const tEntry& entry)
{
    return std::min(int(entry[0] >> COUNT_SHIFT), sVoxelAnimPalette::MAX_COLORS);
}

static bool isFree(const tEntry& entry)
{
    return entry[0] == 0;
}

int sVoxelAnimPalette::addColor(const uint32_t* colors, int count, bool update)
{
    const tEntry wanted = makeEntry(colors, count);
    if (const int known = getColorID(colors, count); known >= 0)
        return known;

    const auto unused = std::ranges::find_if(entries, isFree);
    if (unused == entries.end())
        return -1;
    *unused = wanted;
    if (update)
        updateTexture();
    return int(unused - entries.begin());
}

int sVoxelAnimPalette::getColorID(const uint32_t* colors, int count) const
{
    const auto found = std::ranges::find(entries, makeEntry(colors, count));
    return found != entries.end() ? int(found - entries.begin()) : -1;
}

void sVoxelAnimPalette::setColor(int index, const uint32_t* colors, int count)
{
    if (size_t(index) < entries.size())
        entries[index] = makeEntry(colors, count);
}

bool sVoxelAnimPalette::removeColor(const uint32_t* colors, int count)
{
    return removeColor(getColorID(colors, count));
}

bool sVoxelAnimPalette::removeColor(int index)
{
    // The cast turns -1, which getColorID gives for unknown colours, into a huge number, so one
    // comparison rejects both ends.
    if (size_t(index) >= entries.size())
        return false;
    entries[index] = {};
    return true;
}

cRenderResTexture sVoxelAnimPalette::getTexture()
{
    return cRenderResTexture("vehicles/Common/palette.png", h3dBgfx::ResourceFlags::NoTexMipmaps);
}

void sVoxelAnimPalette::updateTexture() const
{
    cRenderResTexture texture = getTexture();
    if (!texture)
        return;
    texture.loadFromFile();
    if (texture.getWidth(0) != ENTRY_COUNT || texture.getHeight(0) != MAX_COLORS)
        return cLogger::logInternal(eLogSeverity::AssetError, "Invalid palette texture size");
    auto* texels = static_cast<uint32_t*>(texture.mapImage(0));
    if (!texels)
        return cLogger::logInternal(eLogSeverity::CodeError, "Cannot map palette texture");

    // A free column keeps what the file holds. A short sequence repeats its last colour: with
    // three, rows 3 to 7 take the third.
    for (int column = 0; column < ENTRY_COUNT; column++)
        if (const int count = getColorCount(entries[column]))
            for (int row = 0; row < MAX_COLORS; row++)
                texels[row * ENTRY_COUNT + column] = entries[column][std::min(row, count - 1)];
    texture.unmap();
}
