/*
 * Checks that GLSL text is turned into a shader binary that bgfx accepts. `sShaderBinary` reads
 * such a binary back field by field, so the first test can compare the list of uniforms and the
 * stored text. The second test draws with two compiled shaders and looks at a pixel, and the third
 * checks that a preprocessor error reaches the device's error list.
 */
#include "h3d-bgfx/hbShaderCompiler.h"

#include "tests/support/GpuFixture.h"

using namespace h3dBgfx;

namespace
{

// The size includes the terminating zero, which the first test finds again at the end of the
// program.
const bgfx::Memory* compile(const std::string& text, ShaderType::Enum kind)
{
    return compileShader(text.c_str(), uint32_t(text.size() + 1), kind);
}

/// Takes a shader binary apart.
struct sShaderBinary
{
    struct sUniform
    {
        std::string name;
        int type;
        int count;
        bool operator==(const sUniform&) const = default;
    };

    // The order of reading is the format, as each read moves `at` on: 4 bytes of magic, 4 bytes of
    // ones, and a 2-byte count of uniforms. Each uniform has a length byte and its name, a type
    // byte, a count byte, two zero bytes and the count again in two bytes. The program follows
    // after its 4-byte length, and nothing may be left over.
    sShaderBinary(const std::string& text, ShaderType::Enum kind)
    {
        const bgfx::Memory* memory = compile(text, kind);
        const uint8_t* at = memory->data;
        // Numbers are little-endian: the bytes 0x61 0x01 give 0x61 + (0x01 << 8) = 353.
        const auto number = [&at](int bytes) {
            uint32_t value = 0;
            for (int i = 0; i < bytes; ++i)
                value |= uint32_t(*at++) << (8 * i);
            return value;
        };
        const auto bytes = [&at](size_t count) {
            at += count;
            return std::string(at - count, at);
        };
        magic = bytes(4);
        EXPECT_EQ(number(4), 0xFFFFFFFFu);
        for (uint32_t left = number(2); left > 0; --left)
        {
            const std::string name = bytes(number(1));
            const int type = int(number(1));
            const int count = int(number(1));
            EXPECT_EQ(number(2), 0u);
            EXPECT_EQ(int(number(2)), count);
            uniforms.push_back({name, type, count});
        }
        program = bytes(number(4));
        EXPECT_EQ(at, memory->data + memory->size);
        bgfx::destroy(bgfx::createIndexBuffer(memory)); // bgfx frees only what it is given
    }

    std::string magic;
    std::vector<sUniform> uniforms;
    std::string program; // with its terminating zero
};

std::ostream& operator<<(std::ostream& out, const sShaderBinary::sUniform& uniform)
{
    return out << uniform.name << " type " << uniform.type << " x" << uniform.count;
}

class ShaderCompiler : public GpuFixture
{};

} // namespace

// Five uniforms are left, in the order of the text. One declaration may hold several names, and
// the size of an array becomes its count. The uniform in the comment, the one in the branch for
// the undefined `SHADOWS`, the `float` and the attribute must not be listed.
TEST_F(ShaderCompiler, ListsTheUniformsOfTheActiveText)
{
    const sShaderBinary binary("// ground.shader  VS\n"
                               "// no uniform vec4 comment;\n"
                               "uniform highp mat4 bones[15];\n"
                               "  uniform vec4 color , lights[97] ;\n"
                               "#ifdef SHADOWS\n"
                               "uniform sampler2D shadowMap;\n"
                               "#else\n"
                               "uniform sampler2D albedoMap;\n"
                               "#endif\n"
                               "uniform float time;\n"
                               "attribute vec3 a_position;\n"
                               "uniform mat3 turn;",
                               ShaderType::Vertex);
    using bgfx::UniformType;
    EXPECT_EQ(binary.magic, "VSH\5");
    EXPECT_EQ(binary.uniforms, (std::vector<sShaderBinary::sUniform>{{"bones", UniformType::Mat4, 15},
                                                                     {"color", UniformType::Vec4, 1},
                                                                     {"lights", UniformType::Vec4, 97},
                                                                     {"albedoMap", UniformType::Sampler, 1},
                                                                     {"turn", UniformType::Mat3, 1}}));
    EXPECT_TRUE(binary.program.starts_with("// ground.shader  VS\n   ")) << "only the first comment stays";
    EXPECT_EQ(binary.program.back(), '\0');
}

TEST_F(ShaderCompiler, DrawsWithWhatItMade)
{
    const std::string vertex = "attribute vec3 a_position;\nvoid main() { gl_Position = vec4(a_position, 1.0); }\n";
    const std::string fragment = "uniform vec4 paint;\nvoid main() { gl_FragColor = paint; }\n";
    const bgfx::ProgramHandle program =
        bgfx::createProgram(bgfx::createShader(compile(vertex, ShaderType::Vertex)),
                            bgfx::createShader(compile(fragment, ShaderType::Fragment)), true);
    const bgfx::UniformHandle paint = bgfx::createUniform("paint", bgfx::UniformType::Vec4);
    bgfx::VertexLayout layout;
    layout.begin().add(bgfx::Attrib::Position, 3, bgfx::AttribType::Float).end();
    // One triangle that reaches out to 3 covers the whole screen, so the pixel read below is
    // surely inside it.
    const float triangle[] = {-1, -1, 0, 3, -1, 0, -1, 3, 0};
    const bgfx::VertexBufferHandle vertices = bgfx::createVertexBuffer(bgfx::copy(triangle, sizeof triangle), layout);

    // In bytes this is 0.2 * 255 = 51, 0.6 * 255 = 153 and 0.4 * 255 = 102.
    const float teal[] = {0.2f, 0.6f, 0.4f, 1.0f};
    bgfx::setViewRect(0, 0, 0, uint16_t(mDevice.getWidth()), uint16_t(mDevice.getHeight()));
    bgfx::setUniform(paint, teal);
    bgfx::setVertexBuffer(0, vertices);
    bgfx::setState(BGFX_STATE_WRITE_RGB | BGFX_STATE_WRITE_A);
    bgfx::submit(0, program);
    const sPicture::sPixel pixel = mDevice.finishFrame().at(100, 100);
    EXPECT_TRUE(pixel.isNear({51, 153, 102})) << pixel;

    bgfx::destroy(program);
    bgfx::destroy(vertices);
    bgfx::destroy(paint);
}

TEST_F(ShaderCompiler, TellsTheDeviceAboutBrokenConditions)
{
    // The `#ifdef` is never closed. The constructor still takes the result apart, so even after
    // this error the binary has to be well-formed.
    const sShaderBinary binary("#ifdef A\nvoid main() {}\n", ShaderType::Fragment);
    EXPECT_EQ(mDevice.takeErrors(), std::vector<std::string>{"Preprocess error."});
}
