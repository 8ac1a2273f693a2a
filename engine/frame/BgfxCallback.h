#pragma once

#include "engine/io/cFile.h"

#include <bgfx/bgfx.h>

namespace Zelk
{

/// What bgfx asks of the engine: a place for its errors, the shader cache of the content, and somebody to take the
/// pictures that were requested.
class BgfxCallback : public bgfx::CallbackI
{
public:
    void fatal(const char* filePath, uint16_t line, bgfx::Fatal::Enum code, const char* text) override;
    void traceVargs(const char* filePath, uint16_t line, const char* format, va_list arguments) override {}

    void profilerBegin(const char* name, uint32_t colour, const char* filePath, uint16_t line) override {}
    void profilerBeginLiteral(const char* name, uint32_t colour, const char* filePath, uint16_t line) override {}
    void profilerEnd() override {}

    uint32_t cacheReadSize(uint64_t id) override;
    bool cacheRead(uint64_t id, void* data, uint32_t size) override;
    void cacheWrite(uint64_t id, const void* data, uint32_t size) override {} // the cache ships with the content

    void screenShot(const char* filePath, uint32_t width, uint32_t height, uint32_t pitch, const void* data,
                    uint32_t size, bool yflip) override;

    void captureBegin(uint32_t width, uint32_t height, uint32_t pitch, bgfx::TextureFormat::Enum format,
                      bool yflip) override
    {}
    void captureEnd() override {}
    void captureFrame(const void* data, uint32_t size) override {}

private:
    void loadCacheFile(uint64_t id);

    uint64_t mCacheId = 0; // what `mCacheFile` was loaded for
    shared_ptr<cFile> mCacheFile;
};

} // namespace Zelk
