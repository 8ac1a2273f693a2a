#pragma once

#include "engine/io/cFileManager.h"
#include "engine/io/cLowFile.h"
#include "platform/android/asset_root.h"

#include <android/asset_manager_jni.h>

/// The game's files as the build has assembled them, for as long as a test keeps this.
struct sGameContent
{
    sGameContent()
    {
        setAssetRoot("assets");
        Zelk::cLowFile::setAssetManager(AAssetManager_fromJava(nullptr, nullptr));
    }

    Zelk::cFileManager files;
};
