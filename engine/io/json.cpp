/*
 * Turns relaxed JSON text into a tree of nodes and answers questions about it. json_parse puts a
 * zero at the end of the buffer and runs cJsonParser, whose loop takes one token after another; a
 * reader links a node below the innermost open container or keeps a name for the next value. Names
 * and most values are cut out in place with zeros, so the buffer must live as long as the tree,
 * and so must the arena that holds the nodes. The first error ends the parse.
 */
#include "engine/io/json.h"

#include <algorithm>
#include <bit>
#include <cstdlib>
#include <cstring>
#include <limits>
#include <new>

struct block_allocator::sBlock
{
    sBlock* next;
    size_t capacity; // the bookkeeping included
    size_t used;     // the bookkeeping included
};

void* block_allocator::_malloc(size_t size)
{
    // Rounds up to the node's alignment, so that the next piece starts aligned too: with an
    // alignment of 8, a size of 13 becomes 20 & ~7 = 16.
    size = (size + alignof(json_value) - 1) & ~(alignof(json_value) - 1);
    if (!mBlocks || mBlocks->capacity - mBlocks->used < size)
    {
        // A request too big for a usual block gets a block of its own size. Only the newest block
        // is ever looked at, so the rest of the one before stays unused.
        const size_t capacity = std::max(mBlockSize, sizeof(sBlock) + size);
        mBlocks = new (::operator new(capacity)) sBlock{mBlocks, capacity, sizeof(sBlock)};
    }
    void* result = reinterpret_cast<char*>(mBlocks) + mBlocks->used;
    mBlocks->used += size;
    return result;
}

// Every node from this arena is dead afterwards. The block size becomes zero, so a later block is
// just big enough for the request that caused it.
void block_allocator::_free()
{
    while (mBlocks)
        ::operator delete(std::exchange(mBlocks, mBlocks->next));
    mBlockSize = 0;
}

void block_allocator::swap(block_allocator& other)
{
    std::swap(mBlocks, other.mBlocks);
    std::swap(mBlockSize, other.mBlockSize);
}

json_node json_node::child(int index) const
{
    if (index < 0)
        return nullptr;
    json_node node = first_child();
    while (node && index-- > 0)
        node = node.next_sibling();
    return node;
}

json_node json_node::child(const char* name) const
{
    // The search by name in next_sibling starts behind its node, so the first child has to be
    // compared here.
    const json_node first = first_child();
    return !first || std::strcmp(first.name(), name) == 0 ? first : first.next_sibling(name);
}

json_node json_node::next_sibling(const char* name) const
{
    json_node node = next_sibling();
    while (node && std::strcmp(node.name(), name) != 0)
        node = node.next_sibling();
    return node;
}

int json_node::childCount() const
{
    int count = 0;
    for ([[maybe_unused]] json_node node : *this)
        ++count;
    return count;
}

int json_node::toInt() const
{
    if (type() == JSON_STRING || type() == JSON_INT)
        return std::atoi(text());
    if (type() != JSON_FLOAT)
        return 0;
    const double value = std::atof(text());
    using tLimits = std::numeric_limits<int>;
    // Cutting towards zero leaves room for almost one more on either side: 2147483647.5 still
    // gives 2147483647. For 3e9 the cast would be undefined, so the answer is 0.
    return value > tLimits::min() - 1.0 && value < tLimits::max() + 1.0 ? static_cast<int>(value) : 0;
}

float json_node::toFloat() const
{
    const bool numeric = type() == JSON_STRING || type() == JSON_INT || type() == JSON_FLOAT;
    return numeric ? static_cast<float>(std::atof(text())) : 0.0f;
}

bool json_node::toBool() const
{
    return std::strncmp(text(), "true", 4) == 0;
}

