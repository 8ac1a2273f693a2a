#pragma once

#include <cmath>
#include <cstdint>
#include <cstring>
#include <span>
#include <string>

namespace Engine
{

/// Reads an effect file from front to back and never past its end. After the first thing that isn't there or makes no
/// sense, nothing is: everything reads as zero or empty, and `isValid` answers false.
class CArchive
{
public:
    explicit CArchive(std::span<const uint8_t> data) : mData(data) {}

    bool isValid() const { return mValid; }
    bool isAtEnd() const { return mData.empty(); }
    void reject()
    {
        mValid = false;
        mData = {};
    }

    int readInt() { return read<int32_t>(); }
    bool readFlag() { return readInt() != 0; }
    float readFloat()
    {
        constexpr float MOST = 1e9f; // more makes no sense, and would soon be infinite
        const float value = read<float>();
        if (std::abs(value) < MOST)
            return value;
        reject();
        return 0.0f;
    }

    /// How many records follow. Each takes at least so many bytes, which keeps a broken count from asking for memory.
    int readCount(size_t recordSize)
    {
        const int count = readInt();
        if (count >= 0 && size_t(count) <= mData.size() / recordSize)
            return count;
        reject();
        return 0;
    }

    std::string readString()
    {
        uint32_t length = read<uint8_t>();
        if (length == 0xFF)
            length = read<uint16_t>();
        if (length >= 0xFFFE)
            length = read<uint32_t>();
        const std::span<const uint8_t> text = take(length);
        return {text.begin(), text.end()};
    }

    std::span<const uint8_t> readBlob() { return take(size_t(readCount(1))); }

    void skipBytes(size_t count) { take(count); }
    void skipValues(size_t count) { take(count * 4); }

    int version = 0; // of the file; some records depend on it

private:
    std::span<const uint8_t> take(size_t count)
    {
        if (count > mData.size())
            reject();
        const std::span<const uint8_t> taken = mData.first(mValid ? count : 0);
        mData = mData.subspan(taken.size());
        return taken;
    }

    template <class T>
    T read()
    {
        T value = {};
        const std::span<const uint8_t> bytes = take(sizeof(T));
        if (!bytes.empty())
            std::memcpy(&value, bytes.data(), sizeof(T)); // files don't align their fields
        return value;
    }

    std::span<const uint8_t> mData; // what is left
    bool mValid = true;
};

} // namespace Engine
