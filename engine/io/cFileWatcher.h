#pragma once

#include "engine/core/FastDelegate.h"

#include <vector>

namespace Zelk
{

/// Tells when a file of a directory changes. A phone's content never does, so here it only keeps the list.
class cFileWatcher
{
public:
    using tChanged = fastdelegate::FastDelegate1<const char*>;

    explicit cFileWatcher(const char* directory) {}

    void addChangedFileDelegate(const tChanged& changed) { mChangedFileDelegates.push_back(changed); }
    void removeChangedFileDelegate(const tChanged& changed);

    void listen() {}
    void update() {}
    void reportChangedFile(const char* file) {}
    void updateReportTiming() {}

    std::vector<tChanged> mChangedFileDelegates;
};

} // namespace Zelk
