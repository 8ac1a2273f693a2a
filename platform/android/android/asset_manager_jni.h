#pragma once

#include <android/asset_manager.h>

#include <jni.h>

#ifdef __cplusplus
extern "C"
{
#endif

    /// There is one folder of assets, whichever Java object asks.
    AAssetManager* AAssetManager_fromJava(JNIEnv* env, jobject assetManager);

#ifdef __cplusplus
}
#endif
