#pragma once

#include <cstring>
#include <string>
#include <string_view>

// Binary data is built in a std::string and read from a std::string_view. Numbers are little-endian and unaligned.

namespace Zelk
{

template <class T>
void appendValue(std::string& bytes, const T& value)
{
    bytes.append(reinterpret_cast<const char*>(&value), sizeof value);
}

/// Moves a value from the front of the bytes that are left to read. False, and nothing moves, when they are too few.
template <class T>
bool takeValue(std::string_view& rest, T& value)
{
    if (rest.size() < sizeof value)
        return false;
    std::memcpy(&value, rest.data(), sizeof value);
    rest.remove_prefix(sizeof value);
    return true;
}

/// The same for that many bytes.
inline bool takeBytes(std::string_view& rest, size_t count, std::string_view& bytes)
{
    if (rest.size() < count)
        return false;
    bytes = rest.substr(0, count);
    rest.remove_prefix(count);
    return true;
}

/// The same for a text that ends with a zero.
inline bool takeText(std::string_view& rest, std::string& text)
{
    const size_t length = rest.find('\0');
    if (length == std::string_view::npos)
        return false;
    text = rest.substr(0, length);
    rest.remove_prefix(length + 1);
    return true;
}

} // namespace Zelk
