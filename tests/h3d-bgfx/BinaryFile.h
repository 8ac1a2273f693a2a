#pragma once

#include <cstdint>
#include <cstring>
#include <limits>
#include <string>
#include <vector>

/// Builds a binary file field by field, and remembers where it says how much follows.
class BinaryFile
{
public:
    template <class... T>
    BinaryFile& put(T... values)
    {
        (bytes.append(reinterpret_cast<const char*>(&values), sizeof(values)), ...);
        return *this;
    }
    BinaryFile& count(uint32_t value)
    {
        counts.push_back(bytes.size());
        return put(value);
    }
    BinaryFile& name(const std::string& text)
    {
        bytes += text;
        bytes.append(256 - text.size(), '\0');
        return *this;
    }

    /// Every beginning of the file, and the file with each count as high as it can be.
    std::vector<std::string> getBrokenCopies() const
    {
        std::vector<std::string> copies;
        for (size_t size = 1; size < bytes.size(); size++)
            copies.push_back(bytes.substr(0, size));
        for (size_t position : counts)
        {
            copies.push_back(bytes);
            const uint32_t most = std::numeric_limits<uint32_t>::max();
            std::memcpy(&copies.back()[position], &most, sizeof(most));
        }
        return copies;
    }

    std::string bytes;
    std::vector<size_t> counts;
};
