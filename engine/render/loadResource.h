#pragma once

#include <string>

namespace Zelk
{

/// A `cRenderResource` of that name, read from its file at once unless it is loaded: for whoever is about to look into
/// it or change it, and can't wait for a later frame.
template <class Resource>
Resource loadResource(const std::string& name)
{
    Resource resource(name);
    resource.loadFromFile();
    return resource;
}

} // namespace Zelk
