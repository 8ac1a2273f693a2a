/*
 * Splits text into tokens, one read ahead, and builds on that a small preprocessor for shader
 * text. The checks compare the token at hand and can step past a match; the getters copy it aside
 * before they step on. The preprocessor walks line by line, hands each line that starts with # to
 * a new tokenizer, and overwrites with spaces what must go, so the rest keeps its place. Comments
 * have to be removed before it runs, since one behind #endif would count as surplus tokens.
 */
#include "h3d-bgfx/hbTokenizer.h"

#include <strings.h>

namespace h3dBgfx
{

namespace
{

bool isLineBreak(char c)
{
    return c == '\n' || c == '\r';
}

bool isBlank(char c)
{
    return c == ' ' || c == '\t' || isLineBreak(c);
}

bool isDigit(char c)
{
    return c >= '0' && c <= '9';
}

bool isIdentifier(const char* text)
{
    const char* const letters = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz_0123456789";
    return *text && !isDigit(*text) && text[std::strspn(text, letters)] == '\0';
}

void blank(char* begin, char* end)
{
    std::fill(begin, end, ' ');
}

} // namespace

Tokenizer::Tokenizer(const char* text, const char* delimiters) : mCursor(text), mDelimiters(delimiters)
{
    mPrevious[0] = '\0';
    // Reads the first token at once, so that the checks and getters have one to work on.
    getNextToken();
}

void Tokenizer::getNextToken()
{
    // A CR followed by LF is one line break.
    auto countLineBreak = [this] { mLine += *mCursor == '\n' || (*mCursor == '\r' && mCursor[1] != '\n'); };

    for (; isBlank(*mCursor); ++mCursor)
        countLineBreak();
    // Tested before the token is read: the last real token does not count as the end, only the
    // step after it does.
    mAtEnd = *mCursor == '\0';

    const char* begin = mCursor;
    const char* end;
    if (*mCursor == '"')
    {
        ++begin;
        // Without a closing quote the text ends at the line break, which stays unread so that the
        // next call counts it.
        end = begin + std::strcspn(begin, "\"\n\r");
        mCursor = *end == '"' ? end + 1 : end;
    }
    else
    {
        for (; *mCursor && !std::strchr(mDelimiters, *mCursor); ++mCursor)
            countLineBreak();
        // Nothing was read, so a delimiter stands here and becomes a token of its own: a=1 gives
        // a, = and 1. At the end the cursor must stay on the terminating zero.
        if (mCursor == begin && !mAtEnd)
            ++mCursor; // a delimiter
        end = mCursor;
    }
    // The cursor is already behind the whole token, so the part cut off here is dropped and does
    // not turn up as the next token.
    const size_t length = std::min<size_t>(end - begin, MAX_LENGTH);
    std::memcpy(mToken, begin, length);
    mToken[length] = '\0';
}

bool Tokenizer::checkToken(const char* word, bool peekOnly)
{
    if (strcasecmp(mToken, word) != 0)
        return false;
    if (!peekOnly)
        getNextToken();
    return true;
}

bool Tokenizer::checkSetting(const char* word)
{
    if (!checkToken(word))
        return false;
    // The result is ignored because the sign is optional: "scale 2" reads like "scale = 2".
    checkToken("=");
    return true;
}

int Tokenizer::checkTokens(const char* const* words)
{
    for (int i = 0; words[i]; ++i)
        if (checkToken(words[i]))
            return i;
    return -1;
}

const char* Tokenizer::getToken(const char* allowedCharacters)
{
    // An empty token passes this test and is consumed, so for an empty quoted text the number
    // getters return their default and still move on.
    if (allowedCharacters && mToken[std::strspn(mToken, allowedCharacters)] != '\0')
    {
        mPrevious[0] = '\0';
        return mPrevious;
    }
    // The next step overwrites mToken, so the caller gets a copy.
    std::memcpy(mPrevious, mToken, sizeof(mToken));
    getNextToken();
    return mPrevious;
}

const char* Tokenizer::getIdentifier(const char* defaultText)
{
    // Must be tested before getToken replaces the current token.
    const bool valid = isIdentifier(mToken);
    const char* token = getToken();
    return valid ? token : defaultText;
}

int Tokenizer::getInt(int defaultValue)
{
    // A token such as 1.5 holds a point, so it stays current and the default is returned.
    const char* token = getToken("+-0123456789");
    return *token ? static_cast<int>(std::strtol(token, nullptr, 10)) : defaultValue;
}

float Tokenizer::getFloat(float defaultValue)
{
    const char* token = getToken("+-0123456789.eE");
    return *token ? std::strtof(token, nullptr) : defaultValue;
}

bool Tokenizer::getBool(bool defaultValue)
{
    // A word made of these letters alone, such as "flat", is consumed although it gives the
    // default; "1" stays where it is.
    const char* token = getToken("truefalsTRUEFALS");
    if (strcasecmp(token, "true") == 0)
        return true;
    if (strcasecmp(token, "false") == 0)
        return false;
    return defaultValue;
}

bool removeComments(char* text)
{
    while ((text = std::strchr(text, '/')))
    {
        char* end = text + 1;
        if (text[1] == '/')
        {
            end = text + std::strcspn(text, "\n\r");
            blank(text, end);
        }
        else if (text[1] == '*')
        {
            // The search starts behind the opening pair, so its star cannot also serve as part of
            // the closing one.
            char* close = std::strstr(text + 2, "*/");
            end = close ? close + 2 : text + std::strlen(text);
            blank(text, end);
            if (!close)
                return false;
        }
        text = end;
    }
    return true;
}

namespace
{

class Preprocessor
{
public:
    bool run(char* text);

