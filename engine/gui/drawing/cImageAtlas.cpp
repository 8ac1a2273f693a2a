/*
 * Builds one texture out of the picture files that a JSON text names, and lets the GUI's images
 * show rectangles of it. Loading has a fixed order: entries are read, measured, packed, painted
 * into a buffer in memory, uploaded as one image and then registered. Unusable entries stay in the
 * list without a name, because an extension finds its base by standing right behind it.
 */
#include "engine/gui/drawing/cImageAtlas.h"

#include "engine/gui/cGuiManager.h"
#include "engine/io/cFileManager.h"
#include "engine/io/json.h"
#include "platform/image/image.h"

#include <stb/stb_rect_pack.h>

namespace Zelk
{

namespace
{

// Pixels.
constexpr int DEFAULT_SIZE = 1024;
constexpr int LARGEST_SIZE = 4096; // that all devices take
constexpr int WHITE_SIZE = 4;      // of the block for plain colour, without its border

/// Also reads numbers that are written as texts.
int readSize(const json_node& node)
{
    // Without the node the size is 1024. "512" and 512 give the same, 3 becomes 6, which just
    // holds the white block with its border, and 9999 becomes 4096.
    return node ? std::clamp(std::atoi(node.text()), WHITE_SIZE + 2, LARGEST_SIZE) : DEFAULT_SIZE;
}

} // namespace

struct cImageAtlas::sPixels
{
    int width;
    int height;
    std::vector<uint32_t> rgba;

