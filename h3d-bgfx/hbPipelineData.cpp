/*
 * Parses the text of a pipeline into textures, frame buffers and stages by recursive descent.
 * PipelineData::read runs a PipelineParser, which picks a parse function by keyword; these
 * functions take tokens from one shared tokenizer and fill the vectors inherited from
 * PipelineData. Built-in commands are not coded one by one but described in tables that
 * parseCommand walks through. The first error text returned ends the parse and travels up to the
 * caller. Stages refer to frame buffers by index and look them up while reading, so a frame buffer
 * must be defined before the stage that uses it.
 */
#include "h3d-bgfx/hbMaterial.h"
#include "h3d-bgfx/hbModules.h"
#include "h3d-bgfx/hbPipeline.h"
#include "h3d-bgfx/hbShader.h"
#include "h3d-bgfx/hbTokenizer.h"

namespace h3dBgfx
{

namespace
{

// The words that a format setting accepts. Any other one ends the parse with an error, and a
// target without the setting stays RGBA8.
const std::pair<const char*, bgfx::TextureFormat::Enum> targetFormats[] = {
    {"RGBA8", bgfx::TextureFormat::RGBA8},
    {"BGRA8", bgfx::TextureFormat::RGBA8}, // an old name for the same pictures
    {"R16", bgfx::TextureFormat::R16},
    {"R32", bgfx::TextureFormat::R32F},
    {"R16F", bgfx::TextureFormat::R16F},
    {"RGBA16F", bgfx::TextureFormat::RGBA16F},
    {"RGB10A2", bgfx::TextureFormat::RGB10A2},
    {"R5G6B5", bgfx::TextureFormat::R5G6B5},
    {"RGBA4", bgfx::TextureFormat::RGBA4},
    {"RGB5A1", bgfx::TextureFormat::RGB5A1},
    {"D32F", bgfx::TextureFormat::D32F},
    {"D32", bgfx::TextureFormat::D32},
    {"D24", bgfx::TextureFormat::D24},
    {"D16", bgfx::TextureFormat::D16},
};

/// Reads the text of a pipeline into its fields. Errors are texts; an empty one means that all went well.
class PipelineParser : public PipelineData
{
public:
    explicit PipelineParser(const char* text) : _tokens(text) {}

    std::string run();

private:
    // One "word = value" setting of a command. The reader is a member function pointer, so that a
    // static table can work on the tokens of whichever parser is running. It is called when the
    // word has been taken and the value comes next.
    struct Attribute
    {
        const char* word;
        bool (PipelineParser::*read)(PipelineCommand& command); // false when the value makes no sense
        const char* error;                                      // said then, and when a required one is missing
        bool required;
    };
    // What parseCommand needs to know about one command. A new built-in command takes an entry in
    // the table, a kind, and readers for attributes that no other command has yet.
    struct CommandSyntax
    {
        const char* word;
        PipelineCommand::eKind kind;
        // PipelineResource::eFeature bits that are added to the pipeline once the command has been
        // read without error.
        uint32_t features;
        const char* unknownError; // there is no such attribute
        const char* endError;     // the text ends within the command
        std::vector<Attribute> attributes;
    };
    static const std::vector<CommandSyntax> commands;
    static const CommandSyntax shadowMapCommand;

    std::string parseFrameBuffer();
    std::string parseTexture();
    std::string parseTargetSetting(PipelineRenderTarget& target, const char* unknownError);
    std::string parseStage(std::string (PipelineParser::*parse)(PipelineView& view));
    std::string parseView(PipelineView& view);
    std::string parseViewGen(PipelineView& view);
    std::string parseViewItem(PipelineView& view);
    std::string parseClear(PipelineView& view);
    std::string parseDiscard(PipelineView& view);
    std::string parseCommand(const CommandSyntax& syntax, PipelineView& view);
    std::string parseRegisteredCommand(PipelineView& view);

