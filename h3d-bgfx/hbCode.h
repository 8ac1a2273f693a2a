#pragma once

#include "h3d-bgfx/hbResource.h"

namespace h3dBgfx
{

/// A piece of shader source. Each code section of a shader file is one, held by its shader; a file that some code names
/// with #include "..." is another, registered under that name and loaded like any resource. The text keeps shader flags
/// in their short form ("_F05_") and has no quoted #include any more: it remembers where those texts go instead.
class CodeResource : public Resource
{
public:
    CodeResource(const std::string& name, uint32_t flags) : Resource(ResourceTypes::Code, name, flags) {}
    ~CodeResource() override { release(); }

    std::unique_ptr<Resource> clone() override;
    void release() override;
    bool load(const char* data, int size) override;

    /// Whether the text and all that it includes are there. Adds the shader flags that they mention.
    bool tryLinking(uint64_t& flagMask) const;
    bool hasDependency(const CodeResource& code) const; // itself, or included somewhere
    std::string assembleCode() const;                   // with everything included

private:
    struct Include
    {
        SmartResPtr<CodeResource> code;
        size_t position; // in the text
    };

    bool include(const std::string& name); // at the end of the text so far
    bool raiseError(const std::string& message);
    void updateShaders(); // has the programs that contain this text compiled anew

    std::string _code;
    uint64_t _flagMask = 0;         // the shader flags that the text mentions
    std::vector<Include> _includes; // by position
};

} // namespace h3dBgfx
