#pragma once

#include "engine/core/cSingleton.h"
#include "engine/io/cFile.h"

#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace Zelk
{

/// The game's settings and saved data: named floats, integers, texts and blobs, kept as one file with a digest. Saves
/// take turns between two copies, so a save that is cut off never costs more than itself.
class cConfig
{
public:
    cConfig(const char* fileName, const char* salt);
    ~cConfig();

    bool load(); // the newer valid copy; false when there is none
    bool save();
    void clear();

    void setFloat(const char* key, float value);
    void setInt(const char* key, int value);
    void setString(const char* key, const char* value);
    void setBlob(const char* key, const void* data, uint32_t size);

    // These answer whether the key exists, and leave the out value alone when it does not.
    bool getFloat(const char* key, float* value) const;
    bool getInt(const char* key, int* value) const;
    bool getString(const char* key, const char** value) const;              // valid until the key is set or removed
    bool getBlob(const char* key, const void** data, uint32_t* size) const; // valid until the key is set or removed

    float getFloat(const char* key, float fallback) const;
    int getInt(const char* key, int fallback) const;

    void removeFloat(const char* key);
    void removeInt(const char* key);
    void removeString(const char* key);
    void removeBlob(const char* key);

    /// Whether one copy is whole and genuine, and its save counter.
    bool checkFile(const shared_ptr<cFile>& file, uint32_t* counter) const;
    /// Adds a copy's records to the tables.
    bool processFile(const shared_ptr<cFile>& file);

private:
    void processRecord(uint32_t tag, std::string_view record); // what follows the record's length
    std::string digest(const void* data, size_t size) const;

    std::unordered_map<std::string, float> mFloats;
    std::unordered_map<std::string, int> mInts;
    std::unordered_map<std::string, std::string> mStrings;
    std::unordered_map<std::string, std::vector<char>> mBlobs;
    std::string mSalt;
    std::string mFileName;
    bool mSecondCopy = false; // the next save goes to the file name followed by "B"
    uint32_t mSaveCounter = 0;
};

} // namespace Zelk