    // An id of 0 counts as no context, which turns the attribute into an error.
    bool readContext(PipelineCommand& command)
    {
        command.context = ShaderContext::getID(_tokens.getIdentifier());
        return command.context != 0;
    }
    // An empty name does not reach addResource and becomes handle 0. Whether the attribute is
    // valid depends on the handle resolving to a material.
    bool readMaterial(PipelineCommand& command)
    {
        const std::string name = _tokens.getToken();
        const int handle =
            name.empty() ? 0 : Modules::_resourceManager->addResource(ResourceTypes::Material, name, 0, false);
        command.material = Modules::_resourceManager->resolveHandle<MaterialResource>(handle, ResourceTypes::Material);
        return bool(command.material);
    }
    bool readName(PipelineCommand& command)
    {
        command.name = _tokens.getIdentifier();
        return !command.name.empty();
    }
    // The name stays in the command beside the handle, because PipelineResource::reset creates the
    // uniform again from it.
    bool readSampler(PipelineCommand& command)
    {
        if (!readName(command))
            return false;
        command.sampler = bgfx::createUniform(command.name.c_str(), bgfx::UniformType::Sampler);
        return bgfx::isValid(command.sampler);
    }
    // Stores an index into the frame buffers, or SHADOW_MAP_TARGET, rather than the name.
    bool readSource(PipelineCommand& command) { return findTarget(_tokens.getIdentifier(), command.renderTarget); }
    // The fallback of -1 lets a missing number fail the same test as a negative one.
    bool readBufferIndex(PipelineCommand& command) { return (command.bufferIndex = _tokens.getInt(-1)) >= 0; }
    bool readValues(PipelineCommand& command) { return readVector(command.values); }
    // The comma operator yields true whatever was read. Without it, a setting of "false" would be
    // taken for an invalid value. The next three readers work alike.
    bool readFirstLight(PipelineCommand& command) { return command.useFirstLight = _tokens.getBool(), true; }
    bool readDebugDraw(PipelineCommand& command) { return command.debugDraw = _tokens.getBool(), true; }
    bool readMapWidth(PipelineCommand& command) { return command.mapWidth = _tokens.getInt(), true; }
    bool readMapHeight(PipelineCommand& command) { return command.mapHeight = _tokens.getInt(), true; }

    bool readVector(std::array<float, 4>& vector);
    bool findTarget(const std::string& name, int& target) const;

