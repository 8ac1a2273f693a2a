#include "h3d-bgfx/hbShaderCompiler.h"

#include "h3d-bgfx/hbTokenizer.h"

#include <bgfx/bgfx.h>

#include <concepts>
#include <string_view>

namespace bgfx
{
// The way to the fatal callback; only bgfx's private header declares it.
void fatal(const char* file, uint16_t line, Fatal::Enum code, const char* format, ...);
} // namespace bgfx

namespace h3dBgfx
{

namespace
{

struct Uniform
{
    std::string_view name;
    bgfx::UniformType::Enum type;
    uint8_t count; // 1 when it is no array
};

/// Cuts the next word off the text.
std::string_view takeWord(std::string_view& text)
{
    text.remove_prefix(std::min(text.find_first_not_of(" \t\r"), text.size()));
    const std::string_view word = text.substr(0, text.find_first_of(" \t\r"));
    text.remove_prefix(word.size());
    return word;
}

/// False for types that bgfx cannot set.
bool findUniformType(std::string_view name, bgfx::UniformType::Enum& type)
{
    static const std::pair<std::string_view, bgfx::UniformType::Enum> types[] = {
        {"int", bgfx::UniformType::Sampler}, {"vec4", bgfx::UniformType::Vec4},
        {"mat3", bgfx::UniformType::Mat3},   {"mat4", bgfx::UniformType::Mat4},
        {"half4", bgfx::UniformType::Vec4},  {"half4x4", bgfx::UniformType::Mat4},
        {"float4", bgfx::UniformType::Vec4}, {"float4x4", bgfx::UniformType::Mat4},
    };
    if (name.starts_with("sampler"))
        name = "int";
    for (const auto& [known, knownType] : types)
    {
        if (name == known)
        {
            type = knownType;
            return true;
        }
    }
    return false;
}

/// Reads a line such as "uniform highp vec4 color, lights[97];".
void collectUniforms(std::string_view line, std::vector<Uniform>& uniforms)
{
    if (takeWord(line) != "uniform")
        return;
    std::string_view type = takeWord(line);
    if (type == "lowp" || type == "mediump" || type == "highp")
        type = takeWord(line);

    Uniform uniform;
    if (!findUniformType(type, uniform.type))
        return;
    for (size_t end; (end = line.find_first_of(",;")) != line.npos; line.remove_prefix(end + 1))
    {
        std::string_view declarator = line.substr(0, end);
        const size_t bracket = declarator.find('[');
        uniform.count = bracket == declarator.npos ? 1 : std::atoi(declarator.data() + bracket + 1);
        declarator = declarator.substr(0, bracket);
        uniform.name = takeWord(declarator); // bgfx refuses names with blanks
        uniforms.push_back(uniform);
        if (line[end] == ';')
            return;
    }
}

/// Collects the bytes of a shader binary, numbers in little endian.
class Blob
{
public:
    void write(std::string_view bytes) { mBytes += bytes; }

    template <std::integral Number>
    void write(Number number)
    {
        for (size_t i = 0; i < sizeof(Number); ++i)
            mBytes += static_cast<char>(number >> (8 * i));
    }

    const bgfx::Memory* copy() const { return bgfx::copy(mBytes.data(), static_cast<uint32_t>(mBytes.size())); }

private:
    std::string mBytes;
};

} // namespace

const bgfx::Memory* compileShader(const char* text, uint32_t length, ShaderType::Enum kind)
{
    std::string program(text, length);

    // A comment in the first line names the shader; it stays, for whoever reads the program in a debugger.
    char* code = program.data();
    if (program.starts_with("//"))
        code += std::strcspn(code, "\n\r");
    removeComments(code);
    std::string error;
    if (!preprocess(code, error))
        bgfx::fatal(__FILE_NAME__, __LINE__, bgfx::Fatal::InvalidShader, "Preprocess error.");

    std::vector<Uniform> uniforms;
    for (std::string_view rest = code; !rest.empty();)
    {
        const std::string_view line = rest.substr(0, rest.find('\n'));
        collectUniforms(line, uniforms);
        rest.remove_prefix(std::min(line.size() + 1, rest.size()));
    }

    Blob blob;
    blob.write(kind == ShaderType::Vertex ? "VSH\5" : "FSH\5"); // the version of the layout that follows
    blob.write(0xFFFFFFFFu);                                    // hash of the varyings, the same on both sides
    blob.write(static_cast<uint16_t>(uniforms.size()));
    for (const Uniform& uniform : uniforms)
    {
        blob.write(static_cast<uint8_t>(uniform.name.size()));
        blob.write(uniform.name);
        blob.write(static_cast<uint8_t>(uniform.type));
        blob.write(uniform.count);
        blob.write(uint16_t{0}); // first register
        blob.write(uint16_t{uniform.count});
    }
    blob.write(length);
    blob.write(std::string_view(program));
    return blob.copy();
}

} // namespace h3dBgfx
