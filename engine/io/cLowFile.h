#pragma once

#include <cstdint>
#include <cstdio>
#include <string>

struct AAsset;
struct AAssetManager;

namespace Zelk
{

/// Reads one source: a packaged asset, a regular file, or a block of memory. A path is looked up in that order.
class cLowFile
{
public:
    explicit cLowFile(const char* path);
    cLowFile(void* block, size_t size); // takes over a block that came from `malloc`
    ~cLowFile();
    cLowFile(const cLowFile&) = delete;
    cLowFile& operator=(const cLowFile&) = delete;

    void Open(); // again, after Close
    void Close();
    bool IsValid() const { return mAsset || mFile || mBlock; }

    bool Read(void* buffer, size_t count); // all of it, or false
    void Seek(int64_t offset);             // from the start
    int64_t Tell() const;
    int64_t GetSize() const { return mSize; }

    /// Where packaged assets come from. Without it there are none.
    static void setAssetManager(AAssetManager* assets);

private:
    AAsset* mAsset = nullptr;
    std::FILE* mFile = nullptr;
    char* mBlock = nullptr;
    int64_t mBlockPosition = 0;
    int64_t mSize = 0;
    std::string mPath;
};

} // namespace Zelk
