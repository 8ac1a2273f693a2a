#pragma once

#include "engine/io/cFileManager.h"
#include "engine/io/cLowFile.h"
#include "platform/android/asset_root.h"

#include <android/asset_manager_jni.h>

/// From now on files are found in the game's content as the build has assembled it.
inline void useGameContent()
{
    setAssetRoot("assets");
    Zelk::cLowFile::setAssetManager(AAssetManager_fromJava(nullptr, nullptr));
}

/// The content and the manager that loads it, for as long as a test keeps this.
struct sGameContent
{
    sGameContent() { useGameContent(); }

    Zelk::cFileManager files;
};
