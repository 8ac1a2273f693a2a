/*
 * Passes bgfx's requests on: error texts go to the log, pictures to the engine, and cache reads to
 * the file manager. The file last loaded is kept, so the read that follows a size query for the
 * same id needs no second load.
 */
#include "engine/frame/BgfxCallback.h"

#include "engine/frame/cGameEngine.h"
#include "engine/io/cFileManager.h"

#include <cinttypes>

namespace Zelk
{

void BgfxCallback::fatal(const char* filePath, uint16_t line, bgfx::Fatal::Enum code, const char* text)
{
    cLogger::logInternal(eLogSeverity::CodeError, "%s", text);
}

uint32_t BgfxCallback::cacheReadSize(uint64_t id)
{
    loadCacheFile(id);
    return mCacheFile->getSize();
}

bool BgfxCallback::cacheRead(uint64_t id, void* data, uint32_t size)
{
    // The id alone is not enough: mCacheId starts at 0, so a first request for id 0 would match
    // with no file behind it.
    if (id != mCacheId || !mCacheFile)
        loadCacheFile(id);
    if (!mCacheFile->isLoaded() || mCacheFile->getSize() > size)
        return false;
    std::memcpy(data, mCacheFile->getData(), mCacheFile->getSize());
    return true;
}

void BgfxCallback::loadCacheFile(uint64_t id)
{
    char path[32];
    std::snprintf(path, sizeof path, "cache/%" PRIu64, id);
    mCacheFile = cSingleton<cFileManager>::mSingleton->load(path);
    mCacheId = id;
}

void BgfxCallback::screenShot(const char* filePath, uint32_t width, uint32_t height, uint32_t pitch, const void* data,
                              uint32_t size, bool yflip)
{
    cSingleton<cGameEngine>::mSingleton->processScreenShot(filePath, width, height, pitch, data, size, yflip);
}

} // namespace Zelk
