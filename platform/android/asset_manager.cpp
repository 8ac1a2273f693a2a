/*
 * Serves packaged assets from plain files below one folder. The root must be set before anything
 * can be opened; each opened asset then owns its file until it is closed.
 */
#include "platform/android/asset_root.h"

#include <android/asset_manager_jni.h>

#include <sys/stat.h>

#include <cstdio>
#include <string>

struct AAssetManager
{
    std::string root;
};

struct AAsset
{
    std::FILE* file;
    off_t length;
};

namespace
{

AAssetManager gAssets;

/// A packaged asset cannot be reached by a path that leaves the package, so neither can its stand-in.
bool staysInside(const std::string& path)
{
    // The added slashes let one search find ".." at either end, too: "a/.." becomes "/a/../",
    // while "a..b" passes.
    return !path.empty() && path[0] != '/' && ("/" + path + "/").find("/../") == std::string::npos;
}

} // namespace

void setAssetRoot(const char* folder)
{
    gAssets.root = folder;
}

AAssetManager* AAssetManager_fromJava(JNIEnv* env, jobject assetManager)
{
    return &gAssets;
}

AAsset* AAssetManager_open(AAssetManager* manager, const char* path, int mode)
{
    if (manager->root.empty() || !staysInside(path))
        return nullptr;
    std::FILE* file = std::fopen((manager->root + "/" + path).c_str(), "rb");
    if (!file)
        return nullptr;
    struct stat status;
    // A folder can be opened for reading on some systems, so only regular files are let through.
    if (fstat(fileno(file), &status) != 0 || !S_ISREG(status.st_mode))
    {
        std::fclose(file);
        return nullptr;
    }
    return new AAsset{file, status.st_size};
}

int AAsset_read(AAsset* asset, void* buffer, size_t count)
{
    const size_t read = std::fread(buffer, 1, count, asset->file);
    // A short count may mean the end or a failure; only the error mark tells them apart.
    return std::ferror(asset->file) ? -1 : static_cast<int>(read);
}

off_t AAsset_seek(AAsset* asset, off_t offset, int whence)
{
    // fseeko reports just success, so the position is asked separately.
    return fseeko(asset->file, offset, whence) == 0 ? ftello(asset->file) : -1;
}

off_t AAsset_getLength(AAsset* asset)
{
    return asset->length;
}

off_t AAsset_getRemainingLength(AAsset* asset)
{
    return asset->length - ftello(asset->file);
}

void AAsset_close(AAsset* asset)
{
    std::fclose(asset->file);
    delete asset;
}
