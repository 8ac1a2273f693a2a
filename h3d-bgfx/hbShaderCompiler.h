#pragma once

#include <cstdint>

namespace bgfx
{
struct Memory;
}

namespace h3dBgfx
{

struct ShaderType
{
    enum Enum
    {
        Vertex,
        Fragment
    };
};

/// Makes a GLSL text ("attribute", "varying", "uniform"; each uniform declaration on a line of its own) into the binary
/// that `bgfx::createShader` takes. Conditionals are evaluated by `preprocess`, so they know only names that the text
/// itself defines. `length` counts the text's terminating zero.
///
/// Errors reach bgfx's fatal callback: those of the conditionals at once, those of the language when the shader is
/// created. The handles look valid even then.
const bgfx::Memory* compileShader(const char* text, uint32_t length, ShaderType::Enum kind);

} // namespace h3dBgfx