    /// Copies an image there and repeats its edge around it as far as the texture reaches, so that smooth filtering
    /// never sees the neighbour.
    void copy(const uint32_t* image, const sGuiRectanglei& place, int border)
    {
        // Clamping to the nearest pixel makes the border: a place at x 1, 4 wide, with border 1
        // covers x 0 to 5 and reads columns 0, 0, 1, 2, 3, 3.
        for (int y = std::max(place.y - border, 0); y < std::min(place.y + place.height + border, height); y++)
            for (int x = std::max(place.x - border, 0); x < std::min(place.x + place.width + border, width); x++)
            {
                const int column = std::clamp(x - place.x, 0, place.width - 1);
                const int row = std::clamp(y - place.y, 0, place.height - 1);
                rgba[size_t(y) * width + x] = image[size_t(row) * place.width + column];
            }
    }
};

bool cImageAtlas::load(const void* data, uint32_t size)
{
    std::string text(static_cast<const char*>(data), size);
    text += '\n'; // the parser needs a last character that it may overwrite
    int width = DEFAULT_SIZE;
    int height = DEFAULT_SIZE;
    std::vector<sEntry> entries = readEntries(text.data(), uint32_t(text.size()), width, height);
    if (entries.empty())
        return false;
    // An extension is held against the entry before it, which must have been measured already.
    // readEntries never puts an extension first, which keeps i - 1 valid.
    for (size_t i = 0; i < entries.size(); i++)
        measure(entries[i], entries[i].isExtension ? &entries[i - 1] : nullptr, width, height);

    // Set before packing: an atlas without enough room still counts as loaded, but has no image
    // and registers nothing.
    mLoaded = true;
    sGuiRectanglei white;
    if (!pack(entries, white, width, height))
    {
        cLogger::logInternal(eLogSeverity::AssetError, "atlas packing failed: '%s'", mName.c_str());
        return true;
    }
    sPixels pixels{width, height, std::vector<uint32_t>(size_t(width) * height)};
    const std::vector<uint32_t> whitePixels(WHITE_SIZE * WHITE_SIZE, 0xffffffff);
    pixels.copy(whitePixels.data(), white, 1);
    for (const sEntry& entry : entries)
        paint(entry, pixels);

    cGuiManager& gui = *cSingleton<cGuiManager>::mSingleton;
    mAtlasImage = gui.getRenderer()->createImage("atlas_image");
    mAtlasImage->load(pixels.rgba.data(), uint32_t(pixels.rgba.size() * 4), width, height, eImageFormat::Rgba8);
    for (const sEntry& entry : entries)
        if (!entry.name.empty())
            registerImage(gui.findOrAddImage(entry.name.c_str()).get(), entry.place);
    // Plain colour then comes from the same texture as the pictures, so both can be drawn without
    // changing it.
    registerImage(gui.mWhiteImage.get(), white);
    return true;
}

std::vector<cImageAtlas::sEntry> cImageAtlas::readEntries(char* text, uint32_t length, int& width, int& height) const
{
    std::vector<sEntry> entries;
    block_allocator arena(1024);
    const json_node root = json_parse(text, length, nullptr, nullptr, nullptr, arena);
    if (!root)
    {
        cLogger::logInternal(eLogSeverity::AssetError, "json parse failed: '%s'", mName.c_str());
        return entries;
    }
    width = readSize(root.child("atlas").child("width"));
    height = readSize(root.child("atlas").child("height"));
    for (const json_node node : root.child("images"))
    {
        if (node.type() == JSON_STRING)
            entries.push_back({node.text()});
        else if (!node.isObject())
            cLogger::logInternal(eLogSeverity::AssetError, "Invalid json node type in '%s'", mName.c_str());
        else if (!node.child("font"))
            cLogger::logInternal(eLogSeverity::AssetError, "Missing font property for object in '%s'", mName.c_str());
        else
            entries.push_back({node.child("font").text()});
        // Goes right behind its font; measure and pack find the base of an extension by that
        // position alone.
        if (node.child("font") && node.child("ext"))
            entries.push_back({node.child("ext").text(), true});
    }
    return entries;
}

/// Loads the entry's file and reads its size. An entry that cannot be used loses both, and its name.
void cImageAtlas::measure(sEntry& entry, const sEntry* base, int width, int height) const
{
    entry.file = cSingleton<cFileManager>::mSingleton->load(entry.name.c_str());
    if (entry.file->getSize() == 0)
    {
        cLogger::logInternal(eLogSeverity::AssetError, "File(%s) not found while loading for %s", entry.name.c_str(),
                             mName.c_str());
        entry = {"", entry.isExtension};
        return;
    }
    const sImageInfo info = measureImage(entry.file->getData(), entry.file->getSize());
    entry.place.width = info.width;
    entry.place.height = info.height;
    // In an atlas of 1024 by 1024 a picture may be 1024 wide but only 1022 high, as the border
    // above and below is never given up.
    const bool isTooLarge = base ? entry.place.width > base->place.width || entry.place.height > base->place.height
                                 : entry.place.width > width || entry.place.height + 2 > height;
    if (!isTooLarge)
        return;
    cLogger::logInternal(eLogSeverity::AssetError, "Image(%s) dimensions are too large for atlas", entry.name.c_str());
    entry = {"", entry.isExtension};
}

/// Finds a place for every entry and for the white block. False when there is not enough room.
bool cImageAtlas::pack(std::vector<sEntry>& entries, sGuiRectanglei& white, int width, int height) const
{
    white = {0, 0, WHITE_SIZE, WHITE_SIZE};
    std::vector<sGuiRectanglei*> places = {&white};
    for (sEntry& entry : entries)
        if (!entry.name.empty() && !entry.isExtension)
            places.push_back(&entry.place);

    std::vector<stbrp_rect> rectangles(places.size());
    for (size_t i = 0; i < places.size(); i++)
    {
        // In a texture 1024 wide, a picture of 1022 asks for 1024 and starts one pixel in; 1023
        // and 1024 also ask for 1024 but start at 0.
        rectangles[i].w = std::min(places[i]->width + 2, width);
        rectangles[i].h = places[i]->height + 2;
    }
    std::vector<stbrp_node> nodes(2048);
    stbrp_context context;
    stbrp_init_target(&context, width, height, nodes.data(), int(nodes.size()));
    if (!stbrp_pack_rects(&context, rectangles.data(), int(rectangles.size())))
        return false;

    for (size_t i = 0; i < places.size(); i++)
    {
        // An image as wide as the texture has no border at the sides, or only one.
        places[i]->x = rectangles[i].x + (places[i]->width < width - 1 ? 1 : 0);
        places[i]->y = rectangles[i].y + 1;
    }
    // Needs the bases in place. An extension covers the lower right corner of its base: 32 by 16
    // on a base of 128 by 128 at (1, 1) lands at (97, 113).
    for (size_t i = 1; i < entries.size(); i++)
    {
        if (!entries[i].isExtension)
            continue;
        const sGuiRectanglei& base = entries[i - 1].place;
        sGuiRectanglei& place = entries[i].place;
        place.x = base.x + base.width - place.width;
        place.y = base.y + base.height - place.height;
    }
    return true;
}

void cImageAtlas::paint(const sEntry& entry, sPixels& pixels) const
{
    if (entry.name.empty())
        return;
    const sDecodedImage image = decodeImage(entry.file->getData(), entry.file->getSize(), 4);
    if (!image.pixels)
    {
        cLogger::logInternal(eLogSeverity::AssetError, "Invalid image data(%s) while loading for %s",
                             entry.name.c_str(), mName.c_str());
        return;
    }
    // An extension gets no border, which would overwrite pixels of the base around it. It follows
    // its base in the list and so is painted over it.
    pixels.copy(reinterpret_cast<const uint32_t*>(image.pixels.get()), entry.place, entry.isExtension ? 0 : 1);
}

void cImageAtlas::registerImage(cImage* image, const sGuiRectanglei& place)
{
    if (!image)
        return;
    // The image may already hold a picture of its own, which gives way to the one in the atlas.
    image->unload();
    image->load(mAtlasImage.get(), place);
    mImages.push_back(image);
}

bool cImageAtlas::unload()
{
    if (!mLoaded)
        return false;
    // These share the atlas texture, so they let go of it before the atlas image does.
    for (const auto& image : mImages)
        image->unload();
    cGuiManager& gui = *cSingleton<cGuiManager>::mSingleton;
    // If the white image was unloaded with the others, it needs a picture that does not depend on
    // the atlas.
    if (gui.mWhiteImage && !gui.mWhiteImage->isLoaded())
        gui.loadWhiteImage();
    mImages.clear();
    mAtlasImage.reset();
    mLoaded = false;
    return true;
}

// The packed pixels lived only while loading, so nothing here can be restored and the file has to
// be loaded again.
bool cImageAtlas::reuploadDeviceResources()
{
    if (mAtlasImage)
        mAtlasImage->reuploadDeviceResources(); // forgets the texture, which went with the device
    return false;
}

} // namespace Zelk
