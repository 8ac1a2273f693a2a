/*
 * Pins down how text is split into tokens, how comments are blanked and how conditional blocks are
 * resolved. The tokenizer holds its first token from the start, and its getters read the current
 * token and step on. removeComments and preprocess change the text in place, so the helpers work
 * on copies. Tables pair each input with the text that must survive or with the exact error.
 */
#include "h3d-bgfx/hbTokenizer.h"

#include <gtest/gtest.h>

using namespace h3dBgfx;

namespace
{

std::string tokensOf(const char* text)
{
    // The current token is taken before stepping on, or the first one would be lost.
    std::string all;
    for (Tokenizer tokens(text); !tokens.atEnd(); tokens.getNextToken())
        all += std::string(all.empty() ? "" : "|") + tokens.current();
    return all;
}

/// The text that survives, without blanks and line breaks; or the error.
std::string preprocessed(std::string text)
{
    std::string error;
    const size_t length = text.size();
    // On failure the error takes the place of the text, so the good and the bad cases can be
    // compared in the same way.
    if (!preprocess(text.data(), error))
        return error;
    EXPECT_EQ(text.size(), length);
    std::erase_if(text, [](char c) { return std::isspace(c); });
    return text;
}

} // namespace

TEST(Tokenizer, SplitsAtDelimitersAndKeepsQuotedTextWhole)
{
    EXPECT_EQ(tokensOf("scale=0.25{{a\tb"), "scale|=|0.25|{|{|a|b");
    EXPECT_EQ(tokensOf("name = \"a {b}, c\";"), "name|=|a {b}, c|;");
    // A quote that is never closed ends at the line break, and the next line is read as usual.
    EXPECT_EQ(tokensOf("open \"never closed\nnext"), "open|never closed|next");
    EXPECT_EQ(tokensOf("  \r\n "), "");
    // A token keeps at most 127 characters. The other 173 are dropped and do not come back as a
    // second token.
    EXPECT_EQ(tokensOf((std::string(300, 'x') + " y").c_str()), std::string(127, 'x') + "|y");
}

TEST(Tokenizer, GettersLeaveWhatIsNotTheirs)
{
    Tokenizer tokens("1.5 -2e1 -7 TRUE maybe 9lives Name_1 \"\" last");
    // The text 1.5 is no whole number, so the default is returned and the token stays for getFloat
    // to take.
    EXPECT_EQ(tokens.getInt(3), 3);
    EXPECT_FLOAT_EQ(tokens.getFloat(), 1.5f);
    EXPECT_FLOAT_EQ(tokens.getFloat(), -20.0f);
    EXPECT_EQ(tokens.getInt(), -7);
    EXPECT_TRUE(tokens.getBool());
    EXPECT_TRUE(tokens.getBool(true));
    // Case doesn't matter, and a match steps on to the next token.
    EXPECT_TRUE(tokens.checkToken("MAYBE"));
    // 9lives begins with a digit and yields the default. Unlike with getInt above, the token is
    // passed all the same, so the next call finds Name_1.
    EXPECT_STREQ(tokens.getIdentifier("none"), "none");
    EXPECT_STREQ(tokens.getIdentifier("none"), "Name_1");
    EXPECT_FALSE(tokens.atEnd()) << "an empty quoted text is not the end";
    EXPECT_STREQ(tokens.getToken(), "");
    EXPECT_STREQ(tokens.getToken(), "last");
    EXPECT_TRUE(tokens.atEnd());
    EXPECT_EQ(tokens.getInt(5), 5);
}

TEST(Tokenizer, CountsLinesOfEveryKindOfLineBreak)
{
    Tokenizer tokens("one\ntwo\r\nthree\rfour \"five\n\nseven");
    for (int line : {1, 2, 3, 4, 4, 6})
    {
        EXPECT_EQ(tokens.line(), line) << tokens.current();
        tokens.getNextToken();
    }
}

