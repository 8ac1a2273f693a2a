/*
 * Turns the pointer's movement into changes of a heightmap. A stroke starts with two copies of the
 * grid, one holding the heights to work from and one reused to hold a weight per sample. Each
 * stretch of the way visits the samples near it and hands them to the chosen tool, after which the
 * working copy may be brought up to date. The heightmap is borrowed and must outlive the stroke,
 * which ends by rounding the whole grid.
 */
#include "game/level/terrain/cHeightmapTool.h"

#include "engine/core/scalar.h"
#include "engine/render/cRenderNodeModel.h"
#include "game/level/terrain/integerNoise.h"

#include <ranges>

using namespace Zelk;

static constexpr float SMOOTHING_PER_PASS = 0.1f;
static constexpr int WIDEST_AVERAGE = 5; // samples to each side

void cHeightmapTool::setActive(bool on)
{
    mActive = on;
    mBrush->getPreview().show(on);
}

void cHeightmapTool::setType(eHeightmapTool::Enum kind)
{
    // A running stroke goes on with mKind; the new choice is taken up by the next begin.
    mSelected = kind;
    setActive(mActive);
}

void cHeightmapTool::setInverse(bool on)
{
    if (std::exchange(mInverse, on) == on || !mHeightmap || mSelected != eHeightmapTool::Raise)
        return;
    // Raising is worked out from mBase, so flipping the sign within a stroke would first undo what
    // was raised. Ending and restarting at the same point makes the present heights the new base.
    cHeightmap* heightmap = mHeightmap; // the end forgets it
    end(mPrevious);
    begin(heightmap, mPrevious);
}

void cHeightmapTool::begin(cHeightmap* heightmap, vec2 point)
{
    mHeightmap = heightmap;
    mKind = mSelected;
    mStart = mPrevious = point;
    mBase = mWeights = *heightmap;
    mWeights->setHeightSamples(0.0f);
    // Applied at once, so a click without any movement has an effect too.
    apply(point, point);
}

void cHeightmapTool::move(vec2 point)
{
    if (mHeightmap)
        apply(std::exchange(mPrevious, point), point);
}

void cHeightmapTool::end(vec2 point)
{
    if (mHeightmap)
        mHeightmap->quantizeHeight8bit(cHeightmap::LOWEST_EDITED);
    mHeightmap = nullptr;
    mKind = eHeightmapTool::None;
    setActive(mActive);
}

void cHeightmapTool::apply(vec2 from, vec2 to)
{
    const float cell = mHeightmap->getCellSize();
    // With radius 16 and cells of 2 metres the reach is 9, and a pointer at the middle of 65
    // samples visits 23 to 40. The extra one makes up for rounding the pointer to a sample.
    const int reach = int(std::ceil(mBrush->getRadius() / cell)) + 1;
    const auto samplesNear = [&](float a, float b, int count) {
        const int first = std::clamp(count / 2 - reach + int(std::min(a, b) / cell + 0.5f), 0, count);
        // The end is excluded, and is never less than the start, so a pointer far off the grid
        // gives an empty range.
        return std::views::iota(first, std::clamp(count / 2 + reach + int(std::max(a, b) / cell + 0.5f), first, count));
    };
    for (const int row : samplesNear(from.y, to.y, int(mHeightmap->getDepth())))
        for (const int column : samplesNear(from.x, to.x, int(mHeightmap->getWidth())))
            applyAt(column, row, PointLineDist(placeOf(column, row), from, to));

    if (mKind == eHeightmapTool::Smooth)
        mBase->setHeightSamples(*mHeightmap); // every pass smooths further
    else if (mKind == eHeightmapTool::Raise || mKind == eHeightmapTool::Roughen)
        settleBehind(from, to);
}

