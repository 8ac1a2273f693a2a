#include "engine/io/cChunkWriter.h"

#include "engine/core/cLogger.h"

#include <cstring>

namespace Zelk
{

void cChunkWriter::writeChunkBegin(uint32_t tag)
{
    writeUInt32(tag);
    mOpenChunks.push_back(static_cast<uint32_t>(mData.size()));
    writeUInt32(0); // the size, once it is known
}

void cChunkWriter::writeChunkEnd()
{
    if (mOpenChunks.empty())
    {
        cLogger::logInternal(eLogSeverity::CodeError, "cConfigChunkWriter error: ChunkBegin/End mismatch");
        return;
    }
    const uint32_t offset = mOpenChunks.back();
    mOpenChunks.pop_back();
    const auto size = static_cast<uint32_t>(mData.size() - offset - sizeof offset);
    std::memcpy(&mData[offset], &size, sizeof size);
}

void cChunkWriter::writeString(const char* text)
{
    writeData(text, static_cast<uint32_t>(std::strlen(text) + 1));
}

void cChunkWriter::writeData(const void* data, uint32_t count)
{
    writeRaw(data, count);
    mData.resize(mData.size() + (-count & 3));
}

void cChunkWriter::writeRaw(const void* data, uint32_t count)
{
    const char* bytes = static_cast<const char*>(data);
    mData.insert(mData.end(), bytes, bytes + count);
}

const void* cChunkWriter::getData() const
{
    return isClosed() ? mData.data() : nullptr;
}

uint32_t cChunkWriter::getDataSize() const
{
    return isClosed() ? static_cast<uint32_t>(mData.size()) : 0;
}

void cChunkWriter::clear()
{
    mData.clear();
    mOpenChunks.clear();
}

bool cChunkWriter::isClosed() const
{
    if (!mOpenChunks.empty())
        cLogger::logInternal(eLogSeverity::CodeError, "cConfigChunkWriter error: Unclosed chunk");
    return mOpenChunks.empty();
}

} // namespace Zelk
