/*
 * Reads bytes from an asset, a descriptor or a memory block behind one interface. Opening by path
 * tries the assets first and then the file system. Read checks the request against the size and
 * the position, then calls readSome until all bytes have come. The position is kept here for all
 * three sources, and the asset has a cursor of its own that must move with it.
 */
#include "engine/io/cLowFile.h"

#include "engine/core/cLogger.h"

#include <android/asset_manager.h>

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <utility>

namespace Zelk
{

static AAssetManager* sAssets = nullptr;

void cLowFile::setAssetManager(AAssetManager* assets)
{
    sAssets = assets;
}

cLowFile::cLowFile(const char* path) : mPath(path ? path : "")
{
    if (mPath.empty())
        cLogger::logInternal(eLogSeverity::CodeError, "invalid empty filename");
    else
        Open();
}

cLowFile::cLowFile(void* block, size_t size) : mBlock(static_cast<char*>(block)), mSize(static_cast<int64_t>(size)) {}

cLowFile::~cLowFile()
{
    Close();
    std::free(mBlock);
}

void cLowFile::Open()
{
    if (IsValid() || mPath.empty())
        return;
    if (sAssets)
        mAsset = AAssetManager_open(sAssets, mPath.c_str(), AASSET_MODE_RANDOM);
    if (mAsset)
    {
        mSize = AAsset_getLength(mAsset);
        return;
    }

    mFile = open(mPath.c_str(), O_RDONLY | O_CLOEXEC);
    struct stat status;
    if (mFile < 0 || fstat(mFile, &status) != 0 || !S_ISREG(status.st_mode))
        Close(); // a directory opens as well, but has neither size nor bytes
    else
        mSize = status.st_size;
}

void cLowFile::Close()
{
    if (mAsset)
        AAsset_close(std::exchange(mAsset, nullptr));
    if (mFile >= 0)
        close(std::exchange(mFile, -1));
    // A memory block outlives Close and keeps its size and position; the destructor frees it.
    if (!mBlock)
        mSize = mPosition = 0;
}

bool cLowFile::Read(void* buffer, size_t count)
{
    // Asking for more than is left fails before anything is read, so the position stays. A failure
    // further down may leave it advanced.
    if (!IsValid() || count > static_cast<size_t>(mSize - mPosition))
        return false;
    char* out = static_cast<char*>(buffer);
    while (count > 0)
    {
        const int64_t read = readSome(out, count);
        if (read <= 0)
            return false;
        out += read;
        count -= static_cast<size_t>(read);
        mPosition += read;
    }
    return true;
}

/// Bytes read, which may be fewer: a compressed asset comes in pieces.
int64_t cLowFile::readSome(char* out, size_t count)
{
    if (mAsset)
        return AAsset_read(mAsset, out, count);
    // Reads at the given position, so Seek need not touch the descriptor.
    if (mFile >= 0)
        return pread(mFile, out, count, mPosition);
    std::memcpy(out, mBlock + mPosition, count);
    return static_cast<int64_t>(count);
}

void cLowFile::Seek(int64_t offset)
{
    // Read subtracts the position from the size, so it must stay within both ends: in 100 bytes,
    // 500 becomes 100 and -5 becomes 0.
    mPosition = std::clamp<int64_t>(offset, 0, mSize);
    if (mAsset)
        AAsset_seek(mAsset, mPosition, SEEK_SET);
}

} // namespace Zelk
