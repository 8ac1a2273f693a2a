#include "platform/image/image.h"

// The decoder is compiled here for the sake of its allocator: a damaged JPEG can make it read tables that it never
// filled, which is harmless only when they are zero.
#define STBI_MALLOC(size) std::calloc(1, size)
#define STBI_REALLOC std::realloc
#define STBI_FREE std::free
#define STBI_NO_STDIO
#define STBI_ONLY_PNG
#define STBI_ONLY_JPEG
#define STBI_ONLY_TGA
#define STB_IMAGE_STATIC
#define STB_IMAGE_IMPLEMENTATION
#pragma GCC diagnostic push
#ifndef __clang__
#pragma GCC diagnostic ignored "-Wmaybe-uninitialized"
#endif
#include <stb/stb_image.h>
#pragma GCC diagnostic pop

static constexpr int64_t MAX_PIXELS = 4096 * 4096; // a header of a few bytes can claim gigabytes

sImageInfo measureImage(const void* file, size_t size)
{
    const auto* bytes = static_cast<const stbi_uc*>(file);
    sImageInfo info;
    if (!stbi_info_from_memory(bytes, int(size), &info.width, &info.height, &info.channels))
        return {};
    return info;
}

sDecodedImage decodeImage(const void* file, size_t size, int channels)
{
    const sImageInfo info = measureImage(file, size);
    if (info.width <= 0 || info.height <= 0)
        return {.failure = "unknown image type"};
    if (int64_t(info.width) * info.height > MAX_PIXELS)
        return {.failure = "too large"};

    sDecodedImage image;
    image.pixels.reset(stbi_load_from_memory(static_cast<const stbi_uc*>(file), int(size), &image.width, &image.height,
                                             nullptr, channels));
    if (!image.pixels)
        return {.failure = stbi_failure_reason()};
    return image;
}
