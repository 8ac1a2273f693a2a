#include "engine/io/json.h"

#include <gtest/gtest.h>

#include <memory>
#include <string>

namespace
{

/// A parsed document. The text lies in a block of exactly its size, so that the sanitizer sees every step beside it.
struct sDocument
{
    explicit sDocument(const std::string& text) : text(new char[text.size()])
    {
        text.copy(this->text.get(), text.size());
        root = json_parse(this->text.get(), static_cast<uint32_t>(text.size()), &position, &error, &line, arena);
    }

    std::unique_ptr<char[]> text;
    block_allocator arena{1024};
    char* position = nullptr;
    const char* error = "";
    int line = 0;
    json_node root;
};

/// The tree in one line: names as `name:`, types by their brackets or first letter.
std::string print(json_node node)
{
    std::string text = node.name()[0] ? std::string(node.name()) + ":" : "";
    if (node.isObject() || node.isArray())
    {
        std::string children;
        for (json_node child : node)
            children += (children.empty() ? "" : " ") + print(child);
        return text + (node.isObject() ? "{" + children + "}" : "[" + children + "]");
    }
    return text + "nOASifb"[node.type()] + "'" + node.text() + "'";
}

} // namespace

TEST(json, ReadsTheRelaxedDialect)
{
    const struct
    {
        const char *text, *tree;
    } cases[] = {
        {"{a = 1}\n", "{a:i'1'}"},
        {"{a = 1}", "{a:i'1'}"}, // the last byte closes the root
        {"[1 2,,3,]\n", "[i'1' i'2' i'3']"},
        {"[-1.5 2e3 4E1 7]", "[f'-1.5' f'2e3' f'4E1' i'7']"},
        {"{\"a b\" : \"x\" _c2 : [true] d = null}\n", "{a b:S'x' _c2:[b'true'] d:n'null'}"},
        {"{a = /*x*/ true // to the end\n b = {} } /* and so on", "{a:b'true' b:{}}"},
        {"{a = true/**/b = false}", "{a:b'true' b:b'false'}"},
        {"{a = @\"say \"hi\"\\\n\"@ b = 1}\n", "{a:S'say \"hi\"\\\n' b:i'1'}"},
        {"[\"\\\"\\/\\\\\\b\\f\\n\\r\\t\" \"\\u0041\\u00e9\\u20AC\"]\n",
         "[S'\"/\\\b\f\n\r\t' S'A\xC3\xA9\xE2\x82\xAC']"},
        {"[\"gr\xC3\xBC\xC3\x9F\"]\n", "[S'gr\xC3\xBC\xC3\x9F']"},
        {"{true = 1}\n", "{true:i'1'}"},
        {"{ {} [1] }\n", "{{} [i'1']}"},
    };
    for (const auto& test : cases)
    {
        sDocument document(test.text);
        EXPECT_EQ(document.root ? print(document.root) : "", test.tree) << test.text << "\n" << document.error;
    }
}

TEST(json, TellsWhatIsWrongAndWhere)
{
    const struct
    {
        const char *text, *error;
        int line;
    } cases[] = {
        {"{\n a = 1\n 2 }\n", "int/float value cannot be a 'name' inside an object", 3},
        {"[1\n2}\n", "Mismatch closing brace/bracket", 2},
        {"[true}\n", "Mismatch closing brace/bracket", 1},
        {"\n]\n", "Mismatch closing brace/bracket", 2},
        {"{a = \"x\\ny\"\n b = 'c' }\n", "Unexpected character", 2},
        {"{a\n=\n1\nb\n=\n?}\n", "Unexpected character", 6},
        {"[a = 1]\n", "Unexpected character", 1},
        {"{a b = 1}\n", "Unexpected character", 1},
        {"{} \n 1\n", "Unexpected character", 2},
        {"{} []\n", "Second root. Only one root allowed", 1},
        {"{a / b}\n", "Invalid comment?", 1},
        {"{a+ = 1}\n", "Unexpected character at the end of name", 1},
        {"[\"a\tb\"]\n", "Control characters not allowed in strings", 1},
        {"[\"\\x\"]\n", "Unrecognized escape sequence", 1},
        {"[\"\\u12g4\"]\n", "Bad unicode codepoint", 1},
        {"[truth]\n", "Unknown identifier", 1},
        {"{a = {b = 1}", "Not all objects/arrays have been properly closed", 1},
        {"{a = [1 2]\n\n", "Not all objects/arrays have been properly closed", 2},
    };
    for (const auto& test : cases)
    {
        sDocument document(test.text);
        EXPECT_FALSE(document.root) << test.text;
        EXPECT_STREQ(document.error, test.error) << test.text;
        EXPECT_EQ(document.line, test.line) << test.text;
    }
}

TEST(json, NothingIsNoError)
{
    for (const char* text : {"", "\n", "  // only a comment\n"})
    {
        sDocument document(text);
        EXPECT_FALSE(document.root);
        EXPECT_STREQ(document.error, "");
    }
}

TEST(json, AnswersQuestionsAboutNodesThatDoNotExist)
{
    sDocument document("{speed = 2.9 speed = 7 count = \"12\" far = -1e99 on = true}\n");
    const json_node root = document.root;
    EXPECT_EQ(root.child("speed").toInt(), 2);
    EXPECT_FLOAT_EQ(root.child("speed").toFloat(), 2.9f);
    EXPECT_EQ(root.child("speed").next_sibling("speed").toInt(), 7);
    EXPECT_EQ(root.child("count").toInt(), 12);
    EXPECT_EQ(root.child("far").toInt(), 0);
    EXPECT_TRUE(root.child("on").toBool());
    EXPECT_EQ(root.childCount(), 5);
    EXPECT_STREQ(root.child(3).name(), "far");
    EXPECT_FALSE(root.child(5));
    EXPECT_FALSE(root.child(-1));
    EXPECT_EQ(root.child("wheels").child(0).child("radius").toFloat(), 0.0f);
}

TEST(json, SurvivesDamageOfEveryByte)
{
    const std::string text = "{a = 1 \"b\" : [true null -2.5e1 \"\\u00e9\\n\"] /* c */\n"
                             "d = @\"x\"@, e { f = [[] {}] } // g\n}\n";
    ASSERT_TRUE(sDocument(text).root);
    for (size_t length = 0; length < text.size(); ++length)
        sDocument(text.substr(0, length));
    for (size_t i = 0; i < text.size(); ++i)
        for (const char other : std::string("\0\"\\/*@{}[]=,-t\n\xFF", 16))
        {
            std::string damaged = text;
            damaged[i] = other;
            sDocument document(damaged);
            if (*document.error)
            {
                EXPECT_FALSE(document.root);
                EXPECT_GE(document.line, 1);
                EXPECT_LE(document.line, 5);
            }
        }
}

TEST(json, DepthCostsNoStack)
{
    const std::string open(1'000'000, '['), closed(1'000'000, ']');
    EXPECT_TRUE(sDocument(open + closed).root);
}
