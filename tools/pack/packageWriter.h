#pragma once

#include "engine/io/packageFormat.h"

#include <string>
#include <vector>

struct sPackageEntry
{
    std::string name;   // as packageFormat's entryName gives it
    std::string stored; // its bytes, or what `compress` makes of them
    uint8_t flags = 0;  // eEntryFlag: where they go, and whether they are compressed
};

/// The bytes of an archive with these entries, in their order. The same entries give the same bytes.
std::string writePackage(const std::vector<sPackageEntry>& entries, uint32_t packageFlags);

/// A block of raw size and Brotli stream, as compressed entries are stored.
std::string compress(const std::string& content);
