#pragma once

#include "engine/core/cSmartPtr.h"

#include <cstdint>
#include <string>

namespace Zelk
{

namespace eGuiResourceType
{
enum Enum
{
    Image = 0,
    ImageAtlas = 1,
    Font = 2, // `FixedFont` or `BitmapFont`, by the file's extension
    FixedFont = 3,
    BitmapFont = 4,
    Material = 5,
    Particle2D = 6,
    Count = 8, // one place is free
};
}

/// Something the GUI draws with and that comes from a file. The GUI manager keeps them by name and shares them.
class cGuiResource : public cSmartPtrBase
{
public:
    /// From the bytes of the resource's file.
    virtual bool load(const void* data, uint32_t size) = 0;
    virtual bool unload() = 0;

    /// Rebuilds what lay on the graphics device after that was lost. False: the file must be loaded again.
    virtual bool reuploadDeviceResources() { return true; }

    eGuiResourceType::Enum getType() const { return mType; }
    const std::string& getName() const { return mName; }
    bool isLoaded() const { return mLoaded; }

protected:
    cGuiResource(eGuiResourceType::Enum type, const char* name) : mType(type), mName(name) {}

    const eGuiResourceType::Enum mType;
    const std::string mName; // its path below the folder of its type
    bool mLoaded = false;
};

} // namespace Zelk
