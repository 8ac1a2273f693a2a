/*
 * Compiles the contexts part of a shader resource into render states and program entries, once for
 * each combination of relevant flags. A lookup masks the flags and searches the cached lists. When
 * none fits, the text is put together, preprocessed, split into tokens and parsed context by
 * context, and the list is stored if that succeeds. The word tables turn settings into bgfx state
 * bits. Context names are numbered in one list shared by all shaders, so an id means the same name
 * in each of them, and contexts naming the same pair of code sections share one program entry.
 */
#include "h3d-bgfx/hbModules.h"
#include "h3d-bgfx/hbShader.h"
#include "h3d-bgfx/hbTokenizer.h"

namespace h3dBgfx
{

namespace
{

using StateWord = std::pair<const char*, uint64_t>;

// Zero is a real answer here: the parser clears the whole depth test field first, and bgfx takes
// an empty field as no test.
constexpr StateWord DEPTH_TESTS[] = {
    {"Disabled", 0},
    {"Less", BGFX_STATE_DEPTH_TEST_LESS},
    {"LEqual", BGFX_STATE_DEPTH_TEST_LEQUAL},
    {"Equal", BGFX_STATE_DEPTH_TEST_EQUAL},
    {"GEqual", BGFX_STATE_DEPTH_TEST_GEQUAL},
    {"Greater", BGFX_STATE_DEPTH_TEST_GREATER},
    {"NotEqual", BGFX_STATE_DEPTH_TEST_NOTEQUAL},
    {"Never", BGFX_STATE_DEPTH_TEST_NEVER},
    {"Always", BGFX_STATE_DEPTH_TEST_ALWAYS},
};

// bgfx names the winding that is thrown away. Culling the back therefore means culling clockwise
// triangles, which makes counter-clockwise ones the front.
constexpr StateWord CULL_MODES[] = {
    {"Back", BGFX_STATE_CULL_CW},
    {"Front", BGFX_STATE_CULL_CCW},
    {"None", 0},
};

constexpr StateWord BLEND_PRESETS[] = {
    {"Disabled", 0},
    {"Add", BGFX_STATE_BLEND_ADD},
    {"Alpha", BGFX_STATE_BLEND_ALPHA},
    {"Darken", BGFX_STATE_BLEND_DARKEN},
    {"Lighten", BGFX_STATE_BLEND_LIGHTEN},
    {"Multiply", BGFX_STATE_BLEND_MULTIPLY},
    {"Screen", BGFX_STATE_BLEND_SCREEN},
    {"LinearBurn", BGFX_STATE_BLEND_LINEAR_BURN},
};

constexpr StateWord BLEND_FACTORS[] = {
    {"Zero", BGFX_STATE_BLEND_ZERO},
    {"One", BGFX_STATE_BLEND_ONE},
    {"SrcColor", BGFX_STATE_BLEND_SRC_COLOR},
    {"InvSrcColor", BGFX_STATE_BLEND_INV_SRC_COLOR},
    {"SrcAlpha", BGFX_STATE_BLEND_SRC_ALPHA},
    {"InvSrcAlpha", BGFX_STATE_BLEND_INV_SRC_ALPHA},
    {"DstAlpha", BGFX_STATE_BLEND_DST_ALPHA},
    {"InvDstAlpha", BGFX_STATE_BLEND_INV_DST_ALPHA},
    {"DstColor", BGFX_STATE_BLEND_DST_COLOR},
    {"InvDstColor", BGFX_STATE_BLEND_INV_DST_COLOR},
    {"SrcAlphaSat", BGFX_STATE_BLEND_SRC_ALPHA_SAT},
    {"Factor", BGFX_STATE_BLEND_FACTOR},
    {"InvFactor", BGFX_STATE_BLEND_INV_FACTOR},
};

// These words are looked up apart from the presets, so "Add" can stand in both tables with
// different bits.
constexpr StateWord BLEND_EQUATIONS[] = {
    {"Add", BGFX_STATE_BLEND_EQUATION_ADD},       {"Sub", BGFX_STATE_BLEND_EQUATION_SUB},
    {"RevSub", BGFX_STATE_BLEND_EQUATION_REVSUB}, {"Min", BGFX_STATE_BLEND_EQUATION_MIN},
    {"Max", BGFX_STATE_BLEND_EQUATION_MAX},
};

/// A term of a blend mode: how many factors and equations stand in its parentheses, what to say when one is unknown,
/// and what they do to the context.
struct BlendTerm
{
    // The table is searched from the front and Func stands before FuncSeparate, so a word has to
    // match a whole token, not just its beginning.
    const char* word;
    int factors;
    int equations;
    const char* error;
    // Gets the factors first and the equations behind them, in the order of the text. Operands
    // that the term doesn't have are 0.
    void (*apply)(const uint64_t* values, ShaderContext& context);
};

// A term has one message for all its operands, so the terms that mix factors and equations need a
// wording that covers both.
constexpr const char* INVALID_FACTOR = "CONTEXTS: invalid BlendMode func ";
constexpr const char* INVALID_EQUATION = "CONTEXTS: invalid Equation ";
constexpr const char* INVALID_EITHER = "CONTEXTS: invalid BlendMode func/eq ";

/// Further render targets have 11 bits each beside the state word.
template <int Target>
void blendTarget(const uint64_t* values, ShaderContext& context)
{
    // Without this bit bgfx wouldn't read the separate values for the further targets. Their
    // fields start at bit 0, 11 and 22 for targets 1, 2 and 3. The terms without an equation leave
    // values[2] at 0, which bgfx reads as Add.
    context.renderState |= BGFX_STATE_BLEND_INDEPENDENT;
    context.targetBlending |= BGFX_STATE_BLEND_FUNC_RT_xE(values[0], values[1], values[2]) << (11 * (Target - 1));
}

// Each entry handles one term, and terms are joined by "|". In Func(SrcAlpha, InvSrcAlpha) |
// Equation(Sub) the first adds the factors and the second the equation to the same state word.
constexpr BlendTerm BLEND_TERMS[] = {
    {"Func", 2, 0, INVALID_FACTOR,
     [](const uint64_t* v, ShaderContext& context) { context.renderState |= BGFX_STATE_BLEND_FUNC(v[0], v[1]); }},
    {"FuncSeparate", 4, 0, INVALID_FACTOR,
     [](const uint64_t* v, ShaderContext& context) {
         context.renderState |= BGFX_STATE_BLEND_FUNC_SEPARATE(v[0], v[1], v[2], v[3]);
     }},
    {"Equation", 0, 1, INVALID_EQUATION,
     [](const uint64_t* v, ShaderContext& context) { context.renderState |= BGFX_STATE_BLEND_EQUATION(v[0]); }},
    {"EquationSeparate", 0, 2, INVALID_EQUATION,
     [](const uint64_t* v, ShaderContext& context) {
         context.renderState |= BGFX_STATE_BLEND_EQUATION_SEPARATE(v[0], v[1]);
     }},
    {"FuncRT1", 2, 0, INVALID_FACTOR, blendTarget<1>},
    {"FuncRT2", 2, 0, INVALID_FACTOR, blendTarget<2>},
    {"FuncRT3", 2, 0, INVALID_FACTOR, blendTarget<3>},
    {"FuncRT1E", 2, 1, INVALID_EITHER, blendTarget<1>},
    {"FuncRT2E", 2, 1, INVALID_EITHER, blendTarget<2>},
    {"FuncRT3E", 2, 1, INVALID_EITHER, blendTarget<3>},
};

// An id is a position in this list, so entries must never be removed or reordered. A deque leaves
// its strings in place when it grows, which keeps the pointers from getName valid. Position 0 is
// taken from the start, so names added later count from 1.
std::deque<std::string> contextNames = {""};

} // namespace

uint32_t ShaderContext::getID(const std::string& name)
{
    // The distance to the end is also the position that a new name will get: with three entries an
    // unknown name yields 3 and is then stored at 3. It is worked out before push_back, which
    // invalidates the iterators.
    const auto known = std::find(contextNames.begin(), contextNames.end(), name);
    const auto id = uint32_t(known - contextNames.begin());
    if (known == contextNames.end())
        contextNames.push_back(name);
    return id;
}

// The id must come from getID, because the list is indexed without a range check.
const char* ShaderContext::getName(uint32_t id)
{
    return contextNames[id].c_str();
}

// Null means either that the list for these flags couldn't be made or that it has no such context.
// If a name was declared twice, the first declaration is found.
const ShaderContext* ShaderResource::getContext(uint32_t id, uint64_t flags)
{
    const ContextList* list = getContextList(flags);
    if (!list)
        return nullptr;
    const auto found = std::find_if(list->contexts.begin(), list->contexts.end(),
                                    [id](const ShaderContext& context) { return context.id == id; });
    return found != list->contexts.end() ? &*found : nullptr;
}

const ShaderResource::ContextList* ShaderResource::getContextList(uint64_t flags)
{
    if (!isLoaded())
        return nullptr;
    // Flags outside the mask make no difference to the contexts. With a mask of binary 0101, the
    // flags 0111 and 0101 both give the key 0101 and share one list.
    const uint64_t key = flags & _contextsFlagMask;
    for (const ContextList& list : _contextLists)
        if (list.key == key)
            return &list;

    // The list is built aside and stored after success, so a failure leaves no half-filled entry
    // that a later lookup could find.
    ContextList list = {key, {}};
    return compileContexts(list) ? &_contextLists.emplace_back(std::move(list)) : nullptr;
}

bool ShaderResource::compileContexts(ContextList& list)
{
    // The definitions must stand before the text whose conditionals ask for them. The line break
    // keeps the first definition from being glued to a preamble that ends without one.
    std::string text = _ctxPreamble + "\n" + getFlagDefinitions(list.key) + _contextsText;
    std::string error;
    if (!preprocess(text.data(), error))
        return raiseError("CONTEXTS preprocess error: " + error);

    // The preprocessor works in the buffer of the string, so the tokenizer reads the result from
    // there.
    Tokenizer tokens(text.c_str());
    // A text without contexts gives an empty list, which still counts as success and is cached.
    while (!tokens.atEnd())
    {
        if (!tokens.checkToken("context"))
            return raiseError("CONTEXTS: unexpected token");
        if (!parseContext(tokens, list.contexts.emplace_back()))
            return false;
    }
    return true;
}

bool ShaderResource::parseContext(Tokenizer& tokens, ShaderContext& context)
{
    // Taken before the name is read, since reading moves the tokenizer on and a later line number
    // might be reported.
    const int line = tokens.line();
    const std::string name = tokens.getIdentifier();
    if (name.empty())
        return raiseError("CONTEXTS: Invalid identifier", line);
    context.id = ShaderContext::getID(name);
    if (!tokens.checkToken("{"))
        return raiseError("CONTEXTS: expected '{'", tokens.line());

    // Replaces the bits under the mask and keeps the rest. A repeated setting therefore overrides
    // the earlier one, and settings that the text leaves out keep the context's initial value. For
    // switches, all ones or zero is cut down to the bits of the mask.
    const auto setState = [&](uint64_t mask, uint64_t state) {
        context.renderState = (context.renderState & ~mask) | (state & mask);
    };
    std::string vertexName, fragmentName;
    uint64_t state = 0;
    while (!tokens.checkToken("}"))
    {
        // A text that stops inside the braces is reported as a missing brace instead of an
        // unexpected token.
        if (tokens.atEnd())
            return raiseError("CONTEXTS: expected '}'", tokens.line());
        if (tokens.checkSetting("VertexShader"))
            vertexName = tokens.getIdentifier();
        else if (tokens.checkSetting("PixelShader"))
            fragmentName = tokens.getIdentifier();
        else if (tokens.checkSetting("DepthWrite"))
            setState(BGFX_STATE_WRITE_Z, tokens.getBool() ? ~0ull : 0);
        else if (tokens.checkSetting("RgbWrite"))
            setState(BGFX_STATE_WRITE_RGB, tokens.getBool() ? ~0ull : 0);
        else if (tokens.checkSetting("AlphaWrite"))
            setState(BGFX_STATE_WRITE_A, tokens.getBool() ? ~0ull : 0);
        else if (tokens.checkSetting("AlphaRef"))
            setState(BGFX_STATE_ALPHA_REF_MASK, BGFX_STATE_ALPHA_REF(uint64_t(tokens.getInt())));
        else if (tokens.checkSetting("DepthTest"))
        {
            if (!tokens.checkWord(DEPTH_TESTS, state))
                return raiseError("CONTEXTS: DepthTest invalid enum value");
            setState(BGFX_STATE_DEPTH_TEST_MASK, state);
        }
        else if (tokens.checkSetting("CullMode"))
        {
            if (!tokens.checkWord(CULL_MODES, state))
                return raiseError("CONTEXTS: CullMode invalid enum value");
            setState(BGFX_STATE_CULL_MASK, state);
        }
        else if (tokens.checkSetting("BlendMode"))
        {
            if (!parseBlendMode(tokens, context))
                return false;
        }
        else
        {
            return raiseError("CONTEXTS: unexpected token");
        }
    }

    // The sections are looked up after the closing brace, so the two shader settings may come in
    // either order and the last of each counts. A setting left out is looked up as an empty name.
    const CodeResource* vertexCode = findCodeSection(vertexName);
    if (!vertexCode)
        return raiseError("CONTEXTS: Vertex shader referenced by context '" + name + "' not found");
    const CodeResource* fragmentCode = findCodeSection(fragmentName);
    if (!fragmentCode)
        return raiseError("CONTEXTS: Pixel shader referenced by context '" + name + "' not found");
    // The address is kept in the context, so the container of programs must not move its elements
    // when it grows.
    context.program = &getProgram(*vertexCode, *fragmentCode);
    return true;
}

// Accepts either one preset or a chain of terms. A preset can't be followed by "|", which the
// caller would meet as an unexpected token. Bits are added rather than replaced, so that factor
// and equation terms can work together.
bool ShaderResource::parseBlendMode(Tokenizer& tokens, ShaderContext& context)
{
    uint64_t preset = 0;
    if (tokens.checkWord(BLEND_PRESETS, preset))
    {
        context.renderState |= preset;
        return true;
    }
    do
    {
        // A successful check also consumes the token. The search stops at the first hit, so one
        // word is taken per round.
        const auto term = std::find_if(std::begin(BLEND_TERMS), std::end(BLEND_TERMS),
                                       [&](const BlendTerm& candidate) { return tokens.checkToken(candidate.word); });
        if (term == std::end(BLEND_TERMS))
            return raiseError("CONTEXTS: unexpected token in BlendMode", tokens.line());

        uint64_t values[4] = {};
        // For FuncRT1E, with two factors and one equation, the rounds read "(" and a factor, ","
        // and a factor, then "," and an equation that lands in values[2].
        for (int i = 0; i < term->factors + term->equations; ++i)
        {
            if (!tokens.checkToken(i == 0 ? "(" : ","))
                return raiseError(i == 0 ? "CONTEXTS: expected '('" : "CONTEXTS: expected ','", tokens.line());
            if (!(i < term->factors ? tokens.checkWord(BLEND_FACTORS, values[i])
                                    : tokens.checkWord(BLEND_EQUATIONS, values[i])))
                return raiseError(term->error, tokens.line());
        }
        if (!tokens.checkToken(")"))
            return raiseError("CONTEXTS: expected ')'", tokens.line());
        term->apply(values, context);
    } while (tokens.checkToken("|"));
    return true;
}

const CodeResource* ShaderResource::findCodeSection(const std::string& name) const
{
    // Searched from the back, so that a later section of the same name overrides an earlier one.
    // The pointer leads into the resource's own sections, which must outlive the programs that
    // refer to them.
    const auto found = std::find_if(_codeSections.rbegin(), _codeSections.rend(),
                                    [&](const CodeResource& section) { return section.getName() == name; });
    return found != _codeSections.rend() ? &*found : nullptr;
}

// Compares addresses, not texts: two sections with equal code still give two programs. Nothing is
// compiled here, the pair is just recorded.
ShaderProgram& ShaderResource::getProgram(const CodeResource& vertexCode, const CodeResource& fragmentCode)
{
    for (ShaderProgram& program : _programs)
        if (program.vertexCode == &vertexCode && program.fragmentCode == &fragmentCode)
            return program;
    ShaderProgram& program = _programs.emplace_back();
    program.vertexCode = &vertexCode;
    program.fragmentCode = &fragmentCode;
    return program;
}

} // namespace h3dBgfx