void cHeightmapTool::applyAt(int column, int row, float distance)
{
    // Painting and planting use no weight, so this check alone gives them their round shape.
    if (distance >= mBrush->getRadius())
        return;
    switch (mKind)
    {
    case eHeightmapTool::Smooth: return smooth(column, row, distance);
    case eHeightmapTool::Flatten:
    case eHeightmapTool::Raise:
    case eHeightmapTool::Roughen: return sculpt(column, row, mBrush->get(distance));
    case eHeightmapTool::Paint: return mHeightmap->setTileTexture(column, row, mPaintIndex);
    case eHeightmapTool::Plant: return mHeightmap->setVegetation(column, row, !mInverse);
    case eHeightmapTool::None: return;
    }
}

void cHeightmapTool::smooth(int column, int row, float distance)
{
    // With the default strength, a pass moves a sample under full weight by 0.1 * 0.1, or 1
    // percent, towards the average.
    const float share = mBrush->get(distance) * mSmoothing * SMOOTHING_PER_PASS;
    if (share <= 0.0f)
        return;
    // The averaged square widens away from the middle: at 7 metres with cells of 2 it reaches 4
    // samples each way, 81 in all.
    const int reach = std::clamp(int(std::ceil(distance / mHeightmap->getCellSize())), 1, WIDEST_AVERAGE);
    float sum = 0.0f;
    for (int j = row - reach; j <= row + reach; j++)
        for (int i = column - reach; i <= column + reach; i++)
            sum += mBase->getHeightSample(i, j);
    const float average = sum / square(float(2 * reach + 1));
    mHeightmap->setHeightSample(column, row, mix(mBase->getHeightSample(column, row), average, share));
}

void cHeightmapTool::sculpt(int column, int row, float weight)
{
    // Only a larger weight than before counts, and the height is always worked out afresh from the
    // base. With base 2 and amount 1, weights of 0.5 and then 0.8 give 2.5 and then 2.8, not 3.3.
    if (weight <= mWeights->getHeightSample(column, row))
        return;
    mWeights->setHeightSample(column, row, weight);

    const float base = mBase->getHeightSample(column, row);
    float change = mInverse ? -mAmount : mAmount;
    if (mKind == eHeightmapTool::Flatten)
        change = mAmount - base;
    else if (mKind == eHeightmapTool::Roughen)
        change *= 0.5f + 0.5f * integerNoise(int(float(column) - mStart.x) + 57 * int(float(row) - mStart.y));
    mHeightmap->setHeightSample(column, row, base + change * weight);
}

/// What the brush has left behind becomes the ground to work from, wholly at two radii: coming back raises it again.
void cHeightmapTool::settleBehind(vec2 from, vec2 to)
{
    // Covers the whole grid, because samples touched earlier in the stroke may lie anywhere by
    // now.
    for (int row = 0; row < int(mHeightmap->getDepth()); row++)
        for (int column = 0; column < int(mHeightmap->getWidth()); column++)
        {
            const float weight = mWeights->getHeightSample(column, row);
            if (weight <= 0.0f)
                continue;
            // Up to one radius away this is 1 and nothing settles; at one and a half it is 0.5,
            // and from two on it is 0.
            const float kept = saturate(2.0f - PointLineDist(placeOf(column, row), from, to) / mBrush->getRadius());
            if (weight <= kept)
                continue;
            const float base = mBase->getHeightSample(column, row), now = mHeightmap->getHeightSample(column, row);
            // Base and weight change together so that the visible height still fits them. With
            // base 2, height 2.8, weight 0.8 and 0.5 kept, the base becomes 2.3, and 2.3 + 0.5 is
            // 2.8 again.
            mBase->setHeightSample(column, row, mix(base, now, 1.0f - kept / weight));
            mWeights->setHeightSample(column, row, kept);
        }
}

vec2 cHeightmapTool::placeOf(int column, int row) const
{
    const float shift = mKind == eHeightmapTool::Paint || mKind == eHeightmapTool::Plant ? 0.5f : 0.0f;
    // Halved as whole numbers, as in cHeightmap::toGrid, so that both agree on which sample is the
    // middle.
    const vec2 fromMiddle = {float(column - int(mHeightmap->getWidth() / 2)),
                             float(row - int(mHeightmap->getDepth() / 2))};
    return (fromMiddle + vec2{shift, shift}) * mHeightmap->getCellSize();
}
