#pragma once

#include <cstddef>
#include <cstdint>
#include <utility>

/// Reader of the relaxed JSON in which all of the game's data files are written: names may go without quotes, "="
/// stands for ":", commas are optional, comments are allowed, and @"..."@ holds a text as it is.
///
///     block_allocator arena(1024);
///     int line;
///     const char* error;
///     json_node root = json_parse(text, length, nullptr, &error, &line, arena);
///     for (json_node car : root.child("vehicles"))
///         load(car.child("name").text(), car.child("price").toInt());
///
/// The parser works inside the given buffer and rewrites it; the tree points into buffer and arena.

/// Arena that owns the nodes of parsed documents. Everything is freed at once.
class block_allocator
{
public:
    explicit block_allocator(size_t blockSize) : mBlockSize(blockSize) {}
    ~block_allocator() { _free(); }
    block_allocator(const block_allocator&) = delete;
    block_allocator& operator=(const block_allocator&) = delete;

    void* _malloc(size_t size);
    void _free();
    void swap(block_allocator& other);

private:
    struct sBlock;
    sBlock* mBlocks = nullptr; // newest first
    size_t mBlockSize;         // of a new block, its own bookkeeping included
};

enum eJsonType : uint32_t
{
    JSON_NULL,
    JSON_OBJECT,
    JSON_ARRAY,
    JSON_STRING,
    JSON_INT,
    JSON_FLOAT,
    JSON_BOOL,
};

struct json_value
{
    json_value* parent;
    json_value* next_sibling;
    json_value* first_child;
    json_value* last_child;
    char* name;  // null for array elements and the root
    char* value; // null for objects and arrays
    eJsonType type;
};

/// Handle of a node, passed by value. Without a node every question has a neutral answer, so lookups chain freely.
class json_node
{
public:
    json_node() = default;
    json_node(json_value* value) : mValue(value) {}

    explicit operator bool() const { return mValue; }
    bool operator==(const json_node&) const = default;

    const char* name() const { return mValue && mValue->name ? mValue->name : ""; }
    eJsonType type() const { return mValue ? mValue->type : JSON_NULL; }
    bool isObject() const { return type() == JSON_OBJECT; }
    bool isArray() const { return type() == JSON_ARRAY; }

    json_node first_child() const { return mValue ? mValue->first_child : nullptr; }
    json_node next_sibling() const { return mValue ? mValue->next_sibling : nullptr; }

    /// By position; walk a list with `for` instead, since this counts from the front each time.
    json_node child(int index) const;
    json_node child(const char* name) const;        // the first of that name
    json_node next_sibling(const char* name) const; // the next of that name
    int childCount() const;

    const char* text() const { return mValue && mValue->value ? mValue->value : ""; }
    int toInt() const;     // a float is cut towards zero; 0 for other types
    float toFloat() const; // 0 for other types
    bool toBool() const;   // whether the text begins with "true"

    class iterator
    {
    public:
        explicit iterator(json_value* value) : mValue(value) {}
        json_node operator*() const { return mValue; }
        iterator& operator++()
        {
            mValue = mValue->next_sibling;
            return *this;
        }
        bool operator==(const iterator&) const = default;

    private:
        json_value* mValue;
    };
    iterator begin() const { return iterator(mValue ? mValue->first_child : nullptr); }
    iterator end() const { return iterator(nullptr); }

private:
    json_value* mValue = nullptr;
};

/// Parses a document. No node means an empty document or an error; only an error fills the out parameters, which may
/// all be null. The last byte of the buffer becomes the terminating zero: it must be a line break or the closing brace.
json_node json_parse(char* buffer, uint32_t length, char** errorPosition, const char** errorText, int* errorLine,
                     block_allocator& arena);
json_node json_parse(char* text, char** errorPosition, const char** errorText, int* errorLine, block_allocator& arena);

json_value* json_alloc(block_allocator& arena);
void json_append(json_value* parent, json_value* child);
