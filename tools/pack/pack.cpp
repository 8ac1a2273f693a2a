// pack FOLDER PACKAGE
//
// Puts every file below a folder into one package archive. Small files go into its directory, which is compressed as
// a whole and stays in memory; others are compressed where that pays.

#include "tools/pack/packageWriter.h"

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <iterator>

namespace fs = std::filesystem;
using namespace Zelk;

constexpr size_t SMALL_FILE = 512;        // bytes
constexpr double WORTH_COMPRESSING = 0.9; // of the raw size; images and sounds stay above it

namespace
{

std::string readFile(const fs::path& path)
{
    std::ifstream file(path, std::ios::binary);
    std::string content(std::istreambuf_iterator<char>(file), {});
    if (!file)
        throw std::runtime_error("Cannot read " + path.string());
    return content;
}

sPackageEntry makeEntry(const std::string& name, std::string content)
{
    if (content.size() <= SMALL_FILE)
        return {name, std::move(content), package::EntryInDirectory};
    std::string compressed = compress(content);
    if (static_cast<double>(compressed.size()) < WORTH_COMPRESSING * static_cast<double>(content.size()))
        return {name, std::move(compressed), package::EntryCompressed};
    return {name, std::move(content), 0};
}

std::vector<sPackageEntry> readFolder(const fs::path& folder)
{
    std::vector<sPackageEntry> entries;
    for (const fs::directory_entry& file : fs::recursive_directory_iterator(folder))
        if (file.is_regular_file())
            entries.push_back(makeEntry(package::entryName(file.path().lexically_relative(folder)), readFile(file)));

    std::ranges::sort(entries, {}, &sPackageEntry::name);
    const auto twin = std::ranges::adjacent_find(entries, {}, &sPackageEntry::name);
    if (twin != entries.end())
        throw std::runtime_error("Two files differ only in letter case: " + twin->name);
    return entries;
}

} // namespace

int main(int argumentCount, char** arguments)
try
{
    if (argumentCount != 3)
        throw std::runtime_error("Usage: pack FOLDER PACKAGE");
    const std::string bytes = writePackage(readFolder(arguments[1]), package::AlignedData);
    std::ofstream package(arguments[2], std::ios::binary);
    package << bytes;
    package.close();
    if (!package)
        throw std::runtime_error(std::string("Cannot write ") + arguments[2]);
    return 0;
}
catch (const std::exception& error)
{
    std::cerr << error.what() << "\n";
    return 1;
}
