#pragma once

#include <cstdint>

/// Dice apart from the game's own, which fall alike whenever their seed is the same.
class cSeededDice
{
public:
    explicit cSeededDice(uint32_t seed = 0) : mState(seed ? seed : SEED_FOR_ZERO) {}

    /// From 0 to below 1.
    float roll()
    {
        mState *= MULTIPLIER;
        return float(mState >> 9) * 0x1p-23f; // its top 23 bits
    }

private:
    static constexpr uint32_t SEED_FOR_ZERO = 0xf1352465; // which would stay 0 for ever
    static constexpr uint32_t MULTIPLIER = 16807;

    uint32_t mState;
};
