#pragma once

#include "engine/io/chunkTag.h"

#include <cstdint>
#include <vector>

namespace Zelk
{

/// Walks a tree of tagged chunks in a buffer that cChunkWriter made. It forgives: a missing value reads as its
/// fallback, and leaving a chunk skips whatever was not read, so old files and new code get along.
///
///     while (reader.readChunkBegin(&tag, nullptr))
///     {
///         if (tag == chunkTag("WHEL"))
///             radius = reader.readFloat(1.0f);
///         reader.readChunkEnd();
///     }
///
/// The buffer belongs to the caller. Texts and blocks are not copied: they live as long as it does.
class cChunkReader
{
public:
    /// `reportOverrun` logs every read past the end of its chunk.
    cChunkReader(const void* buffer, uint32_t size, bool reportOverrun);

    /// Enters the next chunk; the outputs may be null. False at the end of the list.
    bool readChunkBegin(uint32_t* tag, uint32_t* size);
    void readChunkEnd();
    uint32_t getChunkRemaining() const; // bytes

    int32_t readInt32(int32_t fallback) { return readValue(fallback); }
    uint32_t readUInt32(uint32_t fallback) { return readValue(fallback); }
    int64_t readInt64(int64_t fallback) { return readValue(fallback); }
    uint64_t readUInt64(uint64_t fallback) { return readValue(fallback); }
    float readFloat(float fallback) { return readValue(fallback); }
    const char* readString(const char* fallback);

    const void* readData(uint32_t count);            // null when there is less
    bool readRaw(void* destination, uint32_t count); // without padding

private:
    template <class T>
    T readValue(T fallback)
    {
        T value;
        return readRaw(&value, sizeof value) ? value : fallback;
    }
    bool hasScope() const;
    void skip(uint32_t count);

    std::vector<const char*> mScopes; // where each open chunk ends; the outermost is the buffer itself
    const char* mCursor;
    const char* mEnd;
    bool mReportOverrun;
};

} // namespace Zelk
