/*
 * Fetches a resource's file through the file manager and hands the bytes to the resource's own
 * load. A missing file counts the same as an empty one.
 */
#include "engine/gui/drawing/cGuiResourceLoader.h"

#include "engine/gui/cGuiManager.h"
#include "engine/io/cFileManager.h"

namespace Zelk
{

void cGuiResourceLoader_cFile::loadResource(cGuiResource* resource)
{
    std::string path = cSingleton<cGuiManager>::mSingleton->getTypeDirectory(resource->getType()) + resource->getName();
    const auto loadFrom = [resource](const std::string& file) {
        const shared_ptr<cFile> found = cSingleton<cFileManager>::mSingleton->load(file.c_str());
        if (found->getSize() > 0)
            resource->load(found->getData(), found->getSize());
        return found->getSize() > 0;
    };
    // An image "a/b.png" without bytes is tried as "a/b.jpg"; bytes that fail to load start no
    // second try.
    if (!loadFrom(path) && resource->getType() == eGuiResourceType::Image && path.size() > 4)
        loadFrom(path.replace(path.size() - 3, 3, "jpg"));
}

} // namespace Zelk
