#pragma once

#include "engine/core/cSingleton.h"
#include "engine/io/cFile.h"

#include <memory>
#include <string>
#include <vector>

namespace Zelk
{

class cPackage;
namespace ePackageMode
{
enum Enum : int;
}

/// The one road to content, and to the little data that the game keeps. Every load answers a file object; whoever
/// needs the file asks whether it is loaded.
class cFileManager
{
public:
    cFileManager();
    ~cFileManager();

    /// From the mounted packages in their order, else from the packaged assets, else from the file system.
    shared_ptr<cFile> load(const char* path);

    /// Opens and indexes a package at once; the manager keeps it.
    cPackage* loadPackage(const char* path, ePackageMode::Enum mode);
    bool isPackageLoaded(const char* path) const;
    bool isAllPackageLoaded() const;

    // Small named blobs that outlive the process. Java replaces each whole or not at all.
    shared_ptr<cFile> loadPersistentData(const char* name);
    bool savePersistentData(const char* name, const void* data, uint32_t size);
    void erasePersistentData(const char* name);

    // Files that the system may throw away.
    shared_ptr<cFile> loadCacheData(const char* name);
    bool saveCacheData(const char* name, const void* data, uint32_t size);
    void eraseCacheData(const char* name);

    static std::string cleanPath(std::string path);
    static std::string makePathRelative(std::string path) { return path; }
    /// Outputs may be null. Without a dot the extension is left as it was.
    static void splitPath(const std::string& path, std::string* directory, std::string* name, std::string* extension);
    static void splitPath(const std::string& path, std::string* directory, std::string* file);

private:
    void platformInit();
    void platformDeinit() {}

    std::vector<std::unique_ptr<cPackage>> mPackages; // in mount order
};

} // namespace Zelk
