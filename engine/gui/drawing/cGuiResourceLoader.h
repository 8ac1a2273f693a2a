#pragma once

namespace Zelk
{

class cGuiResource;

/// Where the GUI's resources get their files from.
class cGuiResourceLoader
{
public:
    virtual ~cGuiResourceLoader() = default;
    virtual void loadResource(cGuiResource* resource) = 0;
};

/// Through the file manager. An image without a file of its name may be a ".jpg" instead.
class cGuiResourceLoader_cFile : public cGuiResourceLoader
{
public:
    void loadResource(cGuiResource* resource) override;
};

} // namespace Zelk