namespace
{

bool isSpace(char c)
{
    return c == ' ' || c == '\t' || c == '\n' || c == '\r';
}

char* skipSpace(char* p)
{
    while (isSpace(*p))
        ++p;
    return p;
}

bool isDigit(char c)
{
    return c >= '0' && c <= '9';
}

bool isLetter(char c)
{
    return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || c == '_';
}

/// The first character from `p` on that ends or interrupts a quoted string: a quote, a backslash or a control
/// character. Strings are most of a document, so it looks at eight characters at once.
char* skipPlain(char* p, const char* end)
{
    constexpr uint64_t ONES = 0x0101010101010101, HIGH_BITS = ONES << 7;
    // Marks the high bit of each byte below the limit; ~word leaves out bytes from 0x80 on, such
    // as those of UTF-8. A borrow can set a wrong mark only above a real one, so the lowest mark
    // is right.
    const auto findBelow = [](uint64_t word, uint64_t limit) { return (word - ONES * limit) & ~word & HIGH_BITS; };
    while (end - p >= 8)
    {
        uint64_t word;
        std::memcpy(&word, p, sizeof word);
        // XOR turns the wanted character into zero, the only value below 1. The first character
        // lies in the lowest byte: in `abc"defg` the lowest mark is bit 31, and 31 / 8 gives
        // position 3.
        const uint64_t stops =
            findBelow(word, ' ') | findBelow(word ^ ONES * '"', 1) | findBelow(word ^ ONES * '\\', 1);
        if (stops)
            return p + std::countr_zero(stops) / 8;
        p += 8;
    }
    // Fewer than eight characters are left. The terminating zero is below a space, so it ends this
    // loop too.
    while (static_cast<unsigned char>(*p) >= ' ' && *p != '"' && *p != '\\')
        ++p;
    return p;
}

/// One pass over a document whose text ends with a zero. Each read function takes the position of its token and
/// answers the position behind it, or null after an error.
class cJsonParser
{
public:
    cJsonParser(char* text, char* end, char lastByte, block_allocator& arena)
        : mText(text), mEnd(end), mLastByte(lastByte), mArena(arena)
    {}

    json_value* parse();

    const char* getError() const { return mError; }
    char* getErrorPosition() const { return mErrorPosition; }
    int getErrorLine() const { return 1 + static_cast<int>(std::count(mText, mErrorPosition, '\n')) + mErasedLines; }

private:
    char* readToken(char* p);
    char* skipComment(char* p);
    char* open(char* p, eJsonType type);
    char* close(char* p, char bracket);
    char* readName(char* p);
    char* readString(char* p);
    char* readEscape(char* p, char*& out);
    char* readCodepoint(char* p, char*& out);
    char* readVerbatim(char* p);
    char* readNumber(char* p);
    char* readLiteral(char* p);

    json_value* append(eJsonType type, char* value);
    void takeString(char* text);
    bool isInObject() const { return mOpen->type == JSON_OBJECT; }
    char* fail(char* position, const char* message);

    char* mText;
    char* mEnd;
    char mLastByte; // what stood where the text ends now
    block_allocator& mArena;

    json_value* mRoot = nullptr;
    json_value* mOpen = nullptr; // the innermost container that is not closed yet
    char* mName = nullptr;       // waits for its value
    bool mExpectsName = false;   // a bare word here is a name, and a number an error

