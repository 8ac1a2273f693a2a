/*
 * Opens an archive, unpacks its directory into memory and serves its entries by name. The
 * constructor may first move the archive to memory, then reads the header and indexes the
 * directory, working out where each entry lies. A load looks the name up, then copies the entry
 * from the directory or reads it from the archive, unscrambled and, if needed, decompressed. Reads
 * from the archive share one position in the source, so each sets it first.
 */
#include "engine/io/cPackage.h"

#include "engine/core/MD5.h"
#include "engine/core/cLogger.h"
#include "engine/io/bytes.h"
#include "engine/io/packageFormat.h"

#include <brotli/decode.h>

namespace Zelk
{

constexpr uint32_t LARGE_FILE = 16 << 20;   // bytes; more is most likely a mistake, and is reported
constexpr uint32_t LARGEST_FILE = 64 << 20; // bytes; more is refused, since a few hundred can claim gigabytes

namespace
{

/// Decodes a block of raw size and Brotli stream. The stream must give exactly what the size promises.
bool decompress(const cFile& packed, cFile& file, const char* name)
{
    std::string_view stream(packed.getData(), packed.getSize());
    uint32_t rawSize;
    if (!takeValue(stream, rawSize))
        return false;
    // This limit only logs: 20 MiB is reported and still decoded, while 70 MiB is reported and
    // then refused below.
    if (rawSize > LARGE_FILE)
        cLogger::logInternal(eLogSeverity::AssetError, "Invalid decompressed size %s", name);
    if (rawSize > LARGEST_FILE || !file.allocate(rawSize))
        return false;
    // Goes in as the room in the buffer and comes out as the bytes written. A stream that is too
    // long fails in the decoder, one that is too short in the comparison.
    size_t decoded = rawSize;
    const BrotliDecoderResult result =
        BrotliDecoderDecompress(stream.size(), reinterpret_cast<const uint8_t*>(stream.data()), &decoded,
                                reinterpret_cast<uint8_t*>(file.getData()));
    return result == BROTLI_DECODER_RESULT_SUCCESS && decoded == rawSize;
}

} // namespace

cPackage::cPackage(const char* path, ePackageMode::Enum mode) : mPath(path), mFile(std::make_unique<cLowFile>(path))
{
    if (mFile->IsValid())
    {
        if (mode == ePackageMode::FullInMemory)
            moveToMemory();
        loadHeader();
    }
    // Set even when the archive did not open or its header was refused; the index is then empty,
    // and every lookup misses.
    mLoaded = true;
}

void cPackage::moveToMemory()
{
    const auto size = static_cast<size_t>(mFile->GetSize());
    void* block = std::malloc(size);
    if (block && mFile->Read(block, size))
    {
        // The new source owns the block, and replacing the old one closes the archive.
        mFile = std::make_unique<cLowFile>(block, size);
        return;
    }
    std::free(block);
    cLogger::logInternal(eLogSeverity::CodeError, "ePackageMode::FullInMemory failed falling back to HeaderInMemory");
}

void cPackage::loadHeader()
{
    package::sHeader header;
    // A move to memory that failed may have read a part already.
    mFile->Seek(0);
    if (!mFile->Read(&header, sizeof header) || std::memcmp(header.magic, package::MAGIC, sizeof header.magic) != 0)
    {
        cLogger::logInternal(eLogSeverity::AssetError, "%s is no package", mPath.c_str());
        return;
    }
    if (header.version != package::VERSION)
    {
        cLogger::logInternal(eLogSeverity::AssetError, "unsupported zpk version: %d", header.version);
        return;
    }
    std::copy(std::begin(header.digest), std::end(header.digest), mDigest.begin());

    // The size is stored masked. A wrong one is caught by the bounds check in readStored, before
    // memory is taken.
    const uint32_t directorySize = header.directorySize ^ package::MASK;
    cFile packed;
    if (!readStored(sizeof header, directorySize, packed) || !decompress(packed, mDirectory, mPath.c_str()))
    {
        cLogger::logInternal(eLogSeverity::AssetError, "The directory of %s is damaged", mPath.c_str());
        return;
    }
    indexDirectory(sizeof header + uint64_t(directorySize), header.flags & package::AlignedData);
}

// Entries in the archive lie one after another from dataOffset. Without alignment, sizes 100 and
// 50 from offset 1000 on give 1000 and 1100, and the next entry starts at 1150. Entries inside the
// directory do not move that count. Those indexed before a damaged one stay usable.
void cPackage::indexDirectory(uint64_t dataOffset, bool aligned)
{
    // Sizes alone tell where an entry lies, so a damaged one ends the walk.
    std::string_view rest(mDirectory.getData(), mDirectory.getSize());
    int32_t count = 0;
    takeValue(rest, count);
    for (; count > 0; --count)
    {
        uint32_t nameLength;
        std::string_view name, content;
        sFileInfo entry;
        if (!takeValue(rest, nameLength) || !takeBytes(rest, nameLength, name) || !takeValue(rest, entry.size) ||
            !takeValue(rest, entry.flags))
            return;
        if (entry.flags & package::EntryInDirectory)
        {
            if (!takeBytes(rest, entry.size, content))
                return;
            // Counts from the start of the unpacked directory, not of the archive, so readEntry
            // must look at the flag before it uses an offset.
            entry.offset = static_cast<uint64_t>(content.data() - mDirectory.getData());
        }
        else
        {
            if (aligned)
                dataOffset += package::padding(dataOffset);
            entry.offset = dataOffset;
            dataOffset += entry.size;
        }
        mEntries[name] = entry;
    }
}

bool cPackage::loadFile(cFile& file, const char* path)
{
    const auto found = mEntries.find(package::entryName(path));
    if (found == mEntries.end())
        return false;
    // A failed read may already have allocated a block, which setLoaded then drops. The answer is
    // still true, because the name was found.
    file.setLoaded(readEntry(found->second, file, path));
    return true;
}

bool cPackage::readEntry(const sFileInfo& entry, cFile& file, const char* path)
{
    // This flag comes first: such content was unscrambled and decompressed together with the
    // directory, so a plain copy is enough.
    if (entry.flags & package::EntryInDirectory)
    {
        char* data = file.allocate(entry.size);
        return data && std::memcpy(data, mDirectory.getData() + entry.offset, entry.size);
    }
    if (!(entry.flags & package::EntryCompressed))
        return readStored(entry.offset, entry.size, file);

    cFile packed;
    return readStored(entry.offset, entry.size, packed) && decompress(packed, file, path);
}

/// Reads a scrambled block of the archive.
bool cPackage::readStored(uint64_t offset, uint32_t size, cFile& file)
{
    const auto archiveSize = static_cast<uint64_t>(mFile->GetSize());
    // Subtracting keeps the check from overflowing: in an archive of 1000 bytes, offset 900 leaves
    // 100, so a size of 200 is refused.
    if (offset > archiveSize || size > archiveSize - offset || !file.allocate(size))
        return false;
    mFile->Seek(static_cast<int64_t>(offset));
    if (!mFile->Read(file.getData(), size))
        return false;
    package::obfuscate(file.getData(), size);
    return true;
}

// Digests the text, which must not be null, and then the archive's bytes as they are stored, still
// scrambled. They go through in blocks, so 40000 bytes take reads of 16384, 16384 and 7232. The
// result must equal the digest that loadHeader kept.
bool cPackage::verifyMD5Checksum(const char* text)
{
    MD5 digest;
    digest.update(text, std::strlen(text));

    char block[16384];
    int64_t left = mFile->GetSize() - static_cast<int64_t>(package::DIGESTED_FROM);
    mFile->Seek(package::DIGESTED_FROM);
    while (left > 0)
    {
        const auto size = static_cast<size_t>(std::min<int64_t>(left, sizeof block));
        if (!mFile->Read(block, size))
            return false;
        digest.update(block, size);
        left -= static_cast<int64_t>(size);
    }
    return digest.finalize().digest() == mDigest;
}

} // namespace Zelk
