/*
 * Splits shader source into plain text and references to included texts, and puts it together
 * again on demand. Loading walks through the text once, collects the shader flags it mentions and
 * notes at which position each include belongs. Since included files are resources that may arrive
 * later, tryLinking has to succeed before assembleCode gives the complete source. A text that was
 * loaded under a handle finally tells the shaders to update. Linking, assembling and searching all
 * recurse through the includes, which therefore must not form a circle.
 */
#include "h3d-bgfx/hbCode.h"

#include "h3d-bgfx/hbModules.h"
#include "h3d-bgfx/hbShader.h"

namespace h3dBgfx
{

std::unique_ptr<Resource> CodeResource::clone()
{
    auto copy = std::make_unique<CodeResource>(getName(), getFlags());
    copy->_code = _code;
    copy->_flagMask = _flagMask;
    // The copy refers to the same included resources; their texts are not duplicated.
    copy->_includes = _includes;
    return copy;
}

void CodeResource::release()
{
    _code.clear();
    _flagMask = 0;
    _includes.clear();
}

bool CodeResource::load(const char* data, int size)
{
    if (!Resource::load(data, size))
        return false;

    std::string_view text(data, strnlen(data, size));
    // Moves text from the input to the result. A length beyond the end, such as npos, takes all
    // that is left.
    const auto copy = [&](size_t length) {
        _code += text.substr(0, length);
        text.remove_prefix(std::min(length, text.size()));
    };
    while (!text.empty())
    {
        const size_t lineLength = std::min(text.find_first_of("\r\n"), text.size());
        // Comments are copied as a whole, so that an #include or a flag inside them has no effect.
        if (text.starts_with("//"))
        {
            copy(lineLength);
        }
        else if (text.starts_with("/*"))
        {
            const size_t end = text.find("*/", 2);
            copy(end == text.npos ? end : end + 2);
        }
        else if (text.starts_with("#include"))
        {
            const std::string_view line = text.substr(0, lineLength);
            const size_t open = line.find_first_of("\"<");
            const size_t close = line.find('"', open + 1);
            if (open != line.npos && line[open] == '<')
            {
                copy(lineLength); // the shader compiler's business
                continue;
            }
            if (open == line.npos || close == line.npos || close == open + 1)
                return raiseError("Invalid #include syntax");
            if (!include(std::string(line.substr(open + 1, close - open - 1))))
                return false;
            // Drops the whole line but keeps its line break. From "A", an include of "b" and "C"
            // on three lines, the text keeps "A", an empty line and "C", with b placed at position
            // 2.
            text.remove_prefix(lineLength);
        }
        else if (const uint64_t flag = ShaderResource::takeFlag(text, _code))
        {
            _flagMask |= flag;
        }
        else
        {
            copy(1);
        }
    }

    // A code section is only known to its own shader, which is still loading.
    if (getHandle() != 0)
        updateShaders();
    return true;
}

bool CodeResource::include(const std::string& name)
{
    ResourceManager& resources = *Modules::_resourceManager;
    const int handle = resources.addResource(ResourceTypes::Code, name, 0, false);
    // If that file is not loaded yet, its own includes are unknown and a circle goes unnoticed
    // here. It shows when that file is loaded and in turn includes this one.
    SmartResPtr<CodeResource> code = resources.resolveHandle<CodeResource>(handle, ResourceTypes::Code);
    if (code->hasDependency(*this))
        return raiseError("#include \"" + name + "\" leads back to this file");
    _includes.push_back({std::move(code), _code.size()});
    return true;
}

// Returns false so that load can pass the result straight on.
bool CodeResource::raiseError(const std::string& message)
{
    // Not loaded: shaders must not compile an empty text. Nor is the file to be asked for again.
    release();
    setFlag(ResourceFlags::NotQueried, true);
    setFlag(ResourceFlags::Loaded, false);
    Modules::_engineLog->writeError("Code resource '%s': %s", getName().c_str(), message.c_str());
    return false;
}

void CodeResource::updateShaders()
{
    ResourceManager& resources = *Modules::_resourceManager;
    Resource* shader = nullptr;
    while ((shader = resources.getNextResource(ResourceTypes::Shader, shader ? shader->getHandle() : 0)))
        static_cast<ShaderResource*>(shader)->updateCode(*this);
}

bool CodeResource::tryLinking(uint64_t& flagMask) const
{
    // Flags already in the mask stay. The search stops at the first text that is not loaded, so
    // the mask is complete only when the result is true.
    flagMask |= _flagMask;
    return isLoaded() && std::all_of(_includes.begin(), _includes.end(),
                                     [&](const Include& include) { return include.code->tryLinking(flagMask); });
}

bool CodeResource::hasDependency(const CodeResource& code) const
{
    return this == &code || std::any_of(_includes.begin(), _includes.end(),
                                        [&](const Include& include) { return include.code->hasDependency(code); });
}

std::string CodeResource::assembleCode() const
{
    std::string assembled;
    size_t copied = 0;
    // Relies on ascending positions, which load ensures by appending. Each round adds the text up
    // to the include, then the included text; the rest follows after the loop.
    for (const Include& include : _includes)
    {
        assembled.append(_code, copied, include.position - copied);
        assembled += include.code->assembleCode();
        copied = include.position;
    }
    return assembled.append(_code, copied);
}

} // namespace h3dBgfx
