#pragma once

#include "engine/core/cSingleton.h"

namespace Zelk
{

/// Hooks for memory statistics. This build keeps none.
class cMemory
{
public:
    cMemory() { cSingleton<cMemory>::mSingleton = this; }
    ~cMemory() { cSingleton<cMemory>::mSingleton = nullptr; }

    static void setMark(const char* name) {}
    static void dumpToFile() {}
    static void UIStep(float dt) {}
};

} // namespace Zelk
