#pragma once

#include "engine/io/chunkTag.h"

#include <cstdint>
#include <vector>

namespace Zelk
{

/// Builds a tree of tagged chunks in memory, for cChunkReader to walk.
///
/// The bytes, all little-endian: a chunk is its tag (u32), the size of its payload (u32) and the payload, which is
/// values and further chunks. Texts and blocks are filled up with zeros to whole words, so everything but raw bytes
/// keeps chunks aligned.
class cChunkWriter
{
public:
    void writeChunkBegin(uint32_t tag);
    void writeChunkEnd();

    void writeInt32(int32_t value) { writeRaw(&value, sizeof value); }
    void writeUInt32(uint32_t value) { writeRaw(&value, sizeof value); }
    void writeInt64(int64_t value) { writeRaw(&value, sizeof value); }
    void writeUInt64(uint64_t value) { writeRaw(&value, sizeof value); }
    void writeFloat(float value) { writeRaw(&value, sizeof value); }
    void writeString(const char* text);
    void writeData(const void* data, uint32_t count); // the reader must know the count
    void writeRaw(const void* data, uint32_t count);  // without padding: the caller keeps the alignment

    // Null and 0 while a chunk is open. The pointer is valid until the next write.
    const void* getData() const;
    uint32_t getDataSize() const;

    void clear();

private:
    bool isClosed() const;

    std::vector<char> mData;
    std::vector<uint32_t> mOpenChunks; // offset of each one's size
};

} // namespace Zelk
