#pragma once

#include "engine/gui/drawing/cGuiResource.h"

namespace Zelk
{

/// How GUI geometry is shaded and blended. Comes from a ".gmt" file.
class cGuiMaterial : public cGuiResource
{
protected:
    explicit cGuiMaterial(const char* name) : cGuiResource(eGuiResourceType::Material, name) {}
};

} // namespace Zelk
