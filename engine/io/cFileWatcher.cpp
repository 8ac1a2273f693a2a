/*
 * Takes a delegate off the list: the first equal one goes, and an unknown one changes nothing.
 */
#include "engine/io/cFileWatcher.h"

#include <algorithm>

namespace Zelk
{

void cFileWatcher::removeChangedFileDelegate(const tChanged& changed)
{
    const auto found = std::ranges::find(mChangedFileDelegates, changed);
    if (found != mChangedFileDelegates.end())
        mChangedFileDelegates.erase(found);
}

} // namespace Zelk
