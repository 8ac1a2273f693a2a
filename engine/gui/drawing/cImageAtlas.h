#pragma once

#include "engine/gui/drawing/cGuiResource.h"
#include "engine/gui/drawing/cImage.h"

#include <vector>

namespace Zelk
{

class cFile;

/// Packs a list of images into one texture, so that widgets which show them share a submission. Whoever asks the GUI
/// manager for one of these images gets its place in the atlas. Plain colour is drawn from the atlas, too.
///
///     { atlas = { width = 1024, height = 512 }
///       images = [ "images/panel.png", { font = "fonts/font.png", ext = "fonts/coins.png" } ] }
///
/// "ext" lies in the bottom-right corner of "font". Whoever loads an atlas must hold it as long as it is used.
class cImageAtlas : public cGuiResource
{
public:
    explicit cImageAtlas(const char* name) : cGuiResource(eGuiResourceType::ImageAtlas, name) {}
    ~cImageAtlas() override { unload(); }

    bool load(const void* data, uint32_t size) override;
    bool unload() override;
    bool reuploadDeviceResources() override;

private:
    struct sEntry
    {
        std::string name;         // empty: cannot be used
        bool isExtension = false; // of the entry before
        shared_ptr<cFile> file = {};
        sGuiRectanglei place = {}; // of its pixels in the texture
    };
    struct sPixels;

    std::vector<sEntry> readEntries(char* text, uint32_t length, int& width, int& height) const;
    void measure(sEntry& entry, const sEntry* base, int width, int height) const;
    bool pack(std::vector<sEntry>& entries, sGuiRectanglei& white, int width, int height) const;
    void paint(const sEntry& entry, sPixels& pixels) const;
    void registerImage(cImage* image, const sGuiRectanglei& place);

    shared_ptr<cImage> mAtlasImage; // owns the texture; not in the GUI manager's registry
    std::vector<shared_ptr<cImage>> mImages;
};

} // namespace Zelk
