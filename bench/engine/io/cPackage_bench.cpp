/*
 * Writes a package of generated entries to a temporary file, then measures opening it and loading
 * every entry by name, once for each of two modes. The reference takes the same stored entries
 * straight from memory and only decompresses or copies them. Both share one list of entries, which
 * is made at its first use, before either clock runs.
 */
#include "engine/io/cPackage.h"

#include "tools/pack/packageWriter.h"

#include <benchmark/benchmark.h>
#include <brotli/decode.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <random>

// A package of 5,000 entries and 64 MB, opened and read whole: three quarters are compressed texts, the rest is noise
// like that of images and sounds. The reference decodes and copies the same blocks from memory.

using namespace Zelk;

constexpr size_t ENTRY_COUNT = 5000;
// 67,108,864 / 5,000, rounded down to 13,421 bytes.
constexpr size_t ENTRY_SIZE = (64 << 20) / ENTRY_COUNT;

static const std::vector<sPackageEntry>& getEntries()
{
    static const std::vector<sPackageEntry> entries = [] {
        // The fixed seed gives the same contents in each run of the program.
        std::mt19937 random(1);
        std::vector<sPackageEntry> made;
        for (size_t i = 0; i < ENTRY_COUNT; ++i)
        {
            const bool isText = i % 4 != 0;
            std::string content;
            // Texts grow by whole lines of at most 17 bytes, so they can end up to 16 bytes above
            // ENTRY_SIZE.
            while (content.size() < ENTRY_SIZE)
                if (isText)
                    content += "position = " + std::to_string(random() % 100000) + "\n";
                else
                    content += static_cast<char>(random());
            const std::string name = "folder/entry_" + std::to_string(i);
            made.push_back(
                {name, isText ? compress(content) : content, isText ? uint8_t(package::EntryCompressed) : uint8_t(0)});
        }
        return made;
    }();
    return entries;
}

static void Package(benchmark::State& state)
{
    const auto mode = static_cast<ePackageMode::Enum>(state.range());
    const std::string path = std::filesystem::temp_directory_path() / "package_bench.obb";
    // The stream is a temporary and closes at the end of this statement, so the file is complete
    // before the package opens it.
    std::ofstream(path, std::ios::binary) << writePackage(getEntries(), package::AlignedData);
    for (auto _ : state)
    {
        cPackage package(path.c_str(), mode);
        for (const sPackageEntry& entry : getEntries())
        {
            cFile file;
            package.loadFile(file, entry.name.c_str());
            // Only a lower limit, because texts may be a little longer.
            if (file.getSize() < ENTRY_SIZE)
                state.SkipWithError("not read");
        }
    }
    std::filesystem::remove(path);
}
BENCHMARK(Package)->ArgName("in_memory")->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond);

static void Package_Reference(benchmark::State& state)
{
    const std::vector<sPackageEntry>& entries = getEntries();
    for (auto _ : state)
        for (const sPackageEntry& entry : entries)
        {
            // Room for the longest text. The decoder takes this as the capacity and overwrites it
            // with the decoded length, so it is set anew for each entry.
            size_t size = 2 * ENTRY_SIZE;
            auto* bytes = static_cast<uint8_t*>(std::malloc(size));
            if (entry.flags & package::EntryCompressed)
                BrotliDecoderDecompress(entry.stored.size() - 4,
                                        reinterpret_cast<const uint8_t*>(entry.stored.data()) + 4, &size, bytes);
            else
                entry.stored.copy(reinterpret_cast<char*>(bytes), size);
            benchmark::DoNotOptimize(bytes);
            std::free(bytes);
        }
}
// The argument isn't used here; it only gives each mode a row to compare with.
BENCHMARK(Package_Reference)->ArgName("in_memory")->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond);
