/*
 * Rewrites model files as text so that the renderer can read them. The steps build on each other:
 * path macros are replaced first, then the block of materials is cut out and turned into material
 * texts, and the remaining XML becomes nested nodes. The functions share no state and work on
 * strings; only `processEmbeddedMaterials` changes its input.
 */
#include "engine/render/modelText.h"

#include "engine/core/cLogger.h"
#include "engine/io/cFileManager.h"

#include <pugixml.hpp>

namespace Zelk
{

static void replaceAll(std::string& text, const std::string& from, const std::string& to)
{
    // Goes on behind the inserted text, so a `to` that contains `from` is not replaced again.
    // `from` must not be empty.
    for (size_t at = text.find(from); at != std::string::npos; at = text.find(from, at + to.size()))
        text.replace(at, from.size(), to);
}

std::string processPathMacro(const std::string& file, const std::string& text)
{
    std::string directory, name;
    cFileManager::splitPath(file, &directory, &name, nullptr);

    std::string result = text;
    // For the file "models/car/body.xml", "$path$" becomes "models/car" and "$path_and_name$"
    // becomes "models/car/body".
    replaceAll(result, "$path$", directory);
    replaceAll(result, "$path_and_name$", directory + "/" + name);
    return result;
}

// --- materials ------------------------------------------------------------------------------------------------------

static std::string flag(const pugi::xml_attribute& attribute)
{
    const std::string value = attribute.value();
    // Compares exactly: "True" or "yes" count as false.
    return value == "true" || value == "1" ? "true" : "false";
}

// Attributes that are absent are left out, so the renderer's defaults hold. The name albedoMap,
// the map a.dds and an sRGB of 1 give: Sampler albedoMap{ map="a.dds" sRGB=true}
static std::string samplerText(const pugi::xml_node& sampler)
{
    std::string text = "Sampler " + std::string(sampler.attribute("name").value()) + "{";
    if (const pugi::xml_attribute map = sampler.attribute("map"))
        text += " map=\"" + std::string(map.value()) + "\"";
    if (const pugi::xml_attribute minLOD = sampler.attribute("minLOD"))
        text += " minLOD=" + std::string(minLOD.value());
    if (const pugi::xml_attribute mipmaps = sampler.attribute("mipmaps"))
        text += " mipmaps=" + flag(mipmaps);
    if (const pugi::xml_attribute sRGB = sampler.attribute("sRGB"))
        text += " sRGB=" + flag(sRGB);
    return text + "}";
}

// The name tint with the components 1, 0, 0 and 1 gives: float4 tint=[1 0 0 1]
static std::string uniformText(const pugi::xml_node& uniform)
{
    std::string text = "float4 " + std::string(uniform.attribute("name").value()) + "=[";
    for (const char* component : {"a", "b", "c", "d"})
        text += std::string(component[0] == 'a' ? "" : " ") + uniform.attribute(component).value();
    return text + "]";
}

static std::string materialText(const pugi::xml_node& material)
{
    std::string text;
    if (const pugi::xml_attribute link = material.attribute("link"))
        text += "link=\"" + std::string(link.value()) + "\"\n";
    // Lines come out in the order of the elements; kinds not named here are skipped.
    for (const pugi::xml_node& child : material.children())
    {
        const std::string kind = child.name();
        if (kind == "ShaderFlag")
            text += "ShaderFlag " + std::string(child.attribute("name").value()) + "=true\n";
        else if (kind == "Shader")
            text += "Shader=\"" + std::string(child.attribute("source").value()) + "\"\n";
        else if (kind == "Sampler")
            text += samplerText(child) + "\n";
        else if (kind == "Uniform")
            text += uniformText(child) + "\n";
    }
    return text;
}

std::vector<sEmbeddedMaterial> processEmbeddedMaterials(const std::string& prefix, std::string& xml)
{
    static const std::string OPEN = "<Materials>", CLOSE = "</Materials>";
    std::vector<sEmbeddedMaterial> materials;
    const size_t begin = xml.find(OPEN);
    // Searches the plain text, so the opening tag must be written exactly as in `OPEN`, without
    // attributes. If either tag is missing, `xml` stays untouched and the list is empty.
    const size_t end = begin == std::string::npos ? begin : xml.find(CLOSE, begin);
    if (end == std::string::npos)
        return materials;

    const std::string block = xml.substr(begin, end + CLOSE.size() - begin);
    xml.erase(begin, block.size());

    pugi::xml_document document;
    document.load_buffer(block.data(), block.size());
    // The material's name is the value of its first attribute, whatever that is called, so the
    // order of attributes matters.
    for (const pugi::xml_node& material : document.child("Materials").children("Material"))
        materials.push_back({prefix + "#" + material.first_attribute().value(), materialText(material)});
    return materials;
}

// --- nodes ----------------------------------------------------------------------------------------------------------

static constexpr int MAX_DEPTH = 200; // of elements within elements; each takes room on the stack

/// False when it goes too deep.
static bool writeNode(const pugi::xml_node& node, std::string& text, int depth)
{
    if (depth > MAX_DEPTH)
        return false;
    // The name stands in front of the braces, and the loop below therefore skips it. A Mesh named
    // body with a lodLevel of 1 gives: Mesh "body" { lodLevel=1 }
    text += "\n" + std::string(node.name()) + " \"" + node.attribute("name").value() + "\" { ";
    for (const pugi::xml_attribute& attribute : node.attributes())
    {
        const std::string value = attribute.value();
        if (std::strcmp(attribute.name(), "name") == 0)
            continue;
        // The first character alone decides: -1.5 is written bare, wheel.geo in quotes, and an
        // empty value as a pair of quotes.
        const bool number = !value.empty() && (value[0] == '-' || (value[0] >= '0' && value[0] <= '9'));
        text += std::string(attribute.name()) + (number ? "=" + value : "=\"" + value + "\"") + " ";
    }
    // Only elements count, not comments or loose text. The first one that is too deep ends the
    // whole walk.
    for (const pugi::xml_node& child : node.children())
        if (child.type() == pugi::node_element && std::strcmp(child.name(), "Materials") != 0 &&
            !writeNode(child, text, depth + 1))
            return false;
    text += "}\n";
    return true;
}

std::string convertXmlModel(const std::string& xml)
{
    pugi::xml_document document;
    const pugi::xml_parse_result result = document.load_buffer(xml.data(), xml.size());
    // Only logged: pugixml keeps what it read before the error, and that part is still converted.
    if (!result)
        cLogger::logInternal(eLogSeverity::AssetError, "Broken XML model: %s", result.description());

    std::string text;
    // The root has depth 1, so 200 levels pass and the 201st fails. A document without a root
    // gives an empty text.
    if (!document.document_element() || writeNode(document.document_element(), text, 1))
        return text;
    cLogger::logInternal(eLogSeverity::AssetError, "Broken XML model: %s", "Elements are nested too deeply");
    // Drops the half-written text, whose braces are still open.
    return "";
}

} // namespace Zelk
