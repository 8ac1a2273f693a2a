/*
 * Turns texture files and host data into bgfx textures, and stands in a plain default texture
 * while a resource has none of its own. Container files are checked and then handed to bgfx with
 * their levels, while decoded images and host data go into an empty texture that is filled level
 * by level. The kind chosen on loading steers creation, uploads and the default. Host-made
 * textures can be rebuilt from their recorded size, format and flags after a reset. The default
 * textures must be created before a resource falls back on them.
 */
#include "h3d-bgfx/hbTexture.h"

#include "h3d-bgfx/hbHandle.h"
#include "h3d-bgfx/hbModules.h"
#include "platform/image/image.h"

#include <bimg/bimg.h>
#include <bx/error.h>

#include <algorithm>
#include <array>
#include <bit>
#include <cstring>

namespace h3dBgfx
{

namespace
{

constexpr uint8_t DEFAULT_COLOR[4] = {255, 160, 128, 255};
constexpr int DEFAULT_SIZE = 4;

// Indexed by the kind of a texture, so the three kinds have to count from 0 to 2.
std::array<bgfx::TextureHandle, 3> defaultTextures = {{BGFX_INVALID_HANDLE, BGFX_INVALID_HANDLE, BGFX_INVALID_HANDLE}};

// Decides between the two ways of loading: what isn't recognised here goes to the image decoder.
// Each size is tested before its signature, so the comparison can't read past short data.
bool isContainer(const char* data, int size)
{
    static constexpr char KTX[] = "\xABKTX 11\xBB\r\n\x1A\n";
    return (size > 128 && std::memcmp(data, "DDS ", 4) == 0) || (size >= 53 && std::memcmp(data, "PVR\x03", 4) == 0) ||
           (size > 64 && std::memcmp(data, KTX, 12) == 0);
}

// Levels down to a single pixel. A largest side of 256 gives 9, and 100 gives 7: 100, 50, 25, 12,
// 6, 3, 1. Zero or less counts as 1.
int countMips(int largestSide)
{
    return std::bit_width(uint32_t(std::max(largestSide, 1)));
}

// Rounds down but never below one pixel: 5 becomes 2 at level 1 and 1 at level 3, where the shift
// alone would give 0.
int getMipSize(int size, int mip)
{
    return std::max(size >> mip, 1);
}

/// Bytes a pixel of the formats that can be averaged byte by byte, else 0.
int countByteChannels(bgfx::TextureFormat::Enum format)
{
    // The order of the colours doesn't matter for averaging, so BGRA8 can be treated like RGBA8.
    // The answer 0 tells updateMips to leave the smaller levels alone.
    switch (format)
    {
    case bgfx::TextureFormat::RGBA8:
    case bgfx::TextureFormat::BGRA8: return 4;
    case bgfx::TextureFormat::R8: return 1;
    default: return 0;
    }
}

/// The next smaller mip level: each pixel is the mean of up to four.
std::vector<uint8_t> halveImage(const uint8_t* pixels, int width, int height, int channels)
{
    // A side of one pixel has no neighbour, so its offset becomes 0 and the same pixel is read
    // twice instead of memory past the image. With an odd side the last column or row is left out:
    // a width of 5 gives 2 pixels, made of columns 0 to 3.
    const int halfWidth = getMipSize(width, 1), halfHeight = getMipSize(height, 1);
    const int right = width > 1 ? channels : 0, below = height > 1 ? width * channels : 0;
    std::vector<uint8_t> half(size_t(halfWidth) * halfHeight * channels);
    uint8_t* out = half.data();
    for (int y = 0; y < halfHeight; y++)
    {
        for (int x = 0; x < halfWidth; x++)
        {
            // In an image 4 pixels wide with 4 channels, the target pixel x=1, y=1 starts at byte
            // (1 * 2 * 4 + 2) * 4 = 40, which is column 2 of row 2.
            const uint8_t* in = pixels + (size_t(y) * 2 * width + x * 2) * channels;
            // Adding 2 rounds to the nearest value: 1, 1, 2, 2 give 8 / 4 = 2, where plain
            // division would give 1. The sum is formed as int, so four bytes can't overflow it.
            for (int channel = 0; channel < channels; channel++, in++)
                *out++ = uint8_t((in[0] + in[right] + in[below] + in[right + below] + 2) / 4);
        }
    }
    return half;
}

// Rounds up to whole blocks: 10 pixels with blocks of 4 need 3. Some formats store a minimum
// number of blocks even for the tiniest level, hence the lower bound.
uint64_t countBlocks(uint64_t pixels, uint64_t blockSide, uint64_t least)
{
    return std::max((pixels + blockSide - 1) / blockSide, least);
}

/// Bytes of one side of one mip level.
uint64_t getLevelSize(const bimg::ImageContainer& image, int mip)
{
    // For BC1, with blocks of 4 by 4 pixels in 8 bytes, a level of 10 by 10 takes 3 * 3 * 8 = 72
    // bytes. Uncompressed formats have blocks of one pixel, so the same formula covers them. The
    // product is formed in 64 bits.
    const bimg::ImageBlockInfo& block = bimg::getBlockInfo(image.m_format);
    return countBlocks(getMipSize(int(image.m_width), mip), block.blockWidth, block.minBlockX) *
           countBlocks(getMipSize(int(image.m_height), mip), block.blockHeight, block.minBlockY) *
           getMipSize(int(image.m_depth), mip) * block.blockSize;
}

/// Whether all levels that the header promises lie inside the data. The GPU layer trusts it.
bool isComplete(const bimg::ImageContainer& image, int size)
{
    // The limits come first, because the sizes are later narrowed to int and to 16 bits, and the
    // level count is used for shifts. No more levels are accepted than the largest side can be
    // halved into.
    const uint32_t largest = std::max({image.m_width, image.m_height, image.m_depth});
    if (image.m_width == 0 || image.m_height == 0 || image.m_numLayers == 0 ||
        largest > bgfx::getCaps()->limits.maxTextureSize || image.m_numMips == 0 ||
        image.m_numMips > countMips(int(largest)))
        return false;
    uint64_t sideSize = 0;
    for (int mip = 0; mip < image.m_numMips; mip++)
        sideSize += getLevelSize(image, mip);
    // KTX writes a four-byte size before each level, so 4 levels add 16 bytes to the sum. A cube
    // map has six sides per layer.
    const uint64_t sizeFields = image.m_ktx ? image.m_numMips * sizeof(uint32_t) : 0;
    const uint64_t sides = uint64_t(image.m_numLayers) * (image.m_cubeMap ? 6 : 1);
    return image.m_offset + sizeFields + sideSize * sides <= uint64_t(size);
}

/// The GPU layer halves whole blocks where files halve pixels. With some sizes it would look for the smaller levels in
/// the wrong place.
bool findsAllLevels(const bimg::ImageContainer& image)
{
    const bimg::ImageBlockInfo& block = bimg::getBlockInfo(image.m_format);
    // Follows both ways of counting along one axis and compares the blocks at each level. With
    // blocks of 4, a width of 9 takes 3 blocks, which are 12 pixels and halve to 6, so 2 blocks.
    // The file has 4 pixels at that level and so 1 block, which is a mismatch. A width of 8 agrees
    // throughout, and so does a file with a single level.
    const auto agrees = [&](int pixels, int blockSide, int least) {
        uint64_t rounded = uint64_t(pixels);
        for (int mip = 0; mip < image.m_numMips; mip++)
        {
            const uint64_t blocks = countBlocks(rounded, blockSide, least);
            if (blocks != countBlocks(getMipSize(pixels, mip), blockSide, least))
                return false;
            rounded = blocks * blockSide / 2;
        }
        return true;
    };
    return agrees(int(image.m_width), block.blockWidth, block.minBlockX) &&
           agrees(int(image.m_height), block.blockHeight, block.minBlockY);
}

/// A format that the device lacks is converted by the GPU layer, which takes these two rules for granted.
bool canBeConverted(const bimg::ImageContainer& image)
{
    // The format number from the container library is used directly as an index into bgfx's table,
    // because both libraries number their formats alike.
    if (image.m_depth > 1 && !(bgfx::getCaps()->formats[image.m_format] & BGFX_CAPS_FORMAT_TEXTURE_3D))
        return false;
    // Relies on the PVRTC formats standing side by side in the enumeration. They are accepted for
    // square images with a power of two as side.
    const bool isPvrtc = image.m_format >= bimg::TextureFormat::PTC12 && image.m_format <= bimg::TextureFormat::PTC24;
    return !isPvrtc || (image.m_width == image.m_height && std::has_single_bit(image.m_width));
}

// Takes the first level alone and steps over the size that KTX puts before it. The caller must
// have run isComplete, since the bytes are copied without another check, and must pass a flat
// image with one layer.
bgfx::TextureHandle createFromTopLevel(const bimg::ImageContainer& image, const char* data)
{
    const char* level = data + image.m_offset + (image.m_ktx ? sizeof(uint32_t) : 0);
    return bgfx::createTexture2D(uint16_t(image.m_width), uint16_t(image.m_height), false, 1,
                                 bgfx::TextureFormat::Enum(image.m_format), 0,
                                 bgfx::copy(level, uint32_t(getLevelSize(image, 0))));
}

} // namespace

// The kind is set before anything is loaded, so that getTexObject can already offer a default that
// fits the shader's sampler. The cube flag goes before the 3D flag.
TextureResource::TextureResource(const std::string& name, uint32_t flags)
    : Resource(ResourceTypes::Texture, name, flags), _kind((flags & ResourceFlags::TexCubemap) ? TextureCube
                                                           : (flags & ResourceFlags::Tex3D)    ? Texture3D
                                                                                               : Texture2D)
{}

TextureResource::TextureResource(const std::string& name, int width, int height, int depth,
                                 bgfx::TextureFormat::Enum format, uint32_t flags, const void* data)
    : TextureResource(name, flags)
{
    // A constructor can't return the failure. A refused texture then shows as one that answers
    // with the default.
    load(width, height, depth, format, flags, data);
}

void TextureResource::initializationFunc()
{
    // One buffer serves all three textures. The flat one takes 64 bytes of it, the cube 384 for
    // its six sides and the volume 256 for its four slices. bgfx copies them, so the buffer may be
    // local.
    std::array<uint8_t, DEFAULT_SIZE * DEFAULT_SIZE * DEFAULT_SIZE * 6 * 4> pixels;
    for (size_t i = 0; i < pixels.size(); i++)
        pixels[i] = DEFAULT_COLOR[i % 4];
    const auto take = [&](int images) { return bgfx::copy(pixels.data(), DEFAULT_SIZE * DEFAULT_SIZE * images * 4); };
    const auto format = bgfx::TextureFormat::RGBA8;
    defaultTextures[Texture2D] = bgfx::createTexture2D(DEFAULT_SIZE, DEFAULT_SIZE, false, 1, format, 0, take(1));
    defaultTextures[TextureCube] = bgfx::createTextureCube(DEFAULT_SIZE, false, 1, format, 0, take(6));
    // Without support for volumes the third handle stays invalid.
    if (bgfx::getCaps()->supported & BGFX_CAPS_TEXTURE_3D)
    {
        defaultTextures[Texture3D] =
            bgfx::createTexture3D(DEFAULT_SIZE, DEFAULT_SIZE, DEFAULT_SIZE, false, format, 0, take(DEFAULT_SIZE));
    }
}

void TextureResource::releaseFunc()
{
    for (bgfx::TextureHandle& texture : defaultTextures)
        destroyHandle(texture);
}

// Adds up the sizes recorded on creation, including the extra textures for coarser levels. The
// default textures aren't resources and don't count. The search starts with handle 0 and goes on
// from the last one found.
uint32_t TextureResource::getMemoryUsage()
{
    uint32_t sum = 0;
    const ResourceManager& manager = *Modules::_resourceManager;
    for (Resource* resource = manager.getNextResource(ResourceTypes::Texture, 0); resource;
         resource = manager.getNextResource(ResourceTypes::Texture, resource->getHandle()))
        sum += static_cast<TextureResource*>(resource)->_memorySize;
    return sum;
}

// Leaves the kind as it is, so a texture that was refused or unloaded still gets a default of the
// right kind.
void TextureResource::initDefault()
{
    _format = bgfx::TextureFormat::RGBA8;
    _width = _height = _depth = 0;
    _mipCount = 1;
    _isHostMade = false;
    _isWritable = false;
    _wasRefused = false;
    _mapped.clear();
    _mappedImage = -1;
}

// Lets go of the GPU objects but keeps size, format and flags, because reset needs them to build a
// host-made texture again.
void TextureResource::release()
{
    for (bgfx::TextureHandle texture : _lodObjects)
        bgfx::destroy(texture);
    _lodObjects.clear();
    destroyHandle(_texObject);
    _memorySize = 0;
}

// Puts the resource back into the unloaded state and returns false, so that a loading step can end
// with its call. The refusal is noted after initDefault, which would clear it.
bool TextureResource::raiseError(const std::string& message)
{
    release();
    initDefault();
    setFlag(ResourceFlags::NotQueried, true); // the same file would be refused again
    setFlag(ResourceFlags::Loaded, false);
    _wasRefused = true;
    Modules::_engineLog->writeError("Texture resource '%s': %s", getName().c_str(), message.c_str());
    return false;
}

bool TextureResource::load(const char* data, int size)
{
    if (!Resource::load(data, size))
        return false;
    return isContainer(data, size) ? loadContainer(data, size) : loadImage(data, size);
}

bool TextureResource::loadContainer(const char* data, int size)
{
    bimg::ImageContainer image;
    bx::Error error;
    if (!bimg::imageParse(image, data, uint32_t(size), &error) || !isComplete(image, size))
        return raiseError("Invalid texture container");
    // The file decides the kind, whatever the flags said on construction.
    _kind = image.m_cubeMap ? TextureCube : image.m_depth > 1 ? Texture3D : Texture2D;
    // When bgfx would look for the smaller levels in the wrong place, a flat image can still be
    // shown with its top level alone. Cubes, volumes and arrays hold more than that one image, so
    // they are refused.
    const bool topLevelOnly = !findsAllLevels(image);
    if (!canBeConverted(image) || (topLevelOnly && (_kind != Texture2D || image.m_numLayers > 1)))
        return raiseError("Texture format not supported");
    // With one level left, nothing can be skipped below and the loop for coarser textures doesn't
    // run, so the smaller levels of such a file are never touched.
    if (topLevelOnly)
        image.m_numMips = 1;

    // Compressed levels can't be made here, so whoever may want fewer gets textures with fewer.
    const int skipped = std::clamp(Modules::_engineConfig->skipTopMips, 0, image.m_numMips - 1);
    // Hands the whole file to bgfx, which reads the container itself and leaves out the given
    // number of top levels. It adds to the memory size, so that must be set before the first call.
    const auto create = [&](int skip) {
        bgfx::TextureInfo info;
        const bgfx::TextureHandle texture =
            bgfx::createTexture(bgfx::copy(data, uint32_t(size)), 0, uint8_t(skip), &info);
        _memorySize += info.storageSize;
        return texture;
    };
    _memorySize = topLevelOnly ? uint32_t(getLevelSize(image, 0)) : 0;
    _texObject = topLevelOnly ? createFromTopLevel(image, data) : create(skipped);
    if (!bgfx::isValid(_texObject))
        return raiseError("Texture format not supported");
    _format = bgfx::TextureFormat::Enum(image.m_format);
    // The recorded size is that of the first level kept: a side of 256 with 9 levels and 2 skipped
    // counts as 64 with 7 levels.
    _width = getMipSize(int(image.m_width), skipped);
    _height = getMipSize(int(image.m_height), skipped);
    _depth = getMipSize(int(image.m_depth), skipped);
    _mipCount = image.m_numMips - skipped;
    // Each further texture starts one level lower and holds its own copy of the rest. With 9
    // levels and 2 skipped, the loop makes six textures, for skips 3 to 8, which getTexObjectLOD
    // then counts from 1.
    if (getFlags() & ResourceFlags::TexSupportMinLOD)
        for (int skip = skipped + 1; skip < image.m_numMips; skip++)
            _lodObjects.push_back(create(skip));
    return true;
}

bool TextureResource::loadImage(const char* data, int size)
{
    // Images with one channel stay that way and become R8. Others are expanded to four, so that
    // two formats are enough.
    const int wanted = measureImage(data, size_t(size)).channels == 1 ? 1 : 4;
    const auto [width, height, pixels, failure] = decodeImage(data, size_t(size), wanted);
    if (!pixels)
        return raiseError(std::string("Invalid image format (") + failure + ")");
    const bool mipmaps = !(getFlags() & ResourceFlags::NoTexMipmaps);
    // This is a message and not a refusal: loading goes on, and the smaller levels are made with
    // sizes rounded down.
    if (mipmaps && !(std::has_single_bit(uint32_t(width)) && std::has_single_bit(uint32_t(height))))
    {
        Modules::_engineLog->writeError("Texture resource '%s': mipmapped texture must have pow-2 dimensions!",
                                        getName().c_str());
    }

    // Texture coordinates count from the bottom.
    const size_t rowSize = size_t(width) * wanted;
    // Swaps rows from the outside inwards, and with an odd height the middle row stays put. It has
    // to come before the uploads, because the smaller levels are made from the same pixels.
    for (int top = 0, bottom = height - 1; top < bottom; top++, bottom--)
    {
        std::swap_ranges(pixels.get() + top * rowSize, pixels.get() + (top + 1) * rowSize,
                         pixels.get() + bottom * rowSize);
    }
    _kind = Texture2D;
    if (!createTexture(width, height, 1, wanted == 1 ? bgfx::TextureFormat::R8 : bgfx::TextureFormat::RGBA8, mipmaps))
        return raiseError("Texture size not supported");
    // The texture was created empty, so the top level is sent first and the others are derived
    // from it. Without mipmaps there is one level and the second call does nothing.
    updateImage(0, 0, pixels.get());
    updateMips(0, pixels.get());
    return true;
}

bool TextureResource::load(int width, int height, int depth, bgfx::TextureFormat::Enum format, uint32_t flags,
                           const void* data)
{
    // Refused before the old texture is released, so a resource that already has content keeps it.
    if (flags & ResourceFlags::TexSupportMinLOD)
    {
        Modules::_engineLog->writeError("Texture resource '%s': unsupported flag: TexSupportMinLOD", getName().c_str());
        return false;
    }
    release();
    initDefault();
    depth = depth == 0 ? 1 : depth; // both mean a flat one
    const bool renderTarget = (flags & ResourceFlags::TexRenderable) != 0;
    if (renderTarget)
    {
        reportStubbed("convert format if applicable");
        flags = (flags & ~(ResourceFlags::TexCubemap | ResourceFlags::TexSRGB)) | ResourceFlags::NoTexMipmaps;
        format = bgfx::TextureFormat::RGBA8;
        depth = 1;
    }
    // The flags are stored as changed above, so a later reset asks for the same texture again.
    setFlags(flags);
    // Set before the texture is created, so that raiseError can take it back.
    setFlag(ResourceFlags::Loaded, true);
    _kind = depth > 1 ? Texture3D : (flags & ResourceFlags::TexCubemap) ? TextureCube : Texture2D;
    if (!createTexture(width, height, depth, format, !(flags & ResourceFlags::NoTexMipmaps),
                       renderTarget ? BGFX_TEXTURE_RT : BGFX_TEXTURE_NONE))
        return raiseError("Texture size or format not supported");
    // Set after success, since a failure runs initDefault and must not leave the texture marked
    // for rebuilding.
    _isHostMade = true;
    if (!renderTarget)
    {
        // Without data each image is filled with zeros. A buffer of the size of the top level is
        // enough, because the smaller levels read just its beginning.
        const std::vector<uint8_t> black(data ? 0 : getImageSize(0));
        const auto* pixels = static_cast<const uint8_t*>(data);
        // Images count through all levels of one face before the next face begins: with 3 levels,
        // image 4 is level 1 of face 1. Host data must be packed in that order, without gaps and
        // with every level.
        for (int image = 0; image < getElemCount(H3DTexRes::ImageElem); image++)
        {
            updateImage(image / _mipCount, image % _mipCount, pixels ? pixels : black.data());
            pixels += pixels ? getImageSize(image % _mipCount) : 0;
        }
    }
    return true;
}

void TextureResource::reset(bool before)
{
    // Runs in two steps for host-made textures: first the GPU objects go, then the texture is
    // created again from the recorded values. These are passed by value and so survive the
    // clearing at the start of load. The host's pixels aren't kept, so the host has to supply them
    // again.
    if (!_isHostMade)
        Resource::reset(before);
    else if (before)
        release();
    else
        load(_width, _height, _depth, _format, getFlags());
}

int TextureResource::getElemCount(int elem)
{
    switch (elem)
    {
    case H3DTexRes::TextureElem: return 1;
    case H3DTexRes::ImageElem: return getFaceCount() * _mipCount;
    default: return Resource::getElemCount(elem);
    }
}

int TextureResource::getParamI(int param, int index)
{
    // The cast turns a negative index into a huge number, so one comparison rejects both ends of
    // the range. An index names a level of a face, as in getElemCount.
    const bool isImage = uint32_t(index) < uint32_t(getElemCount(H3DTexRes::ImageElem));
    switch (param)
    {
    case H3DTexRes::FormatI: return _format;
    case H3DTexRes::FaceCountI: return getFaceCount();
    case H3DTexRes::MemoryI: return int(_memorySize);
    case H3DTexRes::ImgWidthI:
        return isImage ? getMipSize(_width, index % _mipCount) : Resource::getParamI(param, index);
    case H3DTexRes::ImgHeightI:
        return isImage ? getMipSize(_height, index % _mipCount) : Resource::getParamI(param, index);
    default: return Resource::getParamI(param, index);
    }
}

void* TextureResource::mapStream(int stream, int index, bool read, bool write)
{
    // A filled buffer is the sign of an open mapping, so there can be one at a time. Textures from
    // container files were created with their content and aren't writable.
    if (stream != H3DTexRes::ImgPixelStream || !(read || write) || !_mapped.empty() || !_isWritable ||
        uint32_t(index) >= uint32_t(getElemCount(H3DTexRes::ImageElem)))
        return Resource::mapStream(stream, index, read, write);
    if (read)
        reportStubbed("support read mapping, must store data in system memory");
    // Has the size of the top level for whichever image is mapped. It starts as zeros and
    // unmapping sends the whole level, so the writer has to fill all of it.
    _mapped.resize(getImageSize(0));
    // With -1, unmapStream drops the buffer without an upload.
    _mappedImage = write ? index : -1;
    return _mapped.data();
}

void TextureResource::unmapStream()
{
    if (_mapped.empty())
    {
        Resource::unmapStream();
        return;
    }
    if (_mappedImage >= 0)
    {
        // With 5 levels per face, image 7 is level 2 of face 1.
        const int face = _mappedImage / _mipCount, mip = _mappedImage % _mipCount;
        updateImage(face, mip, _mapped.data());
        // Writing the top level also replaces the smaller ones, so levels written by hand must
        // come after it. Volumes are left out because halveImage averages within one flat image.
        if (mip == 0 && _kind != Texture3D)
            updateMips(face, _mapped.data());
    }
    // Empties the buffer, which allows the next mapping.
    _mapped = {};
    _mappedImage = -1;
}

bool TextureResource::read(int mip, int* width, int* height, int* components, void* destination, int size)
{
    // The whole top level must fit into the destination, since bgfx gets no size to check against.
    const bool readable = countByteChannels(_format) == 4 && bgfx::isValid(_texObject) && isFlat() && mip == 0 &&
                          size >= getImageSize(0) && (bgfx::getCaps()->supported & BGFX_CAPS_TEXTURE_READ_BACK);
    // A refused request answers with zeros, and outputs that the caller passed as null are
    // skipped.
    const int answers[] = {readable ? getMipSize(_width, mip) : 0, readable ? getMipSize(_height, mip) : 0,
                           readable ? 4 : 0};
    int* const outs[] = {width, height, components};
    for (int i = 0; i < 3; i++)
        if (outs[i])
            *outs[i] = answers[i];
    // bgfx fills the destination in a later frame, so the memory must stay valid beyond this call
    // and isn't ready when it returns.
    if (readable)
        bgfx::readTexture(_texObject, destination, uint8_t(mip));
    return readable;
}

bgfx::TextureHandle TextureResource::getTexObject() const
{
    return bgfx::isValid(_texObject) ? _texObject : defaultTextures[_kind];
}

bgfx::TextureHandle TextureResource::getTexObjectLOD(int level) const
{
    // Levels count from 1 in the list, and one past its end gives the coarsest texture: level 3
    // with two entries takes entry 1. Without such textures each level gets the main one.
    return level <= 0 || _lodObjects.empty() ? getTexObject()
                                             : _lodObjects[std::min(size_t(level), _lodObjects.size()) - 1];
}

bool TextureResource::createTexture(int width, int height, int depth, bgfx::TextureFormat::Enum format, bool mipmaps,
                                    uint64_t flags)
{
    const int limit = int(bgfx::getCaps()->limits.maxTextureSize);
    const bool cube = _kind == TextureCube;
    // The sizes are compared with the limit before they are narrowed to 16 bits, and the format is
    // checked before bgfx uses it. A refusal here leaves the members unchanged.
    if (width < 1 || height < 1 || depth < 1 || std::max({width, height, depth}) > limit ||
        format >= bgfx::TextureFormat::Count || !bgfx::isTextureValid(uint16_t(depth), cube, 1, format, flags))
        return false;
    // A texture that is created with its content can't be changed any more.
    switch (_kind)
    {
    case Texture2D:
        _texObject = bgfx::createTexture2D(uint16_t(width), uint16_t(height), mipmaps, 1, format, flags);
        break;
    case Texture3D:
        _texObject = bgfx::createTexture3D(uint16_t(width), uint16_t(height), uint16_t(depth), mipmaps, format, flags);
        break;
    case TextureCube:
        // A cube has square sides, so the given height is replaced and the recorded size matches
        // what was created.
        height = width;
        _texObject = bgfx::createTextureCube(uint16_t(width), mipmaps, 1, format, flags);
        break;
    }
    bgfx::TextureInfo info;
    bgfx::calcTextureSize(info, uint16_t(width), uint16_t(height), uint16_t(depth), cube, mipmaps, 1, format);
    _memorySize = info.storageSize;
    _format = format;
    _width = width;
    _height = height;
    _depth = depth;
    // The longest side decides, depth included: 16 by 16 by 64 gives 7 levels.
    _mipCount = mipmaps ? countMips(std::max({width, height, depth})) : 1;
    _isWritable = bgfx::isValid(_texObject);
    return _isWritable;
}

// Needs the size, format and kind that createTexture recorded. The pixels must cover the whole
// level, and they are copied, so the caller may free them right afterwards. The face matters for
// cubes alone.
void TextureResource::updateImage(int face, int mip, const uint8_t* pixels)
{
    const bgfx::Memory* memory = bgfx::copy(pixels, uint32_t(getImageSize(mip)));
    const auto width = uint16_t(getMipSize(_width, mip)), height = uint16_t(getMipSize(_height, mip));
    switch (_kind)
    {
    case Texture2D: bgfx::updateTexture2D(_texObject, 0, uint8_t(mip), 0, 0, width, height, memory); break;
    case Texture3D:
        bgfx::updateTexture3D(_texObject, uint8_t(mip), 0, 0, 0, width, height, uint16_t(getMipSize(_depth, mip)),
                              memory);
        break;
    case TextureCube:
        bgfx::updateTextureCube(_texObject, 0, uint8_t(face), uint8_t(mip), 0, 0, width, height, memory);
        break;
    }
}

void TextureResource::updateMips(int face, const uint8_t* pixels)
{
    const int channels = countByteChannels(_format);
    std::vector<uint8_t> level;
    for (int mip = 1; channels != 0 && mip < _mipCount; mip++)
    {
        // Each level is made from the one before, not from the top. halveImage returns a new
        // buffer, so the old level stays readable until the assignment replaces it.
        level = halveImage(mip == 1 ? pixels : level.data(), getMipSize(_width, mip - 1), getMipSize(_height, mip - 1),
                           channels);
        updateImage(face, mip, level.data());
    }
}

// Bytes of one image: one face at one level, with all slices of a volume at that level. A 64 by 64
// RGBA8 texture has 16 * 16 * 4 = 1024 at level 2.
int TextureResource::getImageSize(int mip) const
{
    bgfx::TextureInfo info;
    bgfx::calcTextureSize(info, uint16_t(getMipSize(_width, mip)), uint16_t(getMipSize(_height, mip)),
                          uint16_t(getMipSize(_depth, mip)), false, false, 1, _format);
    return int(info.storageSize);
}

} // namespace h3dBgfx