    Tokenizer _tokens;
};

// An empty error text would count as success, so it may stand only with attributes that are
// optional and whose reader cannot fail. SetUniform stands before SetUniformsAndSamplers, so the
// search relies on checkToken comparing whole words. Two words may share a reader, as
// useFirstLight and useDirectionalLight do.
const std::vector<PipelineParser::CommandSyntax> PipelineParser::commands = {
    {"BindBuffer",
     PipelineCommand::BindBuffer,
     0,
     "Invalid BindBuffer attribute",
     "BindBuffer: expected '}'",
     {{"sourceRT", &PipelineParser::readSource, "Missing/Invalid BindBuffer attribute", true},
      {"sampler", &PipelineParser::readSampler, "Missing/Invalid BindBuffer attribute", true},
      {"bufIndex", &PipelineParser::readBufferIndex, "Missing/Invalid BindBuffer attribute", true}}},
    {"DrawRenderable",
     PipelineCommand::DrawRenderable,
     PipelineResource::CameraFrustum,
     "DrawRenderable: Invalid attribute",
     "View: expected '}'",
     {{"context", &PipelineParser::readContext, "Missing DrawRenderable attribute 'context'", true},
      {"useFirstLight", &PipelineParser::readFirstLight, "", false},
      {"useDirectionalLight", &PipelineParser::readFirstLight, "", false}}},
    {"DoForwardLightLoop",
     PipelineCommand::DoForwardLightLoop,
     PipelineResource::Lights | PipelineResource::LightFrustums,
     "DoForwardLightLoop invalid attribute",
     "DoForwardLightLoop: expected '}'",
     {{"context", &PipelineParser::readContext, "Missing DoForwardLightLoop attribute 'context'", true}}},
    {"GenerateLightData",
     PipelineCommand::GenerateLightData,
     PipelineResource::Lights,
     "GenerateLightData: Invalid attribute",
     "View: expected '}'",
     {{"debugdraw", &PipelineParser::readDebugDraw, "", false}}},
    {"DrawShadowMap",
     PipelineCommand::DrawShadowMap,
     PipelineResource::Lights | PipelineResource::ShadowFrustums,
     "DrawShadowMap invalid attribute",
     "DrawShadowMap: expected '}'",
     {{"context", &PipelineParser::readContext, "Missing DrawShadowMap attribute 'context'", true}}},
    {"DrawQuad",
     PipelineCommand::DrawQuad,
     0,
     "DrawQuad invalid attribute",
     "DrawQuad: expected '}'",
     {{"material", &PipelineParser::readMaterial, "Missing DrawQuad attribute 'material'", true},
      {"context", &PipelineParser::readContext, "Missing DrawQuad attribute 'context'", true}}},
    {"SetUniform",
     PipelineCommand::SetUniform,
     0,
     "SetUniform invalid attribute",
     "SetUniform: expected '}'",
     {{"material", &PipelineParser::readMaterial, "Missing SetUniform attribute 'material'", true},
      {"uniform", &PipelineParser::readName, "Missing SetUniform attribute 'uniform'", true},
      {"value", &PipelineParser::readValues, "View SetUniform: expected '}'", false}}},
    {"SetUniformsAndSamplers",
     PipelineCommand::SetUniformsAndSamplers,
     0,
     "SetUniform invalid attribute",
     "SetUniform: expected '}'",
     {{"material", &PipelineParser::readMaterial, "Missing SetUniform attribute 'material'", true}}},
};

// Kept out of the table above so that a plain View does not accept it; parseViewGen alone uses it.
const PipelineParser::CommandSyntax PipelineParser::shadowMapCommand = {
    "ShadowMap",
    PipelineCommand::GenerateShadowMap,
    0,
    "ShadowMap invalid attribute",
    "ViewGen ShadowMap: expected '}'",
    {{"context", &PipelineParser::readContext, "Missing ViewGen ShadowMap attribute 'context'", true},
     {"mapWidth", &PipelineParser::readMapWidth, "", false},
     {"mapHeight", &PipelineParser::readMapHeight, "", false}}};

// Definitions may come in any order and number, apart from the lookups that stages make. An empty
// text gives an empty pipeline and no error.
std::string PipelineParser::run()
{
    std::string error;
    while (error.empty() && !_tokens.atEnd())
    {
        if (_tokens.checkToken("FrameBuffer"))
            error = parseFrameBuffer();
        else if (_tokens.checkToken("Texture"))
            error = parseTexture();
        else if (_tokens.checkToken("View"))
            error = parseStage(&PipelineParser::parseView);
        else if (_tokens.checkToken("ViewGen"))
            error = parseStage(&PipelineParser::parseViewGen);
        else
            error = std::string("Invalid pipeline object:") + _tokens.current();
    }
    return error;
}

// Reads one of two forms: "NAME [A, B]" lists textures of the pipeline, "NAME { ... }" describes
// textures that the buffer gets for itself. The entry is added before its body is read, so it
// stays in the vector when an error follows.
std::string PipelineParser::parseFrameBuffer()
{
    PipelineFrameBuffer& buffer = frameBuffers.emplace_back();
    buffer.name = _tokens.getIdentifier();
    if (_tokens.checkToken("["))
    {
        // The names are kept as text and looked up when the GPU objects are made, so the textures
        // may be defined further down. An empty list leaves textureNames empty, which
        // createFrameBuffers takes for a buffer with its own textures.
        while (!_tokens.checkToken("]"))
        {
            if (_tokens.atEnd())
                return "Framebuffer expected: ']'";
            buffer.textureNames.push_back(_tokens.getIdentifier());
            // The comma is optional: "[A B]" reads like "[A, B]".
            _tokens.checkToken(",");
        }
        return "";
    }
    if (!_tokens.checkToken("{"))
        return "Framebuffer expected: '{' or '['";
    while (!_tokens.checkToken("}"))
    {
        std::string error;
        // Tested before the settings so that an unclosed brace is reported as such and not as an
        // invalid attribute.
        if (_tokens.atEnd())
            error = "Framebuffer expected: '}'";
        else if (_tokens.checkSetting("depthBuf"))
            buffer.depthBuf = _tokens.getBool();
        else if (_tokens.checkSetting("numColBufs"))
            buffer.numColBufs = _tokens.getInt();
        else
            error = parseTargetSetting(buffer, "Framebuffer: invalid attribute");
        if (!error.empty())
            return error;
    }
    return "";
}

std::string PipelineParser::parseTexture()
{
    PipelineTexture& texture = textures.emplace_back();
    texture.name = _tokens.getIdentifier();
    if (!_tokens.checkToken("{"))
        return "Texture expected: '{'";
    while (!_tokens.checkToken("}"))
    {
        const std::string error =
            _tokens.atEnd() ? "Texture expected: '}'" : parseTargetSetting(texture, "Texture: invalid attribute");
        if (!error.empty())
            return error;
    }
    return "";
}

// Reads one setting that textures and frame buffers have in common. The caller passes the text for
// an unknown word, so that the message names the right kind of object. maxSamples is capped by the
// engine's configuration: 8 with a sampleLimit of 4 gives 4.
std::string PipelineParser::parseTargetSetting(PipelineRenderTarget& target, const char* unknownError)
{
    if (_tokens.checkSetting("format"))
    {
        if (!_tokens.checkWord(targetFormats, target.format))
            return "Unknown RenderTarget format";
    }
    else if (_tokens.checkSetting("width"))
        target.width = _tokens.getInt();
    else if (_tokens.checkSetting("height"))
        target.height = _tokens.getInt();
    else if (_tokens.checkSetting("scale"))
        target.scale = _tokens.getFloat();
    else if (_tokens.checkSetting("maxSamples"))
        target.maxSamples = std::min(_tokens.getInt(), Modules::_engineConfig->sampleLimit);
    else if (_tokens.checkSetting("depthIsTexture"))
        target.depthIsTexture = _tokens.getBool();
    else if (_tokens.checkSetting("asyncReadBack"))
        target.asyncReadBack = _tokens.getBool();
    else
        return unknownError;
    return "";
}

// Does what View and ViewGen share: it adds the stage, reads its name and puts that name in front
// of an error. Stages keep the order of the text. The reference stays valid because neither parse
// function adds another stage.
std::string PipelineParser::parseStage(std::string (PipelineParser::*parse)(PipelineView& view))
{
    PipelineView& view = views.emplace_back();
    view.name = _tokens.getIdentifier();
    const std::string error = (this->*parse)(view);
    return error.empty() ? "" : "Error in view '" + view.name + "': " + error;
}

std::string PipelineParser::parseView(PipelineView& view)
{
    if (!_tokens.checkToken("{"))
        return "View: expected '{'";
    while (!_tokens.checkToken("}"))
    {
        const std::string error = _tokens.atEnd() ? "View: expected '}'" : parseViewItem(view);
        if (!error.empty())
            return error;
    }
    return "";
}

// Here the stage's name is also its command, as in "ViewGen ShadowMap { context = ... }". One
// block serves both, so no second closing brace follows.
std::string PipelineParser::parseViewGen(PipelineView& view)
{
    view.generated = true;
    // This test leaves the brace in place, since parseCommand takes it itself.
    if (!_tokens.checkToken("{", true))
        return "ViewGen: expected '{'";
    if (view.name == shadowMapCommand.word)
        return parseCommand(shadowMapCommand, view);
    // Steps past the brace so that the message shows the word behind it.
    _tokens.getNextToken();
    return std::string("Invalid Command: ") + _tokens.current();
}

// Reads one item of a View. Settings of the stage come first, then built-in commands, then
// registered ones, so a built-in command wins over a registered one with the same keyword.
std::string PipelineParser::parseViewItem(PipelineView& view)
{
    if (_tokens.checkToken("Target"))
    {
        // A Target without "=" or without a name is accepted and leaves the target as it was; a
        // name that findTarget does not know is an error.
        if (!_tokens.checkToken("="))
            return "";
        const std::string name = _tokens.getToken();
        return name.empty() || findTarget(name, view.target) ? "" : "Reference to undefined render target in Target";
    }
    if (_tokens.checkToken("Clear"))
        return parseClear(view);
    if (_tokens.checkToken("Discard"))
        return parseDiscard(view);
    for (const CommandSyntax& syntax : commands)
        if (_tokens.checkToken(syntax.word))
            return parseCommand(syntax, view);
    return parseRegisteredCommand(view);
}

// Without a block, Clear changes nothing. Flags are only added: a later "color = false" does not
// take back an earlier "color = true".
std::string PipelineParser::parseClear(PipelineView& view)
{
    if (!_tokens.checkToken("{"))
        return "";
    while (!_tokens.checkToken("}"))
    {
        if (_tokens.atEnd())
            return "Clear: expected '}'";
        // colorValue stores the colour but sets no flag, so it takes effect only together with
        // "color = true". Its brace is tested without being taken, as readVector reads it.
        if (_tokens.checkSetting("color"))
            view.clearFlags |= _tokens.getBool() ? BGFX_CLEAR_COLOR : 0;
        else if (_tokens.checkSetting("depth"))
            view.clearFlags |= _tokens.getBool() ? BGFX_CLEAR_DEPTH : 0;
        else if (!_tokens.checkSetting("colorValue"))
            return "Invalid Clear attribute";
        else if (!_tokens.checkToken("{", true))
            return "View Clear: expected '{'";
        else if (!readVector(view.clearColor))
            return "View Clear: expected '}'";
    }
    return "";
}

// Adds to the same clearFlags as Clear does, so the two blocks combine in either order.
std::string PipelineParser::parseDiscard(PipelineView& view)
{
    static constexpr std::pair<const char*, uint16_t> ATTACHMENTS[] = {
        {"depth", BGFX_CLEAR_DISCARD_DEPTH},    {"color0", BGFX_CLEAR_DISCARD_COLOR_0},
        {"color1", BGFX_CLEAR_DISCARD_COLOR_1}, {"color2", BGFX_CLEAR_DISCARD_COLOR_2},
        {"color3", BGFX_CLEAR_DISCARD_COLOR_3},
    };
    // Gets its value from checkWord and is read only after that has succeeded.
    uint16_t flag;
    if (!_tokens.checkToken("{"))
        return "";
    while (!_tokens.checkToken("}"))
    {
        if (_tokens.atEnd())
            return "Discard: expected '}'";
        if (!_tokens.checkWord(ATTACHMENTS, flag))
            return "Invalid Discard attribute";
        // checkWord takes the word alone, unlike checkSetting, so the "=" is read here.
        if (!_tokens.checkToken("="))
            return "Discard: expected '='";
        view.clearFlags |= _tokens.getBool() ? flag : 0;
    }
    return "";
}

// Reads the block of any built-in command by its table entry. Attributes may come in any order,
// and a repeated one is read again over the earlier value.
std::string PipelineParser::parseCommand(const CommandSyntax& syntax, PipelineView& view)
{
    // A command without a block is passed over: nothing is added to the stage, and required
    // attributes are not asked for.
    if (!_tokens.checkToken("{"))
        return "";

    // Built on the side and added at the very end, so a command with an error never gets into the
    // stage.
    PipelineCommand command;
    command.kind = syntax.kind;
    // A SetUniform without a value repeats that of the one before.
    for (const PipelineCommand& earlier : view.commands)
        if (earlier.kind == syntax.kind)
            command.values = earlier.values;

    // Runs parallel to syntax.attributes: seen[i] tells whether attribute i was given.
    std::vector<bool> seen(syntax.attributes.size());
    while (!_tokens.checkToken("}"))
    {
        if (_tokens.atEnd())
            return syntax.endError;
        // The search has a side effect: on a match checkSetting takes the word and the "=", so the
        // tokenizer then stands at the value for the reader called below.
        const auto attribute =
            std::find_if(syntax.attributes.begin(), syntax.attributes.end(),
                         [&](const Attribute& candidate) { return _tokens.checkSetting(candidate.word); });
        if (attribute == syntax.attributes.end())
            return syntax.unknownError;
        if (!(this->*attribute->read)(command))
            return attribute->error;
        seen[attribute - syntax.attributes.begin()] = true;
    }
    // Reports the first gap in table order. "DrawQuad { context = FINAL }" leaves seen as {false,
    // true} and so gives the error for 'material'.
    for (size_t i = 0; i < seen.size(); ++i)
        if (syntax.attributes[i].required && !seen[i])
            return syntax.attributes[i].error;

    // Gathers the needs of all stages. DrawRenderable (0x2) and DrawShadowMap (0x1 | 0x8) together
    // give 0xB.
    features |= syntax.features;
    view.commands.push_back(std::move(command));
    return "";
}

// Last resort for a word that nothing else in a View has taken. These commands add no feature
// bits, as their registration names none.
std::string PipelineParser::parseRegisteredCommand(PipelineView& view)
{
    const std::string word = _tokens.getToken();
    for (const PipelineResource::RegisteredCommand& registered : PipelineResource::getRegisteredCommands())
    {
        if (!isEqual(word.c_str(), registered.keyword.c_str()))
            continue;
        // Added first and filled in place. The process function is set before the parse function
        // runs, which gets the whole command to write to.
        PipelineCommand& command = view.commands.emplace_back();
        command.kind = PipelineCommand::Registered;
        command.process = registered.process;
        if (registered.parse)
            registered.parse(command, _tokens);
        else if (_tokens.checkToken("{"))
            _tokens.checkToken("}");
        return "";
    }
    return "Invalid Command: " + word;
}

// Reads four numbers. The opening brace and the commas are optional, but the closing brace must
// follow the fourth: "{1, 0.5 0, 1}" is accepted, while a fifth number makes the result false.
// Components are written as they are read, so a failure leaves the new ones in place.
bool PipelineParser::readVector(std::array<float, 4>& vector)
{
    _tokens.checkToken("{");
    for (float& component : vector)
    {
        component = _tokens.getFloat();
        _tokens.checkToken(",");
    }
    return _tokens.checkToken("}");
}

// The shadow map's name is reserved and wins over a frame buffer called the same. Otherwise the
// first buffer of that name counts, and its index stays right because the vector only grows during
// a parse. An empty name is never found, and a failure leaves target untouched.
bool PipelineParser::findTarget(const std::string& name, int& target) const
{
    const auto found = std::find_if(frameBuffers.begin(), frameBuffers.end(),
                                    [&](const PipelineFrameBuffer& buffer) { return buffer.name == name; });
    if (name == "FRAMEBUFFER_SHADOWMAP")
        target = PipelineView::SHADOW_MAP_TARGET;
    else if (found != frameBuffers.end() && !name.empty())
        target = int(found - frameBuffers.begin());
    else
        return false;
    return true;
}

} // namespace

// Parses into a fresh object and then replaces the content of this one, even after an error, so
// the caller has to drop a half-read result.
std::string PipelineData::read(const char* text)
{
    PipelineParser parser(text);
    const std::string error = parser.run();
    // Must come before the assignment, which overwrites the old bits: 0x2 from before and 0x1 from
    // this text give 0x3. The assignment moves just the PipelineData part; the tokenizer stays
    // behind with the parser.
    parser.features |= features;
    *this = std::move(parser);
    return error;
}

} // namespace h3dBgfx
