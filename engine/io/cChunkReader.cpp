#include "engine/io/cChunkReader.h"

#include "engine/core/cLogger.h"

#include <algorithm>
#include <cstring>

namespace Zelk
{

static void logError(const char* message)
{
    cLogger::logInternal(eLogSeverity::CodeError, "%s", message);
}

/// Texts and blocks fill whole words.
static uint32_t roundUp(uint32_t count)
{
    return count + (-count & 3);
}

constexpr const char* OVERRUN = "cConfigChunkReader error: buffer overrun";

cChunkReader::cChunkReader(const void* buffer, uint32_t size, bool reportOverrun)
    : mCursor(static_cast<const char*>(buffer)), mEnd(mCursor + size), mReportOverrun(reportOverrun)
{
    mScopes.push_back(mEnd);
}

bool cChunkReader::readChunkBegin(uint32_t* tag, uint32_t* size)
{
    if (reinterpret_cast<uintptr_t>(mCursor) % 4 != 0)
        logError("Unaligned ptr");

    uint32_t header[2]; // tag, payload size
    if (getChunkRemaining() < sizeof header)
        return false;
    std::memcpy(header, mCursor, sizeof header);
    mCursor += sizeof header;
    if (tag)
        *tag = header[0];
    if (size)
        *size = header[1];

    const auto available = static_cast<uint32_t>(mEnd - mCursor);
    if (header[1] > available)
    {
        const char* letters = mCursor - sizeof header;
        cLogger::logInternal(eLogSeverity::CodeError, "Invalid chunk size. chunk %c%c%c%c size:%d", letters[0],
                             letters[1], letters[2], letters[3], header[1]);
    }
    mScopes.push_back(mCursor + std::min(header[1], available));
    return true;
}

void cChunkReader::readChunkEnd()
{
    if (!hasScope())
        return;
    mCursor = mScopes.back();
    mScopes.pop_back();
}

uint32_t cChunkReader::getChunkRemaining() const
{
    // A damaged chunk may reach past the end of the one that holds it.
    return mScopes.empty() || mCursor >= mScopes.back() ? 0 : static_cast<uint32_t>(mScopes.back() - mCursor);
}

const char* cChunkReader::readString(const char* fallback)
{
    if (!hasScope())
        return fallback;
    const char* text = mCursor;
    const void* terminator = getChunkRemaining() > 0 ? std::memchr(text, 0, static_cast<size_t>(mEnd - text)) : nullptr;
    if (!terminator)
    {
        if (mReportOverrun)
            logError(OVERRUN);
        return fallback;
    }
    const uint32_t length = static_cast<uint32_t>(static_cast<const char*>(terminator) - text) + 1;
    if (roundUp(length) > getChunkRemaining())
        logError("chunk read after the end");
    skip(length);
    return text;
}

const void* cChunkReader::readData(uint32_t count)
{
    if (!hasScope())
        return nullptr;
    if (count > getChunkRemaining())
    {
        logError(OVERRUN);
        return nullptr;
    }
    const char* data = mCursor;
    skip(count);
    return data;
}

bool cChunkReader::readRaw(void* destination, uint32_t count)
{
    if (!hasScope())
        return false;
    if (count > getChunkRemaining())
    {
        if (mReportOverrun)
            logError(OVERRUN);
        return false;
    }
    std::memcpy(destination, mCursor, count);
    mCursor += count;
    return true;
}

bool cChunkReader::hasScope() const
{
    if (mScopes.empty())
        logError("cConfigChunkReader error: no active chunk");
    return !mScopes.empty();
}

/// Moves past bytes that lie in the buffer, and the zeros that fill up their last word.
void cChunkReader::skip(uint32_t count)
{
    const auto left = static_cast<uint32_t>(mEnd - mCursor);
    mCursor += std::min(left, roundUp(count));
}

} // namespace Zelk
