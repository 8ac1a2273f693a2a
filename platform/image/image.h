#pragma once

#include <cstddef>
#include <cstdint>
#include <cstdlib>
#include <memory>

/// The one door for picture files: PNG, JPEG and TGA. Some are downloaded, so none is trusted.

/// What a file says about itself.
struct sImageInfo
{
    int width = 0, height = 0; // 0 when it is no picture
    int channels = 0;
};

struct sDecodedImage
{
    int width = 0, height = 0;
    std::unique_ptr<uint8_t, void (*)(void*)> pixels = {nullptr, std::free}; // top row first; null after a failure
    const char* failure = "";
};

sImageInfo measureImage(const void* file, size_t size);

/// With so many bytes a pixel, whatever the file has. Refuses more than 4096 x 4096 pixels before it reads any.
sDecodedImage decodeImage(const void* file, size_t size, int channels);
