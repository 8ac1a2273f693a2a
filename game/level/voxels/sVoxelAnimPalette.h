#pragma once

#include <array>
#include <cstdint>
#include <memory>

namespace Zelk
{
class cRenderResTexture;
}

/// The colours of a voxel model whose colours change: each entry is a sequence of one to eight.
struct sVoxelAnimPalette
{
    static constexpr int ENTRY_COUNT = 1024;
    static constexpr int MAX_COLORS = 8; // of an entry

    /// A colour a word; the top byte of the first is their number. Free when that word is 0.
    using tEntry = std::array<uint32_t, MAX_COLORS>;

    std::unique_ptr<sVoxelAnimPalette> clone() const { return std::make_unique<sVoxelAnimPalette>(*this); }

    /// The entry with these colours, a new one if need be; -1 when all are taken. `update` shows a new one at once.
    int addColor(const uint32_t* colors, int count, bool update);
    int getColorID(const uint32_t* colors, int count) const; // -1 when there is none
    void setColor(int index, const uint32_t* colors, int count);
    bool removeColor(const uint32_t* colors, int count);
    bool removeColor(int index);

    static Zelk::cRenderResTexture getTexture(); // one for all palettes
    /// Writes the entries into the texture, a column each.
    void updateTexture() const;

    std::array<tEntry, ENTRY_COUNT> entries = {tEntry{0x1ffffff}}; // the first is white
};
