#pragma once

#include "engine/core/FastDelegate.h"
#include "engine/core/cSingleton.h"
#include "engine/core/cSmartPtr.h"
#include "platform/jni/JniBridge.h"

#include <map>
#include <string>
#include <string_view>

/// A named blob on its way to or from the cloud.
class cCloudSaveData : public Zelk::cSmartPtrBase
{
public:
    cCloudSaveData(std::string_view name, std::string_view data) : mName(name), mData(data) {}

    std::string mName;
    std::string mData; // bytes
};

/// Named blobs in the signed-in player's cloud storage, through the Java class `com/utils/GPlayService`; without that
/// nothing is sent and nothing answers. Main thread only: the answers come there, too, in a later frame.
///
/// A stored blob is the payload as it was given, and then the 32 lower-case digits of MD5(salt, payload, suffix).
class cCloudSave
{
public:
    /// (success, data, context). The data are null when the load failed or the blob is damaged, and empty when there
    /// certainly is no blob of that name. They go when the call returns.
    using tLoadCallback = fastdelegate::FastDelegate3<bool, cCloudSaveData*, Zelk::cSmartPtrBase*>;
    /// (success, context)
    using tSaveCallback = fastdelegate::FastDelegate2<bool, Zelk::cSmartPtrBase*>;

    explicit cCloudSave(const char* salt);
    ~cCloudSave() { cSingleton<cCloudSave>::mSingleton = nullptr; }

    // The callback may be empty. The context may be null; it is held until the answer.
    void loadData(const char* name, const tLoadCallback& callback, Zelk::cSmartPtrBase* context);
    void saveData(const char* name, const void* bytes, unsigned size, const tSaveCallback& callback,
                  Zelk::cSmartPtrBase* context);

    void getData(const char* name); // only logs: Android keeps no local copy to read at once

    /// Appends the digest. Nothing is enciphered.
    Zelk::shared_ptr<cCloudSaveData> _encryptData(const char* name, const void* bytes, unsigned size) const;
    /// Checks and strips it. Null when it is wrong, or when nothing stands before it.
    Zelk::shared_ptr<cCloudSaveData> _decryptData(const char* name, const void* bytes, unsigned size) const;

private:
    struct sLoadDataCallbackInfo
    {
        std::string name;
        tLoadCallback callback;
        Zelk::shared_ptr<Zelk::cSmartPtrBase> context;
    };

    struct sSaveDataCallbackInfo
    {
        tSaveCallback callback;
        Zelk::shared_ptr<Zelk::cSmartPtrBase> context;
    };

    static void onCloudDataLoadedCallback(JNIEnv*, jobject, jint requestId, jboolean success, jbyteArray stored);
    static void onCloudDataSavedCallback(JNIEnv*, jobject, jint requestId, jboolean success);
    void finishLoad(int requestId, bool success, std::string_view stored);
    void finishSave(int requestId, bool success);

    std::string digest(std::string_view payload) const;

    std::string mSalt;
    cJavaInstance mJava;
    jmethodID mCloudLoadData = nullptr;
    jmethodID mCloudSaveData = nullptr;
    std::map<int, sLoadDataCallbackInfo> mPendingLoads; // by request number
    std::map<int, sSaveDataCallbackInfo> mPendingSaves;
};
