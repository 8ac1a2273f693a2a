#include "engine/io/cLowFile.h"

#include "engine/core/cLogger.h"

#include <android/asset_manager.h>

#include <sys/stat.h>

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

    mFile = std::fopen(mPath.c_str(), "rb");
    if (!mFile)
        return;
    struct stat status;
    if (fstat(fileno(mFile), &status) != 0 || !S_ISREG(status.st_mode))
    {
        Close(); // a directory opens as well, but has neither size nor bytes
        return;
    }
    mSize = status.st_size;
    std::setvbuf(mFile, nullptr, _IONBF, 0); // reads are large and go straight to their place
}

void cLowFile::Close()
{
    if (mAsset)
        AAsset_close(std::exchange(mAsset, nullptr));
    if (mFile)
        std::fclose(std::exchange(mFile, nullptr));
}

bool cLowFile::Read(void* buffer, size_t count)
{
    if (mFile)
        return std::fread(buffer, 1, count, mFile) == count;

    if (mAsset)
    {
        // A compressed asset comes in pieces.
        char* out = static_cast<char*>(buffer);
        while (count > 0)
        {
            const int read = AAsset_read(mAsset, out, count);
            if (read <= 0)
                return false;
            out += read;
            count -= static_cast<size_t>(read);
        }
        return true;
    }

    if (!mBlock || count > static_cast<size_t>(mSize - mBlockPosition))
        return false;
    std::memcpy(buffer, mBlock + mBlockPosition, count);
    mBlockPosition += static_cast<int64_t>(count);
    return true;
}

void cLowFile::Seek(int64_t offset)
{
    if (mFile)
        fseeko(mFile, offset, SEEK_SET);
    else if (mAsset)
        AAsset_seek(mAsset, offset, SEEK_SET);
    else
        mBlockPosition = std::clamp<int64_t>(offset, 0, mSize);
}

int64_t cLowFile::Tell() const
{
    if (mFile)
        return ftello(mFile);
    return mAsset ? mSize - AAsset_getRemainingLength(mAsset) : mBlockPosition;
}

} // namespace Zelk