    std::string error;

private:
    static constexpr int MAX_DEPTH = 100; // of brackets and negations; each takes room on the stack

    struct Block
    {
        bool active; // in the branch at hand
        bool taken;  // by some branch already
        bool elseSeen = false;
    };
    enum class Line
    {
        Keep,
        Blank,
        Failed,
    };

    Line directive(const char* text);
    Line fail(const std::string& reason)
    {
        error = reason;
        return Line::Failed;
    }

    bool isActive() const
    {
        // A block knows only its own condition; asking all of them keeps a true branch inside a
        // switched-off one off. With no block open, the text is active.
        return std::all_of(mBlocks.begin(), mBlocks.end(), [](const Block& block) { return block.active; });
    }

    // What stands behind #if, by rising precedence. False when it makes no sense.
    bool anyOf(Tokenizer& tokens, bool& value, int depth = 0) const;
    bool allOf(Tokenizer& tokens, bool& value, int depth) const;
    bool operand(Tokenizer& tokens, bool& value, int depth) const;

    std::unordered_map<std::string, bool> mDefinitions; // by name, whether the shader compiler knows it with a value
    // The open conditionals, outermost first.
    std::vector<Block> mBlocks;
};

bool Preprocessor::run(char* text)
{
    while (*text)
    {
        text += std::strspn(text, " \t\n\r");
        char* end = text + std::strcspn(text, "\n\r");

        Line line = Line::Keep;
        if (*text == '#')
        {
            // The tokenizer skips line breaks, so for it the text ends with the line.
            const char lineBreak = std::exchange(*end, '\0');
            line = directive(text + 1);
            *end = lineBreak;
        }
        if (line == Line::Failed)
            return false;
        // Asked after the directive has changed the blocks. A #define with a value comes back as
        // Keep even from a switched-off branch and is blanked here.
        if (line == Line::Blank || !isActive())
            blank(text, end);
        text = end;
    }
    if (!mBlocks.empty())
        error = "unexpected end of block";
    return mBlocks.empty();
}

Preprocessor::Line Preprocessor::directive(const char* text)
{
    // In the order of the words below. The comparisons rely on it: up to Ifndef a name must
    // follow, from Elif on a block must be open.
    enum
    {
        Define,
        Undef,
        Ifdef,
        Ifndef,
        If,
        Elif,
        Else,
        Endif
    };
    static const char* const words[] = {"define", "undef", "ifdef", "ifndef", "if", "elif", "else", "endif", nullptr};

    Tokenizer tokens(text, " \t\n\r()!&|");
    const int kind = tokens.checkTokens(words);
    if (kind < 0)
        return Line::Keep; // such as #extension
    const std::string word = words[kind];

    std::string name;
    bool value = false;
    if (kind <= Ifndef && (name = tokens.getIdentifier()).empty())
        return fail("#" + word + " expecting name");
    if (kind >= Elif && (mBlocks.empty() || (kind != Endif && mBlocks.back().elseSeen)))
        return fail("unexpected #" + word);
    // Conditions in switched-off branches are parsed as well, so they must be valid too.
    if ((kind == If || kind == Elif) && !anyOf(tokens, value))
        return fail("invalid #" + word + " syntax");
    if (kind != Define && !tokens.atEnd())
        return fail("invalid #" + word + " syntax");

    switch (kind)
    {
    case Define: {
        const bool hasValue = !tokens.atEnd();
        // A value once seen is remembered: after "#define A 1" a bare "#define A" leaves the entry
        // true, so a later #undef still reaches the shader compiler.
        if (isActive())
            mDefinitions[name] |= hasValue;
        return hasValue ? Line::Keep : Line::Blank;
    }
    case Undef: {
        if (!isActive())
            return Line::Blank;
        const auto definition = mDefinitions.extract(name);
        return definition && definition.mapped() ? Line::Keep : Line::Blank;
    }
    case Ifdef:
    case Ifndef: value = mDefinitions.contains(name) == (kind == Ifdef); [[fallthrough]];
    case If: mBlocks.push_back({.active = value, .taken = value}); return Line::Blank;
    case Else:
        mBlocks.back().elseSeen = true;
        value = true;
        [[fallthrough]];
    case Elif:
        // At most one branch of a block becomes active. For #if 0, #elif 1, #else: the second sets
        // both marks, and #else then finds the block taken and stays off.
        mBlocks.back().active = value && !mBlocks.back().taken;
        mBlocks.back().taken |= value;
        return Line::Blank;
    default: mBlocks.pop_back(); return Line::Blank;
    }
}

bool Preprocessor::anyOf(Tokenizer& tokens, bool& value, int depth) const
{
    if (!allOf(tokens, value, depth))
        return false;
    while (tokens.checkToken("|"))
    {
        bool right = false;
        // The right side is parsed even when the left has decided the result, since its tokens
        // must be consumed and its syntax checked.
        if (!tokens.checkToken("|") || !allOf(tokens, right, depth))
            return false;
        value |= right;
    }
    return true;
}

bool Preprocessor::allOf(Tokenizer& tokens, bool& value, int depth) const
{
    if (!operand(tokens, value, depth))
        return false;
    while (tokens.checkToken("&"))
    {
        bool right = false;
        if (!tokens.checkToken("&") || !operand(tokens, right, depth))
            return false;
        value &= right;
    }
    return true;
}

bool Preprocessor::operand(Tokenizer& tokens, bool& value, int depth) const
{
    if (depth > MAX_DEPTH)
        return false;
    if (tokens.checkToken("!"))
    {
        // Negates a single operand, so !0 && 0 is (!0) && 0, which is false.
        const bool valid = operand(tokens, value, depth + 1);
        value = !value;
        return valid;
    }
    if (tokens.checkToken("("))
        return anyOf(tokens, value, depth + 1) && tokens.checkToken(")");
    if (tokens.checkToken("defined"))
    {
        if (!tokens.checkToken("("))
            return false;
        const std::string name = tokens.getIdentifier();
        value = mDefinitions.contains(name);
        return !name.empty() && tokens.checkToken(")");
    }
    const char* number = tokens.getToken();
    value = std::atoi(number) != 0;
    // A bare name is no operand: "#if FOO" is a syntax error, not zero. The same test catches a
    // missing operand, whose token is empty.
    return isDigit(*number);
}

} // namespace

bool preprocess(char* text, std::string& error)
{
    Preprocessor preprocessor;
    const bool valid = preprocessor.run(text);
    // Also empties the caller's text when all went well.
    error = std::move(preprocessor.error);
    return valid;
}

} // namespace h3dBgfx