    const char* mError = nullptr;
    char* mErrorPosition = nullptr;
    int mErasedLines = 0; // line feeds of the text that became zeros, less the unescaped ones that it never had
};

json_value* cJsonParser::parse()
{
    char* p = skipSpace(mText);
    // In `{a:1}` without a line break, the zero stands where the brace was. The loop then ends
    // with the root still open, and mLastByte has to close it.
    while (*p)
    {
        p = readToken(p);
        if (!p)
            return nullptr;
        p = skipSpace(p);
    }

    // A file may end with the very bracket that closes its root.
    if (p == mEnd && mOpen && !mOpen->parent && mLastByte == (isInObject() ? '}' : ']'))
        mOpen = nullptr;
    if (mOpen)
    {
        fail(p, "Not all objects/arrays have been properly closed");
        return nullptr;
    }
    return mRoot;
}

// Comments, brackets and a lone @ are taken even outside the root. Everything else needs an open
// container, so the root is an object or an array.
char* cJsonParser::readToken(char* p)
{
    switch (*p)
    {
    case '/': return skipComment(p);
    case '{': return open(p, JSON_OBJECT);
    case '[': return open(p, JSON_ARRAY);
    case '}':
    case ']': return close(p, *p);
    case '@':
        if (p[1] != '"')
            return p + 1;
        break;
    }
    if (!mOpen)
        return fail(p, "Unexpected character");

    switch (*p)
    {
    // Values and closing brackets set mExpectsName as well, which is why commas may be left out.
    case ',': mExpectsName = isInObject(); return p + 1;
    case ':':
    case '=': return isInObject() ? p + 1 : fail(p, "Unexpected character");
    case '"': return readString(p);
    case '@': return readVerbatim(p);
    }
    if (*p == '-' || isDigit(*p))
        return readNumber(p);
    if (!isLetter(*p))
        return fail(p, "Unexpected character");
    return mExpectsName ? readName(p) : readLiteral(p);
}

char* cJsonParser::skipComment(char* p)
{
    if (p[1] == '/')
        return p + std::strcspn(p, "\n\r");
    if (p[1] != '*')
        return fail(p, "Invalid comment?");
    char* end = std::strstr(p + 2, "*/");
    return end ? end + 2 : p + std::strlen(p);
}

char* cJsonParser::open(char* p, eJsonType type)
{
    if (!mOpen && mRoot)
        return fail(p, "Second root. Only one root allowed");
    // append still sees the outer container in mOpen and links the new node there. It also sets
    // mExpectsName for that container, so the next line must set it again for the new one.
    mOpen = append(type, nullptr);
    mExpectsName = isInObject();
    return p + 1;
}

// The bracket comes as a parameter because readNumber may already have put a zero in its place.
char* cJsonParser::close(char* p, char bracket)
{
    if (!mOpen || bracket != (isInObject() ? '}' : ']'))
        return fail(p, "Mismatch closing brace/bracket");
    mOpen = mOpen->parent;
    // A name that still waits found no value here; it must not pass to the parent's next member.
    mName = nullptr;
    mExpectsName = mOpen && isInObject();
    return p + 1;
}

char* cJsonParser::readName(char* p)
{
    mName = p;
    mExpectsName = false;
    while (isLetter(*p) || isDigit(*p))
        ++p;
    if (!isSpace(*p) && *p != ':' && *p != '=')
        return fail(p, "Unexpected character at the end of name");
    // The zero takes the place of the separator: `speed=5` becomes `speed`, a zero and `5`. If
    // that was a line feed, getErrorLine can't find it any more, so it is counted here.
    mErasedLines += *p == '\n';
    *p = 0;
    return p + 1;
}

char* cJsonParser::readString(char* p)
{
    char* const text = ++p;
    char* out = text; // falls behind with the first escape
    for (;;)
    {
        char* const stop = skipPlain(p, mEnd);
        const auto length = static_cast<size_t>(stop - p);
        // An escape is longer than what it stands for, so `out` never overtakes `p`, but the two
        // ranges may overlap. Before the first escape nothing has to move.
        if (out != p)
            std::memmove(out, p, length);
        out += length;
        p = stop;
        if (*p != '\\')
            break;
        p = readEscape(p, out);
        if (!p)
            return nullptr;
    }
    if (*p && *p != '"')
        return fail(p, "Control characters not allowed in strings");

    char* const next = *p ? p + 1 : p;
    *out = 0;
    takeString(text);
    return next;
}

char* cJsonParser::readEscape(char* p, char*& out)
{
    char meaning;
    switch (p[1])
    {
    case '"':
    case '/':
    case '\\': meaning = p[1]; break;
    case 'b': meaning = '\b'; break;
    case 'f': meaning = '\f'; break;
    case 'n': meaning = '\n'; break;
    case 'r': meaning = '\r'; break;
    case 't': meaning = '\t'; break;
    case 'u': return readCodepoint(p, out);
    default: return fail(p, "Unrecognized escape sequence");
    }
    // The buffer now holds a line feed that didn't end a line of the document, so getErrorLine
    // must not count it.
    mErasedLines -= meaning == '\n';
    *out++ = meaning;
    return p + 2;
}

char* cJsonParser::readCodepoint(char* p, char*& out)
{
    unsigned code = 0;
    for (int i = 2; i < 6; ++i)
    {
        // The terminating zero is no hex digit, so an escape that is cut off fails here before
        // anything behind the buffer is read.
        const char c = p[i];
        const char lower = static_cast<char>(c | 0x20);
        if (isDigit(c))
            code = code * 16 + static_cast<unsigned>(c - '0');
        else if (lower >= 'a' && lower <= 'f')
            code = code * 16 + static_cast<unsigned>(lower - 'a' + 10);
        else
            return fail(p, "Bad unicode codepoint");
    }
    if (code < 0x80)
        *out++ = static_cast<char>(code);
    else if (code < 0x800)
    {
        *out++ = static_cast<char>(0xC0 | code >> 6);
        *out++ = static_cast<char>(0x80 | (code & 0x3F));
    }
    else
    {
        *out++ = static_cast<char>(0xE0 | code >> 12);
        *out++ = static_cast<char>(0x80 | (code >> 6 & 0x3F));
        *out++ = static_cast<char>(0x80 | (code & 0x3F));
    }
    mErasedLines -= code == '\n';
    return p + 6;
}

char* cJsonParser::readVerbatim(char* p)
{
    char* const text = p + 2;
    char* const end = std::strstr(text, "\"@");
    takeString(text);
    if (!end)
        return text + std::strlen(text);
    *end = 0;
    return end + 2;
}

char* cJsonParser::readNumber(char* p)
{
    if (mExpectsName)
        return fail(p, "int/float value cannot be a 'name' inside an object");

    char* const text = p;
    eJsonType type = JSON_INT;
    for (; *p && !isSpace(*p) && *p != ',' && *p != ']' && *p != '}'; ++p)
        if (*p == '.' || *p == 'e' || *p == 'E')
            type = JSON_FLOAT;
    append(type, text);
    if (!*p)
        return p;

    // The number's terminating zero overwrites the character behind it, so that character is dealt
    // with here: the bracket of `[1]` goes straight to close(). A comma can vanish, since append
    // has set mExpectsName already.
    const char ending = *p;
    *p = 0;
    mErasedLines += ending == '\n';
    return ending == ']' || ending == '}' ? close(p, ending) : p + 1;
}

char* cJsonParser::readLiteral(char* p)
{
    // The nodes share these texts, so that the character behind the word needn't make room for a terminating zero.
    static char yes[] = "true", no[] = "false", nothing[] = "null";
    constexpr struct
    {
        char* text;
        size_t length;
        eJsonType type;
    } LITERALS[] = {{yes, 4, JSON_BOOL}, {no, 5, JSON_BOOL}, {nothing, 4, JSON_NULL}};

    for (const auto& literal : LITERALS)
    {
        // The word must end here, so `trueish` is no literal.
        const char* behind = p + literal.length;
        if (std::strncmp(p, literal.text, literal.length) == 0 && !isLetter(*behind) && !isDigit(*behind))
        {
            append(literal.type, literal.text);
            return p + literal.length;
        }
    }
    const bool resemblesLiteral = *p == 't' || *p == 'f' || *p == 'n';
    return fail(p, resemblesLiteral ? "Unknown identifier" : "Unexpected character");
}

json_value* cJsonParser::append(eJsonType type, char* value)
{
    json_value* node = json_alloc(mArena);
    node->type = type;
    node->value = value;
    // Taking the name clears it, so that it goes to one node only. In an array no name waits, and
    // the element gets null.
    node->name = std::exchange(mName, nullptr);
    if (mOpen)
    {
        json_append(mOpen, node);
        mExpectsName = isInObject();
    }
    else
        mRoot = node;
    return node;
}

/// In an object a string is the next member's name, unless one waits already.
void cJsonParser::takeString(char* text)
{
    if (!isInObject() || mName)
        append(JSON_STRING, text);
    else
    {
        mName = text;
        mExpectsName = false;
    }
}

char* cJsonParser::fail(char* position, const char* message)
{
    mError = message;
    mErrorPosition = position;
    return nullptr;
}

} // namespace