TEST(Comments, BecomeBlanks)
{
    const auto without = [](std::string text, bool closed) {
        EXPECT_EQ(removeComments(text.data()), closed) << text;
        return text;
    };
    // A line comment leaves its line break alone, but breaks inside a block comment become blanks
    // like the rest: nine characters give nine blanks. In the last case the star can't both open
    // and close the comment, so it counts as unclosed and is blanked to the end.
    EXPECT_EQ(without("a // b\nc / d", true), "a     \nc / d");
    EXPECT_EQ(without("a/*1\n2\n3*/b", true), "a" + std::string(9, ' ') + "b");
    EXPECT_EQ(without("a/***/", true), "a     ");
    EXPECT_EQ(without("a/*/ b", false), "a     ");
}

TEST(Preprocessor, KeepsTheActiveText)
{
    // && binds tighter than ||: 1 || 0 && 0 is true, while plain left to right would give 0. A
    // #define without a value disappears; one with a value stays in the text together with its
    // #undef, and its uses aren't replaced. Nothing inside an inactive block counts, not even a
    // nested #if 1.
    const std::pair<const char*, const char*> cases[] = {
        {"#define A\n#ifdef A\n1\n#else\n2\n#endif\n3", "13"},
        {"#ifndef A\n1\n#endif", "1"},
        {"#define A\n#undef A\n#ifdef A\n1\n#endif\n2", "2"},
        {"#define B\n#if defined(A) || defined(B)\n1\n#endif", "1"},
        {"#define A\n#if !defined(A) && defined(B) || (1 && !0)\n1\n#endif", "1"},
        {"#if 1 || 0 && 0\n1\n#endif", "1"},
        {"#if 0\n1\n#elif 1\n2\n#elif 1\n3\n#else\n4\n#endif", "2"},
        {"#if 1\n1\n#elif 1\n2\n#else\n3\n#endif", "1"},
        {"#if 0\n#define A\n#if 1\n1\n#else\n2\n#endif\n#endif\n#ifdef A\n3\n#endif", ""},
        {"#define A 1\n#ifdef A\nA\n#undef A\n#endif\n#define A 2", "#defineA1A#undefA#defineA2"},
        {"#if 0\n#define A 1\n#endif\n#extension x : enable", "#extensionx:enable"},
    };
    for (const auto& [text, expected] : cases)
        EXPECT_EQ(preprocessed(text), expected) << text;
}

TEST(Preprocessor, NamesWhatIsWrong)
{
    // A directive ends with its line: the A after #ifdef on the next line is not taken as its
    // name. A missing name and surplus text have different messages.
    const std::pair<const char*, const char*> cases[] = {
        {"#define 1", "#define expecting name"},
        {"#undef", "#undef expecting name"},
        {"#undef A B", "invalid #undef syntax"},
        {"#ifdef\nA", "#ifdef expecting name"},
        {"#ifdef A B\n#endif", "invalid #ifdef syntax"},
        {"#ifndef", "#ifndef expecting name"},
        {"#ifndef A B\n#endif", "invalid #ifndef syntax"},
        {"#else", "unexpected #else"},
        {"#if 1\n#else\n#else\n#endif", "unexpected #else"},
        {"#if 1\n#else A\n#endif", "invalid #else syntax"},
        {"#endif", "unexpected #endif"},
        {"#if 1\n#endif A", "invalid #endif syntax"},
        {"#if defined A\n#endif", "invalid #if syntax"},
        {"#if 1 & 1\n#endif", "invalid #if syntax"},
        {"#if 1)\n#endif", "invalid #if syntax"},
        {"#if\n#endif", "invalid #if syntax"},
        {"#if A\n#endif", "invalid #if syntax"},
        {"#elif 1", "unexpected #elif"},
        {"#if 1\n#elif 1 1\n#endif", "invalid #elif syntax"},
        {"#if 1\n", "unexpected end of block"},
    };
    for (const auto& [text, expected] : cases)
        EXPECT_EQ(preprocessed(text), expected) << text;
}

TEST(Preprocessor, RefusesConditionsNestedWithoutEnd)
{
    // With '!' the expression is well formed, so it is the depth that gets refused. Evaluated by
    // recursion without a limit, 200,000 levels could exhaust the stack.
    for (const char opener : {'!', '('})
        EXPECT_EQ(preprocessed(("#if " + std::string(200'000, opener) + "1\n#endif").c_str()), "invalid #if syntax");
}
