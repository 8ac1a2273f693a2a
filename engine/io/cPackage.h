#pragma once

#include "engine/io/cFile.h"
#include "engine/io/cLowFile.h"

#include <array>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>

namespace Zelk
{

namespace ePackageMode
{
enum Enum : int
{
    HeaderInMemory = 0, // entries are read from the open file on demand
    FullInMemory = 1,   // the whole file is read once
};
}

/// One archive of many content files (the layout is in packageFormat.h; `tools/pack` writes them). It is opened and
/// indexed by its constructor; a missing or damaged one is simply empty. Main thread only.
class cPackage
{
public:
    cPackage(const char* path, ePackageMode::Enum mode);

    /// False when there is no such entry. Otherwise the file tells by its state whether the entry could be read.
    /// Letter case doesn't matter.
    bool loadFile(cFile& file, const char* path);

    /// Whether the archive is whole and was written with the same text.
    bool verifyMD5Checksum(const char* text);

    const std::string& getPath() const { return mPath; }
    bool isLoaded() const { return mLoaded; }

private:
    struct sFileInfo
    {
        uint64_t offset = 0; // in the archive, or in the directory for an entry that lies there
        uint32_t size = 0;   // as stored
        uint8_t flags = 0;   // package::eEntryFlag
    };

    void moveToMemory();
    void loadHeader();
    void indexDirectory(uint64_t dataOffset, bool aligned);
    bool readEntry(const sFileInfo& entry, cFile& file, const char* path);
    bool readStored(uint64_t offset, uint32_t size, cFile& file);

    std::string mPath;
    std::unique_ptr<cLowFile> mFile;
    cFile mDirectory;                                         // decoded; holds the small entries
    std::unordered_map<std::string_view, sFileInfo> mEntries; // the names lie in the directory
    std::array<uint8_t, 16> mDigest = {};                     // as the header tells it
    bool mLoaded = false;
};

} // namespace Zelk
