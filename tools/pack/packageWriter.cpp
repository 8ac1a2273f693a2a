#include "tools/pack/packageWriter.h"

#include "engine/core/MD5.h"
#include "engine/io/bytes.h"

#include <brotli/encode.h>

#include <cstring>

using namespace Zelk;

constexpr int QUALITY = 6; // the next one takes twice as long and gains half a percent

namespace
{

void align(std::string& bytes, uint32_t packageFlags)
{
    if (packageFlags & package::AlignedData)
        bytes.append(package::padding(bytes.size()), '\0');
}

void appendScrambled(std::string& bytes, std::string block)
{
    package::obfuscate(block.data(), block.size());
    bytes += block;
}

} // namespace

std::string compress(const std::string& content)
{
    size_t size = BrotliEncoderMaxCompressedSize(content.size());
    std::string stream(size, '\0');
    BrotliEncoderCompress(QUALITY, BROTLI_DEFAULT_WINDOW, BROTLI_MODE_GENERIC, content.size(),
                          reinterpret_cast<const uint8_t*>(content.data()), &size,
                          reinterpret_cast<uint8_t*>(stream.data()));
    stream.resize(size);

    std::string block;
    appendValue(block, static_cast<uint32_t>(content.size()));
    return block + stream;
}

std::string writePackage(const std::vector<sPackageEntry>& entries, uint32_t packageFlags)
{
    std::string directory, data;
    appendValue(directory, static_cast<int32_t>(entries.size()));
    for (const sPackageEntry& entry : entries)
    {
        appendValue(directory, static_cast<int32_t>(entry.name.size()));
        directory += entry.name;
        appendValue(directory, static_cast<uint32_t>(entry.stored.size()));
        appendValue(directory, entry.flags);
        if (entry.flags & package::EntryInDirectory)
            directory += entry.stored;
        else
        {
            appendScrambled(data, entry.stored);
            align(data, packageFlags); // the data begins aligned, so this holds for the file, too
        }
    }
    const std::string packedDirectory = compress(directory);

    package::sHeader header = {};
    std::memcpy(header.magic, package::MAGIC, sizeof header.magic);
    header.version = package::VERSION;
    header.flags = packageFlags;
    header.directorySize = static_cast<uint32_t>(packedDirectory.size()) ^ package::MASK;

    std::string bytes;
    appendValue(bytes, header);
    appendScrambled(bytes, packedDirectory);
    align(bytes, packageFlags);
    bytes += data;

    MD5 digest;
    digest.update(package::DIGEST_TEXT, std::strlen(package::DIGEST_TEXT));
    digest.update(bytes.data() + package::DIGESTED_FROM, bytes.size() - package::DIGESTED_FROM).finalize();
    std::memcpy(bytes.data() + offsetof(package::sHeader, digest), digest.digest().data(), sizeof header.digest);
    return bytes;
}
