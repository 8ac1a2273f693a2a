#include "game/data/records/cVehicleTuning.h"

static constexpr int PRICE_STEP = 5; // coins

int cVehicleTuning::getPrice(int level) const
{
    // N levels are N - 1 purchases, with N - 2 factors between them.
    const int lastFactor = mLevels - 3;

    float price = float(mPrice);
    for (int i = 0; i < level; i++)
        price *= lastFactor < 1 ? mPriceFactors.first : mPriceFactors.at(float(i) / float(lastFactor));
    return int(price) / PRICE_STEP * PRICE_STEP;
}
