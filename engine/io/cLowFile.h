#pragma once

#include <cstdint>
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
    bool IsValid() const { return mAsset || mFile >= 0 || mBlock; }

    bool Read(void* buffer, size_t count); // all of it, or false
    void Seek(int64_t offset);             // from the start
    int64_t Tell() const { return mPosition; }
    int64_t GetSize() const { return mSize; }

    /// Where packaged assets come from. Without it there are none.
    static void setAssetManager(AAssetManager* assets);

private:
    int64_t readSome(char* out, size_t count);

    // One of these is the source.
    AAsset* mAsset = nullptr;
    int mFile = -1; // descriptor
    char* mBlock = nullptr;

    int64_t mSize = 0;
    int64_t mPosition = 0; // 0..mSize
    std::string mPath;
};

} // namespace Zelk
