#pragma once

#include "game/level/terrain/cHeightmap.h"
#include "game/level/terrain/cHeightmapBrush.h"

#include <optional>

namespace eHeightmapTool
{
enum Enum
{
    None = -1,
    Smooth = 0,
    Flatten = 1,
    Raise = 2,
    Roughen = 3,
    Paint = 4,
    Plant = 5,
};
}

/// Sculpts and paints a heightmap along the way of an editor's pointer: `begin`, `move` as often as it moves, `end`.
/// Within a stroke each sample follows the largest weight it has met, so slow hands dig no deeper than quick ones. The
/// editor, which is yet to come, refreshes the terrain afterwards. Points are the world's x and z.
class cHeightmapTool
{
public:
    explicit cHeightmapTool(std::unique_ptr<cHeightmapBrush> brush) : mBrush(std::move(brush)) {}

    cHeightmapBrush& getBrush() const { return *mBrush; }
    void setActive(bool on);                 // shows the brush
    void setType(eHeightmapTool::Enum kind); // of the next stroke
    void setInverse(bool on);                // lowers, and weeds

    void begin(cHeightmap* heightmap, Zelk::vec2 point);
    void move(Zelk::vec2 point);
    /// Leaves all heights as a level file can hold them.
    void end(Zelk::vec2 point);

    float mAmount = 1.0f; // metres: the height to flatten to, or by which to raise
    float mSmoothing = 0.1f;
    uint8_t mPaintIndex = 0;

private:
    void apply(Zelk::vec2 from, Zelk::vec2 to);
    void applyAt(int column, int row, float distance);
    void smooth(int column, int row, float distance);
    void sculpt(int column, int row, float weight);
    void settleBehind(Zelk::vec2 from, Zelk::vec2 to);
    Zelk::vec2 placeOf(int column, int row) const; // of the sample; for tools that work on cells, of the cell's middle

    std::unique_ptr<cHeightmapBrush> mBrush;
    bool mActive = false;
    bool mInverse = false;
    eHeightmapTool::Enum mSelected = eHeightmapTool::Raise;

    // The stroke.
    eHeightmapTool::Enum mKind = eHeightmapTool::None;
    cHeightmap* mHeightmap = nullptr;
    Zelk::vec2 mStart, mPrevious;
    std::optional<cHeightmap> mBase;    // the heights that it works from
    std::optional<cHeightmap> mWeights; // the largest that each sample has met
};
