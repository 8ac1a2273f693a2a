#pragma once

#include <cstdint>
#include <cstring>
#include <string>
#include <type_traits>

namespace h3dBgfx
{

/// Reads the bytes of a binary file in order and never past their end. After the first thing that isn't there, nothing
/// is: everything reads as zero, and `isValid` answers false.
class DataReader
{
public:
    DataReader(const char* data, int size) : _position(data), _left(uint64_t(size)) {}

    bool isValid() const { return _valid; }
    uint64_t getLeft() const { return _left; }

    /// The next `count` elements of `size` bytes each, or null. Ask before making room for as many as a file claims.
    const char* take(uint64_t count, uint64_t size)
    {
        if (!_valid || (size != 0 && count > _left / size))
        {
            _valid = false;
            return nullptr;
        }
        const char* taken = _position;
        _position += count * size;
        _left -= count * size;
        return taken;
    }

    template <class T>
    T read()
    {
        static_assert(std::is_trivially_copyable_v<T>);
        T value = {};
        if (const char* data = take(1, sizeof(T)))
            std::memcpy(&value, data, sizeof(T)); // files don't align their fields
        return value;
    }

    /// A text in a field of fixed length. It ends with the field when there is no zero.
    std::string readName(uint32_t length)
    {
        const char* data = take(1, length);
        return data ? std::string(data, strnlen(data, length)) : std::string();
    }

private:
    const char* _position;
    uint64_t _left;
    bool _valid = true;
};

} // namespace h3dBgfx
