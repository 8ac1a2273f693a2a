#pragma once

// Stand-in for the platform's packaged assets on machines that are no phone: the assets are the files below one
// folder, which `setAssetRoot` names (platform/android/asset_root.h).

#include <sys/types.h>

#include <stddef.h>

#ifdef __cplusplus
extern "C"
{
#endif

    struct AAssetManager;
    typedef struct AAssetManager AAssetManager;
    struct AAsset;
    typedef struct AAsset AAsset;

    enum
    {
        AASSET_MODE_RANDOM = 1,
    };

    AAsset* AAssetManager_open(AAssetManager* manager, const char* path, int mode); // null when there is no such asset
    int AAsset_read(AAsset* asset, void* buffer, size_t count); // bytes read, 0 at the end, or negative
    off_t AAsset_seek(AAsset* asset, off_t offset, int whence); // the new position, or -1
    off_t AAsset_getLength(AAsset* asset);
    off_t AAsset_getRemainingLength(AAsset* asset);
    void AAsset_close(AAsset* asset);

#ifdef __cplusplus
}
#endif
