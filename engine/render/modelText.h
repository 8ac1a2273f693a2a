#pragma once

#include <string>
#include <vector>

/// Makes the renderer's model text out of a model file, which may also be XML and carry materials of its own.

namespace Zelk
{

struct sEmbeddedMaterial
{
    std::string name; // "<file without extension>#<material>"
    std::string text; // what a material file would hold
};

/// In the text, "$path$" becomes the folder of the file and "$path_and_name$" the file without its extension.
std::string processPathMacro(const std::string& file, const std::string& text);

/// Cuts the block of materials out of an XML model and gives each the name prefix.
std::vector<sEmbeddedMaterial> processEmbeddedMaterials(const std::string& prefix, std::string& xml);

/// Turns the XML form of a model into the renderer's text.
std::string convertXmlModel(const std::string& xml);

} // namespace Zelk
