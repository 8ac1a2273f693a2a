#include "engine/io/cConfig.h"

#include "engine/core/MD5.h"
#include "engine/core/cLogger.h"
#include "engine/io/bytes.h"
#include "engine/io/cFileManager.h"
#include "engine/io/chunkTag.h"

#include <string_view>

namespace Zelk
{

// The file: magic (u32), save counter (u32), records, digest (32 hexadecimal digits).
// A record: tag (u32), length of the whole record (u32), key and its zero, value.
constexpr uint32_t MAGIC = chunkTag("2CFG");
constexpr uint32_t OLD_MAGIC = chunkTag("ZCFG"); // has no save counter
constexpr uint32_t FLOAT = chunkTag("FLOT");
constexpr uint32_t INT = chunkTag("INTR");
constexpr uint32_t STRING = chunkTag("STRG");
constexpr uint32_t BLOB = chunkTag("BLOB"); // its size (u32), then its bytes

constexpr size_t RECORD_HEADER = 8; // tag and length
constexpr size_t DIGEST_LENGTH = 32;
constexpr const char* DIGEST_SUFFIX = "w7Rq2LxN"; // a file that was written with another one is not ours

namespace
{

void appendRecord(std::string& bytes, uint32_t tag, const std::string& key, std::string_view value)
{
    appendValue(bytes, tag);
    appendValue(bytes, static_cast<uint32_t>(RECORD_HEADER + key.size() + 1 + value.size()));
    bytes.append(key.c_str(), key.size() + 1);
    bytes.append(value);
}

template <class T>
std::string_view bytesOf(const T& value)
{
    return {reinterpret_cast<const char*>(&value), sizeof value};
}

/// The value of a key, or null.
template <class T>
const T* find(const std::unordered_map<std::string, T>& table, const char* key)
{
    const auto found = table.find(key);
    return found == table.end() ? nullptr : &found->second;
}

} // namespace

cConfig::cConfig(const char* fileName, const char* salt) : mSalt(salt), mFileName(fileName)
{
    cSingleton<cConfig>::mSingleton = this;
}

cConfig::~cConfig()
{
    cSingleton<cConfig>::mSingleton = nullptr;
}

bool cConfig::load()
{
    clear();
    cFileManager& files = *cSingleton<cFileManager>::mSingleton;
    const shared_ptr<cFile> first = files.loadPersistentData(mFileName.c_str());
    const shared_ptr<cFile> second = files.loadPersistentData((mFileName + "B").c_str());

    uint32_t firstCounter, secondCounter;
    const bool firstValid = checkFile(first, &firstCounter);
    const bool secondValid = checkFile(second, &secondCounter);
    if ((first->isLoaded() && !firstValid) || (second->isLoaded() && !secondValid))
        cLogger::logInternal(eLogSeverity::AssetError, "A copy of %s is damaged", mFileName.c_str());

    mSecondCopy = !secondValid;
    const bool takesSecond = secondValid && (!firstValid || secondCounter > firstCounter);
    return processFile(takesSecond ? second : first);
}

bool cConfig::save()
{
    std::string bytes;
    appendValue(bytes, MAGIC);
    appendValue(bytes, ++mSaveCounter);
    for (const auto& [key, value] : mFloats)
        appendRecord(bytes, FLOAT, key, bytesOf(value));
    for (const auto& [key, value] : mInts)
        appendRecord(bytes, INT, key, bytesOf(value));
    for (const auto& [key, value] : mStrings)
        appendRecord(bytes, STRING, key, {value.c_str(), value.size() + 1});
    for (const auto& [key, value] : mBlobs)
    {
        std::string sized;
        appendValue(sized, static_cast<uint32_t>(value.size()));
        sized.append(value.begin(), value.end());
        appendRecord(bytes, BLOB, key, sized);
    }
    bytes += digest(bytes.data(), bytes.size());

    // After a failed save the other copy has its turn: it is as old as this one, and may be writable.
    const std::string name = mSecondCopy ? mFileName + "B" : mFileName;
    mSecondCopy = !mSecondCopy;
    return cSingleton<cFileManager>::mSingleton->savePersistentData(name.c_str(), bytes.data(),
                                                                    static_cast<uint32_t>(bytes.size()));
}

void cConfig::clear()
{
    mFloats.clear();
    mInts.clear();
    mStrings.clear();
    mBlobs.clear();
    mSaveCounter = 0;
    mSecondCopy = false;
}

void cConfig::setFloat(const char* key, float value)
{
    mFloats[key] = value;
}

void cConfig::setInt(const char* key, int value)
{
    mInts[key] = value;
}

void cConfig::setString(const char* key, const char* value)
{
    mStrings[key] = value;
}

void cConfig::setBlob(const char* key, const void* data, uint32_t size)
{
    const char* bytes = static_cast<const char*>(data);
    mBlobs[key] = std::vector<char>(bytes, bytes + size);
}

bool cConfig::getFloat(const char* key, float* value) const
{
    const float* found = find(mFloats, key);
    if (found && value)
        *value = *found;
    return found;
}

bool cConfig::getInt(const char* key, int* value) const
{
    const int* found = find(mInts, key);
    if (found && value)
        *value = *found;
    return found;
}

bool cConfig::getString(const char* key, const char** value) const
{
    const std::string* found = find(mStrings, key);
    if (found && value)
        *value = found->c_str();
    return found;
}

bool cConfig::getBlob(const char* key, const void** data, uint32_t* size) const
{
    const std::vector<char>* found = find(mBlobs, key);
    if (found && data)
        *data = found->data();
    if (found && size)
        *size = static_cast<uint32_t>(found->size());
    return found;
}

float cConfig::getFloat(const char* key, float fallback) const
{
    getFloat(key, &fallback);
    return fallback;
}

int cConfig::getInt(const char* key, int fallback) const
{
    getInt(key, &fallback);
    return fallback;
}

void cConfig::removeFloat(const char* key)
{
    mFloats.erase(key);
}

void cConfig::removeInt(const char* key)
{
    mInts.erase(key);
}

void cConfig::removeString(const char* key)
{
    mStrings.erase(key);
}

void cConfig::removeBlob(const char* key)
{
    mBlobs.erase(key);
}

bool cConfig::checkFile(const shared_ptr<cFile>& file, uint32_t* counter) const
{
    uint32_t magic = 0, savedCounter = 0;
    if (file && file->getSize() > DIGEST_LENGTH)
    {
        std::string_view rest(file->getData(), file->getSize() - DIGEST_LENGTH);
        const std::string_view written(rest.data() + rest.size(), DIGEST_LENGTH);
        if (digest(rest.data(), rest.size()) == written && takeValue(rest, magic) && magic == MAGIC)
            takeValue(rest, savedCounter);
    }
    if (counter)
        *counter = savedCounter;
    return magic == MAGIC || magic == OLD_MAGIC;
}

bool cConfig::processFile(const shared_ptr<cFile>& file)
{
    if (!checkFile(file, &mSaveCounter))
        return false;

    std::string_view rest(file->getData(), file->getSize() - DIGEST_LENGTH);
    uint32_t magic, counter;
    if (takeValue(rest, magic) && magic == MAGIC)
        takeValue(rest, counter);

    uint32_t tag, length;
    while (takeValue(rest, tag) && takeValue(rest, length))
    {
        std::string_view record;
        if (length < RECORD_HEADER || !takeBytes(rest, length - RECORD_HEADER, record))
            break; // nothing tells where the next one begins
        processRecord(tag, record);
    }
    return true;
}

void cConfig::processRecord(uint32_t tag, std::string_view record)
{
    std::string key, text;
    if (!takeText(record, key))
        return;

    float number;
    int integer;
    uint32_t size;
    std::string_view blob;
    if (tag == FLOAT && takeValue(record, number))
        mFloats[key] = number;
    else if (tag == INT && takeValue(record, integer))
        mInts[key] = integer;
    else if (tag == STRING && takeText(record, text))
        mStrings[key] = text;
    else if (tag == BLOB && takeValue(record, size) && takeBytes(record, size, blob))
        mBlobs[key].assign(blob.begin(), blob.end());
}

std::string cConfig::digest(const void* data, size_t size) const
{
    return MD5()
        .update(mSalt.data(), mSalt.size())
        .update(data, size)
        .update(DIGEST_SUFFIX, std::strlen(DIGEST_SUFFIX))
        .finalize()
        .hexdigest();
}

} // namespace Zelk