json_node json_parse(char* buffer, uint32_t length, char** errorPosition, const char** errorText, int* errorLine,
                     block_allocator& arena)
{
    if (length == 0)
        return nullptr;
    // The old last byte goes to the parser as the zero replaces it, because it may have been the
    // root's closing bracket.
    char* const end = buffer + length - 1;
    cJsonParser parser(buffer, end, std::exchange(*end, 0), arena);
    json_value* root = parser.parse();
    if (parser.getError())
    {
        if (errorPosition)
            *errorPosition = parser.getErrorPosition();
        if (errorText)
            *errorText = parser.getError();
        if (errorLine)
            *errorLine = parser.getErrorLine();
    }
    return root;
}

json_node json_parse(char* text, char** errorPosition, const char** errorText, int* errorLine, block_allocator& arena)
{
    // With the terminating zero as last byte the whole text is read.
    return json_parse(text, static_cast<uint32_t>(std::strlen(text) + 1), errorPosition, errorText, errorLine, arena);
}

json_value* json_alloc(block_allocator& arena)
{
    // The value-initialization sets all links to null and the type to JSON_NULL; json_append
    // relies on the null links.
    return new (arena._malloc(sizeof(json_value))) json_value();
}

// The child must not be in a list yet, since its own next_sibling stays as it is. Thanks to
// last_child, appending takes the same time however long the list is.
void json_append(json_value* parent, json_value* child)
{
    child->parent = parent;
    if (parent->last_child)
        parent->last_child->next_sibling = child;
    else
        parent->first_child = child;
    parent->last_child = child;
}
