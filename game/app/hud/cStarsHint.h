#pragma once

#include "engine/gui/cWidget.h"

#include <array>

namespace Zelk
{
class cAnimSprite;
class cLabel;
} // namespace Zelk

/// The stars that a race can still earn, and the time to beat for them. It lies to the left of its position.
class cStarsHint : public Zelk::cWidget
{
public:
    static constexpr int STARS = 3;
    using tTimes = std::array<float, STARS>; // seconds for one, two and three stars

    explicit cStarsHint(const tTimes& times);

    void updateStarsHint(float elapsed);

private:
    void dropStar();

    const tTimes mTimes;
    std::array<Zelk::cAnimSprite*, STARS> mStars;
    Zelk::cLabel* mTimeLabel;
    int mStarsShown = STARS;
};
