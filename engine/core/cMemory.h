#pragma once

namespace Zelk
{

/// Hooks for memory statistics. This build keeps none.
class cMemory
{
public:
    static void setMark(const char* name) {}
};

} // namespace Zelk
